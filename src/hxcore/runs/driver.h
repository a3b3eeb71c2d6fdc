#pragma once
#include "hxcore/common/cards.h"
#include "hxcore/common/workspace.h"

namespace hxcore {

/// Whether a calculation leaves its result files and FEL.DAT in the current folder.
enum class ResultFiles { off, on };

/// Computes what the cards' mode asks for, and answers the status. Result and profile hold nothing of an earlier call.
int RunChannelModel(Cards cards, Workspace& work, ResultFiles files = ResultFiles::off);

/// The same for cards that have yet to be read.
int RunChannelModel(const CardTexts& texts, Workspace& work, ResultFiles files = ResultFiles::off);

/// `CalculateW4K` for cards that never were files. The same question as the last one is not computed again: its result
/// and profile still stand.
int calculate(CardTexts texts, cDutyUI* ui);

}  // namespace hxcore
