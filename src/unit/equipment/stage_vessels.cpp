/*
 * Picks the vessels of a stage and draws the operating range of factory-built chillers. The code
 * works on the shared records: stage data, component definitions and saturation temperatures are
 * read there, and models, messages and envelope points are written back, so these inputs must be
 * in place before a call. The separator choice hands over to the screw or the piston code. The
 * interstage vessel is found here, by comparing the suction flow of the low stage with a table of
 * limits. For the envelope, corners of the compressor's own range are joined with the temperature
 * limits of the exchangers into one outline.
 */
#include "unit/equipment/stage_vessels.h"

#include <algorithm>
#include <iterator>
#include <vector>

#include "exchanger/catalogue/type_tables.h"
#include "models/type_codes.h"
#include "piston/equipment/oil_separators.h"
#include "records/component_definitions.h"
#include "records/exchanger_results.h"
#include "records/medium_codes.h"
#include "records/messages.h"
#include "records/oil_equipment_results.h"
#include "records/operating_limits.h"
#include "records/refrigerant_selection.h"
#include "records/stage_data.h"
#include "records/unit_definition.h"
#include "records/unit_equipment.h"
#include "records/unit_results.h"
#include "records/unit_run_flags.h"
#include "unit/setup/setup_parts.h"

namespace unit {

namespace {

namespace type = models::type;
namespace message = records::message;
using records::Messages;
using records::Stage;

/// Largest suction flow in m³/h of each of `exchanger::interstage_vessel_models`.
constexpr Real vessel_limits[] = {80, 150, 300, 450, 750, 1250, 1650};
// Limit and model belong together by index only, so a model added without its limit must stop the
// build.
static_assert(std::size(vessel_limits) == std::size(exchanger::interstage_vessel_models));

}  // namespace

// Brings the separator numbers of both stages into range, whichever stage is asked for, then hands
// over by compressor kind. With 3 compressors a number of 5 becomes 3. With none the inner `max`
// raises the upper bound to 1, because `clamp` needs a lower bound that does not exceed the upper
// one.
void select_oil_separator(screw::SeparatorMode mode, Stage stage) {
  for (const Stage each : records::both_stages) {
    auto& record = records::stage_data.stage[each];
    record.oil_separator_number =
        std::clamp(record.oil_separator_number, 1.0f, std::max(record.number_of_compressors, 1.0f));
  }

  const auto& compressor = records::component_definitions.compressor[stage];
  if (is_screw(stage)) {
    // Model 355 goes to the catalogue separators even when it has plate equipment.
    const bool own_table = compressor.has_plate_equipment() && compressor.model_number != "355";
    (own_table ? screw::size_oil_separator : screw::select_catalogue_separator)(mode, stage);
    screw::store_separator_oil_value(stage);
    return;
  }
  const bool heat_pump = piston::is_heat_pump(compressor);
  // The mode is carried over by its number, so the values of the two enumerations have to agree.
  const auto piston_mode = piston::SeparatorMode(Int(mode));
  (heat_pump ? piston::select_heat_pump_separator : piston::select_piston_separator)(piston_mode, stage);
  // Overwrites what an earlier rating with a screw compressor may have left for this stage.
  records::oil_equipment_results.separator_oil_value[stage] = 0;
}

// Tests in a fixed order and stops at the first that applies: part load, refrigerant, no low
// stage, no closed cooling wanted, flow. Part load with another refrigerant therefore gives status
// 3, not 1. The model is emptied beforehand, so a return without a choice leaves no old vessel
// behind.
void select_interstage_vessel(Status& status) {
  status = 0;
  // Set ahead of the tests: a refused choice counts as a finished step too.
  records::unit_run_flags.interstage_step_done = true;
  auto& cooler = records::component_definitions.interstage_cooler;
  cooler.type_code = exchanger::types::interstage_vessel;
  cooler.model = "";
  for (const Int slot : {records::message_slot::high_stage, records::message_slot::low_stage})
    Messages{slot}.clear({message::stage::no_vessel_at_part_load, message::stage::no_vessel_for_capacity,
                          message::stage::no_vessel_for_refrigerant});
  const auto refuse = [&status](Status reason, records::Message note) {
    status = reason;
    Messages{records::message_slot::low_stage}.raise(note);
  };

  const auto& [high, low] = records::stage_data.stage;
  // The balance of two stages may leave one of them a little below its full load.
  if ((has_compressor(Stage::high) && high.load <= 99) || (has_compressor(Stage::low) && low.load <= 99))
    return refuse(3, message::stage::no_vessel_at_part_load);
  if (records::refrigerant_selection.code != records::medium::r717)
    return refuse(1, message::stage::no_vessel_for_refrigerant);
  // The number is a Real, so this is the test for zero. A unit without low stage compressors ends
  // with status 0 and an empty model.
  if (low.number_of_compressors < 0.1f) return;
  if (!high.interstage_cooler_select) {
    cooler.type_code = "none";
    return;
  }
  auto& count = records::unit_definition.head.interstage_cooler_count;
  // Corrects the record itself, as `count` is a reference, and keeps the division below away from
  // zero.
  if (!(count >= 1 && count <= 999)) count = 1;
  const auto& gas = records::stage_data.cycle.low;
  // Flow per vessel, with 3600 turning seconds into hours: 0.2 kg/s at 1 m³/kg over 2 vessels is
  // 360 m³/h. The first limit not below it is 450, at index 3, and the model at index 3 is taken.
  // A flow equal to a limit still fits that vessel.
  const Real flow = Real(3600.0 * gas.mass_flow * gas.suction_volume / count);
  const auto limit = std::ranges::find_if(vessel_limits, [flow](Real largest) { return flow <= largest; });
  if (limit == std::end(vessel_limits)) return refuse(2, message::stage::no_vessel_for_capacity);
  cooler.model = exchanger::interstage_vessel_models[limit - vessel_limits];
}

namespace {

using records::TemperaturePair;
using Outline = std::vector<TemperaturePair>;

/// The evaporating temperature at which the line through `a` and `b` reaches the condensing temperature `tc`.
Real te_on_line(const TemperaturePair& a, const TemperaturePair& b, Real tc) {
  // Also extends the line beyond its two points. From (te -40, tc 20) to (-20, 40), a `tc` of 30
  // gives -40 + 20 * 10 / 20 = -30. Points of equal `tc` would divide by zero, hence the first
  // case.
  return a.tc == b.tc ? a.te : a.te + (b.te - a.te) * (tc - a.tc) / (b.tc - a.tc);
}
/// The condensing temperature that the line has at the evaporating temperature `te`.
Real tc_on_line(const TemperaturePair& a, const TemperaturePair& b, Real te) {
  return a.te == b.te ? a.tc : a.tc + (b.tc - a.tc) * (te - a.te) / (b.te - a.te);
}

/// Corners of the compressor's own envelope, counted from 1.
const TemperaturePair& corner(int number) {
  // There is no range check; 0 would read ahead of the first corner.
  return records::operating_limits.store.high.corner[number - 1];
}
void add_corners(Outline& outline, std::initializer_list<int> numbers) {
  for (const int number : numbers) outline.push_back(corner(number));
}

/// Chillers whose exchangers allow a rectangle of temperatures; the compressor cuts corners off it.
struct ChillerRange {
  Real lowest_te, highest_te, lowest_tc, highest_tc;
  TemperaturePair low_low() const { return {lowest_te, lowest_tc}; }
  TemperaturePair low_high() const { return {lowest_te, highest_tc}; }
  TemperaturePair high_high() const { return {highest_te, highest_tc}; }
};

// Walks round the outline from the point where the compressor's edge meets the lowest condensing
// temperature. Corner numbers mean different places for different compressor types, hence a branch
// for each numbering. The order of the points is the order in which they are joined.
Outline chiller_outline(const ChillerRange& range) {
  const Int type = records::stage_data.stage.high.compressor_type_code;
  const auto size = records::component_definitions.compressor.high.length_letter;
  const auto on_lowest_tc = [&range](int a, int b) {
    return TemperaturePair{te_on_line(corner(a), corner(b), range.lowest_tc), range.lowest_tc};
  };
  const auto on_highest_tc = [&range](int a, int b) {
    return TemperaturePair{te_on_line(corner(a), corner(b), range.highest_tc), range.highest_tc};
  };
  const auto on_lowest_te = [&range](int a, int b) {
    return TemperaturePair{range.lowest_te, tc_on_line(corner(a), corner(b), range.lowest_te)};
  };
  Outline outline;
  if (type == type::nrv_109) {
    outline = {on_lowest_tc(9, 10), range.low_low(), range.low_high(), on_highest_tc(4, 5)};
    add_corners(outline, {4, 5, 6, 7, 8, 9});
  } else if (type == type::nrv_133) {
    outline = {on_lowest_tc(9, 10), range.low_low()};
    // Size L takes corners 3 and 4 where the others take the upper left corner of the rectangle
    // and a cut at the highest condensing temperature.
    if (size == "L") {
      add_corners(outline, {3, 4});
    } else {
      outline.insert(outline.end(), {range.low_high(), on_highest_tc(4, 5)});
    }
    if (size == "T") {
      add_corners(outline, {7, 8, 9, 10});
    } else {
      add_corners(outline, {5, size == "L" ? 6 : 7, 8, 9});
    }
    // Repeats the first point twice, which closes the outline and brings it to ten points, as many
    // as the branches for `nrv_109` and `nrv_159` give.
    outline.insert(outline.end(), 2, outline.front());
  } else if (type == type::nrv_159) {
    if (size == "L") {
      outline = {on_lowest_tc(7, 8), range.low_low(), on_lowest_te(2, 3), corner(3)};
    } else {
      outline = {on_lowest_tc(8, 9), range.low_low(), range.low_high(), on_highest_tc(3, 4)};
    }
    add_corners(outline, {4, 5, 6, 7, 8});
    outline.push_back(outline.front());
  } else {
    outline = {on_lowest_tc(5, 6),
               range.low_low(),
               on_lowest_te(1, 2),
               corner(2),
               on_highest_tc(2, 3),
               range.high_high(),
               {range.highest_te, tc_on_line(corner(5), corner(6), range.highest_te)}};
  }
  return outline;
}

}  // namespace

void check_package_envelope() {
  auto& results = records::exchanger_results;
  // -999.9 marks entries without a point. Unit kinds with no outline below keep it throughout.
  std::ranges::fill(results.envelope_te, -999.9f);
  std::ranges::fill(results.envelope_tc, -999.9f);

  const Real te = records::unit_equipment.evaporator.saturation_temperature;
  const Real tc = records::unit_equipment.condenser.saturation_temperature;
  Outline outline;
  bool outside = false;
  namespace kind = records::unit_kind;
  switch (records::unit_results.plant.unit_kind) {
    case kind::glc_76:
    case kind::glc_100:
    case kind::glc_150:
    case kind::glc_200:
    case kind::glc_300: {
      const Real lowest = records::component_definitions.exchanger.evaporator.route == records::Route::plate_and_shell
                              ? -60.0f
                              : -40.0f;
      outline = {{lowest, 10}, {lowest, 50}, {20, 50}, {20, 10}};
      break;
    }
    case kind::glacorin:
    case kind::lp_glacorin: {
      const ChillerRange range = {-35, 20, 10, records::unit_results.plant.unit_kind == kind::glacorin ? 50.0f : 53.0f};
      outline = chiller_outline(range);
      // Compares with the rectangle only, not with the corners cut off it. A condensing
      // temperature of 52 is outside for `glacorin` (50) but inside for `lp_glacorin` (53).
      outside = tc < range.lowest_tc || tc > range.highest_tc || te < range.lowest_te || te > range.highest_te;
      break;
    }
    case kind::meqt: {  // plates: warm evaporation needs a higher condensing pressure
      // The line between these points is the lowest condensing temperature allowed. If the
      // compressor's edge put `warm` at te 10, the limit at te -10 would be 20 - 10 * 20 / 40 =
      // 15, so a `tc` of 14 raises the warning.
      const TemperaturePair cold = {-30, 10}, warm = {te_on_line(corner(5), corner(6), 20), 20};
      outline = {warm,
                 cold,
                 {-30, tc_on_line(corner(1), corner(2), -30)},
                 corner(2),
                 {te_on_line(corner(2), corner(3), 50), 50},
                 {25, 50}};
      outside = tc > 50 || te < cold.te || tc < tc_on_line(warm, cold, te);
      break;
    }
    default:
      break;
  }
  for (std::size_t i = 0; i < outline.size(); ++i) {
    results.envelope_te[i] = outline[i].te;
    results.envelope_tc[i] = outline[i].tc;
  }
  records::unit_messages.raise_if(outside, message::unit::outside_chiller_limits);
}

}  // namespace unit
