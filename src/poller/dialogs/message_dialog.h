#pragma once
#include <string>
#include <vector>

namespace poller {

constexpr int message_dialog = 13260;

/// The unit's messages for its nine lines, none twice. Warnings are left out unless the second brand's program gave
/// some.
std::vector<std::string> list_unit_messages();

/// Shows them until a person has read them. A program that has not
/// registered the dialog shows nothing.
void QH1326();
constexpr auto show_unit_messages = QH1326;

}  // namespace poller
