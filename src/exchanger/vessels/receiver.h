#pragma once
#include "base/types.h"

namespace exchanger {

/// Liquid volume of a condenser that serves as receiver, with its marks at 10 % and 80 %, and the velocity in its
/// liquid nozzle; all 0 for other condensers. Works on the unit's records. Status 1: no compressor whose flow gives a
/// velocity.
void find_receiver_volume(Status& status);
constexpr auto QH0456 = find_receiver_volume;

}  // namespace exchanger
