/*
 * Reads the viscosity coefficients of one slot from a fluid file and computes the dilute,
 * initial-density and residual parts from them. The set-up of model 1 packs groups of varying size
 * one after another into a single row table, and its evaluators find a group by adding the counts
 * of those before it. Model 2 has a fixed set of coefficients at fixed positions. Both share
 * `viscosity_model`, which must have been filled for the slot before an evaluator is called.
 */
#include "reffluid/transport/viscosity.h"

#include <algorithm>
#include <cmath>

#include "reffluid/common/message_text.h"
#include "reffluid/common/transport_state.h"
#include "reffluid/transport/collision_integral.h"

namespace reffluid {
namespace {

using Row = ViscosityModel::Row;

void refuse(std::string_view routine, int slot, ErrorReport& report) {
  viscosity_model[slot] = {};
  // No viscosity table in transport.cpp knows this code, so later calls answer 0 with error 49.
  fluid_state.fluid[slot].eta_model = "NUL";
  refuse_section(routine, 101, report);
}

/// Models with a number and nothing else.
void refuse_reserved(char model, FluidFile& file, int slot, const CasNumber& cas_no, ErrorReport& report) {
  if (file.unit() < 1) return refuse_compiled_data(join({"SETVS", {&model, 1}}), file, cas_no, report);
  fluid_state.fluid[slot].eta_crit_model = "NUL";
  report.set(49, join({"[SETUP error 49] viscosity model #",
                       {&model, 1},
                       " specified in fluid file but not implemented in code."}));
}

}  // namespace

void set_up_viscosity_1(FluidFile& file, int slot, const CasNumber& cas_no, ErrorReport& report) {
  if (file.unit() < 1) return refuse_compiled_data("SETVS1", file, cas_no, report);
  report.clear();
  Fluid& fluid = fluid_state.fluid[slot];
  ViscosityModel& model = viscosity_model[slot] = {};
  RowGroups rows(model.eta_rows);

  file.read_limits(fluid.eta_limits);
  file.read(model.n_dilute);
  // Without dilute rows the file has no collision model and no molecular parameters either, so the
  // whole block is skipped.
  if (model.n_dilute >= 1) {
    fluid.ci_model = file.read_text<3>();
    file.read(model.lj_sigma);
    file.read(model.lj_epsk);
    file.read(model.t_red_dilute, model.eta_red_dilute);
    for (Row& row : rows.next(model.n_dilute)) file.read(row.c, row.t);
  }
  file.read(model.n_initial);
  if (model.n_initial >= 1) {
    file.read(model.t_red_initial, model.b_red_initial);
    for (Row& row : rows.next(model.n_initial)) file.read(row.c, row.t);
  }
  // Names the six counts by reference, so reading them fills `n_resid`. Their order is the order
  // of the groups in the file and of the `take_rows` calls in `residual_viscosity_1`.
  auto& [close_packed, polynomial, numerator, denominator, exponential, exponential_denominator] = model.n_resid;
  file.read(close_packed, polynomial, numerator, denominator, exponential, exponential_denominator);
  if (std::ranges::max(model.n_resid) >= 1) {
    file.read(model.t_red_resid, model.d_red_resid, model.eta_red_resid);
    for (Row& row : rows.next(close_packed)) file.read(row.c, row.t);
    for (const Int count : {polynomial, numerator, denominator}) {
      for (Row& row : rows.next(count)) file.read(row.c, row.t, row.d, row.e, row.l);
    }
    for (const Int count : {exponential, exponential_denominator}) {
      // These rows have no `e` in the file, unlike the three groups before, so it keeps the value
      // of the emptied model.
      for (Row& row : rows.next(count)) file.read(row.c, row.t, row.d, row.l);
    }
  }
  fluid.eta_crit_model = file.read_text<3>();
  if (file.failed() || rows.overflowed()) refuse("SETVS1", slot, report);
}

void set_up_viscosity_2(FluidFile& file, int slot, const CasNumber& cas_no, ErrorReport& report) {
  if (file.unit() < 1) return refuse_compiled_data("SETVS2", file, cas_no, report);
  report.clear();
  Fluid& fluid = fluid_state.fluid[slot];
  ViscosityModel& model = viscosity_model[slot] = {};
  file.read_limits(fluid.eta_limits);
  fluid.ci_model = file.read_text<3>();
  file.read(model.lj_sigma);
  file.read(model.lj_epsk);
  // The first coefficient belongs to the dilute gas; the other eleven go to `dense_viscosity`.
  for (std::size_t i = 0; i < 12; ++i) file.read(model.eta_rows[i].c);
  fluid.eta_crit_model = "NUL";
  if (file.failed()) refuse("SETVS2", slot, report);
}

void set_up_viscosity_3(FluidFile& file, int slot, const CasNumber& cas_no, ErrorReport& report) {
  refuse_reserved('3', file, slot, cas_no, report);
}
void set_up_viscosity_4(FluidFile& file, int slot, const CasNumber& cas_no, ErrorReport& report) {
  refuse_reserved('4', file, slot, cas_no, report);
}
void set_up_viscosity_5(FluidFile& file, int slot, const CasNumber& cas_no, ErrorReport& report) {
  refuse_reserved('5', file, slot, cas_no, report);
}
void set_up_viscosity_6(FluidFile& file, int slot, const CasNumber& cas_no, ErrorReport& report) {
  refuse_reserved('6', file, slot, cas_no, report);
}

double dilute_viscosity_1(int slot, double t) {
  const ViscosityModel& model = viscosity_model[slot];
  if (model.n_dilute == 0) return 0;
  const double tau = t / model.t_red_dilute;
  // The first row is the factor of the collision term and its exponent is not used; the loop
  // therefore starts at 1 and adds the remaining rows as plain powers.
  double eta = model.eta_rows[0].c * std::sqrt(tau) /
               (collision_integral_at(slot, t, model.lj_epsk) * model.lj_sigma * model.lj_sigma);
  for (std::size_t i = 1; i < std::size_t(model.n_dilute); ++i) {
    eta += model.eta_rows[i].c * std::pow(tau, model.eta_rows[i].t);
  }
  return eta * model.eta_red_dilute;
}

double initial_viscosity_1(int slot, double t) {
  const ViscosityModel& model = viscosity_model[slot];
  if (model.n_initial == 0) return 0;
  double sum = 0;
  // The rows follow the dilute ones: with 3 dilute and 2 initial rows these are rows 3 and 4.
  for (Int i = model.n_dilute; i < model.n_dilute + model.n_initial; ++i) {
    const Row& row = model.eta_rows[std::size_t(i)];
    sum += row.c * std::pow(t / model.t_red_initial, row.t);
  }
  return model.b_red_initial * sum;
}

double residual_viscosity_1(int slot, double t, double d) {
  const ViscosityModel& model = viscosity_model[slot];
  if (std::ranges::max(model.n_resid) == 0) return 0;
  const double tau = t / model.t_red_resid, delta = d / model.d_red_resid;
  // A correlation in plain mol/L damps with the density over the critical one.
  const bool plain = std::abs(model.d_red_resid - 1) < 0.0010000000474974513;
  // Only the damping changes its scale; the powers in `term` keep `delta`. With a reducing density
  // of 1, a critical one of 10 and d = 20, damping uses 2 and the powers use 20.
  const double damping_delta = plain ? d / fluid_state.fluid[slot].d_crit : delta;

  const Row* next = model.eta_rows.data() + model.n_dilute + model.n_initial;
  // Hands out the next group and moves `next` behind it, so the groups must be taken from 0 to 5
  // without a gap, even when one is empty.
  const auto take_rows = [&](int group) {
    const std::span<const Row> rows(next, std::size_t(model.n_resid[std::size_t(group)]));
    next += rows.size();
    return rows;
  };
  const auto damping = [&](const Row& row) { return row.l > 0 ? std::exp(-std::pow(damping_delta, row.l)) : 1.0; };

  double close_packed = 0;
  const auto close_packed_rows = take_rows(0);
  for (const Row& row : close_packed_rows) close_packed += row.c * std::pow(tau, row.t);
  // Without such rows the factor in `term` has to be neutral, and 1 to any power is 1.
  if (close_packed_rows.empty()) close_packed = 1;
  const auto term = [&](const Row& row) {
    return row.c * std::pow(tau, row.t) * std::pow(delta, row.d) * std::pow(close_packed, row.e);
  };

  double eta = 0;
  for (const Row& row : take_rows(1)) eta += term(row) * damping(row);

  // In the rational part a damping factor acts on all rows up to its own.
  const auto damped_sum = [&](std::span<const Row> rows) {
    double sum = rows.empty() ? 1 : 0;
    // The sum so far is damped together with the new term. Terms 2, 3 and 4 with damping 1, 0.5
    // and 1 give 2, then (2 + 3) * 0.5 = 2.5, then 6.5.
    for (const Row& row : rows) sum = (sum + term(row)) * damping(row);
    return sum;
  };
  const auto numerator = take_rows(2), denominator = take_rows(3);
  // An empty side counts as 1, so a numerator or denominator may stand alone. With both empty the
  // quotient would add 1, hence the test.
  if (!numerator.empty() || !denominator.empty()) eta += damped_sum(numerator) / damped_sum(denominator);

  const auto plain_sum = [&](std::span<const Row> rows) {
    double sum = rows.empty() ? 1 : 0;
    for (const Row& row : rows) sum += term(row);
    return sum;
  };
  const auto exponent = take_rows(4), divisor = take_rows(5);
  // The same rule for empty sides; without the test a fluid with neither group would gain exp(1),
  // about 2.72, before scaling.
  if (!exponent.empty() || !divisor.empty()) eta += std::exp(plain_sum(exponent) / plain_sum(divisor));
  return eta * model.eta_red_resid;
}

double dilute_viscosity_2(int slot, double t) {
  const ViscosityModel& model = viscosity_model[slot];
  return model.eta_rows[0].c * std::sqrt(t) /
         (collision_integral_at(slot, t, model.lj_epsk) * model.lj_sigma * model.lj_sigma);
}

double residual_viscosity_2(int slot, double t, double d) {
  std::array<double, 11> g;
  // Skips row 0, the dilute factor, so `g[0]` is row 1 and `g[10]` is row 11.
  for (std::size_t i = 0; i < g.size(); ++i) g[i] = viscosity_model[slot].eta_rows[i + 1].c;
  return dense_viscosity(g, t, d, fluid_state.fluid[slot].d_crit);
}

// Needs a positive temperature, a density not below 0 and a critical density other than 0, because
// of the logarithm, the fractional powers and the division.
double dense_viscosity(const std::array<double, 11>& g, double t, double d, double d_crit) {
  const double log_t = g[2] - std::log(t / g[3]);
  const double theta = (d - d_crit) / d_crit;
  const double a = g[4] + g[5] / t;
  const double b =
      std::pow(d, 0.1) * (g[6] + g[7] / std::pow(t, 1.5)) + theta * std::sqrt(d) * (g[8] + g[9] / t + g[10] / (t * t));
  // Subtracting exp(a) makes the result vanish at zero density: there b is 0, so the exponentials
  // cancel and the first term is 0 as well.
  return d * (g[0] + g[1] * log_t * log_t) + std::exp(a + b) - std::exp(a);
}

}  // namespace reffluid
