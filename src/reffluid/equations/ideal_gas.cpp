/*
 * Keeps the ideal-gas part of each fluid slot in one of two forms, a heat capacity with its
 * integrals or the terms of the Helmholtz energy itself, and turns either into the same three
 * numbers d0, d1 and d2. A set-up function has to fill the slot first, as the evaluators index the
 * tables without a check. The heat capacity path integrates from the fluid's reference temperature
 * and keeps its last state in the slot, so evaluating writes to shared data. The Helmholtz terms
 * are summed anew on each call. A section that cannot be read sets the slot's cp0_model to "NUL".
 */
#include "reffluid/equations/ideal_gas.h"

#include <cmath>

#include "reffluid/common/compiled_fluids.h"
#include "reffluid/common/fluid_information.h"
#include "reffluid/common/message_text.h"
#include "reffluid/common/power_set.h"
#include "reffluid/equations/model_dispatch.h"

namespace reffluid {
namespace {

/// cp0 with its antiderivatives ∫cp0 dT (CPICPP) and ∫cp0/T dT (CPTCPP).
struct HeatCapacityIntegrals {
  // `over_t` is the integral over T, not a quotient by T; `over_ln_t` is the one over ln T.
  double cp0 = 0, over_t = 0, over_ln_t = 0;
};

/// cp0/cp_red = Σ c x^t + Σ c u² e^u/(e^u - 1)² + Σ c x^t cosh(a x^b)^g + Σ c x^t sinh(a x^b)^g, x = T/T_red, u = t/T
class HeatCapacity {
 public:
  static constexpr Int max_terms = 20;

  /// False when the section is damaged or too long.
  bool read(FluidFile& file, bool old_version);
  double cp0(double t) const;
  /// cp0 at `t` and its integrals from `t_ref`. Hyperbolic terms bring their antiderivative alone: a constant that the
  /// reference state takes up.
  const HeatCapacityIntegrals& integrals(double t, double t_ref);

 private:
  // `t` is the exponent of x in power and hyperbolic terms but a temperature in the exponential
  // ones. Only hyperbolic terms use `a`, `b` and `g`.
  struct Term {
    double c = 0, t = 0, a = 0, b = 0, g = 0;
  };
  // Leaves out the hyperbolic terms and the factor cp_red; `cp0` and `integrals` add both.
  HeatCapacityIntegrals antiderivatives(double t) const;
  void add_hyperbolic(double t, HeatCapacityIntegrals& sum) const;

  double t_red_ = 1, cp_red_ = 1;
  // Counts of 2, 3, 1 and 1 give 2, 5, 6 and 7 here, so terms 2 to 4 are the exponential ones.
  std::size_t power_ = 0, planck_ = 0, cosh_ = 0, sinh_ = 0;  // one behind the last term of each kind
  std::array<Term, max_terms> term_;
  std::array<std::size_t, max_terms> place_{};
  PowerSet<max_terms> powers_;

  // The last state and what its integrals start from.
  double t_ = no_state, t_ref_ = no_state;
  // `reference_` is kept without the factor cp_red, `result_` with it.
  HeatCapacityIntegrals reference_, result_;
};

bool HeatCapacity::read(FluidFile& file, bool old_version) {
  Int power = 0, planck = 0, cosh = 0, sinh = 0, unused;
  Limits limits;
  file.read_limits(limits);
  file.read(t_red_, cp_red_);
  // The older layout has two counts only; the hyperbolic ones then stay 0.
  if (old_version) {
    file.read(power, planck);
  } else {
    file.read(power, planck, cosh, sinh, unused, unused, unused);
  }
  // Each count is held to 20 before they are added, so the sum cannot overflow.
  for (const Int count : {power, planck, cosh, sinh}) {
    if (count < 0 || count > max_terms) return false;
  }
  if (power + planck + cosh + sinh > max_terms) return false;

  power_ = std::size_t(power);
  planck_ = power_ + std::size_t(planck);
  cosh_ = planck_ + std::size_t(cosh);
  sinh_ = cosh_ + std::size_t(sinh);
  powers_.clear();
  for (std::size_t i = 0; i < sinh_; ++i) {
    // Clears a, b and g, which a hyperbolic term of an earlier fluid may have left in this place.
    Term& term = term_[i] = {};
    if (i < planck_) {
      file.read(term.c, term.t);
    } else {
      file.read(term.c, term.t, term.a, term.b, term.g);
    }
    if (i < power_) place_[i] = powers_.place_of(term.t);
  }
  // A slot can be read again for another fluid; a kept state would then answer with the integrals
  // of the old one.
  t_ = t_ref_ = no_state;
  return !file.failed();
}

// The closed forms are those of c T^-2 cosh(a/T)^-2 and its sinh twin, that is exponent -2, b =
// -1, g = -2 and T_red = 1; only the heat capacity line uses the exponents as read. `a` must not
// be 0, and for sinh terms it must be positive because of the logarithm.
void HeatCapacity::add_hyperbolic(double t, HeatCapacityIntegrals& sum) const {
  const double x = t / t_red_;
  for (std::size_t i = planck_; i < sinh_; ++i) {
    const auto [c, exponent, a, b, g] = term_[i];
    const bool cosine = i < cosh_;
    const double argument = a * std::pow(x, b), v = a / t;
    sum.cp0 += c * std::pow(x, exponent) * std::pow(cosine ? std::cosh(argument) : std::sinh(argument), g);
    if (cosine) {
      sum.over_t -= c / a * std::tanh(v);
      sum.over_ln_t += c / (a * a) * std::log(std::cosh(v)) - c / (a * t) * std::tanh(v);
    } else {
      sum.over_t += c / (a * std::tanh(v));
      sum.over_ln_t += c / (a * t * std::tanh(v)) - c / (a * a) * std::log(std::sinh(v));
    }
  }
}

HeatCapacityIntegrals HeatCapacity::antiderivatives(double t) const {
  const double x = t / t_red_;
  std::array<double, max_terms> power;
  powers_.evaluate(x, power);
  HeatCapacityIntegrals sum;
  for (std::size_t i = 0; i < power_; ++i) {
    const Term& term = term_[i];
    const double value = term.c * power[place_[i]];
    sum.cp0 += value;
    // The power rule divides by t + 1 here and by t below, so exponents -1 and 0 need the
    // logarithm instead. A constant term c = 2.5, t = 0 gives 2.5 T and 2.5 ln T.
    sum.over_t += std::abs(term.t + 1) < 1e-6 ? term.c * t_red_ * std::log(t) : value * t / (term.t + 1);
    sum.over_ln_t += std::abs(term.t) < 1e-6 ? term.c * std::log(t) : value / term.t;
  }
  for (std::size_t i = power_; i < planck_; ++i) {
    const Term& term = term_[i];
    // Written with e^-u so that a low temperature cannot overflow: at u = 1000 `e` is 0 and the
    // term vanishes, where e^u would be infinite. log1p keeps the digits when `e` is tiny. u must
    // not be 0.
    const double u = term.t / t, e = std::exp(-u), quotient = e / (1 - e);
    sum.cp0 += term.c * u * u * quotient / (1 - e);
    sum.over_t += term.c * term.t * quotient;
    sum.over_ln_t += term.c * (u * quotient - std::log1p(-e));
  }
  return sum;
}

double HeatCapacity::cp0(double t) const {
  HeatCapacityIntegrals sum = antiderivatives(t);
  if (sinh_ > planck_) add_hyperbolic(t, sum);
  return cp_red_ * sum.cp0;
}

const HeatCapacityIntegrals& HeatCapacity::integrals(double t, double t_ref) {
  if (t == t_ && t_ref == t_ref_) return result_;
  // Has to be compared before `t_ref_` is overwritten. With a fixed reference temperature its
  // antiderivatives are worked out once.
  if (t_ref != t_ref_) reference_ = antiderivatives(t_ref);
  t_ = t;
  t_ref_ = t_ref;
  result_ = antiderivatives(t);
  result_.over_t -= reference_.over_t;
  result_.over_ln_t -= reference_.over_ln_t;
  // Comes after the subtraction since `reference_` has no hyperbolic part, and before the scaling,
  // which these terms need too.
  if (sinh_ > planck_) add_hyperbolic(t, result_);
  result_.cp0 *= cp_red_;
  result_.over_t *= cp_red_;
  result_.over_ln_t *= cp_red_;
  return result_;
}

/// α0 = ln δ + Σ a t ln τ + Σ a τ^t + Σ a ln(1 - e^(tτ))
struct HelmholtzTerms {
  static constexpr Int max_terms = 10;
  struct Term {
    double a = 0, t = 0;
  };
  // Counts of 1, 5 and 2 are kept as 1, 6 and 8.
  std::size_t logarithmic = 0, power = 0, exponential = 0;  // one behind the last term of each kind
  std::array<Term, max_terms> term;
};

Slots<HeatCapacity> heat_capacity;
Slots<HelmholtzTerms> helmholtz_terms;

}  // namespace

// Without an open file the section is looked up among the compiled data by CAS number, and a
// second call reads it by the same path as a file.
void set_up_ideal_gas_cp(FluidFile& file, int slot, const CasNumber& cas_no, ErrorReport& report) {
  report.clear();
  if (file.unit() < 1) {
    std::optional<FluidFile> compiled = compiled_section("CPP", cas_no);
    if (!compiled) return report.set(1, "% ERROR--fluid input to SETCPP not found");
    return set_up_ideal_gas_cp(*compiled, slot, cas_no, report);
  }
  Fluid& fluid = fluid_state.fluid[slot];
  if (heat_capacity[slot].read(file, fluid.file_version < 6.099)) return;
  fluid.cp0_model = "NUL";
  refuse_section("SETCPP", 1, report);
}

double fitted_ideal_gas_cp(int slot, double t) {
  return heat_capacity[slot].cp0(t);
}

// With cp0 = 2.5 R, T = 2 T_ref and the density at its reference, `enthalpy` is 1.25, so d0 =
// 0.693 + 1.25 - 1.733 - 1 = -0.790, d1 = 0.25 and d2 = -1.5. The density acts on d0 alone.
IdealGasDerivatives ideal_gas_energy_from_cp(int slot, double t, double d) {
  const Fluid& fluid = fluid_state.fluid[slot];
  const HeatCapacityIntegrals& at_t = heat_capacity[slot].integrals(t, fluid.t_ref);
  const double r = fluid_state.gas_constant;
  const double enthalpy = at_t.over_t / (r * t);
  return {std::log(t * d / (fluid.t_ref * fluid.d_ref)) + enthalpy - at_t.over_ln_t / r - 1, enthalpy - 1,
          1 - at_t.cp0 / r};
}

void set_up_ideal_gas_energy(FluidFile& file, int slot, const CasNumber&, ErrorReport& report) {
  report.clear();
  if (file.unit() < 1) return report.set(1, " SETPH0 ERROR--input fluid (block data) not found");
  Limits limits;
  Int logarithmic = 0, power = 0, exponential = 0;
  file.read_limits(limits);
  file.read(logarithmic, power, exponential);
  constexpr Int most = HelmholtzTerms::max_terms;
  bool fits = true;
  for (const Int count : {logarithmic, power, exponential}) fits = fits && count >= 0 && count <= most;
  if (fits && logarithmic + power + exponential <= most) {
    HelmholtzTerms& terms = helmholtz_terms[slot];
    terms.logarithmic = std::size_t(logarithmic);
    terms.power = terms.logarithmic + std::size_t(power);
    terms.exponential = terms.power + std::size_t(exponential);
    // A failed read leaves the slot partly overwritten, which is why the model is then set to
    // "NUL" below.
    for (std::size_t i = 0; i < terms.exponential; ++i) file.read(terms.term[i].a, terms.term[i].t);
    if (!file.failed()) return;
  }
  fluid_state.fluid[slot].cp0_model = "NUL";
  refuse_section("SETPH0", 1, report);
}

IdealGasDerivatives ideal_gas_energy_from_terms(int slot, double t, double d) {
  const ReducingPoint reducing = slot_reducing_point(slot);
  const double tau = reducing.t / t, logarithm = std::log(tau);
  const HelmholtzTerms& terms = helmholtz_terms[slot];
  IdealGasDerivatives sum;
  sum.d0 = std::log(d / reducing.d);
  for (std::size_t i = 0; i < terms.exponential; ++i) {
    const auto [a, exponent] = terms.term[i];
    if (i < terms.logarithmic) {
      // a = 2.5 and t = 1 add 2.5 ln τ, 2.5 and -2.5.
      sum.d0 += a * exponent * logarithm;
      sum.d1 += a * exponent;
      sum.d2 -= a * exponent;
    } else if (i < terms.power) {
      const double value = a * std::exp(exponent * logarithm);
      sum.d0 += value;
      sum.d1 += value * exponent;
      sum.d2 += value * exponent * (exponent - 1);
    } else {
      // t has to be negative: only then is `e` below 1 and the logarithm defined.
      const double u = exponent * tau, e = std::exp(u);
      sum.d0 += a * std::log(1 - e);
      sum.d1 -= a * u * e / (1 - e);
      sum.d2 -= a * u * u * e / ((1 - e) * (1 - e));
    }
  }
  return sum;
}

}  // namespace reffluid
