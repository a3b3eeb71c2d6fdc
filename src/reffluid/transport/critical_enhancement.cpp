/*
 * Reads the coefficients of the thermal conductivity's critical enhancement from a fluid file and
 * evaluates the enhancement at a temperature and density. Set-up fills
 * `critical_enhancement[slot]` row by row in file order, and the evaluation finds its terms by
 * that order alone, so the two sides must change together. Model 2 takes its coefficients from
 * `conductivity_model` instead, and the ammonia law carries its own. Models 2 and 3 also need the
 * slot's equation of state, and both divide by a viscosity.
 */
#include "reffluid/transport/critical_enhancement.h"

#include <algorithm>
#include <cmath>

#include "reffluid/common/message_text.h"
#include "reffluid/common/transport_state.h"
#include "reffluid/equations/model_dispatch.h"
#include "reffluid/equations/state_properties.h"
#include "reffluid/transport/collision_integral.h"
#include "reffluid/transport/transport.h"
#include "reffluid/transport/viscosity.h"

namespace reffluid {
namespace {

using Row = CriticalEnhancement::Row;

constexpr double exp_of_minus_500 = 7.124576406741362e-218;  // stands for everything smaller

// Answers a unit number below 1 before the slot is touched, so coefficients it already holds stay
// as they are.
void refuse_compiled(char model, const CasNumber& cas_no, ErrorReport& report) {
  report.set(39, join({"[SETUP error 39] block data option for t.c. crit model #",
                       {&model, 1},
                       " specified for CAS # ",
                       cas_no.padded(),
                       " but not implemented in code."}));
}

// Undoes a partly read section: the coefficients return to their defaults and the model code
// becomes "NUL", so that no half-filled table remains selected.
void refuse(std::string_view routine, int slot, ErrorReport& report) {
  critical_enhancement[slot] = {};
  fluid_state.fluid[slot].tcx_crit_model = "NUL";
  refuse_section(routine, 101, report);
}

/// Models with a number and nothing else.
void refuse_reserved(char model, FluidFile& file, int slot, const CasNumber& cas_no, ErrorReport& report) {
  const std::string name = join({"TK", {&model, 1}});
  if (file.unit() < 1) {
    return report.set(101, join({"[SET", name, " error 101] illegal file specified for icomp =", whole(slot, 3),
                                 "; nread = ", whole(file.unit(), 4), "; CAS no. = ", cas_no.padded()}));
  }
  report.set(39, join({"[SETUP error 39] model ", name, " for the thermal conductivity critical enhancement ",
                       "specified in fluid file but not implemented in code."}));
}

/// What both models begin with: limits, counts and reducing values.
void read_head(FluidFile& file, CriticalEnhancement& model) {
  file.read_limits(model.limits);
  file.read(model.n_ce_num, model.n_ce_den, model.n_ce_exp, model.n_ce_spare);
  // The reducing values are in the file only if there is a term to reduce; reading them regardless
  // would swallow the numbers that follow.
  if (std::max(model.n_ce_num, model.n_ce_den) >= 1) file.read(model.t_red_ce, model.d_red_ce, model.tcx_red_ce);
}

/// A negative reducing temperature asks for its ratio to the temperature instead of the other way round.
double reduced_temperature(double t, double t_red) {
  // At 600 K a `t_red` of 300 gives 2, and -300 gives 0.5. Zero takes the first branch and so
  // never becomes a divisor.
  return t_red <= 0 ? -t_red / t : t / t_red;
}

}  // namespace

void set_up_critical_enhancement_1(FluidFile& file, int slot, const CasNumber& cas_no, ErrorReport& report) {
  if (file.unit() < 1) return refuse_compiled('1', cas_no, report);
  CriticalEnhancement& model = critical_enhancement[slot] = {};
  read_head(file, model);
  // The groups are laid one behind the other: numerator, denominator, exponential. Running out of
  // rows is only noted here and checked once after the last read.
  RowGroups rows(model.tkx_rows);
  for (const Int count : {model.n_ce_num, model.n_ce_den}) {
    for (Row& row : rows.next(count)) file.read(row.w[0], row.w[1], row.w[2], row.w[3], row.w[4], row.flag);
  }
  if (model.n_ce_exp >= 1) file.read(model.t_red_ce_exp, model.d_red_ce_exp);
  for (Row& row : rows.next(model.n_ce_exp)) {
    // The powers stand between the shifts in the file: coefficient, shift and power of the
    // temperature, shift and power of the density, flag. The flag must be read to stay in step,
    // although the evaluation looks at it only in denominator rows.
    file.read(row.w[0], row.w[1], row.ipow_tau, row.w[2], row.ipow_del, row.flag);
  }
  if (file.failed() || rows.overflowed()) refuse("SETTK1", slot, report);
}

// Each row holds a single number, whose meaning is its position: `critical_enhancement_3` picks
// rows 0 to 2 and 5 to 8 by index.
void set_up_critical_enhancement_3(FluidFile& file, int slot, const CasNumber& cas_no, ErrorReport& report) {
  if (file.unit() < 1) return refuse_compiled('3', cas_no, report);
  CriticalEnhancement& model = critical_enhancement[slot] = {};
  read_head(file, model);
  RowGroups rows(model.tkx_rows);
  for (Row& row : rows.next(model.n_ce_num)) file.read(row.w[0]);
  if (file.failed() || rows.overflowed()) refuse("SETTK3", slot, report);
}

void set_up_critical_enhancement_4(FluidFile& file, int slot, const CasNumber& cas_no, ErrorReport& report) {
  refuse_reserved('4', file, slot, cas_no, report);
}
void set_up_critical_enhancement_5(FluidFile& file, int slot, const CasNumber& cas_no, ErrorReport& report) {
  refuse_reserved('5', file, slot, cas_no, report);
}
void set_up_critical_enhancement_6(FluidFile& file, int slot, const CasNumber& cas_no, ErrorReport& report) {
  refuse_reserved('6', file, slot, cas_no, report);
}

// A ratio of two sums times the exponential of a third. `row` is never set back between the loops,
// since each group starts where the one before it ended. Exponential terms only scale the ratio;
// without numerator or denominator terms the answer is zero.
double critical_enhancement_1(int slot, double t, double d) {
  const CriticalEnhancement& model = critical_enhancement[slot];
  const Row* row = model.tkx_rows.data();
  double result = 0;
  if (model.n_ce_num + model.n_ce_den >= 1) {
    const double tau = reduced_temperature(t, model.t_red_ce), delta = d / model.d_red_ce;
    double numerator = 0, denominator = 0;
    for (const Row* last = row + model.n_ce_num; row < last; ++row) {
      const auto& w = row->w;
      numerator += w[0] * std::pow(tau + w[1], w[2]) * std::pow(delta + w[3], w[4]);
    }
    for (const Row* last = row + model.n_ce_den; row < last; ++row) {
      const auto& w = row->w;
      // Flag 99 folds the temperature axis at half of `w[1]`: with `w[1]` = 2, both tau = 0.7 and
      // tau = 1.3 give 1.3. For a positive `w[1]` the base of the power thus stays positive.
      const double distance = row->flag == 99 ? std::max(w[1] - tau, tau) : tau + w[1];
      denominator += w[0] * std::pow(distance, w[2]) * std::pow(delta + w[3], w[4]);
    }
    result = model.n_ce_den >= 1 ? numerator / denominator : numerator;
  }
  if (model.n_ce_exp >= 1) {
    const double tau = reduced_temperature(t, model.t_red_ce_exp), delta = d / model.d_red_ce_exp;
    double sum = 0;
    for (const Row* last = row + model.n_ce_exp; row < last; ++row) {
      sum += row->w[0] * std::pow(delta + row->w[2], row->ipow_del) * std::pow(tau + row->w[1], row->ipow_tau);
    }
    result *= sum >= -500 ? std::exp(sum) : exp_of_minus_500;
  }
  return result * model.tcx_red_ce;
}

// Amplitude from the slopes of the equation of state, times a damping away from the critical
// point, divided by a viscosity built from the same coefficient list. The early return keeps the
// division by `d` below from blowing up.
double critical_enhancement_2(int slot, double t, double d) {
  if (d < 1.0e-6) return 0;
  const Fluid& fluid = fluid_state.fluid[slot];
  const double r = fluid_state.gas_constant, p_crit = 1000 * fluid.p_crit;
  std::array<double, 31> h{};  // counted from 1
  for (std::size_t i = 1; i <= 30; ++i) h[i] = conductivity_model[slot].tcx_rows[i - 1].c;

  const ReducingPoint reducing = slot_reducing_point(slot);
  const double tau = reducing.t / t, delta = d / reducing.d;
  const HelmholtzDerivatives phi = slot_residual_energy(slot, tau, delta);
  // The factor 1000 brings both slopes to the Pa of `p_crit`, which leaves `x` without a unit.
  const double dpdd = 1000 * r * t * (1 + delta * (2 * phi.d01 + delta * phi.d02));
  const double dpdt = 1000 * r * d * (1 + delta * phi.d01 - delta * tau * phi.d11);
  const double x = p_crit * d / (fluid.d_crit * fluid.d_crit * dpdd);
  const double y = t * fluid.d_crit * dpdt / d;
  const double amplitude = h[17] * h[19] * y * y * std::pow(x, h[16]) / p_crit;

  const double t_distance = std::abs(t - fluid.t_crit) / fluid.t_crit;
  const double d_distance = std::abs(d - fluid.d_crit) / fluid.d_crit;
  // Fourth powers keep the damping close to 1 around the critical point: a relative distance of
  // 0.1 counts as only 0.0001 times its coefficient.
  const double distance = h[14] * std::pow(t_distance, 4) + h[15] * std::pow(d_distance, 4);
  const double damping = distance <= 500 ? std::exp(-distance) : exp_of_minus_500;

  std::array<double, 11> g;
  // Entries 20 to 30 are exactly the eleven that `g` holds, so `g[1]` is `h[21]`.
  std::copy(h.begin() + 20, h.end(), g.begin());
  const double dilute = h[3] * std::sqrt(t) / (collision_integral_at(slot, t, h[2]) * h[1] * h[1]);
  const double viscosity = 1.0e-6 * (dilute + dense_viscosity(g, t, d, fluid.d_crit));  // Pa·s
  // The number is 6 times 3.141592654, the same 6 pi by which `critical_enhancement_3` divides.
  return amplitude * damping / (18.849555924 * h[18] * viscosity);
}

double critical_enhancement_3(int slot, double t, double d) {
  constexpr double pi = 3.141592654;
  if (d < 1.0e-6) return 0;
  const Fluid& fluid = fluid_state.fluid[slot];
  const CriticalEnhancement& model = critical_enhancement[slot];
  const auto& row = model.tkx_rows;
  const double nu = row[0].w[0], gamma = row[1].w[0], amplitude = row[2].w[0], xi_amplitude = row[5].w[0],
               chi_amplitude = row[6].w[0], cutoff_length = row[7].w[0], t_reference = row[8].w[0];

  const double scale = fluid.p_crit * d / (fluid.d_crit * fluid.d_crit);
  // Subtracts what is left of the compressibility at the reference temperature. At `t_reference`
  // itself the two terms cancel, and beyond it the difference can turn negative. Zero must be
  // returned then, because the fractional power and the division by `y` below need a positive
  // value.
  const double chi = scale / slot_dp_dd(slot, t, d) - scale / slot_dp_dd(slot, t_reference, d) * t_reference / t;
  if (chi <= 0) return 0;
  const double xi = xi_amplitude * std::pow(chi / chi_amplitude, nu / gamma);
  const double y = xi / cutoff_length;
  const auto [cv, cp] = slot_heat_capacities(slot, t, d);
  const double density_ratio = fluid.d_crit / d;
  const double crossover = 2 / pi * ((cp - cv) / cp * std::atan(y) + cv / cp * y);
  const double background = 2 / pi * (1 - std::exp(-1 / (1 / y + y * y * density_ratio * density_ratio / 3)));
  ErrorReport report;
  const double viscosity = slot_viscosity(slot, t, d, report);
  // Any number counts, warnings included. The report is local, so the caller sees a failed
  // viscosity only as a missing enhancement.
  if (report.number != 0) return 0;
  const double boltzmann = fluid_state.gas_constant / 6.0221367e23;
  // Of the 1.0e9, a factor 1000 turns mol/L into mol/m³ and 1.0e6 accounts for a viscosity in
  // µPa·s.
  return d * 1.0e9 * cp * amplitude * boltzmann * t * (crossover - background) / (6 * pi * viscosity * xi) *
         model.tcx_red_ce;
}

double ammonia_critical_enhancement(int slot, double t, double d) {
  const Fluid& fluid = fluid_state.fluid[slot];
  const double density = d * fluid.molar_mass;  // kg/m³
  // The law has a pole at the critical temperature itself and counts the distance to either side alike.
  const double distance = std::max(std::abs(t - 405.4) / 405.4, 1.0e-6);
  const double viscosity = (2.6 + 1.6 * distance) * 1.0e-5;
  const double dpdt = (2.18 - 0.12 / std::exp(17.8 * distance)) * 1.0e5;
  const double xi = 1.34e-10 * (1 + std::sqrt(distance)) / std::pow(distance, 0.63);
  const double at_critical_density = (1 + 1.429 * std::sqrt(distance)) *
                                     (1.656792e-23 * t * t * dpdt * dpdt * 4.23e-9 / std::pow(distance, 1.24)) /
                                     (18.84954071044922 * viscosity * xi) * std::exp(-36 * distance * distance);
  // Close to the critical temperature this turns negative, about -73.6 at the smallest distance;
  // only its square is used.
  const double width = 154.32999999999998 + 16.5 * std::log(distance);
  if (d / fluid.d_crit < 0.6) {
    // 19881 is 141 squared, so this branch grows with the square of density/141 and vanishes with
    // the density.
    return density * density * at_critical_density * width * width / (width * width + 31.809600000000167) / 19881;
  }
  const double offset = density - 242.88;
  // A peak over the density: the full value at 242.88 kg/m³, half of it where the offset equals
  // the width.
  return at_critical_density * width * width / (offset * offset + width * width);
}

}  // namespace reffluid
