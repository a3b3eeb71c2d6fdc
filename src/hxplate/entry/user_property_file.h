#pragma once
#include <string>

#include "hxplate/fluids/fluid_data.h"

namespace hxplate {

/// A fluid that the user describes at three temperatures. The file lies in the current folder.
/// Throws `InputFault` when it is missing or damaged, or when its values make no fluid.
FluidData ReadUserPropertyFile(const std::string& file_name);

}  // namespace hxplate
