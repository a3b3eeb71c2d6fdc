/*
 * Rates evaporators with finned tubes and checks separator vessels, with heat balances and
 * textbook formulas as the yardstick. Both take a duty by reference, find the quantity that is
 * missing and write the results into it. The refrigerant selection and the loaded model lie in
 * global records and must be set before. Invalid input shows in the status.
 */
#include "exchanger/two_phase/finned_evaporator.h"

#include <cmath>

#include "exchanger/common/positions.h"
#include "exchanger/vessels/separator_vessel.h"
#include "tests/exchanger/refrigerant_routes.h"
#include "tests/slot_messages.h"

using namespace exchanger;

namespace {

namespace unknown = records::unknown;

class FinnedEvaporator : public RefrigerantRoutes {
 protected:
  // The flow of the water is left open, so the rating finds it from the capacity and the cooling
  // from 12 to 7 °C.
  static records::TwoPhaseDuty duty(Real capacity) {
    records::TwoPhaseDuty duty;
    duty.number = 1;
    duty.medium = water;
    duty.liquid_temperature = 30;
    duty.superheat = 5;
    duty.capacity = capacity;
    duty.flow_kind = records::flow_kind::volume;
    duty.inlet_temperature = 12;
    duty.outlet_temperature = 7;
    duty.fouling = 1e-4f;
    return duty;
  }
};

TEST_F(FinnedEvaporator, TheSurfaceBoilsAndSuperheats) {
  for (const Int refrigerant : {r404a, r134a}) {
    use_refrigerant(refrigerant);
    load(Position::evaporator, "ESPF", "413040");
    // More capacity needs a colder refrigerant. The first result must already lie below the 7 °C
    // at which the water leaves.
    Real last = 7;
    for (const Real capacity : {60.0f, 150.0f, 300.0f}) {
      auto result = duty(capacity);
      rate_finned_evaporator(result, status);
      ASSERT_EQ(status, 0) << refrigerant << " " << capacity;
      EXPECT_LT(result.saturation_temperature, last) << refrigerant << " " << capacity;
      last = result.saturation_temperature;
      const double heat = result.flow * result.density * result.heat_capacity * 5;
      EXPECT_NEAR(heat, capacity, 0.005 * capacity);
      // The boiling part alone passes most of the heat.
      const double passed = result.overall_k * area(Position::evaporator) * result.mean_temperature_difference / 1000;
      // The whole area is counted, although a part of it superheats the gas, so the product may
      // exceed the capacity.
      EXPECT_GT(passed, 0.95 * capacity);
      EXPECT_LT(passed, 1.25 * capacity);

      auto dry = duty(capacity);
      dry.superheat = 0;
      rate_finned_evaporator(dry, status);
      ASSERT_EQ(status, 0);
      EXPECT_GT(dry.saturation_temperature, result.saturation_temperature) << "superheating costs surface";
    }
  }
}

// The first rating finds the flow. With that flow given, capacity, inlet and outlet are set to 0
// in turn, 0 meaning unknown, and must come back within 0.5 %; the pointer to member picks the
// field.
TEST_F(FinnedEvaporator, CompletesTheSecondarySide) {
  use_refrigerant(r404a);
  load(Position::evaporator, "ESPF", "413040");
  auto flow = duty(200);
  rate_finned_evaporator(flow, status);
  ASSERT_EQ(status, 0);
  struct Case {
    const char* about;
    Real records::TwoPhaseDuty::*unknown;
  };
  for (const Case& c : {Case{"capacity", &records::TwoPhaseDuty::capacity},
                        {"inlet", &records::TwoPhaseDuty::inlet_temperature},
                        {"outlet", &records::TwoPhaseDuty::outlet_temperature}}) {
    auto asked = duty(200);
    asked.flow = flow.flow;
    asked.*c.unknown = 0;
    rate_finned_evaporator(asked, status);
    ASSERT_EQ(status, 0) << c.about;
    EXPECT_NEAR(asked.*c.unknown, flow.*c.unknown, 0.005 * flow.*c.unknown) << c.about;
    EXPECT_NEAR(asked.saturation_temperature, flow.saturation_temperature, 0.1) << c.about;
  }
  auto pair = duty(200);
  pair.number = 2;
  rate_finned_evaporator(pair, status);
  EXPECT_FLOAT_EQ(pair.capacity, 400) << "answers for all units";

  auto backwards = duty(200);
  backwards.flow = -1;
  rate_finned_evaporator(backwards, status);
  EXPECT_EQ(status, 1);
  auto odd = duty(not_a_number);
  rate_finned_evaporator(odd, status);
  EXPECT_EQ(status, 1);
  // Comes last, since the selection is global and the ratings above need it.
  records::refrigerant_selection.code = 0;
  auto unknown = duty(200);
  rate_finned_evaporator(unknown, status);
  EXPECT_EQ(status, 1) << "no refrigerant, no result of the one before";
}

TEST(FinnedTubes, CorrelationsByHand) {
  const RefrigerantPath path = {100, 3, 2e-4, 0.016, 1.5e-6};
  const FluidProperties gas = {20, 0.9f, 1.15e-5f, 0.0105f};
  double drop = 0;
  // The drop alone counts here. With a Reynolds number near 7 the flow is laminar: 2.5e-4 m/s give
  // about 1.08e-3 Pa.
  superheating_coefficient(path, 1e-4, gas, drop);
  // Laminar flow: Hagen and Poiseuille, 32 μ L w / d²
  const double slow = 1e-4 / (20 * 100 * 2e-4);
  EXPECT_NEAR(drop, 32 * 1.15e-5 * 3 * slow / (0.016 * 0.016), 0.02 * drop);
  // Turbulent flow: Dittus and Boelter
  const double reynolds = 1.0 / (100 * 2e-4) * 0.016 / 1.15e-5, prandtl = 0.9857;
  const double expected = 0.023 * std::pow(reynolds, 0.8) * std::pow(prandtl, 0.4) * 0.0105 / 0.016;
  EXPECT_NEAR(superheating_coefficient(path, 1, gas, drop), expected, 0.1 * expected);

  // Without finned surface the efficiency is 1, and the zero thickness and conductivity must not
  // lead to a division by zero.
  EXPECT_EQ(surface_efficiency(1000, 0, {0, 0, 0, 0}), 1);
  // tanh(1) / 1 on half the surface: m L = √(2 · 1000 / (200 · 0.001)) · 0.01
  EXPECT_NEAR(surface_efficiency(1000, 0, {0.5f, 0.01f, 0.001f, 200}), 0.5 + 0.5 * std::tanh(1.0), 1e-6);
}

// --- Separators ---

TEST_F(RefrigerantRoutes, SeparatorVesselIsCheckedForDropsAndGas) {
  // The check reports into the current slot, so the slot is chosen before evaporator_messages is
  // read.
  records::message_register.current_message_slot = records::message_slot::evaporator;
  load(Position::evaporator, "ESEP", "411200");
  const auto& vessel = records::exchanger_results.definition[result_index(Position::evaporator)];
  records::TwoPhaseDuty duty;
  // Asks for the flows at a given capacity: 50 / 187 = 0.267 kg/s of liquid that is cooled, 50 /
  // 1297 = 0.0386 kg/s of vapour.
  duty.rating_unknown = unknown::flow;
  duty.capacity = 50;
  duty.outlet_temperature = -10;
  duty.liquid_temperature = 30;
  check_separator_vessel("ESEP", duty, vessel, status);
  ASSERT_EQ(status, 0);
  // Ammonia, 30 °C to -10 °C: 187 kJ/kg of liquid, 1297 kJ/kg of vapour at 2.39 kg/m³ (IIR tables)
  EXPECT_NEAR(duty.flow, 50 / 187.0, 0.02 * duty.flow);
  EXPECT_NEAR(duty.refrigerant_flow, 50 / 1297.0, 0.01 * duty.refrigerant_flow);
  const double inlet = duty.refrigerant_flow / 2.39 / (M_PI / 4 * std::pow(vessel.inlet_nozzle_diameter, 2));
  EXPECT_NEAR(duty.nozzle_velocity[0], inlet, 0.02 * inlet);
  EXPECT_FALSE(evaporator_messages.has(message::evaporator::too_fast_in_shell));
  EXPECT_FALSE(evaporator_messages.has(message::evaporator::liquid_too_low));

  // The reverse question.
  auto reverse = duty;
  reverse.rating_unknown = unknown::capacity;
  reverse.capacity = 0;
  check_separator_vessel("ESEP", reverse, vessel, status);
  EXPECT_NEAR(reverse.capacity, 50, 0.01);

  // Souders and Brown: 0.04 √((652 - 2.39) / 2.39) = 0.66 m/s in 0.132 m² carry 270 kW.
  for (const auto& [capacity, carries_drops] : {std::pair{260.0f, false}, {280.0f, true}}) {
    // 260 kW rise at about 0.64 m/s and 280 kW at 0.68 m/s, on either side of the limit of 0.66
    // m/s.
    duty.capacity = capacity;
    check_separator_vessel("ESEP", duty, vessel, status);
    EXPECT_EQ(evaporator_messages.has(message::evaporator::too_fast_in_shell), carries_drops) << capacity;
  }

  check_separator_vessel("EFLA", duty, vessel, status);
  EXPECT_EQ(status, 1);
  // The duty keeps this unknown to the end, so the statuses 3 and 4 below also show that the
  // vessel and the refrigerant are checked before it.
  duty.rating_unknown = unknown::inlet;
  check_separator_vessel("ESEP", duty, vessel, status);
  EXPECT_EQ(status, 2);
  check_separator_vessel("ESEP", duty, {}, status);
  EXPECT_EQ(status, 3);
  records::refrigerant_selection.code = 0;
  check_separator_vessel("ESEP", duty, vessel, status);
  EXPECT_EQ(status, 4);
}

}  // namespace
