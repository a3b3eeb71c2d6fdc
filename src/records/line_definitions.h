#pragma once
#include <cstddef>
#include <type_traits>

#include "base/types.h"

// Refrigerant lines and their pressure drops.

namespace records {

/// line_definitions.definition[4]
struct LineDefinition {
  Text<1> compute;
  Text<2> material;
  Text<1> length_mode;
  Real diameter = 0;           // m
  Real equivalent_length = 0;  // m
  Real straight_length = 0;    // m
  Real height = 0;             // m
  Int bends = 0;
  Int tees_straight = 0;
  Int tees_branch = 0;
  Int stop_valves = 0;
  Real valve_kv = 0;  // m³/s (m³/h ÷ 3600), 0 = none
  Real circulation_ratio = 0;
  Int reserved_44 = 0;

  /// The loss is computed from the geometry, not given.
  bool is_computed() const { return compute == "Y"; }
  void set_computed(bool on) { compute = on ? "Y" : "N"; }
  bool is_steel() const { return material == "S"; }
  bool is_copper() const { return material == "C"; }
  /// `equivalent_length` stands for the pipe and all its fittings.
  bool by_equivalent_length() const { return length_mode == "E"; }
};
static_assert(std::is_trivially_copyable_v<LineDefinition>);
static_assert(sizeof(LineDefinition) == 48);
static_assert(offsetof(LineDefinition, bends) == 20);
static_assert(offsetof(LineDefinition, reserved_44) == 44);

/// line_definitions.result[4]
struct LineResult {
  Real total_pressure_drop = 0;     // Pa
  Real total_temperature_drop = 0;  // K
  Real pressure_drop[7] = {};       // Pa per part of the line
  Real temperature_drop[7] = {};    // K per part of the line
  Int status = 0;
};
static_assert(std::is_trivially_copyable_v<LineResult>);

/// line_definitions
struct LineDefinitions {
  LineDefinition definition[4];
  LineResult result[4];
};
static_assert(std::is_trivially_copyable_v<LineDefinitions>);

extern LineDefinitions line_definitions;

/// Places in `line_definitions`.
namespace line {
constexpr int high_suction = 0, high_discharge = 1, low_suction = 2, unused = 3;

inline bool is_computed(int place) {
  return line_definitions.definition[place].is_computed();
}
}  // namespace line

}  // namespace records
