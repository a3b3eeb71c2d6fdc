#pragma once
#include "base/types.h"
#include "unit/setup/unit_setup.h"

namespace unit {

/// Computes the unit over a grid of operating points and writes them into "tabulat.tmp" and "tab_export.tmp" of the
/// current folder. Resumable as the unit's cycle: call again while `unit_run_flags.cycle_done` is not set.
/// A point that can't be computed has a row that says so. Status 1: the project could not be read again; 2: a file
/// could not be written; the unit's message slot tells it too.
void tabulate_unit(bool full_load, Status& status);
constexpr auto QH1170 = tabulate_unit;

/// Whether the unit is to be computed over a grid.
bool has_tabulation();

/// Brings the unit's project back to what it was before the first point. The server hands in `project::load_project`;
/// without it the answer is status 2.
extern Status (*reload_project)();

/// Sets up the unit for each point: `set_up_unit`, or what the program hands in.
extern Status (*tabulation_set_up)(SetupStep step);

/// Writes the answer blocks of the point that has just been computed. The program that has an answer sets it.
extern void (*answer_point)();

/// Drops a table that a resumable run has left unfinished.
void forget_table();

}  // namespace unit
