/*
 * Checks how share_load spreads a wanted capacity over several compressors. Each table row becomes
 * a fresh settings block, and the returned loads are compared one by one with the expected ones.
 */
#include "unit/compressors/load_sharing.h"

#include <gtest/gtest.h>

namespace {

TEST(LoadSharing, StopsTheLastOnesAndRegulatesOneAfterTheOther) {
  const struct {
    const char* about;
    // Loads are percentages of each compressor's own capacity, wanted is in capacity units: for
    // 210 of {100, 300} the small one stops and the large one runs at 70 %.
    std::vector<Real> capacities, loads;
    Real wanted;
    Int first = 1;          // of two in the start order
    Int regulated = 0;      // how many of the first ones regulate together
    // With 240 wanted of three times 100, two common ones would drop to 70 beside a full third; a
    // limit of 90 holds them there and leaves 60 to the last.
    Real least_common = 0;  // %, of these
  } cases[] = {
      {"full load", {100, 100}, {100, 100}, 200},
      {"the last one regulates", {100, 100, 100}, {100, 100, 40}, 240},
      {"it rests when the others can do it", {100, 100, 100}, {100, 100, 0}, 200},
      {"the other start order", {100, 100}, {0, 80}, 80, 2},
      {"down to its least load, then the one before it", {100, 100}, {70, 40}, 110},
      {"a large one can't be spared, the small one before it can", {100, 300}, {0, 70}, 210},
      {"one alone goes down as far as asked", {100, 300}, {5, 0}, 5},
      {"regulated together", {100, 100, 100}, {80, 80, 100}, 260, 1, 2},
      {"regulated together, then the last one", {100, 100, 100}, {90, 90, 60}, 240, 1, 2, 90},
  };
  for (const auto& c : cases) {
    records::PartLoadBlock settings;
    if (c.first == 2) std::swap(settings.start_order[0], settings.start_order[1]);
    for (int i = 0; i < c.regulated; ++i) settings.capacity_regulated[i] = true;
    settings.stage_minimum_load = c.least_common;
    const auto loads = unit::share_load(settings, c.capacities, c.wanted);
    ASSERT_EQ(loads.size(), c.loads.size());
    for (std::size_t i = 0; i < loads.size(); ++i) EXPECT_NEAR(loads[i], c.loads[i], 0.1) << c.about << " " << i;
  }
}

}  // namespace
