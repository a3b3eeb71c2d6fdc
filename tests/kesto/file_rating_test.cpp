/*
 * Feeds whole input files to the rating and reads the text that comes back. A helper writes a
 * complete question from defaults and the few elements a test changes; the answer is then searched
 * for an error, a flag or a number. Several tests compare ratios of two ratings, so that they
 * check a physical relation and not single figures.
 */
#include "kesto/file_rating.h"

#include <gtest/gtest.h>

#include <map>

namespace kesto {
namespace {

using Elements = std::map<std::string, std::string>;

/// An ammonia chiller, but for `elements`.
std::string question(Elements elements) {
  // Inserting into a map leaves existing keys alone, so the caller's values win over these
  // defaults. Keys that are not listed here, such as Duty or EconFlag, simply go into the file as
  // well.
  elements.insert({{"Model", "NRV 193L"},
                   {"Refrig", "R717"},
                   {"Oil", "Kesto #3"},
                   {"PercentEvapCapTarget", "100"},
                   {"DriverSpeed", "2950"},
                   {"OilCooling", "Water"},
                   {"OilSupplyTemp", "122"},
                   {"LiqInjTargetDiscTemp", "160"},
                   {"EvapTemp", "14"},
                   {"EvapSuperheat", "0"},
                   {"CondTemp", "95"},
                   {"CondSubcooling", "0"},
                   {"SuctLinePresDrop", "0"},
                   {"SuctLineSuperheat", "0"},
                   {"DiscLinePresDrop", "0"},
                   {"DiscLineDesuperheat", "0"},
                   {"EconApproach", "9"},
                   {"EconNoncontribSuperheat", "0"},
                   {"EconPresDrop", "0"},
                   {"SideContribSuperheat", "0"},
                   {"SideNoncontribSuperheat", "0"},
                   {"SidePresDrop", "0"}});
  std::string file = "<Input>\n";
  for (const auto& [tag, value] : elements) file += "<" + tag + ">" + value + "</" + tag + ">\n";
  return file + "</Input>\n";
}

// The expected texts begin with the error tag, so the cause must follow it directly; a remark put
// in front would make the search fail.
TEST(FileRating, AnErrorFileTellsTheCauseAndNoEarlierRemark) {
  const struct {
    Elements elements;
    const char* says;
  } cases[] = {
      // Compression ends wet. Its cause and its figures come in two boxes, after others of the internal state.
      {{{"Refrig", "R114"}, {"EvapTemp", "50"}, {"CondTemp", "160"}}, "<Error>Iterations exceeded 50! Calculation of"},
      {{{"OilCooling", "Liquid Injection"}, {"CondTemp", "167"}},
       "<Error>The state of the gas at the injection target"},
      {{{"DriverSpeed", "fast"}}, "<Error>An input value is not a number."},
      {{{"DriverSpeed", "1e38"}}, "<Error>A result is out of range."},
      {{{"Model", "NRV 355X"}}, "<Error>No data for the compressor NRV 355X"},
  };
  for (const auto& c : cases) {
    const FileAnswer answer = answer_input_file(question(c.elements));
    EXPECT_EQ(answer.kind, FileAnswer::error) << c.says;
    EXPECT_NE(answer.text.find(c.says), answer.text.npos) << answer.text;
  }
  // The unchanged question must give a rating, which shows that the errors above come from the
  // changed elements.
  EXPECT_EQ(answer_input_file(question({})).kind, FileAnswer::rating);
}

TEST(FileRating, OnlyASingleStageThatInjectsCanLackFeedPressure) {
  const struct {
    const char *duty, *evaporating, *intermediate, *condensing, *low_pressure;
  } cases[] = {{"Single Stage", "-22", "36", "36", "TRUE"},
               {"Single Stage", "-4", "41", "41", "FALSE"},  // cool enough without liquid
               {"Single Stage", "-22", "95", "95", "FALSE"},
               {"Booster - Direct", "-22", "36", "36", "FALSE"}};
  for (const auto& c : cases) {
    const auto answer = answer_input_file(question({{"OilCooling", "Liquid Injection"},
                                                    {"Duty", c.duty},
                                                    {"EvapTemp", c.evaporating},
                                                    {"IntermedTemp", c.intermediate},
                                                    {"CondTemp", c.condensing}}));
    const std::string flag = "<LowLiqInjTxValvePresDiff>" + std::string(c.low_pressure);
    EXPECT_NE(answer.text.find(flag), answer.text.npos) << c.duty << answer.text;
  }
}

/// The first element `tag` behind `section`.
double number(const std::string& answer, const std::string& tag, const std::string& section = "") {
  // The search starts at the section, or at the beginning when none is given. A missing section
  // yields npos, from which nothing is found, so the check fails as it does for a missing tag.
  const auto at = answer.find("<" + tag + ">", answer.find(section));
  EXPECT_NE(at, answer.npos) << tag << answer;
  // Skips the tag and its two brackets; stod then stops at the closing tag. Returning 0 for a
  // missing element keeps stod from throwing on other text.
  return at == answer.npos ? 0 : std::stod(answer.substr(at + tag.size() + 2));
}

TEST(FileRating, TheLoadWithoutEconomizerIsThatOfTheSameFlow) {
  const auto effect = [](const char* oil_cooling) {
    const std::string text =
        answer_input_file(question({{"OilCooling", oil_cooling}, {"EvapTemp", "-40"}, {"EconFlag", "TRUE"}})).text;
    // Load per suction flow is the cooling effect of a unit of refrigerant. Dividing by the flow
    // removes any difference in how much gas the two machines take in.
    return number(text, "norm_load") / number(text, "SuctMassFlow");
  };
  EXPECT_NEAR(effect("Liquid Injection") / effect("Water"), 1, 0.0001) << "the liquid in the compressor cools nothing";
}

TEST(FileRating, ASideLoadCostsItsOwnPowerOnly) {
  const struct {
    // A load of 2 is met in full, but of 20 only a part is taken, so both branches of the side
    // load are covered.
    const char *about, *tons, *temperature;
  } side_loads[] = {{"all of it is taken", "2", "40"}, {"the economizer leaves no room for all", "20", "20"}};
  for (const auto& side : side_loads) {
    for (const char* oil_cooling : {"Liquid Injection", "Water"}) {
      const auto power_per_ton = [&](const char* economizer) {
        const std::string text = answer_input_file(question({{"OilCooling", oil_cooling},
                                                             {"EvapTemp", "-4"},
                                                             {"EconFlag", economizer},
                                                             {"SideFlag", "TRUE"},
                                                             {"SideCapacity", side.tons},
                                                             {"SideTemp", side.temperature}}))
                                     .text;
        // The extra power is divided by the load actually taken, read behind the Side tag, and not
        // by the load asked for, which would be wrong in the second case.
        return (number(text, "side_power") - number(text, "norm_power")) / number(text, "HeatLoad", "<Side>");
      };
      // With or without an economizer a ton of side load must cost about the same. If power of the
      // main duty were charged to it, the ratio would leave the 8 % band.
      EXPECT_NEAR(power_per_ton("TRUE") / power_per_ton("FALSE"), 1, 0.08) << side.about << ", " << oil_cooling;
    }
  }
}

}  // namespace
}  // namespace kesto
