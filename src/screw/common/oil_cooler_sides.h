#pragma once

namespace screw {

/// The two sides of an oil cooler's duty and design record.
constexpr int oil_side = 0, coolant_side = 1;
/// An injection valve has no duty of its own, and keeps its figures in the same places.
constexpr int setting_side = oil_side, feed_side = coolant_side;

}  // namespace screw
