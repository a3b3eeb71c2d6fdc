#include "unit/compressors/compressor_rating.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "models/type_codes.h"
#include "piston/limits/limits_common.h"
#include "piston/rating/bitz_rating.h"
#include "piston/rating/compound_rating.h"
#include "piston/rating/dwu_rating.h"
#include "piston/rating/load_steps.h"
#include "piston/rating/stage_rating.h"
#include "records/messages.h"
#include "records/stage_view.h"
#include "records/unit_definition.h"
#include "records/unit_results.h"
#include "refrig/properties/saturation_sides.h"
#include "screw/limits/limits_common.h"
#include "screw/rating/stage_rating.h"
#include "unit/compressors/operating_limits.h"
#include "unit/compressors/parallel_compressors.h"
#include "unit/compressors/stage_quantities.h"
#include "unit/compressors/transfer_pressures.h"

namespace unit {

namespace {

namespace type = models::type;
namespace message = records::message;
using records::Stage;
using records::stage_messages;

constexpr Int outside_maker = type::bitz_4;
constexpr Real newton_metres = 159.15508f;  // of 1 kW at 1/s

/// The records of one stage while it is rated.
struct RatingTask {
  const records::CompressorDefinition& compressor;
  records::StageRecord& record;
  records::StageCycleRecord& cycle;
  const records::StageAuxRecord& reference;
  Stage which;
  Real line_drop;

  bool is_screw() const { return compressor.is_screw(); }
  bool is_compound() const { return compressor.is_compound(); }
  bool has_variable_speed() const { return compressor.has_converter(); }
};

/// What a rating changes in the records. A machine with both stages finds its interstage cooling in the record of the
/// low stage, and leaves its low half there.
struct Rated {
  records::StageRecord record, low_half;
  records::StageCycleRecord cycle, low_cycle;

  static Rated take(const RatingTask& s) {
    const auto& data = records::stage_data;
    return {s.record, data.stage.low, s.cycle, data.cycle.low};
  }
  void put_into(const RatingTask& s) const {
    if (s.is_compound()) {
      records::stage_data.stage.low = low_half;
      records::stage_data.cycle.low = low_cycle;
    }
    s.record = record;
    s.cycle = cycle;
  }
};

Status rate_reciprocating(const RatingTask& s) {
  if (s.is_compound()) {
    return piston::rate_compound_compressor(s.line_drop, false, s.compressor, s.record, s.cycle, s.reference);
  }
  const auto part = s.which == Stage::low ? piston::StagePart::low_stage : piston::StagePart::high_stage;
  if (s.record.compressor_type_code == outside_maker) {
    return piston::rate_bitz(part, s.line_drop, s.compressor, s.record, s.cycle);
  }
  const auto rate = s.record.compressor_type_code == type::dwu_3 ? piston::rate_dwu : piston::rate_piston_stage;
  return rate(part, s.line_drop, s.compressor, s.record, s.cycle, s.reference);
}

/// Rates one compressor at the load of its record. The torque is that of the machine while it runs.
Status rate_at_load(const RatingTask& s) {
  const TransferPressures pressures(s.record);
  if (!pressures.found()) return 1;
  Status status = 0;
  if (s.is_screw()) {
    screw::rate_screw_stage(s.which, s.line_drop, s.compressor, s.record, s.cycle, s.reference, status);
  } else {
    status = rate_reciprocating(s);
  }
  if (status != 0) return status;
  s.cycle.torque = s.record.shaft_speed >= 1 ? s.record.shaft_power / s.record.shaft_speed * newton_metres : 0.0f;
  return 0;
}

/// Numbers of cylinders of the two-stage models, whose steps are those of the single-stage model with the same number
/// of low-stage cylinders.
Text<3> model_with_same_steps(const records::CompressorDefinition& compressor) {
  constexpr std::string_view two_stage[][2] = {{"18", "16"},   {"28", "26"},   {"38", "36"},
                                               {"108", "106"}, {"116", "112"}, {"188", "186"}};
  if (compressor.is_compound()) {
    for (const auto& [model, steps_of] : two_stage) {
      if (compressor.model_number == model) return steps_of;
    }
  }
  return compressor.model_number;
}

/// What a load is a share of: the cooling capacity in kW or, where gas is moved and cools nothing, its flow in g/s.
Real delivered(const Rated& point) {
  return point.record.cooling_capacity > 0 ? point.record.cooling_capacity : 1000 * point.cycle.mass_flow;
}

/// Rates a reciprocating compressor between the two capacity steps around the wanted load.
Status rate_by_steps(const RatingTask& s) {
  const Real wanted_load = s.record.load;
  std::array<Real, 15> steps{};
  Int count = Int(steps.size());
  Real unused = 0;
  piston::find_load_steps(piston::LoadOperation::list, model_with_same_steps(s.compressor).padded(),
                          s.record.extended_unload, unused, steps, count);
  const Rated before = Rated::take(s);
  const auto rate_step = [&](Real load, Rated& point) {
    before.put_into(s);
    s.record.load = load;
    const Status status = rate_at_load(s);
    point = Rated::take(s);
    return status;
  };

  Rated upper;
  Status status = rate_step(100, upper);
  stage_messages.clear(message::stage::runs_intermittently);
  constexpr Real full_load = 99.95f;  // the mean of two steps follows what the balance of two stages asks for
  if (status != 0 || count < 2 || wanted_load > full_load) return status;

  // A step gives less than its name says: the capacity tells between which two of them the load lies.
  const Real wanted = delivered(upper) * wanted_load / 100;
  Real lowest = 100;
  Rated lower;
  bool lower_runs = false;
  auto& messages = records::slot_record(records::message_register.current_message_slot);
  for (int i = count - 2; i >= 0 && !lower_runs; --i) {
    const records::MessageSlot before_step = messages;
    Rated point;
    if (rate_step(steps[i], point) != 0) {  // the gas gets too hot for this step
      messages = before_step;
      break;
    }
    lowest = steps[i];
    lower_runs = delivered(point) <= wanted;
    (lower_runs ? lower : upper) = point;
  }
  if (lower_runs) {
    const Real span = delivered(upper) - delivered(lower);
    const Real share = span >= 0.01f ? (wanted - delivered(lower)) / span : 1.0f;
    mix(upper.record, lower.record, share);
    mix(upper.cycle, lower.cycle, share);
    mix(upper.low_cycle, lower.low_cycle, share);
    upper.cycle.torque = std::max(upper.cycle.torque, lower.cycle.torque);
  } else {
    const Real share = wanted / std::max(delivered(upper), 0.01f);
    run_for(upper.record, share);
    run_for(upper.cycle, share);
    run_for(upper.low_cycle, share);
  }
  upper.put_into(s);
  s.record.load = wanted_load;
  stage_messages.raise_if(!lower_runs, message::stage::runs_intermittently, lowest);
  return 0;
}

/// From one compressor to all of the stage.
void scale_to_stage(const RatingTask& s) {
  const Real number = s.record.number_of_compressors;
  const auto scale = [number](records::StageCycleRecord& cycle) {
    cycle.swept_volume_flow /= number;  // the ratings answer it for all
    multiply(cycle, number);
  };
  multiply(s.record, number);
  scale(s.cycle);
  if (s.is_compound()) scale(records::stage_data.cycle.low);
}

/// Ratios that follow from the results of the stage. False when they can't be formed.
bool complete(const RatingTask& s) {
  auto& record = s.record;
  auto& cycle = s.cycle;
  if (!(record.shaft_power >= 0.001f)) {
    record.cop = 0;
    stage_messages.raise(message::stage::no_power, record.shaft_power);
    return false;
  }
  record.cop = record.cooling_capacity / record.shaft_power;
  if (!s.is_compound()) {
    cycle.isentropic_efficiency =
        cycle.mass_flow * (cycle.isentropic_enthalpy - cycle.suction_enthalpy) / record.shaft_power;
    // A capacity step whose curves promise too much may help to form another load, but is none to run on.
    const bool is_held = std::fabs(cycle.isentropic_efficiency - piston::highest_efficiency) < 0.001f;
    if (!s.is_screw() && records::is_part_load(record.load) && is_held) {
      stage_messages.raise(message::stage::no_power, record.shaft_power);
      return false;
    }
    if (record.isentropic_correction > 0) cycle.isentropic_efficiency /= record.isentropic_correction;
  }
  if (!(cycle.suction_pressure >= 0.001f)) {
    cycle.pressure_ratio = 1;
    stage_messages.raise(message::stage::refrigerant_failed, record.evaporating_temperature);
    return false;
  }
  cycle.pressure_ratio = cycle.discharge_pressure / cycle.suction_pressure;
  return true;
}

/// Far outside its limits a compressor can't be computed. The limits say more than the step that failed.
void show_broken_limits(const RatingTask& s) {
  if (records::unit_results.switches.cycle_transfer) return;
  auto point = models::operating_point(s.compressor, s.record, {}, {}, models::Arrangement::cooled_outside, s.which);
  point.suction_temperature = point.te + s.record.suction_superheat;
  point.suction_pressure = refrig::pressure_at(refrig::Side::dew, point.medium, point.te).value_or(0);
  point.discharge_pressure = refrig::pressure_at(refrig::Side::bubble, point.medium, point.tc).value_or(0);
  constexpr Real usual_superheat = 30;  // K, of the discharge gas, which isn't known
  point.discharge_temperature = point.tc + usual_superheat;
  point.port_number = std::max(point.port_number, 1);
  s.is_screw() ? screw::check_limits(point) : piston::check_limits(point);
}

/// An outcome that a check left at 0 keeps the code of the rating before it.
void keep_earlier_outcome(const Int (&before)[2], Int (&outcome)[2]) {
  if (outcome[1] == 0 && outcome[0] != 0 && outcome[0] != before[0]) outcome[1] = before[0];
  for (int i : {0, 1}) {
    if (outcome[i] == 0) outcome[i] = before[i];
  }
}

}  // namespace

void rate_compressor(const records::CompressorDefinition& compressor, records::StageRecord& stage,
                     records::StageCycleRecord& cycle, const records::StageAuxRecord& reference, Stage which,
                     Real line_drop, bool fixed_load, Status& status) {
  const RatingTask s{compressor, stage, cycle, reference, which, line_drop};
  if (!(stage.number_of_compressors > 0)) stage.number_of_compressors = 1;
  stage.side_load_capacity /= stage.number_of_compressors;
  stage_messages.raise_if(s.is_screw() && !s.has_variable_speed() && records::is_part_load(stage.load),
                          message::stage::part_load_approximate);

  const bool by_steps = !s.is_screw() && !fixed_load && !s.has_variable_speed();
  status = by_steps ? rate_by_steps(s) : rate_at_load(s);
  if (status != 0) {
    show_broken_limits(s);
    status = 1;
    return;
  }
  scale_to_stage(s);
  status = complete(s) ? 0 : 1;
}

Real running_power(const records::StageRecord& stage, const records::StageCycleRecord& cycle) {
  return std::max(stage.shaft_power / stage.number_of_compressors, cycle.torque * stage.shaft_speed / newton_metres);
}

void check_compressor_limits(Stage stage) {
  const auto& compressor = records::component_definitions.compressor[stage];
  if (compressor.family_code.blank() || compressor.family_code == "MNRV" || compressor.is_multiple()) return;
  auto cycle = records::stage_data.cycle[stage];
  if (stage == Stage::high && compressor.is_compound()) {
    cycle.suction_temperature = records::stage_data.cycle.low.suction_temperature;
    cycle.suction_pressure = records::stage_data.cycle.low.suction_pressure;
  }
  check_operating_limits(stage, compressor, records::stage_data.stage[stage], cycle,
                         records::exchanger_data.motor[stage], records::unit_results.limit_outcome[stage]);
}

void check_stage_limits() {
  for (const Stage stage : records::both_stages) {
    // The rating has held each of them against its own limits, which the stage's means may keep.
    if (shares_load(stage)) continue;
    auto& outcome = records::unit_results.limit_outcome[stage];
    const Int before[2] = {outcome[0], outcome[1]};
    check_compressor_limits(stage);
    keep_earlier_outcome(before, outcome);
  }
}

}  // namespace unit
