/*
 * Checks the rating of one ammonia screw compressor, plain and with an economizer, against
 * hand-calculated figures. A test picks the machine with choose(), runs rate() and then reads the
 * shared `stage` and `cycle` records, which the base class resets before each test.
 */
#include "screw/stage_rating.h"

#include "tests/screw/screw_stage.h"

using records::MessageKind;

namespace {

class StageRating : public ScrewStage {
 protected:
  struct Figure {
    const char* about;
    Real value;
    double expected;
  };
  /// Figures of a hand calculation, within 0.5 %.
  static void expect(std::initializer_list<Figure> figures) {
    // The tolerance is a share of the expected value, so an expected zero would demand an exact
    // match.
    for (const auto& f : figures) EXPECT_NEAR(f.value, f.expected, 0.005 * f.expected) << f.about;
  }
};

}  // namespace

// The COP is 407.9 / 109.6 = 3.72. The oil cooler's 61.7 kW are part of the 517.5 kW for the
// condenser and not an addition, since boiling refrigerant takes them there.
TEST_F(StageRating, gives_the_known_figures_of_an_ammonia_compressor) {
  choose("NRV", "163H");
  ASSERT_EQ(rate(), 0) << errors();
  expect({{"capacity", stage.cooling_capacity, 407.9},
          {"power", stage.shaft_power, 109.6},
          {"COP", stage.cop, 3.721},
          {"oil cooler", stage.oil_cooler_capacity, 61.7},
          {"oil cooler at minimum load", stage.oil_cooler_capacity_min_load, 41.5},
          {"heat to the condenser", stage.condenser_duty, 517.5},
          {"flow to the condenser", cycle.total_flow, 0.3679},
          {"flow at minimum load", cycle.mass_flow_min_load, 0.0552},
          {"capacity at minimum load", stage.cooling_capacity_min_load, 61.2},
          {"power at minimum load", stage.shaft_power_min_load, 47.7},
          {"swept volume flow", cycle.swept_volume_flow, 0.17795},
          {"volumetric efficiency", cycle.volumetric_efficiency, 0.8841},
          {"isentropic efficiency", cycle.isentropic_efficiency, 0.7661},
          {"oil flow", stage.oil_flow, 1.736e-3}});
  EXPECT_NEAR(cycle.discharge_temperature, 70.0, 0.5);
  EXPECT_EQ(stage.oil_inlet_temperature, 50);
  EXPECT_EQ(stage.minimum_load, 15);
}

// Capacity and power add up to the condenser's heat, 461.0 + 119.1 = 580.1 kW. The gain compares
// the COP with that of the plain compressor, 3.871 / 3.721 = 1.040, and the 0.0477 kg/s of flash
// gas come on top of the plain flow of 0.3679 kg/s.
TEST_F(StageRating, adds_an_economizer) {
  choose("NRV", "163H");
  stage.economizer_mode = 1;
  ASSERT_EQ(rate(), 0) << errors();
  expect({{"capacity", stage.cooling_capacity, 461.0},
          {"power", stage.shaft_power, 119.1},
          {"COP", stage.cop, 3.871},
          {"oil cooler", stage.oil_cooler_capacity, 64.2},
          {"oil cooler at minimum load", stage.oil_cooler_capacity_min_load, 41.1},
          {"heat to the condenser", stage.condenser_duty, 580.1},
          {"flow to the condenser", cycle.total_flow, 0.4156},
          {"power at minimum load", stage.shaft_power_min_load, 48.2},
          {"vessel pressure", cycle.economizer_pressure, 461165},
          {"flash gas", stage.economizer_port_flow, 0.0477},
          {"subcooling", stage.economizer_capacity, 53.1},
          {"gain", stage.economizer_cop_factor, 1.040},
          {"oil density", stage.oil_density, 853.6},
          {"oil heat capacity", stage.oil_heat_capacity, 2.084},
          {"discharge enthalpy", cycle.discharge_enthalpy, 1894.3},
          {"discharge volume", cycle.discharge_volume, 0.1138}});
  EXPECT_NEAR(stage.economizer_temperature, 1.92, 0.1);
  EXPECT_NEAR(cycle.discharge_temperature, 70.8, 0.5);
  EXPECT_NEAR(cycle.discharge_temperature_min_load, 63.3, 0.5);
}
