/*
 * Converts single values between the internal units and the shown ones through the base conversion
 * routines, which find the quantity by its unit text.
 */
#include "batch/units.h"

#include "base/quantity_label.h"
#include "base/quantity_units.h"

namespace batch {

Real to_internal_unit(std::string_view unit_text, Real value) {
  constexpr int to_shown = 1, back = 2;
  Text<60> label;
  Real result = value;
  // The way back takes the quantity of the last way there.
  base::convert_labelled_value(to_shown, unit_text, value, label, result);
  base::convert_labelled_value(back, unit_text, value, label, result);
  return result;
}

ShownValue to_shown_unit(std::string_view unit_text, Real value) {
  constexpr int to_shown = 1, from_same_column = 2;
  Text<60> format;
  Text<4> mode_word = "form";
  Int length = 0;
  ShownValue shown;
  base::convert_quantity(to_shown, from_same_column, unit_text, value, format, shown.value, length, mode_word);
  // The unit stands between the first and the last apostrophe: ('  kg/s  ') gives kg/s once the
  // blanks are gone.
  const auto quoted = format.view().substr(0, format.view().rfind('\''));
  shown.unit = quoted.substr(quoted.find('\'') + 1);
  std::erase(shown.unit, ' ');
  return shown;
}

}  // namespace batch
