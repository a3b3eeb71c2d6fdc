#pragma once
#include "base/types.h"

namespace records {

enum class ReportOption : Int { all_messages = 0, errors_only = 1, clear_texts = 9 };

/// Writes the texts of the set messages into the free texts of `slot` (0: all slots) and files those of auxiliary slots
/// and of the unit under the components where they are shown. Call it with `clear_texts` first.
/// Status 1 there are errors, 2 warnings, 3 notes, 0 none.
Status report_messages(Int slot, ReportOption option);
constexpr auto QH0207 = report_messages;

}  // namespace records
