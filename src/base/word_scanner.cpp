/*
 * Steps through a text word by word in either direction, with `position` as the only state between
 * calls. find_word blanks `word`, chooses the separator and hands over to find_next or
 * find_previous, which fill in both results.
 */
#include "base/word_scanner.h"

#include <algorithm>

namespace base {
namespace {

bool is_blank(std::string_view text) {
  return without_padding(text).empty();
}

/// The characters `first` to `last`, counted from 1.
std::string_view stretch(std::string_view text, int first, int last) {
  // `last` may lie just before `first`, which gives an empty stretch. `first` may be at most one
  // behind the text, since substr throws beyond that.
  return text.substr(std::size_t(first - 1), std::size_t(std::max(last - first + 1, 0)));
}

void find_next(std::string_view text, char separator, Int& position, TextSpan word) {
  const int width = int(text.size());
  int start = std::min<int>(position, width);
  // Set in advance, so that each early return means there is no further word.
  position = width + 1;
  if (start <= 0) {
    start = separator == ' ' ? 1 + leading_blanks(text) : 1;
  } else {
    // Skips the rest of the current word: from position 1 in "ab cd" the blank has index 2,
    // `start` becomes 4 and the word is "cd".
    if (text[std::size_t(start - 1)] != separator) {
      const auto end = text.find(separator, std::size_t(start - 1));
      if (end == std::string_view::npos) return;
      start = std::min(width, int(end) + 2);
    }
    const auto rest = stretch(text, start, width);
    if (is_blank(rest)) return;
    start += leading_blanks(rest);
  }
  if (start > width || is_blank(stretch(text, start, width))) return;
  const auto end = text.find(separator, std::size_t(start - 1));
  word.assign(text.substr(std::size_t(start - 1), end == std::string_view::npos ? end : end - std::size_t(start - 1)));
  position = start;
}

void find_previous(int operation, std::string_view text, char separator, Int& position, TextSpan word) {
  const int width = int(text.size());
  int stretch_end = std::max<int>(position, 1);
  int end = std::min<int>(width, position - 1);
  while (end > 0) {
    end = int(without_padding(text.substr(0, std::size_t(end))).size());
    if (end == 0) break;
    const auto before = text.rfind(separator, std::size_t(end - 1));
    const int start = before == std::string_view::npos ? 1 : int(before) + 2;
    word.assign(stretch(text, start, end));
    position = start;
    // The character at the old position counts here but not for `number`: in "a =5" from position
    // 3, operation 4 accepts "a". After a rejected word the stretch ends at that word's start.
    const bool assignment = stretch(text, start, std::min(stretch_end, width)).find('=') != std::string_view::npos;
    const bool number = stretch(text, start, std::min(width, stretch_end - 1)).find_first_not_of("0123456789 +-") ==
                        std::string_view::npos;
    if ((operation != 4 || assignment) && (operation != 5 || number)) return;
    stretch_end = start;
    end = start - 1;
  }
  // No word was accepted. Only the position tells so, as `word` may still hold a rejected one.
  position = end;
}

}  // namespace

void find_word(int operation, PaddedText text, Int& position, TextSpan word) {
  // With character 1 as separator, blanks stay within the word. `word` must not share bytes with
  // `text`, as it is blanked before the search.
  const char separator = word.width() < int(text.size()) ? ' ' : '\x01';
  word.assign("");
  if (operation <= 2) {
    find_next(text, separator, position, word);
  } else {
    find_previous(operation, text, separator, position, word);
  }
}

}  // namespace base
