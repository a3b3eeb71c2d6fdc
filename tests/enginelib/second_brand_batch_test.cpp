/*
 * Sends whole batch calls through the package rating of the second brand and checks what the
 * result text says. The rating is chosen by a global hook, which the fixture swaps when it is
 * built and puts back in TearDown. A test adds keyword lines to one common chiller, hands them to
 * call() and picks numbers or messages out of the returned text.
 */
#include "enginelib/package_bridge.h"
#include "tests/batch/batch_call.h"
#include "tests/kestofluids/boxes.h"

namespace {

/// Batch calls with the library's own rating of the second brand.
class SecondBrandBatch : public BatchCall {
 protected:
  void TearDown() override { screw::second_brand_rating = servers_; }

  /// The rotors of an NRV 193L on ammonia at -10/35 °C.
  const Keywords chiller = {{"KLM 134", "high stage compressor designation"},
                            {"2950", "drive shaft speed"},
                            {"0", "compressor suction line loss"},
                            {"5", "evaporator superheat"}};
  const test::Boxes boxes;

 private:
  // Installs the package rating and keeps the one it displaces in a single step. TearDown needs
  // this value, because the hook is global and would otherwise stay changed for later tests in the
  // same process.
  const screw::SecondBrandRating servers_ =
      std::exchange(screw::second_brand_rating, enginelib::rate_second_brand_as_package);
};

TEST_F(SecondBrandBatch, GivesThePackageRatingInTheHostsUnits) {
  const struct {
    const char* about;
    Keywords lines;
    // The figures balance: 206.4 tons are 2477 kBtu/h and 255.3 hp are 650 kBtu/h, together the
    // 3127 of heat. Two compressors double these three but leave the discharge temperature alone.
    double tons, horsepower, heat, discharge;  // from a calculation of its own; kBtu/h, °F
  } cases[] = {
      {"full load", {}, 206.4, 255.3, 3127, 166.6},
      {"half load", {{"50", "load percentage"}}, 103.2, 158.9, 1643, 157.2},
      {"two of them", {{"2", "number of compressors"}}, 412.8, 510.6, 6254, 166.6},
  };
  for (const auto& c : cases) {
    const auto result = call(chiller + c.lines + Keywords{{"2", "output unit system"}});
    // The inner parentheses make a string first; without them two character pointers would be
    // added, which does not compile.
    SCOPED_TRACE(c.about + ("\n" + result));
    EXPECT_NEAR(numbers(result, "cooling capacity").at(0), c.tons, 0.01 * c.tons);
    EXPECT_NEAR(numbers(result, "power consumption").at(0), c.horsepower, 0.01 * c.horsepower);
    EXPECT_NEAR(numbers(result, "heating capacity").at(0), c.heat, 0.01 * c.heat);
    // An absolute margin, since a share of a Fahrenheit reading has no physical meaning.
    EXPECT_NEAR(numbers(result, "discharge temperature").at(0), c.discharge, 1.5);
    EXPECT_EQ(count(result, "ERROR"), 0);
  }
  EXPECT_EQ(boxes.all(), "");
}

TEST_F(SecondBrandBatch, TheCondenserGetsTheHeatOfBothStages) {
  const auto result =
      call(chiller + Keywords{{"KLM 270", "low stage compressor designation"}, {"-45", "evaporating temperature"}});
  const auto capacity = numbers(result, "cooling capacity"), power = numbers(result, "power consumption");
  ASSERT_EQ(capacity.size(), 2u) << result;
  EXPECT_GT(capacity[1], 300);
  // Energy balance of the plant: the heat given off is the second capacity plus the power of both
  // stages. The first capacity is left out of the sum.
  EXPECT_NEAR(numbers(result, "heating capacity").at(0) / (capacity[1] + power[0] + power[1]), 1, 0.01) << result;
}

TEST_F(SecondBrandBatch, InjectsLiquidWhateverItsPressure) {
  constexpr const char* note = "LIOC feed pressure too low";
  const Keywords injected = chiller + Keywords{{"1", "oil cooling mode"}};
  const auto booster =
      call(injected + Keywords{{"KLM 222", "low stage compressor designation"}, {"-40", "evaporating temperature"}});
  EXPECT_GT(numbers(booster, "cooling capacity").at(1), 350) << booster;
  EXPECT_EQ(count(booster, note) + count(booster, "ERROR"), 0) << booster;

  const auto low_lift = call(injected + Keywords{{"-30", "evaporating temperature"}, {"2", "condensing temperature"}});
  EXPECT_GT(numbers(low_lift, "cooling capacity").at(0), 300) << low_lift;
  // The note is only a warning: it appears once, and the call still returns a capacity.
  EXPECT_EQ(count(low_lift, note), 1) << low_lift;
  EXPECT_EQ(boxes.all(), "");
}

TEST_F(SecondBrandBatch, TellsWhenASideLoadIsCut) {
  const struct {
    const char *economizer, *capacity, *says;
  } cases[] = {{"none", "30", ""},
               {"none", "300", "side load adjusted - wanted capacity cannot be achieved"},
               {"closed", "300", "Side load not computable"}};
  for (const auto& c : cases) {
    const auto result = call(chiller + Keywords{{c.economizer, "economizer mode"}, {c.capacity, "side load capacity"}});
    // Leaving out the first letter catches both "Side" and "side". For the case without a message
    // this count does the work, as searching for an empty text succeeds on any result.
    EXPECT_EQ(count(result, "ide load adjusted") + count(result, "ide load not"), *c.says ? 1 : 0) << result;
    EXPECT_TRUE(result.find(c.says) != result.npos) << result;
  }
}

TEST_F(SecondBrandBatch, SaysWhatItDoesNotRate) {
  const struct {
    Keywords lines;
    const char* error;
  } cases[] = {
      {{{"NRV 193L", "high stage compressor designation"}}, "interface program start failure"},
      {{{"NRV 355X", "high stage compressor designation"}}, "compressor unknown"},
      {{{"407c", "refrigerant designation"}, {"358", "oil number"}}, "efficiency computation error"},
      {{{"365", "oil number"}}, "oil not defined"},
  };
  for (const auto& c : cases) {
    // A good call comes before each bad one, so that a capacity of 0 afterwards cannot be mistaken
    // for an idle start. The 206.4 tons of full load are 726 kW, hence the limit of 700.
    ASSERT_GT(numbers(call(chiller), "cooling capacity").at(0), 700);
    const auto result = call(chiller + c.lines);
    EXPECT_EQ(count(result, c.error), 1) << result;
    EXPECT_EQ(numbers(result, "cooling capacity").at(0), 0) << result;
  }
}

}  // namespace
