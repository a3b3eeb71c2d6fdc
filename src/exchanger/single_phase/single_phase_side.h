#pragma once
#include "base/types.h"
#include "exchanger/common/apparatus.h"
#include "exchanger/common/media.h"
#include "exchanger/convection/film_coefficients.h"
#include "records/stage_data.h"

// One fluid while an exchanger is rated whose two fluids keep their phase.

namespace exchanger {

/// The quantity that the rating has to find on a side.
enum class Unknown { none, flow, inlet, outlet };
constexpr Unknown unknown_of(const records::SinglePhaseDuty& duty, int side) {
  switch (duty.rating_unknown[side]) {
    case records::unknown::flow:
      return Unknown::flow;
    case records::unknown::inlet:
      return Unknown::inlet;
    case records::unknown::outlet:
      return Unknown::outlet;
    default:
      return Unknown::none;
  }
}

class SinglePhaseSide {
 public:
  /// Side `index` 0 (cooled) or 1 (heated) of the exchanger at `position`.
  SinglePhaseSide(const records::SinglePhaseDuty& duty, int index, Position position);

  // Given or found. Temperatures in °C; `flow` in m³/s or kg/s as `flow_kind` says.
  Int medium;
  Real fouling;
  Int flow_kind;
  Real flow;
  Real inlet, outlet;
  Unknown unknown;
  /// Saturation, freezing or equilibrium temperature and concentration, pressure or oil share, as the property service
  /// takes them.
  Real reference, companion;

  // At the last call of `update_properties`
  SideFlow state;
  Real lowest = 0, span = 0, highest = 0;  // limits, see `auxfluids::MediumProperties`
  Int phase = 0;
  bool changed_phase = false;

  bool cooled() const { return index_ == 0; }
  Real coldest() const { return cooled() ? outlet : inlet; }
  /// kg/s, from the flow and the last density
  double mass_flow() const;
  void set_mass_flow(double mass_flow);

  /// Oil with dissolved refrigerant: finds its share and equilibrium temperature for this pass. Other media need
  /// nothing. False: refused, the message is set.
  bool dissolve_refrigerant(bool first);
  /// The same once the duty has been found.
  bool settle_dissolved_refrigerant();

  /// Chooses the temperature at which the properties hold. `first` pass of a search; `warmer_than` is the other side's
  /// temperature, below which this side's cannot fall.
  void choose_temperature(bool first, Real warmer_than);

  enum class PropertyAnswer { good, outside_limits, no_oil_data };
  /// Properties in the fluid and at its wall, where the temperatures have moved.
  PropertyAnswer update_properties(bool first);

  /// Whether the duty lies within the fluid's limits once it has been found.
  bool within_limits() const;
  /// Whether the fluid's limits explain why no solution was found.
  bool limits_were_hit() const;

  /// K per Pa that the saturation temperature falls; 0 when it cannot be found. Refrigerants only.
  double saturation_slope() const;

 private:
  void keep_within_limits(bool first);
  void keep_refrigerant_phase();
  bool find_oil_share(Int mode, Real temperature);
  Status ask(Real temperature, auxfluids::MediumProperties& answer) const;
  void take(const auxfluids::MediumProperties& answer);
  PropertyAnswer ask_until_answered();
  PropertyAnswer ask_where_moved(bool first);
  PropertyAnswer shift_stated_properties();

  int index_;
  Position position_;
  Int dissolved_refrigerant_ = 0;
  Real given_reference_;
  bool companion_known_;
  Real last_temperature_ = 0, last_wall_temperature_ = 0;
};

}  // namespace exchanger
