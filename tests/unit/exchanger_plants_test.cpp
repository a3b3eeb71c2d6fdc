/*
 * Computes whole units from job texts and checks how their heat exchangers settle, fail or are
 * refused. A test takes a sample job, edits its sections, computes it and then looks at the global
 * records, the collected messages or the answer text. Edits stay in the job, so a later run in the
 * same test builds on the earlier ones. The records show the latest run only, so a value needed
 * for comparison is copied before the next computation. Two tests step past the usual path: one
 * rates the evaporator directly after a full run, the other changes records between reading and
 * computing.
 */
#include "exchanger/drivers/evaporator.h"
#include "exchanger/single_phase/oil_cooler_train_list.h"
#include "records/exchanger_results.h"
#include "records/poller_state.h"
#include "tests/file_texts.h"
#include "tests/unit/unit_answer.h"

// Plants whose exchangers are unusual, too small or wrongly fed.

namespace {

class ExchangerPlants : public UnitAnswerTest {
 protected:
  // Returns a reference into the records, so what it shows changes with the next computation.
  static const records::TwoPhaseDuty& evaporator() { return records::unit_equipment.evaporator; }
  // States both temperatures and degree of freedom 1, which leaves the flow to be found. Tests
  // that give a flow instead switch to 3, where the outlet is found, or to 2, where the inlet is.
  static std::string water(Real inlet, Real outlet) {
    return "<cold_side>\n<inlet_temperature>" + std::to_string(inlet) + "</inlet_temperature>\n<outlet_temperature>" +
           std::to_string(outlet) +
           "</outlet_temperature>\n<degree_of_freedom>1</degree_of_freedom>\n"
           "<refrigerant_number>200</refrigerant_number>\n</cold_side>\n";
  }
  /// An evaporator beside the compressor of the chiller unit, or alone.
  static UnitJob evaporator_job(const std::string& name, const std::string& type, const std::string& refrigerant) {
    UnitJob job("chiller_unit");
    drop(job, "condenser");
    // The name and type given here replace those of the sample's evaporator section; the
    // compressor stays in the job unless the test drops it.
    job.set("", "refrigerant_designation", refrigerant).set("evaporator", "name", name).set("evaporator", "type", type);
    // The superheat is stated for the compressor and for the evaporator, so both sides of the
    // balance start from the same 5 K.
    return job.set("H", "evaporator_superheat", 5).set("evaporator", "evaporator_superheat", 5);
  }
  // Computes the job anew on every call and ignores the returned status; an empty string means
  // that no error was reported.
  static std::string errors_of(const UnitJob& job) {
    compute(job);
    return messages("ERROR");
  }
  // Cuts from the opening tag to the end of the closing tag's line. The section has to be in the
  // job, for otherwise erase throws std::out_of_range. As the whole tag is searched for,
  // "evaporator" does not hit <evaporator_superheat>.
  static void drop(UnitJob& job, const std::string& section) {
    const auto begin = job.text.find("<" + section + ">");
    job.text.erase(begin, job.text.find('\n', job.text.find("</" + section + ">")) + 1 - begin);
  }
};

}  // namespace

// The pressure lost in the tubes shows as a temperature change of the refrigerant. With the line
// loss set to 0, that loss must not turn up a second time as a suction line loss.
TEST_F(ExchangerPlants, dry_evaporator_counts_its_tube_loss_once) {
  ASSERT_EQ(compute(UnitJob("dry_expansion").set("H", "suction_line_loss", 0)), 0);
  EXPECT_GT(evaporator().refrigerant_temperature_change, 1);
  EXPECT_EQ(high().suction_line_loss, 0);
}

TEST_F(ExchangerPlants, flooded_halocarbon_evaporator_shows_the_load_of_its_rectifier) {
  ASSERT_EQ(compute(UnitJob("dry_expansion").set("evaporator", "name", "EFLH")), 0);
  EXPECT_NEAR(evaporator().oil_rectifier_capacity, records::exchanger_data.rectifier.heat_load, 0.01);
  // Without this lower bound the comparisons around it would also hold if all the values were 0.
  EXPECT_GT(evaporator().oil_rectifier_capacity, 0.1);
  EXPECT_NEAR(last_answer().sum("oil_rectifier", "capacity"), evaporator().oil_rectifier_capacity, 0.001);
}

// Taken as m³/s, 0.005 of water gives up about 21 kW per kelvin, so from 4 °C it has only some 84
// kW to offer before it reaches 0 °C. Any error text satisfies the test; silence does not.
TEST_F(ExchangerPlants, without_a_balance_are_not_answered_as_computed) {
  UnitJob job("chiller_unit");
  job.set("evaporator", "refrigerant_number", "200").set("evaporator", "inlet_temperature", 4);
  compute(job.set("evaporator", "flow", 0.005).set("evaporator", "degree_of_freedom", "3"));
  EXPECT_NE(messages("ERROR"), "");
}

TEST_F(ExchangerPlants, balance_on_glycol_that_gets_stronger_with_the_cold) {
  UnitJob job("chiller_unit");
  job.set("H", "type", "116").set("H", "length", "L").set("evaporator", "type", "412440");
  job.set("evaporator", "refrigerant_number", "204").set("evaporator", "concentration_percentage", 32);
  // Inlet and flow are given and the outlet is found, so the capacity follows from the balance
  // with the compressor at each of the inlets below.
  job.set("evaporator", "degree_of_freedom", "3").set("evaporator", "flow", 0.0283);
  std::vector<Real> capacities;
  for (const Real inlet : {0, -1, -2, -3, -4, -5, -6}) {
    SCOPED_TRACE(inlet);
    EXPECT_EQ(errors_of(job.set("evaporator", "inlet_temperature", inlet)), "");
    capacities.push_back(high().cooling_capacity);
    EXPECT_NEAR(evaporator().capacity, capacities.back(), 0.01 * capacities.back());
    EXPECT_NEAR(evaporator().reference_temperature, high().evaporating_temperature - 4, 0.15) << "it must not freeze";
  }
  // Compares each fall in capacity with the one before, which takes three values and so starts at
  // 2. Capacities of 400, 380 and 362 fall by 20 and 18, a ratio of 0.9; anything from 0.7 to 1.1
  // passes. A jump in the balance at one inlet would upset the ratio there.
  for (std::size_t i = 2; i < capacities.size(); ++i) {
    const Real last = capacities[i - 2] - capacities[i - 1], fall = capacities[i - 1] - capacities[i];
    EXPECT_NEAR(fall / last, 0.9, 0.2) << "no leap at " << capacities[i];
  }
}

TEST_F(ExchangerPlants, one_so_small_that_the_compressors_fail_is_named) {
  // Each row names the exchanger that is too small and the one that is ample. The second row swaps
  // the roles, so a message that always blamed the same exchanger would fail one of them.
  const char* cases[][4] = {{"212040", "956040", "evaporator", "condenser"},
                            {"997020", "161840", "condenser", "evaporator"}};
  for (const auto& [evaporator, condenser, small, ample] : cases) {
    UnitJob job("chiller_unit");
    job.set("H", "type", "116")
        .set("H", "length", "E")
        .set("H", "number", 4)
        .set("H", "motor_defined", "0")
        .set("H", "speed", 1460);
    compute(job.set("evaporator", "type", evaporator).set("condenser", "type", condenser));
    // The text sought is the name followed by " !", so an exchanger that is merely mentioned in
    // another sentence does not count.
    EXPECT_NE(messages("ERROR").find(std::string(small) + " !"), std::string::npos) << messages("ERROR");
    EXPECT_EQ(messages("ERROR").find(std::string(ample) + " !"), std::string::npos) << messages("ERROR");
  }
}

TEST_F(ExchangerPlants, an_ice_machine_so_small_that_the_compressor_fails_is_named) {
  UnitJob job("ice_machine");
  job.set("H", "name", "NRV").set("H", "type", "163").set("H", "length", "H").set("H", "motor_pole_number", "2");
  job.set("H", "drive", "M").set("H", "evaporator_superheat", 5).set("ice_machine", "type", "IM10");
  // Two machines carry the compressor without an error. This run proves that the number alone
  // causes the failure in the next one, where the job differs in nothing else.
  EXPECT_EQ(errors_of(job.set("ice_machine", "number", 2)), "");
  const std::string errors = errors_of(job.set("ice_machine", "number", 1));
  EXPECT_NE(errors.find("ice machine !"), std::string::npos) << errors;
}

TEST_F(ExchangerPlants, balance_where_the_economizer_fails_on_the_way) {
  // Water and brine lie close together at the start; the small condenser, or evaporator, then drives them apart.
  const char* cases[][4] = {{"159", "L", "714040", "322440"}, {"133", "L", "412440", "322440"}};
  for (const auto& [type, length, evaporator_type, condenser_type] : cases) {
    UnitJob job("chiller_unit");
    job.set("H", "name", "NRV").set("H", "type", type).set("H", "length", length).set("H", "drive", "M");
    job.set("H", "motor_defined", "0").set("H", "oil_cooling_mode", "3").set("H", "economizer_mode", "1");
    job.set("H", "side_load_capacity", 5);
    job.set("evaporator", "type", evaporator_type).set("condenser", "type", condenser_type);
    // The evaporator's medium comes in at 17.5 and the condenser's at 9.6, so the heat source is
    // warmer than the heat sink. A failure of the economizer in such a trial must leave no error
    // behind once the balance is found.
    job.set("evaporator", "inlet_temperature", 17.5).set("evaporator", "outlet_temperature", 13.5);
    job.set("condenser", "inlet_temperature", 9.6).set("condenser", "outlet_temperature", 14.6);
    EXPECT_EQ(errors_of(job), "") << type;
    EXPECT_NEAR(evaporator().capacity, high().cooling_capacity, 0.01 * high().cooling_capacity);
  }
}

TEST_F(ExchangerPlants, a_type_in_the_wrong_place_is_refused) {
  // An evaporator and a subcooler are put in the condenser's place, and a condenser in the
  // evaporator's.
  const char* cases[][3] = {
      {"condenser", "EFLA", "513040"}, {"evaporator", "CSHA", "413040"}, {"condenser", "XSUB", "161860"}};
  for (const auto& [place, name, type] : cases)
    EXPECT_TRUE(
        answer_to(UnitJob("chiller_unit").set(place, "name", name).set(place, "type", type)).says("another service"))
        << name;
}

// The sample has its compressor in the high stage, so a superheater of stage L has no gas to warm.
TEST_F(ExchangerPlants, a_superheater_without_gas_is_refused) {
  UnitJob job("chiller_unit");
  job.add("<suction_superheater>\n<stage>L</stage>\n<name>XSUP</name>\n<type>212410</type>\n</suction_superheater>\n");
  EXPECT_NE(errors_of(job).find("its stage has no compressor"), std::string::npos);
}

TEST_F(ExchangerPlants, an_oil_cooler_may_take_the_water_of_the_condenser) {
  UnitJob job("ammonia_screw_unit");
  // Makes the oil cooler take its water data from the condenser section added below.
  job.set("H", "oilc_sec_side_condenser_data", "1");
  std::string cold_side = water(20, 27);
  // Takes the whole line out, its line break included, so that the condenser is left without a
  // stated medium.
  cold_side.erase(cold_side.find("<refrigerant_number>"),
                  std::string("<refrigerant_number>200</refrigerant_number>\n").size());
  const Answer answer =
      answer_to(job.add("<condenser>\n<name>CSHA</name>\n<type>413040</type>\n" + cold_side + "</condenser>\n"));
  const auto& cooler = records::stage_data.duty.oil_cooler.high;
  // Index 1 is the water side, and 20 is the inlet stated for the condenser only.
  EXPECT_EQ(cooler.inlet_temperature[1], 20);
  // Flow times density, heat capacity and the 7 K between 20 and 27 must give the duty: 0.01 m³/s
  // would carry 0.01 × 997 × 4.18 × 7 = 292 kW.
  EXPECT_NEAR(cooler.flow[1] * 997 * 4.18 * 7, cooler.capacity, 0.01 * cooler.capacity);
  EXPECT_EQ(answer.joined("designation", "WATER"), "WATER\nWATER\n") << "the medium that the job left out is named too";
}

// An error in the input must not leave the evaporator's record empty: the duty is still computed
// and shown beside the message.
TEST_F(ExchangerPlants, wrong_input_is_reported_with_the_whole_duty) {
  compute(UnitJob("chiller_unit").set("evaporator", "concentration_percentage", 5));
  EXPECT_NE(messages("ERROR"), "");
  EXPECT_GT(evaporator().capacity, 100);
}

TEST_F(ExchangerPlants, separators_in_parallel_carry_the_whole_capacity) {
  UnitJob job("chiller_unit");
  ASSERT_EQ(
      compute(job.set("evaporator", "name", "ESEP").set("evaporator", "type", "711800").set("evaporator", "number", 2)),
      0);
  // If the record held the share of one of the two separators, the ratio would be 0.5.
  EXPECT_NEAR(evaporator().capacity / high().cooling_capacity, 1, 0.01);
}

TEST_F(ExchangerPlants, receiver_leaves_the_condensing_temperature_alone) {
  ASSERT_EQ(compute(UnitJob("chiller_unit").set("condenser", "name", "CREC").set("H", "condensing_temperature", 25)),
            0);
  // Exact equality is meant: a receiver has no surface to balance, so the stated 25 has to come
  // through untouched and not merely be met closely.
  EXPECT_EQ(high().condensing_temperature, 25);
  EXPECT_EQ(records::unit_equipment.condenser.saturation_temperature, 25) << "as its block shows it";
}

TEST_F(ExchangerPlants, subcooler_with_water_warmer_than_the_condenser_fails) {
  compute(UnitJob("chiller_unit")
              .add("<liquid_subcooler>\n<name>XSUB</name>\n<type>161860</type>\n" + water(32, 36) +
                   "</liquid_subcooler>\n"));
  EXPECT_NE(messages("ERROR").find("temperature input"), std::string::npos) << messages("ERROR");
}

TEST_F(ExchangerPlants, desuperheater_settles_with_a_condenser_alone) {
  UnitJob job("chiller_unit");
  drop(job, "compressor");
  drop(job, "evaporator");
  // With compressor and evaporator gone nothing else supplies the heat or the hot gas, so the job
  // states the condenser's 300 kW and the gas inlet of 100 °C itself.
  job.set("condenser", "capacity", 300)
      .add(
          "<discharge_desuperheater>\n<name>XDSH</name>\n<type>161840</type>\n<hot_side>\n"
          "<inlet_temperature>100</inlet_temperature>\n</hot_side>\n" +
          water(40, 50) + "</discharge_desuperheater>\n");
  compute(job);
  EXPECT_EQ(messages("ERROR"), "");
  // The desuperheater and the condenser share one condensing temperature; agreement within 0.3 K
  // shows that the two ratings have settled on it.
  EXPECT_NEAR(records::stage_data.duty.desuperheater.reference_temperature[0],
              records::unit_equipment.condenser.saturation_temperature, 0.3);
}

TEST_F(ExchangerPlants, desuperheater_in_series_has_its_share_of_the_condensers_water) {
  UnitJob job("chiller_unit");
  job.set("condenser", "inlet_temperature", 12)
      .set("condenser", "outlet_temperature", 16)
      .add(
          "<discharge_desuperheater>\n<name>XDSH</name>\n<type>413040</type>\n<cold_side>\n"
          "<refrigerant_number>200</refrigerant_number>\n<condenser_coupling>1</condenser_coupling>\n"
          "<condenser_flow_percentage>60</condenser_flow_percentage>\n</cold_side>\n</discharge_desuperheater>\n");
  // The share is a ratio, so it must be 0.6 in either unit. If only one of the two flows were
  // converted, it would be wrong by a factor of about 1000 for water.
  for (const char* unit : {"1", "2"}) {  // m³/s, kg/s
    EXPECT_EQ(errors_of(job.set("condenser", "flow_type", unit)), "");
    const Real share = records::stage_data.duty.desuperheater.flow[1] / records::unit_equipment.condenser.flow;
    EXPECT_NEAR(share, 0.6, 0.01) << "flow_type " << unit;
  }
}

TEST_F(ExchangerPlants, low_stage_superheater_of_a_cascade_has_the_low_stage_refrigerant) {
  compute(UnitJob("cascade").add(
      "<suction_superheater>\n<stage>L</stage>\n<name>XSUP</name>\n<type>212410</type>\n</suction_superheater>\n"));
  EXPECT_EQ(messages("ERROR"), "");
  // The density serves to tell which refrigerant was used, as the run could end without an error
  // on the wrong one.
  EXPECT_GT(records::stage_data.duty.superheater.low.density[0], 900) << "liquid R744; R717 has 650 kg/m³";
}

TEST_F(ExchangerPlants, the_compressor_loses_what_a_built_in_separator_costs_once) {
  ASSERT_EQ(compute(UnitJob("chiller_unit")), 0);
  // Kept as a value, because the rating below writes to the same record.
  const Real boils_at = evaporator().saturation_temperature;
  // The full run has left its result here. Changing the shell in place adds a separator to an
  // exchanger that is otherwise already computed.
  auto& shell = records::exchanger_results.definition[exchanger::result_index(exchanger::Position::evaporator)];
  shell.separator_count = 1;
  shell.liquid_level = 0.3f;
  shell.separator_dimension[0] = 0.1f;
  shell.separator_dimension[1] = 2;
  shell.length_limit = 0.5f;
  records::unit_run_flags.resumable_run = false;
  exchanger::EvaporatorCall call;
  call.reference_temperature = evaporator().reference_temperature;
  ASSERT_EQ(exchanger::rate_evaporator(call), exchanger::DriverAnswer::repeat);
  // The separator's loss is handed back through the call, for the compressor to bear. The
  // saturation temperature must stay where it was, or the same loss would be counted in the
  // evaporator as well.
  EXPECT_GE(call.suction_loss.high, 0.3f);
  EXPECT_NEAR(evaporator().saturation_temperature, boils_at, 0.12) << "the separator lies behind the tubes";
}

TEST_F(ExchangerPlants, cascade_exchangers_carry_the_duty_of_the_stage_next_to_them) {
  // Builds a section whose exchanger works against another refrigerant circuit. The side's name
  // says which way the heat goes: a hot side condenses and feeds our evaporator, a cold side
  // evaporates and cools our condenser.
  const auto cascade = [](const std::string& section, const std::string& side, const std::string& lines) {
    return "<" + section + ">\n<name>ECAS</name>\n<type>513020</type>\n<cascade_exchanger>\n<number>2</number>\n<" +
           side + ">\n<inlet_temperature>30</inlet_temperature>\n" + lines + "</" + side +
           ">\n</cascade_exchanger>\n</" + section + ">\n";
  };
  UnitJob job("two_stages");
  job.set("H", "interstage_cooling_system", "C");
  job.add(
      cascade("evaporator", "hot_side",
              "<refrigerant_number>71</refrigerant_number>\n<condensing_temperature>-35</condensing_temperature>\n"));
  job.add(
      cascade("condenser", "cold_side",
              "<refrigerant_number>21</refrigerant_number>\n<evaporating_temperature>28</evaporating_temperature>\n"));
  ASSERT_EQ(compute(job), 0) << messages("ERROR");
  const auto& blocks = records::unit_definition.cascade;
  // Two exchangers are set, yet the block must show the duty of the whole stage, not that of one
  // of them.
  EXPECT_NEAR(blocks.evaporator.capacity, low().cooling_capacity, 0.5);
  // The other circuit condenses at -35, and our stage evaporates below it by the mean difference:
  // with 5 K that would be -40.
  EXPECT_NEAR(low().evaporating_temperature, -35 - blocks.evaporator.mean_temperature_difference, 0.15);
  EXPECT_NEAR(blocks.evaporator.liquid_temperature, low().condensing_temperature + 5, 0.1) << "the coil's approach";
  EXPECT_NEAR(blocks.condenser.capacity, high().condenser_duty, 0.5);
  // The mirror image on the warm side: the other circuit evaporates at 28, so a mean difference of
  // 5 K would put our condensing temperature at 33.
  EXPECT_NEAR(high().condensing_temperature, 28 + blocks.condenser.mean_temperature_difference, 0.25);
}

TEST_F(ExchangerPlants, the_rectifier_of_a_cascades_evaporator_is_warmed_by_the_low_stage_liquid) {
  UnitJob job("cascade");
  job.add(
      "<evaporator>\n<name>EFLA</name>\n<type>613640</type>\n"
      "<hot_side>\n<inlet_temperature>-25</inlet_temperature>\n<outlet_temperature>-29</outlet_temperature>\n"
      "<degree_of_freedom>1</degree_of_freedom>\n<refrigerant_number>202</refrigerant_number>\n"
      "<concentration_percentage>55</concentration_percentage>\n<brine_degree_of_freedom>2</brine_degree_of_freedom>\n"
      "</hot_side>\n</evaporator>\n");
  ASSERT_EQ(compute(job), 0) << messages("ERROR");
  std::ifstream log("OIL-R.log");
  std::string line;
  // Leaves the third line of the log in the variable. The assertion ends the test on a shorter
  // log, where the cut below would work on the wrong text.
  for (int read = 0; read < 3; ++read) ASSERT_TRUE(std::getline(log, line));
  // A model's line ends with five numbers of ten columns; the second is the liquid's inlet temperature.
  EXPECT_NEAR(std::stod(line.substr(line.size() - 40, 10)), low().condensing_temperature, 0.1) << line;
}

TEST_F(ExchangerPlants, oil_coolers_in_series_are_rated_when_their_water_flow_is_to_be_found) {
  read(UnitJob("ammonia_screw_unit").set("H", "economizer_mode", "0"));
  // Route and series flag are written to the records after the job has been read and before the
  // unit is computed, so that reading cannot replace them.
  records::poller_state.options.oil_cooler_route = 2;
  records::stage_data.stage.high.oil_coolers_in_series = true;
  ASSERT_EQ(requests::compute_unit(requests::RunMode::server), 0);
  ASSERT_TRUE(high().oil_coolers_in_series);
  EXPECT_GE(records::stage_data.duty.oil_cooler.high.number, 2);
  EXPECT_GT(records::stage_data.duty.oil_cooler.high.capacity, high().oil_cooler_capacity - 0.5);
  exchanger::TrainHeader header;
  exchanger::TrainShell shell;
  // The header comes first because it holds the number of the last record, which is needed to read
  // the last shell.
  ASSERT_EQ(exchanger::read_train_header(exchanger::Position::high_oil_cooler, header), 0);
  ASSERT_EQ(exchanger::read_train_shell(exchanger::Position::high_oil_cooler, header.last_record, shell), 0);
  // The mean oil temperature less the mean coolant temperature. Oil from 80 to 60 against water
  // from 20 to 30 gives (140 - 50) / 2 = 45, and the logged mean difference may be 4.5 off.
  const Real between_means = (shell.oil_inlet + shell.oil_outlet - shell.coolant_inlet - shell.coolant_outlet) / 2;
  EXPECT_NEAR(shell.mean_temperature_difference, between_means, 0.1 * between_means);
  // Reads the log afresh at each call, so it has to follow the computation it judges.
  const auto expect_rated = [] {
    const std::string log = text_of("H_vessels.log");
    EXPECT_NE(log.find("chosen"), std::string::npos) << log;
    EXPECT_EQ(log.find("computation error"), std::string::npos) << log;
  };
  expect_rated();

  // With cold water the first trials ask for walls far below 0 °C.
  UnitJob cold = UnitJob("ammonia_screw_unit").set("H", "economizer_mode", "0");
  read(cold.set("H", "oil_c_sec_side_inlet_temperature", 10).set("H", "oil_c_sec_side_outlet_temperature", 15));
  // A new job has been read, so both settings are made again.
  records::poller_state.options.oil_cooler_route = 2;
  records::stage_data.stage.high.oil_coolers_in_series = true;
  ASSERT_EQ(requests::compute_unit(requests::RunMode::server), 0);
  expect_rated();
}

TEST_F(ExchangerPlants, a_booster_alone_goes_down_for_a_dry_evaporator_that_is_too_big) {
  UnitJob job("dry_expansion");
  job.set("H", "name", "VLN").set("H", "type", "26").set("H", "length", " ").set("H", "condensing_temperature", -10);
  // Stage L makes the compressor of section H a booster. It condenses at -10, and with the
  // condenser dropped there is no other exchanger but the evaporator to balance.
  job.set("H", "evaporating_temperature", -35).set("H", "stage", "L").set("evaporator", "type", "714820");
  job.set("hot_side", "refrigerant_number", "202").set("hot_side", "concentration_percentage", 52);
  job.set("hot_side", "inlet_temperature", -24).set("hot_side", "outlet_temperature", -28);
  drop(job, "condenser");
  const Answer answer = answer_to(job);
  // An evaporator larger than the duty needs is no failure: the run has to end without an error
  // and report the adjustment instead.
  EXPECT_EQ(answer.joined("COMPUTATION_ERROR"), "");
  EXPECT_TRUE(answer.says("TDI adjusted"));
}

TEST_F(ExchangerPlants, one_that_finds_no_solution_says_so_in_its_block) {
  UnitJob job("piston");
  job.set("H", "name", "KRD").set("H", "type", "108").set("H", "length", "S");
  job.set("H", "evaporating_temperature", -25.4).set("H", "evaporator_superheat", 0);
  job.set("H", "condensing_temperature", 29.5).set("H", "condenser_subcooling", 2).set("H", "suction_line_loss", 0);
  job.add("<suction_superheater>\n<stage>H</stage>\n<name>XSUP</name>\n<type>513610</type>\n</suction_superheater>\n");
  // Looks in the answer text and not in the collected errors, since the block of the superheater
  // itself has to carry the remark.
  EXPECT_TRUE(answer_to(job).says("No solution"));
}

TEST_F(ExchangerPlants, an_economizer_vessel_does_not_show_the_rectifier_of_the_evaporator) {
  UnitJob job("dry_expansion");
  job.set("H", "name", "NRV").set("H", "type", "110").set("H", "length", "L").set("H", "motor_pole_number", "2");
  job.set("H", "economizer_mode", "1").set("H", "economizer_select", "1").set("evaporator", "name", "EFLH");
  const Answer answer = answer_to(job);
  EXPECT_EQ(answer.joined("name", "ESEP"), "ESEP\n");
  // The vessel and the evaporator are both in the answer, so a rectifier copied to the vessel's
  // block would make this count 2.
  EXPECT_EQ(answer.values("oil_rectifier", "capacity").size(), 1u);
}

TEST_F(ExchangerPlants, no_evaporator_makes_ice) {
  const char* cases[][3] = {
      {"EFLA", "513040", "R717"}, {"EDRA", "513640", "R717"}, {"EDRH", "413040", "R22"}, {"ESPF", "413040", "R22"}};
  for (const auto& [name, type, refrigerant] : cases) {
    SCOPED_TRACE(name);
    UnitJob job = evaporator_job(name, type, refrigerant);
    job.set("evaporator", "refrigerant_number", "200").set("evaporator", "inlet_temperature", 12);
    // Water at 12 °C with a fixed flow leaves the outlet open, so trials on the way to the balance
    // can fall below 0 °C.
    job.set("evaporator", "degree_of_freedom", "3").set("evaporator", "flow", 0.008);
    EXPECT_EQ(errors_of(job), "") << "the water is colder than 0 °C on the way to the balance only";
    EXPECT_GT(evaporator().outlet_temperature, 0);
    EXPECT_LT(evaporator().outlet_temperature, 4);
    // The refrigerant boils below 0 °C while the water leaves above it; that alone must not count
    // as freezing.
    EXPECT_LT(evaporator().saturation_temperature, 0);
    const bool dry = std::string(name) != "EFLA";
    // Of the four, only EFLA must stay without the warning.
    EXPECT_EQ(messages("WARNING").find("possible freezing risk") != std::string::npos, dry) << "at its wall";
    // Less water is cooled further. Taken as m³/s, 0.008 from 12 to 4 °C gives about 268 kW; the
    // same duty from 0.005 would take 12.8 K and end below 0 °C.
    EXPECT_NE(errors_of(job.set("evaporator", "flow", 0.005)).find("freezing risk"), std::string::npos);

    drop(job, "compressor");
    // Without a compressor the duty is stated and the outlet is an input, so here the stated
    // temperature alone decides: 2 passes and -2 is refused.
    job.set("evaporator", "capacity", 200).set("evaporator", "degree_of_freedom", "1");
    EXPECT_EQ(errors_of(job.set("evaporator", "outlet_temperature", 2)), "");
    EXPECT_NE(errors_of(job.set("evaporator", "outlet_temperature", -2)).find("freezing risk"), std::string::npos);
  }
}

TEST_F(ExchangerPlants, no_water_enters_as_ice) {
  const char* exchangers[][3] = {{"condenser", "CSHA", "413040"},
                                 {"liquid_subcooler", "XSUB", "211840"},
                                 {"discharge_desuperheater", "XDSH", "161840"}};
  // A concentration of 0 leaves the strength of glycol 202 open, so -1 is allowed. A stated 5 % is
  // fixed and freezes at -1.4, so -2 is refused.
  const struct {
    const char *about, *medium;
    Real concentration, inlet;  // %, °C
    bool freezes;
  } cases[] = {
      {"water below 0 °C", "200", 0, -1, true},
      {"water at 0 °C", "200", 0, 0, false},
      {"sea water", "255", 0, -1, false},
      {"glycol that may be as strong as it has to be", "202", 0, -1, false},
      {"glycol that freezes at -1.4 °C", "202", 5, -2, true},
  };
  for (const auto& [section, name, type] : exchangers) {
    for (const auto& c : cases) {
      UnitJob job("chiller_unit");
      drop(job, "evaporator");
      // The sample's own condenser has to go before the first exchanger of the table is added, or
      // the job would have two of them.
      drop(job, "condenser");
      job.add("<" + std::string(section) + ">\n<name>" + name + "</name>\n<type>" + type + "</type>\n" +
              water(c.inlet, 12) + "</" + section + ">\n");
      // Replaces the water that the helper wrote by the medium of the row.
      job.set(section, "refrigerant_number", c.medium).set(section, "concentration_percentage", c.concentration);
      const std::string errors = errors_of(job);
      EXPECT_EQ(errors.find("freezing risk") != std::string::npos, c.freezes) << name << ", " << c.about;
      // Together with the line before, this allows no error other than the freezing one, and none
      // at all where nothing freezes.
      EXPECT_EQ(errors.empty(), !c.freezes) << name << ", " << c.about << ": " << errors;
    }
  }
}

TEST_F(ExchangerPlants, two_fluids_that_are_nearly_as_warm_have_a_balance) {
  UnitJob superheater("two_stages");
  superheater.set("", "refrigerant_designation", "R22").set("H", "type", "106").set("L", "type", "108");
  // The gas arrives at -35.5 + 20 = -15.5 °C.
  superheater.set("L", "evaporating_temperature", -35.5).set("L", "evaporator_superheat", 20);
  superheater.add(
      "<suction_superheater>\n<stage>L</stage>\n<name>XSUP</name>\n<type>212410</type>\n</suction_superheater>\n");
  EXPECT_EQ(errors_of(superheater), "") << "the gas comes nearly as warm as the liquid";

  UnitJob subcooler = UnitJob("chiller_unit").set("H", "load", 20);
  drop(subcooler, "evaporator");
  // The subcooler below states no temperatures or flow of its own: it takes all of the condenser's
  // water, so its inlet hangs on what is set here.
  subcooler.set("condenser", "degree_of_freedom", "3").set("condenser", "flow", 0.018);
  subcooler.add(
      "<liquid_subcooler>\n<name>XSUB</name>\n<type>212440</type>\n<cold_side>\n"
      "<condenser_coupling>1</condenser_coupling>\n<condenser_flow_percentage>100</condenser_flow_percentage>\n"
      "</cold_side>\n</liquid_subcooler>\n");
  EXPECT_EQ(errors_of(subcooler), "") << "the liquid leaves nearly as cold as the water enters";
}

TEST_F(ExchangerPlants, a_medium_may_enter_at_0_degrees_but_not_without_a_flow) {
  const auto& single = records::stage_data.duty;
  const struct {
    const char *section, *name, *type, *refrigerant;
    // A reference into the records: it shows the result of whichever run came last.
    const Real& found;  // kW
  } cases[] = {
      {"evaporator", "EFLA", "513040", "R717", evaporator().capacity},
      {"evaporator", "ESPF", "513640", "R22", evaporator().capacity},
      {"liquid_subcooler", "XSUB", "211840", "R717", single.subcooler.capacity},
      {"discharge_desuperheater", "XDSH", "211840", "R717", single.desuperheater.capacity},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.name);
    const std::string section = c.section;
    UnitJob job = evaporator_job(c.name, c.type, c.refrigerant);
    if (section != "evaporator") {
      // The evaporator's section makes way for the exchanger under test, which is first given
      // water and then glycol.
      drop(job, "evaporator");
      job.add("<" + section + ">\n<name>" + c.name + "</name>\n<type>" + c.type + "</type>\n" + water(20, 25) + "</" +
              section + ">\n");
      job.set(section, "refrigerant_number", "202");
    }
    job.set(section, "concentration_percentage", 40).set(section, "degree_of_freedom", "3").set(section, "flow", 0.012);
    // An inlet of exactly 0 could be mistaken for one that was not stated. The run at 0.01 gives
    // the value beside it, and the capacity at 0 may differ by 0.2 % only.
    EXPECT_EQ(errors_of(job.set(section, "inlet_temperature", 0.01)), "");
    const Real beside = c.found;
    EXPECT_EQ(errors_of(job.set(section, "inlet_temperature", 0)), "");
    EXPECT_NEAR(c.found, beside, 0.002 * beside);
    // With freedom 3 the flow is an input. A flow of 0 leaves the duty undetermined and must be
    // reported, unlike a temperature of 0.
    EXPECT_NE(errors_of(job.set(section, "flow", 0).set(section, "inlet_temperature", 12)).find("in capacity,flow"),
              std::string::npos);
  }
}

TEST_F(ExchangerPlants, a_desuperheater_does_not_wait_for_a_receiver) {
  UnitJob job("chiller_unit");
  drop(job, "evaporator");
  job.set("condenser", "name", "CREC");
  job.add("<discharge_desuperheater>\n<name>XDSH</name>\n<type>272440</type>\n" + water(40, 60) +
          "</discharge_desuperheater>\n");
  EXPECT_EQ(errors_of(job), "");
  // Copied before the second run. Without any condenser in the job the desuperheater must reach
  // the same duty within 1 %, as a receiver does not change its conditions.
  const Real beside_receiver = records::stage_data.duty.desuperheater.capacity;
  EXPECT_GT(beside_receiver, 20);
  drop(job, "condenser");
  EXPECT_EQ(errors_of(job), "");
  EXPECT_NEAR(records::stage_data.duty.desuperheater.capacity, beside_receiver, 0.01 * beside_receiver);
}

TEST_F(ExchangerPlants, a_desuperheater_finds_an_inlet_that_only_the_settled_plant_has) {
  UnitJob job("chiller_unit");
  drop(job, "evaporator");
  job.set("H", "evaporating_temperature", 0).set("condenser", "type", "513640");
  job.add("<discharge_desuperheater>\n<name>XDSH</name>\n<type>272440</type>\n" + water(10, 28) +
          "</discharge_desuperheater>\n");
  // Outlet and flow are now given and the inlet is found; the 10 °C written above is not the
  // result, as the bounds below show.
  job.set("discharge_desuperheater", "degree_of_freedom", "2");
  EXPECT_EQ(errors_of(job.set("discharge_desuperheater", "flow", 0.002)), "");
  EXPECT_GT(records::stage_data.duty.desuperheater.inlet_temperature[1], 1);
  EXPECT_LT(records::stage_data.duty.desuperheater.inlet_temperature[1], 10);
  // Half the flow needs twice the rise for the same heat. If 0.002 warmed from 5 to 28, 0.001
  // would have to start at 28 - 46 = -18 °C, which water cannot.
  EXPECT_NE(errors_of(job.set("discharge_desuperheater", "flow", 0.001)), "") << "it would have to enter as ice";

  job.set("discharge_desuperheater", "refrigerant_number", "202").set("discharge_desuperheater", "flow", 0.004);
  job.set("discharge_desuperheater", "concentration_percentage", 40);
  EXPECT_EQ(errors_of(job.set("discharge_desuperheater", "outlet_temperature", 12)), "");
  EXPECT_LT(records::stage_data.duty.desuperheater.inlet_temperature[1], 0) << "a brine may be colder than water";
}

TEST_F(ExchangerPlants, a_small_finned_evaporator_settles_as_others_do) {
  UnitJob job = evaporator_job("ESPF", "322440", "R134a");
  job.set("H", "type", "116").set("evaporator", "refrigerant_number", "200");
  job.set("evaporator", "inlet_temperature", 12).set("evaporator", "outlet_temperature", 7);
  EXPECT_EQ(errors_of(job), "");
  // Boiling below -3 °C under water that leaves at 7 shows how small the surface is for this
  // compressor.
  EXPECT_LT(high().evaporating_temperature, -3);
  EXPECT_NEAR(evaporator().capacity, high().cooling_capacity, 1);
}

TEST_F(ExchangerPlants, a_stated_superheater_warms_the_gas_no_further_than_its_liquid) {
  UnitJob job("dry_expansion");
  // The superheater has no type, so nothing is rated from a surface: the suction line superheat
  // alone states how far the gas is warmed.
  job.add("<suction_superheater>\n<stage>H</stage>\n<name>SIMU</name>\n</suction_superheater>\n");
  EXPECT_EQ(errors_of(job.set("H", "suction_line_superheat", 10)), "");
  // The gas can at most reach the temperature of the liquid that warms it, and 45 K would take it
  // beyond that.
  EXPECT_NE(errors_of(job.set("H", "suction_line_superheat", 45)).find("No solution"), std::string::npos);
}

TEST_F(ExchangerPlants, a_small_cascade_exchanger_drives_both_circuits_apart) {
  const char* cases[][2] = {{"61", ""}, {"71", "too small"}};  // R744 can't condense that warm
  for (const auto& [refrigerant, error] : cases) {
    UnitJob job("cascade");
    job.set("H", "name", "KRD").set("H", "type", "108").set("H", "length", "S");
    job.set("L", "cascade-condside-refrig", refrigerant);
    job.set("L", "name", "KLR").set("L", "type", "101").set("L", "length", " ").set("L", "motor_capacity", 0);
    job.set("L", "evaporating_temperature", -45).set("interstage_cooler", "type", "272020");
    const std::string errors = errors_of(job);
    EXPECT_EQ(errors.empty(), std::string(error).empty()) << errors;
    // An empty text is found in any string, so this line only tests the second row; the first is
    // held to no errors by the line before.
    EXPECT_NE(errors.find(error), std::string::npos) << errors;
    const auto& exchanger = records::unit_definition.cascade.interstage;
    // A small surface needs a large difference to pass its heat, so the two circuits must end more
    // than 10 K apart even where the run fails.
    EXPECT_GT(exchanger.condensing_temperature, exchanger.evaporating_temperature + 10);
    // Only a balanced exchanger carries the low stage's whole condenser duty.
    if (!errors.empty()) continue;
    EXPECT_NEAR(exchanger.capacity, low().condenser_duty, 0.01 * exchanger.capacity);
  }
}

TEST_F(ExchangerPlants, the_superheat_is_what_is_wanted_and_possible) {
  UnitJob job = evaporator_job("EDRH", "513620", "R134a");
  job.set("evaporator", "refrigerant_number", "200").set("evaporator", "inlet_temperature", 10);
  job.set("evaporator", "outlet_temperature", 7);
  for (const Real wanted : {3.0f, 5.3f, 9.0f}) {
    EXPECT_EQ(errors_of(job.set("H", "evaporator_superheat", wanted).set("evaporator", "evaporator_superheat", wanted)),
              "");
    // The gas can come no closer to the 10 °C water than nine tenths of the way up from
    // saturation. If it boiled at 2 °C, 7.2 K would be possible: 3 and 5.3 are met, 9 is cut. The
    // limit is worked out after each run because the saturation temperature moves.
    const Real possible = 0.9f * (10 - evaporator().saturation_temperature);
    EXPECT_NEAR(evaporator().superheat, std::min(wanted, possible), 0.1) << wanted;
  }
  UnitJob alone = evaporator_job("EDRA", "413040", "R717");
  drop(alone, "compressor");
  alone.set("evaporator", "refrigerant_number", "200").set("evaporator", "inlet_temperature", 14);
  alone.set("evaporator", "outlet_temperature", 9).set("evaporator", "capacity", 100);
  EXPECT_EQ(errors_of(alone.set("evaporator", "evaporator_superheat", 3)), "");
  // With the capacity stated and no compressor to balance, the wanted 3 K has to come back
  // exactly.
  EXPECT_EQ(evaporator().superheat, 3);
}

TEST_F(ExchangerPlants, equal_refrigerants_of_other_equations_condense_alike) {
  // Returns the temperature by value, so the two runs of a comparison do not overwrite each other.
  const auto condensing = [](const char* refrigerant) {
    UnitJob job = UnitJob("dry_expansion").set("", "refrigerant_designation", refrigerant);
    // The evaporator is left out, so that the comparison rests on the condenser.
    drop(job, "evaporator");
    EXPECT_EQ(errors_of(job), "") << refrigerant;
    return high().condensing_temperature;
  };
  EXPECT_NEAR(condensing("R404L"), condensing("R404A"), 0.3);
  EXPECT_NEAR(condensing("R507L"), condensing("R507"), 0.3);
}

TEST_F(ExchangerPlants, a_cooling_refrigerant_is_liquid_at_its_pressure) {
  for (const char* refrigerant : {"115", "121", "161"}) {  // the last one has the equations of a medium slot
    UnitJob job("chiller_unit");
    drop(job, "evaporator");
    drop(job, "condenser");
    job.add("<liquid_subcooler>\n<name>XSUB</name>\n<type>211840</type>\n" + water(5, 10) + "</liquid_subcooler>\n");
    job.set("liquid_subcooler", "refrigerant_number", refrigerant).set("liquid_subcooler", "degree_of_freedom", "3");
    // The pressure of 1250000 Pa, or 12.5 bar, is stated because the temperature alone does not
    // tell whether a refrigerant is liquid or gas.
    job.set("liquid_subcooler", "flow", 0.002).set("liquid_subcooler", "saturation_pressure", 1250000);
    EXPECT_EQ(errors_of(job), "") << refrigerant;
    EXPECT_GT(records::stage_data.duty.subcooler.capacity, 15) << refrigerant;
    // Index 1 is the cooling side. A gas at this pressure would be far lighter than 500 kg/m³.
    EXPECT_GT(records::stage_data.duty.subcooler.density[1], 500) << refrigerant;
  }
}
