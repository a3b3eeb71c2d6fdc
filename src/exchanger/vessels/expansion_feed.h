#pragma once
#include "base/types.h"

// The way of the refrigerant into a dry-expansion evaporator: expansion valve, feed line, distributor, tubes.

namespace exchanger {

/// Sizes distributor and feed line of the unit's evaporator and judges what they leave for the expansion valve. The
/// results stand in the evaporator's geometry record and messages.
void check_expansion_feed();
constexpr auto QH0306 = check_expansion_feed;

/// The evaporator as its feed sees it.
struct ExpansionFeed {
  Int refrigerant = 0;          // medium code; its fluid is in medium slot 1
  Real pressure = 0;            // Pa, evaporating
  Real liquid_enthalpy = 0;     // kJ/kg, ahead of the valve
  Real liquid_temperature = 0;  // °C, ahead of the valve
  Real mass_flow = 0;           // kg/s
  Int tubes = 0;
  Int passes = 0;
};

struct FeedSizes {
  Real orifice_diameter = 0;       // m, of the distributor
  Real nozzle_diameter = 0;        // m, of the feed line
  Real valve_pressure_drop = 0;    // Pa
  Real nozzle_inlet_pressure = 0;  // Pa
  Real nozzle_velocity = 0;        // m/s
  Real distributor_drop = 0;       // bar
  Real valve_share = 0;            // % of the available pressure difference, when the feed line takes too much
};

enum class FeedFinding : Int {
  good = 0,
  weak_distributor = 1,
  outside_limits = 4,
  low_valve_share = 6,
};

/// Sizes distributor and feed line. What can't be sized is 0.
FeedFinding size_expansion_feed(const ExpansionFeed& feed, FeedSizes& sizes);
constexpr auto QH1867 = size_expansion_feed;

namespace feed_status {
constexpr Status all_liquid = 2;
constexpr Status not_settled = 3;
constexpr Status no_properties = 4;
constexpr Status weak_distributor = 5;
constexpr Status bad_pattern = 7;
constexpr Status line_takes_too_much = 9;
}  // namespace feed_status

/// Chooses the orifices of the distributor, 1.1 to 3 mm; `inlet_pressure` in Pa stands in front of them. Status 2: no
/// two phases there, 3: no solution, 4: refrigerant properties, 5: even the smallest ones take less than 0.8 bar.
void size_distributor(const ExpansionFeed& feed, FeedSizes& sizes, Real& inlet_pressure, Status& status);
constexpr auto QH1865 = size_distributor;

/// Chooses the feed line from the valve to the distributor, 12 to 106 mm. Status 2: no two phases in it, 3: no
/// solution, 4: refrigerant properties, 5: too fast in all sizes, 7: the first size that is not too fast has a bad
/// flow pattern, 9: it takes too much pressure.
void size_feed_nozzle(const ExpansionFeed& feed, Real distributor_pressure, FeedSizes& sizes, Status& status);
constexpr auto QH1866 = size_feed_nozzle;

/// A two-phase flow on Baker's map of horizontal pipes.
struct FlowPattern {
  Real abscissa = 0, ordinate = 0;
};
struct CriticalFlow {
  Real pressure = 0;  // Pa
  Real velocity = 0;  // m/s, the fastest that the mixture can reach
  FlowPattern pattern;
};
/// Critical velocity and flow pattern of `mass_flow` kg/s with the vapour share `quality` at `celsius` in a pipe of
/// `diameter` m. Status 1: no densities, 2: properties; 3, 4 and 5: the flow regimes 1, 2 or 3, and 4.
void find_critical_velocity(Int refrigerant, Real celsius, Real mass_flow, Real quality, Real diameter,
                            CriticalFlow& flow, Status& status);
constexpr auto QH0199 = find_critical_velocity;

/// Regime on the map, 0 to 4. 0 is the one that a feed line should have, 4 the fastest.
Int find_flow_regime(const FlowPattern& pattern);
constexpr auto QH0250 = find_flow_regime;

}  // namespace exchanger
