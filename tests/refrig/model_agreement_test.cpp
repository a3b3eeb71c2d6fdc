/*
 * Compares what a refrigerant's own code answers for saturation pressure, vapour volume and
 * enthalpies with what code 60 answers for the same fluid. Both tests reset the records and call
 * set_up_fluid first, because the calls under code 60 name no refrigerant and depend on the fluid
 * set up before them. One test walks the saturation line in steps of 10 °C, the other compares the
 * enthalpy differences that a refrigerating cycle uses.
 */
#include <gtest/gtest.h>

#include "records/instances.h"
#include "records/medium_codes.h"
#include "refrig/common/fluid_slots.h"
#include "refrig/properties/liquid.h"
#include "refrig/properties/saturation.h"
#include "refrig/properties/vapour.h"

// Many refrigerants have two models that know nothing of each other: formulas or fits of their own, and the reference
// equations with a fluid file. Where they agree, both are right.

namespace refrig {
namespace {

// Stands where a medium code is expected, so the row's refrigerant has to be set up before it is
// used.
constexpr Int by_reference_equations = 60;

struct Saturation {
  Real pressure, volume, latent_heat;
};
// The pressure comes first because the volume and the vapour enthalpy are taken at it. Each call
// has a status of its own, so that a later success cannot hide an earlier failure.
Saturation saturation_of(Int medium, Real celsius) {
  Status status[4] = {}, reason = 0;
  // For a blend this flag decides between boiling and dew pressure; the vapour values here belong
  // to the dew side.
  current_slot().bubble_side = false;
  const Real pressure = saturation_pressure(medium, celsius, status[0], reason);
  const Real volume = vapour_volume(medium, pressure, celsius, status[1], reason);
  const Real latent =
      vapour_enthalpy(medium, pressure, celsius, status[2]) - liquid_enthalpy(medium, celsius, status[3], reason);
  for (const Status one : status) EXPECT_EQ(one, 0);
  return {pressure, volume, latent};
}

TEST(Models, AgreeOverTheRangeOfCompressors) {
  struct Row {
    const char* name;
    Int medium;
    int lowest, highest;                    // °C
    // A row that gives one number more changes the pressure limit alone: R407C has 1.1 for
    // pressure and keeps 1.5 for the rest.
    double pressure = 1, properties = 1.5;  // allowed difference in %
  };
  const Row table[] = {
      {"R11", 1, 0, 60},
      {"R12", 2, -40, 60},
      {"R13", 3, -90, 0},
      {"R22", 6, -50, 60},
      {"R23", 7, -90, -10},
      {"R113", 8, 0, 80, 2, 2},  // an old vapour-pressure formula
      {"R114", 9, -20, 80},
      {"R500", 10, -40, 50},
      {"R502", 11, -50, 40, 2, 2},  // the mixture parameters of its pair are fitted to few measurements
      {"R134a", 14, -40, 70},
      {"R404A", 15, -20, 40},
      {"R404A cold", 15, -50, -30, 2.2, 2},  // the fits of the saturation line stray here
      {"R407C", 16, -50, 60, 1.1},
      {"R507", 17, -10, 60},
      {"R507 cold", 17, -50, -20, 2.2, 2},
      {"R410A", 18, -40, 50},
      {"R290", 19, 0, 60},
      {"R744", 20, -50, 10},
      {"ammonia", 21, -60, 70},
  };
  records::reset_records();
  for (const Row& row : table) {
    SCOPED_TRACE(row.name);
    Status status = 0;
    set_up_fluid(row.medium, status);
    ASSERT_EQ(status, 0);
    for (int celsius = row.lowest; celsius <= row.highest; celsius += 10) {
      SCOPED_TRACE(celsius);
      const Saturation own = saturation_of(row.medium, Real(celsius));
      const Saturation reference = saturation_of(by_reference_equations, Real(celsius));
      // Per cent of the reference: 1.02 against 1.00 gives 2, too much for the default pressure
      // limit of 1.
      const auto difference = [](Real a, Real b) { return 100 * std::abs(double(a) / b - 1); };
      EXPECT_LT(difference(own.pressure, reference.pressure), row.pressure);
      EXPECT_LT(difference(own.volume, reference.volume), row.properties);
      EXPECT_LT(difference(own.latent_heat, reference.latent_heat), row.properties);
    }
  }
}

TEST(Models, AgreeOnTheRefrigeratingEffect) {
  records::reset_records();
  for (const Int code : {records::medium::r12, records::medium::r22, records::medium::r134a, records::medium::r717}) {
    SCOPED_TRACE(code);
    Status status = 0;
    set_up_fluid(code, status);
    ASSERT_EQ(status, 0);
    // Gas superheated by 5 K minus liquid at its own temperature. Taking the difference within one
    // model cancels its zero point of enthalpy, which the two models need not share.
    const auto effect = [](Int model, Real evaporating, Real liquid) {
      Status found[3] = {}, reason = 0;
      const Real pressure = saturation_pressure(model, evaporating, found[0], reason);
      const Real result = vapour_enthalpy(model, pressure, evaporating + 5, found[1]) -
                          liquid_enthalpy(model, liquid, found[2], reason);
      for (const Status one : found) EXPECT_EQ(one, 0);
      return result;
    };
    for (const auto& [evaporating, liquid] : {std::pair{-30, 30}, {-10, 35}, {5, 45}}) {
      const Real reference = effect(by_reference_equations, Real(evaporating), Real(liquid));
      // Half a per cent of the reference: an effect of 150 may be off by 0.75.
      EXPECT_NEAR(effect(code, Real(evaporating), Real(liquid)), reference, 0.005 * reference) << evaporating;
    }
  }
}

}  // namespace
}  // namespace refrig
