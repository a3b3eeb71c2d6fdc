/*
 * Checks the XML text that the answer writers make out of the global records. A test fills these
 * records first, by reading a job or by setting fields directly, and then has the writers put
 * their elements into a scratch channel. The fixture reads that channel back as lines, and the
 * checks count whole lines, look at the order of the top sections or compare places in the text.
 * As the writers take their values from shared state, whatever a check expects has to be set
 * before the call that writes. Some tests write twice and change the records in between.
 */
#include "exchanger/single_phase/oil_cooler_train_list.h"
#include "records/message_report.h"
#include "tests/xmlio/job_fixture.h"
#include "unit/compressors/compressor_store.h"
#include "xmlio/answer/component_messages.h"
#include "xmlio/answer/compressor_block.h"
#include "xmlio/answer/exchanger_block.h"
#include "xmlio/answer/result_blocks.h"

using namespace records;
using elements::ElementTarget;

namespace {

namespace oil_cooling = records::oil_cooling;
using records::Construction;

// The target below carries this number to the writers, and the fixture opens, rewinds and closes
// the same channel. Both have to agree, or the lines read back would not be those just written.
constexpr Int channel = 61;
const ElementTarget target{elements::ElementMode::write, channel};

// For a line of blanks the search finds nothing and returns npos; the minimum turns that into the
// line's length, so that substr gives an empty text instead of throwing. Blanks at the end stay.
std::string trimmed(const std::string& line) {
  return line.substr(std::min(line.find_first_not_of(' '), line.size()));
}

}  // namespace

// Gathers what the tests need to turn a writer's output into lines. The helpers are static and
// keep nothing between calls, but they do change the global queue state and program paths.
class Answer : public JobTest {
 protected:
  /// What `write` writes, line by line.
  template <class Write>
  static std::vector<std::string> written(Write write) {
    platform::open_channel(channel, "answer.xml", platform::Opening::any);
    // Set anew for each call, so a second writing in one test starts at the same depth. The check
    // behind write() relies on this number: a section left open or closed twice would end at
    // another level.
    xml_queue_state.nesting_level = 2;
    write();
    EXPECT_EQ(xml_queue_state.nesting_level, 2) << "every section is closed";
    // The channel has just been written, so reading has to go back to its start to find the lines.
    platform::rewind_channel(channel);
    std::vector<std::string> lines;
    std::string line;
    while (platform::read_line(channel, line) == 0) lines.push_back(line);
    platform::close_channel(channel, platform::Closing::discard);
    return lines;
  }
  static std::vector<std::string> result(Int run_kind) {
    // The run kind is global and stays set after the call. It influences which blocks come out:
    // the tests expect plant and compressor blocks with 1 and a chiller block with 6.
    program_paths.run_kind = run_kind;
    return written([] { EXPECT_EQ(xmlio::write_result_blocks(target), 0); });
  }
  // Compares the whole line without its indentation, so `element` needs both tags and the value
  // with its exact decimals: "238.00" would not match a line with "238.0".
  static int count(const std::vector<std::string>& lines, const std::string& element) {
    return int(std::count_if(lines.begin(), lines.end(), [&](const auto& line) { return trimmed(line) == element; }));
  }
  /// Names of the top sections, in their order.
  static std::vector<std::string> blocks(const std::vector<std::string>& lines) {
    std::vector<std::string> names;
    for (const auto& line : lines) {
      // Four blanks and "<" mark this depth; deeper lines have another blank in the fifth place.
      // For "    <computed_condenser>" with its 24 characters, substr(5, 18) leaves the bare name.
      // A line with a value at the same depth is taken too, with its value and closing tag.
      if (line.starts_with("    <") && line[5] != '/') names.push_back(line.substr(5, line.size() - 6));
    }
    return names;
  }
};

TEST_F(Answer, shows_a_unit_with_its_exchangers) {
  ASSERT_EQ(read_example("chiller_unit"), 0);
  stage_data.stage.high.cooling_capacity = 238;
  stage_data.stage.high.shaft_power = 62.4f;
  unit_equipment.evaporator.capacity = 238;
  unit_equipment.evaporator.saturation_temperature = -11.4f;
  unit_equipment.evaporator.nozzle_velocity[2] = 1.5f;
  unit_equipment.evaporator.tube_coefficient = 1390;
  unit_equipment.evaporator.shell_coefficient = 2850;
  unit_results.plant.cooling_capacity = 238;
  set_message(message_slot::evaporator, MessageKind::note, 4);
  report_messages(records::message_slot::all, ReportOption::all_messages);

  const auto lines = result(1);
  EXPECT_EQ(blocks(lines), (std::vector<std::string>{"common_plant_data", "computed_compressor", "computed_evaporator",
                                                     "computed_condenser"}));
  for (const char* element :
       {"<plant_cooling_capacity>238.00</plant_cooling_capacity>", "<compressor_ID_no>KRD 108S #001</compressor_ID_no>",
        "<speed>1460.0</speed>", "<primary_refrigerant>R717</primary_refrigerant>",
        "<power_consumption>62.400</power_consumption>", "<ID_no>EFLA513040#001</ID_no>", "<evap_side>",
        "<temperature>-11.400</temperature>", "<velocity>1.5000</velocity>", "<recip>",
        "<designation>ETHYLENE_GLYCOL</designation>", "<start_mode>S-D</start_mode>"}) {
    // Exactly one, so an element that is written twice fails just as a missing one does.
    EXPECT_EQ(count(lines, element), 1) << element;
  }
  EXPECT_EQ(count(lines, "<screw>"), 0);
  EXPECT_EQ(count(lines, "<PHE_data>"), 0);
  // The refrigerant boils around the tubes, the glycol flows in them.
  const auto at = [&](const char* element) {
    // The distance from the first line serves as the place in the text. An element that isn't
    // found gets lines.size(), a place behind the last line.
    return std::find_if(lines.begin(), lines.end(), [&](const auto& line) { return trimmed(line) == element; }) -
           lines.begin();
  };
  // <drop_side> divides the evaporator's block: the shell's 2850 has to stand before it, with the
  // boiling side, and the tubes' 1390 behind it.
  EXPECT_LT(at("<coefficient_of_transfer>2850.0</coefficient_of_transfer>"), at("<drop_side>"));
  EXPECT_GT(at("<coefficient_of_transfer>1390.0</coefficient_of_transfer>"), at("<drop_side>"));
}

TEST_F(Answer, shows_what_a_screw_has) {
  ASSERT_EQ(read_example("screw_unit_with_exchangers"), 0);
  stage_data.stage.high.fixed_volume_ratio = 2.6f;
  component_definitions.oil_cooler.high.type_code = "XOCS";
  component_definitions.oil_cooler.high.model = "212440";
  component_definitions.economizer.high.type_code = "EECA";
  component_definitions.economizer.high.model = "161860";
  // These three values give the enthalpy expected below: 40 / 0.4 = 100 is taken off the liquid's
  // 650, which leaves 550.00.
  stage_data.stage.high.economizer_capacity = 40;
  stage_data.cycle.high.mass_flow = 0.4f;
  stage_data.cycle.high.liquid_enthalpy = 650;
  auto lines = result(1);
  EXPECT_EQ(blocks(lines),
            (std::vector<std::string>{"computed_compressor", "computed_oil_cooler", "computed_economizer"}))
      << "a compressor with its own equipment is no plant";
  for (const char* element :
       {"<vol_ratio>2.6000</vol_ratio>", "<screw>", "<designation>XOCS-212440</designation>",
        "<designation>EECA-161860</designation>", "<rise_side>", "<evap_side>", "<enthalpy>550.00</enthalpy>"}) {
    EXPECT_EQ(count(lines, element), 1) << element;
  }
  EXPECT_EQ(count(lines, "<sideload>"), 0);
  EXPECT_EQ(count(lines, "<recip>"), 0);

  // Liquid injection needs a valve instead of the oil cooler. It has no sides.
  stage_data.stage.high.oil_cooling_mode = oil_cooling::injection;
  stage_data.stage.high.oil_cooler_capacity = 85;
  lines = result(1);
  EXPECT_EQ(count(lines, "<computed_oil_cooler>"), 1);
  EXPECT_EQ(count(lines, "<capacity>85.000</capacity>"), 2) << "of the compressor's oil and of the valve";
  // The one <rise_side> counted in the first writing was the oil cooler's, so none remains
  // although the economizer is still defined.
  EXPECT_EQ(count(lines, "<rise_side>"), 0);
}

TEST_F(Answer, names_both_refrigerants_of_a_cascade) {
  refrigerant_selection.designation = "717";
  component_definitions.compressor.high.family_code = "NRV";
  component_definitions.compressor.low.family_code = "GZA";
  component_definitions.interstage_cooler.type_code = "ECAS";
  unit_definition.head.interstage_kind = records::Interstage::cascade;
  // The low stage and the hot side of the interstage cooler get the same code, 71. R744 is
  // therefore expected twice in different elements: as a compressor's primary refrigerant and as
  // the designation of a medium.
  unit_definition.head.low_stage_refrigerant_code = 71;
  unit_definition.cascade.interstage.cold_medium = 21;
  unit_definition.cascade.interstage.hot_medium = 71;
  const auto lines = result(1);
  EXPECT_EQ(count(lines, "<primary_refrigerant>R717</primary_refrigerant>"), 1);
  EXPECT_EQ(count(lines, "<primary_refrigerant>R744</primary_refrigerant>"), 1);
  EXPECT_EQ(count(lines, "<designation>R717</designation>"), 1);
  EXPECT_EQ(count(lines, "<designation>R744</designation>"), 1);
}

TEST_F(Answer, shows_every_compressor_of_a_stage) {
  const std::string one =
      "<compressor>\n<stage>H</stage>\n<name>NRV</name>\n<type>163</type>\n<length>H</length>\n<drive>M</drive>\n</"
      "compressor>\n";
  ASSERT_EQ(read_job("<computation_mode>DRAV1_COMPUTATION</computation_mode>\n<refrigerant_designation>R717</"
                     "refrigerant_designation>\n" +
                     one + one + one),
            0);
  // Index 1 is the second of the three compressors, so its oil cooler has to appear right behind
  // the second compressor block and before the third.
  stored_compressors.high[1].oil_cooler.type_code = "XOCS";
  slot_record(message_slot::high_stage).free_text[0] = "ERROR - of the stage";
  auto lines = result(1);
  EXPECT_EQ(count(lines, "<COMPUTATION_ERROR>ERROR - of the stage</COMPUTATION_ERROR>"), 1)
      << "the messages of the single compressors take its place";
  // blocks() would take a message line at the depth of the top sections for a section name, so
  // these lines go before the order is compared.
  std::erase_if(lines, [](const auto& line) { return line.find("COMPUTATION_ERROR") != std::string::npos; });
  EXPECT_EQ(blocks(lines), (std::vector<std::string>{"common_plant_data", "computed_compressor", "computed_compressor",
                                                     "computed_oil_cooler", "computed_compressor"}));
  // The name is put together from the job's elements: NRV, then 163, H and M, and the number of
  // the third compressor.
  EXPECT_EQ(count(lines, "<compressor_ID_no>NRV 163HM#003</compressor_ID_no>"), 1);
  // Writing the single compressors must leave the definition of the whole stage as it was.
  EXPECT_EQ(component_definitions.compressor.high.family_code, "MULT");
}

TEST_F(Answer, shows_oil_coolers_in_series_one_by_one) {
  auto& stage = stage_data.stage.high;
  stage.oil_cooling_mode = oil_cooling::water;
  stage.oil_coolers_in_series = true;
  stage_data.duty.oil_cooler.high.number = 2;
  component_definitions.oil_cooler.high.type_code = "XOCS";
  exchanger::TrainShell shells[3];
  // Each shell gets its own capacity and temperature difference: 10 and 21, 20 and 22, 30 and 23.
  // The checks can thus tell the second shell from the first and from a sum.
  for (int i = 0; i < 3; ++i) {
    shells[i].capacity = Real(10 * (i + 1));
    shells[i].mean_temperature_difference = Real(21 + i);
    shells[i].head[0] = 2;
    shells[i].pressure_drop[0] = 16.5f;
  }
  exchanger::append_train(exchanger::Position::high_oil_cooler, shells);
  const auto lines =
      written([] { xmlio::write_exchanger_block(target, xmlio::ExchangerKind::oil_cooler, Stage::high); });
  // The train has three shells, but the duty's number is 2, and that decides how many blocks are
  // written.
  EXPECT_EQ(count(lines, "<computed_oil_cooler>"), 2);
  EXPECT_EQ(count(lines, "<capacity>20.000</capacity>"), 1);
  EXPECT_EQ(count(lines, "<mean_temperature_difference>22.000</mean_temperature_difference>"), 1);
  EXPECT_EQ(count(lines, "<pressure_loss_kpa>16.500</pressure_loss_kpa>"), 2);
  // The number is shared state that later readers depend on, so it has to be the same after the
  // writing.
  EXPECT_EQ(stage_data.duty.oil_cooler.high.number, 2);
}

TEST_F(Answer, numbers_exchangers_of_a_kind) {
  auto& entry = component_definitions.exchanger.evaporator;
  entry.type_code = "EFLA";
  entry.model = "412440";
  // The first ten exchangers are numbered by their place in the list and leave this counter alone.
  // The eleventh takes the next number after it, 20 + 1 = 21.
  xml_queue_state.component_counter = 20;
  const auto write = [] {
    for (int i = 0; i < 11; ++i) xmlio::write_exchanger_block(target, xmlio::ExchangerKind::evaporator, Stage::high);
  };
  const auto lines = written(write);
  EXPECT_EQ(count(lines, "<ID_no>EFLA412440#001</ID_no>"), 1);
  EXPECT_EQ(count(lines, "<ID_no>EFLA412440#010</ID_no>"), 1);
  EXPECT_EQ(count(lines, "<ID_no>EFLA412440#021</ID_no>"), 1) << "the list of ten is full";
}

TEST_F(Answer, names_the_unit_and_its_plates) {
  unit_results.plant.unit_name = "GLC 412";
  unit_results.plant.unit_kind = 8;
  component_definitions.compressor.high.family_code = "NRV";
  auto& evaporator = component_definitions.exchanger.evaporator;
  evaporator.type_code = "SW";
  evaporator.construction = Construction::plate;
  evaporator.phase_side = records::PhaseSide::boils_in_tubes;
  // The two sides get different numbers of passes, so that a mix-up of the indices shows: 1 has to
  // come out on the evaporating side.
  exchanger_data.position.evaporator.pass_number[0] = 2;  // water, the hot side
  exchanger_data.position.evaporator.pass_number[1] = 1;
  exchanger_data.position.evaporator.plate_material = 700;
  const auto lines = result(6);
  EXPECT_EQ(count(lines, "<computed_chiller>"), 1);
  EXPECT_EQ(count(lines, "<type>Glacorin</type>"), 1);
  // A zero is not treated alike everywhere: this element is left out, while the vapour quality
  // below is written as 0.0000.
  EXPECT_EQ(count(lines, "<secondary_refrigerant>0.0000</secondary_refrigerant>"), 0);
  EXPECT_EQ(count(lines, "<material_designation> </material_designation>"), 1);
  EXPECT_EQ(count(lines, "<evap_sideoutlet_vapour_quality>0.0000</evap_sideoutlet_vapour_quality>"), 1);
  const auto evap_passes = std::find_if(
      lines.begin(), lines.end(), [](const auto& line) { return trimmed(line) == "<pass_number>1</pass_number>"; });
  // Has to stop the test here, since the next line steps back from the iterator and reads through
  // it.
  ASSERT_NE(evap_passes, lines.end());
  EXPECT_EQ(trimmed(*(evap_passes - 1)), "<evap_side>");

  component_definitions.exchanger.condenser.type_code = "CEVA";
  component_definitions.exchanger.condenser.construction = Construction::evaporative;
  // With this type code the interstage cooler adds no block behind the condenser's, which has to
  // be the last one.
  component_definitions.interstage_cooler.type_code = "not.";
  slot_record(message_slot::condenser).free_text[0] = "ERROR - not rated";
  const auto evaporative = result(1);
  EXPECT_EQ(blocks(evaporative).back(), "computed_evaporative_condenser");
  EXPECT_EQ(count(evaporative, "<COMPUTATION_ERROR>ERROR - not rated</COMPUTATION_ERROR>"), 1);
}

TEST_F(Answer, puts_errors_before_comments) {
  // Index 2 stays empty, and the gap must not end the list: the texts at 3 and 4 are still
  // expected.
  auto& texts = slot_record(records::message_slot::evaporator).free_text;
  texts[0] = "ERROR - a";
  texts[1] = "WARNING - b < c";
  texts[3] = "Error in pump";
  texts[4] = "ERROR - d";
  // Errors come first and keep their order among themselves. Only the capital "ERROR" counts, so
  // "Error in pump" becomes a comment. The "<" turns into LT, as it would open a tag in XML. The
  // lines are compared with their indentation.
  EXPECT_EQ(written([] { xmlio::write_component_messages(target, 4); }),
            (std::vector<std::string>{"  <COMPUTATION_ERROR>ERROR - a</COMPUTATION_ERROR>",
                                      "  <COMPUTATION_ERROR>ERROR - d</COMPUTATION_ERROR>",
                                      "  <COMPUTATION_COMMENT>WARNING - b LT c</COMPUTATION_COMMENT>",
                                      "  <COMPUTATION_COMMENT>Error in pump</COMPUTATION_COMMENT>"}));
  EXPECT_TRUE(written([] { xmlio::write_component_messages(target, 0); }).empty());
}
