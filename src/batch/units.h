#pragma once
#include <string>
#include <string_view>

#include "base/types.h"

// Values of the batch files, which stand in the unit system that the host has chosen.

namespace batch {

/// The texts that name a quantity by its internal unit.
namespace quantity {
constexpr std::string_view none = "";
constexpr std::string_view speed = "('   s-1  ')";
constexpr std::string_view capacity = "('   kW   ')";
constexpr std::string_view shaft_power = "(' ..kW   ')";
constexpr std::string_view heat_flow = "('  .kW   ')";
constexpr std::string_view temperature = "('  deg.C ')";
constexpr std::string_view difference = "('   K    ')";
constexpr std::string_view mass_flow = "('  kg/s  ')";
constexpr std::string_view volume_flow = "('  m3/s  ')";
constexpr std::string_view pressure = "('  Pa    ')";
constexpr std::string_view specific_volume = "('  m3/kg ')";
constexpr std::string_view enthalpy = "('  kJ/kg ')";
}  // namespace quantity

/// As `base::active_unit_system`. They are all that outlives a batch call.
struct UnitSystems {
  Int input = 0, output = 0;
};
inline UnitSystems unit_systems;

/// `value`, given in the active unit system, in the internal unit that `unit_text` names.
Real to_internal_unit(std::string_view unit_text, Real value);
constexpr auto QH0045 = to_internal_unit;

struct ShownValue {
  Real value = 0;
  std::string unit;  // "RPM"
};

/// `value`, given in the internal unit that `unit_text` names, in the active unit system.
ShownValue to_shown_unit(std::string_view unit_text, Real value);
constexpr auto QH1787 = to_shown_unit;

}  // namespace batch
