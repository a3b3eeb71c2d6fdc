#pragma once
#include "records/medium_codes.h"
#include "screw/common/family_rating.h"

// Steps that the ratings of the screw families share.

namespace screw {

struct Efficiencies {
  double volumetric = 1, isentropic = 1;
};

/// A speed (1/s) up to this one is none.
constexpr Real slowest_speed = 1.1f;

/// Where a family looks its efficiencies up: the states of the plant's refrigerant, or those of the reference
/// refrigerant between the same pressures. Saturation temperatures in °C at the flanges, pressures in Pa.
struct CurveStates {
  Int medium = 0;
  Real te = 0, tc = 0;
  Real suction_temperature = 0;
  Real suction_pressure = 0, discharge_pressure = 0;
  double suction_volume = 0;   // m³/kg
  double isentropic_rise = 0;  // kJ/kg, of the enthalpy
  Real warmest_tc = 0;         // °C, of the last refrigerant in `reference_refrigerant`

  double pressure_ratio() const { return double(discharge_pressure) / suction_pressure; }
};

/// Finds these states for `rating.reference_level`. `records::cycle_state` stays as it is.
Status find_curve_states(FamilyRating& rating, CurveStates& at);

/// From the torque (N m) that a compressor takes; its swept volume in dm³ per revolution.
double isentropic_efficiency(double swept_volume, double volumetric_efficiency, double torque, const CurveStates& at);

/// Turns efficiencies that hold at `at` into those on the plant's refrigerant, with the corrections of the reference.
/// Changes nothing when the family's own curves answer.
void correct_for_reference(const FamilyRating& rating, const CurveStates& at, Efficiencies& found);

/// 1 for R717 and for hydrocarbon mixtures that take as much oil, 2 for all others.
Int oil_class(Int medium);

/// Puts the temperature, heat capacity and density that most families use into the oil data that are not given.
/// `like_ammonia`: injected liquid keeps the oil as cold as with ammonia.
void set_oil_defaults(FamilyRating& rating, bool like_ammonia);
inline void set_oil_defaults(FamilyRating& rating) {
  set_oil_defaults(rating, rating.medium == records::medium::r717);
}

/// Between the flanges, in Pa.
Real pressure_difference();

/// Oil flow in m³/s that the pressure difference presses through the lines; `factor` in l/min at 1 bar.
Real pressed_oil_flow(double factor);

/// Whether the family has to find the oil flow.
inline bool wants_oil_flow(const FamilyRating& rating) {
  return rating.oil_flow == 0 || rating.oil_number == 0;
}

/// Shaft power at `load` (%) in % of full-load power.
using PartLoadPower = Real (*)(Real load, Real pressure_ratio, Real tc, Status& status);

/// Fills the answer from the efficiencies at full load and the swept volume flow (m³/s) of the compressor, both at
/// `rating.load` and at `minimum_load` (%). Raises the load to the minimum load.
void store_slide_valve_loads(FamilyRating& rating, double swept_volume_flow, const Efficiencies& full_load,
                             Real minimum_load, PartLoadPower part_load_power);

}  // namespace screw
