// One stream of a duty: what is known of it at inlet and outlet, and its profile between them.
#pragma once

#include <memory>

#include "hxplate/duty/side_profile.h"
#include "hxplate/fluids/side_fluid.h"
#include "hxplate/types/values.h"

namespace hxplate {

class Duty;

/// The input that has just changed. Of values that contradict each other, the one that changed stays.
enum class Change {
  heat_load = 0,
  mass_flow = 1,
  inlet_temperature = 2,
  outlet_temperature = 3,
  structure = 4,  ///< fluid, phases, limits, flow arrangement; also "nothing in particular"
  inlet_quality = 11,
  outlet_quality = 12,
  saturation_pressure = 13,
  outlet_saturation_pressure = 14,
  inlet_state_temperature = 15,
  inlet_pressure = 16,
  outlet_superheat = 17,
  outlet_pressure = 18,
  liquid_line_temperature = 19,
  liquid_subcooling = 20,
};

enum class FlowDirection { down = 0, up = 1 };

/// Whether a vapour quality marks a single phase. One that is not given does not.
namespace quality {
constexpr bool is_subcooled(float x) {
  return x != not_given && x < -0.1f;
}
constexpr bool is_superheated(float x) {
  return x > 1.1f;
}
constexpr bool is_single_phase(float x) {
  return is_subcooled(x) || is_superheated(x);
}
}  // namespace quality

/// All that the rating of a plate may change of a stream. °C, K, Pa, kg/s. A value whose `given` is set is the user's:
/// only its setter changes it. The others are computed.
struct StreamValues {
  QualifiedValue massFlow;
  QualifiedValue allowedPressureDrop;
  /// Of a single-phase side the stream's own values, of a two-phase side those of saturation.
  QualifiedValue inletTemperature, outletTemperature, saturationPressure, outletSaturationPressure;
  /// Of a two-phase side's end that is superheated or subcooled.
  QualifiedValue inletStateTemperature, outletStateTemperature, inletPressure, outletPressure;
  QualifiedValue inletQuality, outletQuality;  ///< by mass
  QualifiedValue outletSuperheat;

  SideProfile profile;
  /// Points of the single-phase inlet zone (superheated on the hot side, subcooled on the cold); 0 = none.
  int profileSplit = 0;
  /// The point at which condensation (11 = never) or boiling starts.
  int profileSplitOther = 0;
};

/// Every setter has the duty solved again while its `autoCalculate` is on; `not_given` takes a value back.
class DutySide : public StreamValues {
 public:
  DutySide(Duty& owner, int side_index) : duty(&owner), index(side_index), flowDirection(usual_direction()) {}
  DutySide(const DutySide&) = delete;
  DutySide& operator=(const DutySide&) = delete;

  void SetPhaseCode(int code);
  /// Binds the stream's fluid; a liquid or a gas gets the qualities that mark it.
  void SetFluid(std::shared_ptr<SideFluid> side_fluid);
  void SetMassFlow(float value);
  void SetAllowedPressureDrop(float value);
  /// A mixture that enters superheated or subcooled takes its saturation pressure instead: the value is dropped.
  void SetInletTemperature(float value);
  void SetOutletTemperature(float value);
  void SetInletStateTemperature(float value);
  void SetOutletSuperheat(float value);
  void SetSaturationPressure(float value);
  void SetOutletSaturationPressure(float value);
  /// Reported and dropped on the cold side of a thermosiphon.
  void SetInletPressure(float value);
  /// Reported and dropped on the cold side of a flashing evaporator.
  void SetOutletPressure(float value);
  /// The phase code overrules the quality of a side that is all liquid or all vapour.
  void SetInletQuality(float value);
  void SetOutletQuality(float value);

  /// Results of the design. They go to the value that describes the end as it is, and never replace the user's.
  void SetInletPressureDefault(float value);
  void SetInletTemperatureDefault(float value);
  void SetOutletPressureDefault(float value);
  void SetOutletTemperatureDefault(float value);

  bool IsFirstSide() const { return index == hot; }
  /// The user has left its phase free.
  bool carries_refrigerant() const { return phaseCode == phase_code::free; }
  /// Condensate runs down, and vapour rises.
  FlowDirection usual_direction() const { return index == hot ? FlowDirection::down : FlowDirection::up; }
  bool flows_upward() const { return flowDirection == FlowDirection::up; }
  /// The fluid may boil or condense (flow types 5 to 8).
  bool ChangesPhase() const;
  /// What a thermometer and a gauge at the end would show: the state's value when there is one, else saturation.
  float StreamInletTemperature() const;
  float StreamOutletTemperature() const;
  float EffectiveInletPressure() const;
  float EffectiveOutletPressure() const;
  /// The user's superheat, else the one that the outlet's two temperatures give.
  QualifiedValue OutletSuperheat() const;
  /// The highest of the side's four temperatures; not given when it has none.
  float MaxTemperature() const;

  /// Forgets every value that is not the user's, but for the qualities that mark a liquid or a gas.
  void ClearComputed();
  /// An end that is not marked as single-phase has no state pressure and temperature of its own.
  void ClearQualityDependent();
  /// A thermosiphon's subcooled inlet keeps its pressure as a state value; it has no saturation values.
  void CarrySubcooledInlet();

  Duty* duty;
  DutySide* otherSide = nullptr;
  std::shared_ptr<SideFluid> fluid;
  int index;  ///< `hot` or `cold`
  int phaseCode = phase_code::not_read;
  FlowDirection flowDirection;
  bool gasLike = false;           ///< the pressure along the side matters and is followed in the profile
  bool gravityOn = true;          ///< the channel model counts the static head
  bool correctionEnabled = true;  ///< see `SideProfile::diffusionCorrection`

  /// Which of the side's three blocks the inputs determine.
  bool massFlowKnown = false, inletKnown = false, outletKnown = false;

 private:
  void Store(QualifiedValue& holder, float value, Change change);
  bool TakesDefaults() const;
  bool InletIsState() const;
  bool OutletIsState() const;
};

}  // namespace hxplate
