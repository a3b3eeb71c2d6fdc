#pragma once
#include "base/types.h"

// The codes by which a duty states its secondary medium. Jobs and files may hold other numbers too.

namespace records {

/// `rating_unknown`: the quantity that a rating has to find.
namespace unknown {
constexpr Int not_chosen = 0, flow = 1, inlet = 2, outlet = 3, capacity = 4;
constexpr Int flow_by_capacity = 5;  // two-phase duties: the flow is a factor times the capacity
}  // namespace unknown

namespace flow_kind {
constexpr Int volume = 1;  // m³/s
constexpr Int mass = 2;    // kg/s
}  // namespace flow_kind

/// `definition_selector`: which of `reference_temperature` and `companion_value` is given.
namespace defined_by {
constexpr Int temperature = 1, companion = 2;
}

/// `link_mode`: how the coolant of a single-phase exchanger hangs together with the condenser's water.
namespace water_link {
constexpr Int own = 0, series = 1;
constexpr Int parallel = 2;           // with a share of the condenser's flow
constexpr Int same_temperatures = 3;  // in parallel, with the flow that gives the condenser's temperatures
}  // namespace water_link

}  // namespace records
