/*
 * Turns the text of a compressor's model into its dimensions, design and speed limits.
 * `find_machine` reads the number with `model_number`, takes the first table row whose range and
 * size letter match, and gets the cylinders from the distance to the row's base number.
 * `Machine::swept_volume` then works from that result.
 */
#include "piston/rating/machines.h"

#include "base/field_reader.h"

namespace piston {
namespace {

/// Model numbers count the cylinders up from the start of their row.
struct Row {
  // Both ends belong to the range.
  Int first, last;
  Int without_cylinders;
  Int series;
  char size;  // ' ' = any
  double bore, stroke;
  Real maximum_speed, minimum_speed;
};

// clang-format off
// models  0 cylinders  series          size  bore   stroke  speed max, min (1/s)
constexpr Row rows[] = {
    { 11,  19,  10, series::vln,       ' ', 0.065, 0.065, 30.0f,   15.0f},
    { 20,  29,  20, series::vln,       ' ', 0.07,  0.07,  30.0f,   15.0f},
    { 30,  99,  30, series::vln,       ' ', 0.07,  0.082, 30.0f,   15.0f},
    {100, 179, 100, series::krd,       'S', 0.1,   0.08,  25.0f,   11.667f},
    {100, 179, 100, series::krd,       'L', 0.1,   0.1,   25.0f,   11.667f},
    {100, 179, 100, series::krd,       'E', 0.1,   0.12,  25.0f,   11.667f},
    {180, 999, 180, series::large_krd, ' ', 0.18,  0.14,  16.667f, 7.5f},
};
// clang-format on

}  // namespace

double Machine::swept_volume(Real speed) const {
  constexpr double quarter_pi = 0.7853975;  // as the catalogue's volumes are computed
  // Eight cylinders of 0.1 m bore and 0.08 m stroke at 25 1/s sweep 0.1257 m³/s.
  return cylinders * quarter_pi * bore * bore * stroke * speed;
}

std::optional<Int> model_number(std::string_view model) {
  if (without_padding(model).empty()) return {};
  const auto number = base::read_fixed_field<Int>(model);
  if (number == 4 || number == 40) return 14;
  return number;
}

std::optional<Machine> find_machine(std::string_view model, std::string_view size_letter) {
  const auto number = model_number(model);
  if (!number) return {};
  const char size = size_letter.empty() ? ' ' : size_letter[0];
  for (const Row& row : rows) {
    // 108 with size S gets the stroke of 0.08 m, but with a blank size it matches no row.
    if (*number < row.first || *number > row.last || (row.size != ' ' && row.size != size)) continue;
    const Int cylinders = *number - row.without_cylinders;
    // 20, 30, 100 and 180 are base numbers without cylinders and name no machine.
    if (cylinders == 0) return {};
    return Machine{*number, row.series, cylinders, row.bore, row.stroke, row.maximum_speed, row.minimum_speed};
  }
  return {};
}

}  // namespace piston
