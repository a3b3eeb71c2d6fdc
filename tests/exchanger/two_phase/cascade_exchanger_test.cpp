/*
 * Rates cascade exchangers, in which one refrigerant boils while it condenses another, as
 * evaporator, condenser and interstage cooler. Input and result share a global record: a test
 * loads a model, fills the duty of the place, calls rate_cascade_exchanger and reads the answer
 * from the same duty. Heat balance, temperature difference and messages are then checked against
 * each other. The last test needs no records and compares the head of the condensing tubes with a
 * computation by hand.
 */
#include "exchanger/two_phase/cascade_exchanger.h"

#include <cmath>

#include "tests/exchanger/refrigerant_routes.h"
#include "tests/slot_messages.h"

using namespace exchanger;

namespace {

constexpr int boiling_side = 0, condensing_side = 1;

class Cascade : public RefrigerantRoutes {
 protected:
  // Empties the global duty before it fills it, so nothing of the last rating is taken as input.
  // The condensing temperature is given and the evaporating temperature left open; the rating
  // writes it into the same record, which the returned reference shows.
  static records::CascadeDuty& evaporator(Int other, Real capacity) {
    auto& duty = records::unit_definition.cascade.evaporator;
    duty = {};
    duty.number = 1;
    duty.hot_medium = other;
    duty.capacity = capacity;
    duty.condensing_temperature = -5;
    duty.liquid_temperature = 25;
    duty.subcooling = 2;
    duty.hot_gas_temperature = 40;
    duty.oil_content_after_separator = 5;
    duty.oil_content_in_evaporator = 0.5f;
    return duty;
  }
  /// Between two reciprocating stages, the upper one at -10 °C.
  static records::CascadeDuty& interstage(const char* type, const char* model, Real capacity) {
    load(Position::interstage_cooler, type, model);
    auto& high = records::stage_data.stage.high;
    high.cooling_capacity = capacity;
    high.evaporating_temperature = -10;
    high.condensing_temperature = 35;
    records::component_definitions.compressor.high.family_code = "KRD";
    records::component_definitions.compressor.low.family_code = "KRD";
    auto& duty = records::unit_definition.cascade.interstage;
    duty.hot_medium = r744;
    return duty;
  }
};

TEST_F(Cascade, PassesItsCapacityFromOneRefrigerantToTheOther) {
  struct Case {
    Int cold, hot;
    const char* model;
  };
  for (const Case& c : {Case{r717, r744, "412420"}, {r744, r717, "322420"}, {r404a, r717, "412420"}}) {
    use_refrigerant(c.cold);
    load(Position::evaporator, "ECAS", c.model);
    Real last = 0;
    for (const Real capacity : {5.0f, 20.0f, 50.0f, 100.0f, 200.0f, 400.0f}) {
      auto& duty = evaporator(c.hot, capacity);
      rate_cascade_exchanger(CascadePlace::evaporator, status);
      ASSERT_EQ(status, 0) << c.cold << " " << capacity;
      const Real difference = duty.mean_temperature_difference;
      // The condensing side is fixed at -5 °C, so the whole difference is taken from the boiling
      // side: 4 K would give -9 °C.
      EXPECT_NEAR(duty.evaporating_temperature, -5 - difference, 0.002) << c.cold << " " << capacity;
      EXPECT_NEAR(duty.overall_k * area(Position::evaporator) * difference / 1000, capacity, 0.005 * capacity);
      EXPECT_GT(difference, last) << c.cold << " " << capacity;
      last = difference;
      // Resistances in series add up, so the overall coefficient lies below the smaller film
      // coefficient.
      EXPECT_LT(duty.overall_k, std::min(duty.film_coefficient[boiling_side], duty.film_coefficient[condensing_side]));
      EXPECT_GT(duty.cold_flow, 0);
      EXPECT_GT(duty.hot_flow, 0);
      EXPECT_EQ(evaporator_messages.has(message::evaporator::difference_too_small), difference < 2) << capacity;
      EXPECT_EQ(duty.rectifier_present, c.cold != r717);
    }
  }
}

// The mirror image of the evaporator: the evaporating temperature is given and the condensing one
// found, so a difference of 5 K would give -5 °C. The hot medium isn't set; the rating enters the
// unit's own refrigerant.
TEST_F(Cascade, CondenserRaisesTheOtherTemperature) {
  load(Position::condenser, "ECAS", "412420");
  auto& duty = records::unit_definition.cascade.condenser;
  duty.number = 1;
  duty.cold_medium = r744;
  duty.capacity = 200;
  duty.evaporating_temperature = -10;
  duty.liquid_temperature = 5;
  duty.hot_gas_temperature = 60;
  rate_cascade_exchanger(CascadePlace::condenser, status);
  ASSERT_EQ(status, 0);
  EXPECT_EQ(duty.hot_medium, r717);
  EXPECT_NEAR(duty.condensing_temperature, -10 + duty.mean_temperature_difference, 0.002);
  EXPECT_GT(duty.mean_temperature_difference, 1);
  EXPECT_LT(duty.mean_temperature_difference, 12);
}

// The ratings build on each other, as both records keep what earlier steps set. The capacity isn't
// entered in the duty: it comes from the high stage.
TEST_F(Cascade, InterstageCoolerWorksForAllItsUnits) {
  auto& duty = interstage("ECAS", "322420", 200);
  auto& high = records::stage_data.stage.high;
  duty.number = 2;
  rate_cascade_exchanger(CascadePlace::interstage, status);
  ASSERT_EQ(status, 0);
  EXPECT_NEAR(duty.capacity, 200, 0.01);
  EXPECT_EQ(duty.evaporating_temperature, -10);
  // The high stage now cools 280 kW, of which 80 kW come from elsewhere; 280 - 80 = 200 kW are
  // left for the exchanger.
  high.external_interstage_load = 80;
  high.cooling_capacity += 80;
  rate_cascade_exchanger(CascadePlace::interstage, status);
  EXPECT_NEAR(duty.capacity, 200, 0.01) << "other evaporators at this temperature don't pass the exchanger";
  // Copied, because the duty refers to the record that the next rating overwrites.
  const Real shared = duty.condensing_temperature;
  EXPECT_GT(shared, -8);
  EXPECT_LT(shared, 0);

  duty.number = 1;
  rate_cascade_exchanger(CascadePlace::interstage, status);
  ASSERT_EQ(status, 0);
  EXPECT_GT(duty.condensing_temperature, shared + 1) << "one unit alone needs more temperature difference";

  // A fixed level on the condensing side, and so little load that 2 K are left.
  high.balance_by_load = true;
  high.fixed_temperature_side = true;
  high.fixed_intermediate_temperature = 10;
  high.external_interstage_load = 0;
  // 5 kW would need less than 2 K, so the difference is held at 2 K. With 10 °C fixed on the
  // condensing side, the boiling side moves to 10 - 2 = 8 °C, away from the -10 °C of the stage.
  high.cooling_capacity = 5;
  rate_cascade_exchanger(CascadePlace::interstage, status);
  ASSERT_EQ(status, 0);
  EXPECT_EQ(duty.condensing_temperature, 10);
  EXPECT_EQ(duty.evaporating_temperature, 8);
  EXPECT_TRUE(low_stage_messages.has(message::stage::cascade_at_least_difference));
  EXPECT_TRUE(interstage_messages.has(message::evaporator::cascade_at_least_difference));
}

// The two messages exclude each other: too_small is for a cascade exchanger that can't pass the
// load, not_defined for another construction. The order matters, as the later parts also show that
// the message of the part before is gone.
TEST_F(Cascade, OnlyACascadeExchangerIsTooSmallAsInterstageCooler) {
  interstage("ECAS", "272020", 2000);
  for (const Real evaporating : {-10, 30}) {  // the low stage's refrigerant can't condense any more above 31 °C
    records::stage_data.stage.high.evaporating_temperature = evaporating;
    rate_cascade_exchanger(CascadePlace::interstage, status);
    EXPECT_TRUE(interstage_messages.has(message::interstage_cooler::too_small)) << evaporating;
    EXPECT_FALSE(interstage_messages.has(message::interstage_cooler::not_defined)) << evaporating;
  }

  interstage("EFLA", "412440", 100);
  rate_cascade_exchanger(CascadePlace::interstage, status);
  EXPECT_NE(status, 0);
  EXPECT_TRUE(interstage_messages.has(message::interstage_cooler::not_defined));
  EXPECT_FALSE(interstage_messages.has(message::interstage_cooler::too_small));

  interstage("ECAS", "412420", 100);
  rate_cascade_exchanger(CascadePlace::interstage, status);
  EXPECT_EQ(status, 0);
  EXPECT_FALSE(interstage_messages.has(message::interstage_cooler::not_defined));
}

TEST_F(Cascade, SaysWhatItCannotDo) {
  struct Case {
    const char* about;
    const char *type, *model;
    Real capacity;
  };
  for (const Case& c : {Case{"another construction", "EFLA", "412440", 100},
                        {"much too small", "ECAS", "272020", 5000},
                        {"no capacity", "ECAS", "272020", 0},
                        {"no number", "ECAS", "272020", not_a_number}}) {
    use_refrigerant(r717);
    load(Position::evaporator, c.type, c.model);
    evaporator(r744, c.capacity);
    rate_cascade_exchanger(CascadePlace::evaporator, status);
    EXPECT_NE(status, 0) << c.about;
    EXPECT_TRUE(evaporator_messages.has(message::evaporator::cascade_failed) ||
                evaporator_messages.has(message::evaporator::cascade_too_small))
        << c.about;
  }
  rate_cascade_exchanger(CascadePlace(4), status);
  EXPECT_EQ(status, 1);
}

TEST(CascadePressure, CondensingHeadByHand) {
  // 0.4 kg/s through 2 passes of 50 tubes: G = 79.6 kg/(m² s). Turns weigh the stations 1/4, 1/2, 1/4.
  const CondensingTubes tubes = {0.4f, 3, 0.016f, 2, 100, 10, 600, 1e-5f, 1.5e-4f};
  Real velocity = 0;
  // Two passes share 100 tubes, so 0.4 kg/s flow through 50: 0.008 kg/s per tube on 2.01e-4 m² are
  // 39.8 kg/(m² s), and the vapour of 10 kg/m³ enters at 3.98 m/s.
  const double flux = 2 * 0.4 / 100 / (M_PI / 4 * 0.016 * 0.016);
  const double turns = flux * flux * (0.25 / 10 + 0.5 * 0.5 * (1.0 / 10 + 1.0 / 600) + 0.25 / 600);
  // Negative, since the vapour slows down as it turns into liquid: about -156 Pa against +80 Pa
  // for the turns. Together that is -0.0128 m of liquid of 600 kg/m³.
  const double acceleration = flux * flux * (1.0 / 600 - 1.0 / 10);
  const double without_friction = (turns + acceleration) / (600 * 9.80665);
  const Real head = cascade_condensing_head(tubes, velocity);
  EXPECT_NEAR(velocity, flux / 10, 0.01);
  // With h = a + f for 3 m, the doubled length gives a + 2f, so 2h minus the head of the long
  // tubes leaves a, the part without friction.
  auto long_tubes = tubes;
  long_tubes.length = 6;
  // Friction alone grows with the length.
  EXPECT_NEAR(2 * head - cascade_condensing_head(long_tubes, velocity), without_friction, 1e-5);
  EXPECT_GT(head, without_friction);
}

}  // namespace
