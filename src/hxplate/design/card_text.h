#pragma once
#include <initializer_list>
#include <string>
#include <string_view>

namespace hxplate {

/// One record of a card: its header line, and its values by `layout`. That holds one "%Wd", "%W.Df" or "%W.Dg" for each
/// value, with a width W that a longer number exceeds. A value that is not given is written as 0.
std::string card_record(std::string_view header, std::string_view layout, std::initializer_list<double> values);

}  // namespace hxplate
