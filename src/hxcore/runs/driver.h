#pragma once
#include "hxcore/common/cards.h"
#include "hxcore/common/workspace.h"

namespace hxcore {

/// Whether a calculation leaves its result files and FEL.DAT in the current folder.
enum class ResultFiles { off, on };

/// Reads the cards of the current folder, computes what their mode asks for, and answers the status. Result and
/// profile hold nothing of an earlier call.
int RunChannelModel(Workspace& work, ResultFiles files = ResultFiles::off);

/// The same for cards that are at hand.
int RunChannelModel(Cards cards, Workspace& work, ResultFiles files = ResultFiles::off);

}  // namespace hxcore
