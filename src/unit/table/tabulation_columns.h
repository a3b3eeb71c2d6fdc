#pragma once
#include <optional>
#include <string>
#include <string_view>

#include "base/types.h"
#include "records/tabulation_settings.h"
#include "records/unit_equipment.h"

// What the table of a unit's operating points runs over, and what its columns show.

namespace unit {

/// An axis by its place in `tabulation_settings.axis`.
enum class Axis { load = 0, evaporating = 1, condensing = 2, evaporator_medium = 3, condenser_medium = 4, unused = 5 };

records::TabulationAxis& settings_of(Axis axis);

/// Whether the table runs over the axis. The secondary medium of an exchanger that the unit has decides the operating
/// point, so that load and saturation temperatures then don't count; without a compressor they never do.
bool runs_over(Axis axis);

/// A value of an exchanger's secondary medium.
enum class MediumValue { inlet, outlet, flow };

/// The value that the axis of a secondary medium varies.
MediumValue varied_value(Axis axis);
/// The value that the rating of the exchanger has to find.
MediumValue unknown_value(const records::TwoPhaseDuty& duty);
Real& value_of(records::TwoPhaseDuty& duty, MediumValue value);

/// A secondary medium's value in a column.
struct MediumColumn {
  records::TwoPhaseDuty& duty;
  MediumValue value;
};
/// What stands in the third and fourth column. Without a medium's value these are shaft power and heat.
struct MiddleColumns {
  std::optional<MediumColumn> third, fourth;
};
MiddleColumns middle_columns();

/// Whether the first column shows the condensing side. It shows the load, or else the evaporating side.
bool lists_condensing_side();
/// Whether the saturation temperatures of the table are pressures.
bool lists_pressures();

// Quantities as a run-time format names them
namespace quantity {
constexpr std::string_view temperature = "('(d.C)'   , f6.1)";
constexpr std::string_view pressure = "('( Pa)'   , f6.1)";
constexpr std::string_view capacity = "('(kW)   ' , f6.1)";
constexpr std::string_view shaft_power = "('(..kW) ' , f6.1)";
constexpr std::string_view heat = "('(.kW)   ', f6.1)";
constexpr std::string_view flow = "('(m3/s) ' , f6.1)";
}  // namespace quantity

std::string_view quantity_of(MediumValue value);

/// A value in the user's unit system, and the format that names its unit there.
struct ShownValue {
  std::string format;
  Real value = 0;

  std::string line() const;
};
ShownValue in_user_units(std::string_view format, Real value);

}  // namespace unit
