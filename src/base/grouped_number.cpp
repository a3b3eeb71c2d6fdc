/*
 * Formats whole numbers with digit groups for columns of fixed width.
 */
#include "base/grouped_number.h"

namespace base {

std::string grouped_number(Int value, int width) {
  std::string text = std::to_string(value);
  const std::string sign = value < 0 ? "-" : "";
  text.erase(0, sign.size());
  const auto digits = text.size();
  // Works from the right so that the smaller positions stay valid: 1234567 gets commas at 4, then
  // at 1.
  for (auto place = digits; place > 3; place -= 3) text.insert(place - 3, ",");
  const bool short_head = digits > 3 && digits % 3 == 1 && sign.empty();
  text.insert(0, short_head ? " " : sign);
  text.resize(std::size_t(width), ' ');
  return text;
}

}  // namespace base
