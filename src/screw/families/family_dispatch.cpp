#include "screw/families/family_dispatch.h"

#include <algorithm>

#include "models/stage_states.h"
#include "records/messages.h"
#include "screw/families/brenna_family.h"
#include "screw/families/kra_family.h"
#include "screw/families/kra_large_family.h"
#include "screw/families/krb_family.h"
#include "screw/families/standard_family.h"

namespace screw {
namespace {

namespace message = records::message;
using records::stage_messages;

/// Only these families make a difference between oil coolers with water and with boiling refrigerant.
constexpr bool knows_refrigerant_coolers(Int type_code) {
  return type_code == 9 || (type_code >= 21 && type_code <= 24);
}

Status rate(FamilyRating& rating) {
  if (!knows_refrigerant_coolers(rating.type_code)) {
    rating.oil_cooling = std::min(rating.oil_cooling, OilCooling::water);
  }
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
  return rated::unknown_compressor;
}

void report(Status status, const FamilyRating& rating) {
  using models::StageError;
  const Real te = rating.suction_saturation(), tc = rating.discharge_saturation();
  const auto error = [](StageError number, std::initializer_list<Real> values = {}) {
    models::raise_error(number, values);
  };
  switch (status) {
    case rated::unknown_compressor:
      return error(StageError::compressor_unknown);
    case rated::unknown_refrigerant:
      return error(StageError::refrigerant_unknown, {Real(rating.medium)});
    case rated::no_compression:
      return error(StageError::no_compression);
    case rated::wrong_refrigerant:
      return error(StageError::wrong_refrigerant, {Real(rating.medium)});
    case rated::wrong_speed:
      return error(StageError::speed_invalid, {60 * rating.speed});
    case rated::property_failure:
      return error(StageError::refrigerant_failed, {te});
    case rated::outside_validity:
      return error(StageError::outside_validity, {te});
    case rated::no_efficiencies:
    case rated::no_part_load:
      return error(StageError::no_efficiencies, {te, tc});
    case rated::no_reference:
      return error(StageError::no_reference);
    case rated::no_speed_found:
      return error(StageError::load_not_reached);
    case rated::injection_refused:
      return error(StageError::injection_refused);
  }
}

}  // namespace

Status QH0110(FamilyRating& rating) {
  stage_messages.raise_if(rating.reference_level == 1, message::stage::internal_reference);
  stage_messages.raise_if(rating.reference_level == 2, message::stage::external_reference);
  stage_messages.clear(message::stage::load_raised);
  const Real load = rating.load;
  const Status status = rate(rating);
  constexpr Real rounding = 0.05f;  // %
  if (rating.load > load + rounding) stage_messages.raise(message::stage::load_raised, rating.minimum_load.load);
  report(status, rating);
  return status;
}

}  // namespace screw
