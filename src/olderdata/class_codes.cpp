/*
 * Derives a class code for a heat exchanger from its type and the duties of its tubes and shell,
 * and reads the model names of a type from a record file. For the code, the duties are sorted into
 * service, form and phase side, the type gives construction and route, and each result becomes one
 * character. The model list is found through an index in the first record of the file. The two
 * jobs share no state.
 */
#include "olderdata/class_codes.h"

#include <functional>

#include "base/one_of.h"
#include "base/text.h"
#include "exchanger/catalogue/type_tables.h"
#include "olderdata/geometry_slot.h"
#include "olderdata/level_files.h"
#include "records/component_definitions.h"

namespace olderdata {
namespace {

using base::is_one_of;
using records::Construction;
using records::EvaporatorForm;
using records::PhaseSide;
using records::Route;
using records::Service;

// Marks a place of the code about which nothing is known. It is also cast to the enumerations,
// whose values are the characters of the code.
constexpr char not_set = '0';

// Tubes and shell are numbered by separate sets of constants, so a tube duty must not be compared
// with a shell constant.
struct Duties {
  Int tubes, shell;

  bool expands_in_tubes() const {
    using namespace tube_duty;
    return is_one_of(tubes, {boiling, dry_halocarbon, dry_r717, special});
  }
  bool boils_in_tubes() const { return expands_in_tubes() || tubes == tube_duty::flooded; }
  bool boils_in_shell() const {
    using namespace shell_duty;
    return is_one_of(shell, {boiling, second_boiling, third_boiling});
  }
  bool condenses_in_tubes() const { return tubes == tube_duty::condensing; }
  bool condenses_in_shell() const { return is_one_of(shell, {shell_duty::condensing, shell_duty::second_condensing}); }
  bool condenses() const { return condenses_in_tubes() || condenses_in_shell(); }
};

Service service_of(const Duties& duties) {
  // Condensing is tested before boiling, so a cascade, which condenses in the tubes and boils in
  // the shell, counts as condensing.
  if (duties.condenses()) return Service::condensing;
  // A special shell duty makes the service evaporating, although `boils_in_shell` does not include
  // it.
  const bool boils = duties.boils_in_tubes() || duties.boils_in_shell() || duties.shell == shell_duty::special;
  return boils ? Service::evaporating : Service::single_phase;
}

EvaporatorForm form_of(const Duties& duties) {
  // Boiling in the shell takes precedence over expansion in the tubes, and over condensing as
  // well: a cascade has the form of a flooded evaporator.
  if (duties.tubes == tube_duty::flooded || duties.boils_in_shell() || duties.shell == shell_duty::plate_fin)
    return EvaporatorForm::flooded;
  if (duties.expands_in_tubes()) return EvaporatorForm::dry_expansion;
  return duties.condenses() ? EvaporatorForm::condenser : EvaporatorForm{not_set};
}

PhaseSide phase_side_of(const Duties& duties) {
  if (duties.boils_in_tubes()) return PhaseSide::boils_in_tubes;
  if (duties.boils_in_shell()) return PhaseSide::boils_in_shell;
  if (duties.condenses_in_tubes()) return PhaseSide::condenses_in_tubes;
  return duties.condenses_in_shell() ? PhaseSide::condenses_in_shell : PhaseSide{not_set};
}

/// Pairs of duties that have a method of their own, whatever the construction.
struct RouteRow {
  Duties duties;
  Route route;
};
constexpr RouteRow routes[] = {
    {{tube_duty::dry_r717, shell_duty::dry_r717}, Route::dry_r717},
    {{tube_duty::dry_halocarbon, shell_duty::dry_halocarbon}, Route::dry_halocarbon},
    {{tube_duty::special, shell_duty::special}, Route::special},
    {{tube_duty::condensing, shell_duty::boiling}, Route::cascade},
};

struct Build {
  Construction construction;
  Route route;
};

Build build_of(const Text<4>& type) {
  const std::string_view series = type.characters(2, 4);
  if (series == "PHE" || series == "DXE") return {Construction::plate, Route::plate};
  if (series == "WKE") return {Construction::plate_and_shell, Route::plate_and_shell};
  // Package types are recognised by the whole type, not by its series, and combine the
  // plate-and-shell construction with the route of plain plates.
  if (is_one_of(type, exchanger::package_plate_types)) return {Construction::plate_and_shell, Route::plate};
  return {Construction::shell_and_tube, Route{not_set}};
}

}  // namespace

// The first eight characters are list mark, construction, service, form, material, an unset place,
// phase side and route. A blank type gives an empty code instead of one filled with zeros.
Text<20> derive_class_code(std::string_view type_text, Int tube_side, Int shell_side) {
  const Text<4> type = base::without_nuls(type_text, 4);
  if (type.blank()) return {};
  const Duties duties = {tube_side, shell_side};
  Build build = build_of(type);
  // Runs after the type has been judged, because a matching pair of duties replaces the route but
  // keeps the construction.
  for (const RouteRow& row : routes)
    if (row.duties.tubes == tube_side && row.duties.shell == shell_side) build.route = row.route;

  const char list_mark = type[3] == '@' ? '1' : not_set;
  const char material = tube_side == tube_duty::dry_halocarbon ? '4' : '1';
  std::string code = {list_mark, char(build.construction),    char(service_of(duties)), char(form_of(duties)), material,
                      not_set,   char(phase_side_of(duties)), char(build.route)};
  // Fills the remaining places with '0' up to the full width.
  code.resize(Text<20>::width(), not_set);
  return code;
}

// The list is emptied first, so a failure hands back no models from an earlier call. Status 1
// means that the index could not be read, 2 that the type or its list was not found.
Status list_type_models(std::string_view type, std::size_t most, std::vector<Text<6>>& models) {
  constexpr Status unreadable = 1, no_list = 2;
  // Mirrors a list record, the count followed directly by the names, so that one read can fill
  // both.
  struct ModelList {
    Int count;
    Text<6> names[2000];
  } list;
  models.clear();
  const RecordFile file("EXCHDATA.SS", 0, sizeof list);
  Text<4> index[100];
  if (!file.read(1, index)) return unreadable;
  const auto types = used_entries(index, std::identity());
  const auto found = std::ranges::find(types, without_padding(type), &Text<4>::view);
  if (found == types.end()) return no_list;

  // Record 1 is the index and the lists follow in its order: the third entry, at position 2, has
  // its list in record 4.
  const Int number = Int(found - types.begin()) + 2;
  if (!file.read(number, list.count)) return no_list;
  // The stored count is limited to the 2000 names that fit, since it sets the number of bytes read
  // next.
  const std::size_t count = std::clamp<Int>(list.count, 0, std::size(list.names));
  if (!file.read(number, list, sizeof list.count + count * sizeof list.names[0])) return no_list;
  // Cuts to `most` before blank names are dropped from the end, so the result can be shorter than
  // `most`.
  models.assign(list.names, list.names + std::min(count, most));
  while (!models.empty() && models.back().blank()) models.pop_back();
  return 0;
}

}  // namespace olderdata
