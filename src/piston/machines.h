#pragma once
#include <optional>
#include <string_view>

#include "base/types.h"

// What the model names of reciprocating compressors say about the machines.

namespace piston {

/// Medium codes of the refrigerants that have curves or limits of their own.
namespace medium {
constexpr Int r12 = 2, r13 = 3, r22 = 6, r23 = 7, r114 = 9, r500 = 10, r502 = 11, r13b1 = 13, r134a = 14;
constexpr Int r404a = 15, r407c = 16, r507 = 17, r410a = 18, r290d = 19, r744d = 20, r717 = 21;
constexpr Int r290l = 31, r744l = 34;
constexpr Int r404l = 51, r507l = 52, r407l = 54, r404n = 61, r507n = 62, r410n = 63, r407n = 66;
constexpr Int r290 = 68, r600a = 70, r744 = 71, r1270 = 72;
}  // namespace medium

/// The families: series 1 is VLN and GZA, 2 is KRD and GZE, 3 is KRD 180 and larger.
struct Machine {
  Int number = 0;
  Int series = 1;
  Int cylinders = 0;
  double bore = 0, stroke = 0;                // m
  Real maximum_speed = 0, minimum_speed = 0;  // 1/s, of a speed-controlled drive

  /// Swept volume of one compressor in m³/s.
  double swept_volume(Real speed) const;
};

/// The number of a model ("108", "28"); none when it can't be read. Models 4 and 40 are the later model 14.
std::optional<Int> model_number(std::string_view model);

/// The machine behind a model number and size letter; none for a name that says nothing.
std::optional<Machine> find_machine(std::string_view model, std::string_view size_letter);

}  // namespace piston
