/*
 * Rebuilds the two option lists of the order for one unit, from the codes of its unit lines and
 * from its own options, as far as the family accepts them. The unit lines must be in place before,
 * since they are read here. The lists are emptied at each call, so they describe the unit of the
 * last one.
 */
#include "order/items/option_lines.h"

#include <algorithm>

#include "order/items/option_codes.h"
#include "order/items/order_lines.h"

namespace order {

namespace {

/// A family accepts the first `count` options of one of its sizes, list B before list A.
struct Accepted {
  std::string_view family, size;
  std::size_t count;
};
constexpr Accepted accepted_options[] = {{"VLN", "24", 24},   {"TVLN", "28", 23}, {"KRD", "104", 29},
                                         {"TKRD", "108", 21}, {"GZA", "24", 14},  {"GZE", "104", 13}};
constexpr std::size_t accepted_by_large_krd = 21;

void add_code(records::OptionList& list, std::string_view code) {
  // A full list drops further codes without a message.
  if (list.count < Int(std::size(list.code_numbers))) list.code_numbers[list.count++] = code.substr(0, 13);
}

}  // namespace

bool check_option_code(const OrderedUnit& unit, std::string_view option) {
  const auto row = std::ranges::find(accepted_options, unit.family, &Accepted::family);
  if (row == std::end(accepted_options)) return false;
  auto [list_a, codes] = all_option_codes(row->family, row->size);
  codes.insert(codes.end(), list_a.begin(), list_a.end());
  const bool is_large = unit.family == "KRD" && unit.size.starts_with("18");
  // The accepted options are a leading part of the joined lists. For KRD, 29 covers the 27 of list
  // B, L101 to L125 with L191 and L192, and then H101 and H102. Each count is below the joined
  // length, so this only shortens.
  codes.resize(is_large ? accepted_by_large_krd : row->count);
  return std::ranges::count(codes, option) != 0;
}

void add_option_codes(const OrderedUnit& unit) {
  auto &list_a = records::order_input.option_list_a, &list_b = records::order_input.option_list_b;
  list_a = list_b = {};
  for (const auto& line : lines_of(unit.stage, LineKind::unit)) {
    const auto code = line.code_number.view().substr(0, 13);
    // Takes the four characters after the last dash: "VLN28X-L105" gives "L105". Without a dash,
    // `rfind` plus 1 is 0 and the code's first four are tried.
    if (check_option_code(unit, code.substr(code.rfind('-') + 1, 4))) add_code(list_b, code);
  }
  const auto add_accepted = [&](const std::vector<std::string>& options, records::OptionList& list) {
    for (const auto& option : options) {
      if (check_option_code(unit, option)) add_code(list, unit.code(option));
    }
  };
  const OptionCodes codes = list_option_codes(unit);
  add_accepted(codes.b, list_b);
  add_accepted(codes.a, list_a);
}

}  // namespace order
