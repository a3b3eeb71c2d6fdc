/*
 * Runs compressor and exchanger selections and reads back the list files they write, checking
 * which models are offered, with what figures and remarks, and what is said when none is.
 * `compressors` and `evaporators` read a job, expect status 0 and return the list in a form that
 * is easy to compare. A reason for finding nothing is a line of the list, still with status 0.
 * Jobs and results pass through shared records, so a request works on the job read last.
 */
#include <vector>

#include "platform/channels.h"
#include "records/selection_files.h"
#include "requests/compressor_selection.h"
#include "requests/exchanger_selection.h"
#include "tests/full_disk.h"
#include "tests/unit/unit_job.h"

using exchanger::Position;

// Selections: what fits the window is listed, and when nothing does the list says why.

class Selection : public UnitTest {
 protected:
  void SetUp() override {
    UnitTest::SetUp();
    auto& files = records::selection_files;
    files.compressor_list = "compressors.tmp";
    files.compressor_details = "details.tmp";
    files.exchanger_list = "exchangers.tmp";
    files.exchanger_totals = "totals.tmp";
  }

  /// The lines behind the heading, tabulators as "|" and without blanks.
  static std::vector<std::string> lines_of(const std::string& file) {
    std::ifstream list(file);
    std::vector<std::string> lines;
    std::string line;
    std::getline(list, line);
    while (std::getline(list, line)) {
      // Only table rows have tabulators. Messages keep their blanks, so their texts can be
      // compared as written, leading blank included.
      const bool table = line.find('\t') != std::string::npos;
      std::ranges::replace(line, '\t', '|');
      if (table) std::erase(line, ' ');
      lines.push_back(line);
    }
    return lines;
  }
  static std::vector<std::string> compressors(const UnitJob& job) {
    read(job);
    EXPECT_EQ(requests::select_compressors(), 0);
    return lines_of("compressors.tmp");
  }
  static std::vector<std::string> evaporators(const UnitJob& job) {
    read(job);
    EXPECT_EQ(requests::select_exchangers(Position::evaporator, {}), 0);
    return lines_of("exchangers.tmp");
  }
  static bool holds(const std::vector<std::string>& lines, const std::string& line) {
    return std::ranges::find(lines, line) != lines.end();
  }
};

TEST_F(Selection, lists_the_compressors_that_fit) {
  // Behind the model and an empty column come the number of compressors, the speed, the capacity
  // in percent of what is asked for, the COP and the remarks. Two of 104L and one of 108L reach
  // the same 107.2 % at 1460 rpm.
  const std::vector<std::string> expected = {
      "KRD|104L||2|1460.|107.2|3.7|NB(s)", "KRD|106E||2|730.|98.9|3.9|NB(s)",  "KRD|106E||1|1460.|98.9|3.8|NB(s)",
      "KRD|106L||2|970.|106.8|3.9|",       "KRD|108L||2|730.|107.2|3.9|NB(s)", "KRD|108L||1|1460.|107.2|3.8|NB(s)",
      "KRD|112E||1|730.|98.9|4.0|NB(s)",   "KRD|112L||1|970.|106.8|3.9|",      "KRD|116L||1|730.|107.2|3.9|",
  };
  EXPECT_EQ(compressors(UnitJob("compressor_selection")), expected);
  EXPECT_EQ(records::unit_order_link.compressor_request.line_count, Int(expected.size()));
}

TEST_F(Selection, converters_slow_down_to_what_is_needed) {
  UnitJob job("compressor_selection");
  // Inserted as text, so that both modes stand in the job side by side. If the job had no
  // max_number element, `insert` would throw instead of letting the selection run unchanged.
  job.text.insert(job.text.find("<max_number>"),
                  "<select_mode>KELVARIS</select_mode>\n<select_mode>SCREW</select_mode>\n");
  const auto lines = compressors(job);
  // The capacity of the piston compressor follows its speed: 330 * 1362 / 1500 is about 300 kW,
  // the 100.0 % of the list. The same sum for the screw, 406 * 4483 / 6000, gives 303 kW, and its
  // leakage takes the rest.
  EXPECT_TRUE(holds(lines, "KRD|108LR||1|1362.|100.0|3.8|")) << "1500 rpm give 330 kW";
  EXPECT_TRUE(holds(lines, "NRV|128HR||1|4483.|100.0|3.6|")) << "6000 rpm give 406 kW";
  EXPECT_TRUE(holds(lines, "NRV|109ER||1|9000.|90.1|3.6|Warning(s)")) << "not quite enough at its highest speed";
  // The unit with an offered compressor has its speed and COP: a screw that turns slower leaks more.
  UnitJob unit("compressor_selection");
  unit.set("", "computation_mode", "DRAV1_COMPUTATION").set("H", "name", "NRV").set("H", "type", "128");
  compute(unit.set("H", "length", "H").set("H", "drive", "R").set("H", "oil_cooling_mode", "2"));
  // The computation before gives the capacity at full load, from which the load for 300 kW
  // follows; 406 kW would make it 73.9 %.
  compute(unit.set("H", "load", std::to_string(100 * 300 / high().cooling_capacity)));
  EXPECT_NEAR(high().cooling_capacity, 300, 1);
  // The shaft speed is kept in turns per second: 4483 rpm are about 74.7.
  EXPECT_NEAR(60 * high().shaft_speed, 4483, 10);
  EXPECT_NEAR(high().cop, 3.6, 0.05);
}

TEST_F(Selection, leaves_the_conditions_of_the_job_for_the_answer) {
  UnitJob job("compressor_selection");
  job.text.insert(job.text.find("<max_number>"), "<select_mode>SCREW</select_mode>\n");
  compressors(job.set("H", "condenser_subcooling", 2));
  // Read from the stage record after the selection: the subcooling given by the job must still
  // stand there when an answer is written.
  EXPECT_EQ(high().liquid_subcooling, 2);
}

TEST_F(Selection, lists_the_screws_of_the_second_brand) {
  UnitJob job("compressor_selection");
  job.text.insert(job.text.find("<max_number>"), "<select_mode>SCREW</select_mode>\n");
  const auto lines = compressors(job);
  // The KLR model has no length letter, hence its column ends right behind the number.
  for (const char* model : {"NRV|151S|", "KLR|58|"})
    EXPECT_TRUE(std::ranges::any_of(lines, [&](const auto& line) { return line.starts_with(model); })) << model;
}

TEST_F(Selection, of_low_stages_and_for_heat) {
  UnitJob low("compressor_selection");
  low.set("H", "evaporating_temperature", "-40.0").set("H", "condensing_temperature", "-10.0");
  // Eight characters are replaced, the tag and its letter, so the job asks for a low stage instead
  // of a high one.
  low.text.replace(low.text.find("<stage>H"), 8, "<stage>L");
  const auto boosters = compressors(low);
  ASSERT_FALSE(boosters.empty());
  EXPECT_TRUE(holds(boosters, "KRD|116S||2|1460.|106.0|4.8|")) << testing::PrintToString(boosters);

  // 300 kW of heat need a smaller machine than 300 kW of cold.
  const auto heaters = compressors(UnitJob("compressor_selection").set("H", "capacity_type", "2"));
  ASSERT_FALSE(heaters.empty());
  EXPECT_TRUE(holds(heaters, "KRD|108S||1|1460.|103.0|3.8|NB(s)")) << testing::PrintToString(heaters);
}

TEST_F(Selection, says_why_there_is_no_compressor) {
  struct Case {
    const char *about, *refrigerant, *evaporating, *reason;
  };
  // One fails on the name of the refrigerant, the other on the computation at that temperature.
  // Either way the reason is the first line and the count is 0, since a message is no offer.
  for (const Case& c : {Case{"unknown refrigerant", "R999", "-10.0", " ERROR - compressor cannot be used with chosen"},
                        {"far too cold", "R717", "-70.0", " ERROR - refrigerant computation error"}}) {
    const auto lines = compressors(UnitJob("compressor_selection")
                                       .set("", "refrigerant_designation", c.refrigerant)
                                       .set("H", "evaporating_temperature", c.evaporating));
    ASSERT_FALSE(lines.empty()) << c.about;
    EXPECT_TRUE(lines[0].starts_with(c.reason)) << c.about << ": " << lines[0];
    EXPECT_EQ(records::unit_order_link.compressor_request.line_count, 0);
  }
  // Rated, but none of this size: an empty list.
  EXPECT_TRUE(compressors(UnitJob("compressor_selection").set("H", "capacity", "90000.0")).empty());
}

TEST_F(Selection, lists_the_evaporators_that_fit) {
  const auto lines = evaporators(UnitJob("evaporator_selection"));
  EXPECT_EQ(lines,
            (std::vector<std::string>{"EFLA|322440|2|2.5|0.9||0.00793772", "EFLA|412440|1|2.0|1.2||0.00793772"}));
  EXPECT_EQ(records::unit_order_link.exchanger_result_count, 2);
  const auto& answer = records::unit_order_link.exchanger_request[0];
  EXPECT_NEAR(answer.capacity, 200, 0.5);
  EXPECT_NEAR(answer.flow, 0.00794, 0.0001);
}

TEST_F(Selection, says_why_there_is_no_evaporator) {
  struct Case {
    const char *about, *type, *refrigerant, *reason;
  };
  constexpr const char* unsuitable = " ERROR - chosen exchanger cannot be used for this refrigerant !";
  for (const Case& c : {Case{"ammonia eats copper", "EDRH", "R717", unsuitable},
                        {"a blend with glide can't be flooded", "EFLA", "R422D", unsuitable},
                        {"nor in plates", "EGLP", "R422D", unsuitable},
                        {"misspelt", "EFLA", "NH3", " ERROR - refrigerant definition - check input !"}}) {
    UnitJob job("evaporator_selection");
    job.set("evaporator", "select_mode", c.type).set("", "refrigerant_designation", c.refrigerant);
    EXPECT_EQ(evaporators(job), std::vector<std::string>{c.reason}) << c.about;
  }
  const auto narrow = evaporators(UnitJob("evaporator_selection").set("evaporator", "selection_max_length", "0.5"));
  ASSERT_EQ(narrow.size(), 1u);
  EXPECT_TRUE(narrow[0].starts_with(" ERROR - none within the limits: TE")) << narrow[0];
  // Types that do not belong at the position are refused by status 2, unlike those above, which
  // end with status 0 and a reason in the list.
  for (const char* no_evaporator : {"XYZ", "CSHA", "XSUB"}) {
    read(UnitJob("evaporator_selection").set("evaporator", "select_mode", no_evaporator));
    EXPECT_EQ(requests::select_exchangers(Position::evaporator, {}), 2) << no_evaporator;
  }
  for (const char* no_condenser : {"EFLA", "CREC", "ECAS"}) {
    // Entry 1 is the condenser's request, 0 the evaporator's. It is written directly, on top of
    // the job read last.
    records::unit_order_link.exchanger_request[1].type_code = no_condenser;
    EXPECT_EQ(requests::select_exchangers(Position::condenser, {}), 2) << no_condenser;
  }
}

/// Above 31 °C carbon dioxide is no liquid that could be fed to an evaporator.
TEST_F(Selection, counts_on_colder_liquid_of_carbon_dioxide) {
  UnitJob job("evaporator_selection");
  job.set("", "refrigerant_designation", "R744").set("evaporator", "select_mode", "ESPF");
  job.set("evaporator", "selection_lower_limit", -42).set("evaporator", "selection_upper_limit", -31);
  job.set("hot_side", "refrigerant_number", "259");
  job.set("hot_side", "inlet_temperature", -25).set("hot_side", "outlet_temperature", -30);
  const auto lines = evaporators(job);
  ASSERT_FALSE(lines.empty());
  EXPECT_TRUE(lines[0].starts_with("ESPF|")) << lines[0];
}

TEST_F(Selection, heeds_the_concentration_of_a_brine_without_being_told_to) {
  UnitJob job("evaporator_selection");
  job.set("evaporator", "selection_lower_limit", -10).set("hot_side", "refrigerant_number", "202");
  job.set("hot_side", "concentration_percentage", 45);
  const auto offers = evaporators(job);
  // Setting the degree of freedom to 2 must change nothing, as a given concentration already has
  // that meaning by itself; with 1 the offers become different. The copy keeps the 2 out of `job`.
  EXPECT_EQ(offers, evaporators(UnitJob(job).set("hot_side", "brine_degree_of_freedom", "2")));
  EXPECT_NE(offers, evaporators(job.set("hot_side", "brine_degree_of_freedom", "1")));
}

TEST_F(Selection, offers_nothing_that_would_freeze_or_can_not_be_shown) {
  UnitJob job("evaporator_selection");
  job.set("evaporator", "selection_lower_limit", -15).set("evaporator", "selection_upper_limit", 12);
  job.set("evaporator", "selection_max_pressure_loss", 0);
  // A copy, so the icy temperatures do not get into the second half, which goes on with `job`.
  auto ice = job;
  const auto frozen =
      evaporators(ice.set("hot_side", "inlet_temperature", 6).set("hot_side", "outlet_temperature", -2));
  ASSERT_FALSE(frozen.empty());
  EXPECT_NE(frozen[0].find("freezing risk"), std::string::npos) << frozen[0];

  // A change of half a kelvin takes ten times the water: small models would need more than 999.9 m of head.
  job.set("hot_side", "capacity", 400).set("hot_side", "outlet_temperature", 11.5);
  for (const auto& line : evaporators(job)) {
    // An asterisk at the start of a column stands for a number that is too wide for its field.
    EXPECT_EQ(line.find("|*"), std::string::npos) << line;
    EXPECT_FALSE(line.starts_with("EFLA|322440|1")) << line;
  }
}

TEST_F(Selection, each_offer_has_the_flow_of_its_own_brine) {
  UnitJob job("evaporator_selection");
  job.set("evaporator", "selection_lower_limit", -30).set("evaporator", "selection_upper_limit", 0);
  job.set("hot_side", "refrigerant_number", "202").set("hot_side", "concentration_percentage", 20);
  job.set("hot_side", "inlet_temperature", -3).set("hot_side", "outlet_temperature", -7);
  std::vector<double> flows;
  // `stod` throws on text that is no number, so a line with a reason instead of an offer fails the
  // test.
  for (const auto& line : evaporators(job)) flows.push_back(std::stod(line.substr(line.rfind('|') + 1)));
  ASSERT_GT(flows.size(), 3u);
  const auto [least, most] = std::ranges::minmax(flows);
  // The offers boil at different temperatures; if one brine served for all, least and most would
  // be equal. The bound of 1.1 keeps the spread to what a somewhat stronger brine explains.
  EXPECT_GT(most, 1.01 * least) << "the colder one has a stronger brine";
  EXPECT_LT(most, 1.1 * least);
}

TEST_F(Selection, tells_which_offers_need_a_stronger_brine) {
  UnitJob job("evaporator_selection");
  job.set("evaporator", "selection_lower_limit", -30).set("evaporator", "selection_upper_limit", 0);
  job.set("hot_side", "refrigerant_number", "202");
  job.set("hot_side", "inlet_temperature", -3).set("hot_side", "outlet_temperature", -7);
  // Changes `job` itself, but sets the concentration anew at each call, so the calls do not depend
  // on their order.
  const auto has_note = [&job](const std::string& model, double concentration) {
    const auto lines = evaporators(job.set("hot_side", "concentration_percentage", concentration));
    const auto line = std::ranges::find_if(lines, [&](const auto& text) { return text.starts_with("EFLA|" + model); });
    return line != lines.end() && line->find("|NB(s)|") != std::string::npos;
  };
  EXPECT_TRUE(has_note("513040|1", 30)) << "boils at -13 °C";
  EXPECT_FALSE(has_note("613660|1", 30)) << "boils at -10 °C, which the brine stands as it is given";
  EXPECT_TRUE(has_note("613660|1", 0)) << "nothing is given, and so the program has chosen";
}

TEST_F(Selection, a_list_that_does_not_reach_the_disk_is_an_error) {
  read(UnitJob("evaporator_selection"));
  // Put in place after the job has been read and kept until the end of the test, so it is the
  // selection's own writing that fails. Status 3 sets this apart from a stop, 1, and an unsuitable
  // type, 2.
  const FullDisk disk(60);
  EXPECT_EQ(requests::select_exchangers(Position::evaporator, {}), 3);
}
