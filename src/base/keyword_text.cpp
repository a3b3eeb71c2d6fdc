/*
 * Works on fixed-width text fields, changing them in place or filling them from the words of a
 * line.
 */
#include "base/keyword_text.h"

#include <string>

#include "base/trim.h"

namespace base {

char lower_case_letter(char character) {
  constexpr std::string_view capitals = "\x92\x9D\x8F", small_letters = "\x91\x9B\x86";
  if (character >= 'A' && character <= 'Z') return char(character - 'A' + 'a');
  const auto national = capitals.find(character);
  return national == capitals.npos ? character : small_letters[national];
}

void turn_into_lower_case(TextSpan text) {
  for (int i = 0; i < text.width(); ++i) text[i] = lower_case_letter(text[i]);
}

void split_words(std::string_view text, std::span<const TextSpan> parts) {
  // The explicit length keeps the NUL in the set; without it the view would end in front of it.
  constexpr std::string_view separators(" ,;\0", 4);
  for (const TextSpan& part : parts) {
    text = without_leading(text, separators);
    const auto word = &part == &parts.back() ? text : text.substr(0, text.find_first_of(separators));
    part.assign(word);
    text.remove_prefix(word.size());
  }
}

void align_right(TextSpan text) {
  const int length = text_length(text.padded());
  // The shifted copy is finished before the field is overwritten: "ab" in five columns becomes
  // three blanks and "ab".
  if (length < text.width()) text.assign(std::string(text.width() - length, ' ').append(text.padded(), 0, length));
}

}  // namespace base
