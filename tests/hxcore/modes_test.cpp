/*
 * Runs the calculation in its different modes on three sets of cards, a flooded evaporator, a
 * condenser and a dry evaporator, and checks the results against independent values and against
 * each other. A test changes a copy of the cards, runs it and reads the shared result, which the
 * next run overwrites, so values needed later are copied first. Many sizing tests rate the pack
 * that was found, and one a size smaller, to show that it is the smallest. The mapping, simulation
 * and correlation modes are read back from their result files, and the last test damages the card
 * files themselves.
 */
#include <gtest/gtest.h>

#include "tests/hxcore/rig.h"

namespace hxcore {
namespace {

struct Modes : testing::Test, Rig {
  /// The numbers of the last `count` lines of a result file, without a leading word.
  static std::vector<CardRecord> last_lines(const char* name, std::size_t count) {
    // Lines that yield no numbers, such as headings, are passed over.
    std::vector<CardRecord> lines;
    std::ifstream file(name);
    for (std::string line; std::getline(file, line);)
      if (const auto numbers = ParseCardLine(line.starts_with("calc") ? line.substr(4) : line);
          numbers && numbers->count)
        lines.push_back(*numbers);
    EXPECT_EQ(lines.size(), count);
    // The file must hold exactly this many lines of numbers. When it does not, the check has
    // already failed, and this brings the list to the size that the callers index without looking.
    lines.resize(count);
    return lines;
  }

  // The flooded evaporator with the outlet temperature of the glycol left free, so that its flow
  // is given and the outlet follows from the heat.
  static Cards glycol_flow_given(Mode mode) {
    Cards cards = cards_of(flooded_evaporator);
    cards.global.mode = mode;
    cards.global.side[side1].FreeT = Free::outlet;
    return cards;
  }
};

// The expected values come from an independent calculation.
struct Duty {
  const char* cards;
  // The side without phase change. Its flow is the one held in the performance run, and it gets
  // the extra channel in sizing.
  int liquid;
  // Heat in kW, margin in percent, drops in kPa. The flooded evaporator shows why there are two
  // performance values: with its temperatures held it reaches 340 kW, with its flow held only 251
  // kW, as the glycol then leaves colder.
  double heat, margin, overall, drop1, drop2, heat_at_its_flow, heat_at_its_temperatures, channels_for_10_percent;
};
constexpr Duty duties[] = {{flooded_evaporator, side1, 200.0, 45.3, 2068, 32.9, 3.33, 251, 340, 28},
                           {condenser, side2, 494.1, 11.4, 3347, 1.93, 63.3, 541, 579, 25},
                           {dry_evaporator, side1, 60.0, 19.5, 1698, 28.8, 17.7, 65.9, 69.7, 39}};

TEST_F(Modes, RatingPerformanceAndSizingOfThreeDuties) {
  for (const Duty& duty : duties) {
    SCOPED_TRACE(duty.cards);
    Cards cards = cards_of(duty.cards);
    ASSERT_EQ(run(cards), status::ok);
    EXPECT_NEAR(result.heat_load / duty.heat, 1, 0.005);
    EXPECT_NEAR(result.heat_margin, duty.margin, 1);
    EXPECT_NEAR(result.overall_coefficient / duty.overall, 1, 0.03);
    EXPECT_NEAR(result.total_drop[side1] / duty.drop1, 1, 0.03);
    EXPECT_NEAR(result.total_drop[side2] / duty.drop2, 1, 0.03);
    // Kept here because the next run overwrites the result, and the second performance run needs
    // the flow of the rating.
    const double liquid_flow = result.mass_flow[duty.liquid];

    Cards performance = cards;
    performance.global.mode = Mode::performance;
    ASSERT_EQ(run(performance), status::ok);
    EXPECT_NEAR(result.heat_load / duty.heat_at_its_temperatures, 1, 0.03);
    // Swaps what is given: the outlet becomes free and the flow of the rating takes its place.
    performance.global.side[duty.liquid].FreeT = Free::outlet;
    performance.global.side[duty.liquid].M = liquid_flow;
    ASSERT_EQ(run(performance), status::ok);
    EXPECT_NEAR(result.heat_load / duty.heat_at_its_flow, 1, 0.03);

    cards.global.mode = Mode::sizing;
    cards.global.Margin = 10;
    cards.global.side[side1].FreeT = Free::outlet;
    // In sizing the numbers of channels on the cards are the most that the frame can take, not the
    // size to be rated. The liquid side has one channel more, so that it lies outside on both ends
    // of the pack.
    cards.global.side[duty.liquid].Nch = 200;
    cards.global.side[other_side(duty.liquid)].Nch = 199;
    ASSERT_EQ(run(cards), status::ok);
    EXPECT_EQ(result.channels[side1], duty.channels_for_10_percent);
    EXPECT_NEAR(result.heat_load / duty.heat, 1, 0.005);
  }
}

TEST_F(Modes, SizingByAPressureDropReportsTheDutyAndItsSpareArea) {
  Cards cards = glycol_flow_given(Mode::sizing);
  cards.global.Margin = 10;
  cards.global.side[side1].dPMax = 20;
  // The frame on the cards has too few channels for 20 kPa, which is an error of its own and not a
  // result over the limit.
  EXPECT_EQ(run(cards), status::unit_too_small);
  cards.global.side[side1].Nch = 200;
  cards.global.side[side2].Nch = 199;
  ASSERT_EQ(run(cards), status::ok);
  // A margin of 10 % alone needs 28 channels, as the table of duties shows. The pressure drop asks
  // for 52, so the spare area grows from 10 to about 60 %, while the heat reported stays that of
  // the duty.
  EXPECT_EQ(result.channels[side1], 52);
  EXPECT_NEAR(result.heat_load, 200, 1);
  EXPECT_NEAR(result.heat_margin, 60.5, 0.5);
}

TEST_F(Modes, SizingFindsTheSmallestPackThatKeepsTheRefrigerantsLimitWhileItDoesTheDuty) {
  struct Case {
    const char* cards;
    int side;
    double limit;
    int frame;
  };
  // The full frame of the flooded evaporator is over its limit: behind so slow a flow the channels stand full of
  // liquid.
  constexpr Case cases[] = {{dry_evaporator, side2, 10, 124},
                            {dry_evaporator, side2, 6, 124},
                            {condenser, side1, 1, 124},
                            {flooded_evaporator, side2, 3.5, 250}};
  for (const Case& c : cases) {
    SCOPED_TRACE(formatted("%s, %g kPa", c.cards, c.limit));
    // Two copies: one finds the size, the other rates that size and its neighbour without the
    // limit.
    Cards rating = cards_of(c.cards), sizing = rating;
    sizing.global.mode = Mode::sizing;
    sizing.global.Margin = 10;
    sizing.global.side[side1].FreeT = Free::outlet;
    sizing.global.side[c.side].dPMax = c.limit;
    for (SideCard& side : sizing.global.side) side.Nch = c.frame;
    ASSERT_EQ(run(sizing), status::ok) << host.text;
    const int channels = whole(result.channels[side1]);
    // Also checks that the margin is above 10 % at both sizes, so it is the pressure drop and not
    // the area that sets the size. The limit is held against the drop in the channels, not against
    // the total drop.
    const auto drop_with = [&](int number) {
      for (SideCard& side : rating.global.side) side.Nch = number;
      EXPECT_EQ(run(rating), status::ok);
      EXPECT_GT(result.heat_margin, 10);
      return result.channel_drop[c.side].total;
    };
    EXPECT_LE(drop_with(channels), c.limit);
    // One channel fewer breaks the limit, so the pack that was found is the smallest.
    EXPECT_GT(drop_with(channels - 1), c.limit);
  }
}

TEST_F(Modes, SizingFindsTheSmallPackOfASmallDutyInALargeFrame) {
  Cards cards = glycol_flow_given(Mode::sizing);
  cards.global.Margin = 10;
  for (SideCard& side : cards.global.side) side.Nch = 320;
  for (const double kilowatts : {2, 6, 20}) {
    // The flow for 200 kW scaled down in proportion, which keeps the temperatures of the duty: 2
    // kW gets 0.141 kg/s.
    cards.global.side[side1].M = 14.061 * kilowatts / 200;
    ASSERT_EQ(run(cards), status::ok) << host.text;
    EXPECT_NEAR(result.heat_load, kilowatts, 0.01 * kilowatts);
    // Allows one channel for 2 kW, two for 6 kW and five for 20 kW, against the 320 of the frame
    // from which the search has to come down.
    EXPECT_LE(result.channels[side1], 1 + 0.2 * kilowatts);
  }
}

TEST_F(Modes, SizingShowsBetweenWhichSizesItSearches) {
  Cards cards = glycol_flow_given(Mode::sizing);
  cards.global.Margin = 10;
  cards.global.side[side1].dPMax = 20;
  for (SideCard& side : cards.global.side) side.Nch = 200;
  ASSERT_EQ(run(cards), status::ok) << host.text;
  // Begins at the heading of the table. If the heading is absent, substr throws and the test
  // fails.
  std::istringstream text(host.text.substr(host.text.find("  SIZING    Nch1     Min     Max   Qmarg")));
  std::string line;
  std::getline(text, line);
  int steps = 0, step, size, least, largest;
  // Reads four whole numbers and skips the rest of the row. Where the table ends, the read fails
  // at the step number, so the other three still hold the last row for the checks below.
  while (text >> step >> size >> least >> largest && std::getline(text, line)) {
    EXPECT_EQ(step, ++steps);
    EXPECT_LE(least, size) << "step " << step;
    EXPECT_LE(size, largest) << "step " << step;
  }
  EXPECT_GT(steps, 5);
  // The search has closed in: both bounds have met at the size that is reported.
  EXPECT_EQ(size, result.channels[side1]);
  EXPECT_EQ(least, size);
  EXPECT_EQ(largest, size);
}

TEST_F(Modes, SizingBeginsAgainWhenThePressureDropMovesTheRefrigerantsOutlet) {
  const auto to_be_sized = [](const char* duty) {
    Cards cards = cards_of(duty);
    cards.global.mode = Mode::sizing;
    cards.global.side[side1].FreeT = Free::outlet;
    for (SideCard& side : cards.global.side) side.Nch = 100;
    return cards;
  };
  Cards from_the_inlet = to_be_sized(flooded_evaporator);
  ASSERT_EQ(run(from_the_inlet), status::ok) << host.text;
  const float channels = result.channels[side1];
  // Marches from the other end of the refrigerant. Its state at the outlet then depends on a
  // pressure drop that changes with the size, so the sizing has to begin again.
  from_the_inlet.global.Z1 = -1;
  ASSERT_EQ(run(from_the_inlet), status::ok) << host.text;
  EXPECT_TRUE(host.has_shown("for EVAPORATOR"));
  EXPECT_NEAR(result.side2.saturation_temperature[from_the_inlet.global.outlet_place(side2)], -10, 0.1);
  // The direction of the march may shift the size by one channel at most.
  EXPECT_NEAR(result.channels[side1], channels, 1);

  ASSERT_EQ(run(to_be_sized(condenser)), status::ok) << host.text;
  EXPECT_TRUE(host.has_shown("FINAL sizing iteration for CONDENSATION"));
  EXPECT_NEAR(result.duty_saturation_temperature[side1].out, result.side1.saturation_temperature[1], 0.02);
}

TEST_F(Modes, SizingByModulesFindsTheFewestThatKeepTheMargin) {
  for (const Duty& duty : duties) {
    SCOPED_TRACE(duty.cards);
    Cards rating = cards_of(duty.cards);
    for (SideCard& side : rating.global.side) side.Nch = 6;
    Cards sizing = rating;
    sizing.global.mode = Mode::sizing;
    sizing.global.Margin = 10;
    sizing.global.Modules = 20;
    sizing.global.side[side1].FreeT = Free::outlet;
    ASSERT_EQ(run(sizing), status::ok) << host.text;

    // The result counts channels, and a module has 6 of them on a side: 30 channels would be 5
    // modules.
    rating.global.Modules = whole(result.channels[side1]) / 6;
    ASSERT_EQ(run(rating), status::ok);
    EXPECT_GT(result.heat_margin, 10);
    // With one module fewer the margin must fall below 10 %, or the number found was not the
    // fewest.
    --rating.global.Modules;
    ASSERT_EQ(run(rating), status::ok);
    EXPECT_LT(result.heat_margin, 10);
  }
}

TEST_F(Modes, TheLastChannelOfAPackGetsLessRefrigerantThanTheFirstAtTheSameDrop) {
  Cards cards = glycol_flow_given(Mode::performance);
  SideCard &glycol = cards.global.side[side1], &ammonia = cards.global.side[side2];
  ammonia.FreeT = Free::outlet;
  ammonia.M = 0.3087;
  // The drops of the whole pack as the rating of this evaporator finds them. With both outlets
  // free the flows are adjusted until these drops are met, so the flow on the card is not the one
  // that results.
  glycol.dPMax = 32.9, ammonia.dPMax = 3.33;
  const auto ammonia_flow = [&](double channel) {
    cards.global.dlport = channel;
    EXPECT_EQ(run(cards), status::ok) << host.text;
    // The comparison of the flows means something only if both runs really reach the given drops,
    // here within 0.6 %.
    for (const int s : both_sides) EXPECT_NEAR(result.total_drop[s] / cards.global.side[s].dPMax, 1, 0.006);
    return result.mass_flow[side2];
  };
  // The last channel, at +1, must get at least 10 % less than the first, at -1.
  EXPECT_LT(ammonia_flow(+1), 0.9 * ammonia_flow(-1));
}

TEST_F(Modes, TheFlowsOfAnEndChannelAreFoundWhateverTheirPowerInThePressureDrop) {
  for (const Duty& duty : duties) {
    Cards cards = cards_of(duty.cards);
    ASSERT_EQ(run(cards), status::ok);
    cards.global.mode = Mode::performance;
    for (const int s : both_sides) {
      cards.global.side[s].FreeT = Free::outlet;
      // Holds both flows at those of the rating, so the run that follows supplies reference drops
      // in the same mode as the end channels.
      cards.global.side[s].M = result.mass_flow[s];
    }
    ASSERT_EQ(run(cards), status::ok);
    // A copy, since the runs in the loop overwrite the result.
    const ExternalData pack = result;
    struct End {
      double factor, channel;
    };
    // The factors move the wanted drops to both sides of the reference, so that the search for the
    // flows has to go down as well as up.
    for (const auto [factor, channel] : {End{0.7, -1}, {1, -1}, {1, 1}, {1.5, -1}, {1.5, 1}}) {
      SCOPED_TRACE(formatted("%s, %g times the drops, channel %g", duty.cards, factor, channel));
      cards.global.dlport = channel;
      for (const int s : both_sides) cards.global.side[s].dPMax = factor * pack.total_drop[s];
      ASSERT_EQ(run(cards), status::ok) << host.text;
      // The tolerance grows with the factor and so stays at 0.6 % of the wanted drop: 0.009 for a
      // factor of 1.5.
      for (const int s : both_sides) EXPECT_NEAR(result.total_drop[s] / pack.total_drop[s], factor, 0.006 * factor);
    }
  }
}

TEST_F(Modes, AnEvaporatorMarchedFromItsOutletArrivesAtTheInletTemperatureOfTheCard) {
  Cards cards = glycol_flow_given(Mode::performance);
  cards.global.side[side1].Nch = cards.global.side[side2].Nch = 25;
  cards.global.side[side2].FreeT = Free::outlet;
  cards.global.side[side2].M = 0.3087;
  ASSERT_EQ(run(cards), status::ok) << host.text;
  const double from_the_inlet = result.heat_load;
  cards.global.Z1 = -1;
  ASSERT_EQ(run(cards), status::ok) << host.text;
  // The march starts at the outlet, whose state is not known beforehand, and must be repeated
  // until it meets the -10 °C of the card at the inlet.
  EXPECT_NEAR(result.side2.saturation_temperature[cards.global.inlet_place(side2)], -10, 0.05);
  EXPECT_NEAR(result.heat_load / from_the_inlet, 1, 0.015);
}

TEST_F(Modes, AreaMarginIterationFindsWhatAPressureDropLeavesToSpare) {
  Cards cards = glycol_flow_given(Mode::sizing);
  // A negative margin is no demand: it asks sizing to find the margin that is left once the
  // pressure drop has set the size. Rating refuses it with a status of its own, as the end of this
  // test shows.
  cards.global.Margin = -120;
  cards.global.side[side1].dPMax = 20;
  cards.global.side[side1].Nch = 200;
  cards.global.side[side2].Nch = 199;
  ASSERT_EQ(run(cards), status::ok) << host.text;
  EXPECT_NEAR(result.area_margin, 70.5, 3);
  cards.global.mode = Mode::rating;
  EXPECT_EQ(run(cards), status::no_area_margin);
}

TEST_F(Modes, ImpossibleAndAbortedDutiesEndWithTheirError) {
  Cards cards = cards_of(flooded_evaporator);
  host.abort_at_query = 2;
  EXPECT_EQ(run(cards), status::aborted);
  // Switches the abort off again, so that the errors below come from the duty.
  host.abort_at_query = 0;
  for (const double evaporating : {-5, 5}) {
    SideCard& ammonia = cards.global.side[side2];
    // Temperatures and pressures of both ends are set together, the pressures as saturation
    // temperatures, so the card stays consistent and only the evaporating level is impossible.
    ammonia.Tin = ammonia.Tut = ammonia.Pin = ammonia.Put = evaporating;
    EXPECT_EQ(run(cards), status::not_converged);
    EXPECT_TRUE(host.has_shown(" 9  ERROR:   performance conv\n"));
  }
}

TEST_F(Modes, MappingWritesALineACase) {
  const Cards cards = glycol_flow_given(Mode::mapping);
  ASSERT_EQ(run(cards), status::ok);
  const auto lines = last_lines("MAP.RES", 3);
  // Heat is written in W here, unlike the result in kW. The middle case agrees with the 251 kW of
  // the flooded evaporator at its given flow.
  constexpr double heat[] = {224e3, 251e3, 270e3}, drop[] = {50.7, 30.6, 20.7};
  for (int i = 0; i < 3; ++i) {
    EXPECT_NEAR(lines[i][7] / heat[i], 1, 0.03);
    EXPECT_NEAR(lines[i][8] / drop[i], 1, 0.03);
  }
  // Without its input file the mode ends with the error for an unreadable card.
  std::filesystem::remove("MAP.DAT");
  EXPECT_EQ(run(cards), status::unreadable_card);
}

TEST_F(Modes, SimulationRatesEachPlateLength) {
  const Cards cards = glycol_flow_given(Mode::simulation);
  ASSERT_EQ(run(cards), status::ok);
  const auto lines = last_lines("SIMUL.RES", 2);
  EXPECT_NEAR(lines[0][5], 251, 7);
  EXPECT_NEAR(lines[1][5], 198, 6);
  EXPECT_NEAR(lines[1][8], 20.4, 0.6);

  const std::string points = text_of("SIMUL.DAT");
  const std::size_t cut = points.find(" 0 0 0.1");
  // Cuts off the end of one line but keeps its line break, so the line has too few numbers while
  // the lines after it stay whole.
  write_file("SIMUL.DAT", points.substr(0, cut) + points.substr(points.find('\n', cut)));
  EXPECT_EQ(run(cards), status::unreadable_card);
}

TEST_F(Modes, CorrelationTestFindsTheFoulingThatUsesUpTheMargin) {
  Cards cards = glycol_flow_given(Mode::correlation_test);
  cards.global.side[side2].FreeT = Free::inlet;
  cards.global.Rf = 0;
  cards.global.params.heat_test = 1;
  ASSERT_EQ(run(cards), status::ok);
  // The fouling is found by the run, which is why the cards begin with none.
  EXPECT_NEAR(last_lines("TEST.RES", 2)[1][8], 3.2, 0.2) << host.text;
}

TEST_F(Modes, SimulationWidensTheRangeUntilThePressureDropKeepsItsLimit) {
  // Columns of a result line, counted from 0.
  constexpr int heat = 5, drop = 8, outlet = 10;
  Cards cards = cards_of(flooded_evaporator);
  cards.global.mode = Mode::simulation;
  const auto with_limit = [&](const std::string& limit) {
    // Lays the files out afresh, because the preceding call has already replaced the text that is
    // searched for below.
    lay_out(flooded_evaporator);
    std::string points = text_of("SIMUL.DAT");
    // Replaces two characters, the blank and the first 0, so " 0 0 0.1" becomes " 30 0 0.1" for a
    // limit of 30.
    write_file("SIMUL.DAT", points.replace(points.find(" 0 0 0.1"), 2, " " + limit));
    EXPECT_EQ(run(cards), status::ok) << host.text;
    return last_lines("SIMUL.RES", 2);
  };
  const auto free = with_limit("0"), limited = with_limit("30");
  EXPECT_EQ(free[0][outlet], -6);
  EXPECT_GT(free[0][drop], 60);
  EXPECT_NEAR(limited[0][drop], 28, 1) << "the ports take the rest";
  // Against a limit the glycol gets less flow. It then cools further than the -6 °C asked for and
  // the heat falls too, which the next check confirms.
  EXPECT_LT(limited[0][outlet], -6.5);
  EXPECT_LT(limited[0][heat], free[0][heat]);
  EXPECT_EQ(limited[1][outlet], -6) << "the short plate keeps the limit, and the card's outlet with it";
}

TEST_F(Modes, SimulationFindsACondensersOutletWhateverWasTriedBefore) {
  constexpr int outlet = 10;
  const std::string point = "30 0.91 0.006 497.656 0.183 0.348 0.663 0.006 497.656 0.183 0.348 0.663\n";
  for (const double limit : {1.9, 1.7, 1.5}) {
    Cards cards = cards_of(condenser);
    cards.global.mode = Mode::simulation;
    const std::string general = formatted("2 0.47912 0.91 1.17 0.45 %g 0 0.15 0.15 0.15 0.15 0\n", limit);
    // The same point is written twice. The second is calculated after the first has left its trial
    // values behind, so equal lines show that the answer does not depend on them.
    write_file("SIMUL.DAT", "title\npoints\n" + general + "beta\n" + point + point);
    ASSERT_EQ(run(cards), status::ok) << host.text;
    const auto lines = last_lines("SIMUL.RES", 2);
    ASSERT_EQ(lines[0].count, 13) << "an empty line stands for no answer";
    EXPECT_LT(lines[0][outlet], 34);
    // The outlet is found by meeting the limit, not just by staying below it: 1.9 kPa is met
    // within 0.02.
    EXPECT_NEAR(result.total_drop[side1], limit, 0.011 * limit);
    // Starts at 1, so the first column is left out of the comparison.
    for (int column = 1; column < CardRecord::capacity; ++column)
      EXPECT_EQ(lines[0][column], lines[1][column]) << column;
  }
}

TEST_F(Modes, ATraceShowsThePassesAndTheNodes) {
  Cards cards = cards_of(dry_evaporator);
  cards.global.params.trace_level = 1;
  ASSERT_EQ(run(cards), status::ok);
  EXPECT_TRUE(host.has_shown("  RATING       (limit = 0.10   max iter = 20)\n"));
  // Level 1 shows the passes only; the nodes come with level 3.
  EXPECT_FALSE(host.has_shown("Node"));
  cards.global.params.trace_level = 3;
  ASSERT_EQ(run(cards), status::ok);
  EXPECT_TRUE(host.has_shown("FR2  FR1\n   0    7.000   12.000    2.000   1.0000"));
  EXPECT_TRUE(host.has_shown(" **** one step too far\n"));
  // Built from the result itself, so the trace and the returned heat load must agree.
  EXPECT_TRUE(host.has_shown(formatted("%8.2f    3    1\n", result.heat_load)));
}

TEST(Cards, EveryCutOfEveryCardIsItsReadingErrorAndLeavesNoEarlierResult) {
  lay_out(flooded_evaporator);
  for (const std::string name : {"FYS1.DAT", "FYS2.DAT", "GEO.DAT", "LOCAL.DAT", "GLOBAL.DAT"}) {
    // A good run first, so that there is an earlier result which the failing run could leave
    // behind. It also shows that a null host is accepted.
    ASSERT_EQ(CalculateW4K(nullptr), status::ok);
    const std::string whole_card = text_of(name.c_str());
    // Spoils just the last character before the line break, which leaves the length of the card
    // unchanged.
    std::vector<std::string> damaged = {whole_card.substr(0, whole_card.size() - 2) + "x\n"};
    // Cuts 1, 8, 15 and so on characters from the end. The first takes a single character and must
    // already be an error; steps of 7 reach breaks within numbers and between them without a run
    // for each position.
    for (std::size_t cut = 1; cut <= whole_card.size(); cut += 7)
      damaged.push_back(whole_card.substr(0, whole_card.size() - cut));
    for (const std::string& text : damaged) {
      std::filesystem::remove(name);
      write_file(name.c_str(), text);
      RecordingHost host;
      ASSERT_EQ(CalculateW4K(&host), status::unreadable_card) << text;
      ASSERT_TRUE(host.has_shown("ERROR: reading " + name));
      // The result can still be read after a failure, but it has been cleared.
      ASSERT_EQ(ResultsW4K()->heat_load, 0);
      ASSERT_EQ(ProfileW4K(block::side1, row::temperature)[1], 0);
    }
    // Puts the card right again, so that in the next round only the next file is damaged.
    write_file(name.c_str(), whole_card);
  }
}

}  // namespace
}  // namespace hxcore
