/*
 * Pins down how pass layouts are named and counted, how an item settles on one grouping for both
 * sides, and which wall conductivity counts.
 */
#include "hxplate/types/item.h"

#include <gtest/gtest.h>

#include "hxplate/types/quiet_sink.h"

namespace hxplate {
namespace {

const PassConfig plain{{{{1, {{{20, "HH"}, {}}}}, {}}}};
// Two passes, each with 10 HH and 5 LL channels in parallel: 2 * 15 = 30 channels.
const PassConfig mixed{{{{2, {{{10, "HH"}, {5, "LL"}}}}, {}}}};
// Two sections in series: 2 * 8 + 1 * 4 = 20 channels in 3 passes.
const PassConfig stepped{{{{2, {{{8, "LL"}, {}}}}, {1, {{{4, "LL"}, {}}}}}}};

TEST(PassConfig, NamesAndCountsItsChannels) {
  struct Case {
    const PassConfig& passes;
    const char* text;
    int channels, pass_total;
    Grouping form;
  };
  for (const Case& c :
       {Case{plain, "1*20 HH", 20, 1, Grouping::single}, Case{mixed, "2*(10HH+5LL)", 30, 2, Grouping::mixed},
        Case{stepped, "2*8+1*4 LL", 20, 3, Grouping::two_sections}}) {
    EXPECT_EQ(c.passes.GroupingText(), c.text);
    EXPECT_EQ(c.passes.ChannelTotal(), c.channels) << c.text;
    EXPECT_EQ(c.passes.PassTotal(), c.pass_total) << c.text;
    EXPECT_EQ(c.passes.grouping(), c.form) << c.text;
  }
}

TEST(Item, TheRicherSideDecidesTheGroupingAndAResetDropsWhatIsNotUsed) {
  Item item;
  item.resultValid = true;
  item.SetPasses(stepped, mixed);
  // One side has two sections and the other mixed channels; mixed ranks higher and holds for the
  // whole item.
  EXPECT_EQ(item.groupingMode, Grouping::mixed);
  EXPECT_FALSE(item.resultValid);

  // Going back to single drops the second section of the hot side and the LL channels of the cold
  // one.
  item.ResetGrouping(Grouping::single);
  EXPECT_EQ(item.sides[hot].passes.GroupingText(), "2*8 LL");
  EXPECT_EQ(item.sides[cold].passes.GroupingText(), "2*10 HH");
}

TEST(QuietSink, NamesTheMaterialsThatHaveAName) {
  QuietSink host;
  EXPECT_STREQ(host.PlateMaterialName(3), "Titanium");
  // An unknown code gives an empty string, not null, so callers can print it.
  EXPECT_STREQ(host.PlateMaterialName(50), "");
}

TEST(Item, AStatedConductivityCountsOnlyForAMaterialWithoutData) {
  Item item;
  item.selected.resize(2);
  item.selected[1].code = 101;
  // Without data or a stated value the result is so high that the wall hardly resists.
  EXPECT_FLOAT_EQ(item.PlateConductivity(1, 100), 10000);
  item.wallConductivity = 50;
  EXPECT_FLOAT_EQ(item.PlateConductivity(0, 100), 16.32f);
  EXPECT_FLOAT_EQ(item.PlateConductivity(1, 100), 50);
}

}  // namespace
}  // namespace hxplate
