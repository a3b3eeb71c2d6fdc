#pragma once
#include "base/types.h"

namespace unit {

/// Writes what the unit's operating points have in common into the open text file `channel`, in the user's unit system,
/// and adds the lines to `tabulation_settings.line_count`. Status 1: a line could not be written; nothing follows it.
void write_operating_conditions(Int channel, Status& status);
constexpr auto QH0291 = write_operating_conditions;

/// The heading of the table's columns, with their units, and the line below it.
void build_table_heading(Text<68>& heading, Text<68>& underline);
constexpr auto QH0292 = build_table_heading;

}  // namespace unit
