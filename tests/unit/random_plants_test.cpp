/*
 * Draws 150 refrigeration plants from a seeded generator, computes each and checks that
 * compressors, evaporator and condenser agree with one another. The fixture makes the machine part
 * of a job; the test adds exchangers and temperatures that go with the refrigerant. Results are
 * read from shared records that the next computation fills again, so one plant is checked before
 * the next is computed.
 */
#include <random>
#include <vector>

#include "records/messages.h"
#include "tests/unit/unit_answer.h"

// Plants of all sizes with exchangers that were not chosen for them, at full and at part load.

class RandomPlants : public UnitAnswerTest {
 protected:
  using Choices = std::vector<const char*>;

  // Takes one number from the generator at each call. A choice that is listed twice has double
  // weight: with "100", "100", "70", "40" full load comes up in about half of the draws.
  const char* one_of(const Choices& choices) { return choices[random_() % choices.size()]; }

  /// The compressors and the refrigerant.
  UnitJob draw_machines(bool& ammonia) {
    UnitJob job("chiller_unit");
    job.set("H", "evaporator_superheat", "0.0").set("H", "suction_line_superheat", "0.0");
    // Kind 0 gets one of the listed refrigerants, the others keep the job's own. Of these, 2 is
    // given a low stage and 3 a screw.
    const auto kind = random_() % 4;
    ammonia = kind != 0;
    if (!ammonia) job.set("", "refrigerant_designation", one_of({"R134A", "R404A", "R507", "R22"}));
    if (kind == 3) {
      job.set("H", "name", "NRV").set("H", "type", "163").set("H", "length", "H").set("H", "drive", "M");
      job.set("H", "motor_pole_number", "2").set("H", "oil_cooling_mode", "3").set("H", "oil_cooler_select", "0");
      job.set("H", "economizer_mode", one_of({"0", "1", "2"}));
    } else {
      job.set("H", "type", one_of({"104", "106", "108", "112", "116"})).set("H", "length", one_of({"S", "L"}));
    }
    const char* const load = one_of({"100", "100", "70", "40"});
    if (kind == 2) {
      UnitJob low("piston");
      low.set("H", "type", "116").set("H", "length", "L").set("H", "load", load).set("H", "stage", "L");
      job.add(low.compressor());
    } else {
      const char* const number = one_of({"1", "1", "2", "3"});
      job.set("H", "load", load).set("H", "number", number);
      job.set("evaporator", "number", number).set("condenser", "number", number);
    }
    return job;
  }

  // The fixed seed gives the same plants in each run. A draw that is added, dropped or moved
  // changes the plants after it.
  std::mt19937 random_{1};
};

TEST_F(RandomPlants, balance_with_their_exchangers) {
  const auto& [evaporator, condenser, economizers, oil_coolers] = records::unit_equipment;
  for (int i = 0; i < 150; ++i) {
    bool ammonia = false;
    UnitJob job = draw_machines(ammonia);
    const Choices flooded = {"412440", "513040", "613640", "714040", "814540"},
                  dry = {"322440", "411840", "413040", "513620", "614220", "714820"},
                  condensers = {"322440", "413020", "413040", "513640", "614240"};
    job.set("evaporator", "name", ammonia ? "EFLA" : "EDRH").set("evaporator", "type", one_of(ammonia ? flooded : dry));
    job.set("evaporator", "evaporator_superheat", ammonia ? "0.0" : "5.0");
    if (!ammonia) job.set("H", "evaporator_superheat", "5.0");
    job.set("condenser", "name", ammonia ? "CSHA" : "CSHH").set("condenser", "type", one_of(condensers));
    // Inlets run from 8 down to -19 and outlets lie 2 to 5 K lower, so -24 is the coldest; half a
    // degree is added to both below.
    const int inlet = 8 - int(random_() % 28), outlet = inlet - 2 - int(random_() % 4);
    const int water = 12 + int(random_() % 20);
    job.set("evaporator", "inlet_temperature", inlet + 0.5).set("evaporator", "outlet_temperature", outlet + 0.5);
    // The brine gets stronger with the cold: an outlet drawn as -7 still has 30 %, one of -8 has
    // 48 %.
    job.set("evaporator", "concentration_percentage", outlet > -8 ? "30.0" : "48.0");
    job.set("condenser", "inlet_temperature", water).set("condenser", "outlet_temperature", water + 5);

    SCOPED_TRACE(job.text);
    ASSERT_EQ(compute(job), 0);
    expect_complete(last_answer());
    if (records::unit_messages.has(records::message::unit::stages_not_balanced)) {
      // Right only for a low stage that gives more than the high stage takes at its smallest lift.
      EXPECT_NEAR(high().evaporating_temperature, high().condensing_temperature - 5, 0.1);
      EXPECT_GT(low().condenser_duty, high().cooling_capacity);
      continue;
    }
    ASSERT_EQ(messages("ERROR"), "");
    const Real cooling = plant().cooling_capacity, heating = plant().heating_capacity, power = plant().shaft_power;
    EXPECT_NEAR(evaporator.capacity, cooling, 0.01 * cooling);
    EXPECT_NEAR(condenser.capacity, heating, 0.01 * heating);
    EXPECT_LT(evaporator.saturation_temperature, outlet + 0.5);
    EXPECT_GT(condenser.saturation_temperature, water + 5);
    EXPECT_GT(cooling + power, 0.995 * heating) << "cylinder heads and oil take heat and give none";
    // Up to 0.4 of the shaft power may be lost on the way: with 300 kW of cold and 100 kW of
    // power, the heating capacity must lie between 360 and about 402 kW.
    EXPECT_LT(cooling + power, heating + 0.4 * power);
  }
}
