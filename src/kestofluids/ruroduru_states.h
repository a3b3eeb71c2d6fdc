#pragma once
#include "base/types.h"

// Complete states of the 35 refrigerants of RurodUru, the second brand's property library.

namespace kestofluids {

struct RurodUruState {
  double t = 0;  // °F
  double p = 0;  // psia
  double v = 0;  // ft³/lbm
  double h = 0;  // Btu/lbm
  double u = 0;  // Btu/lbm
  double s = 0;  // Btu/(lbm °R)
  double x = 0;  // vapour share of the mass: 1 in a single phase, not limited to 0..1 in a mixture
};

/// The calculation type: which state is wanted, and from which of its values.
enum class Given : Int {
  dew_t = 1,
  dew_p = 2,
  bubble_t = 3,
  bubble_p = 4,
  gas_tp = 5,  // these four refuse a state that is not superheated
  gas_pv = 6,
  gas_ph = 7,
  gas_ps = 8,
  gas_hs = 9,  // these four are not compared with the saturation line
  gas_vh = 10,
  gas_tv = 11,
  gas_vs = 12,
  dew_v = 100,
  mixture_ph = 201,
};

namespace state_status {
constexpr Status file_not_loaded = 1;
constexpr Status unknown_type = 4;
constexpr Status not_a_number = 8;  // a given value is none, or the equations have no such state
constexpr Status dew_point_not_found = 16;
constexpr Status volume_below_critical = 64;
constexpr Status unknown_refrigerant = 3002;
constexpr Status not_superheated = 3003;
}  // namespace state_status

/// Fills in the rest of `state`; loads the refrigerant (index 1 to 35) when it is not the loaded one. A failure leaves
/// `state` as it was and shows a box while messages are on. There is no saturated state from the critical point on, and
/// none that is denser than 1.1 times the critical density, where the equations end. The dew line of a hydrocarbon ends
/// at 0.975 to 0.985 of its critical temperature.
Status complete_state(Int refrigerant, Given given, RurodUruState& state);
constexpr auto RURPROP = complete_state;

/// The same without the box of a failure, for a caller that expects one and has an answer to it.
Status try_state(Int refrigerant, Given given, RurodUruState& state);

/// The same in °C, bar, m³/kg, kJ/kg and kJ/(kg K).
Status complete_metric_state(Int refrigerant, Given given, RurodUruState& state);
constexpr auto RURPROP_M = complete_metric_state;

}  // namespace kestofluids
