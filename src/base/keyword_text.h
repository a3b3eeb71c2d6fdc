#pragma once
#include <span>
#include <string_view>

#include "base/text.h"
#include "base/types.h"

// Services for the texts of keyword files and result lists.

namespace base {

/// `character` in lower case: A to Z and the code-page letters Æ, Ø, Å; all others unchanged.
char LOWERC(char character);

/// Turns the text into lower case, character by character as `LOWERC`.
void LOCASE(TextSpan text);

/// Puts the words of `text` into `parts`; the last part also gets all that follows its word, and parts without a word
/// are blank. Blanks, commas, semicolons and NULs separate.
void LSPLIT(std::string_view text, std::span<const TextSpan> parts);

/// Moves the content to the right end of its field.
void RSHIFT(TextSpan text);

}  // namespace base
