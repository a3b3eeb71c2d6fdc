/*
 * Turns the design velocity of the tube record into a volume flow by multiplying it with a flow
 * area, after checking place, model and velocity in that order.
 */
#include "exchanger/convection/design_flow.h"

#include <cmath>

#include "exchanger/convection/shell_flow.h"

namespace exchanger {

Real find_design_flow(FlowPlace place, const Apparatus& apparatus, Status& status) {
  constexpr Real fastest = 900;  // m/s; larger values mean "no limit"
  status = place == FlowPlace::tubes || place == FlowPlace::shell ? 0 : 1;
  if (status != 0) return 0;
  const bool in_tubes = place == FlowPlace::tubes;
  const Int model = in_tubes ? apparatus.definition.construction_code : apparatus.definition.kind;
  // Other models answer 0 with status 0, so a result of 0 alone doesn't mean failure.
  if (model != (in_tubes ? tube_model::single_phase : shell_model::baffled)) return 0;
  const auto& [least, velocity] = in_tubes ? apparatus.tube.tube_velocity : apparatus.tube.shell_velocity;
  if (!(velocity > 0 && velocity <= fastest)) {
    status = 2;
    return 0;
  }
  if (in_tubes) return velocity * apparatus.geometry.tube_section;
  const double free_section = free_cross_section(apparatus);
  if (!(free_section > 0)) {
    status = 3;
    return 0;
  }
  // The area is the geometric mean of free section and window: 0.04 and 0.01 m² count as 0.02 m².
  return Real(std::sqrt(free_section * apparatus.geometry.window_area) * velocity);
}

}  // namespace exchanger
