/*
 * Spreads one solved pack over the records of its position. The library counts sides as hot and
 * cold, while the duty records count the refrigerant first, so the sides are put in that order
 * before the duty and the position's result are written. The pack is stored before the duty, which
 * takes its margin from there. The steps for refrigerant or two liquids come after the duty and
 * change the same record further.
 */
#include "exchanger/outside/plate_results.h"

#include <algorithm>
#include <array>

#include "exchanger/catalogue/plate_models.h"
#include "exchanger/catalogue/type_tables.h"
#include "exchanger/common/formulas.h"
#include "exchanger/common/media.h"
#include "exchanger/common/position_driver.h"
#include "records/messages.h"

namespace exchanger {
namespace {

using records::Stage;

/// These notes ask for settings that no job can state.
constexpr std::string_view notes_without_remedy[] = {"Cocurrent flow is prefered", "Nucleate boiling mult"};

// Appends at warning_count, which forget_last_rating has set back to 0 before the rating. Once all
// the lines are taken, further notes are dropped.
void store_remarks(const PlateReport& report, records::ExchangerRecord& record) {
  for (const std::string& note : report.notes) {
    const auto is_in_note = [&](std::string_view words) { return note.find(words) != note.npos; };
    if (std::ranges::any_of(notes_without_remedy, is_in_note)) continue;
    if (record.warning_count < std::ssize(record.remark_lines)) record.remark_lines[record.warning_count++] = note;
  }
}

void store_pack(const PlateQuestion& question, const PlateReport& report, records::ExchangerRecord& record) {
  record.number_of_plates = report.plates;
  record.effective_number_of_plates = report.effective_plates;
  record.plate_area = report.area;
  record.effective_plate_area = report.effective_area;
  record.service_k = report.service_k;
  record.clean_k = report.clean_k;
  // The library's margin includes the required one: 15 % reported with 10 % required leaves 5 % in
  // excess.
  record.excessive_area = report.margin - question.margin;
  // The question has mm, the record m.
  record.plate_thickness = question.thickness / 1000;
  for (const int index : {hot_side, cold_side}) {
    record.grouping[index] = report.side[index].grouping();
    record.channel_pressure_loss[index] = report.side[index].channel_drop;
    record.port_pressure_loss[index] = report.side[index].port_drop;
  }
  if (question.duty.service != PlateService::two_liquids)
    record.outlet_vapour_quality = std::min(report.side[question.refrigerant_side()].outlet_quality, 1.0f);
}

void keep_design(const PositionRow& row, const PlateReport& report) {
  PlateDesignResult design{.found = true, .model = report.model, .plates = report.plates, .channel_type = {}};
  for (const int index : {hot_side, cold_side}) {
    design.passes[index] = report.side[index].passes;
    design.channels[index] = report.side[index].channels;
    design.channel_type[index] = report.side[index].channel_type;
  }
  keep_plate_design(row.position, design);
  // Only a family name gives way to the model found; a definite model in the entry stays.
  if (row.entry->construction == records::Construction::plate && is_plate_family(row.entry->model))
    row.entry->model = report.model;
}

/// kg/s that the plant sends through one unit; the library's flow is the one that circulates, or of saturated vapour.
Real plant_flow(const records::TwoPhaseDuty& duty, bool condenser) {
  // Divides the capacity by the enthalpy change of the refrigerant: a capacity of 100 over a
  // change of 200 gives a flow of 0.5. Without states at this temperature the flow is 0.
  const Real t = duty.saturation_temperature;
  records::CycleValues at;
  if (find_refrigerant_states(t, condenser ? t : duty.liquid_temperature, condenser ? 0 : duty.superheat, at) != 0)
    return 0;
  if (!condenser) return duty.capacity / (at.suction_enthalpy - at.liquid_enthalpy);
  // Without a compressor the 0 loses against the enthalpy of saturated vapour in the maximum
  // below, so the gas then enters saturated.
  const Real hot_gas = records::has_compressor(Stage::high) ? records::stage_data.cycle.high.discharge_enthalpy : 0;
  // The states were asked for at the condensing temperature, so the "evaporating" heat capacity is
  // that of the condensed liquid, here used to cool it further.
  const Real liquid = at.liquid_enthalpy - duty.subcooling * at.evaporating_liquid_heat_capacity;
  return duty.capacity / (std::max(hot_gas, at.suction_enthalpy) - liquid);
}

void store_refrigerant_side(const PlateReportSide& refrigerant, const PlateReportSide& secondary,
                            const PositionRow& row) {
  records::TwoPhaseDuty& duty = *row.two_phase_duty;
  const bool condenser = row.position == Position::condenser;
  // An evaporator's temperature is that of its outlet: the loss lies in front of it.
  if (!condenser) duty.refrigerant_temperature_change = 0;
  // Has to come before the capacity is multiplied by the number of units below, as it needs the
  // capacity of one.
  duty.refrigerant_flow = plant_flow(duty, condenser);
  duty.wall_temperature = secondary.lowest_wall_temperature;
  duty.separator_loss = duty.shell_coefficient = duty.tube_coefficient = 0;
  // The record has places for a shell's nozzles, then for the tubes'; the class code puts the refrigerant on one.
  const auto place = row.entry->phase_side;
  // Places 0 and 1 are the shell's, 2 and 3 the tubes'. A refrigerant that boils or condenses in
  // tubes goes to the last two, otherwise to the first two.
  const bool in_tubes = place == records::PhaseSide::boils_in_tubes || place == records::PhaseSide::condenses_in_tubes;
  std::fill_n(duty.nozzle_velocity, 2, (in_tubes ? secondary : refrigerant).connection_velocity);
  std::fill_n(duty.nozzle_velocity + 2, 2, (in_tubes ? refrigerant : secondary).connection_velocity);
  duty.capacity *= units_of(duty.number);
  duty.flow *= units_of(duty.number);
}

void store_nozzles(const PlateReport& report, records::SinglePhaseDuty& duty) {
  for (const int index : {hot_side, cold_side}) {
    // Here tube_side counts from 1: with 1 the hot side fills places 2 and 3 and the cold side 0
    // and 1.
    std::fill_n(duty.nozzle_velocity + (duty.tube_side == index + 1 ? 2 : 0), 2,
                report.side[index].connection_velocity);
    duty.film_coefficient[index] = 0;
  }
}

// Compares the coldest wall with the liquid's `reference`, the same limit that is_frozen in the
// route applies to inlet and outlet. The refrigerant's side is left out.
bool wall_freezes(const PlateQuestion& question, const PlateReport& report) {
  return std::ranges::any_of(std::array{hot_side, cold_side}, [&](int index) {
    const PlateSide& liquid = question.liquid(index);
    return index != question.refrigerant_side() && media::can_freeze(liquid.medium) &&
           report.side[index].lowest_wall_temperature < liquid.reference;
  });
}

}  // namespace

void store_plate_results(const PlateQuestion& question, const PlateReport& report) {
  const PositionRow& row = *find_position(question.duty.position);
  // The duty records count the refrigerant first.
  const int first = std::max(question.refrigerant_side(), hot_side);
  // With the refrigerant on side 1, sides[0] is report side 1 and sides[1] is side 0. For two
  // liquids the hot side comes first.
  const PlateReportSide* const sides[] = {&report.side[first], &report.side[1 - first]};

  store_pack(question, report, *row.record);
  store_remarks(report, *row.record);
  if (question.design) keep_design(row, report);
  // The margin is read back from the record, so store_pack has to run first.
  store_plate_duty(question.duty, {.coefficient = report.service_k,
                                   .area = report.effective_area,
                                   .margin = row.record->excessive_area,
                                   .pressure_drop = {sides[0]->total_drop, sides[1]->total_drop},
                                   .velocity = {sides[0]->connection_velocity, sides[1]->connection_velocity}});
  if (question.duty.service == PlateService::two_liquids)
    store_nozzles(report, *row.single_phase_duty);
  else
    store_refrigerant_side(*sides[0], *sides[1], row);

  records::PositionResult& result = result_of(row.position);
  result.model_text = report.model + "-" + std::to_string(report.plates);
  for (const int i : {0, 1}) {
    result.pressure_drop[i] = sides[i]->total_drop;
    // Turns kPa into metres of the side's own liquid: 50 kPa at 1000 kg/m³ is about 5.1 m.
    result.pressure_head[i] = Real(1000 * sides[i]->total_drop / (sides[i]->liquid_density * gravity));
  }
  // A freezing wall does not undo the results: they stay stored, and the rating still counts as
  // done.
  if (wall_freezes(question, report))
    records::Messages{row.message_slot}.raise(records::message::evaporator::medium_freezes);
}

}  // namespace exchanger
