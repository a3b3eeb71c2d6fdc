#pragma once

namespace enginelib {

/// Sets all that the shared folders leave to the program that they are part of.
void hand_in_library_steps();

}  // namespace enginelib
