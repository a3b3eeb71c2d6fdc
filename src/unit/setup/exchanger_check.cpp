/*
 * Decides whether a named exchanger or ice machine can be used with the refrigerant in the shared
 * records. The class code comes from the model list, the geometry from the loader, and the
 * refrigerant check then reads what the loader left in `exchanger_results`, so loading has to come
 * first. Reasons are written to one shared line that the next check clears; a caller that needs
 * the text must take it before that.
 */
#include "unit/setup/exchanger_check.h"

#include <algorithm>

#include "base/one_of.h"
#include "exchanger/catalogue/model_lists.h"
#include "exchanger/catalogue/model_loading.h"
#include "exchanger/catalogue/type_tables.h"
#include "records/exchanger_results.h"
#include "records/exchanger_type_lists.h"
#include "records/medium_codes.h"
#include "records/medium_slots.h"
#include "records/refrigerant_selection.h"

namespace unit {

namespace {

namespace medium = records::medium;
using exchanger::Position;

/// Refrigerants for evaporators in which they boil in the tubes.
constexpr Int dry_expansion_media[] = {medium::r12,   medium::r22,   medium::r502,  medium::r134a,
                                       medium::r404a, medium::r407c, medium::r507,  medium::r410a,
                                       medium::r404n, medium::r507n, medium::r410n, medium::r407n,
                                       medium::r417a, medium::r422a, medium::r422d, medium::r427a};

constexpr Int ice_machine_refrigerants[] = {medium::r12,  medium::r22,   medium::r502,
                                            medium::r717, medium::r404a, medium::r507};

// Hands the status back so that a caller can store the reason and return in one statement.
Status refuse(Status status, std::string_view reason) {
  records::exchanger_results.message_line = reason;
  return status;
}

}  // namespace

// An entry without a type passes with status 0 and an empty message line. The entry gets its class
// code only after the tests are passed, so a refusal leaves it as it was.
Status check_exchanger(Position position, records::ExchangerEntry& entry) {
  records::exchanger_results.message_line = "";
  if (entry.type_code.blank()) return 0;
  Text<20> class_code;
  Status status = 0;
  exchanger::list_models(exchanger::ModelList::models, entry.type_code, class_code, status);
  if (exchanger::is_plate_family(entry.model)) {
    if (records::class_marks(class_code).construction != records::Construction::plate_and_shell) {
      return refuse(exchanger_check::unknown_type, " Invalid or unknown exchanger type !");
    }
    // A notice, not a refusal: the returned status is dropped and the check goes on to 0 with this
    // text still in the line.
    refuse(0, "Exchanger type will be selected");
  } else {
    exchanger::LoadFailure detail{};
    exchanger::load_model(position, entry.type_code, entry.model, class_code, detail, status);
    constexpr std::string_view not_defined = " heat exchanger not fully defined or data files not found !";
    if (status != 0) return refuse(exchanger_check::not_loaded, not_defined);
    const Status use = check_exchanger_refrigerant(position);
    const bool not_for_ammonia =
        !records::class_marks(class_code).stands_ammonia() && records::refrigerant_selection.code == medium::r717;
    // The comparison takes in `wrong_evaporation` (2) and `wrong_tubes` (3). What remains for the
    // test below is 1, a position that is not checked, which is reported as not loaded.
    if (not_for_ammonia || use >= exchanger_use::wrong_evaporation) {
      return refuse(exchanger_check::wrong_refrigerant, " chosen exchanger cannot be used for this refrigerant !");
    }
    if (use != 0) return refuse(exchanger_check::not_loaded, not_defined);
  }
  records::put_class_code(entry, class_code);
  return 0;
}

// Fills the list of known ice machines first, so a call with an empty model serves to get the list
// alone. Designations are cut to 6 characters, and the model is compared in the same length.
Status check_ice_machine(std::string_view model) {
  auto& results = records::exchanger_results;
  results.message_line = "";
  std::ranges::fill(results.ice_machine_list, Text<6>());
  Text<20> class_code;
  Status status = 0;
  exchanger::list_models(exchanger::ModelList::models, exchanger::types::ice_machine, class_code, status);
  // The list ends at the first blank designation or after 112 entries.
  for (int i = 0; i < 112 && !records::exchanger_type_lists.model[i].designation.blank(); ++i) {
    results.ice_machine_list[i] = records::exchanger_type_lists.model[i].designation.characters(1, 6);
  }
  if (without_padding(model).empty()) return 0;
  if (std::ranges::find(results.ice_machine_list, Text<6>(model)) == std::end(results.ice_machine_list)) {
    return refuse(1, "Ice machine unknown !");
  }
  auto& entries = records::component_definitions.exchanger;
  // Written before the refrigerant is tested, so status 2 leaves the class codes in place.
  records::put_class_code(entries.ice_machine, class_code);
  // The ice machine stands in for an evaporator that the unit does not have.
  if (entries.evaporator.type_code.blank()) records::put_class_code(entries.evaporator, class_code);
  if (!base::is_one_of(records::refrigerant_selection.code, ice_machine_refrigerants)) {
    return refuse(2, "Ice machine/refrigerant combination invalid !");
  }
  return 0;
}

// Reads the tube and class data of the exchanger last loaded for `position`. The tube test for
// ammonia holds for each checked position, the tests of the evaporation only for the evaporator.
Status check_exchanger_refrigerant(Position position) {
  const int place = exchanger::result_index(position);
  // Relies on the order of the enumerators: a position inserted between these two would be checked
  // as well.
  const bool checked = (position >= Position::evaporator && position <= Position::desuperheater) ||
                       position == Position::interstage_cooler;
  if (!checked) return exchanger_use::no_such_position;
  const Int medium = records::refrigerant_selection.code;
  const Int roughness_class = records::exchanger_results.tube[place].roughness_class;
  if (medium == medium::r717 && (roughness_class == 1 || roughness_class == 2)) return exchanger_use::wrong_tubes;
  if (position != Position::evaporator) return 0;

  const auto marks = records::class_marks(records::exchanger_results.definition[place].designation);
  // Slots count from 1; the limits keep the index below within 0 to 8.
  const Int slot = std::clamp(records::medium_slots.current_slot, 1, 9);
  // In a flooded evaporator a blend with glide would change its composition.
  if (marks.is_flooded() && records::medium_slots.slot[slot - 1].glide) return exchanger_use::wrong_evaporation;
  const Int code = medium::own_code(medium);
  if (marks.route == records::Route::dry_halocarbon &&
      std::ranges::find(dry_expansion_media, code) == std::end(dry_expansion_media))
    return exchanger_use::wrong_evaporation;
  return 0;
}

}  // namespace unit
