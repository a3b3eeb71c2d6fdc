/*
 * Decides whether an exchanger named by a unit can be used, and leaves the reason in the shared
 * message line if not. The data base is asked first, then the lists of plates, and what was loaded
 * is tested against the refrigerant from the stored records, not from the entry. The set-up of a
 * whole unit puts class codes on the entries, then prepares the media, and then hands the check to
 * the unit's own set-up; an exchanger that fails loses its type code.
 */
#include "olderdata/exchanger_check.h"

#include <algorithm>

#include "exchanger/catalogue/model_lists.h"
#include "exchanger/catalogue/model_loading.h"
#include "exchanger/catalogue/type_tables.h"
#include "olderdata/exchanger_lookup.h"
#include "olderdata/plate_model_lists.h"
#include "records/exchanger_results.h"
#include "records/medium_codes.h"
#include "unit/setup/setup_parts.h"
#include "unit/setup/unit_setup.h"

namespace olderdata {
namespace {

using exchanger::Position;
using records::Construction;
using records::ExchangerEntry;

// Replaces the unit's status 1, so that `check` can report a missing position as `not_defined` and
// any other refusal as `wrong_refrigerant`.
constexpr Status unchecked_position = 4;  // of `check_exchanger_refrigerant`

struct Reason {
  Status status;
  std::string_view text;
};
// Every status other than 0 that `check` returns needs a row here: `check_exchanger` uses the row
// it finds without testing for the end.
constexpr Reason reasons[] = {
    {check_status::unknown_type, " Invalid or unknown exchanger type !"},
    {check_status::wrong_kind, " chosen exchanger cannot be used for this purpose !"},
    {check_status::wrong_refrigerant, " chosen exchanger cannot be used for this refrigerant !"},
    {check_status::not_defined, " heat exchanger not fully defined or data files not found !"},
};

// Positions other than the first two kinds ask for `single_phase`, which makes the lookup rewrite
// the duties of the model it finds.
Kind kind_of(Position position) {
  if (position == Position::evaporator) return Kind::evaporator;
  return position == Position::condenser ? Kind::condenser : Kind::single_phase;
}

/// The lists know the interstage cooler under the place behind the desuperheater.
bool is_listed_plate(Position position, ExchangerEntry& entry) {
  // A position numbered above `high_oil_cooler` is looked up as `high_oil_cooler`; lower ones keep
  // their own.
  const Position place = std::min(position, Position::high_oil_cooler);
  return list_plate_models(entry.type_code, entry.model, kind_of(position), place).found == Found::definition ||
         list_plate_and_shell_models(entry.type_code, entry.model, kind_of(position), place).found == Found::definition;
}

/// A listed plate needs its records too: they say which refrigerants its walls stand.
bool load_listed_plate(Position position, ExchangerEntry& entry) {
  // The class code is read into a local first, so a failed load leaves the entry's own code as it
  // was.
  Text<20> class_code;
  exchanger::LoadFailure detail{};
  Status status = 0;
  exchanger::load_model(position, entry.type_code, entry.model, class_code, detail, status);
  if (status == 0) records::put_class_code(entry, class_code);
  return status == 0;
}

/// Only the plates of a package may go without a known model: the plate program has the last word on them.
Status judge_unknown_model(const Text<20>& class_code, ExchangerEntry& entry) {
  if (records::class_marks(class_code).construction != Construction::plate_and_shell) return check_status::unknown_type;
  // This note goes with status 0 and stays visible, because `check_exchanger` clears the line
  // before the check and writes it again only on failure.
  if (exchanger::is_plate_family(entry.model))
    records::exchanger_results.message_line = "Exchanger type will be selected";
  records::put_class_code(entry, class_code);
  return 0;
}

// The statuses of the lookup have their own numbers and must be translated: 3 is `no_pipe` there
// but `wrong_kind` here. Only the wrong kind and the ammonia refusal keep their meaning; the other
// failures become `not_defined`.
Status check(Position position, ExchangerEntry& entry) {
  const bool in_range = position >= Position::evaporator && position <= Position::high_oil_cooler;
  if (!in_range && position != Position::interstage_cooler) return check_status::not_defined;

  const LookupAnswer answer = look_up_exchanger({.type = entry.type_code,
                                                 .model = entry.model,
                                                 .kind = kind_of(position),
                                                 .position = position,
                                                 .with_level_volume = true});
  if (answer.status == lookup_status::wrong_kind) return check_status::wrong_kind;
  if (answer.status == lookup_status::not_for_ammonia) return check_status::wrong_refrigerant;
  if (answer.status != 0) return check_status::not_defined;
  // Status 0 without a definition means that the lookup offered a list instead, so the data base
  // lacks this model.
  if (answer.found != Found::definition) {
    if (!is_listed_plate(position, entry)) return judge_unknown_model(answer.class_code, entry);
    if (!load_listed_plate(position, entry)) return check_status::not_defined;
  }

  const Status use = check_exchanger_refrigerant(position);
  if (use == 0) return 0;
  return use == unchecked_position ? check_status::not_defined : check_status::wrong_refrigerant;
}

/// The set-up asks what an exchanger is before it is loaded.
void take_class_of_type(ExchangerEntry& entry) {
  if (const auto type = exchanger::find_type(entry.type_code)) records::put_class_code(entry, type->class_code);
}

}  // namespace

// An empty place is no failure: a blank type returns 0 with the message line cleared.
Status check_exchanger(Position position, ExchangerEntry& entry) {
  auto& line = records::exchanger_results.message_line;
  line = "";
  if (entry.type_code.blank()) return 0;
  const Status status = check(position, entry);
  // Overwrites the more exact text that `check_exchanger_refrigerant` may have left; that one is
  // seen only after a direct call.
  if (status != 0) line = std::ranges::find(reasons, status, &Reason::status)->text;
  return status;
}

// The exchanger must be loaded already, since the marks that choose the text come from the stored
// definition. Unit status 1 becomes 4 and writes no text; the others are passed on with one.
Status check_exchanger_refrigerant(Position position) {
  constexpr Status no_position = 1, wrong_evaporation = 2;
  const Status status = unit::check_exchanger_refrigerant(position);
  if (status == 0) return 0;
  if (status == no_position) return unchecked_position;
  auto& results = records::exchanger_results;
  const auto marks = records::class_marks(results.definition[exchanger::result_index(position)].designation);
  if (status != wrong_evaporation)
    results.message_line = "Heat exchanger type cannot be used with R 717";
  else if (marks.is_flooded())
    results.message_line = "Invalid heat exchanger/refrigerant combination due to glide";
  else
    results.message_line = "Invalid heat exchanger/refrigerant combination";
  return status;
}

Status keep_usable_exchanger(Position position, ExchangerEntry& entry) {
  // The construction comes from the entry, which is not loaded yet, so its class code must have
  // been put in before. An exchanger passed this way leaves the message line alone.
  const bool to_be_chosen = position <= Position::condenser && entry.model == "?" &&
                            entry.construction == Construction::plate_and_shell &&
                            entry.route != records::Route::plate_and_shell;
  const Status status = to_be_chosen ? 0 : check_exchanger(position, entry);
  if (status != 0) entry.type_code = "";
  return status;
}

// The order matters: class codes, media, checks. When the media can't be set up, no exchanger is
// checked; a unit without exchangers goes on without them. The condenser is asked for again after
// the checks, as they may have taken it out.
void set_up_exchangers() {
  for (const Position position : exchanger::panel_positions)
    if (exchanger::has_exchanger(position)) take_class_of_type(exchanger::entry_of(position));
  // The test for glide reads the refrigerant's slot.
  if (std::ranges::any_of(exchanger::panel_positions, exchanger::has_exchanger) && !unit::set_up_media()) return;
  unit::set_up_exchangers(keep_usable_exchanger);

  // A cascade exchanger as condenser is the flooded evaporator of the other plant.
  const bool cascade = exchanger::has_exchanger(Position::condenser) &&
                       exchanger::entry_of(Position::condenser).route == records::Route::cascade;
  if (cascade && records::unit_equipment.condenser.medium != records::medium::r717)
    records::exchanger_data.rectifier.present = 1;
}

}  // namespace olderdata
