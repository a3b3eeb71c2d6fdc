#pragma once
#include "hxcore/common/cards.h"
#include "hxcore/common/workspace.h"

namespace hxcore {

/// Writes the last run into the current folder, for people and for plotting programs: the summary BLACKBOX.DAT, the
/// table PROFIL.DAT, all rows as OUTPUT.HX2 with their diagrams as PLOT.DAT, and PRESSUR1.DAT or PRESSUR2.DAT for a
/// mixture. It also puts the limits of the pressure drops into the result.
void write_result_files(const Cards& cards, Workspace& work);

}  // namespace hxcore
