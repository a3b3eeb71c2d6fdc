#pragma once
#include "base/types.h"

namespace unit {

/// Writes what the unit's operating points have in common into the open text file `channel`, in the user's unit system,
/// and adds the lines to `tabulation_settings.line_count`. Status 1: a line could not be written; nothing follows it.
void QH0291(Int channel, Status& status);
constexpr auto write_operating_conditions = QH0291;

/// The heading of the table's columns, with their units, and the line below it.
void QH0292(Text<68>& heading, Text<68>& underline);
constexpr auto build_table_heading = QH0292;

}  // namespace unit
