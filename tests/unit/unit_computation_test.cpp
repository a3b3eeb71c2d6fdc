/*
 * Computes whole plants from named jobs and compares what is left in the global records with
 * reference values, heat balances or a second run of a changed job. Usually compute() takes a
 * UnitJob through reading and computation; where a job's text is not enough, a test calls read(),
 * alters the records and then calls requests::compute_unit() itself. Results come back through
 * high(), low(), plant() and messages(), or straight from the records. Since each computation
 * overwrites these, a figure needed for comparison is copied before the next one starts.
 */
#include "requests/unit_computation.h"

#include <cmath>
#include <numbers>
#include <vector>

#include "records/line_definitions.h"
#include "tests/unit/unit_job.h"

// Indices into the pairs of an exchanger duty, such as its inlet and outlet temperatures.
constexpr int cooled_side = 0, heated_side = 1;

// Whole units, from the job to what the answer shows.

using records::MessageKind;

class UnitComputation : public UnitTest {
 protected:
  static constexpr double share = 0.03;  // of a value by which it may be off

  // The tolerance is a share of the expected value, 7.6 for 253.2, so that value must be positive.
  // Temperatures get a fixed tolerance instead, as a share means little near zero.
  static void expect_near(Real found, double expected, const char* about) {
    EXPECT_NEAR(found, expected, share * expected) << about;
  }
};

TEST_F(UnitComputation, reciprocating_unit) {
  ASSERT_EQ(compute(UnitJob("reciprocating_unit")), 0);
  expect_near(high().cooling_capacity, 253.2, "capacity");
  expect_near(high().shaft_power, 66.97, "power");
  // Less than capacity plus power, 253.2 + 66.97 = 320.2: about 11 kW of the heat does not reach
  // the condenser.
  expect_near(high().condenser_duty, 309.3, "heat to the condenser");
  EXPECT_NEAR(records::stage_data.cycle.high.discharge_temperature, 113.7, 0.5);
  expect_near(plant().line_power, 70.45, "line power");
  // Joining the two texts checks in one go that there is neither an error nor a warning; a failure
  // prints whichever there is.
  EXPECT_EQ(messages("ERROR") + messages("WARNING"), "");
  EXPECT_EQ(messages("NB"), "NB: please notice min. load discharge temperature (max 150 deg.C)\n");
}

TEST_F(UnitComputation, names_the_limits_of_a_point_that_cant_be_computed) {
  UnitJob job("reciprocating_unit");
  // The status is not asserted, because this point is meant to fail; what counts is that the
  // messages name the limit that was broken.
  compute(job.set("H", "evaporating_temperature", -70));
  EXPECT_NE(messages("ERROR"), "");
  EXPECT_NE(messages("WARNING").find("evaporating temperature too low ! (min= -50.0 deg.C)"), std::string::npos)
      << messages("WARNING");
}

TEST_F(UnitComputation, screw_unit_with_economizer_vessel) {
  ASSERT_EQ(compute(UnitJob("screw_unit")), 0);
  expect_near(high().cooling_capacity, 461.0, "capacity");
  expect_near(high().shaft_power, 119.1, "power");
  // Here the whole shaft power ends up in the condenser: 461.0 + 119.1 = 580.1.
  expect_near(high().condenser_duty, 580.1, "heat to the condenser");
  expect_near(high().economizer_capacity, 53.1, "economizer");
  // Three per cent of 1.92 would be only 0.06, hence the fixed tolerance of 0.3 K.
  EXPECT_NEAR(high().economizer_temperature, 1.92, 0.3);
  EXPECT_EQ(records::component_definitions.economizer.high.model, "271000");
  EXPECT_EQ(messages("ERROR"), "");
}

TEST_F(UnitComputation, screw_unit_with_oil_cooler_and_economizer) {
  ASSERT_EQ(compute(UnitJob("screw_unit_with_exchangers")), 0);
  expect_near(high().cooling_capacity, 453, "capacity");
  expect_near(high().shaft_power, 117.9, "power");
  expect_near(high().oil_cooler_capacity, 64, "oil cooler");
  // The oil cooler carries off its heat with water, so the condenser is left with 453 + 117.9 - 64
  // = 506.9.
  expect_near(high().condenser_duty, 453 + 117.9 - 64, "water takes the heat of the oil");
  EXPECT_EQ(records::component_definitions.economizer.high.model, "161860");
  EXPECT_EQ(records::component_definitions.oil_cooler.high.model, "212440");
  EXPECT_EQ(messages("ERROR"), "");
}

TEST_F(UnitComputation, unit_with_evaporator_and_condenser) {
  ASSERT_EQ(compute(UnitJob("chiller_unit")), 0);
  EXPECT_NEAR(high().evaporating_temperature, -11.4, 0.3);
  EXPECT_NEAR(high().condensing_temperature, 31.4, 0.3);
  expect_near(high().cooling_capacity, 238, "capacity");
  expect_near(high().shaft_power, 62.4, "power");
  // The binding follows the order of the members in the record, so the names here must keep that
  // order.
  const auto& [evaporator, condenser, economizers, oil_coolers] = records::unit_equipment;
  expect_near(evaporator.overall_k, 660, "evaporator");
  expect_near(condenser.overall_k, 2115, "condenser");
  // Compressor and exchangers are computed separately; agreement within 0.1 shows that the
  // iteration between them has settled.
  EXPECT_NEAR(evaporator.capacity, high().cooling_capacity, 0.1);
  EXPECT_NEAR(condenser.capacity, high().condenser_duty, 0.1);
  EXPECT_EQ(messages("ERROR") + messages("WARNING"), "");
}

/// From far too small ones on, whatever their films and losses do.
TEST_F(UnitComputation, bigger_exchangers_give_more) {
  struct Series {
    const char *job, *section;
    std::vector<const char*> models;
  };
  // The models of a series must stand in order of size, since each result is compared with the one
  // before it.
  const Series series[] = {
      {"chiller_unit", "evaporator", {"212040", "272040", "322440", "412440", "513040"}},
      {"chiller_unit", "condenser", {"161840", "212040", "272040", "322440", "413040", "513640"}},
      {"dry_expansion", "evaporator", {"212440", "272440", "322440", "413040", "612140"}},
  };
  for (const auto& s : series) {
    Real last = 0;
    for (const char* model : s.models) {
      SCOPED_TRACE(std::string(s.section) + " " + model);
      ASSERT_EQ(compute(UnitJob(s.job).set(s.section, "type", model)), 0);
      EXPECT_EQ(messages("ERROR"), "");
      // Each step must bring at least half a per cent more. For the first model `last` is 0, so
      // any positive capacity passes.
      EXPECT_GT(plant().cooling_capacity, 1.005 * last);
      last = plant().cooling_capacity;
    }
  }
}

TEST_F(UnitComputation, dry_evaporator_gets_the_difference_that_its_valve_needs) {
  // A reference to the global record, so it shows the result of the latest computation in each
  // round.
  const auto& evaporator = records::unit_equipment.evaporator;
  for (const auto& [model, too_big] : {std::pair{"413040", false}, {"612140", false}, {"714820", true}}) {
    SCOPED_TRACE(model);
    ASSERT_EQ(compute(UnitJob("dry_expansion").set("evaporator", "type", model)), 0);
    // The difference between the entering medium and the evaporating temperature must not fall
    // below 6 K. An exchanger that is too big would get by with less, so there the compressor has
    // to draw the temperature down and the difference stays close to that minimum.
    const Real difference = evaporator.inlet_temperature - high().evaporating_temperature;
    EXPECT_GE(difference, 6);
    EXPECT_LT(difference, too_big ? 6.6 : 8);
    // Comparing the condition with the flag tests both ways: the big model must show the lower
    // suction, and the others must not.
    EXPECT_EQ(high().evaporating_temperature < evaporator.saturation_temperature - 0.1f, too_big)
        << "the compressor sucks lower";
    EXPECT_EQ((messages("NB") + messages("WARNING")).find("TDI adjusted") != std::string::npos, too_big);
    EXPECT_EQ(messages("ERROR"), "");
  }
}

TEST_F(UnitComputation, one_call_or_many_give_the_same) {
  for (const char* name : {"chiller_unit", "cascade", "dry_expansion", "screw_unit"}) {
    ASSERT_EQ(compute(UnitJob(name)), 0);
    const Real capacity = plant().cooling_capacity, power = plant().shaft_power;
    // The second run goes through in one call. The flag is set back right after it, so that the
    // next job's first run is again one in steps.
    records::unit_run_flags.resumable_run = false;
    ASSERT_EQ(compute(UnitJob(name)), 0);
    records::unit_run_flags.resumable_run = true;
    EXPECT_NEAR(plant().cooling_capacity, capacity, 0.002 * capacity) << name;
    EXPECT_NEAR(plant().shaft_power, power, 0.002 * power) << name;
  }
}

TEST_F(UnitComputation, what_the_job_leaves_open_is_found) {
  ASSERT_EQ(compute(UnitJob("chiller_unit")), 0);
  const Real capacity = plant().cooling_capacity;
  UnitJob job("chiller_unit");
  // Clearing the degree of freedom on both exchangers leaves it to the program to find which
  // quantity is unknown; the result must be the same as when the job states it.
  job.set("evaporator", "degree_of_freedom", "0").set("condenser", "degree_of_freedom", "0");
  ASSERT_EQ(compute(job), 0);
  EXPECT_EQ(messages("ERROR"), "");
  EXPECT_NEAR(plant().cooling_capacity, capacity, 0.01);
}

// --- Several compressors ---

TEST_F(UnitComputation, compressors_share_the_load) {
  struct Case {
    const char *about, *job, *economizer;
    Real load;
    Int running;
  };
  // With three machines the number running is the load in machines, rounded up: 60 % is 1.8 and
  // needs two, 30 % is 0.9 and needs one, 70 % is 2.1 and needs three.
  const Case cases[] = {{"all but full", "piston", "0", 80, 3},   {"one rests", "piston", "0", 60, 2},
                        {"two rest", "piston", "0", 30, 1},       {"screws", "screw", "0", 70, 3},
                        {"one screw rests", "screw", "0", 50, 2}, {"with economizers", "screw", "2", 80, 3}};
  for (const Case& c : cases) {
    SCOPED_TRACE(c.about);
    UnitJob job(c.job);
    job.set("H", "number", "3").set("H", "economizer_mode", c.economizer).set("H", "economizer_select", "0");
    ASSERT_EQ(compute(job), 0);
    // The full-load figures are copied before the load is set, because the next compute()
    // overwrites the plant record and set() changes the job itself.
    const Real full = plant().cooling_capacity, ratio = plant().shaft_power_ratio;
    ASSERT_EQ(compute(job.set("H", "load", c.load)), 0);
    EXPECT_EQ(messages("ERROR"), "");
    EXPECT_NEAR(plant().cooling_capacity, full * c.load / 100, 0.02 * full);
    EXPECT_LT(plant().shaft_power_ratio, ratio) << "part load costs";
    Real sum = 0;
    Int running = 0;
    for (int i = 0; i < 3; ++i) {
      const Real capacity = records::stored_compressors.high[i].stage.cooling_capacity;
      sum += capacity;
      // The comparison counts as 1 or 0, so a compressor with no capacity is counted as resting.
      running += capacity > 0;
    }
    EXPECT_EQ(running, c.running);
    // The stored compressors must add up to the plant; one at rest has to hold 0, not a figure
    // from the full-load run.
    EXPECT_NEAR(sum, plant().cooling_capacity, 0.1);
  }
}

TEST_F(UnitComputation, more_compressors_than_can_be_stored_run_alike) {
  UnitJob job("piston");
  // Only plant totals are checked here, not single slots as in the test above. Half load of twelve
  // must still give half the capacity, and the number must not be cut down to what can be stored.
  ASSERT_EQ(compute(job.set("H", "number", 12)), 0);
  const Real full = plant().cooling_capacity;
  ASSERT_EQ(compute(job.set("H", "load", 50)), 0);
  EXPECT_NEAR(plant().cooling_capacity, full / 2, 0.03 * full);
  EXPECT_EQ(high().number_of_compressors, 12);
}

TEST_F(UnitComputation, unlike_compressors_add_up) {
  const UnitJob piston("piston"), screw("screw");
  ASSERT_EQ(compute(piston), 0);
  const Real piston_capacity = plant().cooling_capacity, piston_power = plant().shaft_power;
  ASSERT_EQ(compute(screw), 0);
  const Real screw_capacity = plant().cooling_capacity, screw_power = plant().shaft_power;

  // A copy of the screw job with the piston's compressor element appended. The order of the
  // elements is the order of storage: the screw is in slot 0, the piston in slot 1.
  UnitJob both(screw);
  ASSERT_EQ(compute(both.add(piston.compressor())), 0);
  EXPECT_EQ(messages("ERROR"), "");
  EXPECT_NEAR(plant().cooling_capacity, screw_capacity + piston_capacity, 0.5);
  EXPECT_NEAR(plant().shaft_power, screw_power + piston_power, 0.2);
  const auto& stored = records::stored_compressors.high;
  EXPECT_NEAR(stored[0].stage.cooling_capacity, screw_capacity, 0.5);
  EXPECT_NEAR(stored[1].stage.cooling_capacity, piston_capacity, 0.5);
  EXPECT_GT(stored[0].stage.oil_cooler_capacity, 10);

  UnitJob half(screw);
  // The load stands in the second compressor's element but applies to the stage as a whole: the
  // expected capacity is half of both together, not the screw plus half a piston.
  half.add(UnitJob(piston).set("H", "load", 50).compressor());
  ASSERT_EQ(compute(half), 0);
  EXPECT_NEAR(plant().cooling_capacity, (screw_capacity + piston_capacity) / 2, 0.01 * screw_capacity);
  EXPECT_EQ(stored[1].stage.cooling_capacity, 0) << "the screw does it alone";

  // There are no data of the 355X.
  UnitJob one_fails(piston);
  // No status is asserted. The failing compressor must leave the capacity of the first one
  // standing and keep its reasons in its own slot.
  compute(one_fails.add(UnitJob(screw).set("H", "type", "355").set("H", "length", "X").compressor()));
  EXPECT_GT(stored[0].stage.cooling_capacity, 100);
  EXPECT_EQ(stored[1].stage.cooling_capacity, 0);
  std::string reasons;
  // The messages are joined without separators, since a search needs only the text and not the
  // slot in which it stands.
  for (const auto& text : stored[1].compressor_messages.free_text) reasons += text.view();
  EXPECT_NE(reasons.find("ERROR - efficiency computation"), std::string::npos);
  EXPECT_NE(reasons.find("No data for the compressor"), std::string::npos) << "what the second brand's program says";
}

TEST_F(UnitComputation, a_low_stage_of_two_compressors_lifts_the_intermediate_temperature) {
  UnitJob job("two_stages");
  ASSERT_EQ(compute(job), 0);
  const Real intermediate = high().evaporating_temperature, capacity = plant().cooling_capacity;
  // The single-stage piston is declared a low-stage machine, so it runs in parallel with the one
  // that the job already has.
  const std::string second = UnitJob("piston").set("H", "stage", "L").compressor();
  ASSERT_EQ(compute(job.add(second)), 0);
  EXPECT_EQ(messages("ERROR"), "");
  // More gas from the low stage meets an unchanged high stage, which can only take it in at a
  // higher suction temperature.
  EXPECT_GT(high().evaporating_temperature, intermediate + 3);
  EXPECT_GT(plant().cooling_capacity, 1.2 * capacity);
  // What the low stage rejects is what the high stage must absorb; the two agree within 0.5 % only
  // if the intermediate temperature has settled.
  EXPECT_NEAR(low().condenser_duty, high().cooling_capacity, 0.005 * high().cooling_capacity);
}

TEST_F(UnitComputation, one_compressor_runs_between_its_steps) {
  UnitJob job("piston");
  ASSERT_EQ(compute(job), 0);
  const Real full = plant().cooling_capacity;
  // Begins with the full-load ratio and follows downwards, so each load is compared with the next
  // higher one: 80 with 100, 60 with 80, 40 with 60.
  Real last_ratio = plant().shaft_power_ratio;
  for (const Real load : {80.0f, 60.0f, 40.0f}) {
    ASSERT_EQ(compute(job.set("H", "load", load)), 0);
    EXPECT_NEAR(plant().cooling_capacity, full * load / 100, 0.03 * full) << load;
    EXPECT_LT(plant().shaft_power_ratio, last_ratio) << load;
    last_ratio = plant().shaft_power_ratio;
  }
  // 10 % lies below the smallest step of 25 %, so the machine switches on and off; the average
  // capacity must still be a tenth of the full one.
  ASSERT_EQ(compute(job.set("H", "load", 10)), 0);
  EXPECT_NE(messages("NB").find("compressor running intermittently - load below min.( 25.0 %)"), std::string::npos);
  EXPECT_NEAR(plant().cooling_capacity, 0.1 * full, 0.01 * full);
}

// --- Further exchangers ---

TEST_F(UnitComputation, subcooler_adds_its_heat_to_the_capacity) {
  ASSERT_EQ(compute(UnitJob("chiller_unit")), 0);
  const Real without = plant().cooling_capacity;
  const std::string water =
      "<cold_side>\n<inlet_temperature>15.0</inlet_temperature>\n<outlet_temperature>20.0</outlet_temperature>\n"
      "<degree_of_freedom>1</degree_of_freedom>\n<refrigerant_number>200</refrigerant_number>\n</cold_side>\n";
  // Builds the same chiller with a subcooler each time; only the water side differs, either a
  // supply of its own or a coupling to the condenser.
  const auto with = [](const std::string& side) {
    return UnitJob("chiller_unit")
        .add("<liquid_subcooler>\n<name>XSUB</name>\n<type>212440</type>\n" + side + "</liquid_subcooler>\n");
  };
  const auto& duty = records::stage_data.duty.subcooler;
  ASSERT_EQ(compute(with(water)), 0);
  EXPECT_EQ(messages("ERROR"), "");
  EXPECT_GT(duty.capacity, 8);
  EXPECT_NEAR(plant().cooling_capacity, without + duty.capacity, 1.5);
  // The condenser duty of the stage covers all heat given off on the high-pressure side, so the
  // condenser itself carries only what the subcooler leaves.
  EXPECT_NEAR(high().condenser_duty, records::unit_equipment.condenser.capacity + duty.capacity, 0.2);

  // Water that the condenser uses too is warmer.
  const Real own_water = duty.capacity;
  for (const char* coupling : {"1", "2"}) {
    ASSERT_EQ(compute(with("<condenser_coupling>" + std::string(coupling) +
                           "</condenser_coupling>\n<condenser_flow_percentage>30.0</condenser_flow_percentage>\n")),
              0);
    EXPECT_EQ(messages("ERROR"), "") << coupling;
    EXPECT_GT(duty.capacity, 0) << coupling;
    EXPECT_LT(duty.capacity, own_water) << coupling;
    // The stated 30 % of the condenser's flow must pass through the subcooler, whichever coupling
    // is used.
    EXPECT_NEAR(duty.flow[heated_side], 0.3 * records::unit_equipment.condenser.flow, 1e-4) << coupling;
  }
}

TEST_F(UnitComputation, desuperheater_takes_its_share_from_the_condenser) {
  UnitJob job("chiller_unit");
  job.add(
      "<discharge_desuperheater>\n<name>XDSH</name>\n<type>272440</type>\n<cold_side>\n"
      "<inlet_temperature>30.0</inlet_temperature>\n<outlet_temperature>60.0</outlet_temperature>\n"
      "<degree_of_freedom>1</degree_of_freedom>\n<refrigerant_number>200</refrigerant_number>\n</cold_side>\n"
      "</discharge_desuperheater>\n");
  ASSERT_EQ(compute(job), 0);
  EXPECT_EQ(messages("ERROR"), "");
  const auto& duty = records::stage_data.duty.desuperheater;
  EXPECT_GT(duty.capacity, 20);
  // The gas is cooled by more than 30 K but leaves above the condensing temperature: only
  // superheat is taken out here and condensation is left to the condenser.
  EXPECT_GT(duty.outlet_temperature[cooled_side], high().condensing_temperature);
  EXPECT_LT(duty.outlet_temperature[cooled_side], duty.inlet_temperature[cooled_side] - 30);
  EXPECT_NEAR(high().condenser_duty, records::unit_equipment.condenser.capacity + duty.capacity, 0.5);
}

TEST_F(UnitComputation, suction_superheater_moves_heat_inside_the_plant) {
  UnitJob job("piston");
  job.set("", "refrigerant_designation", "R134A").set("H", "evaporating_temperature", "-5.0");
  ASSERT_EQ(compute(job), 0);
  const Real plain = plant().shaft_power_ratio;
  struct Case {
    const char *name, *type;
    Real line_superheat;
  };
  // SIMU has no type and takes its effect from the stated superheat of 10 K; XSUP names a model
  // and gets no superheat from the job, so its exchanger must produce it.
  for (const Case& c : {Case{"SIMU", "", 10}, {"XSUP", "272410", 0}}) {
    SCOPED_TRACE(c.name);
    UnitJob with = job;
    with.set("H", "suction_line_superheat", c.line_superheat);
    with.add("<suction_superheater>\n<stage>H</stage>\n<name>" + std::string(c.name) + "</name>\n<type>" + c.type +
             "</type>\n</suction_superheater>\n");
    ASSERT_EQ(compute(with), 0);
    EXPECT_EQ(messages("ERROR"), "");
    const auto& duty = records::stage_data.duty.superheater.high;
    EXPECT_GT(duty.outlet_temperature[heated_side], duty.inlet_temperature[heated_side] + 5) << "gas";
    EXPECT_LT(duty.outlet_temperature[cooled_side], duty.inlet_temperature[cooled_side] - 3) << "liquid";
    EXPECT_GT(plant().shaft_power_ratio, plain) << "R134a gains by it";
    const auto& cycle = records::stage_data.cycle.high;
    // The part of the shaft power that the gas does not carry, its own share being mass flow times
    // enthalpy rise. It is missing from the heating capacity, while the superheater's heat does
    // not appear in the balance at all, because it only passes from liquid to gas.
    const Real heads = high().shaft_power - cycle.mass_flow * (cycle.discharge_enthalpy - cycle.suction_enthalpy);
    EXPECT_NEAR(plant().heating_capacity, plant().cooling_capacity + plant().shaft_power - heads,
                0.005 * plant().heating_capacity);
  }

  // The rounds above worked on copies, so `job` still has no line superheat. The simulated
  // exchanger then has nothing to transfer and the ratio must stay as it was.
  job.add("<suction_superheater>\n<stage>H</stage>\n<name>SIMU</name>\n</suction_superheater>\n");
  ASSERT_EQ(compute(job), 0);
  EXPECT_EQ(messages("ERROR"), "");
  EXPECT_NEAR(plant().shaft_power_ratio, plain, 0.001) << "no superheat stated, no effect";
}

TEST_F(UnitComputation, ice_machine_settles_with_its_compressor) {
  ASSERT_EQ(compute(UnitJob("ice_machine")), 0);
  EXPECT_EQ(messages("ERROR"), "");
  const auto& machine = records::unit_order_link.ice_machine;
  // Machine and compressor are separate models that must meet at one operating point, so both
  // capacity and evaporating temperature are compared.
  EXPECT_NEAR(machine.capacity, high().cooling_capacity, 0.01 * machine.capacity);
  EXPECT_NEAR(machine.evaporating_temperature, high().evaporating_temperature, 0.15);
  EXPECT_GT(machine.ice_production, 300) << "kg/h";
  EXPECT_EQ(plant().unit_kind, 7);
}

// --- Lines, pressures, transfer ---

TEST_F(UnitComputation, lines_are_computed_from_their_geometry) {
  const auto compute_with = [](Real diameter) {
    // The geometry is written into the records after read() and before the computation, so
    // compute(), which would do both in one go, can't be used here.
    read(UnitJob("piston"));
    for (int line : {0, 1}) {
      auto& definition = records::line_definitions.definition[line];
      definition.set_computed(true);
      definition.material = "S";
      definition.circulation_ratio = 1;
      definition.diameter = line == 0 ? diameter : 0.6f * diameter;
      definition.straight_length = 30;
      definition.bends = 6;
      definition.stop_valves = 2;
    }
    return requests::compute_unit(requests::RunMode::server);
  };
  ASSERT_EQ(compute_with(0.1f), 0);
  EXPECT_EQ(messages("ERROR"), "");
  const Real wide = high().suction_line_loss;
  EXPECT_GT(wide, 0.1);
  EXPECT_LT(wide, 2);
  EXPECT_GT(high().discharge_line_loss, 0.01);
  EXPECT_NEAR(wide, records::line_definitions.result[0].total_temperature_drop, 0.05 * wide);
  const Real capacity = plant().cooling_capacity;
  ASSERT_EQ(compute_with(0.08f), 0);
  // Pressure loss goes roughly with the fifth power of the diameter: (0.1 / 0.08)^5 is about 3, so
  // more than double is a cautious bound.
  EXPECT_GT(high().suction_line_loss, 2 * wide);
  EXPECT_LT(plant().cooling_capacity, capacity);
}

/// Darcy's law, with the gas that the compressor really sucks.
TEST_F(UnitComputation, the_suction_line_of_a_low_stage_carries_that_stages_gas) {
  constexpr double diameter = 0.1, length = 10;  // m
  constexpr double friction = 0.0178;            // of a steel pipe of this size, within 4 % at these speeds
  // In all three plants the gas flow of the low stage differs from that of the high stage, so a
  // line computed with the wrong stage's gas would miss the expected drop.
  const std::pair<const char*, UnitJob> plants[] = {
      {"open vessel", UnitJob("two_stages")},
      {"liquid that is warmer than the vessel",
       UnitJob("two_stages").set("H", "interstage_cooling_system", "C").set("H", "interstage_cooler_approach", 15)},
      {"a refrigerant of its own", UnitJob("cascade")},
  };
  for (const auto& [about, job] : plants) {
    SCOPED_TRACE(about);
    read(job);
    auto& line = records::line_definitions.definition[records::line::low_suction];
    line.set_computed(true);
    line.material = "S";
    line.circulation_ratio = 1;
    line.diameter = diameter;
    line.straight_length = length;
    ASSERT_EQ(requests::compute_unit(requests::RunMode::server), 0);
    ASSERT_EQ(messages("ERROR"), "");
    const auto& gas = records::stage_data.cycle.low;
    // Volume flow over the cross-section, which is 0.00785 m2 for a diameter of 0.1 m.
    const double speed = gas.mass_flow * gas.suction_volume / (std::numbers::pi / 4 * diameter * diameter);
    // Friction times length over diameter, 0.0178 * 100 = 1.78, times the dynamic pressure.
    // Density is the inverse of the specific volume, hence the division by it. Only the straight
    // pipe is counted, as the test sets no bends or valves.
    const double drop = friction * length / diameter * speed * speed / (2 * gas.suction_volume);
    const auto& result = records::line_definitions.result[records::line::low_suction];
    // The tolerance of 5 % covers the uncertainty of the friction factor, stated above as 4 %.
    EXPECT_NEAR(result.total_pressure_drop / drop, 1, 0.05);
    EXPECT_NEAR(low().suction_line_loss, result.total_temperature_drop, 0.001);
  }
}

TEST_F(UnitComputation, pressures_in_place_of_temperatures) {
  struct Case {
    const char* job;
    int stages;
  };
  for (const Case& c : {Case{"piston", 1}, {"two_stages", 2}}) {
    ASSERT_EQ(compute(UnitJob(c.job)), 0);
    const Real capacity = plant().cooling_capacity;
    const auto& cycle = records::stage_data.cycle;
    // The evaporating side belongs to the low stage only where there are two; a single-stage plant
    // has both ends in the high stage.
    const auto lowest = c.stages == 2 ? records::Stage::low : records::Stage::high;
    // Copies, not references: the read() below prepares a new computation, and these pressures
    // must survive it to become its input.
    const Real suction = cycle[lowest].suction_pressure, discharge = cycle.high.discharge_pressure;
    read(UnitJob(c.job));
    records::unit_results.switches.pressure_mode = true;
    // In pressure mode the temperature fields hold pressures, so the pressures just found, put in
    // their place, must lead back to the same capacity.
    records::stage_data.stage[lowest].evaporating_temperature = suction;
    records::stage_data.stage.high.condensing_temperature = discharge;
    ASSERT_EQ(requests::compute_unit(requests::RunMode::server), 0) << c.job;
    EXPECT_EQ(messages("ERROR"), "") << c.job;
    EXPECT_NEAR(plant().cooling_capacity, capacity, 0.002 * capacity) << c.job;
  }
}

TEST_F(UnitComputation, transfer_computation_compresses_between_two_states) {
  UnitJob job("piston");
  job.set("H", "refrig_cycle_transfer", "TRUE");
  ASSERT_EQ(compute(job), 0);
  EXPECT_EQ(messages("ERROR"), "");
  EXPECT_GT(high().shaft_power, 50);
  // A transfer computation skips the operating limits and must say so, and it must also ask for
  // approval.
  EXPECT_NE(messages("WARNING").find("no operating limits check for transfer computation"), std::string::npos);
  EXPECT_NE(messages("NB").find("Product Manager MUST approve"), std::string::npos);

  // R404A by its fits and by its reference equations: the job names temperatures for both.
  for (const auto& [load, number] : {std::pair(100, 1), {50, 1}, {60, 3}}) {
    Real power[2];
    // Index 0 is R404A and index 1 is R404N, each computed from a fresh job so that nothing
    // carries over between them.
    for (const int i : {0, 1}) {
      UnitJob blend = UnitJob("r134a_heat_pump").set("H", "refrig_cycle_transfer", "TRUE").set("H", "load", load);
      blend.set("H", "number", number);
      blend.set("", "refrigerant_designation", i ? "R404N" : "R404A").set("H", "evaporating_temperature", -10);
      ASSERT_EQ(compute(blend.set("H", "condensing_temperature", 35)), 0);
      EXPECT_EQ(messages("ERROR"), "");
      // Exact equality is meant: the stated temperatures must come through unchanged, or the two
      // powers would belong to different conditions.
      EXPECT_EQ(high().evaporating_temperature, -10);
      EXPECT_EQ(high().condensing_temperature, 35);
      power[i] = high().shaft_power;
    }
    EXPECT_NEAR(power[0], power[1], 0.01 * power[0]) << load;
  }
}
