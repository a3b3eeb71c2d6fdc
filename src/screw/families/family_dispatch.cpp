/*
 * Sends a compressor rating to the calculation of its family by type code and translates the
 * outcome for the user. Messages about the reference level are settled before the rating, the one
 * about a raised load after it. A failure status is both raised as a stage error and returned, so
 * the caller can react as well. The families change the rating record in place, which is why the
 * wanted load is saved first.
 */
#include "screw/families/family_dispatch.h"

#include <algorithm>

#include "models/reference_level.h"
#include "models/stage_states.h"
#include "models/type_codes.h"
#include "records/messages.h"
#include "screw/families/brenna_family.h"
#include "screw/families/kra_family.h"
#include "screw/families/kra_large_family.h"
#include "screw/families/krb_family.h"
#include "screw/families/standard_family.h"

namespace screw {
namespace {

namespace type = models::type;
namespace message = records::message;
using records::stage_messages;

/// Whether the family makes a difference between oil coolers with water and with boiling refrigerant.
constexpr bool knows_refrigerant_coolers(Int type_code) {
  return type_code != type::kra_236 && type_code != type::krb_090;
}

Status rate(FamilyRating& rating) {
  if (!knows_refrigerant_coolers(rating.type_code)) {
    // This relies on the order of the enumerators: values after `water` become `water`, those
    // before it stay.
    rating.oil_cooling = std::min(rating.oil_cooling, OilCooling::water);
  }
  switch (rating.type_code) {
    case type::nr1_128:
    case type::nr1_110:
    case type::nr2_128:
    case type::nr2_163:
    case type::nrv_110:
    case type::nrv_202:
    case type::nr3_128:
    case type::nr3_163:
    case type::nrv_330:
    case type::nrv_109:
    case type::nrv_128:
    case type::nrv_163:
    case type::nr4_128:
    case type::nr4_163:
    case type::nrv_133:
    case type::nrv_159:
      return rate_standard_family(rating);
    case type::kra_236:
      return rate_kra(rating);
    case type::krb_090:
      return rate_krb(rating);
    case type::kra_347:
      return rate_large_kra(rating);
    case type::lk_13:
    case type::nrv_81:
    case type::lk_93:
    case type::lm_19:
      return rate_brenna(rating);
  }
  // A type code without a case ends here and is reported as an unknown compressor.
  return rated::unknown_compressor;
}

void report(Status status, const FamilyRating& rating) {
  using models::StageError;
  const Real te = rating.suction_saturation(), tc = rating.discharge_saturation();
  const auto error = [](StageError number, std::initializer_list<Real> values = {}) {
    models::raise_error(number, values);
  };
  // A status without a case, such as rated::good, raises nothing.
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
      // From 1/s to 1/min: 50 becomes 3000. rate_brenna restores the shaft speed before it
      // returns, so that is the speed shown for its geared machines.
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

Status rate_by_family(FamilyRating& rating) {
  stage_messages.raise_if(rating.reference_level == models::reference_level::internal,
                          message::stage::internal_reference);
  stage_messages.raise_if(rating.reference_level == models::reference_level::named_by_user,
                          message::stage::external_reference);
  // A message from an earlier rating must not survive when this one reaches its load.
  stage_messages.clear(message::stage::load_raised);
  const Real load = rating.load;
  const Status status = rate(rating);
  constexpr Real rounding = 0.05f;  // %
  // Families write the load they really reach into the record. A converter machine asked for 10 %
  // may come back with 20 %, which raises the message with the minimum load. A slide valve load of
  // 99.995 % rounded to 100 % stays within the 0.05 % and raises none.
  if (rating.load > load + rounding) stage_messages.raise(message::stage::load_raised, rating.minimum_load.load);
  report(status, rating);
  return status;
}

}  // namespace screw
