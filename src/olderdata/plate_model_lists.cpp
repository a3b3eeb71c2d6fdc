/*
 * Answers lookups of plate and plate-and-shell exchangers from constant lists of series and
 * models. Both public functions hand their lists to one search, which first settles the type and
 * then the model, and returns a definition or the candidates to choose from. The type and model
 * keys are completed in place, so the caller's variables change.
 */
#include "olderdata/plate_model_lists.h"

#include <algorithm>
#include <span>

#include "base/one_of.h"
#include "exchanger/catalogue/type_tables.h"
#include "olderdata/class_codes.h"

namespace olderdata {
namespace {

using exchanger::Position;
using Names = std::span<const std::string_view>;

constexpr std::string_view dry_series = "DXE";
constexpr std::string_view plate_series[] = {"PHE", dry_series}, plate_and_shell_series[] = {"WKE"};
constexpr std::string_view plate_and_shell_sizes[] = {"2", "3", "5", "7", "9"};
constexpr Real plate_and_shell_thickness = 0.0007f;  // m

/// The refrigerant of a dry evaporator and of a condenser counts as being in the tubes.
Text<20> class_code_at(Position position, const Text<4>& type) {
  if (position == Position::condenser) return derive_class_code(type, tube_duty::condensing, shell_duty::single_phase);
  if (position != Position::evaporator)
    return derive_class_code(type, tube_duty::single_phase, shell_duty::single_phase);
  // Characters 2 to 4 are the series behind the kind letter: "EDXE" gives "DXE".
  if (type.characters(2, 4) == dry_series) return derive_class_code(type, tube_duty::boiling, shell_duty::single_phase);
  return derive_class_code(type, tube_duty::single_phase, shell_duty::boiling);
}

LookupAnswer search(Names all_series, Names models, Text<4>& type, Text<6>& model, Kind kind, Position position) {
  LookupAnswer answer;
  if (position < Position::evaporator || position > Position::high_economizer) {
    answer.status = lookup_status::no_position;
    return answer;
  }
  const auto type_of = [kind](std::string_view series) { return Text<4>(char(kind) + std::string(series)); };
  // With the kind evaporator, "PHE" and "EPHE" are both found, but "CPHE" is not and leads to the
  // list of types.
  const auto series =
      std::ranges::find_if(all_series, [&](std::string_view name) { return type == name || type == type_of(name); });
  if (series == all_series.end()) {
    answer.found = Found::types;
    for (const std::string_view name : all_series)
      answer.candidates.push_back({type_of(name).view(), class_code_at(position, type_of(name))});
    return answer;
  }

  // From here on the key has its kind letter; when no series is found it stays as the caller gave
  // it.
  type = type_of(*series);
  answer.class_code = class_code_at(position, type);
  // Replaced before the test below, so this key ends in a definition and not in a list.
  if (model == first_model) model = models.front();
  answer.found = base::is_one_of(model, models) ? Found::definition : Found::models;
  if (answer.found == Found::models)
    for (const std::string_view name : models) answer.candidates.push_back({name, answer.class_code});
  return answer;
}

}  // namespace

LookupAnswer list_plate_models(Text<4>& type, Text<6>& model, Kind kind, Position position) {
  // A condenser is offered only the first series, so the dry evaporators must not move to the
  // front of `plate_series`.
  const Names series = kind == Kind::condenser ? Names(plate_series).first(1) : Names(plate_series);
  return search(series, exchanger::plate_models, type, model, kind, position);
}

LookupAnswer list_plate_and_shell_models(Text<4>& type, Text<6>& model, Kind kind, Position position) {
  const LookupAnswer answer = search(plate_and_shell_series, plate_and_shell_sizes, type, model, kind, position);
  // The one change this lookup makes outside its keys and answer; a list of candidates leaves the
  // record untouched.
  if (answer.found == Found::definition)
    exchanger::find_position(position)->record->plate_thickness = plate_and_shell_thickness;
  return answer;
}

}  // namespace olderdata
