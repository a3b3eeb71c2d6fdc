/*
 * Runs whole ratings, from the input file to the report, and checks the numbers and messages that
 * come out. An Input holds the blocks of HXRATE.INP as text. The helpers return copies with one
 * block or digit changed, rate() runs the rating, and the Report looks its values up by label. The
 * runs share files in the working directory, and one run can leave files there for the next. A
 * test that depends on such a file therefore writes or removes it before the run, and reads
 * PROFILE.OUT or DETAILS.OUT only after rate() has returned.
 */
#include <algorithm>
#include <cmath>
#include <filesystem>

#include "tests/hxcore/rig.h"
#include "tests/hxplate/rating_files.h"

namespace hxplate::test {
namespace {

namespace fs = std::filesystem;

// The input comes in by value, so the caller's own stays as it was and calls can be nested to
// change several blocks. The member pointer picks the block, which is replaced as a whole: values
// that should stay have to be repeated in the new text.
Input with(Input input, std::string Input::*block, const std::string& values) {
  input.*block = values;
  return input;
}

// Overwrites the second number of the header, which has to be a single digit at index 2: "6 4 N 0"
// becomes "6 5 N 0". Type 5 looks for the saturation temperature that gives the stated margin,
// where type 4 rates the pack as it stands.
Input searching(Input input) {
  input.header[2] = '5';
  return input;
}

TEST(RatingRun, RatesAGivenPackOfWaterAgainstWater) {
  const Report report = rate(Input());
  EXPECT_EQ(report.words("PHE Type"), "PG315");
  EXPECT_EQ(report.words("Grouping, Cold side"), "1*44 H");
  // 44 channels on each side make 88, and 88 channels lie between 89 plates. The two outermost
  // plates have a fluid on one face only, so 87 plates transfer heat in the next check.
  EXPECT_EQ(report("Number Of Plates"), 89);
  EXPECT_NEAR(report("Effective Plate Area"), 87 * 0.3159, 0.01);
  // The 5 is the temperature difference in K. It is the same at both ends of the counter-current
  // pack, 40 against 35 °C and 30 against 25 °C, so k times area times 5 has to give back the 500
  // kW.
  EXPECT_NEAR(report("Service k value") * report("Effective Plate Area") * 5, 500e3, 2500);
  // 500 kW over 10 K of water at about 4.18 kJ/(kg K) is 11.96 kg/s.
  EXPECT_NEAR(report("Mass flow, Hot side"), 11.96, 0.036);
  // By hand: films of 10 400 and 10 100 W/(m² K), and 14.6 kPa in the channels.
  EXPECT_NEAR(report("Margin"), 10.8, 1);
  EXPECT_NEAR(report("Total Pressure Drop, Hot side"), 15.9, 0.8);
  EXPECT_NEAR(report("Connection Velocity, Cold side"), 1.53, 0.02);
  EXPECT_NEAR(report("Liquid Viscosity, Inlet, Hot side"), 0.653, 0.005);
  EXPECT_NEAR(report("Min Wall Temperature, Cold side"), 27, 0.5);
  // These two checks fix the layout of a line as well: value, unit and label each start at their
  // own column.
  EXPECT_NE(report.text.find("\n500                 kW             Heat Load, Hot side\n"), std::string::npos);
  // Octal 370 is the degree sign of code page 437. An octal escape ends after three digits, so the
  // C stays a letter; a hexadecimal escape would take it as one more digit.
  EXPECT_NE(report.text.find("\n40                  \370C             Temperature, Inlet, Hot side\n"),
            std::string::npos);
}

TEST(RatingRun, ReportsTheSmallestOfThePlatesOffered) {
  const std::string models[] = {"PG155", "PG315", "PG480", "PG800"};
  double smallest = 1e9;
  // The 5 counts the entries, the four models and NOPLATE. NOPLATE stands first, so the design has
  // to get past it to reach the others.
  std::string offer = R"(5 "NOPLATE" 1 0.5)";
  for (const std::string& model : models) {
    const std::string entry = " \"" + model + "\" 1 0.5";
    const Report alone = rate(with(Input().design(), &Input::plates, "1" + entry));
    // A model that finds no solution alone is left out of the minimum. If none had a solution, the
    // 1e9 would remain and the last check would fail.
    if (!alone.text.starts_with("ERROR")) smallest = std::min(smallest, alone("Plate Area"));
    offer += entry;
  }
  // Exact equality is meant: the plate chosen from the offer has to give the same result as when
  // it was offered alone.
  EXPECT_EQ(rate(with(Input().design(), &Input::plates, offer))("Plate Area"), smallest);
}

TEST(RatingRun, LeavesTheFluidsForAHostThatMarches) {
  hxcore::lay_out(hxcore::flooded_evaporator);
  // The cards go before the rating, so that ones already lying there cannot pass for those that
  // the rating leaves behind.
  for (const char* card : {"FYS1.DAT", "FYS2.DAT"}) fs::remove(card);
  rate(searching(flooded_evaporator()));
  EXPECT_EQ(CalculateW4K(nullptr), hxcore::status::ok);
  // The bound of 1 is narrow enough to tell 204 from the 200 of the pack's own card.
  EXPECT_NEAR(ResultsW4K()->heat_load, 204, 1);  // 200 with the thicker glycol of the pack's own card
}

TEST(RatingRun, SaysWhyThereIsNoResult) {
  struct Case {
    const char* about;
    Input input;
    const char* message;
  };
  const Input water, design = Input().design();
  const Case cases[] = {
      {"old file", with(water, &Input::header, "5 4 N 0"), "\nInputVersion has to be 6 but 5 is read from Input file!"},
      {"a word for a number", with(water, &Input::duty, "much 10 2e-5 F"), "Could not read HXRATE.INP, line 35"},
      {"decimal comma", with(water, &Input::duty, "500 10,5 2e-5 F"), "Could not read HXRATE.INP, line 36"},
      {"no finite number", with(water, &Input::duty, "nan 10 2e-5 F"), "Could not read HXRATE.INP, line 35"},
      {"unknown fluid", with(water, &Input::cold_fluid, "2 1 F 777 F"), "Unknown fluid 777"},
      {"no fluid", with(water, &Input::cold_fluid, "2 0"), "Fluid mixture not possible on Cold Side"},
      {"air with water in it", with(water, &Input::hot_fluid, "2 2 1 400 F 0.1 200 F"),
       "Fluid mixture not possible on Hot Side"},
      {"colder than cold", with(water, &Input::cold_states, "50 F F  -9e34 F F  35 F F  F F"),
       "Could not read HXRATE.INP, line 27"},
      {"no property file", with(water, &Input::hot_fluid, R"(2 1 F "NO.PRP" F)"),
       "Could not open file with physical properties"},
      {"a type that nothing computes", with(water, &Input::header, "6 3 N 0"), "Calculation type 3 is not available!"},
      {"design without margin", with(design, &Input::duty, "500 F 2e-5 F"), "Margin required!"},
      {"no plate is large enough", with(design, &Input::duty, "50000 10 2e-5 F"), "No solution found!"},
      {"unknown plate", with(water, &Input::plates, R"(1 "PG999" 1 0.5)"), "Could not find thermal data for PG999!"},
      {"two plates for one pack", with(water, &Input::plates, R"(2 "PG315" 1 0.5 "PG480" 1 0.5)"), "Select one PHE!"},
      {"unknown material", with(water, &Input::plates, R"(1 "PG315" 102 0.5)"), "Select Plate material!"},
      {"no thickness", with(water, &Input::plates, R"(1 "PG315" 1 F)"), "Plate thickness of PG315 has to be above 0!"},
      {"more glycol than brine", with(water, &Input::hot_fluid, "2 1 F 202 150"),
       "Concentration of ETHYLENE_GLYCOL has to be in range 0 - 100 %!"},
      {"no inlet", with(water, &Input::cold_passes, R"("H" 1 44 0 1)"),
       "At least one inlet and one outlet connection required!"},
      {"two passes for the channel model", with(condenser(), &Input::cold_passes, R"("HG" 2 15 1 1)"),
       "More than one pass not possible with V7Calc!"},
      {"no channels", with(water, &Input::cold_passes, R"("H" 1 N 1 1)"), "Grouping not correct!"},
      {"types that do not pair", with(water, &Input::cold_passes, R"("L" 1 44 1 1)"),
       "Not valid combination of channel types!H/H is correct. Not H/L."},
      {"more loss than pressure",
       with(flooded_evaporator().design(), &Input::cold_states, "400 -9.1 F F F -1 -9 F 0.5 F F"),
       "Too big pressure drop compared too given pessure!"},
      {"search without refrigerant", searching(water),
       "Not an Evaporator or Condeser! Not possible to calucalte TE/TC!"},
      {"search without margin", with(searching(condenser()), &Input::duty, "342.4 F 2e-5 F"),
       "Margin not defined! Not possible to calucalte TE/TC!"},
      {"search on an unknown plate", with(searching(condenser()), &Input::plates, R"(1 "PG999" 1 0.5)"),
       "Calculation failed!ERROR : Could not find thermal data for PG999!"},
  };
  // The whole text is compared, so a report that fails holds the message and nothing else.
  for (const Case& c : cases) EXPECT_EQ(rate(c.input).text, std::string("ERROR : ") + c.message) << c.about;
}

TEST(RatingRun, AFluidWhoseModelCodeHasNoCorrelationsIsNamed) {
  // Two bytes lead the file and each record has 246, so the third record starts at byte 494 and
  // its model code stands 24 further on, at byte 518.
  constexpr int model_code_of_third_record = 2 + 2 * 246 + 24;  // calcium chloride
  constexpr char without_correlations = 47;
  std::filesystem::create_directory("data");
  // The test works on copies, because the shipped database must not change. Copying without
  // options throws when the target exists, so the two files must not be in the folder yet.
  for (const std::string name : {"FL_DATA.BNR", "THLIMITS.BNR"}) std::filesystem::copy(DATA_FOLDER "/" + name, "data");
  // An fstream opens for reading and writing and keeps the contents; an ofstream would empty the
  // file. The temporary closes at the end of the statement, so the byte is on disk before the
  // rating opens the file.
  std::fstream("data/FL_DATA.BNR").seekp(model_code_of_third_record).put(without_correlations);
  EXPECT_EQ(rate(with(Input(), &Input::hot_fluid, "2 1 F 201 F").text(), "data").text,
            "ERROR : No physical properties for CALCIUM_CHLORIDE!");
}

TEST(RatingRun, RefusesCrossingTemperatures) {
  // The first asks cold water to leave at 45 °C while the hot water enters at 40. The second makes
  // the flow co-current, where cold water at 35 °C would leave beside hot water at 30. The other
  // two cross through the saturation of a refrigerant.
  const Input crossing[] = {
      with(Input(), &Input::cold_states, "50 F F  25 F F  45 F F  F F"),
      with(Input(), &Input::header, "6 4 N 1"),
      with(condenser(), &Input::hot_states, "F F F  28 F 1  F F 0"),
      with(flooded_evaporator(), &Input::cold_states, "F -3.1 F  F F -1  -3 F 0.5  F F"),
  };
  for (const Input& input : crossing) {
    const Report report = rate(input);
    EXPECT_TRUE(report.text.starts_with("ERROR : ")) << report.text;
    // The first letter is left out, so that "Cross" and "cross" both match.
    EXPECT_NE(report.text.find("ross"), std::string::npos) << report.text;
    EXPECT_FALSE(report.values.contains("Margin"));
  }
}

TEST(RatingRun, NoCutOffInputIsRated) {
  const std::string whole = Input().text();
  // Cuts the text before its first line and then after each further one. The text has to end with
  // a newline: the last cut then equals its size and ends the loop. Otherwise find() would give
  // npos, adding 1 would wrap to 0, and the loop would start again.
  for (std::size_t end = 0; end < whole.size(); end = whole.find('\n', end) + 1) {
    const std::string rest = whole.substr(0, end);
    EXPECT_EQ(rate(rest).text,
              "ERROR : Could not read HXRATE.INP, line " + std::to_string(std::ranges::count(rest, '\n') + 1));
  }
}

TEST(RatingRun, NamesTheFileThatIsMissing) {
  fs::create_directory("few");
  // The path ends with a slash because the expected message joins folder and file name directly.
  const std::string folder = fs::absolute("few").string() + "/";
  EXPECT_EQ(rate(Input().text(), folder).text, "ERROR : Could not open " + folder + "THLIMITS.BNR");
  fs::copy(DATA_FOLDER "/THLIMITS.BNR", folder);
  // Once THLIMITS.BNR is there, the message has to move on to the next file that is needed.
  EXPECT_NE(rate(Input().text(), folder).text.find("FL_DATA.BNR"), std::string::npos);
  // The corrections are optional.
  fs::copy(DATA_FOLDER "/FL_DATA.BNR", folder);
  EXPECT_EQ(rate(Input().text(), folder)("Number Of Plates"), 89);

  fs::remove("HXRATE.INP");
  // Called directly, because rate() would write HXRATE.INP again.
  HxrateRun(folder);
  EXPECT_EQ(Report().text, "ERROR : Could not open HXRATE.INP");
}

// Writes a user's fluid file, replacing the last one: two heading lines, then one value per line.
// After three open values come three temperatures and, for each of them, density, specific heat in
// kJ/(kg K), conductivity and viscosity.
void write_oil(const std::string& viscosities) {
  std::ofstream("OIL.PRP") << "1 liquid\n\"LIGHT OIL\"        name\n"
                           << Input::value_lines(
                                  "F F F  20 46.9 73.9  854 854 854  2.079 2.079 2.079  0.129 0.129 0.129 " +
                                  viscosities + " F F F F F F F F F F F F F F F F F F");
}

TEST(RatingRun, TakesAUsersFluidOnlyWhenItsDataMakeSense) {
  Input cooler = Input().design();
  cooler.hot_fluid = R"(2 1 F "OIL.PRP" F)";
  cooler.hot_states = "F F F  68.89 F F  50 F F";
  cooler.cold_states = "F F F  25 F F  30 F F  F F";
  cooler.duty = "57.56 5 2.2e-4 F";
  write_oil("119 40.77 13.92");
  const Report report = rate(cooler);
  EXPECT_EQ(report.words("Fluid Name, Hot side"), "LIGHT OIL");
  // The oil cools from 68.89 to 50 °C, by 18.89 K, which makes about 1.466 kg/s.
  EXPECT_NEAR(report("Mass flow, Hot side"), 57.56 / 2.079 / 18.89, 0.002);

  write_oil("40 119 13");
  EXPECT_EQ(rate(cooler).text, "ERROR : Viscosity has to be monotone!");
  write_oil("119 thick 13");
  EXPECT_EQ(rate(cooler).text, "ERROR : Could not read OIL.PRP, line 19");
}

TEST(RatingRun, FindsTheSaturationTemperatureOfAGivenPack) {
  struct Case {
    Input input;
    const char* key;
    double lowest, highest;  // by hand, with 0.5 to 1.3 times the usual film coefficients
  };
  Input co_current = with(dry_evaporator(), &Input::header, "6 4 2 1");
  co_current.duty = "400 10 2e-5 F";
  const Case cases[] = {{flooded_evaporator(), "Dew Point, Cold side", -8.9, -7.4},
                        {dry_evaporator(), "Dew Point, Cold side", 2, 6},
                        {co_current, "Dew Point, Cold side", -3, 1.9},  // 5 K of superheat below the water's outlet
                        {condenser(), "Dew Point, Hot side", 31.9, 34.1}};
  for (const Case& c : cases) {
    const Report report = rate(searching(c.input));
    // The second number of the duty is the wanted margin, 10 in these inputs. The search has to
    // reach it, and only then does the temperature found mean anything.
    EXPECT_NEAR(report("Margin"), 10, 0.3) << c.input.duty;
    EXPECT_GE(report(c.key), c.lowest);
    EXPECT_LE(report(c.key), c.highest);
  }
}

TEST(RatingRun, AStatedSaturationDoesNotHoldTheTemperatureThatIsSought) {
  Input evaporator = searching(flooded_evaporator()), cooler = searching(condenser());
  // The results without a stated saturation are the reference for the inputs below, which differ
  // only in the states they give.
  const double boils_at = rate(evaporator)("Dew Point, Cold side"), condenses_at = rate(cooler)("Dew Point, Hot side");
  evaporator.cold_states = "F -9.1 F  F F -1  F 3.026 0.5  F F";
  EXPECT_NEAR(rate(evaporator)("Dew Point, Cold side"), boils_at, 0.05);
  // Each state is temperature, pressure and vapour fraction. The saturation is given as a pressure
  // at the inlet, as a temperature at both ends, and as one of each; the answer must not depend on
  // which.
  for (const char* stated : {"F 15.549 1  F F 0", "34 F 1  34 F 0", "34 F 1  F 13.12 0"}) {
    cooler.hot_states = std::string("F F F  ") + stated;
    EXPECT_NEAR(rate(cooler)("Dew Point, Hot side"), condenses_at, 0.05) << stated;
  }
}

// With less area for the same load and margin, the refrigerant has to boil colder. A rise, or a
// drop of 5 K or more for one channel, would show that the search had stopped at a wrong place.
TEST(RatingRun, EveryChannelLessLowersADryEvaporatorsTemperatureByLittle) {
  for (const char* refrigerant : {"20", "15", "18", "6"}) {
    Input input = searching(dry_evaporator());
    input.cold_fluid = std::string("0 1 F ") + refrigerant + " F";
    input.cold_states = "F F F  F F 0.25  2 F 2  5 F";
    input.duty = "60 2 0 F";
    input.plates = R"(1 "GX89" 1 0.5)";
    double before = 4;
    for (int channels = 18; channels >= 11; --channels) {
      input.hot_passes = input.cold_passes = "\"H\" 1 " + std::to_string(channels) + " 1 1";
      const double boils_at = rate(input)("Dew Point, Cold side");
      EXPECT_LT(boils_at, before) << refrigerant << ", channels: " << channels;
      // For 18 channels there is no earlier result, only the starting bound of 4, so the lower
      // limit is left out.
      if (channels < 18) {
        EXPECT_GT(boils_at, before - 5) << refrigerant << ", channels: " << channels;
      }
      before = boils_at;
    }
  }
}

/// Ammonia with a little air condenses; so does half of a blend that hardly glides.
TEST(RatingRun, MixturesAreRatedAlikeForNearlyTheSameDuty) {
  const auto margin = [](const std::string& amounts, const std::string& outlet) {
    Input input = condenser();
    input.hot_fluid = amounts;
    input.hot_states = "F F F  " + outlet;
    input.cold_states = "60 F F  20 F F  26 F F  F F";
    // The load is left open and follows from the flow and the states.
    input.duty = "F 0 0 F";
    input.plates = R"(1 "SW315" 1 0.5)";
    return rate(input)("Margin");
  };
  // High enough for the first margin to pass; from then on each one is compared with the one
  // before.
  double with_less_air = 1000;
  for (const char* air : {"0.0001", "0.0003", "0.001", "0.003", "0.01"}) {
    const double with_air = margin(std::string("0 2 0.2 21 F ") + air + " 400 F", "F 16 1  30 F F");
    // More air hinders condensation, so the margin should not grow with it. The 5 % leaves room
    // for small steps in the calculation.
    EXPECT_LT(with_air, 1.05 * with_less_air) << air;
    EXPECT_GT(with_air, 100) << air;
    with_less_air = with_air;
  }
  const auto of_blend = [&](const char* quality) {
    return margin("0 2 0.5 6 F 0.5 14 F", std::string("38 F 1  F F ") + quality);
  };
  // The two outlets differ by one hundredth in vapour fraction and so by little in load. Their
  // margins have to agree within 3 %.
  EXPECT_NEAR(of_blend("0.26") / of_blend("0.27"), 1, 0.03) << "the end of a kelvin";
}

TEST(RatingRun, AWarningStandsInTheReportWithoutAnyNote) {
  Input input;
  // Eight times the usual load at the same temperatures needs eight times the flow, which makes
  // about 12 m/s in connections that had 1.53.
  input.duty = "4000 0 0 F";
  input.hot_passes = input.cold_passes = R"("H" 1 300 1 1)";
  const Report report = rate(input);
  EXPECT_EQ(report("Number Of Lines with Notes"), 4);
  EXPECT_NE(report.text.find("\nWarning: High velocity in connection!"), std::string::npos);
}

TEST(RatingRun, AFlashingEvaporatorLeavesAsMuchColderAsItLosesPressure) {
  constexpr double kpa_per_kelvin = 15.6;  // of ammonia at -1 °C
  Input input = with(dry_evaporator(), &Input::header, "6 4 1 0");
  // It enters with a tenth of vapour at 4.2 bar and leaves with 0.8, still wet. Its temperature
  // therefore follows the pressure all the way.
  input.cold_states = "F F F  F 4.2 0.1  F F 0.8  F F";
  for (const char* model : {"0 0 0", "0 1 0"}) {
    const Report report = rate(with(input, &Input::tail, model));
    const double loss = report("Total Pressure Drop, Cold side");
    // Keeps the check of the temperatures from passing without a loss: even 1 kPa means 0.064 K,
    // three times the tolerance.
    EXPECT_GT(loss, 1);
    // The loss is in kPa and the pressures are in bar, hence the 100.
    EXPECT_NEAR(report("Pressure, Outlet, Cold side"), 4.2 - loss / 100, 1e-4);
    EXPECT_NEAR(report("Temperature, Inlet, Cold side") - report("Temperature, Outlet, Cold side"),
                loss / kpa_per_kelvin, 0.02);
  }
}

TEST(RatingRun, AFloodedBlendIsFedAtItsBubblePointDuringTheSearch) {
  Input input = searching(flooded_evaporator());
  input.cold_fluid = "0 1 F 16 F";  // R407C, whose glide is about 6.5 K here
  input.duty = "150 10 2e-5 F";
  const Report report = rate(input);
  EXPECT_NEAR(report("Margin"), 10, 0.3);
  // Fed at its bubble point and half evaporated at the outlet, the blend has gone through about
  // half of its glide, 3.25 K.
  EXPECT_NEAR(report("Temperature, Outlet, Cold side") - report("Temperature, Inlet, Cold side"), 0.5 * 6.5, 0.3);
}

TEST(RatingRun, NothingOfOneRatingReachesTheNext) {
  const Input inputs[] = {Input(), searching(flooded_evaporator()), with(Input(), &Input::header, "6"),
                          Input().design(), condenser()};
  std::vector<std::string> first;
  for (const Input& input : inputs) first.push_back(rate(input).text);
  // The second round runs backwards, so that most inputs follow another one than in the first.
  // Anything kept from a search, a design or the shortened header would change a text.
  for (std::size_t i = first.size(); i-- > 0;) EXPECT_EQ(rate(inputs[i]).text, first[i]) << i;
}

TEST(ProfileFiles, TheProfileRunsFromInletToOutlet) {
  rate(with(Input(), &Input::tail, "1 0 0"));
  const Report profile("PROFILE.OUT");
  for (std::size_t point = 0; point <= 10; ++point) {
    // Each side counts from its own inlet. In counter-current flow, point 0 is therefore at
    // opposite ends of the pack for the two sides.
    EXPECT_NEAR(profile("Profile, Temp., Hot side", point), 40.0 - point, 0.05);
    EXPECT_NEAR(profile("Profile, Temp., Cold side", point), 25.0 + point, 0.05);
    // The load is a share in per cent, which reaches 100 at the last point.
    EXPECT_NEAR(profile("Profile, Heat Load, Cold side", point), 10.0 * point, 0.5);
  }
  EXPECT_NEAR(profile("Profile, Alpha Value, Hot side", 5), 10400, 500);
  EXPECT_NEAR(profile("Profile, Alpha Value, Cold side", 5), 10100, 500);
  // Water is thinner at the warm outlet, which improves its film.
  EXPECT_GT(profile("Profile, Alpha Value, Cold side", 10), profile("Profile, Alpha Value, Cold side", 0));

  // This rating fails before it has a profile, and the file of the one before must not survive it.
  rate(with(with(Input(), &Input::tail, "1 0 0"), &Input::plates, R"(1 "PG999" 1 0.5)"));
  EXPECT_EQ(Report("PROFILE.OUT").text, "") << "the profile of another rating";
}

TEST(ProfileFiles, TheZonesAddUpToThePackAndItsLoad) {
  // Two names are needed because DETAILS.OUT labels a zone differently for its k value and for its
  // area.
  struct Zone {
    std::string coefficient, area;
  };
  const std::vector<Zone> evaporating{{"superheat", "superheating"}, {"Evaporation", "Evaporation"}};
  const std::vector<Zone> condensing{
      {"superheat", "desuperheating"}, {"condensation", "condensation"}, {"subcooling", "subcooling"}};
  const std::pair<Input, std::vector<Zone>> cases[] = {
      {dry_evaporator(), evaporating},
      {condenser(), condensing},
      {with(condenser(), &Input::hot_states, "F 80 F  34 F 2  F F 0"), condensing}};
  for (const auto& [input, zones] : cases) {
    // The declarators are evaluated in order, so DETAILS.OUT is read after rate() has written it.
    const Report report = rate(with(input, &Input::tail, "1 0 0")), details("DETAILS.OUT");
    double area = 0, load = 0;
    for (const Zone& zone : zones) {
      area += details("Area " + zone.area);
      // Area times k value times mean temperature difference is the load of a zone in W; the sum
      // is compared in kW below.
      load += details("Area " + zone.area) * details("k-value " + zone.coefficient) * details("Lmtd " + zone.area);
    }
    EXPECT_NEAR(area, report("Effective Plate Area"), 0.001) << details.text;
    EXPECT_NEAR(load / 1000, report("Heat Load, Hot side"), 0.05) << details.text;
  }
}

TEST(ProfileFiles, AFileThatCannotBeWrittenIsAnError) {
  fs::remove("DETAILS.OUT");
  // A folder of that name makes opening the file fail. A file left there has to go first, and the
  // folder has to go afterwards, or later ratings with a profile would fail too.
  fs::create_directory("DETAILS.OUT");
  EXPECT_EQ(rate(with(Input(), &Input::tail, "1 0 0")).text, "ERROR : Could not open DETAILS.OUT!");
  fs::remove("DETAILS.OUT");
}

}  // namespace
}  // namespace hxplate::test
