#pragma once
#include <initializer_list>
#include <string>
#include <string_view>

#include "kestofluids/message_box.h"

// The boxes of the package rating. They are shown whatever the message switch says.

namespace kesto {

using kestofluids::show_message;

struct LabelledValue {
  std::string_view label;
  double value;
};

/// Seven digits, without padding.
std::string number_text(double value);

/// A box with `heading` and a line for each value.
void show_values(std::string_view title, std::string_view heading, std::initializer_list<LabelledValue> values);

}  // namespace kesto
