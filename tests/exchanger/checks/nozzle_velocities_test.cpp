/*
 * Checks the velocities in the four nozzles of an exchanger, computed from flow, specific volume
 * and nozzle area, and the messages that follow from the finding. The tests build an apparatus
 * from a class code, fill in the flows and change them step by step, so a later check depends on
 * the settings before it. Compressor and cycle data come from global records, which can replace
 * the function's own assumption about the gas.
 */
#include "exchanger/checks/nozzle_velocities.h"

#include <gtest/gtest.h>

#include "exchanger/run_state.h"
#include "records/component_definitions.h"
#include "records/instances.h"
#include "records/message_register.h"
#include "tests/slot_messages.h"

using namespace exchanger;

namespace {

namespace flow_kind = records::flow_kind;

/// Nozzles of 0.01 m² on the tubes and 0.02 m² on the shell.
Apparatus exchanger_of_class(std::string_view class_code, Int construction) {
  Apparatus apparatus;
  apparatus.definition.designation = class_code;
  apparatus.definition.construction_code = construction;
  // Areas are stored with the tubes first and the shell second, whereas the velocities checked
  // below come shell first, then tubes.
  apparatus.geometry.nozzle_area[0] = apparatus.geometry.nozzle_area[1] = 0.01f;
  apparatus.geometry.nozzle_area[2] = apparatus.geometry.nozzle_area[3] = 0.02f;
  return apparatus;
}

void expect_velocities(const Apparatus& apparatus, const Real (&expected)[4], const char* about) {
  // The margin is 1 % of the expected value, so an expected 0 accepts nothing but exactly 0.
  for (int i = 0; i < 4; ++i)
    EXPECT_NEAR(apparatus.geometry.nozzle_velocity[i], expected[i], 0.01 * expected[i]) << about << " " << i;
}

TEST(NozzleVelocities, TwoLiquids) {
  records::reset_records();
  forget_run_state();
  NozzleFlows flows;
  flows.tube_side = 2;
  flows.flow_kind[1] = flow_kind::mass;
  flows.flow[0] = 0.004f;
  flows.flow[1] = 10;
  flows.density[0] = 850;
  flows.density[1] = 1000;
  Apparatus apparatus = exchanger_of_class("01341000", 3);
  EXPECT_EQ(find_nozzle_velocities(apparatus, flows), NozzleFinding::none);
  // Side 1 runs in the shell: 0.004 m³/s / 0.02 m² = 0.2 m/s. Side 2 is a mass flow: 10 / 1000 =
  // 0.01 m³/s, through 0.01 m² gives 1 m/s.
  expect_velocities(apparatus, {0.2f, 0.2f, 1, 1}, "side 2 in the tubes");
  flows.tube_side = 1;
  apparatus.definition.inlet_nozzle_count = 2;
  flows.flow_factor = 1.3f;  // counts as 1
  EXPECT_EQ(find_nozzle_velocities(apparatus, flows), NozzleFinding::none);
  // Side 2 is now in the shell: 0.01 / 0.02 = 0.5 m/s at the outlet, and half of that at each of
  // the two inlets. Side 1 in the tubes has 0.004 / 0.01 = 0.4 m/s.
  expect_velocities(apparatus, {0.25f, 0.5f, 0.4f, 0.4f}, "side 1 in the tubes, two shell inlets");
  flows.density[0] = 0;
  EXPECT_EQ(find_nozzle_velocities(apparatus, flows), NozzleFinding::no_properties);
  apparatus.geometry.nozzle_area[3] = 0;
  // The density is still 0, so a missing nozzle is reported ahead of missing properties. The old
  // velocities must be cleared.
  EXPECT_EQ(find_nozzle_velocities(apparatus, flows), NozzleFinding::no_nozzle);
  expect_velocities(apparatus, {0, 0, 0, 0}, "no outlet");
}

/// R717: at 0 °C vapour 0.2893 and liquid 0.001566 m³/kg; at 35 °C liquid 0.001702 and gas of 40 °C 0.0985 m³/kg.
TEST(NozzleVelocities, Refrigerant) {
  records::reset_records();
  forget_run_state();
  NozzleFlows flows;
  flows.flow[0] = 0.02f;
  flows.density[0] = 1000;
  flows.flow_kind[1] = flow_kind::mass;
  flows.flow[1] = 0.2f;
  flows.saturation_temperature = 35;
  Apparatus condenser = exchanger_of_class("01231040", 3);
  EXPECT_EQ(find_nozzle_velocities(condenser, flows), NozzleFinding::none);
  // Gas enters at 0.2 kg/s × 0.0985 m³/kg / 0.02 m² = 0.985 m/s; the liquid leaves at 0.2 ×
  // 0.001702 / 0.02 = 0.01702 m/s.
  expect_velocities(condenser, {0.985f, 0.01702f, 2, 2}, "condenser alone: gas 5 K above saturation");

  records::component_definitions.compressor.high.family_code = "KRD";
  records::stage_data.cycle.high.discharge_volume = 0.12f;
  EXPECT_EQ(find_nozzle_velocities(condenser, flows), NozzleFinding::none);
  // With a compressor defined, its discharge volume replaces the assumed 5 K: 0.2 × 0.12 / 0.02 =
  // 1.2 m/s.
  EXPECT_NEAR(condenser.geometry.nozzle_velocity[0], 1.2, 0.001);

  flows.saturation_temperature = 0;
  flows.liquid_temperature = 0;
  flows.superheat = 0;
  Apparatus evaporator = exchanger_of_class("01111020", 3);
  // A marker in the shared cycle record; the calculation must not leave a value of its own there.
  records::cycle_state.value.flash_fraction = 0.123f;
  EXPECT_EQ(find_nozzle_velocities(evaporator, flows), NozzleFinding::none);
  expect_velocities(evaporator, {0.01566f, 2.893f, 2, 2}, "evaporator fed with saturated liquid");
  EXPECT_EQ(records::cycle_state.value.flash_fraction, 0.123f) << "the plant's cycle keeps its value";
  flows.liquid_temperature = 35;
  // Thirty times the flow before: the vapour alone, 6 × 0.2893 = 1.74 m³/s, would pass one 0.02 m²
  // nozzle at 87 m/s.
  flows.flow[1] = 6;
  evaporator.definition.separator_count = 1;
  EXPECT_EQ(find_nozzle_velocities(evaporator, flows), NozzleFinding::too_fast);

  Apparatus dry = exchanger_of_class("01121011", 7);
  flows.flow[1] = 0.2f;
  EXPECT_EQ(find_nozzle_velocities(dry, flows), NozzleFinding::none);
  // Here the refrigerant leaves through the tubes: 0.2 × 0.2893 / 0.01 = 5.79 m/s. The liquid in
  // the shell has 0.02 / 0.02 = 1 m/s.
  EXPECT_NEAR(dry.geometry.nozzle_velocity[3], 5.79, 0.06);
  EXPECT_NEAR(dry.geometry.nozzle_velocity[0], 1, 0.001);
  dry.definition.designation = "01121021";  // boils in the shell, they say, but it flows in the tubes
  EXPECT_EQ(find_nozzle_velocities(dry, flows), NozzleFinding::unknown_route);
}

// Position 7 writes to the subcooler's messages. A new finding also withdraws the message of the
// one before, so a repeated calculation leaves no outdated text, and "none" clears what is left.
TEST(NozzleVelocities, MessagesFollowTheFinding) {
  records::reset_records();
  forget_run_state();
  report_nozzle_finding(7, NozzleFinding::no_properties);
  EXPECT_TRUE(subcooler_messages.has(message::evaporator::nozzle_geometry_failed));
  report_nozzle_finding(7, NozzleFinding::unknown_route);
  EXPECT_FALSE(subcooler_messages.has(message::evaporator::nozzle_geometry_failed));
  EXPECT_TRUE(subcooler_messages.has(message::evaporator::no_nozzle_velocities));
  report_nozzle_finding(7, NozzleFinding::none);
  EXPECT_FALSE(subcooler_messages.has(message::evaporator::no_nozzle_velocities));
}

}  // namespace
