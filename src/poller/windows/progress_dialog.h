#pragma once
#include "base/types.h"

namespace poller {

/// The progress display of the interactive program. Code -1 opens it, -2 closes it, others report a step of a
/// component: 1 to 5 high stage, 7 low stage, 6 and 8 their superheaters, 9, 10 and 14 evaporator (10 the ice machine),
/// 11 desuperheater, 12 and 15 condenser, 13 and 16 subcooler, 51 and 52 economizers, 53 and 54 oil coolers. Status 0.
Status show_progress_dialog(Int code);
constexpr auto QH1365 = show_progress_dialog;

}  // namespace poller
