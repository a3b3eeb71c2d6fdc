#pragma once
#include "base/types.h"

namespace requests {

enum class RunMode : Int {
  interactive = 1,  // shows the messages of a unit that failed
  candidate = 2,    // one of many, without a progress display of its own
  server = 3,
};

/// Computes the unit of the project records: its cycle, then the equipment of its stages. Errors of the unit stand in
/// the message register, and its components are then marked as not available.
/// Status 1: the unit could not be set up.
Status compute_unit(RunMode mode);
constexpr auto QH1280 = compute_unit;

}  // namespace requests
