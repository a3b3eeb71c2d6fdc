/*
 * Checks the flow in the tubes for constructions 1 to 9, which rate_tube_side tells apart by
 * construction_code, among them dry expansion, circulation, condensation and a secondary medium. A
 * test takes the pass, duty and ammonia states of the fixture, changes what it needs and compares
 * the coefficient, temperature change and status written back. Correlations recomputed here and
 * numbers worked by hand are the yardstick. Enthalpies are in kJ/kg and capacities in kW, so
 * factors of 1000 appear where a formula needs J or W.
 */
#include "exchanger/two_phase/tube_side.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>

#include "exchanger/catalogue/model_loading.h"
#include "exchanger/phase_change/expansion_in_tubes.h"
#include "exchanger/phase_change/oil_film.h"
#include "exchanger/phase_change/tube_condensation.h"
#include "exchanger/run_state.h"
#include "records/instances.h"
#include "tests/slot_messages.h"

using namespace exchanger;

namespace {

constexpr Int r134a = 14, r717 = 21, r404a = 61, water = 200;

/// Ammonia that evaporates at 0 °C, from liquid of 30 °C to gas of 5 °C (values of the IIR tables, rounded).
records::CycleValues ammonia() {
  records::CycleValues states;
  states.evaporating_pressure = 429400;
  states.evaporating_liquid_volume = 1.566e-3f;
  states.evaporating_vapour_volume = 0.2893f;
  // The enthalpies must fit together: 1462.2 - 200 is the latent heat, and liquid of 341.8 kJ/kg
  // enters with a quality of (341.8 - 200) / 1262.2 = 0.1123, which tests below use as a number.
  states.evaporating_liquid_enthalpy = 200;
  states.evaporating_vapour_enthalpy = 1462.2f;
  states.latent_heat = 1262.2f;
  states.evaporating_liquid_heat_capacity = 4.617f;
  states.evaporating_liquid_conductivity = 0.5592f;
  states.evaporating_liquid_viscosity = 1.701e-4f;
  states.liquid_enthalpy = 341.8f;
  states.suction_enthalpy = 1474;
  states.suction_volume = 0.297f;
  states.suction_viscosity = 9.06e-6f;
  states.suction_heat_capacity = 2.68f;
  states.suction_conductivity = 0.0225f;
  // 1132.2 kJ/kg, so the 226.4 kW of the fixture stand for 0.2 kg/s.
  states.refrigerating_effect = states.suction_enthalpy - states.liquid_enthalpy;
  states.saturation_slope = 6.35e-5f;
  return states;
}

/// 235 steel tubes in four passes.
Apparatus evaporator(Int model) {
  Apparatus apparatus;
  auto& [definition, tube, geometry] = apparatus;
  definition.construction_code = model;
  definition.passes = 4;
  definition.tube_length = 3;
  definition.liquid_nozzle_diameter = definition.tube_inlet_diameter = 0.1f;
  // Sets all passes to 58 tubes; the fourth then gets 61, as 3 · 58 + 61 = 235.
  for (Real& tubes : definition.pass_tubes) tubes = 58;
  definition.pass_tubes[3] = 61;
  tube.tube_type = 2;
  tube.outer_diameter = tube.root_diameter = 0.02f;
  tube.inner_diameter = 0.016f;
  tube.flow_section = Real(M_PI / 4 * 0.016 * 0.016);
  // Outer to inner surface, 0.02 / 0.016. Coefficients of the tube side refer to the inner one, so
  // a heat flux per outer area is multiplied by it.
  tube.area_ratio = 1.25f;
  tube.wall_thickness = 0.002f;
  tube.wall_conductivity = 50;
  geometry.tube_count = 235;
  // Shorter than the 3 m of tube_length; the transfer area of 43.4 m² is 235 · π · 0.02 · 2.94.
  geometry.pass_length = 2.94f;
  geometry.tube_section = 235 * tube.flow_section / 4;
  geometry.transfer_area = 43.4f;
  return apparatus;
}

class TubeSide : public testing::Test {
 protected:
  // Ratings use global records and state remembered from earlier runs, so both are emptied before
  // each test.
  void SetUp() override {
    records::reset_records();
    forget_run_state();
    pass.refrigerant = r717;
    pass.states = ammonia();
    pass.wall = {1000, 1.4e-3f};
    pass.message_slot = records::message_slot::evaporator;
    duty.medium = water;
    duty.capacity = 226.4f;
    duty.inlet_temperature = 12;
    duty.outlet_temperature = 7;
    duty.mean_temperature = 9.5f;
    duty.wall_temperature = 5;
    duty.density = 999.7f;
    duty.heat_capacity = 4.19f;
    duty.viscosity = 1.3e-3f;
    duty.conductivity = 0.58f;
    duty.fouling = 1e-4f;
    duty.shell_coefficient = 3500;
  }
  Status rate(const Apparatus& apparatus) {
    Status status = -1;
    rate_tube_side(pass, apparatus, duty, resistance, status);
    return status;
  }

  TubeSidePass pass;
  records::TwoPhaseDuty duty;
  TubeSideResistance resistance;
};

/// K. E. Gungor and R. H. S. Winterton, Chem. Eng. Res. Des. 65 (1987) 148, at one quality. `heat_flux` in W/m².
double gungor_winterton(const records::CycleValues& states, double diameter, double mass_flux, double heat_flux,
                        double quality) {
  const double liquid_reynolds = mass_flux * (1 - quality) * diameter / states.evaporating_liquid_viscosity;
  const double prandtl = 1000.0 * states.evaporating_liquid_viscosity * states.evaporating_liquid_heat_capacity /
                         states.evaporating_liquid_conductivity;
  const double liquid = 0.023 * std::pow(liquid_reynolds, 0.8) * std::pow(prandtl, 0.4) *
                        states.evaporating_liquid_conductivity / diameter;
  const double boiling = heat_flux / (mass_flux * states.latent_heat * 1000);
  // Liquid to vapour density, written as the inverse ratio of the volumes, about 185 for the
  // ammonia above.
  const double densities = states.evaporating_vapour_volume / states.evaporating_liquid_volume;
  return liquid * (1 + 3000 * std::pow(boiling, 0.86) +
                   1.12 * std::pow(quality / (1 - quality), 0.75) * std::pow(densities, 0.41));
}

TEST_F(TubeSide, DryExpansionAgreesWithGungorAndWinterton) {
  const Apparatus apparatus = evaporator(7);
  duty.inlet_temperature = 7;  // with these, the surface transfers the capacity
  duty.outlet_temperature = 2;
  ASSERT_EQ(rate(apparatus), 0);
  // 0.2 kg/s pass through a quarter of the 235 tubes: about 16.9 kg/(m² s).
  const double mass_flux = 0.2 * 4 / (235 * apparatus.tube.flow_section);
  // Mean over ten equal steps from the inlet quality 0.112 to 1. The middle of each step is used,
  // the last at 0.956, so 1 - quality never becomes 0 in the divisor.
  double mean = 0;
  for (int i = 0; i < 10; ++i)
    mean += gungor_winterton(pass.states, 0.016, mass_flux, 226400 / 43.4 * 1.25, 0.112 + 0.0888 * (i + 0.5)) / 10;
  EXPECT_NEAR(duty.tube_coefficient, mean, 0.2 * mean);
  EXPECT_NEAR(duty.refrigerant_flow, 0.2, 1e-4);
}

// The correlation was published in US customary units; a step-by-step computation in these gives 5587 W/(m² K).
TEST_F(TubeSide, DryExpansionIntegratesOverTheQuality) {
  const BoilingRefrigerant refrigerant{r717, duty.capacity, 0, pass.states};
  // Resistance outside the boiling film: shell side 1 / 3500, fouling 1e-4 and the wall with 0.002
  // / 50 = 4e-5.
  const ExpansionSurroundings around{1 / 3500.0f + 1e-4f + 4e-5f, 12, 7, 0.1f};
  EXPECT_NEAR(expansion_coefficient(evaporator(7), refrigerant, around, 0.112344f, 40), 5587, 10);
  EXPECT_EQ(expansion_coefficient(evaporator(7), refrigerant, around, 0.112344f, 0), 0) << "no flow";
}

TEST_F(TubeSide, LossOfDryExpansionIsTurnsAccelerationAndFriction) {
  const Real four[] = {58, 58, 58, 61};
  ExpansionPath path{four, 0.2, 0.112344, 2.94, 0.016, M_PI / 4 * 0.016 * 0.016, 1 / 1.566e-3, 1 / 0.2893};
  const double mass_flux = 0.2 * 4 / (235 * path.section), reynolds = mass_flux * 0.016 / 1.701e-4;
  double outlet_velocity = 0;
  // By hand: 82.6 + 67.0 + 1293.6 Pa, 6.35e-5 K/Pa
  EXPECT_NEAR(expansion_temperature_change(path, mass_flux, reynolds, 6.35e-5, outlet_velocity), 0.09164, 1e-4);
  // The last pass has 61 tubes, so 16.31 kg/(m² s) · 0.2893 m³/kg = 4.718 m/s; the mean mass flux
  // would give 4.90.
  EXPECT_NEAR(outlet_velocity, 4.718, 0.002);
  // G² · v at the outlet less that at the inlet: 76.93 - 9.97 Pa, with 58 tubes and the volume of
  // the mixture, 0.0339 m³/kg, at the inlet.
  EXPECT_NEAR(acceleration_loss(path), 66.96, 0.05);

  const Real one[] = {235};
  path.pass_tubes = one;
  const double density = mean_two_phase_density(path);
  const double friction =
      expansion_friction_loss(path, mass_flux, reynolds, density, mean_tube_velocity(path, density));
  // A slope of 1 K/Pa makes the result a pressure loss in Pa, which must then consist of friction
  // and acceleration alone.
  EXPECT_NEAR(expansion_temperature_change(path, mass_flux, reynolds, 1, outlet_velocity),
              friction + acceleration_loss(path), 0.01)
      << "one pass turns nowhere";
}

TEST_F(TubeSide, MeasuredEvaporatorsKnowTheirRefrigerantsAndTheirRange) {
  struct Case {
    const char* about;
    Int medium;
    Real mass_flux, temperature;
    Status status;
    double coefficient;
  };
  constexpr Case cases[] = {
      {"R134a by hand", r134a, 150, 0, 0, 2514.7},
      {"R404A has a factor of its own", r404a, 150, 0, 0, 1.07 * 2514.7},
      {"too slow, with a result", r134a, 59, 0, 3, 1657.8},
      {"-40 °C counts as colder", r134a, 150, -40, 0, 824.6},
      {"-24 °C counts as colder", r134a, 150, -24, 0, 1059.3},
      {"ammonia was not measured", r717, 150, 0, 1, 0},
  };
  for (const Case& c : cases) {
    Status status = -1;
    const Real coefficient = tabulated_expansion_coefficient(c.medium, c.mass_flux, c.temperature, status);
    // Status 3 still returns a coefficient, while status 1 returns 0, where the relative tolerance
    // below demands an exact 0.
    EXPECT_EQ(status, c.status) << c.about;
    EXPECT_NEAR(coefficient, c.coefficient, 0.001 * c.coefficient) << c.about;
  }
  pass.refrigerant = r134a;
  // Chosen backwards to get a mass flux of 25 kg/(m² s), too slow for the measured range; six
  // times as much gives 150, which lies within it.
  duty.capacity = 25 * 1132.2f * 235 * evaporator(5).tube.flow_section / 4;
  EXPECT_EQ(rate(evaporator(5)), 0);
  EXPECT_TRUE(evaporator_messages.has(message::evaporator::mass_flux_outside_range));
  EXPECT_GE(duty.refrigerant_temperature_change, 0) << "no refrigerant gains pressure by flowing slowly";
  duty.capacity *= 6;
  EXPECT_EQ(rate(evaporator(5)), 0);
  EXPECT_FALSE(evaporator_messages.has(message::evaporator::mass_flux_outside_range));
  pass.refrigerant = r717;
  EXPECT_EQ(rate(evaporator(5)), 5);
}

/// B. Pierre, ASHRAE J. 6 (1964) no. 9: mean coefficient with complete evaporation.
double pierre(const records::CycleValues& states, double diameter, double mass_flux, double length) {
  const double reynolds = mass_flux * diameter / states.evaporating_liquid_viscosity;
  // Load factor without dimension: J/kg divided by g and the whole path, for 4 · 2.94 = 11.76 m
  // about 9800.
  const double boiling = states.refrigerating_effect * 1000 / 9.81 / length;
  return 0.0082 * std::pow(reynolds * reynolds * boiling, 0.4) * states.evaporating_liquid_conductivity / diameter;
}

TEST_F(TubeSide, BoilingAgreesWithPierre) {
  Apparatus apparatus = evaporator(2);
  auto& tube = apparatus.tube;
  tube.inner_fin_height = 0.0015f;
  tube.inner_fin_thickness = 0.0005f;
  tube.inner_fin_conductivity = 380;
  tube.inner_fin_share = 0.5f;
  duty.capacity *= 2;
  const double mass_flux = 0.4 * 4 / (235 * tube.flow_section);
  const double expected = pierre(pass.states, 0.016, mass_flux, 4 * 2.94);
  for (const Int type : {1, 3, 7}) {
    tube.tube_type = type;
    ASSERT_EQ(rate(apparatus), 0) << type;
    EXPECT_NEAR(duty.tube_coefficient, expected, 0.25 * expected) << type;
    EXPECT_GT(duty.refrigerant_temperature_change, 0) << type;
    EXPECT_LT(duty.refrigerant_temperature_change, 2) << type;
  }
  tube.tube_type = 2;
  EXPECT_EQ(rate(apparatus), 2) << "no boiling correlation for this tube";
}

TEST_F(TubeSide, CirculatedRefrigerant) {
  Apparatus apparatus = evaporator(4);
  apparatus.geometry.tube_count = 30;
  duty.circulation_ratio = 0.3f;
  ASSERT_EQ(rate(apparatus), 0);
  EXPECT_EQ(duty.circulation_ratio, 1) << "at least what evaporates must flow";
  const Real once = duty.tube_coefficient;
  duty.circulation_ratio = 4;
  ASSERT_EQ(rate(apparatus), 0);
  const Real change = duty.refrigerant_temperature_change;
  // Fourfold flow makes Re four times as large, but the change of quality and with it Kf a
  // quarter: 4 · √(1/4) = 2.
  EXPECT_NEAR(duty.tube_coefficient, 2 * once, 0.01 * once) << "Re √Kf";

  duty.capacity = 5;
  EXPECT_EQ(rate(apparatus), 4) << "boils too fast for so little flow";
  EXPECT_EQ(duty.refrigerant_temperature_change, change) << "keeps the last loss";
  EXPECT_FLOAT_EQ(circulation_boiling_factor(r717), 0.000754f);
  EXPECT_FLOAT_EQ(circulation_boiling_factor(r134a), 0.0009f);
}

TEST_F(TubeSide, GlideNeverHelps) {
  GlidingFlow flow;
  flow.mass_flow = 0.02f;
  flow.quality = 0.4f;
  flow.heat_flux = 8;
  flow.diameter = 0.0165f;
  flow.section = 2.14e-4f;
  flow.refrigerating_effect = 160;
  flow.latent_heat = 210;
  flow.liquid_density = 1230;
  flow.liquid_viscosity = 2.1e-4f;
  flow.vapour = {20, 0.9f, 1.15e-5f, 0.0105f};
  Status status = -1;
  // The value without glide is the ceiling. 0.05 K is too little to be corrected; from 1 K on each
  // larger glide must lower the coefficient further.
  Real last = 2000;
  for (const Real glide : {0.05f, 1.0f, 3.0f, 6.0f}) {
    flow.glide = glide;
    const Real coefficient = correct_boiling_for_glide(2000, flow, status);
    EXPECT_EQ(status, 0);
    if (glide < 0.1f) {
      EXPECT_EQ(coefficient, 2000);
    } else {
      EXPECT_LT(coefficient, last) << glide;
    }
    last = coefficient;
  }
  EXPECT_GT(last, 600);
  flow.quality = 1;
  EXPECT_GT(correct_boiling_for_glide(2000, flow, status), 0);
  // A quality above 1 doesn't exist and ends with status 1 and a coefficient of 0, whereas exactly
  // 1 is still rated.
  flow.quality = 1.1f;
  EXPECT_EQ(correct_boiling_for_glide(2000, flow, status), 0);
  EXPECT_EQ(status, 1);
}

TEST_F(TubeSide, CondensingFilmPassesTheWholeHeat) {
  duty.refrigerant_flow = 0.25f;
  for (const Int model : {1, 9}) {
    const Apparatus apparatus = evaporator(model);
    for (const Real capacity : {150.0f, 226.4f, 600.0f}) {
      duty.capacity = capacity;
      ASSERT_EQ(rate(apparatus), 0) << model << " " << capacity;
      const Condensate film = {1262.2f, 1.566e-3f, 0.5592f, 1.701e-4f};
      // The film's temperature difference follows from the heat flux on the inner surface and the
      // coefficient found. Put back into the correlation, it must return the same coefficient
      // within 2 W/(m² K), which shows that the rating has converged.
      const double difference = capacity * 1000 * 1.25 / 43.4 / duty.tube_coefficient;
      FilmGroups groups;
      Status status = -1;
      // For the sheared film the flow is at least what must condense: 226.4 kW need 0.2 kg/s, so
      // the 0.25 given stay, but 600 kW raise it to 0.53 kg/s.
      const Real coefficient =
          model == 1 ? film_condensation_coefficient(apparatus.tube, 2.94f, film, Real(difference), groups, status)
                     : sheared_condensation_coefficient(apparatus, film, std::max(0.25f, capacity / 1132.2f), 0.2893f,
                                                        Real(difference), status);
      EXPECT_NEAR(coefficient, duty.tube_coefficient, 2) << model << " " << capacity;
    }
  }
  duty.capacity = std::numeric_limits<Real>::quiet_NaN();
  EXPECT_EQ(rate(evaporator(1)), 1) << "ends without a solution";
}

TEST_F(TubeSide, SecondaryMediumInTheTubes) {
  // The flow that fits the duty: 226.4 / (999.7 · 4.19 · 5) = 0.0108 m³/s, which gives 0.91 m/s in
  // the tubes.
  pass.volume_flow = 0.0108f;
  ASSERT_EQ(rate(evaporator(3)), 0);
  EXPECT_NEAR(duty.velocity, 0.0108 / (235 * M_PI / 4 * 0.016 * 0.016 / 4), 0.001);
  // Dittus and Boelter
  const double expected = 0.023 * std::pow(duty.reynolds, 0.8) * std::pow(9.39, 0.4) * 0.58 / 0.016;
  EXPECT_NEAR(duty.tube_coefficient, expected, 0.15 * expected);
  EXPECT_GT(duty.pressure_drop, 0.5);
  EXPECT_LT(duty.pressure_drop, 3);
  EXPECT_EQ(resistance.fouling, 1e-4f);

  Apparatus ribbed = evaporator(3);
  ribbed.tube.tube_type = 8;
  ribbed.tube.rib_height = 0.0002f;
  // Lowers the Reynolds number to about 4200.
  pass.volume_flow = 0.004f;
  EXPECT_EQ(rate(ribbed), 0);
  EXPECT_TRUE(evaporator_messages.has(message::evaporator::between_regimes))
      << "water between laminar and turbulent flow";
  ribbed.tube.tube_type = 10;
  // Down to a Reynolds number of about 108, where this tube type gives status 3; without a flow
  // section status 2 comes first.
  duty.viscosity = 0.05f;
  EXPECT_EQ(rate(ribbed), 3);
  ribbed.geometry.tube_section = 0;
  EXPECT_EQ(rate(ribbed), 2);
}

TEST_F(TubeSide, RisingRefrigerantOfOilCoolers) {
  Apparatus apparatus = evaporator(8);
  apparatus.definition.passes = 1;
  ASSERT_EQ(rate(apparatus), 0);
  // On the inner surface of the full 3 m, about 6390 W/m²; the correlation then gives about 480
  // W/(m² K).
  const double heat_flux = 226400 / (235 * M_PI * 0.016 * 3);
  const double expected = 3.025 * (2.2 * 429400 / 113.4e5 + 0.14) * std::pow(heat_flux, 0.75);
  EXPECT_NEAR(duty.tube_coefficient, expected, 0.01 * expected);
  // Set by refrigerant for this construction and not taken from the duty: r404a below gets 0.00015
  // although the duty still says 1e-4.
  EXPECT_EQ(resistance.fouling, 0.0001f);
  EXPECT_FLOAT_EQ(duty.circulation_ratio, 1.2f);
  // The column above the inlet alone: 0.3 · 638.6 kg/m³ · 9.81 m/s² · 3 m = 5638 Pa
  EXPECT_GT(duty.refrigerant_temperature_change, 5638 * 6.35e-5);
  EXPECT_LT(duty.refrigerant_temperature_change, 1.5 * 5638 * 6.35e-5);
  pass.refrigerant = r404a;
  rate(apparatus);
  EXPECT_EQ(resistance.fouling, 0.00015f);
}

TEST(OilFilm, FastVapourSweepsItAway) {
  EXPECT_NEAR(r717_oil_film_resistance(9, 0), 2.9018e-5, 1e-9);
  // Above 9 the resistance falls in proportion to the speed, below it with the third power: half
  // the speed makes 2³ = 8 times as much.
  EXPECT_NEAR(r717_oil_film_resistance(18, 0), 2.9018e-5 / 2, 1e-9);
  EXPECT_NEAR(r717_oil_film_resistance(4.5, 0), 2.9018e-5 * 8, 1e-9);
  EXPECT_EQ(r717_oil_film_resistance(4.5, -60), r717_oil_film_resistance(4.5, -40));
  // The third power alone would make 18³ = 5832 times as much at 0.5, so the growth is limited for
  // slow vapour.
  EXPECT_EQ(r717_oil_film_resistance(0.5, -10), r717_oil_film_resistance(9, -40)) << "more runs off";
}

TEST_F(TubeSide, NothingTrapsOrPretends) {
  for (const Int model : {-1, 0, 10, std::numeric_limits<Int>::max()}) EXPECT_EQ(rate(evaporator(model)), 2) << model;
  // A record without measures has no rating, and no model may crash on it.
  for (Int model = 1; model <= 9; ++model) {
    Apparatus empty;
    empty.definition.construction_code = model;
    const Status status = rate(empty);
    // Written as !(x > 1) so that NaN counts as no result too.
    EXPECT_TRUE(status != 0 || !(duty.tube_coefficient > 1)) << model;
  }
}

}  // namespace
