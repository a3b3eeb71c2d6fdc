#pragma once
#include "base/types.h"

namespace unit {

/// Computes the unit over a grid of operating points and writes them into "tabulat.tmp" and "tab_export.tmp" of the
/// current folder. Resumable as the unit's cycle: call again while `unit_run_flags.cycle_done` is not set.
/// `status` is that of the point's cycle.
void QH1170(bool full_load, Status& status);
constexpr auto tabulate_unit = QH1170;

/// Whether the unit is to be computed over a grid.
bool has_tabulation();

/// Brings the unit's project back to what it was before the first point. The server hands in `project::load_project`;
/// without it the answer is status 2.
extern Status (*reload_project)();

}  // namespace unit
