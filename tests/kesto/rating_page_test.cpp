/*
 * Changes single fields in the record of one sound ammonia rating and checks which findings come
 * out and how the page shows them. check_rating() turns the record into a list of findings;
 * WriteRatingChecks() puts them into the page file, which exists from MakeErrorFile() to
 * DeleteErrorFile(). Nothing is rated anew after a change, so the other values stay as they were.
 */
#include "kesto/rating_page.h"

#include <gtest/gtest.h>

#include <functional>

#include "htmlpage/html_page.h"
#include "kesto/package_link.h"
#include "kesto/rating_checks.h"
#include "kestofluids/refrigerant_index.h"
#include "platform/files.h"
#include "tests/kestofluids/boxes.h"

namespace {

using kesto::Finding;
using System = kesto::SystemRatingRecord;

/// Ammonia at 14/95 °F, against which nothing speaks.
System sound_rating() {
  kesto::PackageRatingInput input;
  input.refrigerant = kestofluids::refrigerant::r717;
  input.oil = input.model = 3;
  input.load = 100;
  input.drive_speed = 2950;
  input.bearing_oil_temperature = input.main_oil_temperature = 122;
  input.evaporating_temperature = 14;
  input.superheat = 9;
  input.condensing_temperature = 95;
  kesto::PackageRatingOutput output;
  EXPECT_EQ(kesto::rate_package(input, output), 0);
  // Returned as a copy, so a test can change it without touching the last rating.
  return kesto::last_rating();
}

}  // namespace

TEST(RatingChecks, find_what_lies_beyond_a_limit) {
  using enum Finding;
  // The lists are compared whole and in order. A discharge pressure of 284.7 gives nothing, 284.8
  // is near the limit and 314.8 beyond it. At 222 °F the cutout takes the place of the alarm seen
  // at 205 °F, and a port area of -1 counts as not checked, not as too small.
  const struct {
    const char* about;
    std::function<void(System&)> change;
    std::vector<Finding> found;
  } cases[] = {
      {"as rated", [](System&) {}, {}},
      {"an oil for halocarbons", [](System& s) { s.package.oil = 2; }, {oil_unusual}},
      {"an ester", [](System& s) { s.package.oil = 13; }, {oil_incompatible}},
      {"on the line", [](System& s) { s.package.compressor.discharge.p = 284.7; }, {}},
      {"near", [](System& s) { s.package.compressor.discharge.p = 284.8; }, {near_package_pressure}},
      {"beyond", [](System& s) { s.package.compressor.discharge.p = 314.8; }, {above_package_pressure}},
      {"warm", [](System& s) { s.package.compressor.discharge.t = 205; }, {temperature_alarm}},
      {"hot", [](System& s) { s.package.compressor.discharge.t = 222; }, {discharge_too_hot, temperature_cutout}},
      {"condenser", [](System& s) { s.condenser.liquid.p = 215; }, {pressure_alarm}},
      {"too fast", [](System& s) { s.package.compressor.drive_speed = 3700; }, {too_fast}},
      {"dry", [](System& s) { s.package.compressor.oil_volume_flow = 2; }, {too_little_oil}},
      {"no port area", [](System& s) { s.package.compressor.geometry.discharge_port_area = -1; }, {ports_not_checked}},
      {"narrow port", [](System& s) { s.package.compressor.geometry.discharge_port_area = 0.5; }, {ports_too_small}},
  };
  for (const auto& c : cases) {
    System system = sound_rating();
    c.change(system);
    EXPECT_EQ(kesto::check_rating(system), c.found) << c.about;
  }
}

TEST(RatingPage, shows_the_findings_of_the_last_rating_only) {
  System system = sound_rating();
  system.package.oil = 13;
  ASSERT_TRUE(kesto::MakeErrorFile());
  kesto::WriteRatingChecks(system);
  // The second write must replace the first: with the ester gone, only speed and oil flow may be
  // left on the page.
  system.package.oil = 3;
  system.package.compressor.drive_speed = 3700;
  system.package.compressor.oil_volume_flow = 2;
  // Characters with a meaning in HTML must reach the page escaped.
  system.package.compressor.bearings[kesto::bearing::male_inlet].name = "<b>&";
  kesto::WriteRatingChecks(system);
  htmlpage::HtmlPage page;
  ASSERT_EQ(page.load(kesto::page_file_name()), 0);
  kesto::DeleteErrorFile();
  EXPECT_FALSE(platform::file_exists(kesto::page_file_name()));
  for (const char* part :
       {">Maximum compressor speed exceeded.<BR>Oil flow is below minimum required.<", "NoCompressorErrorsWarnings\"><",
        "\"SystemErrorsWarnings\"><", "NoSystemErrorsWarnings\">None<", "MIR_Name\">&lt;b&gt;&amp;<"})
    EXPECT_NE(page.html.find(part), page.html.npos) << part;
}

TEST(RatingPage, says_when_it_has_no_place) {
  const ::test::Boxes boxes;
  // Fetched before TMPDIR is changed, so that the variable can point to a real folder again for
  // the tests that follow.
  const std::string folder = ::testing::TempDir();
  setenv("TMPDIR", "/no/such/folder", 1);
  EXPECT_FALSE(kesto::MakeErrorFile());
  setenv("TMPDIR", folder.c_str(), 1);
  EXPECT_EQ(kesto::page_file_name(), "");
  EXPECT_TRUE(boxes.say("Unable to create a temporary error file"));
}
