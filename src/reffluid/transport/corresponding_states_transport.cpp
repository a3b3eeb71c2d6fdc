/*
 * Predicts viscosity and thermal conductivity of a fluid or mixture from the correlations of a
 * reference fluid in slot 0. `CorrespondingStates` first finds the state of the reference fluid
 * that matches the given one and the scale factors f and h between them, then scales the
 * reference's background properties, adds dilute-gas parts and finally the critical enhancement.
 * Component correlations replace the reference where they exist and hold. Models and molecule
 * parameters live in `corresponding_states_transport`, which the set-up fills and an evaluation
 * partly overwrites.
 */
#include "reffluid/transport/corresponding_states_transport.h"

#include <algorithm>
#include <cmath>

#include "reffluid/common/message_text.h"
#include "reffluid/common/transport_state.h"
#include "reffluid/equations/model_dispatch.h"
#include "reffluid/equations/range_check.h"
#include "reffluid/equations/state_properties.h"
#include "reffluid/saturation/search_start.h"
#include "reffluid/transport/conformal_state.h"
#include "reffluid/transport/kinetic_viscosity.h"
#include "reffluid/transport/transport.h"

namespace reffluid {
namespace {

using Row = CorrespondingStatesTransport::Row;
using ShapeFactor = CorrespondingStatesTransport::ShapeFactor;

constexpr int reference = 0;  // the slot of the reference fluid

/// Scale factors from the reference fluid: f for temperatures, h for volumes, of each component and the whole.
struct ConformalRatios {
  // Element i belongs to slot i + 1. f is a temperature divided by the conformal one of the
  // reference fluid, h the reference's density divided by the own one: 300 K matched by 250 K
  // gives f = 1.2.
  Composition f_component{}, h_component{};
  double f = 1, h = 1;
};

/// Which limits of a reference correlation a conformal state has left, and the last such temperature and density.
struct RangeFlags {
  // Once set, a flag stays for the whole evaluation, so one component outside the range is enough
  // to withdraw the property of the mixture.
  bool temperature = false, density = false;
  double temperature_out = 0, density_out = 0;
};

/// Sums that the correction functions are: c·Tr^t·Dr^d over the rows.
double sum_rows(std::span<const Row> rows, double t, double d) {
  double sum = 0;
  for (const Row& row : rows) sum += row[0] * std::pow(t, row[1]) * std::pow(d, row[2]);
  return sum;
}

double shape_factor(const ShapeFactor& of, double t, double d) {
  // Without rows the factor is 1, and the density handed to the reference correlation is scaled by
  // h alone.
  if (of.polynomial_terms <= 0) return 1;
  const std::span<const Row> polynomial(of.row.data(), std::size_t(of.polynomial_terms));
  // The first extra row holds the lowest temperature and density of the polynomial; the others serve below.
  if (of.extra_terms >= 2) {
    const std::span<const Row> extra(polynomial.data() + polynomial.size(), std::size_t(of.extra_terms));
    // Below either lower bound the polynomial is left for the remaining extra rows. With fewer
    // than two extra rows there is nothing to change over to, and the polynomial serves
    // everywhere.
    if (t < extra[0][0] || d < extra[0][1]) return sum_rows(extra.subspan(1), t, d);
  }
  return sum_rows(polynomial, t, d);
}

/// Shape factors of viscosity and conductivity.
double viscosity_shape_factor(int slot, double t_reduced, double d_reduced) {  // PSI
  return shape_factor(corresponding_states_transport[slot].viscosity, t_reduced, d_reduced);
}
double conductivity_shape_factor(int slot, double t_reduced, double d_reduced) {  // CHI
  return shape_factor(corresponding_states_transport[slot].conductivity, t_reduced, d_reduced);
}

/// False when the store can't hold the rows.
bool read_shape_factor(FluidFile& file, ShapeFactor& of) {
  file.read(of.polynomial_terms, of.extra_terms, of.spare_terms);
  constexpr Int most = CorrespondingStatesTransport::max_rows;
  // A negative count means no rows. Comparing `extra` with the room that is left, rather than
  // adding the two counts, avoids an overflow when the file holds a huge number.
  const Int polynomial = std::max(of.polynomial_terms, 0), extra = std::max(of.extra_terms, 0);
  if (polynomial > most || extra > most - polynomial) return false;
  for (Int i = 0; i < polynomial + extra; ++i) file.read_all(of.row[std::size_t(i)]);
  return true;
}

/// Factor on the conductivity of the inner motion.
double internal_conductivity_factor(int slot, double t) {  // FINT
  constexpr double usual = 0.00132;
  const CorrespondingStatesTransport& model = corresponding_states_transport[slot];
  // No terms means that the file gave none, not that the inner motion carries nothing.
  if (model.internal_energy_terms == 0) return usual;
  double sum = 0;
  for (Int i = 0; i < model.internal_energy_terms; ++i) {
    const Row& row = model.internal_energy[std::size_t(i)];
    sum += row[0] * std::pow(t, row[1]);
  }
  return sum;
}

/// What the inner motion of the molecules carries in the dilute gas of viscosity `dilute`, W/(m K).
double internal_conductivity(int slot, double t, double dilute) {
  // 2.5 R is the heat capacity of a gas without inner motion. What exceeds it belongs to rotation
  // and vibration, so this part vanishes for a monatomic gas.
  return dilute * internal_conductivity_factor(slot, t) / fluid_state.fluid[slot].molar_mass *
         (slot_ideal_gas_cp(slot, t) - 2.5 * fluid_state.gas_constant);
}
/// What their flight carries.
double translational_conductivity(int slot, double dilute) {
  // The kinetic relation 15 R η / (4 M) for a monatomic gas, with a factor of 0.001 for the units
  // folded into 0.015.
  return 0.015 * fluid_state.gas_constant * dilute / (4 * fluid_state.fluid[slot].molar_mass);
}

double molar_mass(int slot) {
  return fluid_state.fluid[slot].molar_mass;
}

/// Σ x_i x_j √(f_ij·M_ij)·h_ij^(4/3): the mixture as one fluid, from component masses that make each of them meet its
/// own property.
double one_fluid_sum(const Composition& x, const ConformalRatios& ratios, const Composition& mass) {
  // For one component the sum reduces to √(f·M)·h^(4/3); the callers divide by powers of h so that
  // their scale then equals the one of a pure fluid.
  const auto n = std::size_t(fluid_state.ncomp);
  Composition h_root{};
  for (std::size_t i = 0; i < n; ++i) h_root[i] = std::cbrt(ratios.h_component[i]);
  double sum = 0;
  for (std::size_t i = 0; i < n; ++i) {
    for (std::size_t j = 0; j < n; ++j) {
      // The harmonic mean of the two masses, which returns the mass itself when they are equal.
      const double m = 2 * mass[i] * mass[j] / (mass[i] + mass[j]);
      const double f = std::sqrt(ratios.f_component[i] * ratios.f_component[j]);
      // The mean is taken of the cube roots, that is of lengths: h of 1 and 8 gives 1.5, hence
      // h_ij = 3.375. The fourth power of this length below is h_ij^(4/3).
      const double size = (h_root[i] + h_root[j]) / 2;  // h_ij^(1/3)
      sum += x[i] * x[j] * std::sqrt(f * m) * size * size * size * size;
    }
  }
  return sum;
}

/// A mixture component at the state that corresponds to that of the mixture: in its own units, and reduced by its
/// critical point.
struct ComponentState {
  double t, d, t_reduced, d_reduced;
};
ComponentState component_state(int slot, double t, double d, const ConformalRatios& ratios) {
  const auto i = std::size_t(slot - 1);
  const Fluid& fluid = fluid_state.fluid[slot];
  // Both states share one state of the reference fluid, so the ratios of f and h translate between
  // them. A component whose f is 1.2 times that of the mixture stands at 360 K when the mixture is
  // at 300 K.
  const double own_t = t * ratios.f_component[i] / ratios.f, own_d = d * ratios.h / ratios.h_component[i];
  return {own_t, own_d, own_t / fluid.t_crit, own_d / fluid.d_crit};
}

/// Sets the flags that (`t`, `d`) earns; clears none.
void flag_range(double t, double d, const Limits& limits, RangeFlags& flags) {  // ECSLIM
  // The comparisons are written so that what is no number fails them.
  if (!(t >= limits.t_min && t <= 1.5 * limits.t_max)) {
    flags.temperature = true;
    flags.temperature_out = t;
  }
  if (!(d <= limits.d_max)) {
    flags.density = true;
    flags.density_out = d;
  }
}

/// Conductivity of a mixture without its critical enhancement. `scale` is the factor on the reference fluid's.
double mixture_background_conductivity(double t, double d, const Composition& x, const ConformalRatios& ratios,
                                       double& scale, RangeFlags& flags,
                                       ErrorReport& report) {  // TCBKMX
  report.clear();
  ErrorReport ignored;
  // Called for the limits it returns. The range that counts is that of the conformal state, which
  // `flag_range` tests below, so the message on the mixture's own state is dropped.
  const Limits limits = check_slot_range("TCX", reference, t, d, 0, ignored);
  const double t0 = t / ratios.f, d0 = d * ratios.h;
  flag_range(t0, d0, limits, flags);
  const double at_reference = slot_background_conductivity(reference, t0, d0, report);

  const auto n = std::size_t(fluid_state.ncomp);
  Composition mass{}, internal{};
  double translational = 0;
  for (std::size_t i = 0; i < n; ++i) {
    const int slot = int(i) + 1;
    const ComponentState at = component_state(slot, t, d, ratios);
    const double f = ratios.f_component[i], h_factor = std::pow(ratios.h_component[i], 2.0 / 3);
    const double mass_ratio = molar_mass(slot) / molar_mass(reference);
    const double dilute = kinetic_viscosity(slot, t);
    internal[i] = internal_conductivity(slot, t, dilute);

    // A component's own correlation is used when it is not itself a corresponding states model and
    // its conformal state lies within its range; otherwise the component is treated through the
    // reference fluid.
    bool own_correlation = !by_corresponding_states(fluid_state.fluid[slot].tcx_model);
    if (own_correlation) {
      check_slot_range("TCX", slot, at.t, at.d, 0, report);
      own_correlation = report.number == 0;
    }
    double of_component;
    if (own_correlation) {
      // The correlation gives the whole dilute-gas conductivity. The inner part is taken off
      // because it is mixed separately further down and would count twice.
      translational += x[i] * (slot_dilute_conductivity(slot, t, report) - internal[i]);
      of_component = slot_background_conductivity(slot, at.t, at.d, report);
    } else {
      const double component_d0 = conductivity_shape_factor(slot, at.t_reduced, at.d_reduced) * d * ratios.h;
      flag_range(t0, component_d0, limits, flags);
      translational += x[i] * translational_conductivity(slot, dilute);
      of_component =
          slot_background_conductivity(reference, t0, component_d0, report) * std::sqrt(f / mass_ratio) / h_factor;
    }
    // Solves λ_i = λ_0·√(f·M_0/m)/h^(2/3) for the mass m that makes the scaled reference meet the
    // component's conductivity. With f = h = 1 and a component that conducts half as well, the
    // ratio is 2 and the mass four times the reference's. A conductivity near zero can't be
    // divided by, so the molar masses decide then.
    const double ratio =
        (of_component > 1.0e-10 ? at_reference / of_component : 1 / mass_ratio) * std::sqrt(f) / h_factor;
    mass[i] = ratio * ratio * molar_mass(reference);
  }

  double inner_motion = 0;
  for (std::size_t i = 0; i < n; ++i) {
    for (std::size_t j = 0; j < n; ++j) {
      const double sum = internal[i] + internal[j];
      // Each pair contributes the harmonic mean: 0.01 and 0.03 give 0.015, and a component paired
      // with itself gives its own value. Two monatomic components have a sum of 0 and are skipped,
      // since 0/0 would spoil the total.
      if (sum != 0) inner_motion += x[i] * x[j] * 2 * internal[i] * internal[j] / sum;
    }
  }
  // For a single component this is √(f·M_0/M)/h^(2/3), the same factor that `compute_pure` uses.
  scale = std::pow(ratios.h, 2.0 / 3) * ratios.f * std::sqrt(molar_mass(reference)) / one_fluid_sum(x, ratios, mass);
  return at_reference * scale + inner_motion + translational;
}

/// One evaluation of the method: the conformal state first, then both properties.
class CorrespondingStates {
 public:
  CorrespondingStates(double t, double d, const Composition& x, const CriticalPoint& critical, ErrorReport& report)
      : t_(t), d_(d), x_(x), critical_(critical), report_(report) {
    // The order matters: molecules with `lj_flag` 2 are scaled by the component ratios, which this
    // call fills.
    find_conformal_states();
    scale_molecules();
    ErrorReport ignored;
    viscosity_limits_ = check_slot_range("ETA", reference, t, d, 0, ignored);
    conductivity_limits_ = check_slot_range("TCX", reference, t, d, 0, ignored);
  }

  void compute(double& viscosity, double& conductivity) {
    double scale = 0;
    if (fluid_state.ncomp == 1) {
      compute_pure(viscosity, conductivity, scale);
    } else {
      viscosity = mixture_viscosity();
      conductivity = mixture_background_conductivity(t_, d_, x_, ratios_, scale, conductivity_flags_, report_);
    }
    // `scale` comes from whichever conductivity branch ran above, so the enhancement has to follow
    // it. The range check comes last because it replaces finished values.
    conductivity += critical_enhancement(scale);
    report_range(viscosity, conductivity);
  }

 private:
  /// Below this density (mol/L) the critical points alone give the ratios.
  static constexpr double dilute_density = 0.0001;

  void find_conformal_states() {
    const ReducingPoint reducing = reducing_point(x_);
    const double delta = d_ / reducing.d;
    const HelmholtzDerivatives phi = residual_energy(reducing.t / t_, delta, x_);
    const double helmholtz = phi.d00, compressibility = 1 + delta * phi.d01;
    const Fluid& fluid = fluid_state.fluid[reference];
    // Written as a negation so that a density that is no number skips the search for a conformal
    // state.
    const bool dilute = !(d_ > dilute_density);

    // Equal reduced temperature and density serve as the start of the search, and as the final
    // answer for a dilute gas, where the residual energy is too close to zero to fix a state.
    t0_ = fluid.t_crit * t_ / critical_.t;
    d0_ = fluid.d_crit * d_ / critical_.d;
    ratios_.f = critical_.t / fluid.t_crit;
    ratios_.h = fluid.d_crit / critical_.d;
    if (!dilute) {
      find_conformal_state(reference, helmholtz, compressibility, t0_, d0_, report_);
      ratios_.f = t_ / t0_;
      ratios_.h = d0_ / d_;
    }
    if (fluid_state.ncomp == 1) {
      ratios_.f_component[0] = ratios_.f;
      ratios_.h_component[0] = ratios_.h;
      return;
    }
    for (int slot = 1; slot <= fluid_state.ncomp; ++slot) {
      const Fluid& component = fluid_state.fluid[slot];
      double t = t_ * component.t_crit / critical_.t, d = d_ * component.d_crit / critical_.d;
      double t_ratio = component.t_crit / critical_.t, d_ratio = critical_.d / component.d_crit;
      if (!dilute) {
        find_conformal_state(slot, helmholtz, compressibility, t, d, report_);
        t_ratio = t / t_;
        d_ratio = d_ / d;
      }
      // The mixture's own state cancels out: (t_/t0)·(t/t_) is the component's conformal
      // temperature over that of the reference fluid, and likewise for h with the densities
      // inverted.
      ratios_.f_component[std::size_t(slot - 1)] = ratios_.f * t_ratio;
      ratios_.h_component[std::size_t(slot - 1)] = ratios_.h * d_ratio;
    }
  }

  /// Sizes and energies of molecules that nobody has measured follow those of the reference fluid.
  void scale_molecules() const {
    const CorrespondingStatesTransport& from = corresponding_states_transport[reference];
    const Fluid& fluid = fluid_state.fluid[reference];
    for (int slot = 1; slot <= fluid_state.ncomp; ++slot) {
      const Fluid& component = fluid_state.fluid[slot];
      CorrespondingStatesTransport& molecule = corresponding_states_transport[slot];
      // Flag 0 scales by the critical constants, flag 2 by the ratios of the present state, and
      // other flags keep the values from the file. The results go into the shared store and
      // outlast this object; with flag 2 they belong to the latest state evaluated. The cube root
      // is there because sigma is a length while h is a ratio of volumes.
      if (molecule.lj_flag == 0) {
        molecule.lj_epsk = from.lj_epsk * component.t_crit / fluid.t_crit;
        molecule.lj_sigma = from.lj_sigma * std::cbrt(fluid.d_crit / component.d_crit);
      } else if (molecule.lj_flag == 2) {
        molecule.lj_epsk = from.lj_epsk * ratios_.f_component[std::size_t(slot - 1)];
        molecule.lj_sigma = from.lj_sigma * std::cbrt(ratios_.h_component[std::size_t(slot - 1)]);
      }
    }
  }

  void compute_pure(double& viscosity, double& conductivity, double& scale) {
    const Fluid& fluid = fluid_state.fluid[1];
    const double mass_ratio = fluid.molar_mass / molar_mass(reference), f = ratios_.f, h = ratios_.h;
    const double t_reduced = t_ / fluid.t_crit, d_reduced = d_ / fluid.d_crit;
    const double dilute = kinetic_viscosity(1, t_), h_factor = std::pow(h, -2.0 / 3);

    // The shape factor corrects the conformal density for each property separately, which is why
    // viscosity and conductivity read the reference fluid at different densities but at one
    // temperature.
    const double viscosity_density = viscosity_shape_factor(1, t_reduced, d_reduced) * h * d_;
    viscosity =
        std::sqrt(mass_ratio * f) * h_factor * slot_background_viscosity(reference, t0_, viscosity_density, report_) +
        dilute;
    flag_range(t0_, viscosity_density, viscosity_limits_, viscosity_flags_);

    const double conductivity_density = conductivity_shape_factor(1, t_reduced, d_reduced) * h * d_;
    // The mass ratio enters the conductivity inversely to the viscosity: with f = h = 1 and a
    // molecule four times as heavy, viscosity is doubled and conductivity halved.
    scale = std::sqrt(f / mass_ratio) * h_factor;
    conductivity = slot_background_conductivity(reference, t0_, conductivity_density, report_) * scale +
                   translational_conductivity(1, dilute) + internal_conductivity(1, t_, dilute);
    flag_range(t0_, conductivity_density, conductivity_limits_, conductivity_flags_);
  }

  double mixture_viscosity() {
    flag_range(t0_, d0_, viscosity_limits_, viscosity_flags_);
    const double at_reference = slot_background_viscosity(reference, t0_, d0_, report_);
    Composition mass{};
    for (int slot = 1; slot <= fluid_state.ncomp; ++slot) {
      const auto i = std::size_t(slot - 1);
      const double f = ratios_.f_component[i], h_factor = std::pow(ratios_.h_component[i], 2.0 / 3);
      const double mass_ratio = molar_mass(slot) / molar_mass(reference);
      const double of_component = component_viscosity(slot, std::sqrt(f * mass_ratio) / h_factor);
      // The counterpart for viscosity, η_i = η_0·√(f·m/M_0)/h^(2/3), solved for m. Here the
      // reference value is the divisor, so where it almost vanishes the ratio of molar masses
      // stands in.
      const double ratio =
          (at_reference <= 1.0e-6 ? mass_ratio : of_component / at_reference) * h_factor / std::sqrt(f);
      mass[i] = ratio * ratio * molar_mass(reference);
    }
    // Dividing by h² turns the sum's h^(4/3) into the h^(-2/3) of a pure fluid.
    const double scale = one_fluid_sum(x_, ratios_, mass) / (ratios_.h * ratios_.h * std::sqrt(molar_mass(reference)));
    const double hard_spheres = d_ > 1.0e-6 ? hard_sphere_excess_viscosity(t_, d_, x_, ratios_.h_component) : 0;
    return at_reference * scale + kinetic_mixture_viscosity(t_, x_) + hard_spheres;
  }

  /// What the density adds to a component's viscosity, by its own correlation where that holds.
  double component_viscosity(int slot, double scale) {
    const ComponentState at = component_state(slot, t_, d_, ratios_);
    if (!by_corresponding_states(fluid_state.fluid[slot].eta_model)) {
      // A local report, because leaving the component's range is no error here: the reference
      // fluid takes over below and the caller need not hear of it.
      ErrorReport range;
      check_slot_range("ETA", slot, at.t, at.d, 0, range);
      if (range.number == 0) return slot_background_viscosity(slot, at.t, at.d, range);
    }
    const double d0 = viscosity_shape_factor(slot, at.t_reduced, at.d_reduced) * ratios_.h * d_;
    flag_range(t0_, d0, viscosity_limits_, viscosity_flags_);
    return slot_background_viscosity(reference, t0_, d0, report_) * scale;
  }

  /// The enhancement of a fluid at a state that belongs to the mixture's liquid or vapour. Between the fluid's own two
  /// phases its compressibility has a pole and then the wrong sign: there its saturated phase is taken.
  double enhancement(int slot, double t, double d, bool liquid) {
    const Fluid& fluid = fluid_state.fluid[slot];
    // Well below the critical temperature no pole is in reach, and the estimate of the densities is worse.
    const double closeness = std::clamp((t_ / critical_.t - 0.91) / 0.06, 0.0, 1.0);
    // The correction fades in with the mixture's reduced temperature: none up to 0.91, half at
    // 0.94, full from 0.97. A liquid density is raised to at least the saturated one and a vapour
    // density lowered to at most that. Above the fluid's critical temperature there are no two
    // phases to avoid.
    if (closeness > 0 && t < fluid.t_crit) {
      const auto saturated = estimated_saturated_densities(t, fluid.t_crit, fluid.d_crit, fluid.acentric);
      d = std::lerp(d, liquid ? std::max(d, saturated.liquid) : std::min(d, saturated.vapour), closeness);
    }
    return slot_critical_enhancement(slot, t, d, report_);
  }

  /// Near the mixture's critical point the enhancement is taken at the same distance from the reference fluid's:
  /// conformal states are uncertain there, and the enhancement is steep.
  double critical_enhancement(double scale) {
    const Fluid& fluid = fluid_state.fluid[reference];
    const double t_reduced = t_ / critical_.t, d_reduced = d_ / critical_.d;
    // The weight is 0 at the critical point and 1 from 20 % away in temperature or 40 % in
    // density. At a reduced temperature of 0.9 it is 0.5, so the conformal temperature and 0.9
    // times the reference's critical temperature count equally.
    const double t_weight = std::min(5 * std::abs(1 - t_reduced), 1.0);
    const double d_weight = std::min(2.5 * std::abs(1 - d_reduced), 1.0);
    const double t = t_weight * t0_ + (1 - t_weight) * t_reduced * fluid.t_crit;
    const double d = d_weight * d0_ + (1 - d_weight) * d_reduced * fluid.d_crit;
    const bool liquid = d_reduced > 1;
    double result = enhancement(reference, t, d, liquid) * scale, own = 0, own_share = 0;
    for (int slot = 1; slot <= fluid_state.ncomp; ++slot) {
      const Fluid& component = fluid_state.fluid[slot];
      // Components that have their own conductivity correlation supply their own enhancement at
      // the mixture's reduced state; the others leave their share to the reference fluid.
      if (by_corresponding_states(component.tcx_model)) continue;
      const double share = x_[std::size_t(slot - 1)];
      own += share * enhancement(slot, t_reduced * component.t_crit, d_reduced * component.d_crit, liquid);
      own_share += share;
    }
    // `own` is already weighted by composition. With own correlations for 0.3 of the mixture, the
    // scaled reference enhancement counts for the other 0.7.
    return (1 - own_share) * result + own;
  }

  /// Properties for which the reference fluid had to be used outside its range are taken back.
  void report_range(double& viscosity, double& conductivity) {
    const RangeFlags &eta = viscosity_flags_, &tcx = conductivity_flags_;
    const bool eta_out = eta.temperature || eta.density, tcx_out = tcx.temperature || tcx.density;
    if (!eta_out && !tcx_out) return;
    if (eta_out) viscosity = not_calculated;
    if (tcx_out) conductivity = not_calculated;

    const bool both = eta_out && tcx_out;
    const bool temperature = eta.temperature || tcx.temperature, density = eta.density || tcx.density;
    const Int group = both ? -50 : tcx_out ? -30 : -40;
    // The group tells the property and the last digit the cause, 5 for temperature, 6 for density,
    // 7 for both: -36 is a conductivity lost to the density, -47 a viscosity lost to both, -55
    // both properties lost to the temperature.
    const Int number = group - (temperature && density ? 7 : density ? 6 : 5);
    const std::string_view correlation = both      ? "viscosity and thermal conductivity correlations; "
                                         : tcx_out ? "thermal conductivity correlation; "
                                                   : "viscosity correlation; ";
    const RangeFlags& out = tcx_out ? tcx : eta;
    const Limits& limits = tcx_out ? conductivity_limits_ : viscosity_limits_;
    std::string_view input;
    // The input state is reported when two properties or two quantities are concerned. A single
    // cause for a single property replaces it below by the conformal value and the limit it broke.
    std::string values = join({"T_in = ", decimal(t_, 8, 2), " K; rho_in = ", decimal(d_, 8, 4), " mol/L"});
    if (temperature && density) {
      input = both ? "T and/or rho input to ECS-transport method are" : "T and rho input to ECS-transport method are";
    } else if (both) {
      input = density ? "density input to ECS-transport method is" : "temperature input to ECS-transport method is";
    } else if (density) {
      input = "conformal density in ECS-transport method is";
      values = join(
          {"rho_conf = ", decimal(out.density_out, 8, 4), " mol/L; rho_max = ", decimal(limits.d_max, 8, 4), " mol/L"});
    } else {
      input = "conformal temperature in ECS-transport method is";
      values = join({"T_conf = ", decimal(out.temperature_out, 8, 2), " K; T_min,max = ", decimal(limits.t_min, 8, 2),
                     ",", decimal(limits.t_max, 8, 2), " K"});
    }
    report_.set(number, join({"[TRNECS warning ", std::to_string(number), "] ", input,
                              " outside range of reference fluid ", correlation, values}));
  }

  const double t_, d_;
  // These are references, so composition, critical point and report have to outlive the object.
  const Composition& x_;
  const CriticalPoint& critical_;
  ErrorReport& report_;
  double t0_ = 0, d0_ = 0;  // the conformal state of the reference fluid
  ConformalRatios ratios_;
  Limits viscosity_limits_, conductivity_limits_;
  RangeFlags viscosity_flags_, conductivity_flags_;
};

}  // namespace

void set_up_ecs_transport(FluidFile& file, int slot, const CasNumber& cas_no, ReferenceFluid& fluid,
                          ErrorReport& report) {
  if (file.unit() < 1) return refuse_compiled_data("SETTRN", file, cas_no, report);
  report.clear();
  CorrespondingStatesTransport& model = corresponding_states_transport[slot] = {};
  file.read_limits(model.limits);
  // The line holds the equation of state code in characters 1 to 3 and the name of the reference
  // fluid's file from character 5 on.
  const auto code_and_name = file.read_text<84>();
  fluid.eos_model = code_and_name.characters(1, 3);
  fluid.fluid_file = without_padding(code_and_name.characters(5, 84));
  fluid.eta_model = file.read_text<3>();
  fluid.tcx_model = file.read_text<3>();
  file.read(model.lj_flag);
  file.read(model.lj_sigma);
  file.read(model.lj_epsk);
  // Files of earlier versions have no such count, and reading one would take the number that
  // follows. The count then keeps its initial value.
  if (fluid_state.fluid[slot].file_version >= 6.0009) file.read(model.internal_energy_terms);
  const Int terms = model.internal_energy_terms;
  const bool fits = terms >= 0 && terms <= CorrespondingStatesTransport::max_rows;
  for (Int i = 0; fits && i < terms; ++i) file.read_all(model.internal_energy[std::size_t(i)]);
  // The conditions run from left to right, so the viscosity rows are read before those of the
  // conductivity, as they follow in the file. A failure anywhere empties the whole model rather
  // than leaving half of one.
  if (!fits || !read_shape_factor(file, model.viscosity) || !read_shape_factor(file, model.conductivity) ||
      file.failed()) {
    model = {};
    refuse_section("SETTRN", 101, report);
  }
}

void find_ecs_transport(double t, double d, const Composition& x, double& viscosity, double& conductivity,
                        ErrorReport& report) {
  report.clear();
  // Set before the first check, so the early returns below hand back "not calculated" and not
  // whatever the caller passed in.
  viscosity = conductivity = not_calculated;
  const Fluid& fluid = fluid_state.fluid[reference];
  const auto refuse = [&](std::string_view why) {
    viscosity = conductivity = not_calculated;
    report.set(59, join({"[TRNECS error 59] ", why}));
  };
  // The negated comparison also refuses a critical temperature that is no number.
  if (is(fluid.eos_model, "NUL") || !(fluid.t_crit > 0)) {
    return refuse("no reference fluid is loaded for the transport properties");
  }
  CriticalPoint critical;
  find_critical_point(x, critical, report);
  if (!(critical.t > 0)) return;  // an estimate for a mixture is good enough, nothing at all is not
  CorrespondingStates(t, d, x, critical, report).compute(viscosity, conductivity);
  // The sum stops being finite when either property does, so one test covers both, and both are
  // withdrawn together.
  if (!std::isfinite(viscosity + conductivity)) refuse("there are no transport properties for this input");
}

ConductivityVirial conductivity_virial(int slot, double t, ErrorReport& report) {
  report.clear();
  const double viscosity = kinetic_viscosity(slot, t), translational = translational_conductivity(slot, viscosity);
  // Splits the dilute conductivity in the same way as the mixture does: by the kinetic relations
  // for a corresponding states model, by the fluid's own correlation otherwise.
  const double dilute = by_corresponding_states(fluid_state.fluid[slot].tcx_model)
                            ? internal_conductivity(slot, t, viscosity) + translational
                            : slot_dilute_conductivity(slot, t, report);
  const CorrespondingStatesTransport& molecule = corresponding_states_transport[slot];
  const double reduced = t / molecule.lj_epsk, ratio = dilute / translational;
  // A fit in the reduced temperature, with a pole at 0.04953; at 1 it gives about 3.25. For a
  // monatomic gas `ratio` is 1 and the result is this value times the covolume. Inner motion
  // lowers it: a ratio of 2 leaves (3.25 - 0.625) / 2, about 1.31 covolumes.
  const double of_monatomic_gas = (0.114 * reduced + 2.9749) / (reduced - 0.04953);
  const double covolume = 1.26127336 * std::pow(molecule.lj_sigma, 3);  // of hard spheres
  return {dilute, translational, covolume * (of_monatomic_gas - 0.625 * (ratio - 1)) / ratio};
}

}  // namespace reffluid
