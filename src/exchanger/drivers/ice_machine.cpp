/*
 * Finds the operating point of drum ice machines and derives ice production and drum speed from
 * it. Without a compressor on the lowest stage the point follows from one value that the user
 * gives; with one, the drum is matched to the stage's cooling capacity and the stage's evaporating
 * temperature is moved until both agree. Drum holds the physics for one machine, while the shared
 * machine record holds totals for all of them. In a resumable run the work is split by
 * suspensions, with the flags in unit_run_flags telling a first call from a resumed one.
 */
#include "exchanger/drivers/ice_machine.h"

#include <algorithm>
#include <cmath>

#include "base/one_of.h"
#include "records/component_definitions.h"
#include "records/medium_codes.h"
#include "records/messages.h"
#include "records/progress.h"
#include "records/refrigerant_selection.h"
#include "records/stage_data.h"
#include "records/unit_order_link.h"
#include "records/unit_run_flags.h"

namespace exchanger {
namespace {

using namespace records;
constexpr Messages messages{message_slot::ice_machine};

/// One drum: heat flows through half the ice layer (2.2 W/(m K)) and the wall behind it (1500 W/(m² K)), over the three
/// quarters of the surface that stand in the water. Estimates; they fill the range of drum speeds that is offered.
struct Drum {
  double area;        // m²
  double thickness;   // mm
  double water;       // °C
  double resistance;  // m² K/W

  // The resistance is computed from the member thickness, which must therefore stay declared
  // before it. Half of a 2 mm layer gives 0.002 / 4.4 = 0.00045, the wall adds 0.00067, together
  // 0.00112 m² K/W.
  Drum(double area_, double thickness_, double water_)
      : area(area_), thickness(thickness_), water(water_), resistance(thickness / 1000 / 4.4 + 1.0 / 1500) {}

  // The driving difference runs from 0 °C at the freezing surface, hence the minus sign: 1 m² with
  // 2 mm of ice at -20 °C takes 13.4 kW. evaporating() is the exact inverse, and the two must
  // change together.
  double capacity(double evaporating) const { return -0.75 * area * evaporating / (1000 * resistance); }
  double evaporating(double capacity) const { return -1000 * capacity * resistance / (0.75 * area); }
  /// kJ/kg from the water to the ice as it leaves the drum.
  double heat_of_ice(double evaporating) const { return 4.19 * water + 334 - 1.05 * evaporating; }
  // In kg/h: 13.4 kW at -20 °C with water of 15 °C needs 418 kJ/kg and makes about 115 kg/h.
  double production(double capacity, double evaporating) const { return 3600 * capacity / heat_of_ice(evaporating); }
  // Turns per minute; 55.02 is 917 kg/m³ times 60 minutes over 1000 mm per metre. 115 kg/h of 2 mm
  // ice on 1 m² gives about 1.05.
  double speed(double production) const { return production / (55.02 * thickness * area); }  // 917 kg/m³ of ice
};

/// Operating point of one machine.
struct Point {
  double capacity = 0;     // kW
  double evaporating = 0;  // °C
};

/// The first digit of the model tells the size: IM10 has 1 m², IM5000 has 5 m².
double drum_area(std::string_view model) {
  const auto digit = std::find_if(model.begin(), model.end(), [](char c) { return c >= '0' && c <= '9'; });
  // Only one digit is read. A name without a digit, or with 0 as its first, counts as 3 m², so the
  // area that Drum divides by is never zero.
  return digit == model.end() || *digit == '0' ? 3 : *digit - '0';
}

// All three checks run before the answer, so the user sees every wrong value at once. The limits
// themselves are allowed.
bool input_valid(const IceMachineRecord& machine) {
  constexpr Int refrigerants[] = {medium::r12,  medium::r22,  medium::r502,  medium::r404a,
                                  medium::r507, medium::r717, medium::r404n, medium::r507n};
  const Int refrigerant = refrigerant_selection.code;
  const Real thickness = machine.ice_thickness, water = machine.water_inlet_temperature;
  const bool refrigerant_good = base::is_one_of(refrigerant, refrigerants);
  const bool thickness_good = thickness >= 1.5f && thickness <= 4.0f;
  const bool water_good = water >= 10 && water <= 30;
  if (!refrigerant_good) messages.raise(message::ice_machine::refrigerant_unknown, Real(refrigerant));
  if (!thickness_good) messages.raise(message::ice_machine::thickness_outside_range, Real(thickness));
  if (!water_good) messages.raise(message::ice_machine::water_outside_range, Real(water));
  return refrigerant_good && thickness_good && water_good;
}

/// The point of a machine without a compressor, from the value that the user gives. False: no usable value.
bool find_given_point(const IceMachineRecord& machine, double count, const Drum& drum, Point& point) {
  // Capacity and production are given for all machines, the point is for one. The point is filled
  // in even when the answer is false, and must then not be used.
  switch (machine.degree_of_freedom) {
    case 1:
      point.capacity = machine.capacity / count;
      point.evaporating = drum.evaporating(point.capacity);
      return machine.capacity > 0;
    case 2:
      point.evaporating = machine.evaporating_temperature;
      point.capacity = drum.capacity(point.evaporating);
      // Zero or above would freeze nothing and give a capacity of zero or less.
      return machine.evaporating_temperature < 0;
    case 3:
      // The ice takes more heat the colder it gets; five turns settle it.
      point.evaporating = -25;
      // For 100 kg/h from 1 m² with 2 mm of ice and water of 15 °C the temperature goes from -25
      // to -17.57, -17.25 and -17.23 °C, so the later turns hardly move it.
      for (int turn = 0; turn < 5; ++turn) {
        point.capacity = machine.ice_production * drum.heat_of_ice(point.evaporating) / 3600 / count;
        point.evaporating = drum.evaporating(point.capacity);
      }
      return machine.ice_production > 0;
    default:
      return false;
  }
}

// Reads speed and temperature from the record, so the results must have been stored there first.
// These are remarks only: none of them fails the machine, and several can stand together, such as
// thin ice with a speed for 60 Hz only.
void write_remarks(const IceMachineRecord& machine, std::string_view model) {
  const Real speed = machine.drum_speed, evaporating = machine.evaporating_temperature;
  if (speed < 0.6f || speed > 3.6f) messages.raise(message::ice_machine::speed_outside_range, Real(speed));
  if (evaporating < -36) messages.raise(message::ice_machine::te_too_low, Real(evaporating));
  if (evaporating > -11) messages.raise(message::ice_machine::te_too_high, Real(evaporating));
  if (machine.ice_thickness <= 1.8f) messages.raise(message::ice_machine::thin_ice, machine.ice_thickness);
  if (speed >= 3.0f && speed <= 3.6f) messages.raise(message::ice_machine::only_60_hz, Real(speed));
  if (speed >= 0.6f && speed <= 0.72f) messages.raise(message::ice_machine::only_50_hz, Real(speed));
  if (model.starts_with("Q58")) messages.raise(message::ice_machine::constant_speed_only, Real(speed));
}

/// Leaves so that the unit's cycle is called again and goes on at `resume_point`.
CycleAnswer suspend(Int resume_point) {
  unit_run_flags.pending = true;
  unit_run_flags.resume_point = resume_point;
  return CycleAnswer::suspended;
}

}  // namespace

// Moves only the evaporating temperature of the lowest stage, and only when a compressor is there.
// The caller keeps `balance` between passes, as it proposes the next temperature.
CycleAnswer rate_ice_machine(Real& high_stage_evaporating, Real& low_stage_evaporating, base::Agreement& balance) {
  constexpr Int own_resume_point = 10, new_pass_resume_point = 1;
  message_register.current_message_slot = messages.slot;
  // Nothing below takes a message back, so those of an earlier pass have to go before the new
  // checks.
  messages.clear_range(message::ice_machine::refrigerant_unknown, message::ice_machine::no_convergence);
  messages.clear_range(message::ice_machine::speed_outside_range, message::ice_machine::thin_ice);
  messages.clear_range(message::ice_machine::only_60_hz, message::ice_machine::constant_speed_only);

  if (!unit_run_flags.resumable_run) {
    show_progress("I");
  } else if (!unit_run_flags.pending) {
    // In a resumable run the first call only leaves; the call that finds the flag pending clears
    // it and does the work.
    return suspend(own_resume_point);
  } else {
    unit_run_flags.pending = false;
  }

  auto& machine = unit_order_link.ice_machine;
  if (!input_valid(machine)) return CycleAnswer::failed;
  const std::string_view model = component_definitions.exchanger.ice_machine.model;
  // A number of zero counts as one machine, since capacities are divided by it.
  const double count = std::max(1.0f, machine.number);
  const Drum drum(drum_area(model), machine.ice_thickness, machine.water_inlet_temperature);

  Point point;
  bool settled = true;
  const auto& compressor = component_definitions.compressor;
  const Stage stage = records::lowest_stage();
  if (compressor[stage].family_code.blank()) {
    if (!find_given_point(machine, count, drum, point)) {
      messages.raise(message::ice_machine::input_invalid);
      return CycleAnswer::failed;
    }
  } else {
    Real& stage_evaporating = stage == Stage::low ? low_stage_evaporating : high_stage_evaporating;
    point.capacity = stage_data.stage[stage].cooling_capacity / count;
    // Keeps a far-off start from throwing the stage out of range. 5 kW on 1 m² with 2 mm of ice
    // would need only -7.5 °C and is set to -10; the capacity stays at 5 kW.
    point.evaporating = std::clamp(drum.evaporating(point.capacity), -60.0, -10.0);
    settled = std::abs(point.evaporating - stage_evaporating) < 0.1;
    if (!settled) stage_evaporating = balance.next(stage_evaporating, Real(point.evaporating));
  }

  const double production = drum.production(point.capacity, point.evaporating);
  // Stored on unsettled passes too, as totals for all machines; temperature, thickness and speed
  // are the same for each.
  machine.capacity = Real(point.capacity * count);
  machine.evaporating_temperature = Real(point.evaporating);
  machine.ice_production = Real(production * count);
  machine.total_thickness = machine.ice_thickness;
  machine.drum_speed = Real(drum.speed(production));
  write_remarks(machine, model);
  if (settled) return CycleAnswer::done;
  // The stage's temperature has been changed, so the cycle has to be computed again before this
  // point can stand.
  return unit_run_flags.resumable_run ? suspend(new_pass_resume_point) : CycleAnswer::new_pass;
}

}  // namespace exchanger
