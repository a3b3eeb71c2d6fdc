/*
 * Checks how a pack is chosen for a duty: channel types and counts, number of units, candidate
 * plates, packs from stock, and the ports that go with a plate. Most tests design from a text
 * input and read the result. Those on plate families instead take a plate, change its name and
 * kind, and call the sizing or port rules on a runner directly. Values set on the rating's item
 * must be in place before the result is asked for, because that is when the calculation runs.
 */
#include <gtest/gtest.h>

#include "hxplate/design/candidate_design.h"
#include "hxplate/design/plate_count.h"
#include "hxplate/design/plate_rules.h"
#include "hxplate/zones/pack.h"
#include "tests/hxplate/open_rating.h"

namespace hxplate::test {
namespace {

// Gives passes, channels and type of both sides, hot first, as in "1*44 H / 1*44 H".
std::string groupings(const ItemResult& result) {
  return result.sides[hot].passes.GroupingText() + " / " + result.sides[cold].passes.GroupingText();
}

TEST(PackChoice, WaterAgainstWaterMeetsTheHandCalculation) {
  OpenRating rating(Input{}.design());
  const ItemResult& result = rating.result();
  EXPECT_EQ(groupings(result), "1*44 H / 1*44 H");
  EXPECT_NEAR(result.serviceK, 3640, 20);
  // One channel fewer a side would cost about 1.3 points and leave 9.5 %, below the 10 % asked
  // for. That is why the log below calls 43 too small and 44 valid.
  EXPECT_NEAR(result.margin, 0.108, 0.003);
  EXPECT_NEAR(result.sides[hot].totalPressureDrop, 15900, 200);
  EXPECT_NEAR(result.sides[cold].channelPressureDrop, 14600, 200);
  // Looks for a line of the search log by its beginning and end, leaving out the figures between.
  const auto said = [&](const char* start, const char* end) {
    return std::ranges::any_of(rating.sink.lines,
                               [&](const std::string& line) { return line.starts_with(start) && line.ends_with(end); });
  };
  EXPECT_TRUE(said("1  44\tH\t44\tH\tdp=15.", "\tOsurf0.9\tValid"));
  EXPECT_TRUE(said("1  43\tH\t43\tH\tdp=", "\tArea small"));
}

TEST(PackChoice, ATightPressureLimitTakesASofterCorrugationAndIsKept) {
  Input input = Input{}.design();
  // The limit is 6 kPa, whereas the same duty in H channels takes about 15.9 kPa.
  input.hot_states = "6 F F  40 F F  30 F F";
  OpenRating rating(input);
  const ItemResult& result = rating.result();
  EXPECT_EQ(result.sides[hot].passes.sections[0].groups[0].channelType, "M");
  EXPECT_LE(result.sides[hot].totalPressureDrop, 6000);
}

TEST(PackChoice, ADutyBeyondOneFrameTakesTheFewestUnitsAllowed) {
  Input input = Input{}.design();
  input.duty = "2500 10 2e-5 F";
  EXPECT_EQ(rate(input).text, "ERROR : No solution found!");
  OpenRating rating(input);
  // One unit at most is allowed by default, as the failure above shows; here up to five are.
  rating.item.SetUnits(1, 5);
  const ItemResult& result = rating.result();
  EXPECT_EQ(result.units, 2);
  // Each of the two units carries 1250 kW, 2.5 times the 500 kW that needs 44 + 44 + 1 = 89
  // plates, so about 222 are expected. Plates and heat load in the result are those of one unit.
  EXPECT_NEAR(result.plates, 2.5 * 89, 8);
  EXPECT_FLOAT_EQ(result.heatLoad, 1250e3);
}

TEST(PackChoice, FamiliesHaveTheirOwnChannelCounts) {
  struct Case {
    const char *about, *name;
    PlateKind kind;
    int arrangement, hot_channels, cold_channels, plates;
  };
  // 43 channels a side leave a margin of 9.5 %, and each one more adds 1.3.
  const Case cases[] = {
      {"plain", "X", PlateKind::gasketed, arrangement_mode::free, 43, 43, 87},
      {"one more on the hot side", "X", PlateKind::gasketed, arrangement_mode::hot_has_more, 44, 43, 88},
      {"even counts", "RK315TZ", PlateKind::fused, arrangement_mode::free, 44, 44, 89},
      {"modules of four", "X", PlateKind::modular, arrangement_mode::equal, 44, 44, 88},
      {"an extra channel in each module", "X", PlateKind::modular, arrangement_mode::cold_has_more, 48, 60, 120},
  };
  for (const Case& c : cases) {
    Input input = Input{}.design();
    // A margin of 9.3 % lies just under the 9.5 % that 43 channels give, so 43 is the smallest
    // count that will do and each family's rounding shows from there.
    input.duty = "500 9.3 2e-5 F";
    OpenRating rating(input);
    rating.item.optionD = c.arrangement;
    Plate plate = rating.plate();
    // Changes a copy of the plate, so the thermal data stay the same and only the family's
    // counting rules differ.
    plate.name = c.name, plate.kind = c.kind;
    V7Runner runner = rating.runner(plate);
    ASSERT_EQ(SizePlateCount(runner), 0) << c.about;
    EXPECT_EQ(runner.result.sides[hot].passes.ChannelTotal(), c.hot_channels) << c.about;
    EXPECT_EQ(runner.result.sides[cold].passes.ChannelTotal(), c.cold_channels) << c.about;
    // Ordinary packs have one plate more than channels: 43 + 43 + 1 = 87. In modules the closing
    // plate does not come on top: 44 + 44 channels take 88 plates. With an extra channel, 12
    // modules of 4 + 5 channels take 10 plates each, 120 in all.
    EXPECT_EQ(TotalPlateCount(runner), c.plates) << c.about;
  }
}

TEST(PackChoice, OuterChannelsAreTheWeldedOnesOrThoseOfTheLiquid) {
  // The side with one channel more has both outer channels. A result of 1 means the hot side has
  // them, -1 the cold side.
  const auto more_on_hot = [](Input input, const char* plate) {
    input.design().plates = plate;
    OpenRating rating(by_zone_model(input));
    const ItemResult& result = rating.result();
    return result.sides[hot].passes.ChannelTotal() - result.sides[cold].passes.ChannelTotal();
  };
  // On this plate the refrigerant gets the outer channels, whether it condenses on the hot side or
  // boils on the cold one. The two plates further down give them to the liquid instead.
  EXPECT_EQ(more_on_hot(condenser(), R"(1 "SW315" 1 0.5)"), 1);
  EXPECT_EQ(more_on_hot(flooded_evaporator(), R"(1 "SW315" 1 0.5)"), -1);
  EXPECT_EQ(more_on_hot(condenser(), R"(1 "GX155" 1 0.5)"), -1);
  EXPECT_EQ(more_on_hot(flooded_evaporator(), R"(1 "PG315" 1 0.5)"), 1);
}

TEST(PackChoice, CandidatesAreRankedAndEachFailureHasItsText) {
  Input input = Input{}.design();
  input.plates = R"(4 "PG480" 1 0.5 "NONE" 1 0.5 "GX48" 1 0.5 "PG315" 1 0.5)";
  OpenRating rating(input);
  EXPECT_EQ(rating.result().rankLabel, " 1.00");
  const ItemResults& results = rating.calculation.results;
  // Candidates 1 and 2 fail, so the two solved ones are 0 and 3, and 3 less the best is the other.
  const int best = rating.calculation.currentCandidate, second = 3 - best;
  EXPECT_LT(results[best].plateArea, results[second].plateArea);
  // The label is the area relative to the best, with two decimals. Rounding can shift it by 0.005,
  // hence the tolerance.
  EXPECT_NEAR(std::stod(results[second].rankLabel), results[second].plateArea / results[best].plateArea, 0.006);
  EXPECT_EQ(results[1].errorText, "Could not find thermal data for NONE!");
  EXPECT_EQ(results[2].errorText, "No solution found!");
  EXPECT_EQ(results[2].rankLabel, " No sol.");

  EXPECT_EQ(rate(Input{.hot_passes = pack("Q", 9), .cold_passes = pack("Q", 9)}).text,
            "ERROR : Could not find thermal data for selected channel type for PG315!");
}

TEST(PackChoice, TheHostCanAbort) {
  OpenRating rating(Input{}.design());
  rating.sink.abort_after_lines = 3;
  EXPECT_FALSE(CalculateNow(rating.calculation));
  EXPECT_EQ(rating.sink.errors, "Aborted by user!");
  // The search must stop at the very line where the host asks for it, with nothing logged
  // afterwards.
  EXPECT_EQ(rating.sink.lines.size(), 3u);
}

TEST(PackChoice, BlindedChannelsAreListedButDoNotWork) {
  Input input = by_zone_model(condenser());
  OpenRating blinded(input);
  blinded.item.blindOuterWelded = true;
  const ItemResult result = blinded.result();
  // Two of the 30 welded channels are blinded, so the margin must equal that of an open pack with
  // 28, while the listing still shows 30.
  input.hot_passes = pack("HW", 28);
  EXPECT_EQ(groupings(result), "1*30 HW / 1*31 HG");
  EXPECT_FLOAT_EQ(result.margin, OpenRating(input).result().margin);
}

ChannelSetEntry stock(const char* name, const char* type, int first, int second) {
  ChannelSetEntry entry{name, {}};
  entry.sides[0].passes.sections[0] = {1, {{{first, type}}}};
  entry.sides[1].passes.sections[0] = {1, {{{second, type}}}};
  return entry;
}

// Several sets may suit a duty, so these cases fix which wins: fewer units first, then the smaller
// pack, then the earlier in the list. "odd" and "odd too" have 93 channels each, and the first is
// taken, turned about if the hot side must have more.
TEST(PackChoice, OfTheStockTheSmallestValidArrangementIsTaken) {
  struct Case {
    const char *about, *kilowatts, *stated_type;
    int arrangement;
    const char *designation, *groupings;
    int units;
  };
  const Case cases[] = {
      {"the first of two equal ones", "500", "", arrangement_mode::free, "odd", "1*46 H / 1*47 H", 1},
      {"turned about", "500", "", arrangement_mode::hot_has_more, "odd", "1*47 H / 1*46 H", 1},
      {"equal sides", "500", "", arrangement_mode::equal, "large", "1*60 H / 1*60 H", 1},
      {"a stated type", "500", "M", arrangement_mode::free, "soft", "1*70 M / 1*70 M", 1},
      {"two units, though three would be smaller", "1200", "", arrangement_mode::free, "large", "1*60 H / 1*60 H", 2},
  };
  for (const Case& c : cases) {
    Input input = Input{}.design();
    input.duty = std::string(c.kilowatts) + " 10 2e-5 F";
    input.hot_passes = pack(c.stated_type, no_count);
    OpenRating rating(input);
    // At 1200 kW two units carry 600 kW each. Scaled from 44 channels for 500 kW, that takes about
    // 53 a side, so the 60 of "large" are enough. Three units could use a smaller set but are not
    // considered once two will do.
    rating.item.SetUnits(1, 3);
    rating.item.optionD = c.arrangement;
    rating.item.selected[0].channelSets = {stock("large", "H", 60, 60),     stock("tiny", "H", 2, 2),
                                           stock("no margin", "H", 40, 40), stock("odd", "H", 46, 47),
                                           stock("odd too", "H", 47, 46),   stock("soft", "M", 70, 70)};
    // Copied after the sets are filled in, so that both lists hold the same stock.
    rating.item.available = rating.item.selected;
    const ItemResult& result = rating.result();
    EXPECT_EQ(result.designation, c.designation) << c.about;
    EXPECT_EQ(groupings(result), c.groupings) << c.about;
    EXPECT_EQ(result.units, c.units) << c.about;
    EXPECT_GE(result.margin, 0.1f) << c.about;
  }
}

TEST(PlateRules, PortsFollowTheFamilyUnlessTheUserStatesThem) {
  struct Case {
    const char* name;
    PlateKind kind;
    int side;
    float stated_inlet;
    EndValues port, loss;
  };
  // The connections are 0.1 m wide. The cold side has the biggest ones and is the welded side.
  const Case cases[] = {
      {"X", PlateKind::gasketed, hot, not_given, {0.1f, 0.1f}, {0, 0}},
      {"X", PlateKind::gasketed, hot, 0.2f, {0.2f, 0.1f}, {0.375f, 0}},
      {"GX89", PlateKind::brazed_large, hot, not_given, {0.05f, 0.05f}, {9, 6}},
      {"GX89", PlateKind::brazed_large, cold, 0.1f, {0.1f, 0.065f}, {0, 1.6176f}},
      {"GX48", PlateKind::brazed, hot, not_given, {0.025f, 0.025f}, {225, 120}},
      {"X", PlateKind::four_ports, hot, not_given, {0.08f, 0.06f}, {0, 0.5625f}},
      {"X", PlateKind::four_ports, cold, not_given, {0.04f, 0.02f}, {0, 0}},
  };
  for (const Case& c : cases) {
    OpenRating rating(Input{}.design());
    // Only the inlet is stated; the outlet still follows the plate's family. It has to be set
    // before the runner is made.
    rating.item.sides[c.side].SetPortDiameter(inlet, c.stated_inlet);
    Plate plate = rating.plate();
    plate.name = c.name, plate.kind = c.kind;
    // These are millimetres, while the runner's diameters are in metres: 80 becomes 0.08.
    if (c.kind == PlateKind::four_ports) plate.portValue = {20, 40, 60, 80, 80, 30, 40, 20};
    V7Runner runner = rating.runner(plate);
    use_channel_types(runner, {0, 0});
    for (int end : both_ends) {
      EXPECT_NEAR(runner.side[c.side].portDiameter[end], c.port[end], 1e-6) << c.name << c.side << end;
      // For a port half as wide as the connection the area ratio is 4. The expected losses then
      // agree with (4 - 1)² = 9 at the inlet and 0.5 * (4² - 4) = 6 at the outlet. At a quarter of
      // the width the ratio is 16, which gives 225 and 120.
      EXPECT_NEAR(runner.side[c.side].portLoss[end], c.loss[end], 1e-3) << c.name << c.side << end;
    }
  }
}

}  // namespace
}  // namespace hxplate::test
