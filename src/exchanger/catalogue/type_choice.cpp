/*
 * Sorts the exchanger types of the catalogue into up to ten numbered lists per position, from
 * which a replacement type can be picked. `list_of` reads the marks in a type's class code and
 * passes them to the rule of the position; the answer 0 leaves the type out.
 * `list_replacement_types` rebuilds the lists from `exchanger_type_lists.type`, which must be
 * filled by then, or reads the stored ones again. The lists are shared by all callers and last
 * until the next rebuild or `forget_replacement_types`.
 */
#include "exchanger/catalogue/type_choice.h"

#include <algorithm>
#include <iterator>

#include "base/one_of.h"
#include "exchanger/catalogue/type_tables.h"
#include "exchanger/common/positions.h"
#include "records/exchanger_type_lists.h"

namespace exchanger {
namespace {

using base::is_one_of;
using records::Construction;
using records::EvaporatorForm;
using records::Route;
using records::Service;

constexpr int list_count = 10;

struct CandidateList {
  Int count = 0;
  Text<40> name[500];
};
/// The lists of each position kind. They outlive a call: the panel may ask again without a rebuild.
CandidateList candidates[std::size(panel_positions)][list_count];

// Dry-expansion shell-and-tube types named here go to list 8 instead of list 1.
constexpr std::string_view first_evaporator_set[] = {types::economizer,
                                                     types::oil_rectifier,
                                                     types::interstage_exchanger,
                                                     types::refrigerant_oil_cooler,
                                                     types::second_refrigerant_oil_cooler,
                                                     types::special_evaporator};
// The same for flooded shell-and-tube types, which otherwise go to list 2.
constexpr std::string_view second_evaporator_set[] = {types::economizer_r717, types::glacorin_evaporator,
                                                      types::second_glacorin_evaporator};

// Each rule answers the list number 1 to 10 of a type, or 0 for a type that does not fit the position.

int evaporator_list(std::string_view type, const records::ExchangerEntry& m) {
  // A cascade exchanger evaporates on one side and condenses on the other, so it is admitted here
  // and in `condenser_list` whatever its service mark says.
  if (m.condensing_form != Service::evaporating && m.evaporator_form != EvaporatorForm::cascade) return 0;
  // The first rule that applies decides, so the order counts: a special type with the cascade
  // route goes to list 8, not 5, and the mark for the last list beats both.
  if (m.is_listed_last()) return 10;
  if (m.is_special_type()) return 8;
  if (m.route == Route::cascade) return 5;
  if (m.construction == Construction::shell_and_tube && m.is_dry_expansion())
    return is_one_of(type, first_evaporator_set) ? 8 : 1;
  if (m.construction == Construction::shell_and_tube && m.is_flooded())
    return is_one_of(type, second_evaporator_set) ? 8 : 2;
  if (m.construction == Construction::plate && m.is_dry_expansion()) return 8;
  if (m.construction == Construction::plate && m.is_flooded()) return 4;
  switch (m.construction) {
    case Construction::ice_machine:
      return 9;
    case Construction::plate_and_shell:
      return 3;
    case Construction::other_evaporator:
      return 6;
    case Construction::vessel:
      return 7;
    // Also reached by shell-and-tube and plate types that are neither dry nor flooded.
    default:
      return 1;
  }
}

int condenser_list(std::string_view type, const records::ExchangerEntry& m) {
  // For a cascade type the service mark is replaced by condensing, or the next line would turn it
  // away.
  const Service service = m.evaporator_form == EvaporatorForm::cascade ? Service::condensing : m.condensing_form;
  if (service != Service::condensing && service != Service::receiver) return 0;
  if (m.is_listed_last()) return 9;
  if (m.is_special_type()) return 8;
  if (m.route == Route::cascade) return 4;
  switch (m.construction) {
    case Construction::shell_and_tube:
      return type == types::lp_glacorin_condenser ? 8 : 1;
    case Construction::plate:
      return 3;
    case Construction::plate_and_shell:
      return 2;
    case Construction::other_condenser:
      return 5;
    case Construction::evaporative:
      return 6;
    case Construction::vessel:
      // Only a vessel that serves as a receiver gets list 7; one that condenses stands with the
      // ordinary condensers.
      return service == Service::receiver ? 7 : 1;
    default:
      return 1;
  }
}

int single_phase_list(std::string_view type, const records::ExchangerEntry& m, Position position) {
  using enum records::Construction;
  // These constructions are not offered where the medium keeps its phase.
  constexpr Construction two_phase_only[] = {ice_machine, other_condenser, evaporative, other_evaporator, vessel};
  if (std::ranges::count(two_phase_only, m.construction) > 0) return 0;
  // Plates are built for different services, so only those marked as single phase fit here.
  if (m.is_plate_kind() && m.condensing_form != Service::single_phase) return 0;
  const bool superheater = position == Position::high_superheater || position == Position::low_superheater;
  // Stated types are offered for the two superheater positions only.
  if (m.is_stated() && !superheater) return 0;
  if (m.is_listed_last()) return 3;
  if (m.is_special_type()) return 2;
  const std::string_view own_type = superheater                       ? types::superheater
                                    : position == Position::subcooler ? types::subcooler
                                                                      : types::desuperheater;
  // List 1 holds just the type made for the position; the remaining ones that fit go to list 2.
  // Positions other than superheaters and subcooler count as desuperheaters.
  return type == own_type ? 1 : 2;
}

int list_of(const records::ExchangerTypeEntry& entry, Position position) {
  const auto marks = records::class_marks(entry.class_code);
  // The first four characters of the name are the type code; its padding must go before it is
  // compared with the type constants.
  const std::string_view type = without_padding(entry.name.characters(1, 4));
  if (!marks.is_offered()) return 0;
  if (position == Position::evaporator) return evaporator_list(type, marks);
  if (position == Position::condenser) return condenser_list(type, marks);
  return single_phase_list(type, marks, position);
}

/// Sorts the types of the index into the lists of a kind. Answers the list in which `current_type` stands, else 1.
int rebuild_lists(Int kind, std::string_view current_type) {
  auto& lists = candidates[kind - 1];
  // Rebuilding starts from empty lists, or the types would be added a second time.
  std::ranges::fill(lists, CandidateList{});
  int current_list = 1;
  for (const auto& entry : records::exchanger_type_lists.type) {
    // The first blank name marks the end of the filled entries.
    if (entry.name.blank()) break;
    const int number = list_of(entry, panel_positions[kind - 1]);
    if (number == 0) continue;
    CandidateList& list = lists[number - 1];
    // A full list does not grow: after 500 names the count stays at 500, and a further name takes
    // the last place.
    list.count = std::min<Int>(list.count + 1, std::size(list.name));
    list.name[list.count - 1] = entry.name;
    // Compares the whole name and not just the code. A current type that fits no list leaves the
    // answer at 1.
    if (entry.name == current_type) current_list = number;
  }
  return current_list;
}

}  // namespace

void list_replacement_types(bool rebuild, Int kind, std::string_view current_type, std::span<Text<40>> names,
                            Int& list_number, Int& count, Status& status) {
  status = kind >= 1 && kind <= Int(std::size(candidates)) ? 0 : 1;
  if (status != 0) return;
  count = 0;
  std::ranges::fill(names, Text<40>());
  // With a rebuild `list_number` is a result, the list of the current type; without one it is the
  // caller's choice of the list to show.
  if (rebuild) list_number = rebuild_lists(kind, current_type);
  if (list_number < 1 || list_number > list_count) {
    status = 1;
    return;
  }
  const CandidateList& list = candidates[kind - 1][list_number - 1];
  // Copies no more than `names` can hold. The count that follows is that of the stored list, even
  // when `names` is shorter.
  std::copy_n(list.name, std::min(names.size(), std::size(list.name)), names.begin());
  count = list.count;
}

// After this a call without a rebuild finds empty lists and gives the count 0.
void forget_replacement_types() {
  for (auto& lists : candidates) std::ranges::fill(lists, CandidateList{});
}

}  // namespace exchanger
