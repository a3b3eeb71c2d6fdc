#pragma once
#include <span>
#include <string_view>

#include "base/text.h"
#include "base/types.h"

// Services for the texts of keyword files and result lists.

namespace base {

/// `character` in lower case: A to Z and the code-page letters Æ, Ø, Å; all others unchanged.
char lower_case_letter(char character);
constexpr auto LOWERC = lower_case_letter;

/// Turns the text into lower case, character by character as `lower_case_letter`.
void turn_into_lower_case(TextSpan text);
constexpr auto LOCASE = turn_into_lower_case;

/// Puts the words of `text` into `parts`; the last part also gets all that follows its word, and parts without a word
/// are blank. Blanks, commas, semicolons and NULs separate.
void split_words(std::string_view text, std::span<const TextSpan> parts);
constexpr auto LSPLIT = split_words;

/// Moves the content to the right end of its field.
void align_right(TextSpan text);
constexpr auto RSHIFT = align_right;

}  // namespace base
