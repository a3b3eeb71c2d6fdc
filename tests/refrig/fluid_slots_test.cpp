/*
 * Checks how set_up_fluid turns a medium code into a filled slot, and how slots, engine and fluid
 * files work together. records::medium_slots.current_slot selects the slot that the set-up fills
 * and that property calls answer for, so tests steer by moving it or by writing into the slot. A
 * code without a fluid leaves a status and an empty slot. The last test points the data path at a
 * folder of its own to see the list of fluid files read, refused, kept and renewed.
 */
#include "refrig/common/fluid_slots.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <numeric>

#include "records/instances.h"
#include "refrig/common/reference_fluid_setup.h"
#include "refrig/mixtures/constants.h"
#include "refrig/properties/saturation.h"

namespace refrig {
namespace {

struct FluidSlots : testing::Test {
  void SetUp() override {
    records::reset_records();
    // Drops the fluid held by the engine as well, so that no test passes on one loaded before it.
    forget_reference_fluid();
  }
  Status set_up(Int medium) {
    Status status = -1;
    set_up_fluid(medium, status);
    return status;
  }
};

TEST_F(FluidSlots, KnowTheFluidOfEveryCode) {
  struct Case {
    const char* about;
    Int medium;
    Status status;
    int components;
    const char* first;
    bool glide;
  };
  // Status 1 is for codes such as 0 and 205, status 2 for codes such as 13 and 80 whose fluid
  // can't be set up. The azeotrope has two components and yet no glide.
  constexpr Case cases[] = {
      {"no code", 0, 1, 0, "", false},
      {"brine", 205, 1, 0, "", false},
      {"ammonia", 21, 0, 1, "R717", false},
      {"no fluid file", 13, 2, 0, "", false},
      {"azeotrope", 10, 0, 2, "CFC-12", false},
      {"R407C by fits", 16, 0, 3, "HFC-32", true},
      {"R407C by equations", 66, 0, 3, "HFC-32", true},
      {"isobutane", 70, 0, 1, "R600a", false},
      {"four components", 77, 0, 4, "HFC-32", true},
      {"air", 56, 0, 4, "N2", false},
      {"code without a fluid", 80, 2, 0, "", false},
  };
  for (const Case& one : cases) {
    SCOPED_TRACE(one.about);
    records::reset_records();
    EXPECT_EQ(set_up(one.medium), one.status);
    const records::MediumSlot& slot = current_slot();
    EXPECT_EQ(slot.component_count, one.components);
    EXPECT_EQ(slot.formula[0], one.first);
    EXPECT_EQ(bool(slot.glide), one.glide);
    EXPECT_EQ(bool(slot.slot_ready), one.status == 0);
    // Adds up all 15 places, not just component_count of them, so a share beyond the last
    // component would show as a sum off 1.
    EXPECT_NEAR(std::accumulate(slot.composition, slot.composition + 15, 0.0), one.components ? 1 : 0, 1e-6);
  }
}

TEST_F(FluidSlots, HoldWhatTheModelsDeriveFromAFluid) {
  ASSERT_EQ(set_up(61), 0);
  const records::MediumSlot& slot = current_slot();
  EXPECT_NEAR(slot.molar_mass, 97.60, 0.01);
  EXPECT_NEAR(slot.critical_temperature, 72.1, 0.5);
  EXPECT_NEAR(slot.critical_pressure, 3.73e6, 0.05e6);
  EXPECT_NEAR(slot.mass_percent[1], 52, 1e-4);
  // Follows from the mass share: 52 × 97.60 / 84.04 = 60.39, with 84.04 as the molar mass of the
  // second component.
  EXPECT_NEAR(slot.mole_percent[1], 60.39, 0.01);
  EXPECT_EQ(critical_pressure(61), slot.critical_pressure);
}

/// The engine holds one fluid at a time; a property call must never answer for that of another slot.
TEST_F(FluidSlots, KeepTheirFluidsApart) {
  // Selects the slot but does not set it up again; the property call itself has to bring the
  // slot's fluid back into the engine.
  const auto pressure = [](Int slot, Int medium) {
    Status status = -1, reason = 0;
    records::medium_slots.current_slot = slot;
    const Real value = saturation_pressure(medium, 0, status, reason);
    EXPECT_EQ(status, 0);
    return value;
  };
  const std::pair<Int, Int> fluids[] = {{1, 68}, {4, 61}, {9, 31}, {3, 69}};
  Real alone[4];
  for (int i = 0; i < 4; ++i) {
    records::medium_slots.current_slot = fluids[i].first;
    ASSERT_EQ(set_up(fluids[i].second), 0);
    alone[i] = pressure(fluids[i].first, fluids[i].second);
  }
  // Each step changes the fluid, the first one too, as fluid 3 was loaded last. The values must be
  // exactly equal, since the same computation is repeated.
  for (const int i : {0, 2, 1, 0, 3, 2, 3, 1}) EXPECT_EQ(pressure(fluids[i].first, fluids[i].second), alone[i]);
}

TEST_F(FluidSlots, TakeAMixtureOfTheUsersOwn) {
  records::MediumSlot& slot = current_slot();
  // The two pure fluids are set up only to learn their component numbers. The mixture is written
  // afterwards, because each set-up overwrites the slot.
  ASSERT_EQ(set_up(68), 0);
  const Int propane = slot.component[0];
  ASSERT_EQ(set_up(70), 0);
  const Int isobutane = slot.component[0];
  slot.component_count = 2;
  slot.component[0] = propane, slot.component[1] = isobutane;
  slot.composition[0] = slot.composition[1] = 0.5;
  // With kind 1 the shares count as moles: the mean molar mass is 51.109, whereas equal masses
  // would give about 50.15.
  slot.composition_kind = 1;
  ASSERT_EQ(set_up(60), 0);
  EXPECT_TRUE(slot.glide);
  EXPECT_NEAR(slot.molar_mass, (44.096 + 58.122) / 2, 0.01);
  EXPECT_NEAR(slot.mole_percent[0], 50, 1e-4);
  slot.component_count = 0;
  EXPECT_EQ(set_up(60), 2);
}

TEST_F(FluidSlots, RefuseASlotThatDoesNotExist) {
  // Slots count from 1 to 9. For any of these numbers the set-up answers 2 and a property call 1.
  for (const Int slot : {0, -1, 10}) {
    records::medium_slots.current_slot = slot;
    EXPECT_EQ(set_up(64), 2);
    Status status = 0, reason = 0;
    saturation_pressure(64, 0, status, reason);
    EXPECT_EQ(status, 1);
  }
}

TEST_F(FluidSlots, ReadTheFluidFilesOfTheDataFolder) {
  namespace fs = std::filesystem;
  // Only a view of the list, so it is filled anew by each call before it is read.
  std::span<const FluidFileEntry> files;
  ASSERT_EQ(list_fluid_files(files), 0);
  // Stops here if the list is too short for the places read below.
  ASSERT_GE(files.size(), 21u);
  // Stored projects refer to fluids by their place.
  EXPECT_EQ(files[5].key, "R290");
  EXPECT_EQ(files[6].key, "R1270");

  const fs::path folder = fs::current_path() / "fluids" / "";
  fs::create_directory(folder);
  records::poller_state.data_path = folder.c_str();
  EXPECT_EQ(list_fluid_files(files), 2) << "no fluid file at all";
  EXPECT_EQ(set_up(61), 2);
  // The temporary stream closes at the end of the statement, so the file is complete before it is
  // listed. A fluid file needs at least four lines, with the name in the third and the key in the
  // fourth.
  std::ofstream(folder / "R1.FLD") << "one\ntwo\n";
  EXPECT_EQ(list_fluid_files(files), 1) << "a file that ends too early";
  std::ofstream(folder / "R1.FLD") << "one\ntwo\nsome fluid\nKEY-1\n";
  ASSERT_EQ(list_fluid_files(files), 0);
  EXPECT_EQ(files[0].file, "R1");
  EXPECT_EQ(files[0].name, "some fluid");

  // The list of a folder that has rested is kept; any change of its files still shows.
  const auto yesterday = fs::file_time_type::clock::now() - std::chrono::hours(24);
  // Sets file and folder back by a day so that both count as rested.
  for (const fs::path& path : {folder / "R1.FLD", folder}) fs::last_write_time(path, yesterday);
  ASSERT_EQ(list_fluid_files(files), 0);
  // Rewriting a file changes its own time but adds no entry to the folder, so the folder's time
  // alone would not reveal it.
  std::ofstream(folder / "R1.FLD") << "one\ntwo\nanother fluid\nKEY-1\n";
  ASSERT_EQ(list_fluid_files(files), 0);
  EXPECT_EQ(files[0].name, "another fluid");
  for (const fs::path& path : {folder / "R1.FLD", folder}) fs::last_write_time(path, yesterday);
  ASSERT_EQ(list_fluid_files(files), 0);
  // The opposite case: the known file stays as it was, and only the new entry gives the change
  // away.
  std::ofstream(folder / "R0.FLD") << "one\ntwo\nnew fluid\nKEY-0\n";
  ASSERT_EQ(list_fluid_files(files), 0);
  EXPECT_EQ(files.size(), 2u);
  fs::remove_all(folder);
}

}  // namespace
}  // namespace refrig
