#include "tests/xmlio/job_fixture.h"

using namespace records;

namespace {

const std::string computation = "<computation_mode>DRAV1_COMPUTATION</computation_mode>\n";
const std::string ammonia = "<refrigerant_designation>R717</refrigerant_designation>\n";

/// A compressor section that is accepted, with further elements.
std::string compressor(const std::string& stage, const std::string& further = "") {
  return "<compressor>\n<stage>" + stage +
         "</stage>\n<name>KRD</name>\n<type>108</type>\n<length>S</length>\n<line_cycle>50</line_cycle>\n" + further +
         "</compressor>\n";
}

/// One value of the request and what it must be.
struct Value {
  const char* elements;
  Real (*read)();
  Real expected;
};

const StageRecord& high_stage() {
  return stage_data.stage.high;
}

}  // namespace

class Request : public JobTest {};

TEST_F(Request, does_not_take_the_last_fluid_for_a_mixture_of_its_own) {
  const auto components_of = [](const std::string& name) {
    EXPECT_EQ(read_job("<computation_mode>COMPRESSOR_SELECT</computation_mode>\n<refrigerant_designation>" + name +
                       "</refrigerant_designation>\n"),
              0);
    return medium_slots.slot[0].component_count;
  };
  EXPECT_EQ(components_of("R407L"), 3);
  EXPECT_EQ(components_of("LPG"), 0);
  EXPECT_EQ(refrigerant_selection.code, 30);
}

TEST_F(Request, takes_compressor_values) {
  const Value values[] = {
      {"<number>0</number>", [] { return high_stage().number_of_compressors; }, 1},
      {"<number>999</number>", [] { return Real(unit_order_link.compressors_per_unit.high); }, 999},
      {"<motor_defined>0</motor_defined>\n<speed>2950</speed>", [] { return high_stage().shaft_speed; }, 2950 / 60.0f},
      {"<motor_defined>0</motor_defined>\n<speed>48</speed>", [] { return high_stage().shaft_speed; }, 48},
      {"<motor_defined>0</motor_defined>", [] { return high_stage().shaft_speed; }, 25},
      {"<oil_cooling_mode>7</oil_cooling_mode>", [] { return Real(high_stage().oil_cooling_mode); }, 3},
      {"<oil_inlet_temperature>45</oil_inlet_temperature>", [] { return Real(high_stage().special_oil_data); }, 1},
      {"<line_cycle>60</line_cycle>", [] { return Real(unit_order_link.compressor_request.frequency_code); }, 2},
      {"<line_cycle>60/50</line_cycle>", [] { return Real(exchanger_data.motor.high.line_frequency); }, 60},
      {"<motor_voltage>400/690</motor_voltage>", [] { return Real(unit_results.electrical.high.voltage); }, 400},
      {"<motor_voltage>3*400 / 230</motor_voltage>", [] { return Real(unit_results.electrical.high.voltage); }, 400},
      {"<drive_mode>belt</drive_mode>", [] { return Real(exchanger_data.motor.high.drive_letter[0]); }, 'b'},
      {"<drive_mode>2</drive_mode>", [] { return Real(exchanger_data.motor.high.drive_letter[0]); }, 'B'},
      {"<load>60</load>", [] { return unit_results.part_load.high.load; }, 60},
      {"<evaporator_superheat>4</evaporator_superheat>\n<suction_line_superheat>3</suction_line_superheat>",
       [] { return high_stage().suction_superheat; }, 7},
      {"<suction_line_superheat>-300</suction_line_superheat>", [] { return high_stage().suction_superheat; }, 5},
      {"<condensing_temperature>30</condensing_temperature>\n<evaporating_temperature>35</evaporating_temperature>",
       [] { return high_stage().evaporating_temperature; }, 20},
      {"<evaporating_temperature>-12.5 C</evaporating_temperature>",
       [] { return high_stage().evaporating_temperature; }, -12.5f},
      {"<evaporating_temperature>5</evaporating_temperature>\n<condensing_temperature>5</condensing_temperature>",
       [] { return high_stage().condensing_temperature; }, 15},
      {"<sound_enclosure>true</sound_enclosure>", [] { return Real(exchanger_data.sound.high.enclosure); }, 0},
      {"<sound_enclosure>True</sound_enclosure>", [] { return Real(exchanger_data.sound.high.enclosure); }, 1},
      {"<refrig_cycle_transfer>true</refrig_cycle_transfer>", [] { return Real(unit_results.switches.cycle_transfer); },
       1},
      {"<economizer_number>2</economizer_number>", [] { return unit_equipment.economizer.high.number; }, 2},
      {"<oil_cooler_number>3</oil_cooler_number>", [] { return unit_equipment.oil_cooler.high.number; }, 3},
  };
  for (const Value& v : values) {
    SetUp();
    ASSERT_EQ(read_job(ammonia + computation + compressor("H", std::string(v.elements) + "\n")), 0)
        << v.elements << job_request.log_line.view();
    EXPECT_NEAR(v.read(), v.expected, 1e-4) << v.elements;
  }
}

TEST_F(Request, keeps_the_stages_apart) {
  ASSERT_EQ(
      read_job(
          ammonia + computation +
          compressor("H", "<suction_line_superheat>2</suction_line_superheat>\n<motor_capacity>90</motor_capacity>\n") +
          compressor("L", "<evaporating_temperature>-38</evaporating_temperature>\n")),
      0);
  EXPECT_EQ(stage_data.stage.high.evaporating_temperature, -10);
  EXPECT_EQ(stage_data.stage.high.suction_superheat, 7);
  EXPECT_EQ(stage_data.stage.low.evaporating_temperature, -38);
  EXPECT_EQ(stage_data.stage.low.suction_superheat, 5);
  EXPECT_EQ(exchanger_data.motor.low.rated_power, 0);
  EXPECT_EQ(component_definitions.current_stage, Stage::high);
  EXPECT_FALSE(component_definitions.repeat_switch.low);
}

TEST_F(Request, finds_the_stage_wherever_it_stands) {
  ASSERT_EQ(read_job(ammonia + computation + R"(<compressor>
<name>KRD</name>
<type>108</type>
<length>S</length>
<evaporating_temperature>-38</evaporating_temperature>
<motor_capacity>45</motor_capacity>
<stage>L</stage>
<load>75</load>
<stage>H</stage>
</compressor>)"),
            0);
  EXPECT_EQ(component_definitions.compressor.low.model_number, "108");
  EXPECT_EQ(stage_data.stage.low.evaporating_temperature, -38);
  EXPECT_EQ(stage_data.stage.low.load, 75);
  EXPECT_EQ(exchanger_data.motor.low.rated_power, 45);
  EXPECT_TRUE(component_definitions.compressor.high.family_code.blank()) << "only the first `stage` counts";
}

TEST_F(Request, is_the_same_in_any_order_of_its_lines) {
  const std::string low = "<stage> L</stage>\n", name = "<name>XSUP</name>\n<type>212410</type>\n<number>2</number>\n";
  const std::string evaporator =
      "<evaporator>\n<name>EDRH</name>\n<type>413040</type>\n"
      "<evaporator_superheat>8</evaporator_superheat>\n</evaporator>\n";
  const std::string warm = compressor("L", "<suction_line_superheat>1</suction_line_superheat>\n");
  const auto superheater = [](const std::string& lines) {
    return "<suction_superheater>\n" + lines + "</suction_superheater>\n";
  };
  const std::string cascade =
      "<interstage_cooling_system>A</interstage_cooling_system>\n"
      "<cascade-condside-refrig>71</cascade-condside-refrig>\n";
  for (const auto& sections : {compressor("H", cascade) + warm + evaporator + superheater(name + low),
                               evaporator + superheater(low + name) + warm + compressor("H", cascade)}) {
    SetUp();
    ASSERT_EQ(read_job(ammonia + computation + sections), 0) << job_request.log_line.view();
    EXPECT_EQ(component_definitions.exchanger.superheater.low.model, "212410");
    EXPECT_TRUE(component_definitions.exchanger.superheater.high.type_code.blank());
    EXPECT_EQ(component_definitions.exchanger.superheater.low.medium_name_2, " R 744");
    EXPECT_EQ(stage_data.duty.superheater.low.number, 2);
    EXPECT_EQ(unit_equipment.evaporator.superheat, 9);
    EXPECT_EQ(stage_data.stage.low.suction_superheat, 9);
  }
}

TEST_F(Request, gives_no_speed_to_the_next_compressor) {
  const std::string without_motor = "<motor_defined>0</motor_defined>\n";
  ASSERT_EQ(read_job(ammonia + computation + compressor("H", "<motor_pole_number>8</motor_pole_number>\n") +
                     compressor("H", without_motor)),
            0);
  EXPECT_EQ(stored_compressors.high[1].stage.shaft_speed, 25);
}

TEST_F(Request, stores_several_compressors_of_a_stage) {
  const std::string second = "<motor_capacity>55</motor_capacity>\n<stage>L</stage>\n";
  ASSERT_EQ(read_job(ammonia + computation + compressor("L") + compressor("L", second) + compressor("L")), 0);
  EXPECT_EQ(component_definitions.repeat_count.low, 3);
  EXPECT_EQ(component_definitions.compressor.low.family_code, "MULT");
  EXPECT_EQ(stored_compressors.low[0].motor.rated_power, 0);
  EXPECT_EQ(stored_compressors.low[1].motor.rated_power, 55);
  EXPECT_EQ(stored_compressors.low[2].compressor.family_code, "KRD");
  EXPECT_EQ(stored_compressors.low[1].stage.suction_superheat, 5);
  EXPECT_EQ(component_definitions.current_stage, Stage::low) << "the only stage";

  std::string many = ammonia + computation;
  for (int i = 0; i < 9; ++i) many += compressor("H");
  ASSERT_EQ(read_job(many), 0);
  EXPECT_EQ(component_definitions.repeat_count.high, 9);
  EXPECT_EQ(component_definitions.repeat_count.low, 0) << "a new request forgets the last one";
  EXPECT_EQ(read_job(many + compressor("H")), 6) << "the tenth would take the place of the ninth";
}

TEST_F(Request, corrects_selection_limits) {
  struct Case {
    const char *lower, *upper;
    Real corrected_lower, corrected_upper;
  };
  const Case cases[] = {{"0.5", "110", 90, 110}, {"90", "80", 90, 100}, {"95", "700", 95, 500}, {"101", "50", 90, 100}};
  for (const Case& c : cases) {
    ASSERT_EQ(read_job("<computation_mode>compressor_select</computation_mode>\n<selection_lower_limit>" +
                       std::string(c.lower) + "</selection_lower_limit>\n<selection_upper_limit>" + c.upper +
                       "</selection_upper_limit>\n<max_number>0</max_number>"),
              0);
    EXPECT_EQ(unit_order_link.compressor_request.lower_limit, c.corrected_lower) << c.lower;
    EXPECT_EQ(unit_order_link.compressor_request.upper_limit, c.corrected_upper) << c.upper;
    EXPECT_EQ(unit_order_link.compressor_request.max_number, 1);
  }
}

TEST_F(Request, selects_chillers) {
  ASSERT_EQ(read_job(R"(<computation_mode>CHILLER_SELECT</computation_mode>
<refrigerant_designation>R134A</refrigerant_designation>
<chiller>
<select_mode>GLC</select_mode>
<select_mode>SCREW</select_mode>
<line_cycle>60</line_cycle>
<evaporator>
<capacity>400</capacity>
<hot_side>
<inlet_temperature>12</inlet_temperature>
<outlet_temperature>7</outlet_temperature>
<refrigerant_number>202</refrigerant_number>
<concentration_percentage>30</concentration_percentage>
<brine_degree_of_freedom>2</brine_degree_of_freedom>
</hot_side>
</evaporator>
<condenser>
<cold_side>
<inlet_temperature>27</inlet_temperature>
<refrigerant_number>200</refrigerant_number>
</cold_side>
</condenser>
</chiller>)"),
            0);
  const auto& request = unit_order_link.chiller_request;
  EXPECT_EQ(request.unit_family, "GLC");
  EXPECT_EQ(request.compressor_kind, 3);
  EXPECT_EQ(request.line_frequency, 60);
  EXPECT_EQ(request.refrigerant_name, "134A");
  EXPECT_EQ(request.side[0].capacity, 400);
  EXPECT_EQ(request.side[0].inlet_temperature, 12);
  EXPECT_EQ(request.side[0].outlet_temperature, 7);
  EXPECT_EQ(request.side[0].name, "ETHYLENE_GLYCOL");
  EXPECT_EQ(request.side[0].concentration, 30);
  EXPECT_EQ(request.side[0].definition_selector, records::defined_by::companion);
  EXPECT_EQ(request.side[1].inlet_temperature, 27);
  EXPECT_EQ(request.side[1].medium, 200);
}

TEST_F(Request, takes_auxiliary_exchangers_by_side) {
  ASSERT_EQ(read_job(ammonia + computation + R"(<liquid_subcooler>
<name>SPLT</name>
<computation_type>Rating</computation_type>
<plate_material>3</plate_material>
<condenser_coupling>1</condenser_coupling>
<hot_side>
<inlet_temperature>30</inlet_temperature>
<refrigerant_number>21</refrigerant_number>
<saturation_pressure>1200000</saturation_pressure>
<pass_number>2</pass_number>
</hot_side>
<cold_side>
<inlet_temperature>8</inlet_temperature>
<concentration_percentage>25</concentration_percentage>
<refrigerant_number>202</refrigerant_number>
<saturation_pressure>1</saturation_pressure>
<channel_type>HL</channel_type>
</cold_side>
</liquid_subcooler>
<suction_superheater>
<stage>L</stage>
<number>2</number>
</suction_superheater>)"),
            0);
  const auto& duty = stage_data.duty.subcooler;
  EXPECT_EQ(duty.inlet_temperature[0], 30);
  EXPECT_EQ(duty.inlet_temperature[1], 8);
  EXPECT_EQ(duty.companion_value[0], 1.2e6f);
  EXPECT_EQ(duty.companion_value[1], 25) << "a brine has a concentration, not a pressure";
  EXPECT_EQ(duty.link_mode, records::water_link::series);
  EXPECT_EQ(component_definitions.exchanger.subcooler.medium_name_2, "ETHYLENE_GLYCOL");
  EXPECT_EQ(exchanger_data.position.subcooler.selection_letter, records::PlateTask::rating);
  EXPECT_EQ(exchanger_data.position.subcooler.plate_material, 3);
  EXPECT_EQ(exchanger_data.position.subcooler.pass_number[0], 2);
  EXPECT_EQ(exchanger_data.position.subcooler.channel_type[1], "HL");
  EXPECT_EQ(stage_data.duty.superheater.low.number, 2);
  EXPECT_EQ(stage_data.duty.superheater.high.number, 0);
}

TEST_F(Request, takes_cascade_exchangers) {
  ASSERT_EQ(
      read_job(ammonia + computation + compressor("H") + R"(<interstage_cooling_system>a</interstage_cooling_system>
<interstage_cooler_approach>5</interstage_cooler_approach>
<cascade-condside-refrig>71</cascade-condside-refrig>
<interstage_cooler>
<cascade_exchanger>True</cascade_exchanger>
<capacity>80</capacity>
<hot_side>
<condensing_temperature>-8</condensing_temperature>
<inlet_temperature>40</inlet_temperature>
<refrigerant_number>71</refrigerant_number>
</hot_side>
<cold_side>
<evaporating_temperature>-13</evaporating_temperature>
<inlet_temperature>30</inlet_temperature>
<refrigerant_number>21</refrigerant_number>
</cold_side>
</interstage_cooler>)"),
      0);
  const auto& cascade = unit_definition.cascade.interstage;
  EXPECT_EQ(cascade.capacity, 80);
  EXPECT_EQ(cascade.condensing_temperature, -8);
  EXPECT_EQ(cascade.evaporating_temperature, -13);
  EXPECT_EQ(cascade.hot_gas_temperature, 40);
  EXPECT_EQ(cascade.liquid_temperature, 30);
  EXPECT_EQ(cascade.hot_medium, 71);
  EXPECT_EQ(cascade.cold_medium, 21);
  EXPECT_EQ(unit_definition.head.cascade_difference, 5);
  EXPECT_TRUE(unit_definition.head.cascade_switch);
  EXPECT_EQ(unit_definition.head.low_stage_refrigerant_code, 71);
  EXPECT_EQ(medium_slots.current_slot, 1);
}

TEST_F(Request, takes_ice_machines) {
  ASSERT_EQ(read_job(ammonia + computation + R"(<ice_machine>
<name>ICE</name>
<type>IM5000</type>
<number>2</number>
<ice_machine_degree_of_freedom>2</ice_machine_degree_of_freedom>
<cold_side>
<evaporating_temperature>-22</evaporating_temperature>
</cold_side>
<hot_side>
<inlet_temperature>12</inlet_temperature>
<ice_thickness>2.5</ice_thickness>
</hot_side>
</ice_machine>)"),
            0);
  const auto& machine = unit_order_link.ice_machine;
  EXPECT_EQ(machine.number, 2);
  EXPECT_EQ(machine.degree_of_freedom, 2);
  EXPECT_EQ(machine.evaporating_temperature, -22);
  EXPECT_EQ(machine.water_inlet_temperature, 12);
  EXPECT_EQ(machine.ice_thickness, 2.5f);
  EXPECT_EQ(component_definitions.exchanger.ice_machine.model, "IM5000");
}

TEST_F(Request, forgets_the_job_before) {
  ASSERT_EQ(read_job("<computation_mode>EVAPORATOR_SELECT</computation_mode>\n<capacity>100</capacity>\n<evaporator>\n"
                     "<max_number>3</max_number>\n</evaporator>"),
            0);
  ASSERT_EQ(read_job("<computation_mode>COMPRESSOR_SELECT</computation_mode>"), 0);
  EXPECT_EQ(job_request.capacity, 0) << "another client's figure";
  EXPECT_EQ(unit_order_link.exchanger_request[0].max_number, 0);
}

TEST_F(Request, runs_an_order_when_there_is_order_data) {
  ASSERT_EQ(read_job(ammonia + computation + compressor("H") +
                     "<order_data>\n<order>\n<reference>PO 12</reference>\n</order>\n</order_data>"),
            0);
  EXPECT_EQ(program_paths.run_kind, 6);
  EXPECT_EQ(order_input.options.reference, "PO 12");
}

TEST_F(Request, refuses_an_order_whose_rest_is_cut_off) {
  const std::string order = ammonia + computation + compressor("H") + "<order_data>\n<order>\n</order>";
  EXPECT_EQ(read_job(order), 0) << "whole but for one closing line";
  EXPECT_EQ(read_job(order + "\n</order_data>", true), 0) << "nothing of the order is missing";
  EXPECT_EQ(read_job(order, true), 4);
  EXPECT_EQ(job_request.log_line, "section is not closed - order_data");
}

TEST_F(Request, closes_an_empty_section_on_its_own_line) {
  const std::string accessory =
      "<accessories>\n<acc-grid>\n<grid-No>2</grid-No>\n<grid-select>1</grid-select>\n</acc-grid>\n</accessories>\n";
  for (const std::string empty :
       {"<documents>\n</documents>", "<documents></documents>", "  <documents>  </documents> <!-- none -->",
        "<parts></parts>", "<doc-grit></doc-grit>", "<low_stage></low_stage>", "<evaporator></evaporator>"}) {
    SetUp();
    ASSERT_EQ(read_job(ammonia + computation + compressor("H") + "<order_data>\n<high_stage>*start*</high_stage>\n" +
                       empty + "\n" + accessory + "</high_stage>\n</order_data>"),
              0)
        << empty << job_request.log_line.view();
    EXPECT_EQ(unit_order_link.selections.high.accessories[1], 1) << empty;
    EXPECT_EQ(unit_order_link.selections.high.parts[1], 0) << empty;
    EXPECT_EQ(unit_order_link.document_selection.high[1], 0) << empty;
    EXPECT_EQ(order_messages.count, 0) << empty;
  }
}

TEST_F(Request, ends_where_it_can_not_be_understood) {
  struct Case {
    std::string elements;
    Status status;
    const char* event;
  };
  const Case cases[] = {
      {"<max_number>two</max_number>", 4, "work file read error - tag = 202 - two"},
      {"<load></load>", 4, "work file read error - tag = 306 -"},
      {"<speed>1 460</speed>", 4, "work file read error - tag = 316 - 1 460"},
      {"<load>0,5</load>", 4, "work file read error - tag = 306 - 0,5"},
      {"<load>50-60</load>", 4, "work file read error - tag = 306 - 50-60"},
      {"<capacity>nan</capacity>", 4, "work file read error - tag = 203 - nan"},
      {"<evaporator>\n<number>1e38</number>", 4, "work file read error - tag = 305 - 1e38"},
      {"<unheard_of>1</unheard_of>", 3, "found XML tag unknown - UNHEARD_OF"},
      {ammonia + computation + "<compressor>\n<name>XYZ</name>\n</compressor>", 6, "compressor definition error"},
      // Each of these would be computed without a component that the client has named.
      {ammonia + computation + compressor("H") + "<evaporator>\n<name>EFLA</name>", 4,
       "section is not closed - evaporator"},
      {ammonia + computation + "<condenser>\n<name>CSHA</name>\n" + compressor("H"), 4,
       "section is not closed - condenser"},
      {ammonia + compressor("H") + computation, 4, "computation_mode must stand before components"},
      {ammonia + computation, 4, "no component defined"},
  };
  for (const Case& c : cases) {
    EXPECT_EQ(read_job(c.elements), c.status) << c.elements;
    EXPECT_EQ(job_request.log_line, c.event) << c.elements;
  }
  job_request.element.number = 12;
  EXPECT_EQ(xmlio::decode_element(), xmlio::element_unknown);
  EXPECT_EQ(job_request.log_line.view().substr(0, 25), "unknown tag number =   12");
  EXPECT_EQ(read_job("<compressor>\n<kill_program>YES</kill_program>"), 0);
  EXPECT_EQ(job_request.computation_mode, -999);
}
