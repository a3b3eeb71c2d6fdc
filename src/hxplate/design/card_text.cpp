#include "hxplate/design/card_text.h"

#include <cassert>
#include <charconv>

#include "hxplate/types/number_text.h"

namespace hxplate {
namespace {

/// Takes the digits from the front of `text`; 0 when there are none.
int take_number(std::string_view& text) {
  int number = 0;
  text.remove_prefix(std::from_chars(text.data(), text.data() + text.size(), number).ptr - text.data());
  return number;
}

}  // namespace

std::string card_record(std::string_view header, std::string_view layout, std::initializer_list<double> values) {
  constexpr double lowest_value = -1e12;  // below it lies "not given", whatever unit it was converted to
  std::string record = std::string(header) + '\n';
  for (const double stated : values) {
    const std::size_t field = layout.find('%');
    assert(field != std::string_view::npos);
    record += layout.substr(0, field);
    layout.remove_prefix(field + 1);
    const std::size_t width = take_number(layout);
    if (layout.front() == '.') layout.remove_prefix(1);
    const int digits = take_number(layout);

    const double value = stated < lowest_value || stated == 0 ? 0 : stated;  // never "-0"
    const std::string number = layout.front() == 'g' ? general_text(value, digits) : fixed_text(value, digits);
    layout.remove_prefix(1);
    record.append(width - std::min(width, number.size()), ' ').append(number);
  }
  return record + '\n';
}

}  // namespace hxplate
