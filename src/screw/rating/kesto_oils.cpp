/*
 * Translates an oil through two tables. The number depends on the code alone, while the name is
 * sought by our name first, then by the code's number, and ends at 3 when neither serves. Only the
 * name conversion filters out the numbers 10 and 999; a caller of find_kesto_oil can receive them.
 */
#include "screw/rating/kesto_oils.h"

#include <algorithm>

#include "base/one_of.h"
#include "base/text.h"

namespace screw {
namespace {

struct OilNumber {
  Int code, number;
};
constexpr OilNumber oil_numbers[] = {{351, 3},  {352, 3},  {353, 3},  {354, 11},  {355, 7},  {356, 3},  {357, 3},
                                     {358, 13}, {359, 13}, {360, 13}, {361, 3},   {362, 13}, {371, 2},  {372, 3},
                                     {373, 4},  {374, 5},  {375, 6},  {376, 7},   {377, 9},  {378, 10}, {379, 11},
                                     {380, 12}, {381, 13}, {382, 14}, {383, 20},  {384, 21}, {385, 23}, {386, 24},
                                     {387, 25}, {388, 27}, {389, 29}, {390, 999}, {391, 999}};

struct OilName {
  std::string_view ours, theirs;
};
constexpr OilName oil_names[] = {
    {"M68", "Kesto #3"},
    {"NORVALE A100", "Kesto #7"},
    {"NORVALE AP68", "Kesto #9"},
    {"NORVALE PAO68", "Kesto #11"},
    {"PAO100", "Kesto #11"},
    {"S68", "Kesto #9"},
    {"PAO220", "Kesto #11"},
    {"POE68", "Kesto #13"},
    {"POE100", "Kesto #13"},
    {"E7   (E150)   *", "Kesto #13"},
    {"E8   (E180)", "Kesto #13"},
    {"POE220", "Kesto #13"},
    {"E11  (E370)   *", "Kesto #13"},
    {"POELT32", "Kesto #13"},
    {"POEC85E", "Kesto #13"},
    {"PAG1507100    *", "Kesto #12"},
    {"PAG1515100", "Kesto #12"},
    {"PAG1515150", "Kesto #12"},
};

/// A star marks an oil that is not usual.
std::string closed_up(std::string_view name) {
  // Both "E7   (E150)   *" and "e7 (e150)" become "E7(E150)". The table's names must pass through
  // here as well, or they would not match.
  std::string result = base::upper_case(name);
  std::erase_if(result, [](char c) { return base::is_one_of(c, {' ', '-', '*'}); });
  return result;
}

bool has_data(Int number) {
  return number > 0 && !base::is_one_of(number, {10, 999});
}

}  // namespace

Int find_kesto_oil(Int oil) {
  constexpr Int first_oil = 351, last_oil = 399;
  // A code below 351 counts as 351 and gives 3. One above 399 becomes 399, which has no row and
  // gives -1, as does a gap such as 365.
  const auto found = std::ranges::find(oil_numbers, std::clamp(oil, first_oil, last_oil), &OilNumber::code);
  return found == std::end(oil_numbers) ? -1 : found->number;
}

std::string convert_kesto_oil_name(std::string_view oil_name, Int oil) {
  const std::string wanted = closed_up(oil_name);
  for (const OilName& row : oil_names)
    if (closed_up(row.ours) == wanted) return std::string(row.theirs);
  const Int number = find_kesto_oil(oil);
  // Code 378 has the number 10, which has_data refuses, so it becomes "Kesto #3"; code 380 becomes
  // "Kesto #12".
  return "Kesto #" + std::to_string(has_data(number) ? number : 3);
}

}  // namespace screw
