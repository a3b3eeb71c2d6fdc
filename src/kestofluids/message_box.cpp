/*
 * Sends messages through a replaceable function pointer, which by default writes each one as a
 * single line to standard error.
 */
#include "kestofluids/message_box.h"

#include <cstdio>
#include <string>

#include "base/types.h"

namespace kestofluids {

MessageBox message_box = write_to_standard_error;
bool messages_on = true;

void write_to_standard_error(std::string_view title, std::string_view text) {
  std::string line = std::string(title) + ": ";
  for (const char letter : text) {
    // A run of these becomes one space. `line` already ends with the title's ": ", so `back()` has
    // a character to look at.
    const bool blank = letter == ' ' || letter == '\r' || letter == '\n' || letter == '\0';
    if (!blank)
      line += letter;
    else if (line.back() != ' ')
      line += ' ';
  }
  line = std::string(without_padding(line)) + '\n';
  std::fputs(line.c_str(), stderr);
}

void show_message(std::string_view title, std::string_view text) {
  message_box(title, text);
}

void show_switched_message(std::string_view title, std::string_view text) {
  if (messages_on) message_box(title, text);
}

}  // namespace kestofluids
