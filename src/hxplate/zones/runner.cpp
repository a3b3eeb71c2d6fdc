/*
 * Prepares the working values of one candidate before its design starts. Constructing the runner
 * also builds both sides, which writes flow direction and pressure handling into the duty's
 * streams, so the duty does not stay untouched.
 */
#include "hxplate/zones/runner.h"

#include "hxplate/types/numeric_helpers.h"

namespace hxplate {
namespace {

// An explicit 0 or 1 from the input wins; any other value leaves the choice to the flow type.
bool pressure_is_followed(const ItemSide& input, FlowType type) {
  if (input.pressureProfileInput == 0 || input.pressureProfileInput == 1) return input.pressureProfileInput;
  return pressure_matters(type);
}

}  // namespace

// `index` has to be initialised before `input` and `result`, which are picked with it.
V7SideData::V7SideData(DutySide& duty_side, const Item& item, ItemResult& item_result)
    : index(duty_side.index),
      stream(duty_side),
      fluid(*duty_side.fluid),
      input(item.sides[index]),
      result(item_result.sides[index]),
      allowedPressureDrop(duty_side.allowedPressureDrop.value) {
  for (int end : both_ends) {
    extraHeads[end] = FloatOrDefault(input.extraHeads[end], 0);
    extraLength[end] = FloatOrDefault(input.extraLength[end], 0);
  }
  stream.flowDirection = item.flows_upward(index) ? FlowDirection::up : FlowDirection::down;
  stream.gasLike = pressure_is_followed(input, fluid.flowType);

  // The film of a condensing side needs a friction gradient before there is a pressure drop.
  const float pressure = stream.EffectiveInletPressure();
  // An inlet pressure of 500000 Pa gives 2000 Pa/m.
  frictionValue = frictionGradient = filled_points(given(pressure) ? 0.004f * pressure : 500);
}

// Duty, item, result and corrections are held by reference and must outlive the runner; the plate
// is moved in. `entry` relies on `item` and `candidate` being set before it, and the sides on
// `duty`, `item` and `result`.
V7Runner::V7Runner(Duty& rated_duty, Item& rated_item, int candidate_index, ItemResult& item_result, Plate plate_data,
                   const RefCorrFile& refrigerant_corrections)
    : context(*rated_duty.context),
      duty(rated_duty),
      item(rated_item),
      candidate(candidate_index),
      entry(item.selected[candidate]),
      result(item_result),
      plate(std::move(plate_data)),
      corrections(refrigerant_corrections),
      side{V7SideData(duty.sides[hot], item, result), V7SideData(duty.sides[cold], item, result)} {
  constexpr int homogeneous_setting = 2;
  if (item.optionC == application::refrigeration || item.optionC == application::saturated_outlet)
    applicationMode = item.optionC;
  if (item.twoPhaseModel == homogeneous_setting) twoPhaseModel = TwoPhaseModel::homogeneous;
  // A count given with the item takes precedence over the plate's own.
  defaultChannels = given(item.defaultChannels) ? item.defaultChannels : plate.defaultChannels;
}

}  // namespace hxplate
