/*
 * Sends a compressor to the rating function for its type code and turns the status that comes back
 * into a message. QH0110 runs the steps in a fixed order: notes about the reference, the rating
 * itself, a note if the load had to go up, and the error. The rating functions only return a
 * status, which is also passed on to the caller, so both tell the same.
 */
#include "screw/family_dispatch.h"

#include "records/stage_messages.h"
#include "screw/brenna_family.h"
#include "screw/kra_family.h"
#include "screw/kra_large_family.h"
#include "screw/krb_family.h"
#include "screw/standard_family.h"

namespace screw {
namespace {

using records::MessageKind;

enum StageNote : Int { internal_reference = 8, external_reference = 31, load_raised = 102 };

Status rate(FamilyRating& rating) {
  switch (rating.type_code) {
    case 5:
    case 7:
    case 10:
    case 11:
    case 12:
    case 15:
    case 16:
    case 17:
    case 20:
    case 33:
    case 34:
    case 35:
    case 42:
    case 43:
    case 44:
    case 45:
      return rate_standard_family(rating);
    case 6:
      return rate_kra(rating);
    case 8:
      return rate_krb(rating);
    case 9:
      return rate_large_kra(rating);
    case 21:
    case 22:
    case 23:
    case 24:
      return rate_brenna(rating);
  }
  // Reached by a type code without a case.
  return rated::unknown_compressor;
}

// A good status fits no case and raises nothing. Temperatures and speed are read after the rating,
// so the message shows the values it left behind.
void report(Status status, const FamilyRating& rating) {
  const Real te = rating.suction_saturation(), tc = rating.discharge_saturation();
  const auto error = [](Int number, std::initializer_list<Real> values = {}) {
    records::raise(MessageKind::error, number, values);
  };
  switch (status) {
    case rated::unknown_compressor:
      return error(3);
    case rated::unknown_refrigerant:
      return error(7, {Real(rating.medium)});
    case rated::no_compression:
      return error(48);
    case rated::wrong_refrigerant:
      return error(39, {Real(rating.medium)});
    case rated::wrong_speed:
      // From 1/s to rpm: 50 is shown as 3000.
      return error(38, {60 * rating.speed});
    case rated::property_failure:
      return error(8, {te});
    case rated::outside_validity:
      return error(6, {te});
    case rated::no_efficiencies:
    case rated::no_part_load:
      return error(9, {te, tc});
    case rated::no_reference:
      return error(4);
    case rated::no_speed_found:
      return error(49);
    case rated::injection_refused:
      return error(54);
  }
}

}  // namespace

Status QH0110(FamilyRating& rating) {
  records::raise_if(rating.reference_level == 1, MessageKind::note, internal_reference);
  records::raise_if(rating.reference_level == 2, MessageKind::note, external_reference);
  // Takes away the note that an earlier rating may have left in the slot.
  records::clear(MessageKind::note, {load_raised});
  // Kept because the rating may overwrite it: if 20 % is asked for and the slowest speed still
  // gives 26 %, rating.load comes back as 26 and the note names 26.
  const Real load = rating.load;
  const Status status = rate(rating);
  if (rating.load > load) records::raise(MessageKind::note, load_raised, {rating.minimum_load.load});
  report(status, rating);
  return status;
}

}  // namespace screw
