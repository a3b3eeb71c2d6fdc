/*
 * Computes units on screw compressors of the families NRV, NR1, KLR and KLM and checks the results
 * against given figures and against the heat balance. `job` turns the "screw" job into one for
 * another model; the tests then change its conditions and compute it. Each computation overwrites
 * the shared stage records, so a figure needed later is copied first.
 */
#include "tests/slot_messages.h"
#include "tests/unit/unit_job.h"

// Units around the screws that the second brand's program rates.

namespace {

class SecondBrand : public UnitTest {
 protected:
  static UnitJob job(const char* name, const char* type, const char* length) {
    UnitJob job("screw");
    job.set("H", "name", name).set("H", "type", type).set("H", "length", length);
    return job.set("H", "motor_capacity", 250);
  }
  // A reference to the shared record, so it shows the latest computation without being fetched
  // again.
  const records::StageCycleRecord& cycle = records::stage_data.cycle.high;
};

}  // namespace

TEST_F(SecondBrand, gives_the_figures_of_a_hand_calculation) {
  const auto expect = [](std::initializer_list<std::tuple<const char*, Real, double, double>> figures) {
    // The tolerance is a share of the expected figure: 0.01 of 735.4 allows about 7.4 either way.
    for (const auto& [about, value, expected, share] : figures) EXPECT_NEAR(value, expected, share * expected) << about;
  };
  ASSERT_EQ(compute(job("NRV", "193", "L")), 0) << messages("ERROR");
  expect({{"capacity", high().cooling_capacity, 735.4, 0.01},
          {"power", high().shaft_power, 192.7, 0.01},
          {"flow", cycle.total_flow, 0.6638, 0.01},
          {"volumetric", cycle.volumetric_efficiency, 0.908, 0.01},
          {"isentropic", cycle.isentropic_efficiency, 0.786, 0.01}});

  UnitJob injected = job("NRV", "151", "L").set("", "refrigerant_designation", "R22");
  injected.set("H", "evaporating_temperature", -25).set("H", "condensing_temperature", 45);
  ASSERT_EQ(compute(injected.set("H", "oil_cooling_mode", "1").set("H", "oil_cooler_select", "1")), 0)
      << messages("ERROR");
  // The two flows differ by the liquid injected to cool the oil: 1.693 - 1.392 = 0.301, over a
  // fifth of the suction flow.
  expect({{"capacity", high().cooling_capacity, 201.8, 0.01},
          {"power", high().shaft_power, 117.2, 0.01},
          {"suction flow", cycle.mass_flow, 1.392, 0.01},
          {"with the injected liquid", cycle.total_flow, 1.693, 0.01},
          {"heat of the oil", high().oil_cooler_capacity, 56.7, 0.02}});
}

TEST_F(SecondBrand, every_family_gains_by_an_economizer_and_balances) {
  const struct {
    const char *name, *type, *length, *refrigerant;
  } cases[] = {{"NRV", "120", "M", "R717"}, {"NRV", "151", "S", "R22"},  {"NRV", "193", "S", "R404A"},
               {"NRV", "233", "L", "R507"}, {"NRV", "283", "X", "R717"}, {"NRV", "355", "E", "R22"},
               {"NR1", "283", "S", "R717"}, {"KLR", "58", " ", "R717"},  {"KLM", "177", " ", "R22"}};
  for (const auto& c : cases) {
    SCOPED_TRACE(std::string(c.name) + c.type + c.length + " " + c.refrigerant);
    UnitJob unit = job(c.name, c.type, c.length).set("", "refrigerant_designation", c.refrigerant);
    ASSERT_EQ(compute(unit.set("H", "evaporating_temperature", -30)), 0) << messages("ERROR");
    // Copied, since the computation with the economizer writes to the same record.
    const Real plain = high().cooling_capacity;
    ASSERT_GT(plain, 0) << messages("ERROR");
    ASSERT_EQ(compute(unit.set("H", "economizer_mode", "2").set("H", "economizer_approach", 5)), 0);
    EXPECT_EQ(messages("ERROR"), "");
    EXPECT_GT(high().cooling_capacity, 1.08 * plain);
    // The gain in cooling must be the economizer's own duty: if 100 kW rise to 120 kW, it has to
    // be 18 to 22 kW.
    EXPECT_NEAR(high().economizer_capacity, high().cooling_capacity - plain, 0.02 * plain);
    // The condenser duty counts the heat of the oil along with that of the gas, so the two are
    // added before the comparison.
    const Real gas_heat = cycle.total_flow * (cycle.discharge_enthalpy - cycle.liquid_enthalpy);
    EXPECT_NEAR(gas_heat + high().oil_cooler_capacity, high().condenser_duty, 0.02 * high().condenser_duty);
  }
}
