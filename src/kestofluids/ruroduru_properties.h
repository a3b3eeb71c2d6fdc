#pragma once
#include "base/types.h"

// Heat capacities and transport properties for compressor and line calculations. Each routine loads the refrigerant
// (index 1 to 35) and answers 0 or a status of ruroduru_states.h; after a failure the set is as it was.

namespace kestofluids {

struct VapourProperties {
  double cp = 0;              // Btu/(lbm °F); metric kJ/(kg K)
  double viscosity = 0;       // lbm/(ft h); mPa s
  double conductivity = 0;    // Btu/(h ft °F); W/(m K)
  double speed_of_sound = 0;  // ft/s; m/s
  double cp_cv = 0;
  double x = 0, y = 0;  // Schultz's compressibility functions
  double z = 0;         // compressibility factor
};

struct LiquidProperties {
  double cp = 0, viscosity = 0, conductivity = 0;  // as above
  double surface_tension = 0;                      // 0.001 lbf/ft; metric N/m
};

/// More than 0.01 °F below the dew temperature.
constexpr Status below_dew_point = 32;

/// At `t` in °F and `p` in psia.
Status superheated_properties(Int refrigerant, double t, double p, VapourProperties& vapour);
constexpr auto REFPHYSPROP_SUPERHEAT = superheated_properties;
Status dew_point_properties(Int refrigerant, double t, VapourProperties& vapour);
constexpr auto REFPHYSPROP_DEWPOINT = dew_point_properties;
Status bubble_point_properties(Int refrigerant, double t, LiquidProperties& liquid);
constexpr auto REFPHYSPROP_BUBBLEPOINT = bubble_point_properties;

/// The metric sets at °C and bar.
Status metric_superheated_properties(Int refrigerant, double celsius, double bar, VapourProperties& vapour);
constexpr auto REFPHYSPROP_SUPERHEAT_M = metric_superheated_properties;
Status metric_dew_point_properties(Int refrigerant, double celsius, VapourProperties& vapour);
constexpr auto REFPHYSPROP_DEWPOINT_M = metric_dew_point_properties;
Status metric_bubble_point_properties(Int refrigerant, double celsius, LiquidProperties& liquid);
constexpr auto REFPHYSPROP_BUBBLEPOINT_M = metric_bubble_point_properties;

}  // namespace kestofluids
