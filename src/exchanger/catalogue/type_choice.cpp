#include "exchanger/catalogue/type_choice.h"

#include <algorithm>
#include <array>
#include <iterator>

#include "exchanger/catalogue/type_tables.h"
#include "exchanger/common/positions.h"
#include "records/exchanger_type_lists.h"

namespace exchanger {
namespace {

constexpr int list_count = 10;

struct CandidateList {
  Int count = 0;
  Text<40> name[500];
};
/// The lists of each position kind. They outlive a call: the panel may ask again without a rebuild.
CandidateList candidates[std::size(panel_positions)][list_count];

constexpr std::string_view first_evaporator_set[] = {types::economizer,
                                                     types::oil_rectifier,
                                                     types::interstage_exchanger,
                                                     types::refrigerant_oil_cooler,
                                                     types::second_refrigerant_oil_cooler,
                                                     types::special_evaporator};
constexpr std::string_view second_evaporator_set[] = {types::economizer_r717, types::glacorin_evaporator,
                                                      types::second_glacorin_evaporator};

/// Characters 1 to 12 of a type's class code that the rules look at.
struct TypeMarks {
  char mark, construction, service, evaporator, route, group;
};

TypeMarks marks_of(const Text<20>& code) {
  return {code[0], code[1], code[2], code[3], code[7], code[11]};
}

// Each rule answers the list number 1 to 10 of a type, or 0 for a type that does not fit the position.

int evaporator_list(std::string_view type, const TypeMarks& m) {
  if (m.service != '1' && m.evaporator != '5') return 0;
  if (m.mark == '1') return 10;
  if (m.group == '1') return 8;
  if (m.route == '4') return 5;
  if (m.construction == '1' && m.evaporator == '2') return is_one_of(type, first_evaporator_set) ? 8 : 1;
  if (m.construction == '1' && m.evaporator == '1') return is_one_of(type, second_evaporator_set) ? 8 : 2;
  if (m.construction == '2' && m.evaporator == '2') return 8;
  if (m.construction == '2' && m.evaporator == '1') return 4;
  switch (m.construction) {
    case '3':
      return 9;
    case '4':
      return 3;
    case '7':
      return 6;
    case '8':
      return 7;
    default:
      return 1;
  }
}

int condenser_list(std::string_view type, const TypeMarks& m) {
  const char service = m.evaporator == '5' ? '2' : m.service;
  if (service != '2' && service != '4') return 0;
  if (m.mark == '1') return 9;
  if (m.group == '1') return 8;
  if (m.route == '4') return 4;
  switch (m.construction) {
    case '1':
      return type == types::lp_glacorin_condenser ? 8 : 1;
    case '2':
      return 3;
    case '4':
      return 2;
    case '5':
      return 5;
    case '6':
      return 6;
    case '8':
      return service == '4' ? 7 : 1;
    default:
      return 1;
  }
}

int single_phase_list(std::string_view type, const TypeMarks& m, Position position) {
  if (std::string_view("35678").find(m.construction) != std::string_view::npos) return 0;
  if ((m.construction == '2' || m.construction == '4') && m.service != '3') return 0;
  const bool superheater = position == Position::high_superheater || position == Position::low_superheater;
  if (m.mark == 'S' && !superheater) return 0;
  if (m.mark == '1') return 3;
  if (m.group == '1') return 2;
  const std::string_view own_type = superheater                       ? types::superheater
                                    : position == Position::subcooler ? types::subcooler
                                                                      : types::desuperheater;
  return type == own_type ? 1 : 2;
}

int list_of(const records::ExchangerTypeEntry& entry, Position position) {
  const auto marks = marks_of(entry.class_code);
  const std::string_view type = without_padding(entry.name.characters(1, 4));
  if (marks.mark == '2') return 0;  // not offered
  if (position == Position::evaporator) return evaporator_list(type, marks);
  if (position == Position::condenser) return condenser_list(type, marks);
  return single_phase_list(type, marks, position);
}

/// Sorts the types of the index into the lists of a kind. Answers the list in which `current_type` stands, else 1.
int rebuild_lists(Int kind, std::string_view current_type) {
  auto& lists = candidates[kind - 1];
  std::ranges::fill(lists, CandidateList{});
  int current_list = 1;
  for (const auto& entry : records::exchanger_type_lists.type) {
    if (entry.name.blank()) break;
    const int number = list_of(entry, panel_positions[kind - 1]);
    if (number == 0) continue;
    CandidateList& list = lists[number - 1];
    list.count = std::min<Int>(list.count + 1, std::size(list.name));
    list.name[list.count - 1] = entry.name;
    if (entry.name == current_type) current_list = number;
  }
  return current_list;
}

}  // namespace

void QH0353(bool rebuild, Int kind, std::string_view current_type, std::span<Text<40>> names, Int& list_number,
            Int& count, Status& status) {
  status = kind >= 1 && kind <= Int(std::size(candidates)) ? 0 : 1;
  if (status != 0) return;
  count = 0;
  std::ranges::fill(names, Text<40>());
  if (rebuild) list_number = rebuild_lists(kind, current_type);
  if (list_number < 1 || list_number > list_count) {
    status = 1;
    return;
  }
  const CandidateList& list = candidates[kind - 1][list_number - 1];
  std::copy_n(list.name, std::min(names.size(), std::size(list.name)), names.begin());
  count = list.count;
}

void forget_replacement_types() {
  for (auto& lists : candidates) std::ranges::fill(lists, CandidateList{});
}

}  // namespace exchanger
