#pragma once
#include "base/types.h"

namespace kesto {

/// The model numbers that efficiencies and oil passages are known for: the diameter of the male rotor in mm.
namespace model_size {
enum : Int { d100 = 100, d120 = 120, d151 = 151, d163 = 163, d193 = 193, d233 = 233, d283 = 283, d355 = 355 };
}

}  // namespace kesto
