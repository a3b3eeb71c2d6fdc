/*
 * Tests the corrections, efficiency curves and oil balances from which a screw compressor rating
 * is put together. Typically a function returns or fills in its result and reports a status, so
 * the tests look at both, for good input and for refused input. Part of the input travels through
 * shared records: the cycle state, the medium slot and the selected refrigerant have to be written
 * before the call that depends on them. The fixture supplies cycle states by running the cycle
 * calculation and copying its result out of the shared record.
 */
#include <cmath>

#include "models/type_codes.h"
#include "records/cycle_state.h"
#include "records/medium_codes.h"
#include "records/medium_slots.h"
#include "refrig/properties/cycle_properties.h"
#include "screw/common/standard_corrections.h"
#include "screw/curves/curves_type_15.h"
#include "screw/curves/curves_type_34_to_43.h"
#include "screw/curves/curves_type_7_to_17.h"
#include "screw/oil/oil_heat_balance.h"
#include "screw/oil/oil_viscosity.h"
#include "screw/rating/injection_port.h"
#include "tests/screw/screw_stage.h"
#include "tests/slot_messages.h"

using namespace screw;
using records::MessageKind;

namespace {

class ScrewCorrections : public ScrewStage {
 protected:
  /// Ammonia or R22 at the temperatures of the curves.
  static CurveStates states(Int medium, Real te, Real tc) {
    // The liquid is taken 2 K below condensing and the suction gas 5 K above evaporating: -10/35
    // °C gives liquid at 33 °C and gas at -5 °C.
    Real limit = 0;
    Status status = 0;
    refrig::compute_cycle_properties(
        medium, {.mode = refrig::CycleMode::everything, .te = te, .tc = tc, .liquid = tc - 2, .suction = te + 5}, limit,
        status);
    // The calculation leaves its result in one global record that the next call overwrites.
    // Copying the fields into a CurveStates lets a test hold the states of two refrigerants at
    // once.
    const auto& v = records::cycle_state.value;
    CurveStates at;
    at.medium = medium;
    at.te = te;
    at.tc = tc;
    at.suction_pressure = v.suction_pressure;
    at.discharge_pressure = v.discharge_pressure;
    at.suction_volume = v.suction_volume;
    at.isentropic_rise = v.isentropic_enthalpy - v.suction_enthalpy;
    return at;
  }
};

}  // namespace

TEST_F(ScrewCorrections, weigh_a_volume_ratio_against_the_best) {
  // The ratio goes in by reference because the function may change it, and the status starts at 0
  // for each call, so no result leans on the one before.
  const auto factor = [](Int type_code, Real& ratio, Real pressure_ratio, Real exponent, Status expected) {
    Status status = 0;
    const Real found = find_volume_ratio_factor(type_code, 1, ratio, pressure_ratio, exponent, status);
    EXPECT_EQ(status, expected);
    return found;
  };
  // With exponent 1.3 this is 3^0.769 = 2.328, the volume ratio at which the built-in compression
  // ends at pressure ratio 3, so the factor has to be 1.
  Real ratio = std::pow(3.0f, 1 / 1.3f);  // the gas leaves at just the discharge pressure
  EXPECT_NEAR(factor(12, ratio, 3, 1.3f, 0), 1, 1e-6);
  // 1.3/0.3·(3^(0.3/1.3) - 1) = 1.2504 against (2.6^0.3 - 1.3)/0.3 + 3/2.6 = 1.2604
  ratio = 2.6f;
  EXPECT_NEAR(factor(12, ratio, 3, 1.3f, 0), 0.9921, 0.0001);
  // Type 33 cuts a ratio of 6 back to 4.8 and writes it into the caller's variable. The next call
  // therefore starts from 4.8.
  ratio = 6;
  factor(33, ratio, 8, 1.3f, 0);
  EXPECT_EQ(ratio, 4.8f);
  EXPECT_EQ(factor(7, ratio, 3, 1.3f, 1), 1);
  // An exponent of 1 would make the divisor (exponent - 1) of the formula above zero, so it is
  // refused with status 2 and the neutral factor 1.
  EXPECT_EQ(factor(12, ratio, 3, 1, 2), 1);
}

// Power does not fall in step with load: half load still takes about 60.5 per cent and no load
// more than 30. The grid model answers a load above 100, or a second argument of 0.9, with full
// power and status 1.
TEST_F(ScrewCorrections, know_the_power_of_an_unloaded_machine) {
  Status status = 0;
  EXPECT_EQ(curve_model_part_load_power(100, 4, status), 100);
  EXPECT_NEAR(curve_model_part_load_power(50, 4, status), 60.4957, 0.001);
  EXPECT_GT(curve_model_part_load_power(0, 4, status), 30);
  EXPECT_EQ(status, 0);
  EXPECT_EQ(grid_model_part_load_power(110, 4, status), 100);
  EXPECT_EQ(status, 1);
  EXPECT_EQ(grid_model_part_load_power(50, 0.9f, status), 100);
  EXPECT_EQ(status, 1);
}

TEST_F(ScrewCorrections, size_the_oil_flow) {
  struct Case {
    const char* about;
    Real flow, expected;  // m³/s
    Status status;
  };
  Status s[5];
  // The functions run while this table is being built, and each writes to its own element of s, so
  // s[i] belongs to cases[i]. The elements start without a value, so a status of 0 must have been
  // written by the call. Statuses 1 and 2 still come with a usable flow: 0.003 for an unknown
  // length, 0.0008 where the least flow applies.
  const Case cases[] = {
      {"202, R717, 10 bar", find_nrv_202_oil_flow(10e5f, 50, 21, s[0]), 0.0021170f, 0},
      {"202, R22, 10 bar", find_nrv_202_oil_flow(10e5f, 50, 6, s[1]), 0.0016239f, 0},
      {"202, R22, 1 bar: the least flow", find_nrv_202_oil_flow(1e5f, 60, 6, s[2]), 0.0008f, 2},
      {"330L, R717, 10 bar", find_nrv_330_oil_flow(2, 10e5f, 50, 21, s[3]), 0.00375f, 0},
      {"330, no such length", find_nrv_330_oil_flow(4, 10e5f, 50, 21, s[4]), 0.003f, 1},
  };
  for (int i = 0; i < 5; ++i) {
    EXPECT_NEAR(cases[i].flow, cases[i].expected, 1e-6) << cases[i].about;
    EXPECT_EQ(s[i], cases[i].status) << cases[i].about;
  }
}

TEST_F(ScrewCorrections, go_by_the_components_of_a_hydrocarbon_mixture) {
  const struct {
    Int component;
    Real percent;  // the rest is of a component that no rule names
    double volumetric, power;
  } cases[] = {{3, 75, 0.79, 101}, {8, 70, 0.79, 103}, {5, 95, 0.80, 100}};
  // The current slot is counted from 1 but the array from 0, so slot 1 is element 0.
  records::medium_slots.current_slot = 1;
  auto& slot = records::medium_slots.slot[0];
  slot.component_count = 2;
  // Component 1 is the filler that takes the rest of the mass and triggers no correction.
  slot.component[1] = 1;
  for (const auto& c : cases) {
    slot.component[0] = c.component;
    slot.mass_percent[0] = c.percent;
    slot.mass_percent[1] = 100 - c.percent;
    // Both values are corrected in place, so they start afresh in each round: component 3 turns
    // 0.8 and 100 into 0.79 and 101, while component 5 changes neither.
    double volumetric = 0.8, power = 100;
    correct_for_mixture(records::medium::lpg_mixture, 4, 35, volumetric, power);
    EXPECT_NEAR(volumetric, c.volumetric, 1e-9) << c.component;
    EXPECT_NEAR(power, c.power, 1e-9) << c.component;
    EXPECT_EQ(mixture_class(), 1) << c.component;
  }
  // Component 5 is still in the slot from the last round. At 69 per cent it no longer gives class
  // 1, whereas component 8 did so at 70.
  slot.mass_percent[0] = 69;
  EXPECT_EQ(mixture_class(), 2);
}

TEST_F(ScrewCorrections, read_the_efficiency_curves) {
  const CurveStates ammonia = states(21, -10, 35), r22 = states(6, -10, 35);
  // 2950 revolutions per minute, here as 49.17 per second.
  constexpr Real reference_speed = 2950 / 60.0f;
  Efficiencies found;
  // ASSERT rather than EXPECT, because after a failure found could still hold the numbers of an
  // earlier call.
  ASSERT_EQ(find_type_7_to_17_efficiencies(7, "163", 1, reference_speed, false, ammonia, found), 0);
  EXPECT_NEAR(found.isentropic, 0.756, 0.002);
  EXPECT_NEAR(found.volumetric, 0.8994 - 3.657 * 0.00906, 0.002);  // half way between 30 and 40 °C
  ASSERT_EQ(find_type_7_to_17_efficiencies(7, "163", 1, reference_speed, false, r22, found), 0);
  EXPECT_NEAR(found.isentropic, 0.724, 0.002);
  ASSERT_EQ(find_type_15_efficiencies(1, reference_speed, 6.942, false, ammonia, found), 0);
  EXPECT_NEAR(found.isentropic, 0.75, 0.05);
  Efficiencies injected;
  // The same call as before but for the flag, so the ratios of the two results show the effect of
  // injection alone: 0.99 on the volumetric efficiency and, at 35 °C condensing, 0.9735/1.02 =
  // 0.954 on the isentropic one.
  ASSERT_EQ(find_type_15_efficiencies(1, reference_speed, 6.942, true, ammonia, injected), 0);
  EXPECT_NEAR(injected.volumetric / found.volumetric, 0.99, 0.001);
  EXPECT_NEAR(injected.isentropic / found.isentropic, (0.985 - 0.0003 * 35 - 0.001) / 1.02, 0.001);

  // What has no curves says so.
  EXPECT_EQ(find_type_15_efficiencies(3, reference_speed, 6.942, false, ammonia, found), rated::unknown_compressor);
  EXPECT_EQ(find_type_15_efficiencies(1, reference_speed, 6.942, false, states(14, -10, 35), found),
            rated::wrong_refrigerant);
  EXPECT_EQ(find_type_7_to_17_efficiencies(13, "163", 1, reference_speed, false, r22, found),
            rated::unknown_compressor);
  EXPECT_EQ(find_type_34_to_43_efficiencies(33, reference_speed, false, ammonia, found), rated::unknown_compressor);
}

TEST_F(ScrewCorrections, find_the_ports_in_the_casing) {
  struct Case {
    const char* about;
    CasingPort port;
    const char *family, *number, *length;
    char letter;
    Real ratio;
    Status status;
  };
  // The letter picks the high or low port, and the family matches in small letters too. Status 1
  // covers two outcomes that the ratio tells apart: 1 for a port that closes too early, 0 where
  // there is none.
  constexpr Case cases[] = {
      {"high port", CasingPort::injection, "NRV", "120", "S", 'H', 3.48f, 0},
      {"low port", CasingPort::injection, "nrv", "120", "S", 'L', 1.9f, 0},
      {"economizer port", CasingPort::economizer, "NR2", "163", "H", 'H', 1.235f, 0},
      {"closed too early", CasingPort::economizer, "NRV", "250", "S", 'H', 1, 1},
      {"none", CasingPort::economizer, "KRA", "236", "H", 'H', 0, 1},
  };
  for (const Case& c : cases) {
    Status status = 0;
    EXPECT_EQ(find_port_volume_ratio(c.port, c.family, c.number, c.length, c.letter, 21, status), c.ratio) << c.about;
    EXPECT_EQ(status, c.status) << c.about;
  }
}

TEST_F(ScrewCorrections, balance_gas_and_oil) {
  // The returned copy is not needed. The call is made to fill the shared cycle record with ammonia
  // at -10/35 °C before the heat balance runs.
  states(21, -10, 35);
  const CompressorFlows now = {0.3679f, 0, 109.6f};
  struct Case {
    const char* about;
    OilCooling cooling;
    Real oil_flow, oil_inlet;
    Real discharge, duty, oil_back;
  };
  // Adiabatic gas would leave with 1761.9 + 109.6/0.3679 = 2059.8 kJ/kg, at 134 °C.
  constexpr Case cases[] = {
      {"oil cooler", OilCooling::water, 1.736e-3f, 50, 70.0f, 61.7f, 50},
      {"hardly any oil", OilCooling::water, 1e-7f, 150, 134, 0, 150},
      {"injection, oil colder than the condenser", OilCooling::injection, 1.736e-3f, 20, 36, 98.9f, 36},
      {"injection", OilCooling::injection, 1.736e-3f, 65, 65, 66.6f, 65},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(c.about);
    // Built anew in each round because the balance writes the oil's inlet temperature back into
    // it.
    OilStream oil = {c.cooling, c.oil_flow, c.oil_inlet, 853.6f, 2.084f};
    DischargePoint discharge, at_minimum;
    Status status = 0;
    find_discharge_temperature(35, 0, now, now, oil, discharge, at_minimum, status);
    ASSERT_EQ(status, 0) << errors();
    EXPECT_NEAR(discharge.temperature, c.discharge, 0.5);
    EXPECT_NEAR(discharge.oil_cooler_duty, c.duty, 0.7);
    EXPECT_NEAR(oil.inlet_temperature, c.oil_back, 0.01);
  }
  OilStream none;
  DischargePoint discharge, at_minimum;
  Status status = 0;
  find_discharge_temperature(35, 0, now, now, none, discharge, at_minimum, status);
  EXPECT_EQ(status, 1);
  EXPECT_TRUE(high_stage_messages.has(message::stage::no_oil));
}

TEST_F(ScrewCorrections, watch_the_oil) {
  struct Case {
    const char* about;
    Int medium, oil, type_code;
    Real oil_temperature;
    Int warning;  // 0: none
    Real limit;
    Status status;
  };
  constexpr Case cases[] = {
      {"as it should be", 21, 351, 35, 50, 0, 0, 0},
      {"too hot and thin", 21, 351, 35, 95, 5, 20, 0},
      {"the same where the speed allows it", 21, 351, 38, 95, 0, 0, 0},
      {"too cold", 21, 351, 35, 15, 6, 20, 0},
      {"data of the user's own", 21, 999, 35, 15, 0, 0, 0},
      {"no such oil", 21, 400, 35, 50, 1, 0, 1},
      {"no refrigerant", 0, 351, 35, 50, 2, 0, 1},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(c.about);
    // Run again for each case, so that it starts from the fixture's state and not from what the
    // former case left.
    SetUp();
    // The refrigerant is not part of OilState; the check takes it from this record.
    records::refrigerant_selection.code = c.medium;
    OilState oil = {.type_code = c.type_code,
                    .speed = 50,
                    .oil_number = c.oil,
                    .solution_temperature = 70,
                    .saturation_temperature = 35,
                    .oil_temperature = c.oil_temperature};
    Status status = 0;
    check_oil_viscosity(OilCheck::full, oil, status);
    EXPECT_EQ(status, c.status);
    EXPECT_EQ(oil.limit_value, c.limit);
    // Looks for the other warnings too, so a case fails if a second one appears; 0 matches none of
    // the numbers. Warnings 5 and 6 leave the status at 0, while 1 and 2 come with status 1.
    for (const Int warning : {1, 2, 4, 5, 6}) EXPECT_EQ(has(MessageKind::warning, warning), warning == c.warning);
  }
  Status status = 0;
  EXPECT_NEAR(find_minimum_oil_viscosity(38, 50, status), 7.62e-6, 1e-8);
  find_minimum_oil_viscosity(39, 200, status);
  EXPECT_EQ(status, 2);
}

TEST_F(ScrewCorrections, thin_the_oil_with_refrigerant) {
  records::refrigerant_selection.code = 14;
  OilState oil = {.type_code = models::type::nrv_163,
                  .speed = 50,
                  .oil_number = 362,
                  .solution_temperature = 70,
                  .saturation_temperature = 40,
                  .oil_temperature = 55};
  Status status = 0;
  check_oil_viscosity(OilCheck::full, oil, status);
  ASSERT_EQ(status, 0);
  EXPECT_GT(oil.concentration, 60);
  EXPECT_LT(oil.concentration, 95);
  // The concentration leads back to the saturation temperature.
  oil.saturation_temperature = 0;
  check_oil_viscosity(OilCheck::solution_of_concentration, oil, status);
  EXPECT_NEAR(oil.saturation_temperature, 40, 0.2);
}
