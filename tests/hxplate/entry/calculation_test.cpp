/*
 * Runs whole calculations the way a host program would, and checks what survives from one call to
 * the next. A test builds an input text, which goes through a file and the reader into a
 * calculation object. CalculateNow, or single steps of it, then leave results in that object and
 * send messages, reports and database questions to the Host. The duty has to be solved before
 * plates are selected or a configuration is checked, so tests that skip CalculateNow run it
 * themselves.
 */
#include "hxplate/entry/calculate_now.h"
#include "hxplate/entry/configuration_check.h"
#include "hxplate/entry/input_file.h"
#include "hxplate/entry/plate_selection.h"
#include "hxplate/entry/report.h"
#include "hxplate/types/quiet_sink.h"
#include "tests/hxplate/rating_files.h"

// What a host with its own user interface does with a calculation.

namespace hxplate::test {
namespace {

struct Host : QuietSink {
  void Error(std::int16_t, const char* text, const char*) override { messages += text; }
  void WriteReport() override { ++reports; }
  std::int16_t Aborted2() override { return has_database; }
  // Answers for one plate alone, so a ranking that uses the database can be told from one that
  // does not. The comparison with a std::string compares characters; comparing the two pointers
  // would not.
  float NotGiven(const char* name, const char*, std::int32_t, float, std::int32_t, float, std::int32_t) override {
    return name == std::string("PG800") ? 7e6f : not_given;
  }

  std::string messages;
  int reports = 0;
  bool has_database = false;
};

struct Calculation : testing::Test {
  void read(const Input& input) {
    // The temporary stream is destroyed at the end of this statement, which flushes and closes the
    // file before the reader opens it.
    std::ofstream("HXRATE.INP") << input.text();
    calculation.duty.SetAutoCalculate(false);
    ASSERT_EQ(ReadHxrateInput(calculation, DATA_FOLDER "/").fault, "");
  }

  Host host;
  // Must follow the host, which it takes on construction, and precede the reference to its item.
  CalculationObject calculation{host, DATA_FOLDER "/"};
  Item& item = calculation.item;
};

TEST_F(Calculation, ADesignedPackRatedAgainHasTheSameMargin) {
  Input input = Input().design();
  input.plates = R"(2 "PG800" 1 0.5 "PG315" 1 0.5)";
  read(input);
  ASSERT_TRUE(CalculateNow(calculation));
  // A copy, because the rating below replaces the results it is compared with.
  const ItemResult designed = calculation.CurrentResults();

  calculation.SetCalculationType(calc_type::rating);
  ASSERT_TRUE(CalculateNow(calculation)) << host.messages;
  EXPECT_EQ(calculation.results.size(), 1u);
  EXPECT_EQ(calculation.CurrentResults().plates, designed.plates);
  EXPECT_NEAR(calculation.CurrentResults().margin, designed.margin, 0.002);
}

// The same ban has two outcomes. A design can simply drop mixed channels, so the check clears the
// flag and returns 0, while a pack given for rating would have to be changed and is refused.
TEST_F(Calculation, SteamAndLiquidsThatAreNotNewtonianGetNoMixedChannels) {
  read(Input().design());
  ASSERT_TRUE(CalculateNow(calculation));
  item.mixedAllowed = true;
  calculation.duty.Side(hot).fluid->newtonian = false;
  EXPECT_EQ(ThermalConfigCheck(calculation), 0) << "a design does without them";
  EXPECT_FALSE(item.mixedAllowed);
  // Empties the messages as it compares them, so that the last comparison sees the second check
  // alone.
  EXPECT_EQ(std::exchange(host.messages, ""), "Mixed channels not allowed for NonNewtonian fluids!");

  calculation.SetCalculationType(calc_type::rating);
  PassConfig mixed = item.sides[hot].passes;
  // A second group of another channel type is what makes this pack mixed.
  mixed.sections[0].groups[1] = {5, "L"};
  item.SetPasses(mixed, mixed);
  // Sets both flags to true, which lifts the first ban and leaves steam as the only reason to
  // refuse.
  calculation.duty.Side(hot).fluid->newtonian = calculation.duty.Side(hot).fluid->codeZero = true;
  EXPECT_NE(ThermalConfigCheck(calculation), 0) << "a given pack cannot";
  EXPECT_EQ(host.messages, "Mixed channels not allowed for Steam!");
}

TEST_F(Calculation, TheSamePlatesOfferedAgainKeepTheSelection) {
  Input input = Input().design();
  input.plates = R"(2 "PG800" 1 0.5 "PG315" 1 0.5)";
  read(input);
  ASSERT_TRUE(CalculateNow(calculation));
  PlateList plates = item.available;
  // Changes the thickness alone. The offer compares models and keeps the selection, but
  // SetSelectedPlates sees a difference and returns true. The same list a second time returns
  // false, and a new model name finally clears selectionDone.
  plates[0].value = 0.0006f;
  item.SetAvailablePlates(plates);
  EXPECT_TRUE(item.selectionDone) << "the offer is one of models";
  EXPECT_TRUE(item.SetSelectedPlates(plates)) << "the selection also of thicknesses";
  EXPECT_FALSE(item.SetSelectedPlates(plates));

  plates[0].name = "PG480";
  item.SetAvailablePlates(plates);
  EXPECT_FALSE(item.selectionDone);
}

// Entering edit mode copies the designed passes into the item, where they can be edited. Setting
// the margin that the design already had must recalculate to the same coefficient. Leaving the
// mode returns to design and empties the passes, so that the next design does not start from a
// given pack.
TEST_F(Calculation, InEditModeANewMarginIsReportedAtOnce) {
  read(Input().design());
  ASSERT_TRUE(CalculateNow(calculation));
  const ItemResult designed = calculation.CurrentResults();
  calculation.SetEditMode(true);
  EXPECT_EQ(item.sides[cold].passes, designed.sides[cold].passes);
  calculation.SetMargin(designed.margin);
  EXPECT_EQ(host.reports, 2);
  EXPECT_NEAR(calculation.CurrentResults().cleanK, designed.cleanK, 1);

  calculation.SetEditMode(false);
  EXPECT_EQ(calculation.calcType, calc_type::design);
  EXPECT_EQ(item.sides[cold].passes.ChannelTotal(), 0);
}

// The host knows a value for PG800 only, which stands second in the list, so the choice must fall
// on candidate 1, counted from 0. The first result carries a note that the database could not rank
// it.
TEST_F(Calculation, AHostsDatabaseOutranksTheEstimate) {
  Input input = Input().design();
  input.plates = R"(2 "PG315" 1 0.5 "PG800" 1 0.5)";
  read(input);
  host.has_database = true;
  ASSERT_TRUE(CalculateNow(calculation));
  EXPECT_EQ(calculation.currentCandidate, 1);
  EXPECT_TRUE(calculation.results[0].notes.starts_with("Database ranking not available"));
}

// Nine plates are offered. The 0.6 PG315 yields to its 0.5 twin further on and NOPLATE is unknown,
// which leaves seven. The first one left is PG155 with index 2, so an index still refers to the
// offered list and not to the shortened one.
TEST_F(Calculation, OfManyPlatesTheThickerTwinAndTheUnknownDropOut) {
  Input input = Input().design();
  input.plates = R"(9 "PG315" 1 0.6 "NOPLATE" 1 0.5)";
  for (const std::string model : {"PG155", "PG315", "PG480", "PG800", "GX65", "GX89", "GX155"})
    input.plates += " \"" + model + "\" 1 0.5";
  read(input);
  ASSERT_EQ(calculation.duty.RunWithMessages(), 0);
  SelectPlates(calculation);
  ASSERT_EQ(item.selected.size(), 7u);
  EXPECT_EQ(item.selected.front().index, 2);
  EXPECT_FALSE(item.reliable);
}

// The contradiction is settled in favour of the channels: the check reports it and moves the weld
// to the hot side, but returns 0 so that the calculation can go on.
TEST_F(Calculation, TheWeldedSideFollowsTheChannelTypes) {
  Input input = condenser();
  input.options = "1 N N 0";
  read(input);
  ASSERT_EQ(calculation.duty.RunWithMessages(), 0);
  EXPECT_EQ(ThermalConfigCheck(calculation), 0);
  EXPECT_TRUE(item.sides[hot].welded && !item.sides[cold].welded);
  EXPECT_EQ(host.messages, "Given channels are different from given welded side! Calculator changes it!");
  EXPECT_EQ(item.sides[hot].designTemperature.value, 35);
}

// Three notes stand in two lines, so they must be split where a note begins and not only at line
// ends. The limit of 1.5 kPa becomes a head of liquid, 1500 / (9.81 * 993) = 0.154 m for a density
// near 993 kg/m³, while the ammonia limit stays in kPa.
TEST_F(Calculation, NotesAreCountedSplitAndShownAsAHeadOfTheLiquid) {
  read(Input());
  ASSERT_TRUE(CalculateNow(calculation));
  calculation.CurrentResults().notes =
      "Note : Small channel pressure drop on one phase side (<1.5)\r\n"
      "Note : Small channel pressure drop for Ammonia (<2) Note: last\r\n";
  const std::string text = report_text(calculation, true);
  // The count fills a column 35 characters wide ahead of its label, so stepping back by 35 reaches
  // the start of that line.
  EXPECT_EQ(text.substr(text.find("Number Of Lines with Notes") - 35),
            "3                                  Number Of Lines with Notes\n"
            "Note : Small channel pressure drop on one phase side (<0.154 mbg)\n"
            "Note : Small channel pressure drop for Ammonia (<2 kPa)\n"
            "Note: last\n");
}

TEST_F(Calculation, TheColumnsOfBothProfileTablesShowTheSamePlaces) {
  read(Input());
  ASSERT_TRUE(CalculateNow(calculation));
  const auto row = [&](int side, const std::string& label) {
    const std::string& table = calculation.CurrentResults().sides[side].profileTable;
    // The newline before and the tab after make the label match a whole first cell, so a longer
    // label that contains it is passed over.
    const std::size_t start = table.find("\n" + label + "\t") + 1;
    return table.substr(start, table.find('\n', start) - start);
  };
  EXPECT_EQ(row(hot, "Heat flux"), row(cold, "Heat flux"));
  EXPECT_EQ(row(hot, "Temp. difference"), row(cold, "Temp. difference"));
  // The octal escape is the degree sign of code page 437. It ends after three digits, whereas a
  // hexadecimal escape would take the C as a further digit.
  EXPECT_TRUE(row(cold, "Temperature").starts_with("Temperature\t\370C\t35\t")) << row(cold, "Temperature");
}

// A trailing blank does not matter, and an empty or unknown type passes without a message, so a
// pair is refused only where both types are known.
TEST(ChannelPairs, OnlyKnownTypesAreJudged) {
  EXPECT_EQ(ChannelPairCheck("HW ", "HG"), "");
  EXPECT_EQ(ChannelPairCheck("HW", ""), "");
  EXPECT_EQ(ChannelPairCheck("XX", "HH"), "");
  EXPECT_EQ(ChannelPairCheck("AH", "LL"), "Not valid combination of channel types!");
  EXPECT_TRUE(ChannelPairCheck("AL", "AH").starts_with("Could not find Channel type!"));
}

}  // namespace
}  // namespace hxplate::test
