/*
 * Computes how much liquid the shell of a condenser holds when it also serves as receiver, and how
 * fast liquid passes its nozzle. The volume comes from the filled part of the lying cylinder, the
 * velocity from the flow of the highest stage. The old volume is cleared before anything is
 * decided, so that a condenser of another kind doesn't keep it.
 */
#include "exchanger/vessels/receiver.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "exchanger/common/apparatus.h"
#include "exchanger/common/formulas.h"
#include "exchanger/common/position_driver.h"
#include "exchanger/common/positions.h"
#include "records/exchanger_results.h"
#include "records/unit_equipment.h"

namespace exchanger {
namespace {

constexpr int condenser = result_index(Position::condenser);

/// m³ of liquid below `height` in a lying shell of this diameter and length.
double liquid_volume(double diameter, double height, double length) {
  if (!(diameter > 0) || !(height > 0) || !(length > 0)) return 0;
  // A liquid height above the diameter counts as a full shell; the root below never gets a
  // negative number.
  const double empty = std::max(0.0, (diameter - height) / height);
  const double angle = 4 * std::atan(std::sqrt(empty));  // that the vapour takes up
  // The circle less the vapour's segment. Half full, the root is 1, the angle pi and the section
  // pi/8 times the diameter squared.
  const double section = (2 * std::numbers::pi - angle + std::sin(angle)) * diameter * diameter / 8;
  return section * length;
}

}  // namespace

void find_receiver_volume(Status& status) {
  auto& geometry = records::exchanger_results.geometry[condenser];
  auto& duty = records::unit_equipment.condenser;
  status = 0;
  geometry.receiver_volume = 0;
  std::ranges::fill(duty.receiver_volume, Real(0));
  // Plates have no shell: these places hold the connections of their water.
  if (entry_of(Position::condenser).route == records::Route::plate) return;
  for (auto* nozzles : {geometry.nozzle_velocity, duty.nozzle_velocity})
    nozzles[velocity_in::shell_inlet] = nozzles[velocity_in::shell_outlet] = 0;

  const bool is_receiver = entry_of(Position::condenser).condensing_form == records::Service::receiver;
  if (!has_exchanger(Position::condenser) || !is_receiver) return;
  const auto& definition = records::exchanger_results.definition[condenser];
  // The tube sheets at both ends take their thickness from the length that liquid can fill.
  const double length = definition.tube_length - 2.0 * definition.tube_sheet_thickness;
  const double volume =
      liquid_volume(definition.shell_diameter, definition.liquid_height, length) * units_of(duty.number);
  geometry.receiver_volume = Real(volume);
  auto& [at_low_mark, at_high_mark] = duty.receiver_volume;
  at_low_mark = Real(0.1 * volume);
  at_high_mark = Real(0.8 * volume);

  status = without_compressor() ? 1 : 0;
  const double diameter = definition.inlet_nozzle_diameter;
  // The volume and its marks are stored by now and stay; only the velocities remain 0 on this
  // return.
  if (status != 0 || !(diameter > 1e-10)) return;
  const auto& cycle = records::stage_data.cycle[records::highest_stage()];
  const double flow = double(cycle.total_flow) * cycle.liquid_volume;  // m³/s
  const Real velocity = Real(flow / circle_area(diameter));
  for (auto* nozzles : {geometry.nozzle_velocity, duty.nozzle_velocity})
    nozzles[velocity_in::shell_inlet] = nozzles[velocity_in::shell_outlet] = velocity;
}

}  // namespace exchanger
