#include "piston/rating/reference_compressor.h"

#include <algorithm>

#include "piston/rating/machines.h"
#include "records/medium_codes.h"
#include "records/refrigerant_selection.h"
#include "records/unit_results.h"
#include "refrig/common/fluid_slots.h"
#include "refrig/mixtures/constants.h"
#include "refrig/properties/saturation_sides.h"

namespace piston {
namespace {

using records::Stage;

namespace medium = records::medium;
using refrig::Side;

constexpr Status unknown_model = 1, no_temperature = 2, no_curve = 3;

/// The reference machine on its own refrigerant.
Status rate_reference(const Text<29>& compressor, Stage stage, Int medium, Real te, Real tc, Real speed,
                      Efficiencies& found) {
  const Text<4> family = compressor.characters(1, 4);
  const std::string_view size = compressor.characters(8, 8);
  // DWU names are rated before the number is read, so they work without one.
  if (family == "DWU") return find_dwu_efficiencies(te, tc, medium, found) == 0 ? 0 : no_curve;
  const auto number = model_number(compressor.characters(5, 7));
  if (!number) return unknown_model;
  Status status = 0;
  if (family == "VLN" || family == "TVLN" || family == "GZA") {
    status = find_series_1_efficiencies(te, tc, speed, *number, medium, found);
  } else if (family == "KRD" || family == "TKRD" || family == "GZE") {
    // These numbers have curves of their own for the low stage with R22; other cases take the
    // general ones.
    const bool has_low_stage_curve = *number == 108 || *number == 116 || *number == 188;
    status = stage == Stage::low && medium == medium::r22 && has_low_stage_curve
                 ? find_low_stage_efficiencies(te, tc, speed, size, medium, found)
                 : find_series_2_efficiencies(te, tc, speed, *number, size, medium, found);
  } else {
    return unknown_model;
  }
  return status == 0 ? 0 : no_curve;
}

}  // namespace

Status find_reference_efficiencies(const records::StageAuxRecord& reference, Stage which, const PointTemperatures& at,
                                   const records::StageRecord& stage, Real speed, Efficiencies& efficiencies) {
  // Cleared first, so a failed call leaves the default values and no older result.
  efficiencies = {};
  const Int medium = records::refrigerant_selection.code;
  std::optional<Real> suction = at.te, discharge = stage.condensing_temperature;
  // A transfer computation holds the pressures in place of the temperatures.
  if (!records::unit_results.switches.cycle_transfer || !medium::uses_slot(medium)) {
    suction = refrig::pressure_at(Side::dew, medium, at.te - stage.suction_line_loss);
    discharge = refrig::pressure_at(Side::bubble, medium, stage.condensing_temperature + stage.discharge_line_loss);
  }
  if (!suction || !discharge) return no_temperature;
  // A speed in the reference record replaces the caller's; 1 and below count as none.
  if (reference.reference_speed > 1) speed = reference.reference_speed;

  // One code, or two as 100·first + second.
  const Int code = reference.refrigerant_code;
  // 1203 stands for 12 and 3, while 22 is a single code.
  const Int media[] = {code > 100 ? code / 100 : code, code % 100};
  const Int count = code > 100 ? 2 : 1;
  Efficiencies found[2];
  for (Int i = 0; i < count; ++i) {
    if (media[i] > 29) return no_temperature;
    const auto te = refrig::temperature_at(Side::dew, media[i], *suction);
    const auto tc = refrig::temperature_at(Side::bubble, media[i], *discharge);
    if (!te || !tc) return no_temperature;
    // Both references have to succeed, even where the plant's refrigerant uses no slot and only
    // the first result counts.
    const Status status = rate_reference(reference.reference_compressor, which, media[i], *te, *tc, speed, found[i]);
    if (status != 0) return status;
  }
  efficiencies = found[0];
  if (count == 1 || !medium::uses_slot(medium)) return 0;
  // A mixture lies between both references by its molar mass.
  const Real second = std::clamp((refrig::current_slot().molar_mass - 25) / 5, 0.0f, 1.0f);
  // A molar mass of 27 gives a weight of 0.4, so efficiencies of 0.8 and 0.7 make 0.76. Up to 25
  // the first reference counts alone, from 30 on the second.
  efficiencies.volumetric = (1 - second) * found[0].volumetric + second * found[1].volumetric;
  efficiencies.isentropic = (1 - second) * found[0].isentropic + second * found[1].isentropic;
  return 0;
}

}  // namespace piston
