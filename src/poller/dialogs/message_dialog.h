#pragma once
#include <string>
#include <vector>

#include "base/types.h"
#include "records/stage.h"

namespace poller {

constexpr int message_dialog = 13260, compressor_panel = 9900;

/// The unit's messages for its nine lines, none twice. Warnings are left out unless the second brand's program gave
/// some.
std::vector<std::string> list_unit_messages();

/// Shows them until a person has read them. A program that has not
/// registered the dialog shows nothing.
void show_unit_messages();
constexpr auto QH1326 = show_unit_messages;

/// Puts the reasons why compressors were refused into the panel where they are entered, if the program has it open.
void show_refusals(const records::PerStage<Text<60>>& reasons);

}  // namespace poller
