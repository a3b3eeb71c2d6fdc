/*
 * Finds the velocities in the tube and shell nozzles as mass flow times specific volume over
 * nozzle area. `find_nozzle_velocities` clears the old results, brings the flows to mass flows and
 * handles single-phase exchangers itself. Otherwise it sets the secondary side and passes the
 * refrigerant to `find_refrigerant_velocities`, which takes condensing or evaporating volumes by
 * the phase side in the class code. The refrigerant selection, and for hot gas straight from the
 * compressor the high stage's cycle data, must be filled beforehand. Problems come back as a
 * finding, which `report_nozzle_finding` turns into messages.
 */
#include "exchanger/checks/nozzle_velocities.h"

#include <algorithm>

#include "exchanger/common/position_driver.h"
#include "records/component_definitions.h"
#include "records/cycle_state.h"
#include "records/messages.h"
#include "records/refrigerant_selection.h"
#include "records/slot_scope.h"
#include "records/stage_data.h"
#include "refrig/properties/cycle_properties.h"
#include "refrig/properties/liquid.h"
#include "refrig/properties/saturation.h"
#include "refrig/properties/vapour.h"

namespace exchanger {
namespace {

using records::PhaseSide;
using records::Stage;

// Places of the two flows when one of them is refrigerant. In a single-phase exchanger the index
// comes from `tube_side` instead.
constexpr int secondary_side = 0, refrigerant_side = 1;

namespace message = records::message;

/// Volumes of the refrigerant in the nozzles, m³/kg.
struct NozzleVolumes {
  double inlet = 0, outlet = 0;
  bool failed = false;
};

/// Hot gas comes from the compressor or, cooled, from the desuperheater.
double hot_gas_volume(const NozzleFlows& flows, bool& failed) {
  // The discharge volume is taken from the stage data as it stands, without a property call, so
  // `failed` keeps its value.
  if (condenses_hot_gas()) return records::stage_data.cycle.high.discharge_volume;
  constexpr Real usual_superheat = 5;
  const Real saturation = flows.saturation_temperature;
  // The larger value keeps the gas from being colder than saturation: at 35 saturation, vapour of
  // 30 counts as 35. Without a desuperheater it is 40.
  const Real temperature = has_exchanger(Position::desuperheater) ? std::max(flows.vapour_temperature, saturation)
                                                                  : saturation + usual_superheat;
  const Int refrigerant = records::refrigerant_selection.code;
  // Separate statuses keep a failure of the pressure from being overwritten by the volume call
  // that uses it.
  Status status, volume_status, member;
  const Real pressure = refrig::saturation_pressure(refrigerant, saturation, status, member);
  const Real volume = refrig::vapour_volume(refrigerant, pressure, temperature, volume_status, member);
  failed = status != 0 || volume_status != 0;
  return failed ? 0 : volume;
}

NozzleVolumes condensing_volumes(const NozzleFlows& flows) {
  constexpr double usual_liquid_volume = 0.00125;
  NozzleVolumes volumes;
  volumes.inlet = hot_gas_volume(flows, volumes.failed);
  if (volumes.failed) return volumes;
  Status status, member;
  volumes.outlet = refrig::liquid_volume(records::refrigerant_selection.code,
                                         flows.saturation_temperature - flows.subcooling, status, member);
  volumes.failed = status != 0;
  // The estimate, equal to 800 kg/m³, still lets the caller set an outlet velocity, although the
  // failure is reported. After a hot gas failure both volumes stay 0.
  if (volumes.failed) volumes.outlet = usual_liquid_volume;
  return volumes;
}

/// Flash gas and liquid enter, vapour leaves: superheated from a shell, taken as saturated from tubes.
NozzleVolumes evaporating_volumes(const NozzleFlows& flows, bool in_shell) {
  auto& value = records::cycle_state.value;
  // Saved before the property call, whose results arrive in the same shared cycle state.
  const Real flash_fraction = value.flash_fraction;
  Real limit;
  Status status;
  const Real te = flows.saturation_temperature;
  refrig::compute_cycle_properties(records::refrigerant_selection.code,
                                   {.mode = refrig::CycleMode::evaporating,
                                    .te = te,
                                    .tc = te,
                                    .liquid = flows.liquid_temperature,
                                    .suction = te + flows.superheat},
                                   limit, status);
  NozzleVolumes volumes;
  const double vapour = value.evaporating_vapour_volume, flash = value.flash_fraction;
  // Mixed by mass: 0.2 flash gas at 0.1 m³/kg and 0.8 liquid at 0.0015 give 0.02 + 0.0012 = 0.0212
  // m³/kg.
  volumes.inlet = flash * vapour + (1 - flash) * value.evaporating_liquid_volume;
  volumes.outlet = in_shell ? value.suction_volume : vapour;
  volumes.failed = status != 0;
  // Only this value is put back; the volumes read above stay in the cycle state as the call left
  // them.
  value.flash_fraction = flash_fraction;  // belongs to the plant's cycle
  return volumes;
}

/// The four nozzles of an exchanger: tube and shell as their own pairs of inlet and outlet.
struct NozzlePair {
  // References into the apparatus geometry, so `set` writes the results there directly and can
  // still be const.
  Real& inlet;
  Real& outlet;
  double inlet_area, outlet_area;

  // The areas must not be zero; `find_nozzle_velocities` checks them before it builds a pair. For
  // example, 2 kg/s at 0.05 m³/kg through 0.01 m² gives 10 m/s.
  void set(double mass_flow, double inlet_volume, double outlet_volume) const {
    inlet = Real(mass_flow * inlet_volume / inlet_area);
    outlet = Real(mass_flow * outlet_volume / outlet_area);
  }
};

NozzleFinding find_refrigerant_velocities(const records::ExchangerDefinitionRecord& definition,
                                          const NozzleFlows& flows, double mass_flow, const NozzlePair& nozzles,
                                          bool in_shell) {
  constexpr Real fastest_inlet = 10;  // m/s
  const PhaseSide action = records::class_marks(definition.designation).phase_side;
  // The class code must place the phase change on the side where the refrigerant flows. A code for
  // boiling in tubes with refrigerant in the shell matches neither case and leaves the refrigerant
  // nozzles at 0.
  const bool condenses = action == (in_shell ? PhaseSide::condenses_in_shell : PhaseSide::condenses_in_tubes);
  const bool evaporates = action == (in_shell ? PhaseSide::boils_in_shell : PhaseSide::boils_in_tubes);
  if (!condenses && !evaporates) return NozzleFinding::unknown_route;
  // A named object, so that it lasts through the property calls below; a temporary would be gone
  // at the end of its own statement.
  const records::SlotScope condensing_side(records::medium_slots.current_slot, true);
  const NozzleVolumes volumes = condenses ? condensing_volumes(flows) : evaporating_volumes(flows, in_shell);
  // Set before the failure is returned, so estimated volumes still give velocities.
  nozzles.set(mass_flow, volumes.inlet, volumes.outlet);
  if (volumes.failed) return NozzleFinding::no_properties;
  const bool too_fast = evaporates && in_shell && nozzles.inlet > fastest_inlet && definition.separator_count >= 1;
  return too_fast ? NozzleFinding::too_fast : NozzleFinding::none;
}

}  // namespace

NozzleFinding find_nozzle_velocities(Apparatus& apparatus, const NozzleFlows& flows) {
  const auto& d = apparatus.definition;
  auto& velocity = apparatus.geometry.nozzle_velocity;
  const auto& area = apparatus.geometry.nozzle_area;
  // Cleared first, so that no early return leaves velocities of an earlier calculation.
  std::ranges::fill(velocity, Real(0));
  if (!std::ranges::all_of(area, [](Real a) { return a > 0; })) return NozzleFinding::no_nozzle;
  // A missing count means one nozzle. The counts multiply the shell areas only: two inlets of 0.01
  // m² pass the flow through 0.02 m².
  const int inlets = std::max(1, d.inlet_nozzle_count), outlets = std::max(1, d.outlet_nozzle_count);
  const NozzlePair shell{velocity[velocity_in::shell_inlet], velocity[velocity_in::shell_outlet],
                         double(area[nozzle_area_of::shell_inlet]) * inlets,
                         double(area[nozzle_area_of::shell_outlet]) * outlets};
  const NozzlePair tubes{velocity[velocity_in::tube_inlet], velocity[velocity_in::tube_outlet],
                         area[nozzle_area_of::tube_inlet], area[nozzle_area_of::tube_outlet]};

  // A factor outside 0.8 to 1.2, such as 0, is replaced by 1 rather than limited to the nearest
  // bound.
  const double factor = flows.flow_factor >= 0.8f && flows.flow_factor <= 1.2f ? flows.flow_factor : 1;
  double mass_flow[2], volume[2];
  for (int i = 0; i < 2; ++i) {
    mass_flow[i] = factor * flows.flow[i] * (flows.flow_kind[i] == records::flow_kind::volume ? flows.density[i] : 1);
    // Zero marks a missing density and avoids a division by zero; the single-phase branch checks
    // for it.
    volume[i] = flows.density[i] > 0 ? 1.0 / flows.density[i] : 0;
  }

  if (records::class_marks(d.designation).evaporator_form == records::EvaporatorForm::single_phase) {
    if (std::ranges::count(volume, 0.0) > 0) return NozzleFinding::no_properties;
    // With any other tube side the flows cannot be assigned, so the velocities stay 0 without a
    // finding.
    if (flows.tube_side != 1 && flows.tube_side != 2) return NozzleFinding::none;
    const int in_tubes = flows.tube_side - 1;
    tubes.set(mass_flow[in_tubes], volume[in_tubes], volume[in_tubes]);
    shell.set(mass_flow[1 - in_tubes], volume[1 - in_tubes], volume[1 - in_tubes]);
    return NozzleFinding::none;
  }
  // These constructions carry the secondary fluid in the tubes, so the refrigerant is in the
  // shell. The secondary side keeps one volume from inlet to outlet.
  const bool in_shell =
      d.construction_code == tube_model::single_phase || d.construction_code == tube_model::other_single_phase;
  (in_shell ? tubes : shell).set(mass_flow[secondary_side], volume[secondary_side], volume[secondary_side]);
  return find_refrigerant_velocities(d, flows, mass_flow[refrigerant_side], in_shell ? shell : tubes, in_shell);
}

bool condenses_hot_gas() {
  return has_compressor(Stage::high) && !has_exchanger(Position::desuperheater);
}

void report_nozzle_finding(Int message_slot, NozzleFinding finding) {
  const records::Messages messages{message_slot};
  messages.raise_if(finding == NozzleFinding::unknown_route, message::evaporator::no_nozzle_velocities);
  messages.raise_if(finding == NozzleFinding::too_fast, message::evaporator::inlet_too_fast);
  // Missing nozzle areas and failed properties share one message.
  messages.raise_if(finding == NozzleFinding::no_nozzle || finding == NozzleFinding::no_properties,
                    message::evaporator::nozzle_geometry_failed);
}

}  // namespace exchanger
