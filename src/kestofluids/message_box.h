#pragma once
#include <string_view>

// How the second brand's routines talk to their user. Nothing waits for a person.

namespace kestofluids {

/// Where the boxes go. The lines of `text` are separated by carriage returns. By default `write_to_standard_error`.
using MessageBox = void (*)(std::string_view title, std::string_view text);
extern MessageBox message_box;

/// "title: text" on one line, without the padding of its lines.
void write_to_standard_error(std::string_view title, std::string_view text);

/// The message switch: true at the start. Only the property routines ask it.
extern bool messages_on;

/// A box that is shown whatever the switch says.
void show_message(std::string_view title, std::string_view text);
/// A box that is shown while `messages_on`.
void show_switched_message(std::string_view title, std::string_view text);

}  // namespace kestofluids
