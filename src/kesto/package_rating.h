#pragma once
#include "kesto/package_tables.h"

// One compressor package between its flanges: valves, compressor, oil circuit and oil cooling.

namespace kesto {

/// Rates the package at its suction state, discharge pressure, side gas and liquid state. Every failure has shown a
/// box. Valve drops that do not settle show one too, and the rating holds with the last ones.
Status rate_between_flanges(const PackageTables& tables, PackageRecord& package);
constexpr auto PCKGRATE = rate_between_flanges;

/// Valves, oil circuit and drive speed: those of the standard package, or none. `row_not_found` after a box.
Status PackageConfiguration(const PackageTables& tables, PackageRecord& package);

/// Whether the oil pump runs. With an option that has no name it goes on as it is.
bool OilPumpRule(const PackageRecord& package);

}  // namespace kesto
