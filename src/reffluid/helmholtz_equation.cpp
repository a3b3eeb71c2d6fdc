/*
 * Evaluates the residual Helmholtz energy and its derivatives from an equation held per slot.
 * SETFEQ reads and checks a section, and load() then sorts its terms into groups with equal
 * density dependence. An evaluation first sums the temperature part of each group and then applies
 * the density part, so a new density at an unchanged temperature costs only the second step. Each
 * slot remembers its last state and result, which makes repeated calls for different derivatives
 * of one state cheap.
 */
#include "reffluid/helmholtz_equation.h"

#include <algorithm>
#include <limits>
#include <vector>

#include "reffluid/compiled_fluids.h"
#include "reffluid/critical_region_term.h"
#include "reffluid/power_set.h"

namespace reffluid {
namespace {

// The equation's arrays hold `max_terms` entries, and load() relies on SETFEQ to refuse more.
constexpr std::size_t max_terms = 56, max_critical_terms = 8;
constexpr double never = std::numeric_limits<double>::quiet_NaN();  // equals no state

/// a τ^t δ^d exp(-γ δ^l)
struct Term {
  double a = 0, t = 0, d = 0;
  Int l = 0;
  double gamma = 1;
};

/// The terms that depend on density in the same way. For a given temperature they are one term, whose factor and its
/// τ-derivatives the last evaluation left in `sum`, `sum_t` and `sum_tt`.
struct DensityGroup {
  std::size_t power = 0, damping = 0;
  double d = 0;
  // Factors of the second and third density derivative.
  double b0 = 0, b1 = 0, c0 = 0, c1 = 0, c2 = 0;
  std::size_t last_term = 0;  // one behind
  double sum = 0, sum_t = 0, sum_tt = 0;
};

/// exp(-γ δ^l), one for each distinct l.
struct Damping {
  Int l = 0;
  double gamma = 1;
  std::size_t power = 0;
};

/// A term as the temperature part needs it: a, a t, a t (t - 1) and the place of τ^t.
struct TemperatureTerm {
  double a = 0, at = 0, att = 0;
  std::size_t power = 0;
};

class HelmholtzEquation {
 public:
  /// Prepares the sums; `terms` are the normal ones.
  void load(const std::vector<Term>& terms, std::vector<CriticalRegionTerm> critical);
  HelmholtzDerivatives at(double tau, double delta) {
    // The temperature must come first: a new one resets `delta_` to NaN, which makes the next test
    // true even for an unchanged density.
    if (tau != tau_) take_temperature(tau);
    if (delta != delta_) take_density(delta);
    return result_;
  }

  CriticalPoint critical;
  ReducingPoint reducing;

 private:
  void take_temperature(double tau);
  void take_density(double delta);

  std::size_t groups_ = 0, dampings_ = 0;
  std::array<DensityGroup, max_terms> group_;
  std::array<Damping, max_terms> damping_;
  std::array<TemperatureTerm, max_terms> term_;
  PowerSet<max_terms> tau_powers_;
  PowerSet<2 * max_terms> delta_powers_;
  std::vector<CriticalRegionTerm> critical_terms_;

  // The last state. A call at exactly this state, or at this temperature, is spared what it knows already.
  double tau_ = never, delta_ = never;
  HelmholtzDerivatives result_;
};

void HelmholtzEquation::load(const std::vector<Term>& terms, std::vector<CriticalRegionTerm> critical_terms) {
  critical_terms_ = std::move(critical_terms);
  // The cached result belongs to the old coefficients, and NaN makes the next call compute both
  // parts.
  tau_ = delta_ = never;
  tau_powers_.clear();
  delta_powers_.clear();
  groups_ = dampings_ = 0;

  // Terms of equal l share the factor γ of the first of them.
  const auto damping_of = [&](const Term& term) {
    std::size_t i = 0;
    while (i < dampings_ && damping_[i].l != term.l) ++i;
    if (i == dampings_) damping_[dampings_++] = {term.l, term.gamma, 0};
    return i;
  };
  // Runs over the terms in their given order, before any sorting, because that order decides whose
  // γ an l receives.
  for (const Term& term : terms) damping_of(term);

  std::vector<Term> sorted = terms;
  const auto by_size = [](double a, double b) { return std::pair(std::abs(a), a) < std::pair(std::abs(b), b); };
  std::sort(sorted.begin(), sorted.end(), [&](const Term& a, const Term& b) { return by_size(a.t, b.t); });
  for (const Term& term : sorted) tau_powers_.place_of(term.t);
  delta_powers_.place_of(1);
  // Brings terms of equal d and l together, as the grouping below only compares neighbours. Being
  // stable, it keeps the order by size of t within a group.
  std::stable_sort(sorted.begin(), sorted.end(),
                   [](const Term& a, const Term& b) { return std::pair(a.d, a.l) < std::pair(b.d, b.l); });
  for (std::size_t i = 0; i < dampings_; ++i) damping_[i].power = delta_powers_.place_of(damping_[i].l);

  for (std::size_t i = 0; i < sorted.size(); ++i) {
    const auto [a, t, d, l, gamma] = sorted[i];
    if (i == 0 || sorted[i - 1].d != d || sorted[i - 1].l != l) {
      DensityGroup& group = group_[groups_++];
      group = {};
      group.power = delta_powers_.place_of(d);
      group.damping = damping_of(sorted[i]);
      group.d = d;
      // With x = l γ δ^l, the second derivative of δ^d exp(-γ δ^l) times δ² is the term itself
      // times b0 - x (b1 - x), and the third follows the same pattern with c0 to c2. For d = 2, l
      // = 1, γ = 1 and δ = 1, b0 is 2, b1 is 4 and the factor 2 - 1 * (4 - 1) = -1.
      group.b0 = d * (d - 1);
      group.b1 = 2 * d - 1 + l;
      group.c0 = d * (d - 1) * (d - 2);
      group.c1 = 3 * d * d + 3 * d * l - 6 * d + l * l - 3 * l + 2;
      group.c2 = 3 * d + 3 * l - 3;
    }
    group_[groups_ - 1].last_term = i + 1;
    term_[i] = {a, a * t, a * t * (t - 1), tau_powers_.place_of(t)};
  }
}

void HelmholtzEquation::take_temperature(double tau) {
  std::array<double, max_terms> power;
  tau_powers_.evaluate(tau, power);
  std::size_t i = 0;
  for (std::size_t g = 0; g < groups_; ++g) {
    double sum = 0, sum_t = 0, sum_tt = 0;
    // `i` runs on from group to group, which works because the terms of a group lie side by side.
    for (; i < group_[g].last_term; ++i) {
      const TemperatureTerm& term = term_[i];
      const double value = power[term.power];
      sum += term.a * value;
      sum_t += term.at * value;
      sum_tt += term.att * value;
    }
    group_[g].sum = sum;
    // The terms were summed with τ^t, one or two powers of τ too high for the derivatives; one
    // division per group corrects that.
    group_[g].sum_t = sum_t / tau;
    group_[g].sum_tt = sum_tt / (tau * tau);
  }
  tau_ = tau;
  delta_ = never;
}

void HelmholtzEquation::take_density(double delta) {
  std::array<double, 2 * max_terms> power;
  delta_powers_.evaluate(delta, power);
  std::array<double, max_terms> exponent, factor;  // l γ δ^l and exp(-γ δ^l)
  for (std::size_t i = 0; i < dampings_; ++i) {
    const Damping& damping = damping_[i];
    // Terms with l = 0 have no exponential, whatever their γ. For the others the cap of 500 keeps
    // the factor at about 7e-218 or more instead of underflowing, while `exponent` keeps the full
    // value.
    const double e = damping.l == 0 ? 0 : damping.gamma * power[damping.power];
    exponent[i] = damping.l * e;
    factor[i] = damping.l == 0 ? 1 : std::exp(-std::min(e, 500.0));
  }

  HelmholtzDerivatives sum;
  for (std::size_t g = 0; g < groups_; ++g) {
    const DensityGroup& group = group_[g];
    const double x = exponent[group.damping];
    const double value = power[group.power] * factor[group.damping];
    const double first = group.d - x;
    const double second = group.b0 - x * (group.b1 - x);
    const double third = group.c0 - x * (group.c1 - x * (group.c2 - x));
    const double at_tau = group.sum * value, slope = group.sum_t * value;
    sum.d00 += at_tau;
    sum.d01 += at_tau * first;
    sum.d02 += at_tau * second;
    sum.d03 += at_tau * third;
    sum.d10 += slope;
    sum.d11 += slope * first;
    sum.d20 += group.sum_tt * value;
  }
  const double inverse = 1 / delta;
  sum.d01 *= inverse;
  sum.d11 *= inverse;
  sum.d02 *= inverse * inverse;
  sum.d03 *= inverse * inverse * inverse;
  // These terms are added to the finished derivatives, so they must follow the scaling by 1/δ.
  // They use `tau_`, which take_temperature() has set before.
  for (const CriticalRegionTerm& term : critical_terms_) term.add(tau_, delta, sum);
  result_ = sum;
  delta_ = delta;
}

Slots<HelmholtzEquation> equation;

}  // namespace

void SETFEQ(FluidFile& file, int slot, const CasNumber& cas_no, ErrorReport& report) {
  report.clear();
  if (file.unit() < 1) {
    std::optional<FluidFile> compiled = compiled_section("FEQ", cas_no);
    if (!compiled) return report.set(1, " ERROR--fluid input to SETFEQ not found");
    SETFEQ(*compiled, slot, cas_no, report);
    // In compiled data the dipole moment follows the equation, so it can be read only after the
    // call above has consumed the section.
    return compiled->read(fluid_state.fluid[slot].dipole);
  }

  Fluid& fluid = fluid_state.fluid[slot];
  CriticalPoint critical;
  ReducingPoint reducing;
  double triple_pressure, triple_density, gas_constant = 0;
  Int normal_terms = 0, coefficients = 0, critical_terms = 0, unused;
  file.read_limits(fluid.eos_limits);
  fluid.cp0_model = file.read_text<3>();
  file.read(fluid.molar_mass);
  file.read(fluid.t_triple);
  file.read(triple_pressure);
  file.read(triple_density);
  file.read(fluid.t_nbp);
  file.read(fluid.acentric);
  file.read(critical.t, critical.p, critical.d);
  file.read(reducing.t, reducing.d);
  file.read(gas_constant);
  file.read(normal_terms, coefficients, critical_terms, unused, unused, unused);

  // Limiting the critical terms first keeps the subtraction in range. 50 normal and 8 critical
  // terms are refused, since 50 exceeds 56 - 8 = 48. Without a fit both lists stay empty and no
  // term is read.
  const bool fits = normal_terms >= 0 && critical_terms >= 0 && critical_terms <= Int(max_critical_terms) &&
                    normal_terms <= Int(max_terms) - critical_terms;
  std::vector<Term> terms(fits ? std::size_t(normal_terms) : 0);
  for (Term& term : terms) {
    // Only sections with five coefficients bring their own γ; otherwise it stays 1.
    if (coefficients == 5) {
      file.read(term.a, term.t, term.d, term.l, term.gamma);
    } else {
      file.read(term.a, term.t, term.d, term.l);
    }
  }
  std::vector<CriticalRegionTerm> region(fits ? std::size_t(critical_terms) : 0);
  for (CriticalRegionTerm& term : region) term.read(file);
  // Data of `fluid` such as the limits and the molar mass have been overwritten by now, but the
  // slot's equation is still the previous one.
  if (file.failed() || !fits) {
    fluid.eos_model = "NUL";
    return refuse_section("SETFEQ", 1, report);
  }

  equation[slot].load(terms, std::move(region));
  equation[slot].critical = critical;
  equation[slot].reducing = reducing;
  fluid.t_crit = critical.t;
  fluid.p_crit = critical.p;
  fluid.d_crit = critical.d;
  fluid.z_crit = critical.p / (gas_constant * critical.t * critical.d);
  const bool water = fluid.cas_no == "7732-18-5";
  // The gas constant is shared by all slots, so an equation sets it only when a single component
  // is loaded, and then from slot 1 or for water in another slot. A mixture leaves it alone.
  if (fluid_state.ncomp == 1 && (slot == 1 || water)) fluid_state.gas_constant = gas_constant;
}

HelmholtzDerivatives feq_derivatives(int slot, double tau, double delta) {
  // At vanishing density the residual part is 0, and returning here also keeps the division by δ
  // in take_density() away from zero.
  if (delta <= ideal_gas_delta) return {};
  return equation[slot].at(tau, delta);
}

double PHIFEQ(int slot, int itau, int idel, double tau, double delta) {
  return one_derivative(feq_derivatives(slot, tau, delta), itau, idel);
}

CriticalPoint CRTFEQ(int slot) {
  return equation[slot].critical;
}
ReducingPoint REDFEQ(int slot) {
  return equation[slot].reducing;
}

}  // namespace reffluid
