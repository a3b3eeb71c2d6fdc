#pragma once
#include "base/text.h"
#include "base/types.h"

namespace base {

/// Finds the next or previous word of `text` from `position` (counted from 1; start with 0) and moves `position` to
/// its first character. Words are separated by blanks when `word` is narrower than the text; else the whole rest of the
/// text is one word.
/// Operation 1 or 2: next word; a blank word at the end, with the position behind the text.
/// Operation 3: previous word; 4: nearest one from which a stretch with "=" reaches to the old position; 5: nearest one
/// that starts a stretch of digits, blanks and signs. The start of the text gives a position of 0 or less.
void find_word(int operation, PaddedText text, Int& position, TextSpan word);
constexpr auto QH1457 = find_word;

}  // namespace base
