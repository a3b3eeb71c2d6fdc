#pragma once
#include <string_view>

namespace poller {

/// Shows a text file in a window of its own and returns when that is closed.
void show_text_file(std::string_view title, std::string_view file);
constexpr auto QH0290 = show_text_file;

}  // namespace poller
