#pragma once
#include <string_view>

#include "base/types.h"
#include "exchanger/common/apparatus.h"
#include "exchanger/convection/design_flow.h"

// Does the flow make the tubes vibrate, and does it keep to the velocity limits of the tubes?

namespace exchanger {

/// The flow in the tubes or in the shell, and both fluids.
struct CheckedFlow {
  FlowPlace place = FlowPlace::tubes;
  Real velocity = 0;                   // m/s
  Real volume_flow = 0;                // m³/s
  Real tube_density = 0;               // kg/m³
  Real shell_density = 0;              // kg/m³
  Real shell_kinematic_viscosity = 0;  // m²/s
};

enum class VibrationFinding : Int {
  none = 0,
  too_slow_in_hard_tubes = 1,
  too_slow_in_tubes = 3,
  too_fast_in_tubes = 4,
  no_tube_limits = 5,
  too_slow_in_shell = 13,
  too_fast_in_shell = 14,
  no_shell_limits = 15,
  tubes_vibrate = 16,
};

struct VibrationResult {
  VibrationFinding finding = VibrationFinding::none;
  Real limit = 0;             // m/s, the velocity limit that is broken
  bool not_checked = false;   // the position has no tubes to check
  bool not_analysed = false;  // the bundle's data don't allow a vibration analysis
};

/// Checks one side of the exchanger at `position` (1 to 9, or the oil rectifier's place).
VibrationResult check_tube_vibration(const Apparatus& apparatus, Position position, const CheckedFlow& flow);
constexpr auto QH0213 = check_tube_vibration;

/// A U-tube bundle carries this mark in its definition record.
constexpr std::string_view u_tube_mark = "U";

/// Zones of the bundle along its tubes, and the five kinds of tube span in each: 2 and 4 belong to tubes that pass
/// through the baffle windows and are held by every second baffle only.
constexpr int vibration_zones = 3, vibration_spans = 5;

struct SpanResult {
  Real length = 0;             // m
  Real velocity = 0;           // m/s across the tubes
  Real critical_velocity = 0;  // m/s
  Real natural_frequency = 0;  // 1/s
  Real vortex_frequency = 0;   // 1/s
  Real buffeting_frequency = 0;
  Real vortex_ratio = 0;     // to the natural frequency
  Real buffeting_ratio = 0;  // to the natural frequency
  Real velocity_ratio = 0;   // to the critical velocity
  Real lock_in_ratio = 0;    // of vortex and buffeting frequency
};

struct SpanAnalysis {
  Real entrance_momentum = 0;  // density × velocity² under the nozzle, kg/(m s²)
  SpanResult span[vibration_zones][vibration_spans];
};

/// Analyses all spans. `mass` in kg/m is that of a tube with the fluids that move along. The tube rows of the
/// definition must have been found (`derive_tube_rows`). Status 1: no free entrance, 2: a row wider than the shell,
/// 3: no tube diameter, 4: no pitch, 5: nozzle without width, 6: no critical velocity.
void analyse_tube_spans(const Apparatus& apparatus, const CheckedFlow& flow, Real mass, SpanAnalysis& analysis,
                        Status& status);
constexpr auto QH0156 = analyse_tube_spans;

struct SpanLengths {
  Real length[vibration_spans];  // m
  Real area[vibration_spans];    // m², crossed by the shell's flow
};
/// Lengths and areas of the spans of `zone` (0 to 2) with the free widths in m beside their tube rows.
SpanLengths find_span_lengths(const Apparatus& apparatus, int zone, const Real (&free_width)[vibration_spans]);
constexpr auto QH1910 = find_span_lengths;

/// Finds the tube rows of a definition; another program may keep its tube layouts elsewhere.
extern void (*vibration_tube_rows)(records::ExchangerDefinitionRecord& definition, const records::TubeRecord& tube,
                                   const records::TubeLayout& layout, Status& status);

}  // namespace exchanger
