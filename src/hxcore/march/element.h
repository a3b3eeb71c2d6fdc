#pragma once
#include "hxcore/correlations/node.h"

// The step from one node to the next. A `Node` is a plain value: a copy saves it, an assignment brings it back.

namespace hxcore {

/// What stays the same from element to element.
struct ElementRules {
  const CorrelationParams& params;
  double fouling;
  bool subcools_condensate;
  double area_factor = 1;  // on every element's area
};

struct StepResult {
  int failures = 0;  // states outside the tables, pressures used up, heat transfer not settled
  bool region_changed = false;
  bool crossed = false;  // the temperatures of two liquids have passed each other
};

/// Completes the first node from its two states: regions, walls, coefficients and gradients.
StepResult ElementStart(const ZoneData& zone, const ElementRules& rules, Node& node);

/// Advances the node over a whole element. When a side changes its region the node is left half done, since the
/// element has to be taken again in smaller steps.
StepResult ElementStep(const ZoneData& zone, const ElementRules& rules, Node& node);

/// Advances the node over one of `parts` equal parts of an element.
StepResult ElementSubStep(const ZoneData& zone, const ElementRules& rules, int parts, Node& node);

}  // namespace hxcore
