/*
 * Reads the thermal conductivity coefficients of one slot from a fluid file and computes the
 * dilute-gas and background parts from them. A set-up function empties the slot's entry in the
 * shared `conductivity_model` and fills it in file order; when reading fails, `refuse` empties it
 * again. The evaluating functions find their rows by the stored counts or by fixed positions, so a
 * change to the layout in a set-up must be matched in its evaluators. They return plain numbers
 * without a report and need the set-up to have run for the slot.
 */
#include "reffluid/transport/thermal_conductivity.h"

#include <algorithm>
#include <cmath>

#include "reffluid/common/message_text.h"
#include "reffluid/common/transport_state.h"
#include "reffluid/equations/model_dispatch.h"
#include "reffluid/transport/collision_integral.h"

namespace reffluid {
namespace {

using Row = ConductivityModel::Row;

void refuse(std::string_view routine, int slot, ErrorReport& report) {
  conductivity_model[slot] = {};
  // This code is in neither the dilute nor the background table of transport.cpp, so a later call
  // for those parts answers 0 with error 39 instead of evaluating an empty model.
  fluid_state.fluid[slot].tcx_model = "NUL";
  refuse_section(routine, 101, report);
}

/// Models with a number and nothing else.
void refuse_reserved(char model, FluidFile& file, int slot, const CasNumber& cas_no, ErrorReport& report) {
  if (file.unit() < 1) return refuse_compiled_data(join({"SETTC", {&model, 1}}), file, cas_no, report);
  fluid_state.fluid[slot].tcx_crit_model = "NUL";
  report.set(39, join({"[SETUP error 39] thermal conductivity model #",
                       {&model, 1},
                       " specified in fluid file but not implemented in code."}));
}

/// Heat capacity of the molecule's inner motion over that of an atom gas, J/(mol K).
double internal_heat_capacity(int slot, double t) {
  return slot_ideal_gas_cp(slot, t) - 2.5 * fluid_state.gas_constant;
}

}  // namespace

void set_up_conductivity_1(FluidFile& file, int slot, const CasNumber& cas_no, ErrorReport& report) {
  if (file.unit() < 1) return refuse_compiled_data("SETTC1", file, cas_no, report);
  report.clear();
  Fluid& fluid = fluid_state.fluid[slot];
  ConductivityModel& model = conductivity_model[slot] = {};
  RowGroups rows(model.tcx_rows);

  file.read_limits(fluid.tcx_limits);
  file.read(model.n_dg_num, model.n_dg_den);
  // The file holds these reducing values only when there are numerator rows; reading them
  // regardless would consume numbers that belong to what follows.
  if (model.n_dg_num >= 1) file.read(model.t_red_dg, model.tcx_red_dg);
  for (Row& row : rows.next(model.n_dg_num)) file.read(row.c, row.t);
  for (Row& row : rows.next(model.n_dg_den)) file.read(row.c, row.t);
  file.read(model.n_bg_num, model.n_bg_den);
  if (std::max(model.n_bg_num, model.n_bg_den) >= 1) {
    file.read(model.t_red_bg, model.d_red_bg, model.tcx_red_bg);
    for (const Int count : {model.n_bg_num, model.n_bg_den}) {
      for (Row& row : rows.next(count)) file.read(row.c, row.t, row.d, row.e);
    }
  }
  fluid.tcx_crit_model = file.read_text<3>();
  // Checked once after the last read: a failed read or too many rows discards the whole model, not
  // just the group concerned.
  if (file.failed() || rows.overflowed()) refuse("SETTC1", slot, report);
}

void set_up_conductivity_2(FluidFile& file, int slot, const CasNumber& cas_no, ErrorReport& report) {
  if (file.unit() < 1) return refuse_compiled_data("SETTC2", file, cas_no, report);
  report.clear();
  Fluid& fluid = fluid_state.fluid[slot];
  ConductivityModel& model = conductivity_model[slot] = {};
  file.read_limits(fluid.tcx_limits);
  fluid.ci_model = file.read_text<3>();
  for (std::size_t i = 0; i < 13; ++i) file.read(model.tcx_rows[i].c);
  fluid.tcx_crit_model = file.read_text<3>();
  // The code of the critical model stands between two runs of numbers, hence the split loop.
  // Positions 0 to 4 serve the dilute gas and 5 to 12 the background.
  for (std::size_t i = 13; i < 30; ++i) file.read(model.tcx_rows[i].c);
  if (file.failed()) refuse("SETTC2", slot, report);
}

void set_up_conductivity_3(FluidFile& file, int slot, const CasNumber& cas_no, ErrorReport& report) {
  refuse_reserved('3', file, slot, cas_no, report);
}
void set_up_conductivity_4(FluidFile& file, int slot, const CasNumber& cas_no, ErrorReport& report) {
  refuse_reserved('4', file, slot, cas_no, report);
}
void set_up_conductivity_5(FluidFile& file, int slot, const CasNumber& cas_no, ErrorReport& report) {
  refuse_reserved('5', file, slot, cas_no, report);
}
void set_up_conductivity_6(FluidFile& file, int slot, const CasNumber& cas_no, ErrorReport& report) {
  refuse_reserved('6', file, slot, cas_no, report);
}

double dilute_conductivity_1(int slot, double t) {
  constexpr double heat_capacity_mark = -99;  // as exponent: the row scales the sum in front of it
  const ConductivityModel& model = conductivity_model[slot];
  if (model.n_dg_num == 0) return 0;  // a denominator alone has no reducing temperature
  const double tau = t / model.t_red_dg;
  const Row* row = model.tcx_rows.data();
  double sum = 0;
  for (const Row* last = row + model.n_dg_num; row < last; ++row) {
    if (std::abs(row->t - heat_capacity_mark) < 1.0e-6) {
      // Scales only what has been summed so far, so the order of rows matters. With a sum of 2, a
      // coefficient of 0.5 and an internal heat capacity of 4 the sum becomes 2 * (1 + 0.5 * 4) =
      // 6; a following term of 3 is added unscaled and gives 9.
      sum *= 1 + row->c * internal_heat_capacity(slot, t);
    } else {
      sum += row->c * std::pow(tau, row->t);
    }
  }
  if (model.n_dg_den >= 1) {
    double divisor = 0;
    // `row` already stands behind the numerator, where the set-up put the denominator rows. The
    // heat capacity mark has no special meaning here.
    for (const Row* last = row + model.n_dg_den; row < last; ++row) divisor += row->c * std::pow(tau, row->t);
    sum /= divisor;
  }
  return sum * model.tcx_red_dg;
}

double background_conductivity_1(int slot, double t, double d) {
  const ConductivityModel& model = conductivity_model[slot];
  if (model.n_bg_num + model.n_bg_den == 0) return 0;
  const double tau = t / model.t_red_bg, delta = d / model.d_red_bg;
  const Row* row = model.tcx_rows.data() + model.n_dg_num + model.n_dg_den;
  // Each call moves the shared `row` on by `count`, so the numerator must be summed before the
  // denominator.
  const auto sum_rows = [&](Int count) {
    double sum = 0;
    for (const Row* last = row + count; row < last; ++row) {
      sum += row->c * std::pow(tau, row->t) * std::pow(delta, row->d);
    }
    return sum;
  };
  double sum = sum_rows(model.n_bg_num);
  if (model.n_bg_den >= 1) sum /= sum_rows(model.n_bg_den);
  return sum * model.tcx_red_bg;
}

double dilute_conductivity_2(int slot, double t) {
  const auto& h = conductivity_model[slot].tcx_rows;
  const double viscosity = h[2].c * std::sqrt(t) / (collision_integral_at(slot, t, h[1].c) * h[0].c * h[0].c);
  // Weighs the inner motion's share of the heat capacity; the 3.75 R added below is the share of
  // the molecules' translation and does not depend on it.
  const double internal_factor = h[3].c + h[4].c * h[1].c / t;
  return 0.001 * viscosity / fluid_state.fluid[slot].molar_mass *
         (internal_factor * internal_heat_capacity(slot, t) + 3.75 * fluid_state.gas_constant);
}

double background_conductivity_2(int slot, double t, double d) {
  const auto& h = conductivity_model[slot].tcx_rows;
  const double b1 = h[5].c + h[6].c / t + h[7].c / (t * t);
  const double b2 = h[8].c + h[9].c / t + h[10].c / (t * t);
  const double b3 = h[11].c + h[12].c / t;
  // The leading factor `d` makes the background vanish at zero density. With b1 = 2, b2 = 1, b3 =
  // 0.5 and d = 2 this is 2 * 4 / 2 = 4.
  return d * (b1 + b2 * d) / (1 + b3 * d);
}

}  // namespace reffluid
