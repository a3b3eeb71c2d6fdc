/*
 * Covers the readers of the plate catalogue and of the refrigerant corrections, and the choice of
 * channel pairs. Real plates come from the data folder through shipped(). Odd cases come from
 * files that Bytes composes field by field and writes to the current folder, where the readers
 * then open them. Pairing needs little more than type names, so with_types builds most of its
 * plates without a file.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <cstring>
#include <filesystem>
#include <fstream>

#include "hxplate/plates/channel_pairs.h"
#include "hxplate/plates/plate_limits.h"
#include "hxplate/plates/refrigerant_corrections.h"

namespace hxplate {
namespace {

Plate shipped(std::string_view name) {
  ThLimitsFile file;
  // EXPECT, since ASSERT returns without a value and cannot stand in a function that returns a
  // Plate. A name that is not found makes value() throw, which fails the test.
  EXPECT_EQ(file.Open(DATA_FOLDER "/"), ThLimitsFile::Opened::yes);
  return file.FindName(name).value();
}

struct Bytes {
  std::string raw;

  // Packs the values one after another without padding, in the machine's byte order. The type of
  // each argument sets its width, hence short{2} and 900.0f at the calls.
  template <class... Values>
  void put(std::size_t offset, Values... values) {
    // Grows first, so that the copies land inside the string, and never shrinks what is there.
    // Gaps become zero bytes: two bytes put at 100 in an empty string make it 102 long.
    raw.resize(std::max(raw.size(), offset + (sizeof values + ...)));
    ((std::memcpy(&raw[offset], &values, sizeof values), offset += sizeof values), ...);
  }
  void text(std::size_t offset, std::string_view letters) {
    for (char letter : letters) put(offset++, letter);
  }
  // The temporary stream closes at the end of the statement, so the file is complete before
  // anything opens it.
  void write(const char* name) const { std::ofstream(name, std::ios::binary) << raw; }
};

TEST(PlateCatalogue, EveryLawIsContinuousAndMeetsItsPublishedConstants) {
  struct Case {
    const char* type;
    double reynolds, nusselt, fanning;
  };
  // Kumar's table, range by range. It is continuous only to its three digits.
  const Case cases[] = {
      {"H", 5, 0.718 * std::pow(5, 0.349), 50.0 / 5},
      {"H", 50, 0.348 * std::pow(50, 0.663), 19.40 * std::pow(50, -0.589)},
      {"H", 2000, 0.348 * std::pow(2000, 0.663), 2.990 * std::pow(2000, -0.183)},
      {"M", 50, 0.400 * std::pow(50, 0.598), 18.29 * std::pow(50, -0.652)},
      {"L", 10, 0.562 * std::pow(10, 0.326), 24.0 / 10},
      {"L", 2000, 0.087 * std::pow(2000, 0.718), 0.639 * std::pow(2000, -0.213)},
  };
  const Plate plate = shipped("PG315");
  const double length = 0.75, diameter = 0.0056, section = 0.0028 * 0.36;
  for (const Case& c : cases) {
    const ChannelData& channel = *plate.ReadChannelData(c.type);
    EXPECT_NEAR(channel.cross_section(), section, 1e-8);
    EXPECT_NEAR(channel.heat(c.reynolds) / c.nusselt, 1, 0.03) << c.type << c.reynolds;
    // The pressure drop is 2 f (L / d) G² / density with G = flow / section, so friction() is
    // compared with the part that multiplies flow² / density. Ratios let one tolerance serve every
    // range.
    EXPECT_NEAR(channel.friction(c.reynolds) / (2 * c.fanning * length / diameter / section / section), 1, 0.08)
        << c.type << c.reynolds;
  }
}

TEST(PlateCatalogue, EveryModelHasItsOwnRecords) {
  // The blanks after SW800 are deliberate: a padded name has to find the same plate.
  const std::pair<const char*, double> areas[] = {
      {"GX48", 0.048},  {"GX65", 0.065}, {"GX89", 0.089},  {"GX155", 0.155}, {"PG155", 0.155}, {"PG315", 0.315},
      {"PG480", 0.480}, {"PG800", 0.8},  {"SW155", 0.155}, {"SW315", 0.315}, {"SW480", 0.480}, {"SW800  ", 0.8}};
  for (const auto& [name, area] : areas) {
    const Plate plate = shipped(name);
    EXPECT_EQ(plate.SetCountForKind(), plate.kind == PlateKind::semi_welded ? 6 : 3) << name;
    for (const ChannelData& type : plate.channelTypes) {
      EXPECT_NEAR(type.plateArea, area, 0.001) << name;
      EXPECT_NE(ChannelTypePartner(plate, type.name), "") << name;
    }
  }
}

TEST(PlateLimits, MissingEmptyAndCutOffFilesKnowNoPlate) {
  ThLimitsFile file;
  EXPECT_EQ(file.Open("nowhere/"), ThLimitsFile::Opened::missing);
  EXPECT_FALSE(file.FindName("GX48"));
  std::filesystem::copy_file(DATA_FOLDER "/THLIMITS.BNR", "cut");
  // One byte less spoils only the last record, which takes SW800 away and leaves SW480 readable.
  std::filesystem::resize_file("cut", std::filesystem::file_size("cut") - 1);
  // With "Name:" in front, the argument is the file itself and not a folder.
  EXPECT_EQ(file.Open("Name:cut"), ThLimitsFile::Opened::yes);
  EXPECT_TRUE(file.FindName("SW480"));
  EXPECT_FALSE(file.FindName("SW800"));
  // The start of a longer name is no match.
  EXPECT_FALSE(file.FindName("SW48"));
  // 100 bytes hold one whole record of 96 and a stump, so the file opens but has no plate.
  std::filesystem::resize_file("cut", 100);
  EXPECT_EQ(file.Open("Name:cut"), ThLimitsFile::Opened::empty);
}

TEST(PlateLimits, ReadsAuxiliaryRecordViscousSetAndDistributor) {
  // Byte offset of a record, counted from 0.
  const auto record = [](int number) { return 96 * number; };
  Bytes bytes;
  bytes.put(record(1) + 4, short{2});
  bytes.text(record(2), "NODATA  ");
  bytes.put(record(2) + 24, short{-999});
  bytes.text(record(3), "X1      ");
  bytes.put(record(3) + 24, short{1});
  bytes.put(record(4) + 10, short{1}, short{3});
  bytes.text(record(4) + 28, "C ");
  bytes.put(record(4) + 54, short{2});
  bytes.put(record(5) + 32, 900.0f);
  const char* heads[] = {"H   > ", "H     ", "L     "};
  for (short set = 1; set <= 3; ++set) {
    bytes.text(record(4 + 2 * set), heads[set - 1]);
    bytes.put(record(4 + 2 * set) + 6, set, short{4});
    // The area, 0.1 times the set number, shows later which set was read.
    bytes.put(record(11 + set) + 8, 1.4f, 0.1f * set);
  }
  // Fills up record 14, the last one; an incomplete record at the end would be dropped.
  bytes.raw.resize(record(15));
  bytes.write("THLIMITS.BNR");

  ThLimitsFile file;
  ASSERT_EQ(file.Open(""), ThLimitsFile::Opened::yes);
  // From here the lookups cannot go back to the file by its name.
  std::filesystem::remove("THLIMITS.BNR");
  // 640 is written nowhere above: a plate without data still gets a default limit, but no channel
  // types.
  EXPECT_EQ(file.FindName("NODATA")->maxPlates, 640);
  EXPECT_TRUE(file.FindName("NODATA")->channelTypes.empty());
  const Plate plate = file.FindName("X1").value();
  EXPECT_EQ(plate.cost[0], 900);
  EXPECT_TRUE(plate.IsSpecialKind());
  // Index 1 and not 2, because both H sets belong to one type.
  EXPECT_EQ(plate.ResolveSet("L "), 1);
  // Up to 30 the set headed "H   > " answers, above it the plain H set. L has one set, which
  // serves at 31 as well.
  EXPECT_FLOAT_EQ(plate.ReadChannelData("H")->for_prandtl(30).plateArea, 0.1f);
  EXPECT_FLOAT_EQ(plate.ReadChannelData("H")->for_prandtl(31).plateArea, 0.2f);
  EXPECT_FLOAT_EQ(plate.ReadChannelData("L")->for_prandtl(31).plateArea, 0.3f);
}

TEST(RefrigerantCorrections, ChoosesTheFluidsBlockAndInterpolates) {
  using Finding = RefCorrFile::Finding;
  Bytes bytes;
  // Both lambdas append at the end of the bytes, so each block must be followed by as many entries
  // as it announces.
  const auto block = [&](short fluid, short entries) {
    const std::size_t at = bytes.raw.size();
    bytes.text(at, "X1");
    bytes.put(at + 10, short{1}, fluid, entries);
  };
  const auto entry = [&](float temperature, short most_plates, float per_plate, float constant) {
    const std::size_t at = bytes.raw.size();
    bytes.text(at, "H");
    bytes.put(at + 10, temperature, short{10}, most_plates, 0.f, 0.f, 0.f, per_plate, constant);
  };
  // Fluid -1 is the fallback for fluids without their own block; fluid 14 gets its 0.5 from here.
  block(-1, 1), entry(0, 100, 0, 0.5f);
  // The entries stand in falling temperature. At 40 plates the one for 20 gives 1 - 0.005 * 40 =
  // 0.8 and the one for 40 gives 2, so 25 lies a quarter of the way: 0.8 + 0.25 * 1.2 = 1.1. Below
  // 20 the value stays at 0.8. Four plates count as the lower bound of 10, giving 0.95. Sixty
  // exceed the 50 of one entry: 0.7 + 0.25 * 1.3 = 1.025 is still returned, with a finding.
  block(21, 2), entry(40, 50, 0, 2), entry(20, 100, -0.005f, 1);
  bytes.write("corrections");

  RefCorrFile file;
  EXPECT_EQ(file.Factor("H", 0, 10).finding, Finding::no_file);
  ASSERT_TRUE(file.Open("Name:corrections"));
  struct Case {
    const char *about, *type;
    int fluid;
    float temperature;
    int plates;
    double value;
    Finding finding;
  };
  const Case cases[] = {
      {"below all entries", "HW", 21, 0, 40, 0.8, Finding::none},
      {"between two", "HW", 21, 25, 40, 1.1, Finding::none},
      {"fewer plates than the bound", "HW", 21, 0, 4, 0.95, Finding::none},
      {"more than one neighbour allows", "HW", 21, 25, 60, 1.025, Finding::too_many_plates},
      {"another corrugation", "LW", 21, 25, 40, 1, Finding::unfit_channel_type},
      {"a fluid without a block", "HW", 14, 25, 40, 0.5, Finding::none},
  };
  for (const Case& c : cases) {
    file.Load("X1", RefCorrFile::SideKey::hot, c.fluid);
    const auto correction = file.Factor(c.type, c.temperature, c.plates);
    // The factor is the interpolated value to the power 5/9: 0.8 becomes about 0.883.
    EXPECT_NEAR(correction.factor, std::pow(c.value, 5.0 / 9), 1e-5) << c.about;
    EXPECT_EQ(correction.finding, c.finding) << c.about;
  }
  file.Load("X1", RefCorrFile::SideKey::cold, 21);
  EXPECT_EQ(file.Factor("H", 25, 40).factor, 1) << "the block of the last choice is gone";
}

Plate with_types(std::initializer_list<const char*> names) {
  Plate plate;
  for (const char* name : names) plate.channelTypes.emplace_back().name = name;
  return plate;
}

TEST(ChannelPairs, PartnerIsTheFirstThatThePlateHas) {
  // AE wins although AL is listed earlier: the order of preference counts, not the plate's.
  EXPECT_EQ(ChannelTypePartner(with_types({"AH", "AL", "AE"}), "AH"), "AE");
  EXPECT_EQ(ChannelTypePartner(with_types({"AH", "AL"}), "AH  "), "AL");
  EXPECT_EQ(ChannelTypePartner(with_types({"AH"}), "AH"), "");
  // Names without a known partner still pair up when the plate has just two types; with three the
  // choice is open and no pair results.
  EXPECT_EQ(order_channel_pair(with_types({"X", "Y"}), 1, {}), (ChannelPair{1, 0}));
  EXPECT_FALSE(order_channel_pair(with_types({"X", "Y", "Z"}), 1, {}));
}

TEST(ChannelPairs, TheHotSideGetsWhatItWishes) {
  const Plate welded = shipped("SW315");
  Plate unequal = with_types({"SH", "NH"});
  unequal.channelTypes[1].hydraulicDiameter = 0.002f;
  // Both starting types must end in the same pair, so the wish decides and not the type the search
  // began with.
  for (int start : {0, 1})
    for (bool wish : {false, true}) {
      EXPECT_EQ(welded.channelTypes[(*order_channel_pair(welded, start, {.welded = wish}))[hot]].name,
                wish ? "HW" : "HG");
      EXPECT_EQ((*order_channel_pair(unequal, start, {.biggestGap = wish}))[hot], wish ? 1 : 0);
    }
}

}  // namespace
}  // namespace hxplate
