/*
 * Computes whole two-stage and cascade plants from job texts and compares what the run leaves in
 * the shared records. Each test edits a UnitJob, passes it to compute and then reads high(),
 * low(), plant() and messages(), which describe the latest run, so a figure needed for comparison
 * is copied before the next one. The recurring check is the balance between the stages: the heat
 * that the low stage gives off must equal the cooling capacity of the high stage, at full load, at
 * part load and across a cascade exchanger.
 */
#include <optional>

#include "tests/unit/unit_job.h"

// Plants of two stages: their balance, cascades, and boosters that work for another plant.

class TwoStages : public UnitTest {};

TEST_F(TwoStages, two_stages_beat_one_in_the_cold) {
  struct Machine {
    const char *about, *job, *name, *type, *length, *drive, *low_type, *low_length;
  };
  // The single machine and the high stage are the same model, so only the added low stage can
  // explain a better ratio.
  for (const Machine& m : {Machine{"reciprocating", "piston", "KRD", "108", "L", "", "116", "L"},
                           {"screw", "screw", "NRV", "163", "H", "M", "202", "L"}}) {
    UnitJob single(m.job);
    single.set("H", "evaporating_temperature", "-40.0").set("H", "type", m.type).set("H", "length", m.length);
    ASSERT_EQ(compute(single), 0);
    // Copied, because the computation of both stages overwrites the plant record.
    const Real alone = plant().shaft_power_ratio;
    UnitJob both("two_stages");
    both.set("H", "name", m.name).set("H", "type", m.type).set("H", "length", m.length).set("H", "drive", m.drive);
    both.set("L", "name", m.name).set("L", "type", m.low_type).set("L", "length", m.low_length);
    both.set("L", "drive", m.drive);
    ASSERT_EQ(compute(both), 0);
    // A higher ratio is better, and equality is not enough: if one stage alone reaches 2.0, two
    // must exceed 2.06.
    EXPECT_GT(plant().shaft_power_ratio, 1.03 * alone) << m.about;
  }
}

TEST_F(TwoStages, interstage_cooling_decides_how_cold_the_liquid_is) {
  struct Case {
    const char* system;
    // This is compared directly with liquid_subcooling, so a positive value in that record means
    // warmer liquid here.
    Real warmer;  // K, liquid than the intermediate temperature
  };
  // Starts above any capacity so that the first row passes. The rows must stay sorted from the
  // coldest liquid to the warmest, since each is compared with the one before.
  Real last = 1e6f;
  for (const Case& c : {Case{"O", 0}, {"C", 5}, {"I", 48}}) {
    ASSERT_EQ(compute(UnitJob("two_stages").set("H", "interstage_cooling_system", c.system)), 0);
    const auto& cycle = records::stage_data.cycle;
    // With 4 K of tolerance the first two rows overlap (-4 to 4 and 1 to 9). The falling capacity
    // below is what keeps them apart.
    EXPECT_NEAR(low().liquid_subcooling, c.warmer, 4) << c.system;
    EXPECT_NEAR(low().condensing_temperature, high().evaporating_temperature, 0.05) << c.system;
    EXPECT_NEAR(cycle.low.discharge_pressure, cycle.high.suction_pressure, 0.005 * cycle.high.suction_pressure)
        << c.system;
    EXPECT_LT(plant().cooling_capacity, last) << "warmer liquid cools less";
    last = plant().cooling_capacity;
  }
}

TEST_F(TwoStages, a_fixed_intermediate_temperature_is_met_at_part_load) {
  // The job is read first and the fields are set afterwards, so that the text cannot overwrite
  // them; then the unit is computed directly instead of through compute, which would start from a
  // job again.
  const auto compute_fixed = [](Real temperature) {
    read(UnitJob("two_stages"));
    auto& stage = records::stage_data.stage.high;
    stage.balance_by_load = true;
    stage.fixed_intermediate_temperature = temperature;
    return requests::compute_unit(requests::RunMode::server);
  };
  ASSERT_EQ(compute(UnitJob("two_stages")), 0);
  // The level at which the stages balance by themselves. It is copied because both later runs move
  // it.
  const Real free = high().evaporating_temperature;
  const auto& loads = records::unit_results.part_load;
  for (const Real shift : {5.0f, -5.0f}) {
    ASSERT_EQ(compute_fixed(free + shift), 0);
    SCOPED_TRACE(shift);
    EXPECT_EQ(messages("ERROR"), "");
    EXPECT_NEAR(high().evaporating_temperature, free + shift, 0.01);
    EXPECT_NEAR(low().condensing_temperature, free + shift, 0.05);
    // A warmer level gives the high stage more than it needs, a colder one the low stage.
    EXPECT_LT((shift > 0 ? loads.high : loads.low).load, 95);
    // Only one stage is unloaded, the other stays at exactly 100. At +5 K the high stage falls
    // below 95 and the low stage is full; at -5 K the roles change.
    EXPECT_EQ((shift > 0 ? loads.low : loads.high).load, 100);
    const auto& [upper, lower] = plant().stage;
    // Heat must balance at the imposed level too, which is possible only if the part load found
    // for one stage fits the other.
    EXPECT_NEAR(upper.cooling_capacity, lower.heating_capacity, 0.01 * lower.heating_capacity);
  }
}

TEST_F(TwoStages, the_high_stage_follows_the_low_stage_down) {
  // Both start above any result, so the first load passes its comparisons.
  Real last_capacity = 1e6f, last_intermediate = 100;
  for (const int load : {100, 70, 50, 35, 20}) {
    SCOPED_TRACE(load);
    // Only the low stage is given a load; what the high stage does is left to the balance.
    ASSERT_EQ(compute(UnitJob("two_stages").set("L", "load", load)), 0);
    EXPECT_EQ(messages("ERROR"), "");
    EXPECT_NEAR(low().condenser_duty, high().cooling_capacity, 0.005 * high().cooling_capacity);
    EXPECT_LT(plant().cooling_capacity, last_capacity);
    // Equality is allowed because the intermediate temperature can reach its lower end. From there
    // on the high stage can follow only by reducing its load.
    EXPECT_LE(high().evaporating_temperature, last_intermediate);
    last_capacity = plant().cooling_capacity;
    last_intermediate = high().evaporating_temperature;
  }
  // The records still hold the last run, the one with the low stage at 20 %.
  EXPECT_LT(high().load, 90) << "no lower intermediate temperature is left";
}

TEST_F(TwoStages, a_high_stage_that_gives_too_much_runs_for_a_part_of_the_time) {
  struct Case {
    const char *about, *refrigerant, *high, *low;
  };
  for (const Case& c :
       {Case{"a compressor without part load", "R404A", "<name>BITZ</name>\n<type>6F</type>\n",
             "<name>VLN</name>\n<type>16</type>\n<load>50</load>\n"},
        {"of two, one alone is too small", "R22", "<name>DWU</name>\n<type>5</type>\n<number>2</number>\n",
         "<name>VLN</name>\n<type>18</type>\n<number>2</number>\n<load>20</load>\n"},
        {"the second screw's economizer gives more than its load", "R404A",
         "<name>NRV</name>\n<type>85</type>\n<number>2</number>\n<oil_number>359</oil_number>\n"
         "<oil_cooling_mode>2</oil_cooling_mode>\n<economizer_mode>1</economizer_mode>\n",
         "<name>KRA</name>\n<type>336</type>\n<length>B</length>\n<number>2</number>\n<oil_number>359</oil_number>\n"
         "<oil_cooling_mode>2</oil_cooling_mode>\n<load>32</load>\n"}}) {
    SCOPED_TRACE(c.about);
    UnitJob job("two_stages");
    // The whole text is replaced, so nothing of the default job remains. Only the outer
    // temperatures are given, condensing for H and evaporating for L, and the level between them
    // has to come from the balance.
    job.text = "<DRAV1_INPUT>\n<computation_mode>DRAV1_COMPUTATION</computation_mode>\n<refrigerant_designation>" +
               std::string(c.refrigerant) + "</refrigerant_designation>\n<compressor>\n<stage>H</stage>\n" + c.high +
               "<condensing_temperature>30</condensing_temperature>\n</compressor>\n<compressor>\n<stage>L</stage>\n" +
               c.low + "<evaporating_temperature>-35</evaporating_temperature>\n</compressor>\n</DRAV1_INPUT>\n";
    ASSERT_EQ(compute(job), 0);
    EXPECT_EQ(messages("ERROR"), "");
    EXPECT_NE(messages("NB").find("running intermittently"), std::string::npos);
    // Running for part of the time must not loosen the balance: the averaged capacity still has to
    // match the heat from below within 0.5 %.
    EXPECT_NEAR(low().condenser_duty, high().cooling_capacity, 0.005 * high().cooling_capacity);
    EXPECT_NEAR(plant().shaft_power, high().shaft_power + low().shaft_power, 0.01 * plant().shaft_power);
    EXPECT_LT(high().load, 90);
  }
}

TEST_F(TwoStages, balance_where_single_trials_cannot_be_computed) {
  // A small lift leaves the high stage's side load no port pressure; carbon dioxide can't condense at 31 °C.
  UnitJob economizer("screw"), critical("piston");
  economizer.set("H", "type", "133").set("H", "length", "L").set("H", "condensing_temperature", "20.0");
  economizer.set("H", "economizer_mode", "1").set("H", "side_load_capacity", 5);
  // The low compressor is edited inside a two-stage job and only its block is taken over, which
  // turns the single-stage job into a plant of two.
  economizer.add(
      UnitJob("two_stages").set("L", "type", "112").set("L", "evaporating_temperature", -20).compressor("L"));
  critical.set("H", "condensing_temperature", "32.0").set("H", "type", "108").set("H", "length", "S");
  critical.add(UnitJob("cascade").set("L", "number", 4).set("L", "cascade-comp-model", "2").compressor("L"));
  for (const UnitJob& job : {economizer, critical}) {
    SCOPED_TRACE(job.text);
    // Trials that fail on the way to the balance must surface neither as a status nor as an error
    // message.
    ASSERT_EQ(compute(job), 0);
    EXPECT_EQ(messages("ERROR"), "");
    EXPECT_NEAR(low().condenser_duty, high().cooling_capacity, 0.005 * high().cooling_capacity);
  }
}

TEST_F(TwoStages, follow_the_brine_evenly) {
  UnitJob job("screw");
  job.set("H", "economizer_mode", "2").add(UnitJob("two_stages").set("L", "type", "116").compressor("L"));
  const UnitJob chiller("chiller_unit");
  // Cuts out the evaporator block, which relies on the condenser block following it in the chiller
  // job.
  const auto begin = chiller.text.find("<evaporator>\n"), end = chiller.text.find("<condenser>\n");
  job.add(chiller.text.substr(begin, end - begin)).set("evaporator", "type", "613640");
  job.set("evaporator", "refrigerant_number", "251");
  std::optional<Real> last;
  for (int i = 0; i < 12; ++i) {
    // Twelve inlets from -15 to -12.8 °C, each with an outlet 4 K lower.
    const Real inlet = -15 + 0.2f * Real(i);
    SCOPED_TRACE(inlet);
    ASSERT_EQ(
        compute(job.set("evaporator", "inlet_temperature", inlet).set("evaporator", "outlet_temperature", inlet - 4)),
        0);
    ASSERT_EQ(messages("ERROR"), "");
    // The first round has no predecessor and compares with itself divided by 1.008, which passes.
    // After that each step of 0.2 K must add 0.4 to 1.2 %, so a balance that stops too early shows
    // up as an uneven step.
    EXPECT_NEAR(plant().cooling_capacity / last.value_or(plant().cooling_capacity / 1.008f), 1.008, 0.004);
    last = plant().cooling_capacity;
  }
}

TEST_F(TwoStages, cascade_balances_at_its_exchanger) {
  ASSERT_EQ(compute(UnitJob("cascade")), 0);
  const auto& exchanger = records::unit_definition.cascade.interstage;
  EXPECT_EQ(messages("ERROR") + messages("WARNING"), "");
  EXPECT_EQ(plant().unit_name, "DUVR cascade unit");
  EXPECT_EQ(records::refrigerant_selection.code, 21) << "the plant's own refrigerant is back";
  // The medium slot is shared state like the refrigerant code above, and a run over two
  // refrigerants must put both back.
  EXPECT_EQ(records::medium_slots.current_slot, 1);
  EXPECT_NEAR(high().cooling_capacity, low().condenser_duty, 0.005 * high().cooling_capacity);
  EXPECT_NEAR(exchanger.capacity, high().cooling_capacity, 0.01 * high().cooling_capacity);
  // Unlike the two-stage plants, where both temperatures agree within 0.05 K, the exchanger needs
  // a difference to transfer heat.
  EXPECT_GT(low().condensing_temperature, high().evaporating_temperature + 3);
  EXPECT_NEAR(low().condensing_temperature, exchanger.condensing_temperature, 0.1);
  EXPECT_NEAR(records::stage_data.cycle.low.discharge_pressure, 29.5e5, 1.5e5) << "carbon dioxide at -6 °C";

  compute(UnitJob("cascade").set("interstage_cooler", "type", "272020"));
  EXPECT_NE(messages("ERROR").find("too small"), std::string::npos);
}

TEST_F(TwoStages, cascade_evaporator_boils_the_refrigerant_of_the_low_stage) {
  const UnitJob chiller("chiller_unit");
  const auto begin = chiller.text.find("<evaporator>\n"), end = chiller.text.find("<condenser>\n");
  UnitJob job("cascade");
  job.add(chiller.text.substr(begin, end - begin))
      .set("evaporator", "name", "EFLH")
      .set("evaporator", "type", "613640");
  job.set("evaporator", "concentration_percentage", 55);
  job.set("evaporator", "inlet_temperature", -30).set("evaporator", "outlet_temperature", -34);
  ASSERT_EQ(compute(job), 0);
  EXPECT_EQ(messages("ERROR"), "");
  const auto& evaporator = records::unit_equipment.evaporator;
  EXPECT_NEAR(evaporator.capacity, plant().cooling_capacity, 0.01 * evaporator.capacity);
  // The flow reveals the refrigerant: for the same capacity it depends on the heat of evaporation,
  // so computing with the high stage's refrigerant would miss the low stage's mass flow.
  EXPECT_NEAR(evaporator.refrigerant_flow, records::stage_data.cycle.low.mass_flow, 0.1 * evaporator.refrigerant_flow);
}

TEST_F(TwoStages, booster_takes_its_liquid_as_the_job_gives_it) {
  const auto booster = [](const char* liquid) {
    UnitJob job("piston");
    job.set("H", "evaporating_temperature", "-40.0").set("H", "condensing_temperature", "-10.0");
    job.set("H", "condenser_subcooling", liquid);
    // The eight characters of "<stage>H" become "<stage>L". This comes last because the settings
    // above address the block as H.
    job.text.replace(job.text.find("<stage>H"), 8, "<stage>L");
    return job;
  };
  ASSERT_EQ(compute(booster("0.0")), 0);
  EXPECT_EQ(messages("ERROR"), "");
  EXPECT_EQ(low().liquid_subcooling, 0);
  const Real saturated = plant().cooling_capacity;
  EXPECT_NEAR(plant().heating_capacity, low().condenser_duty, 0.01);
  // The sign counts upwards: 5 means liquid warmer than saturated and must cost over 1 % of the
  // capacity, -5 means colder liquid and must gain over 1 %.
  ASSERT_EQ(compute(booster("5.0")), 0);
  EXPECT_LT(plant().cooling_capacity, 0.99 * saturated) << "5 K warmer";
  ASSERT_EQ(compute(booster("-5.0")), 0);
  EXPECT_GT(plant().cooling_capacity, 1.01 * saturated) << "cooled by the plant";
  EXPECT_NE(messages("NB").find("external liquid subcoling presumed"), std::string::npos);
}
