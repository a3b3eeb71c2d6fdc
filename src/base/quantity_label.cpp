/*
 * Gets the label of an input field by printing: `convert_quantity` supplies the format and the
 * converted value, `write_formatted` makes the whole line, and only the text up to the colon is
 * kept.
 */
#include "base/quantity_label.h"

#include "base/formatter.h"
#include "base/quantity_units.h"

namespace base {

void convert_labelled_value(int mode, PaddedText format, Real value, TextSpan label, Real& result_value) {
  // A conversion back goes with the last display: it keeps the length of that format.
  static Int format_length = 0;
  const bool display = mode == 1 || mode == 3;
  Text<70> shown_format, mode_word = "form";
  Real shown_value = value;
  convert_quantity(display ? 1 : 2, 1, format, value, shown_format, shown_value, format_length, mode_word);
  if (format_length <= 1) return;

  const FormatItem items[] = {shown_value};
  const auto line = write_formatted(shown_format.padded().substr(0, std::size_t(format_length)), items);
  std::string_view text = line.text;
  const auto colon = text.find(':');
  // The comparison adds 0 or 1 to the length, so modes 3 and 4 keep the colon itself; the printed
  // number behind it is dropped.
  if (colon != std::string_view::npos) text = text.substr(0, colon + std::size_t(mode == 3 || mode == 4));
  label.assign(text);
  result_value = shown_value;
}

}  // namespace base
