// What an engineer relies on, over the range of duties, with the model that the server would choose.
#include <gtest/gtest.h>

#include <cmath>

#include "tests/hxplate/open_rating.h"

namespace hxplate::test {
namespace {

// The heats and mean differences are stated independently of the calculation, so the checks don't
// merely compare the program with itself.
struct Service {
  const char* name;
  Input input;
  int liquid_side;
  double liquid_heat;      // J/kg that the liquid takes or gives, from property tables
  double other_heat;       // the same of the other stream
  double mean_difference;  // K, logarithmic, with saturation for a refrigerant
  double mean_tolerance;   // pressure drop and superheat move the true mean
};

// GoogleTest finds this by argument lookup and prints the name in failures instead of the bytes of
// the struct.
void PrintTo(const Service& service, std::ostream* out) {
  *out << service.name;
}

// The same limit as the 60 (kPa) that opens the liquids' states below. Change them together.
constexpr double limit = 60000;  // Pa, stated for the liquid

// The input is taken by value, so the caller's base duty stays as it was.
Input with(Input input, const char* hot_fluid, const char* hot_states, const char* cold_fluid,
           const char* cold_states) {
  input.hot_fluid = hot_fluid, input.hot_states = hot_states;
  input.cold_fluid = cold_fluid, input.cold_states = cold_states;
  return input;
}

// The leading digit is 0 for a refrigerant and 2 for a liquid; the test of pressure limits relies
// on it to find the refrigerant's side.
const char *water = "2 1 F 200 F", *glycol = "2 1 F 202 30", *ammonia = "0 1 F 21 F", *r134a = "0 1 F 14 F";

// The mean differences can be checked by hand. For glycol_water the ends differ by 14 - 2 = 12 K
// and 8 + 2 = 10 K, and 2 / ln(12 / 10) is 10.97. For flooded_ammonia they are 8 and 4 K against
// -9 °C, so 4 / ln 2 is 5.77. The last row's refrigerant adds 20 K of desuperheating to its latent
// heat.
const Service services[] = {
    {"water_water", with({}, water, "60 F F  40 F F  30 F F", water, "60 F F  22 F F  32 F F  F F"), hot, 41790, 41810,
     8, 0.005},
    {"glycol_water", with({}, water, "60 F F  14 F F  8 F F", glycol, "60 F F  -2 F F  2 F F  F F"), cold, 14520, 25160,
     10.97, 0.02},
    {"flooded_ammonia",
     with(flooded_evaporator(), glycol, "60 F F  -1 F F  -5 F F", ammonia, "F -9.1 F  F F -1  -9 F 0.5  F F"), hot,
     14480, 646500, 5.77, 0.12},
    {"dry_r134a", with(dry_evaporator(), water, "60 F F  12 F F  7 F F", r134a, "F F F  F F 0.25  2 F 2  5 F"), hot,
     20980, 151500, 7.21, 0.35},
    {"ammonia_condenser", with(condenser(), ammonia, "F F F  34 F 1  F F 0", water, "60 F F  25 F F  30 F F  F F"),
     cold, 20900, 1127000, 6.17, 0.02},
    {"r134a_condenser", with(condenser(), r134a, "F 60 F  40 F 2  F F 0", water, "60 F F  25 F F  30 F F  F F"), cold,
     20900, 163400 + 20 * 1085, 12.33, 0.2},
};

TEST(ReferenceDuties, TheChannelModelMeetsTheHandCalculations) {
  const auto searched = [](Input input) {
    // Only the copy's kind of calculation changes, so the same evaporator and cooler can be
    // designed afterwards.
    input.header[2] = '5';
    return rate(input);
  };
  const auto designed = [](Input input, const char* duty) {
    // The duty reads as kilowatts, margin in percent, fouling, and a last field left unstated.
    input.design().duty = duty;
    return rate(input);
  };
  const Input evaporator =
      with(flooded_evaporator(), glycol, "61.5 F F  -1 F F  -5 F F", ammonia, "F -9.1 F  F F -1  -9 F 0.5  F F");
  const Input cooler = with(condenser(), ammonia, "F F F  34 F 1  F F 0", water, "59 F F  25 F F  30 F F  F F");
  EXPECT_NEAR(searched(evaporator)("Dew Point, Cold side"), -7.7, 0.2);
  EXPECT_NEAR(searched(cooler)("Dew Point, Hot side"), 32.3, 0.2);
  EXPECT_NEAR(designed(evaporator, "262 10 2e-5 F")("Number Of Plates"), 56, 2);
  EXPECT_NEAR(designed(cooler, "320.4 10 2e-5 F")("Number Of Plates"), 42, 2);
}

class DutyGrid : public testing::TestWithParam<Service> {
 protected:
  /// The pack of the design, rated as a given one.
  static ItemResult rated_again(Input input, const ItemResult& designed) {
    // Switches the calculation from designing to rating a stated pack. The channels are taken from
    // the first group of the first section, so a design with several groups would not be carried
    // over whole.
    input.header[2] = '4';
    const auto of = [&](int side) {
      const ChannelGroup& group = designed.sides[side].passes.sections[0].groups[0];
      return pack(group.channelType, group.channels);
    };
    input.hot_passes = of(hot), input.cold_passes = of(cold);
    return OpenRating(input).result();
  }

  // Checks the heat in three independent ways: as reported, as mass flow times heat per kilogram
  // on both streams, and as coefficient times area times mean difference. Ratios to 1 make one
  // relative tolerance serve loads from 20 to 2000 kW.
  void check(const ItemResult& result, double watts) const {
    const Service& service = GetParam();
    // The sides are numbered 0 and 1, so 1 minus one of them is the other.
    const ItemResultSide &liquid = result.sides[service.liquid_side], &other = result.sides[1 - service.liquid_side];
    EXPECT_NEAR(result.heatLoad / watts, 1, 0.001);
    EXPECT_NEAR(liquid.massFlow * service.liquid_heat / watts, 1, 0.005);
    EXPECT_NEAR(other.massFlow * service.other_heat / watts, 1, 0.005);
    EXPECT_NEAR(result.serviceK * result.effectivePlateArea * result.meanTemperatureDifference / watts, 1, 0.005);
    // In the channel model the mean also bears the two end channels, which are heated from one face only.
    const bool by_zones = service.input.tail == "0 0 0";
    // The extra allowance shrinks as the pack grows: 0.01 for 40 plates, 0.001 for 400.
    EXPECT_NEAR(result.meanTemperatureDifference / service.mean_difference, 1,
                service.mean_tolerance + (by_zones ? 0 : 0.4 / result.plates));
    // The duty asks for 10 %; the bound lies slightly lower to allow for rounding.
    EXPECT_GE(result.margin, 0.0995);
    // The channel model holds a limit against the channels alone; the server allows for the ports.
    EXPECT_LE(by_zones ? liquid.totalPressureDrop : liquid.channelPressureDrop, limit);
  }
};

TEST_P(DutyGrid, DesignsBalanceGrowWithTheDutyAndHoldWhenRatedAgain) {
  // The loads must rise within each list, because every design has to need more plates than the
  // one before.
  for (const auto& [plate, loads] :
       {std::pair{"315", std::vector{20, 50, 120, 300}}, {"800", {300, 700, 1200, 2000}}}) {
    int plates_before = 0;
    for (const int kilowatts : loads) {
      Input input = GetParam().input;
      input.design().duty = std::to_string(kilowatts) + " 10 2e-5 F";
      // The plate's family goes with the model: one prefix for inputs by zones, the other for the
      // channel model.
      input.plates = std::string("1 \"") + (input.tail == "0 0 0" ? "PG" : "SW") + plate + "\" 1 0.5";
      SCOPED_TRACE(input.plates + ", kW " + input.duty);
      const ItemResult designed = OpenRating(input).result();
      check(designed, 1000.0 * kilowatts);
      EXPECT_GT(designed.plates, plates_before);
      plates_before = designed.plates;

      const ItemResult again = rated_again(input, designed);
      EXPECT_NEAR(again.margin, designed.margin, 0.005);
      for (const int side : both_sides) {
        // Friction and head of a condensing vapour nearly cancel.
        const double drop = designed.sides[side].totalPressureDrop;
        // A share of the drop alone would be too strict where it is nearly zero. For 100 Pa the
        // tolerance is 2 + 20 = 22 Pa.
        EXPECT_NEAR(again.sides[side].totalPressureDrop, drop, 0.02 * drop + 20);
      }
    }
  }
}

TEST(Design, NoPlateKnowsWhichOthersAreOffered) {
  const auto designed = [](Input input, const std::vector<std::string>& plates) {
    // The plate text starts with the number of candidates and then repeats name and figures for
    // each, so the count must match the list.
    input.plates = std::to_string(plates.size());
    for (const std::string& plate : plates) input.plates += " \"" + plate + "\" 1 0.5";
    OpenRating rating(input.design());
    rating.result();
    return rating.calculation.results;
  };
  std::vector<Input> inputs = {
      with(condenser(), "0 1 F 16 F", "F 85 F  47.5 F 2  F F 0", water, "F F F  39 F F  44.5 F F  F F")};
  for (const Service& service : services) inputs.push_back(service.input);
  const std::vector<std::string> plates = {"GX48", "SW480", "SW155", "SW800"};
  for (Input& input : inputs) {
    // With no margin or fouling asked for, the duty itself decides the size.
    input.duty = "300 0 0 F";
    const ItemResults forwards = designed(input, plates);
    const ItemResults backwards = designed(input, {plates.rbegin(), plates.rend()});
    for (std::size_t i = 0; i < plates.size(); ++i) {
      SCOPED_TRACE(input.hot_states + " on " + plates[i]);
      // Candidate i of the forward list stands at 3 - i in the reversed one. Equality is exact,
      // since anything carried over from one candidate to the next would show in the last digits.
      EXPECT_EQ(forwards[i].plates, backwards[plates.size() - 1 - i].plates);
      EXPECT_EQ(forwards[i].margin, backwards[plates.size() - 1 - i].margin);
    }
    // SW480 is number 1 in the forward list, so on its own it must give the same margin.
    EXPECT_EQ(designed(input, {"SW480"})[0].margin, forwards[1].margin);
  }
}

TEST(Design, ATighterLimitNeverGetsFewerPlatesAndOneThatIsKeptAnywayChangesNothing) {
  struct Case {
    Input input;
    // Starts with a space and lacks the first field, as the pressure limit is put in front of it
    // in the loop.
    const char* refrigerant_states;
  };
  const Case cases[] = {{flooded_evaporator(), " -9.1 F  F F -1  -9 F 0.5  F F"},
                        {dry_evaporator(), " F F  F F 0.1  2 F 2  5 F"},
                        {condenser(), " F F  34 F 1  F F 0"}};
  for (const auto& [duty, states] : cases)
    for (const char* plate : {"SW315", "SW480", "SW800"}) {
      Input input = duty;
      input.design().plates = std::string("1 \"") + plate + "\" 1 0.5";
      const int side = duty.hot_fluid.starts_with('0') ? hot : cold;
      // A reference into the input, so assigning to it restates the limit for the next rating.
      std::string& stated = side == hot ? input.hot_states : input.cold_states;
      const ItemResult unlimited = OpenRating(input).result();
      int plates_before = unlimited.plates;
      // The limits get tighter from step to step. The plate count may therefore only stay or rise,
      // starting from the design without a limit.
      for (const double kilopascal : {6.0, 3.0, 1.5}) {
        stated = std::to_string(kilopascal) + states;
        SCOPED_TRACE(input.plates + input.hot_states + input.cold_states);
        OpenRating rating(input);
        if (!CalculateNow(rating.calculation)) break;  // nor will a tighter one
        const ItemResult& result = rating.calculation.CurrentResults();
        EXPECT_LE(result.sides[side].channelPressureDrop, 1000 * kilopascal);
        EXPECT_GE(result.plates, plates_before);
        // If the unlimited design already meets the limit, stating it must not change the count.
        // With 2 kPa, for instance, the limits of 6 and 3 change nothing and 1.5 does.
        if (unlimited.sides[side].channelPressureDrop <= 1000 * kilopascal) {
          EXPECT_EQ(result.plates, unlimited.plates);
        }
        plates_before = result.plates;
      }
    }
}

TEST(Design, APackFitsItsFrameAndKeepsItsMarginToTheLastPlate) {
  constexpr int frame = 250;
  Input input = with(dry_evaporator(), water, "F F F  12 F F  7 F F", r134a, "F F F  F F 0.25  2 F 2  5 F");
  input.design().plates = R"(1 "SW155" 1 0.5)";
  int largest = 0;
  // The load rises until no pack fits, so `largest` ends as the plate count of the last one that
  // did. The slack of 4 below leaves room for the jump between loads 5 kW apart.
  for (int kilowatts = 180; kilowatts <= 260; kilowatts += 5) {
    input.duty = std::to_string(kilowatts) + " 10 2e-5 F";
    OpenRating rating(input);
    if (!CalculateNow(rating.calculation)) break;
    const ItemResult& result = rating.calculation.CurrentResults();
    EXPECT_GE(result.margin, 0.0999);
    largest = result.plates;
  }
  EXPECT_LE(largest, frame);
  EXPECT_GE(largest, frame - 4) << "the frame can be filled";
}

// The names become part of the test names, so each service needs its own, made of letters, digits
// and underscores.
INSTANTIATE_TEST_SUITE_P(Plates, DutyGrid, testing::ValuesIn(services),
                         [](const auto& info) { return info.param.name; });

}  // namespace
}  // namespace hxplate::test
