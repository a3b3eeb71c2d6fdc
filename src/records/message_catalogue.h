#pragma once
#include <span>
#include <string_view>

#include "base/types.h"

// Every text that a message number can stand for. Text n of a section is that of message n; a blank one has no text.

namespace records {

using MessageTexts = std::span<const std::string_view>;

/// The section of texts for the messages of a slot, by kind 1 error, 2 warning, 3 note; empty when the slot has none.
MessageTexts message_texts(Int slot, Int kind);

/// The same, one function for each kind.
MessageTexts error_texts(Int slot);
MessageTexts warning_texts(Int slot);
MessageTexts note_texts(Int slot);

/// Names of the refrigerant state points 1 to 7, and of the steps 1 to 8 that each is computed in.
std::string_view state_point_name(int point);
std::string_view state_point_step(int point, int step);

}  // namespace records
