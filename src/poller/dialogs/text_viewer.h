#pragma once
#include <string_view>

namespace poller {

/// Shows a text file in a window of its own and returns when that is closed.
void QH0290(std::string_view title, std::string_view file);
constexpr auto show_text_file = QH0290;

}  // namespace poller
