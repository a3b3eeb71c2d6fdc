/*
 * Rates one stage of a reciprocating compressor: cylinders at work, speed, flow, capacity, power
 * and discharge temperature. `rate_piston_stage` gathers the call in a `Rating`, whose references
 * write straight into the caller's records, and runs the steps in a fixed order: cylinders,
 * temperatures, refrigerant states, rating at a speed, power correction, discharge gas. With a
 * converter at part load, `control_speed` repeats the rating through `match_speed` until the
 * capacity fits the load. Each pass overwrites the stage and cycle records, so they hold the last
 * point rated.
 */
#include "piston/rating/stage_rating.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "base/root_finder.h"
#include "piston/rating/efficiency_fits.h"
#include "piston/rating/load_steps.h"
#include "piston/rating/machines.h"
#include "piston/rating/rating_steps.h"
#include "piston/rating/reference_compressor.h"
#include "records/cycle_state.h"
#include "records/length_letters.h"
#include "records/medium_codes.h"
#include "records/messages.h"
#include "records/refrigerant_selection.h"
#include "records/stage_view.h"
#include "records/unit_results.h"
#include "refrig/properties/saturation_sides.h"
#include "refrig/properties/temperature_of_state.h"

namespace piston {
namespace {

namespace message = records::message;
using records::stage_messages;
using refrig::Side;

/// One call of the rating.
struct Rating {
  StagePart part;
  const records::CompressorDefinition& compressor;
  records::StageRecord& stage;
  records::StageCycleRecord& cycle;
  const records::StageAuxRecord& reference;
  Int medium = records::refrigerant_selection.code;
  // Initialisers run in the order of declaration, so `compressor` has to stay above this member.
  bool speed_controlled = compressor.has_converter();
  Machine machine = {};
  // Cylinders that are switched together; set for a speed-controlled drive, which adds or drops
  // them in this step.
  Int cylinder_step = 1;
  PointTemperatures at = {};
  Efficiencies given = {};  // from the caller, for a stage with neither curves nor reference
  // Set by `rate_at_speed`, corrected together with the power and then read for the discharge gas
  // at minimum load.
  double efficiency_at_minimum_load = 1;
  bool least_power_is_held = false;

  /// A plant or a part load may only pass through this point on its way to another, so it must not end there.
  bool may_pass_through() const {
    return records::is_part_load(stage.load) || part == StagePart::compound_high || part == StagePart::compound_low;
  }
  double discharge_bar() const { return 1e-5 * cycle.discharge_pressure; }
  double minimum_load() const { return 0.01 * stage.minimum_load; }
  double cylinder_share() const { return double(stage.active_cylinders) / machine.cylinders; }
};

/// An efficiency that a caller left; 1 when it is none.
Real usable(Real efficiency) {
  // 0.85 stays, while 0, 85 and NaN become 1.
  return efficiency > 0 && efficiency <= 1 ? efficiency : 1;
}

Status choose_cylinders(Rating& r) {
  records::StageRecord& stage = r.stage;
  // A speed-controlled drive keeps this 100, so `find_discharge` computes no separate temperature
  // at minimum load for it.
  stage.minimum_load = 100;
  stage.active_cylinders = r.machine.cylinders;
  if (r.compressor.model_number == "4") {
    stage.load = 100;
    return 0;
  }
  // The halves of a compound machine don't get single-cylinder unloading, whatever the stage
  // record says.
  const bool whole_stage = r.part == StagePart::high_stage || r.part == StagePart::low_stage;
  const bool single_cylinders = whole_stage && stage.extended_unload;
  if (r.speed_controlled) {
    // An eight-cylinder machine that switches pairs is looked up with 45 for a load of 40 and
    // starts with 6 cylinders; from a load of 45 on it starts with all 8. `control_speed` changes
    // the number later where the speed range demands it.
    return find_active_cylinders(r.compressor, single_cylinders, stage.load + 5, stage.active_cylinders,
                                 r.cylinder_step);
  }
  const auto snap = [&](Real& load) { return snap_load(r.compressor.model_number.padded(), single_cylinders, load); };
  // Has to be read before `snap` moves the load. Below 0.9 % the move up to the first step gives
  // no note.
  const bool off = stage.load < 0.9f;
  if (snap(stage.load) && !off && r.part != StagePart::compound_high)
    stage_messages.raise(message::stage::load_corrected);
  // Six cylinders at 33.3 % give 1.998, which needs the added 0.5 to become 2.
  stage.active_cylinders = Int(r.machine.cylinders * stage.load / 100 + 0.5f);
  // Snapping up from 1 % yields the model's smallest step, such as 25 with steps of a quarter, or
  // 100 for a model without steps.
  stage.minimum_load = 1;
  snap(stage.minimum_load);
  return 0;
}

/// A transfer computation compresses a gas between two pressures, which stand in place of the saturation temperatures
/// for the refrigerants from code 30 on. The superheat field holds the suction gas temperature.
void use_transfer_temperatures(Rating& r) {
  // Has to run after `point_temperatures`, whose compressor, liquid and suction temperatures it
  // replaces, and before the states are computed from them.
  records::StageRecord& stage = r.stage;
  stage.suction_line_superheat = 0;
  r.at.liquid = stage.condensing_temperature - 1;
  if (!records::medium::uses_slot(r.medium)) {
    r.at.te_compressor = r.at.te;
    r.at.tc_compressor = stage.condensing_temperature;
    // Keeps the suction gas at least 1 K above saturation: at -10 °C a field value of -15 becomes
    // -9.
    stage.suction_superheat = std::max(r.at.te + 1, stage.suction_superheat);
  } else {
    // A gas above its critical point has no such temperatures, and no curves go without them.
    const auto dew = refrig::temperature_at(Side::dew, r.medium, r.at.te);
    r.at.te_compressor = dew.value_or(0);
    r.at.tc_compressor = refrig::temperature_at(Side::bubble, r.medium, stage.condensing_temperature).value_or(0);
    if (dew && stage.suction_superheat < *dew + 1) {
      stage.suction_superheat = *dew + 1;
      stage_messages.raise(message::stage::suction_raised);
    }
  }
  r.cycle.suction_temperature = stage.suction_superheat;
}

/// The curves of the machine itself.
Status find_own_efficiencies(const Rating& r, Efficiencies& found) {
  const PointTemperatures& at = r.at;
  const Machine& machine = r.machine;
  const Real speed = r.stage.shaft_speed;
  if (machine.series == series::vln) {
    const Status status =
        find_series_1_efficiencies(at.te_compressor, at.tc_compressor, speed, machine.number, r.medium, found);
    // Models from 31 up gain 2 % on R22, so 0.8 becomes 0.816; neither efficiency may pass 1.
    if (status == 0 && r.medium == medium::r22 && machine.number > 30) {
      found.volumetric = std::min(1.02f * found.volumetric, 1.0f);
      found.isentropic = std::min(1.02f * found.isentropic, 1.0f);
    }
    return status;
  }
  const Status status = find_series_2_efficiencies(at.te_compressor, at.tc_compressor, speed, machine.number,
                                                   r.compressor.length_letter, r.medium, found);
  if (status == 0 && machine.series == series::krd && r.compressor.length_letter == records::length::extra_long) {
    // The ratio comes from `find_cycle_states`, which must have run. At a ratio of 7 the
    // isentropic factor is 1; below that the efficiency gains, above it loses. The volumetric
    // efficiency gains 2.5 % at a ratio of 4.5.
    const Real ratio = r.cycle.pressure_ratio;
    found.volumetric = std::min(found.volumetric * (1 + ratio / 180), 1.0f);
    found.isentropic *= 1.03f - 0.004285714f * ratio;
  }
  return status;
}

Status find_efficiencies(const Rating& r, Efficiencies& found) {
  const Int level = r.stage.efficiency_reference_level;
  const Real speed = r.stage.shaft_speed;
  // Level 0 asks for the machine's own curves and 1 to 8 for the reference compressor. Any other
  // level takes the efficiencies that the caller left in the cycle record.
  if (level == 0) {
    const Status status = find_own_efficiencies(r, found);
    if (status == fit_status::not_served) return fail_point(StageError::wrong_refrigerant, {Real(r.medium)});
    // Speeds are kept in 1/s and reported in 1/min.
    if (status == fit_status::bad_speed) return fail_point(StageError::speed_invalid, {60 * speed});
    return status == 0 ? 0 : fail_point(StageError::no_efficiencies, {r.at.te_compressor, r.at.tc_compressor});
  }
  if (level < 1 || level > 8) {
    found = r.given;
    return 0;
  }
  // The caller's record is constant, so the change goes into a copy. A fixed reference speed would
  // hide the trial speeds of the search from the curves; at part load the current speed takes its
  // place.
  records::StageAuxRecord reference = r.reference;
  if (r.speed_controlled && r.stage.load < 100) reference.reference_speed = speed;
  if (find_reference_efficiencies(reference, stage_of(r.part), r.at, r.stage, speed, found) != 0)
    return fail_point(StageError::no_reference);
  constexpr Int named_by_user = 2;
  stage_messages.raise(level == named_by_user ? message::stage::external_reference
                                              : message::stage::internal_reference);
  return 0;
}

/// Idle cylinders still rub and leak: what is left of both efficiencies with `share` of the cylinders at work.
struct PartLoad {
  double volumetric = 1, isentropic = 1;
  PartLoad() = default;
  // At 9 bar with half the cylinders, the volumetric factor is 1 - 0.5 / 3 · 0.379 = 0.937 and the
  // isentropic one about 0.832. A share of 1 makes both 1; a larger share would give NaN.
  PartLoad(double share, double discharge_bar)
      : volumetric(1 - 0.5 / std::sqrt(discharge_bar) * std::pow(1 - share, 1.4)),
        isentropic(1 - 1.6 / std::pow(discharge_bar, 0.3) * std::pow(1 - std::sqrt(share), 1.3)) {}
};

/// Flow, capacity and power at the speed and with the cylinders that the stage record holds.
Status rate_at_speed(Rating& r) {
  records::StageRecord& stage = r.stage;
  records::StageCycleRecord& cycle = r.cycle;
  Efficiencies found;
  const Status status = find_efficiencies(r, found);
  if (status != 0) return status;

  const double share = r.cylinder_share();
  // `now` goes by the cylinders at work and `least` by the minimum load. Both scale the same curve
  // values, since one call rates the two loads at one speed.
  const PartLoad now = stage.load < 100 ? PartLoad(share, r.discharge_bar()) : PartLoad();
  const PartLoad least(r.minimum_load(), r.discharge_bar());
  const double volumetric = double(found.volumetric) * stage.volumetric_correction;
  const double isentropic = double(found.isentropic) * stage.isentropic_correction;
  // The isentropic products are divisors below. The negated comparison refuses NaN as well as zero
  // and negative values.
  if (!(isentropic * std::min(now.isentropic, least.isentropic) > 0)) {
    return fail_point(StageError::no_efficiencies, {r.at.te_compressor, r.at.tc_compressor});
  }
  cycle.volumetric_efficiency = Real(now.volumetric * volumetric);
  cycle.isentropic_efficiency = Real(now.isentropic * isentropic);
  r.efficiency_at_minimum_load = least.isentropic * isentropic;

  // This is the volume of one compressor with all cylinders, so the flow takes the share of
  // cylinders at work. Capacity and power are those of one compressor too.
  const double swept = r.machine.swept_volume(stage.shaft_speed);
  const double work = double(cycle.isentropic_enthalpy) - cycle.suction_enthalpy;
  const double flow = swept / cycle.suction_volume * now.volumetric * volumetric * share;
  const double least_flow = swept / cycle.suction_volume * least.volumetric * volumetric * r.minimum_load();
  cycle.swept_volume_flow = Real(share * swept * stage.number_of_compressors);
  cycle.mass_flow = Real(flow);
  stage.cooling_capacity = Real(flow * cycle.refrigerating_effect);
  stage.shaft_power = Real(flow * work / (now.isentropic * isentropic));
  stage.shaft_power_min_load = Real(least_flow * work / r.efficiency_at_minimum_load);
  return 0;
}

/// Finds the speed at which the running cylinders give `share` of the full capacity. Where even the slowest speed gives
/// more, the search ends just below it.
Status match_speed(Rating& r, double share, double full_capacity, Real slowest) {
  const Real fastest = r.machine.maximum_speed;
  // With 30 1/s as the fastest speed, 15 as the slowest and a share of 0.7, the search rates 30
  // and then 21, between limits of 14.985 and 45. The limits lie outside the machine's range, so
  // `control_speed` can tell from the speed found that the number of cylinders has to change.
  base::SecantSearch search{.x_prev = fastest,
                            .x_curr = std::max(Real(fastest * share), slowest),
                            .x_high = 1.5f * fastest,
                            .x_low = 0.999f * slowest,
                            .x_tol = 0.01f,
                            .f_tol = 0.01f};
  const auto rate_at = [&](Real speed, Real& residual) {
    // The trial speed goes into the stage record, because `rate_at_speed` takes it from there. It
    // stays there when the search ends.
    r.stage.shaft_speed = speed;
    const Status status = rate_at_speed(r);
    // Positive while the capacity falls short of the wanted share.
    residual = Real(share - r.stage.cooling_capacity / full_capacity);
    return status;
  };
  Status status = rate_at(search.x_prev, search.f_prev);
  for (int pass = 0; pass < 50 && status == 0; ++pass) {
    status = rate_at(search.x_curr, search.f_curr);
    base::take_secant_step(search);
    // Two passes at the bound have a flat slope.
    if (search.status != 0) return status;
  }
  return status != 0 ? status : fail_point(StageError::load_not_reached);
}

/// Finds speed and cylinders of a Kelvaris drive for the stage's load. Where no number of cylinders stays within the
/// speeds of the machine, the slowest speed is relaxed.
Status control_speed(Rating& r) {
  records::StageRecord& stage = r.stage;
  const Machine& machine = r.machine;
  const double wanted = 0.01 * stage.load;
  // `rate_piston_stage` has set the highest speed, so this first rating gives the capacity of the
  // chosen cylinders at full speed.
  Status status = rate_at_speed(r);
  if (status != 0) return status;
  const double share = r.cylinder_share();
  // Scales that capacity up to all cylinders: 70 from 6 of 8 cylinders with a volumetric factor of
  // 0.95 means 70 / (0.75 · 0.95) = 98.2. The factor must be the one that `rate_at_speed` has just
  // applied.
  const double full_capacity = stage.cooling_capacity / (share * PartLoad(share, r.discharge_bar()).volumetric);

  for (const Real slowest : {machine.minimum_speed, 0.9f * machine.minimum_speed}) {
    // The tries are limited because the choice can swing between two numbers of cylinders, one too
    // many for the slowest speed and the other too few for the fastest. The second round goes on
    // from the number reached in the first.
    for (Int change = 0; change <= machine.cylinders; ++change) {
      status = match_speed(r, wanted, full_capacity, slowest);
      if (status != 0) return status;
      if (stage.shaft_speed > machine.maximum_speed && stage.active_cylinders < machine.cylinders) {
        stage.active_cylinders = std::min(stage.active_cylinders + r.cylinder_step, machine.cylinders);
      } else if (stage.shaft_speed < slowest && stage.active_cylinders > r.cylinder_step) {
        // The condition above leaves at least one cylinder at work.
        stage.active_cylinders -= r.cylinder_step;
      } else {
        // True in the second round, which allows 0.9 of the slowest speed, such as 13.5 instead of
        // 15 1/s.
        if (slowest < machine.minimum_speed) stage_messages.raise(message::stage::speed_range_left);
        if (stage.shaft_speed >= slowest) return 0;
        // Less than one step of cylinders can give: it runs on at its slowest speed.
        stage.shaft_speed = slowest;
        status = rate_at_speed(r);
        // The load becomes what the machine really gives: 14 when 10 was wanted but the slowest
        // speed still yields 14 % of the full capacity.
        stage.load = Real(100 * stage.cooling_capacity / full_capacity);
        return status;
      }
    }
  }
  return fail_point(StageError::load_not_reached);
}

/// Large machines take some kW less than their curves say, the same at every point. What is left may be less than any
/// machine needs for the gas: then that counts. Answers what was left.
Real correct_power(const Rating& r, Real& shaft_power, Real& efficiency) {
  // Power times efficiency is the isentropic power, divided here by the best efficiency allowed.
  // It has to be taken before the correction changes both values.
  const Real least_power = shaft_power * efficiency / highest_efficiency;
  correct_series_2_power(r.machine.cylinders, r.stage.shaft_speed, shaft_power, efficiency);
  const Real left = shaft_power;
  if (left < least_power) {
    shaft_power = least_power;
    efficiency = highest_efficiency;
  }
  return left;
}

Status correct_powers(Rating& r) {
  records::StageRecord& stage = r.stage;
  // The correction works on a `Real`, so the efficiency goes through a copy and back.
  Real least = Real(r.efficiency_at_minimum_load);
  r.least_power_is_held = correct_power(r, stage.shaft_power_min_load, least) < stage.shaft_power_min_load;
  r.efficiency_at_minimum_load = least;
  const Real left = correct_power(r, stage.shaft_power, r.cycle.isentropic_efficiency);
  const bool is_held = left < stage.shaft_power;
  // A held power fails the point and reports what was left, unless the point may be passed on the
  // way to another.
  return is_held && !r.may_pass_through() ? fail_point(StageError::no_power, {left}) : 0;
}

double cooled(const Rating& r, double raw) {
  // At a pressure ratio of 4.5 an extra-long machine gets 13 · 4.5 / 900 = 6.5 % on top, so 100 °C
  // becomes 106.5 °C.
  const double celsius = cooled_discharge(raw, r.at.te_compressor, r.cycle.suction_pressure);
  return r.compressor.length_letter == records::length::extra_long ? celsius * (1 + 13 * r.cycle.pressure_ratio / 900)
                                                                   : celsius;
}

/// Discharge temperature at an isentropic efficiency, with the heat that the cylinder heads give off; none when the
/// state can't be computed.
std::optional<double> discharge_temperature(const Rating& r, double efficiency) {
  const records::StageCycleRecord& cycle = r.cycle;
  const double enthalpy =
      cycle.suction_enthalpy + (double(cycle.isentropic_enthalpy) - cycle.suction_enthalpy) / efficiency;
  Status status = 0, member_status = 0;
  const Real raw =
      refrig::temperature_from_enthalpy(r.medium, cycle.discharge_pressure, Real(enthalpy), status, member_status);
  if (status != 0) return {};
  return cooled(r, raw);
}

Status find_discharge(Rating& r) {
  records::StageCycleRecord& cycle = r.cycle;
  const bool has_minimum_load = r.stage.minimum_load < 99;
  if (has_minimum_load) {
    const auto found = discharge_temperature(r, r.efficiency_at_minimum_load);
    // 999 takes the place of a temperature that can't be computed, and the note below goes with
    // it.
    cycle.discharge_temperature_min_load = Real(found.value_or(999));
    stage_messages.raise_if(!found || r.least_power_is_held, message::stage::minimum_load_approximate);
  }

  cycle.adiabatic_enthalpy =
      cycle.suction_enthalpy + (cycle.isentropic_enthalpy - cycle.suction_enthalpy) / cycle.isentropic_efficiency;
  auto found = discharge_temperature(r, cycle.isentropic_efficiency);
  const bool low_half = r.part == StagePart::compound_low;
  // Has to come before the substitute below, or it would wipe the note raised there.
  if (low_half)
    stage_messages.clear({message::stage::minimum_load_approximate, message::stage::low_discharge_approximate});
  const bool part_load = records::is_part_load(r.stage.load);
  if (!found && (low_half || part_load)) {
    // A raw 200 °C stands in. At 2 bar suction pressure and for a refrigerant other than R717,
    // that is cooled by 0.06 · 180 = 10.8 K to 189.2 °C, before the factor of an extra-long
    // machine.
    found = cooled(r, 200);
    stage_messages.raise(part_load ? message::stage::minimum_load_approximate
                                   : message::stage::low_discharge_approximate);
  }
  if (!found) return fail_point(StageError::gas_temperature_failed, {Real(r.discharge_bar())});
  const Real celsius = std::max(Real(*found), records::cycle_state.value.isentropic_temperature);
  const Status status = store_discharge(r.part, celsius, r.stage, cycle);
  // Has to follow `store_discharge`, which sets the temperature copied here.
  if (!has_minimum_load) cycle.discharge_temperature_min_load = cycle.discharge_temperature;
  return status;
}

}  // namespace

Status rate_piston_stage(StagePart part, Real line_drop, const records::CompressorDefinition& compressor,
                         records::StageRecord& stage, records::StageCycleRecord& cycle,
                         const records::StageAuxRecord& reference) {
  Rating r{part, compressor, stage, cycle, reference};
  stage_messages.clear(message::stage::speed_invalid);
  stage_messages.clear({message::stage::load_corrected, message::stage::internal_reference,
                        message::stage::external_reference, message::stage::speed_range_left,
                        message::stage::suction_raised});
  const auto machine = find_machine(compressor.model_number, compressor.length_letter);
  if (!machine) return refuse_compressor();
  r.machine = *machine;
  // Saved now, because the rating overwrites both efficiencies in the cycle record.
  r.given = {usable(cycle.volumetric_efficiency), usable(cycle.isentropic_efficiency)};
  if (r.speed_controlled) stage.shaft_speed = r.machine.maximum_speed;
  // Written as a negation so that NaN is refused too. The limits are 60 and 6000 1/min.
  if (!(stage.shaft_speed >= 1 && stage.shaft_speed <= 100))
    return fail_point(StageError::speed_invalid, {60 * stage.shaft_speed});
  if (choose_cylinders(r) != 0) return refuse_compressor();

  stage_messages.clear(message::stage::efficiencies_corrected);
  if (stage.volumetric_correction != 1 || stage.isentropic_correction != 1) {
    stage_messages.raise(message::stage::efficiencies_corrected,
                         {stage.volumetric_correction, stage.isentropic_correction});
  }
  r.at = point_temperatures(line_drop, stage, cycle);
  if (records::unit_results.switches.cycle_transfer) use_transfer_temperatures(r);
  Status status = find_cycle_states(r.at, stage, cycle);
  if (status != 0) return status;

  // From 99.99 % on, a speed-controlled machine runs at its highest speed without a search.
  status = r.speed_controlled && stage.load < 99.99f ? control_speed(r) : rate_at_speed(r);
  if (status != 0) return status;
  // The large KRD design skips this correction, although it takes its efficiencies from the same
  // curve function.
  if (r.machine.series == series::krd) {
    status = correct_powers(r);
    if (status != 0) return status;
  }
  stage.cooling_capacity_min_load = Real(r.minimum_load());  // a fraction here
  stage.cop_min_load = 0;
  // Comes last, because it needs the mass flow and the corrected isentropic efficiencies.
  return find_discharge(r);
}

Status find_active_cylinders(const records::CompressorDefinition& compressor, bool single_cylinder_unloading, Real load,
                             Int& active_cylinders, Int& cylinder_step) {
  active_cylinders = 0;
  cylinder_step = 1;
  const auto machine = find_machine(compressor.model_number, compressor.length_letter);
  // Refuses model numbers below 20 and machines outside 4 to 16 cylinders, with `active_cylinders`
  // left at 0.
  if (!machine || machine->number < 20 || machine->cylinders < 4 || machine->cylinders > 16) return 1;
  if (machine->series != series::vln && !single_cylinder_unloading) cylinder_step = 2;
  active_cylinders = machine->cylinders;
  if (load >= 50) return 0;
  // With 8 cylinders in pairs, a load of 30 gives 4 - 2 + 1 = 3, which is raised to 4, and 20
  // gives 2. A load of 5 gives -1, which the next lines turn into 0 and then into 2.
  active_cylinders = Int(machine->cylinders * load / 50) - cylinder_step + 1;
  if (active_cylinders % cylinder_step != 0) ++active_cylinders;
  active_cylinders = std::max(active_cylinders, cylinder_step);
  return 0;
}

void correct_series_2_power(Int cylinders, Real speed, Real& shaft_power, Real& efficiency) {
  const double rpm = 60.0 * speed;
  const double by_speed = 0.3925 * rpm - 234.94;
  const double friction = 0.3962 * rpm - 260.47 + 0.0906 * rpm - 52.679 + (cylinders > 8 ? 1.7 : 1.0) * by_speed;
  // For 8 cylinders at 25 1/s the last bracket is about 1613, so 1.61 kW come off whatever the
  // power is. With 4 cylinders the first factor is 0 and nothing changes; with fewer, power is
  // added.
  const double corrected =
      shaft_power + (1 - 0.25 * cylinders) * 0.001 * (0.0000529 * rpm * rpm + friction + 0.384 * rpm + 147);
  // Keeps power times efficiency constant: 50 kW at 0.7 less 1.61 kW becomes 48.39 kW at 0.723.
  // Where either power is 0.1 or less, the efficiency stays as it is.
  if (corrected > 0.1 && shaft_power > 0.1f) efficiency = Real(efficiency * shaft_power / corrected);
  shaft_power = Real(corrected);
}

}  // namespace piston
