#include "exchanger/common/positions.h"
#include "models/type_codes.h"
#include "tests/xmlio/job_fixture.h"

namespace type = models::type;
namespace selection = records::selection;
namespace economizer = records::economizer;
using namespace records;

class Examples : public JobTest {};

TEST_F(Examples, compressor_selection) {
  ASSERT_EQ(read_example("compressor_selection"), 0) << job_request.log_line.view();
  EXPECT_EQ(job_request.computation_mode, 1);
  EXPECT_EQ(program_paths.run_kind, 2);
  EXPECT_EQ(refrigerant_selection.code, 21);
  const auto& request = unit_order_link.compressor_request;
  EXPECT_TRUE(request.single_recip);
  EXPECT_FALSE(request.screw);
  EXPECT_EQ(request.max_number, 2);
  EXPECT_EQ(request.cooling_capacity, 300);
  EXPECT_EQ(request.lower_limit, 90);
  EXPECT_EQ(request.upper_limit, 110);
  const auto& stage = stage_data.stage.high;
  EXPECT_EQ(stage.evaporating_temperature, -10);
  EXPECT_EQ(stage.condensing_temperature, 35);
  EXPECT_EQ(stage.suction_superheat, 5);
  EXPECT_EQ(stage.liquid_subcooling, 2);
  EXPECT_EQ(stage.shaft_speed, 25) << "no compressor is named, so no motor decides the speed";
  EXPECT_EQ(unit_definition.selection_title, "Ice rink, 300 kW");
}

TEST_F(Examples, reciprocating_unit) {
  ASSERT_EQ(read_example("reciprocating_unit"), 0) << job_request.log_line.view();
  EXPECT_EQ(program_paths.run_kind, 1);
  const auto& definition = component_definitions.compressor.high;
  EXPECT_EQ(std::string_view(definition.family_code.bytes, 29), "KRD 108S 2160000000101000    ");
  const auto& stage = stage_data.stage.high;
  EXPECT_EQ(stage.compressor_type_code, type::krd_104);
  EXPECT_NEAR(stage.shaft_speed, 24.333, 0.001) << "1460 rpm";
  EXPECT_EQ(stage.number_of_compressors, 1);
  EXPECT_EQ(exchanger_data.motor.high.rated_power, 75);
  EXPECT_EQ(exchanger_data.motor.high.pole_number, 4);
  EXPECT_EQ(exchanger_data.motor.high.drive_letter, "D");
  EXPECT_EQ(unit_results.electrical.high.voltage, 400);
  EXPECT_TRUE(component_definitions.compressor.low.family_code.blank());
  EXPECT_EQ(project_data.project_title, "Cold store 3");
}

TEST_F(Examples, screw_unit) {
  ASSERT_EQ(read_example("screw_unit"), 0) << job_request.log_line.view();
  const auto& definition = component_definitions.compressor.high;
  EXPECT_EQ(std::string_view(definition.family_code.bytes, 29), "NRV 163HM2383110011010000    ");
  const auto& stage = stage_data.stage.high;
  EXPECT_EQ(stage.compressor_type_code, type::nrv_163);
  EXPECT_NEAR(stage.shaft_speed, 49.5, 0.001) << "2970 rpm";
  EXPECT_EQ(stage.economizer_mode, economizer::open);
  EXPECT_EQ(stage.economizer_selection, selection::select);
  EXPECT_EQ(stage.economizer_port_loss, 1);
  EXPECT_EQ(stage.oil_cooler_selection, selection::none);
  EXPECT_EQ(stage.oil_number, 351);
  EXPECT_FALSE(stage.special_oil_data);
}

TEST_F(Examples, screw_unit_with_exchangers) {
  ASSERT_EQ(read_example("screw_unit_with_exchangers"), 0) << job_request.log_line.view();
  EXPECT_EQ(stage_data.stage.high.oil_cooling_mode, records::oil_cooling::water);
  EXPECT_EQ(stage_data.stage.high.economizer_mode, economizer::closed);
  EXPECT_EQ(stage_data.stage.high.economizer_approach, 5);
  const auto& water = stage_data.duty.oil_cooler.high;
  EXPECT_EQ(water.medium[1], 200);
  EXPECT_EQ(water.inlet_temperature[1], 25);
  EXPECT_EQ(water.outlet_temperature[1], 30);
  EXPECT_EQ(water.fouling[1], 0.0002f);
}

TEST_F(Examples, evaporator_selection) {
  ASSERT_EQ(read_example("evaporator_selection"), 0) << job_request.log_line.view();
  EXPECT_EQ(program_paths.run_kind, 4);
  const auto& request = unit_order_link.exchanger_request[0];
  EXPECT_TRUE(request.defined);
  EXPECT_EQ(request.type_code, "EFLA");
  EXPECT_EQ(request.max_number, 2);
  EXPECT_EQ(request.lower_temperature, 1.5f);
  EXPECT_EQ(request.upper_temperature, 3);
  EXPECT_EQ(request.max_length, 6);
  EXPECT_EQ(request.max_pressure_loss, 8);
  EXPECT_EQ(request.saturation_temperature, 2);
  EXPECT_EQ(request.capacity, 200);
  EXPECT_EQ(request.inlet_temperature, 12);
  EXPECT_EQ(request.outlet_temperature, 6);
  EXPECT_EQ(request.rating_unknown, records::unknown::flow);
  EXPECT_EQ(request.medium, 200);
  EXPECT_EQ(request.refrigerant_code, 21);
  EXPECT_FALSE(unit_order_link.exchanger_request[1].defined);
}

TEST_F(Examples, chiller_unit) {
  ASSERT_EQ(read_example("chiller_unit"), 0) << job_request.log_line.view();
  const auto& evaporator = component_definitions.exchanger.evaporator;
  EXPECT_EQ(evaporator.type_code, "EFLA");
  EXPECT_EQ(evaporator.model, "513040");
  EXPECT_EQ(evaporator.construction, records::Construction::shell_and_tube) << "the class code comes with the model";
  EXPECT_EQ(evaporator.medium_name_2, "ETHYLENE_GLYCOL");
  const auto& cooled = unit_equipment.evaporator;
  EXPECT_EQ(cooled.medium, 202);
  EXPECT_EQ(cooled.companion_value, 34) << "% glycol";
  EXPECT_EQ(cooled.definition_selector, records::defined_by::companion);
  EXPECT_EQ(cooled.inlet_temperature, -2);
  EXPECT_EQ(cooled.outlet_temperature, -6);
  EXPECT_EQ(cooled.saturation_temperature, -12) << "8 K below the glycol";
  EXPECT_EQ(stage_data.stage.high.suction_superheat, 2);
  const auto& condenser = unit_equipment.condenser;
  EXPECT_EQ(condenser.medium, 200);
  EXPECT_EQ(condenser.subcooling, 2);
  EXPECT_EQ(condenser.saturation_temperature, 35.5f);
  EXPECT_GT(exchanger_results.definition[exchanger::result_index(exchanger::Position::condenser)].shell_diameter, 0)
      << "the condenser's geometry is loaded";
}
