#pragma once
#include <span>
#include <string_view>

#include "base/types.h"

namespace exchanger {

/// The exchanger types that may take the place of `current_type`, for the input panel.
/// `kind` counts as `panel_positions`. With `rebuild` the ten lists of the kind are made anew from
/// `exchanger_type_lists.type`, and `list_number` becomes the list in which the current type stands; else the list
/// `list_number` of the last build is given. `count` is the length of the whole list even when `names` is shorter.
/// Status 1: kind or list number out of range.
void list_replacement_types(bool rebuild, Int kind, std::string_view current_type, std::span<Text<40>> names,
                            Int& list_number, Int& count, Status& status);
constexpr auto QH0353 = list_replacement_types;

/// Empties the lists of replacement types.
void forget_replacement_types();

}  // namespace exchanger
