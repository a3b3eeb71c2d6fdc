#pragma once
#include "base/types.h"
#include "exchanger/common/apparatus.h"
#include "records/cycle_state.h"

// The liquid separator that some flooded evaporators have in the upper part of their shell.

namespace exchanger {

/// What asks for the separator. The modes differ in the measures that they take and in how strict they are.
enum class SeparatorMode : Int {
  evaporator = 1,
  vessel = 2,
  vessel_with_margin = 3,
  choice = 4,  // accepts a little less and sets no warning for it
};

struct SeparatorCheck {
  SeparatorMode mode = SeparatorMode::evaporator;
  Int message_slot = 0;             // the low stage has messages of its own
  Int refrigerant = 0;              // medium code; its fluid is in the current medium slot
  Real saturation_temperature = 0;  // °C
  Real units = 1;                   // exchangers in parallel; fractions stand for a bigger or smaller one
  Real capacity = 0;                // kW
  Real separation = 0.001f;         // m, size of the drops that must fall out
};

struct SeparatorResult {
  Real temperature_loss = 0;  // K, by the pressure that the vapour loses
  Real velocity_ratio = 0;    // allowed to found
  Real height_margin = 0;     // m above the least level
  Real vapour_velocity = 0;   // m/s
};

namespace separator_status {
constexpr Status nothing_to_check = 1;     // no separator or no duty
constexpr Status data_missing = 2;         // a measure or a property
constexpr Status too_small_to_choose = 3;  // mode `choice`
constexpr Status too_small_for_stage = 4;  // the two vessel modes, in the low stage's slot
}  // namespace separator_status

/// Checks the separator of `apparatus` and writes its mesh area. The `evaporating_…` values and `liquid_enthalpy` of
/// `saturated` hold for it. `status` is 0 or a `separator_status`.
void rate_built_in_separator(const SeparatorCheck& check, const records::CycleValues& saturated, Apparatus& apparatus,
                             SeparatorResult& result, Status& status);
constexpr auto QH1136 = rate_built_in_separator;

/// Passages that the vapour takes one after the other: a slot of each separator, then the outlets.
struct VapourPath {
  enum class Kind : Int { rectangular = 1, area = 2 } kind = Kind::rectangular;
  Real first = 0, second = 0;  // m, two sides; or m², the area alone in `first`
  Int outlets = 0;
  Real outlet_area = 0;  // m²
  Real limit = 0;        // m, the first side may be half of it; rectangular only
};
/// Pressure loss in Pa: the velocity heads of both passages. `volume_flow` in m³/s, `density` in kg/m³. Status 1: no
/// first measure, 2: it exceeds the limit, 3 to 8: an input missing, in their order.
Real velocity_head_loss(const VapourPath& path, Real volume_flow, Real density, Status& status);
constexpr auto QH1430 = velocity_head_loss;

}  // namespace exchanger
