#pragma once
#include "hxcore/correlations/node.h"

// What the card asks of a side, in the terms of its fluid: the states of its two ends and the heat between them.

namespace hxcore {

enum class Process { evaporation, condensation, liquid, vapour, constant_quality };

struct DutyEnd {
  double temperature, pressure, quality;
  double working_quality;
  double saturation_temperature;
  double latent_heat;
};

struct SideDuty {
  const PropertyTable* table;
  Process process;
  Free free;
  int channels;
  int along;    // +1 when the side flows the way of the march, else -1
  double flow;  // kg/s of all channels
  DutyEnd in, out;
  // from `ComputeEnthalpyChange`
  double enthalpy_change;  // J/kg, without sign
  double liquid_heat_capacity, vapour_heat_capacity, latent_heat;

  bool changes_phase() const { return process == Process::evaporation || process == Process::condensation; }
  double heat() const { return flow * enthalpy_change; }
  /// +1 when the card has the side take up heat, -1 when it gives heat off, 0 when it says neither.
  int uptake() const;
  DutyEnd& start() { return along > 0 ? in : out; }
  DutyEnd& far_end() { return along > 0 ? out : in; }
  const DutyEnd& start() const { return along > 0 ? in : out; }
  const DutyEnd& far_end() const { return along > 0 ? out : in; }
};

/// The two sides as the card gives them, with pressures and saturation temperatures, enthalpy changes and mass flows.
/// `direction` is +1 for a march from side 1's inlet, -1 for one from its outlet.
BySide<SideDuty> BuildSideDuties(const GlobalCard& card, const BySide<PropertyTable>& tables, int direction);

/// Sets the enthalpy change, the mean heat capacities, and the working quality of a subcooled or superheated end.
void ComputeEnthalpyChange(SideDuty& duty);

/// Finds the flows that the card leaves open, and answers the required heat in W.
double SetFlowsAndDuty(BySide<SideDuty>& duties, Mode mode, double plate_area);

/// Moves an end of a side that changes phase to this working quality.
void set_working_quality(const SideDuty& duty, DutyEnd& end, double working_quality);

/// The side at the end where the march begins, outside the port.
SideNode start_node(const SideDuty& duty);

/// The margin in % by the rules of thumb that a card's margin of +1 and -1 asks for.
double MarginFromApproach(const BySide<SideDuty>& duties, double selector);

}  // namespace hxcore
