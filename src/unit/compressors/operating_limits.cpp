/*
 * Holds a rated stage against the limits of its compressor in a fixed order: first the envelope,
 * then the oil of a screw, then the question whether the point belongs to a booster. The later
 * steps build on the earlier ones, as the oil status fills only an empty envelope code and the
 * booster code replaces the speed code. The steps read the refrigerant from shared records, which
 * are switched to that of the stage during the check and put back at its end.
 */
#include "unit/compressors/operating_limits.h"

#include <cmath>

#include "models/type_codes.h"
#include "piston/limits/limits_common.h"
#include "records/medium_codes.h"
#include "records/medium_names.h"
#include "records/medium_slots.h"
#include "records/messages.h"
#include "records/operating_limits.h"
#include "records/refrigerant_selection.h"
#include "records/stage_view.h"
#include "records/unit_definition.h"
#include "records/unit_results.h"
#include "refrig/common/fluid_slots.h"
#include "refrig/properties/saturation.h"
#include "refrig/properties/vapour.h"
#include "screw/limits/limits_common.h"
#include "screw/oil/oil_viscosity.h"

namespace unit {

namespace {

namespace medium = records::medium;
namespace message = records::message;
using records::Stage;
using records::stage_messages;

constexpr Int booster_outcome = 30;

/// Refrigerant and medium slot of the stage. Both are put back when the check ends.
class StageMedium {
 public:
  // The members below are initialised before this body runs, so they hold the selection and the
  // slot from before the switch. A stage without a circuit of its own keeps the selection and only
  // moves to slot 1.
  explicit StageMedium(Stage stage) {
    records::medium_slots.current_slot = 1;
    if (!records::has_own_circuit(stage)) return;
    const Int code = records::refrigerant_of(stage);
    records::medium_slots.current_slot = 8;
    Status status = 0;
    refrig::set_up_fluid(code, status);
    records::refrigerant_selection.code = code;
    const Text<16> name = records::medium_name(code);
    // A name that starts with " R " has its designation behind these three characters, so it is
    // taken from the fourth on, otherwise from the first.
    const bool numbered = name.padded().starts_with(" R ");
    records::refrigerant_selection.designation = numbered ? name.characters(4, 7) : name.characters(1, 4);
  }
  ~StageMedium() {
    records::refrigerant_selection = selection_;
    records::medium_slots.current_slot = slot_;
  }
  StageMedium(const StageMedium&) = delete;
  StageMedium& operator=(const StageMedium&) = delete;

 private:
  records::RefrigerantSelection selection_ = records::refrigerant_selection;
  Int slot_ = records::medium_slots.current_slot;
};

bool is_screw(const records::CompressorDefinition& compressor) {
  return !compressor.is_piston();
}

/// Oil at the bearings: it stands at the pressure of the suction side raised by a fifth and holds the refrigerant that
/// dissolves there.
void check_bearing_oil(const records::StageCycleRecord& cycle, Real oil_temperature, screw::OilState& oil,
                       Status& status) {
  const Int medium = records::refrigerant_selection.code;
  Real exponent = 0;
  Status exponent_status = 0;
  refrig::find_isentropic_exponent(medium, cycle.discharge_pressure, oil_temperature, exponent, exponent_status);
  stage_messages.raise_if(exponent_status != 0, message::stage::bearing_oil_failed);
  if (exponent_status != 0) return;
  // Isentropic compression by a volume ratio of 1.2, so the pressure rises by 1.2 to the power of
  // the exponent. With an exponent of 1.3 the factor is about 1.267, and a suction pressure of 4
  // becomes about 5.07.
  const Real pressure = cycle.suction_pressure * std::pow(1.2f, exponent);
  Status saturation_status = 0, member_status = 0;
  const Real saturation = refrig::saturation_temperature(medium, pressure, saturation_status, member_status);
  stage_messages.raise_if(saturation_status != 0, message::stage::bearing_oil_failed);
  // Without a saturation temperature there is no second viscosity check; `oil` and `status` keep
  // what the first one left.
  if (saturation_status != 0) return;
  oil.solution_temperature = oil_temperature;
  oil.saturation_temperature = saturation;
  screw::check_oil_viscosity(screw::OilCheck::full, oil, status);
}

/// The oil of a screw. Its status stands in for a missing envelope code, its limits for those of the envelope.
void check_oil(const records::CompressorDefinition& compressor, records::StageRecord& stage,
               const records::StageCycleRecord& cycle, Int (&outcome)[2]) {
  // Cleared here because the bearing check does not run for each screw, and a message from an
  // earlier rating would otherwise stay.
  stage_messages.clear(message::stage::bearing_oil_failed);
  screw::OilState oil{.type_code = stage.compressor_type_code,
                      .speed = stage.shaft_speed,
                      .oil_number = stage.oil_number,
                      .solution_temperature = cycle.discharge_temperature,
                      .saturation_temperature = stage.condensing_temperature,
                      .oil_temperature = stage.oil_inlet_temperature,
                      .concentration = stage.oil_concentration};
  Status status = 0;
  screw::check_oil_viscosity(screw::OilCheck::full, oil, status);
  stage.oil_concentration = oil.concentration;  // the oil at the bearings holds another share of refrigerant
  if (compressor.needs_bearing_oil_check()) check_bearing_oil(cycle, stage.oil_inlet_temperature, oil, status);
  // An envelope code that is already set wins over the oil status. The two limit values below are
  // replaced in either case, so they then describe the oil while the code still names the envelope
  // limit.
  if (outcome[0] == 0) outcome[0] = status;
  stage.limit_value_1 = oil.limit_value;
  stage.limit_value_2 = oil.viscosity * 1e6f;
}

/// Lowest condensing temperature in °C at which a compressor may still discharge to a condenser. Below it the machine
/// has to be computed as the booster of a two-stage plant.
struct BoosterLimit {
  Int medium;
  Real lowest_condensing;
};
constexpr BoosterLimit booster_limits[] = {
    {medium::r22, 15.0f},   {medium::r717, 15.0f},  {medium::r134a, 15.0f}, {medium::r23, -40.0f},
    {medium::r404n, 15.0f}, {medium::r507n, 15.0f}, {medium::r407n, 15.0f}, {medium::r290, 15.0f},
    {medium::r600, 70.0f},  {medium::r600a, 55.0f}, {medium::r744, -50.0f}, {medium::r1270, 15.0f},
};

// The first table entry for the refrigerant decides, and the limit itself is still allowed: R717
// condensing at 15 °C is no booster point, at 14.9 °C it is. A refrigerant outside the table is
// judged by pressure instead, against that of R717 saturated at 15 °C. If that pressure can't be
// computed, the point does not count as a booster.
bool is_booster_point(const records::StageRecord& stage, const records::StageCycleRecord& cycle) {
  const Int medium = medium::filed_refrigerant(records::refrigerant_selection.code);
  for (const auto& limit : booster_limits) {
    if (limit.medium == medium) return stage.condensing_temperature < limit.lowest_condensing;
  }
  Status status = 0, member_status = 0;
  const Real lowest_pressure = refrig::saturation_pressure(medium::r717, 15, status, member_status);
  return status == 0 && cycle.discharge_pressure < lowest_pressure;
}

models::Arrangement arrangement_of(const records::StageRecord& stage) {
  if (stage.oil_cooling_mode != records::oil_cooling::injection) return models::Arrangement::cooled_outside;
  // A booster alone is the low stage of a plant whose high stage is not computed.
  const bool two_stages = records::has_compressor(Stage::low);
  return two_stages ? models::Arrangement::two_stage_injection : models::Arrangement::single_stage_injection;
}

void check_envelope(Stage which, const records::CompressorDefinition& compressor, records::StageRecord& stage,
                    const records::StageCycleRecord& cycle, const records::StageMotorRecord& motor, Int (&outcome)[2]) {
  // Reset before the return below, so that multiple compressors, which have no envelope of their
  // own here, come out with no limit broken.
  outcome[0] = outcome[1] = 0;
  if (stage.compressor_type_code == models::multiple_compressors) return;
  const auto point = models::operating_point(compressor, stage, cycle, motor, arrangement_of(stage), which);
  const auto found = is_screw(compressor) ? screw::check_limits(point) : piston::check_limits(point);
  outcome[0] = Int(found.limit);
  outcome[1] = Int(found.machine_limit);
  stage.limit_value_1 = found.limit_value;
  stage.limit_value_2 = found.limit_tc;
  stage.speed_limit_value = found.machine_limit_value;
  // The remaining fields are written for pistons only; for a screw they keep their earlier
  // contents.
  if (is_screw(compressor)) return;
  stage.cover_cooling_mode = found.head_cooling;
  stage.recip_oil_cooling_mode = found.oil_cooling;
  stage.envelope_region = found.region;
  stage.belt_number = found.belt_number;
}

}  // namespace

void check_operating_limits(Stage which, const records::CompressorDefinition& compressor, records::StageRecord& stage,
                            const records::StageCycleRecord& cycle, const records::StageMotorRecord& motor,
                            Int (&outcome)[2]) {
  // Has to come first, as the messages cleared and raised below belong to the slot of this stage.
  records::message_register.current_message_slot = records::stage_slot(which);
  stage_messages.clear(
      {message::stage::limits_not_checked, message::stage::no_limits_in_transfer, message::stage::transfer_use_only});
  stage_messages.clear(message::stage::needs_approval);
  auto& envelope = records::operating_limits.store[which];
  // Emptied before the early returns, so a stage that is not checked shows no envelope from an
  // earlier rating.
  records::operating_limits.work = envelope = {};

  // Has to keep a name: it lives until the function ends and puts the refrigerant back on every
  // return, while an unnamed object would be gone after this line. It does not hide the namespace
  // `medium`, because a name before `::` is not looked up among variables.
  const StageMedium medium(which);
  const Int code = records::refrigerant_selection.code;
  const bool hydrocarbon = is_screw(compressor) && medium::is_natural_lpg(code) && code != medium::r1270l;
  stage_messages.raise_if(hydrocarbon, message::stage::no_limits_for_lpg);
  // Neither this return nor the one for the transfer cycle writes `outcome`, which keeps the
  // caller's values.
  if (hydrocarbon) return;
  if (records::unit_results.switches.cycle_transfer) {
    stage_messages.raise(message::stage::no_limits_in_transfer);
    stage_messages.raise(message::stage::needs_approval);
    return;
  }

  check_envelope(which, compressor, stage, cycle, motor, outcome);
  // Copied after the check because the work area was emptied above; for multiple compressors no
  // check runs and the stored envelope stays empty.
  envelope = records::operating_limits.work;
  if (is_screw(compressor) && stage.compressor_type_code != models::multiple_compressors) {
    check_oil(compressor, stage, cycle, outcome);
  }
  // A low stage is not meant to reach a condenser, and a compound machine holds both stages, so
  // neither is tested as a booster.
  if (which == Stage::low || compressor.is_compound()) return;
  const bool booster = is_booster_point(stage, cycle);
  stage_messages.raise_if(booster, message::stage::compute_as_booster);
  if (booster) outcome[1] = booster_outcome;
}

}  // namespace unit
