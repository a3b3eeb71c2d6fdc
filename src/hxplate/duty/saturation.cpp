/*
 * Finds a fluid's saturation temperature and moves temperatures along a blend's glide. GlideShift
 * goes down to the bubble temperature through GlideTemperatureAt and from there up to the wanted
 * quality.
 */
#include "hxplate/duty/saturation.h"

#include <algorithm>

namespace hxplate {

float GlideTemperatureAt(const Fluid& fluid, float T, float x) {
  if (!fluid.glide || !given(x)) return T;
  float bubble = T;
  for (int step = 0; step < 3; ++step) {
    // The glide depends on the bubble temperature, which is itself sought, so the step is
    // repeated. With a constant glide of 6 K, 40 °C at x = 0.5 gives 37 °C.
    const float glide = fluid.glide(bubble);
    if (!given(glide)) return T;
    bubble = T - glide * std::clamp(x, 0.0f, 1.0f);
  }
  return bubble;
}

float GlideShift(const Fluid& fluid, float T, float from_x, float to_x) {
  if (!fluid.glide || !given(from_x) || !given(to_x)) return T;
  const float bubble = GlideTemperatureAt(fluid, T, from_x), glide = fluid.glide(bubble);
  return given(glide) ? bubble + glide * std::clamp(to_x, 0.0f, 1.0f) : T;
}

float GlideTemperature(const Fluid& fluid, float T, float x) {
  return x >= 1 ? T : GlideShift(fluid, T, x, 1);
}

std::optional<float> saturation_temperature(SideFluid& fluid, float pressure, float x) {
  if (!given(pressure) || pressure <= 0) return {};
  StreamState state{pressure, not_given, std::clamp(x, 0.0f, 1.0f)};
  if (fluid.flowType == FlowType::condensable) {
    state.temperature = fluid.vapourPressure.Inverse(pressure, state.vapourFraction);
  } else {
    const int point = fluid.point;
    if (fluid.linkFlag && fluid.FindPhaseLimits(pressure) != 0) return {};
    // SolveState has to work at the caller's point, whatever FindPhaseLimits leaves there.
    fluid.point = point;
    if (fluid.SolveState(Sought::temperature, state) != 0) return {};
  }
  if (!given(state.temperature)) return {};
  CheckFinite(state.temperature);
  return state.temperature;
}

float lowest_quality(const SideFluid& fluid, float mass_flow) {
  return fluid.inertCount > 0 ? fluid.inertMassFlow / mass_flow * 1.0001f : 0;
}

}  // namespace hxplate
