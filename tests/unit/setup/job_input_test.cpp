/*
 * Checks two steps that come before a unit is computed: the choice of the shaft speeds open to a
 * compressor and the first guess of an exchanger's saturation temperature. Both tests walk through
 * a table of cases and name the failing one in the message. The speeds come back in objects the
 * test passes in, whereas the guess works on shared records, which are reset for each case.
 */
#include <gtest/gtest.h>

#include "exchanger/common/positions.h"
#include "records/instances.h"
#include "unit/compressors/shaft_speeds.h"
#include "unit/run_state.h"
#include "unit/setup/start_temperatures.h"

using exchanger::Position;
using records::CompressorKind;
using records::Construction;
using records::PlateTask;

TEST(ShaftSpeeds, fit_the_motor_of_a_direct_drive) {
  struct Case {
    const char* about;
    const char *family, *model, *size;
    CompressorKind kind;
    const char* drive;
    Int poles;
    Status status;
    Int count;
    Real first;
    Int poles_after;
  };
  // On a 50 Hz supply a motor runs a little below 120 * 50 / poles: 1460 instead of 1500 rpm with
  // four poles, 970 instead of 1000 with six. Two poles would come near 3000, so four are taken
  // and reported back.
  const Case cases[] = {
      {"four poles", "KRD", "108", "S", CompressorKind::piston, "D", 4, 0, 1, 1460, 4},
      {"six poles", "KRD", "108", "S", CompressorKind::piston, "D", 6, 0, 1, 970, 6},
      {"two poles turn a reciprocating compressor too fast", "KRD", "108", "S", CompressorKind::piston, "D", 2, 0, 1,
       1460, 4},
      {"any motor", "KRD", "108", "S", CompressorKind::piston, "D", 0, 0, 3, 1460, 0},
      {"belt, the fastest first", "KRD", "108", "S", CompressorKind::piston, "B", 4, 0, 8, 1500, 4},
      {"unknown model", "KRD", "999", "S", CompressorKind::piston, "D", 4, 1, 0, 0, 4},
      {"no name", "", "", "", CompressorKind::none, "D", 4, 1, 0, 0, 4},
  };
  for (const auto& c : cases) {
    records::CompressorDefinition definition;
    definition.family_code = c.family;
    definition.model_number = c.model;
    definition.length_letter = c.size;
    definition.compressor_kind = c.kind;
    // A copy, because `poles` goes in as the wish and comes out as what was chosen; the 0 for any
    // motor stays 0.
    Int poles = c.poles;
    unit::ShaftSpeeds speeds;
    EXPECT_EQ(unit::choose_shaft_speed(definition, 50, c.drive, 75, poles, speeds), c.status) << c.about;
    EXPECT_EQ(speeds.count, c.count) << c.about;
    EXPECT_EQ(speeds.rpm[0], c.first) << c.about;
    EXPECT_EQ(poles, c.poles_after) << c.about;
  }
}

TEST(StartTemperatures, lie_beside_the_secondary_medium) {
  struct Case {
    const char* about;
    Position kind;
    Construction construction;
    PlateTask selection;
    Int unknown;
    Real saturation;
  };
  using enum exchanger::Position;
  // With 12 at the inlet and 7 at the outlet, a condenser starts 8 K above the temperature that
  // counts: 20 from the inlet, 15 from the outlet. The evaporator's 1.5 lies 5.5 K below the
  // outlet. Plates still to be designed heed neither: -33 is the low stage's evaporating
  // temperature set below.
  const Case cases[] = {
      {"shell-and-tube evaporator", evaporator, Construction::shell_and_tube, PlateTask::design, 1, 1.5f},
      {"given plate condenser", condenser, Construction::plate, PlateTask::rating, 3, 20},
      {"outlet counts when the inlet is searched", condenser, Construction::shell_and_tube, PlateTask::design, 2, 15},
      {"plates still to be chosen follow the stage", evaporator, Construction::plate, PlateTask::design, 1, -33},
      {"and the condenser the high stage", condenser, Construction::plate, PlateTask::design, 1, 35},
  };
  for (const auto& c : cases) {
    // Has to come first, because the settings after it land in the records it clears; without it a
    // value from the case before could decide the guess.
    records::reset_records();
    unit::forget_run_state();
    records::component_definitions.compressor.high.family_code = "KRD";
    records::component_definitions.compressor.low.family_code = "KRD";
    records::stage_data.stage.low.evaporating_temperature = -33;
    const bool cold = c.kind == evaporator;
    const auto& place = *exchanger::find_position(cold ? Position::evaporator : Position::condenser);
    place.entry->construction = c.construction;
    place.record->selection_letter = c.selection;
    auto& duty = *place.two_phase_duty;
    duty.inlet_temperature = 12;
    duty.outlet_temperature = 7;
    duty.rating_unknown = c.unknown;
    unit::estimate_saturation_temperature(c.kind);
    EXPECT_EQ(duty.saturation_temperature, c.saturation) << c.about;
  }
}
