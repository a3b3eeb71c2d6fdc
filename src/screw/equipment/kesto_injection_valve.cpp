/*
 * Rates a fixed series of valves and enters the first that carries the load of one valve. One
 * polynomial gives the capacity of the smallest valve with ammonia, and factors for size and
 * refrigerant scale it to the others. The selection takes its inputs from the global stage
 * records, fills the duty record and then lists the whole series, because the listing reads flow
 * and pressures back from the duty. It finishes in one call, so the done flag is set at the start.
 */
#include "screw/equipment/kesto_injection_valve.h"

#include <algorithm>
#include <cmath>
#include <string>

#include "base/formatter.h"
#include "exchanger/common/positions.h"
#include "exchanger/selection/selection_files.h"
#include "records/component_definitions.h"
#include "records/cycle_state.h"
#include "records/medium_slots.h"
#include "records/oil_equipment_results.h"
#include "records/refrigerant_selection.h"
#include "records/stage_data.h"
#include "records/unit_results.h"
#include "records/unit_run_flags.h"
#include "refrig/properties/cycle_properties.h"
#include "refrig/properties/saturation.h"
#include "screw/common/oil_cooler_sides.h"
#include "screw/equipment/injection_valves.h"

namespace screw {
namespace {

using exchanger::log_candidate;
using exchanger::write_candidate;
using exchanger::write_last_record;
using records::Stage;

/// Valves with their capacity over that of the smallest.
struct ValveRow {
  // The rows must stay in rising order of size, since the first valve that fits is chosen and
  // should be the smallest.
  std::string_view name;
  double size;
};
constexpr ValveRow valve_rows[] = {{"ICM20-A", 1},  {"ICM20-B", 1.8}, {"ICM20-C", 3.2}, {"ICM25-A", 5.6},
                                   {"ICM32-A", 10}, {"ICM40-A", 18},  {"ICM50-A", 32}};

/// Refrigerants with their capacity over that of ammonia, and codes that mean the same.
struct RefrigerantRow {
  Int medium;
  double capacity;
  Int other_codes[2];
};
constexpr RefrigerantRow refrigerant_rows[] = {{21, 1, {}},          {6, 0.24, {}},  {71, 0.45, {34}},
                                               {15, 0.20, {51, 61}}, {14, 0.22, {}}, {16, 0.25, {}}};

// Codes 51 and 61 find the row of 15 and thus its factor 0.20. A null answer means that there is
// no capacity for this refrigerant.
const RefrigerantRow* find_refrigerant(Int medium) {
  for (const auto& row : refrigerant_rows)
    if (row.medium == medium || std::ranges::find(row.other_codes, medium) != std::end(row.other_codes)) return &row;
  return nullptr;
}

/// Capacity in kW of the smallest valve with ammonia that leaves it at `t` °C; `p` is the pressure difference in bar.
double smallest_valve(double t, double p) {
  return 58.4639778 + t * (-0.364416718 - 0.0036762259 * t) +
         p * (35.4778404 + t * (0.0084789712 - 0.000220703761 * t) + p * (-2.37049985 + p * 0.064307563));
}

/// The type code of the entry takes the first three letters.
Text<10> entry_form(const Text<10>& name) {
  // "ICM20-A" becomes "ICM 20-A", so that the four characters of the type code end with the blank.
  return std::string(name.characters(1, 3)) + " " + std::string(name.characters(4, 9));
}

/// kg/s of liquid at `liquid` °C that take up `wanted` kW as they boil; 0 without properties.
Real flow_for(Int medium, Real liquid, double wanted) {
  Real limit = 0;
  Status failed = 0;
  refrig::compute_cycle_properties(medium, refrig::CycleInput::saturated(refrig::CycleMode::evaporating, liquid), limit,
                                   failed);
  // The result is read from the shared cycle state, so it has to be fetched before another cycle
  // calculation replaces it.
  const double latent_heat = records::cycle_state.value.latent_heat;
  // 200 kW at a latent heat of 1000 kJ/kg need 0.2 kg/s. The test against 1 also prevents a
  // division by zero.
  return failed == 0 && latent_heat > 1 ? Real(wanted / latent_heat) : 0;
}

/// What the answer and the list of candidates show of the valve.
void fill_duty(records::SinglePhaseDuty& duty, const records::StageRatingResult& rating, const KestoValves& valves) {
  duty.injection_port() = Real(rating.injection_port);
  duty.flow[feed_side] = rating.injection_flow;
  duty.pressure_drop[feed_side] = rating.valve_pressure_drop;
  duty.companion_value[feed_side] = valves.liquid_pressure;
  duty.outlet_temperature[feed_side] = valves.outlet_temperature;
}

// The high stage record carries the name in entry form and the capacity; the other one has the
// plain name and no capacity.
void list_valve(Stage stage, Int last_record, const Text<10>& name, Real capacity, const records::SinglePhaseDuty& duty,
                const KestoValves& valves) {
  if (stage == Stage::high)
    write_candidate(last_record, entry_form(name), duty.injection_port(), duty.flow[feed_side],
                    duty.pressure_drop[feed_side], valves.liquid_pressure, valves.outlet_temperature, capacity);
  else
    write_candidate(last_record, name, duty.injection_port(), duty.flow[feed_side], duty.pressure_drop[feed_side],
                    valves.liquid_pressure, valves.outlet_temperature);
}

/// Lists all valves and enters the first one that gives `wanted` kW.
void choose_valve(Stage stage, const KestoValves& valves, double wanted) {
  auto& duty = records::stage_data.duty.oil_cooler[stage];
  auto& entry = records::component_definitions.oil_cooler[stage];
  Int last_record = 1;
  bool chosen = false;
  for (const auto& [name, capacity] : valves.valve) {
    // An empty name marks the end, so without data the list ends before its first valve and "none
    // found !" is logged.
    if (name.blank()) break;
    ++last_record;
    list_valve(stage, last_record, name, capacity, duty, valves);
    // If 150 kW are wanted and the first valves give 92, 165 and 293 kW, the first is too small,
    // the second is chosen and the third may be used.
    const bool fits = capacity >= wanted;
    const std::string_view verdict = !fits ? "too small   - " : chosen ? "may be used - " : "chosen !    - ";
    log_candidate(name.str() + ":", base::format_line("(A,'cap:   act./wanted = ',I6,'/',I6,' kW')",
                                                      {verdict, std::lround(capacity), std::lround(wanted)}));
    // The loop goes on after the choice so that the larger valves are listed too, but they no
    // longer touch the entry.
    if (!fits || chosen) continue;
    chosen = true;
    entry.type_code = entry_form(name).characters(1, 4);
    entry.model = entry_form(name).characters(5, 10);
    duty.capacity = capacity;
  }
  if (!chosen) log_candidate("", "none found !");
  if (stage == Stage::high) write_last_record(last_record);
}

}  // namespace

void find_kesto_valve_capacities(Int medium, Real celsius, Real pressure_difference, KestoValves& valves,
                                 Status& status) {
  // Emptied first, so that a failure leaves blank names, on which `choose_valve` relies.
  valves = {};
  const auto* refrigerant = find_refrigerant(medium);
  // Status 2 covers an unknown refrigerant and a difference below 1 Pa or not a number; status 1
  // below means that the saturation data failed.
  status = refrigerant == nullptr || !(pressure_difference >= 1) ? 2 : 0;
  if (status != 0) return;
  auto& slots = records::medium_slots;
  // Slot numbers count from 1. The flag is set before the saturation calls that follow, and it
  // stays set afterwards.
  if (slots.current_slot >= 1 && slots.current_slot <= 9) slots.slot[slots.current_slot - 1].bubble_side = true;
  Status failed = 0, member_status = 0;
  valves.liquid_pressure = refrig::saturation_pressure(medium, celsius, failed, member_status);
  if (failed == 0)
    valves.outlet_temperature =
        refrig::saturation_temperature(medium, valves.liquid_pressure - pressure_difference, failed, member_status);
  if (failed != 0) {
    status = 1;
    return;
  }
  // Values close to zero on either side become +0.1: -0.05 turns into 0.1, for the capacity as
  // well as for the record.
  if (std::abs(valves.outlet_temperature) < 0.1f) valves.outlet_temperature = 0.1f;
  // The difference comes in Pa and the polynomial wants bar, hence 1e-5.
  const double smallest = smallest_valve(valves.outlet_temperature, pressure_difference * 1e-5);
  for (std::size_t i = 0; i < std::size(valve_rows); ++i)
    valves.valve[i] = {valve_rows[i].name, Real(smallest * valve_rows[i].size * refrigerant->capacity)};
}

void select_kesto_valve(Stage which) {
  const auto& stage = records::stage_data.stage[which];
  auto& duty = records::stage_data.duty.oil_cooler[which];
  auto& rating = records::unit_results.rating_result[which];
  auto& entry = records::component_definitions.oil_cooler[which];
  records::unit_run_flags.oil_cooler_done[which] = true;

  const Int medium = records::refrigerant_selection.code;
  // A fixed valve is neither rated nor changed; its name is only passed on to the result and the
  // log.
  if (stage.oil_cooler_selection == records::selection::keep) {
    const std::string name = std::string(entry.type_code.padded()) + std::string(entry.model.padded());
    exchanger::result_of(exchanger::oil_cooler_position(which)).model_text = name;
    log_candidate(name, " - oil cooler fixed !");
    return;
  }

  // One valve size has to serve both loads, so the larger one counts, divided by the number of
  // valves.
  const double wanted =
      std::max(stage.oil_cooler_capacity, stage.oil_cooler_capacity_min_load) / count_injection_valves(stage);
  // The pressure drop is raised to at least 1 bar, and the raised value stays in the rating
  // result.
  rating.valve_pressure_drop = std::max(rating.valve_pressure_drop, 100000.0f);
  entry.type_code = "";
  entry.model = "";
  // On the low stage the liquid temperature already in the duty record is used.
  if (which == Stage::high) duty.inlet_temperature[feed_side] = stage.condensing_temperature;
  const Real liquid = duty.inlet_temperature[feed_side];
  KestoValves valves;
  Status unused = 0;  // without data there are no names, which ends the search below
  find_kesto_valve_capacities(medium, liquid, rating.valve_pressure_drop, valves, unused);

  // Works out a flow only if the rating has left practically none; an existing flow is kept.
  if (rating.injection_flow < 1e-5f) rating.injection_flow = flow_for(medium, liquid, wanted);
  fill_duty(duty, rating, valves);
  choose_valve(which, valves, wanted);
}

}  // namespace screw
