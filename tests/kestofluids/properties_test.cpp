/*
 * Compares the property functions with table values and with each other: superheated vapour, gas
 * close to its dew point, wet mixtures, and the dispatcher that fills a FluidRecord. Functions
 * without an index work on the refrigerant selected last, so the tests call select_refrigerant
 * before them. A refusal comes back as a status and leaves a title in the shared list titles,
 * which is compared as a whole, so an unexpected box fails the test too.
 */
#include "kestofluids/fluid_dispatch.h"
#include "kestofluids/ruroduru_files.h"
#include "kestofluids/ruroduru_properties.h"
#include "kestofluids/ruroduru_saturation.h"
#include "kestofluids/ruroduru_transport.h"
#include "tests/kestofluids/boxes.h"

namespace kestofluids {
namespace {

using namespace refrigerant;
using Properties = test::WithBoxes;

TEST_F(Properties, VapourSetsAreThoseOfTheTables) {
  const struct {
    const char* about;
    Int index;
    double celsius, bar, cp, viscosity, conductivity, speed_of_sound, z;
  } cases[] = {{"dilute", r134a, 25, 1, 0.851, 0.0118, 0.0134, 161.4, 0.980},
               {"dense, not polar", r744, 100, 50, 1.14, 0.0194, 0.0267, 283, 0.880},
               {"dense, polar", r717, 100, 10, 2.45, 0.0129, 0.0345, 472, 0.954}};
  for (const auto& one : cases) {
    SCOPED_TRACE(one.about);
    VapourProperties vapour;
    ASSERT_EQ(metric_superheated_properties(one.index, one.celsius, one.bar, vapour), 0);
    EXPECT_NEAR(vapour.cp, one.cp, 0.03 * one.cp);
    EXPECT_NEAR(vapour.viscosity, one.viscosity, 0.05 * one.viscosity);
    EXPECT_NEAR(vapour.conductivity, one.conductivity, 0.07 * one.conductivity);
    EXPECT_NEAR(vapour.speed_of_sound, one.speed_of_sound, 0.01 * one.speed_of_sound);
    EXPECT_NEAR(vapour.z, one.z, 0.01);
    // Schultz's functions follow from the others: the isentropic exponent is k/Y, and cp - cv = R Z (1 + X)²/Y.
    const double R = 8.314472 / (one.index == r134a ? 102.03 : one.index == r744 ? 44.01 : 17.03);
    // R is in kJ/(kg K), so the factor 1000 gives pv in J/kg, the unit of a squared speed. For
    // r134a this is about 1000 * 0.0815 * 0.98 * 298.15 = 23 800, and 161.4² / 23 800 = 1.09 is
    // the isentropic exponent.
    const double pv = 1000 * R * vapour.z * (one.celsius + 273.15);
    EXPECT_NEAR(vapour.cp_cv / vapour.y, vapour.speed_of_sound * vapour.speed_of_sound / pv, 0.003);
    EXPECT_NEAR(vapour.cp - vapour.cp / vapour.cp_cv, R * vapour.z * (1 + vapour.x) * (1 + vapour.x) / vapour.y, 0.001);
  }
}

TEST_F(Properties, NearItsDewPointAGasHasTheValuesOfTheVapour) {
  ASSERT_EQ(select_refrigerant(r22), 0);
  const double dew = saturation_temperature(100);
  // At 9 °F above the dew point the gas still takes the vapour's value, while at 11 °F it is
  // tested against the dilute gas, so the change-over has to stay between the two.
  EXPECT_EQ(gas_viscosity(100, dew + 9), vapour_viscosity(dew + 9));
  EXPECT_EQ(gas_conductivity(100, dew + 9), vapour_conductivity(dew + 9));
  EXPECT_GT(gas_viscosity(100, dew + 11), dilute_gas_viscosity(dew + 11));
  EXPECT_EQ(gas_viscosity(14.696f, 0), dilute_gas_viscosity(0));

  VapourProperties vapour;
  // A little rounding in the dew temperature is forgiven: 0.005 °F below it passes, 0.02 °F below
  // it is refused and accounts for the one box expected at the end.
  EXPECT_EQ(superheated_properties(r22, dew - 0.02, 100, vapour), below_dew_point);
  EXPECT_EQ(vapour.cp, 0);
  EXPECT_EQ(superheated_properties(r22, dew - 0.005, 100, vapour), 0);
  EXPECT_EQ(titles, Titles{"Problem encountered in RefPhysProp_SuperHeat"});
}

TEST_F(Properties, AWetMixtureCarriesSoundMoreSlowlyTheWetterItIs) {
  ASSERT_EQ(select_refrigerant(r717), 0);
  const Saturation phases = saturation_at(14);
  VapourProperties dew;
  ASSERT_EQ(dew_point_properties(r717, 14, dew), 0);
  // Even at quality 1 the mixture's value lies about 7 % below that of the dry vapour, because in
  // a mixture at equilibrium a pressure wave also evaporates or condenses some of the fluid.
  EXPECT_NEAR(two_phase_speed_of_sound(14, phases.entropy(1)) / dew.speed_of_sound, 0.93, 0.03);
  EXPECT_LT(two_phase_speed_of_sound(14, phases.entropy(0.1)), 0.3 * dew.speed_of_sound);
  // The quality is not clamped to 1: an entropy beyond the dew point gives the extrapolated 1.2.
  EXPECT_NEAR(quality_of_ts(14, phases.entropy(1.2)), 1.2, 1e-9);
  EXPECT_NEAR(quality_of_ph(saturation_pressure(14), phases.enthalpy(0.4)), 0.4, 1e-5);
}

TEST_F(Properties, TheDispatchAddsTheSetOfTheStateAndReportsTheFirstFailure) {
  FluidRecord fluid;
  fluid.refrigerant = r717;
  ExtendedState& state = fluid.state;
  state.t = 32;
  ASSERT_EQ(complete_record(fluid, Given::bubble_t), 0);
  EXPECT_NEAR(state.cp, 1.10, 0.01);
  EXPECT_NEAR(state.viscosity, 0.45, 0.05);
  EXPECT_EQ(state.cv, 0) << "no ratio of the heat capacities yet";
  ASSERT_EQ(complete_record(fluid, Given::dew_t), 0);
  EXPECT_NEAR(state.speed_of_sound, 1316, 10);
  EXPECT_NEAR(state.cp / state.cv, 1.39, 0.02);

  // The pressure is still that of the dew point at 32 °F, left by the call before, so 0 °F lies
  // below the dew temperature.
  state.t = 0;
  EXPECT_EQ(complete_record(fluid, Given::gas_tp), state_status::not_superheated);
  titles.clear();
  fluid.library = 2;
  EXPECT_EQ(complete_record(fluid, Given::dew_t), unknown_library);
  // The inner function reports first and its caller second, so the order of the titles matters.
  EXPECT_EQ(titles, (Titles{"Message from FluidProp", "Message from FluidProp_All"}));
}

}  // namespace
}  // namespace kestofluids
