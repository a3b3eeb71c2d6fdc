/*
 * Runs whole jobs and checks which oil coolers, economizers and rectifiers the units receive. The
 * fixture's helpers build the jobs: screw() gives a single-stage ammonia unit and with_booster()
 * puts a second compressor below it. Results are read in two ways, from the answer text through
 * answer_to and from the shared records of the latest run through low(), high(), plant() and
 * component_definitions.
 */
#include "tests/unit/unit_answer.h"

// What whole units get: oil coolers, economizers and rectifiers of several compressors, of boosters and at part load.

namespace {

using records::component_definitions;

class EquipmentOfUnits : public UnitAnswerTest {
 protected:
  static UnitJob screw(const char* type = "163", const char* length = "H") {
    return UnitJob("ammonia_screw_unit")
        .set("H", "type", type)
        .set("H", "length", length)
        .set("H", "economizer_mode", "0");
  }
  /// A booster below `high`, at -40 and about -10 °C.
  static UnitJob with_booster(UnitJob high, UnitJob booster) {
    // Both jobs arrive by value, so the caller's jobs stay usable for further variants.
    high.set("H", "evaporating_temperature", -10);
    // A booster is prepared like any single compressor, under H, and becomes L in the last
    // setting, after which H would no longer address it. In the joined job it is reached as L.
    booster.set("H", "evaporating_temperature", -40).set("H", "condensing_temperature", -10).set("H", "stage", "L");
    return high.add(booster.compressor());
  }
};

}  // namespace

TEST_F(EquipmentOfUnits, a_fraction_of_a_compressor_has_a_fraction_of_its_oil_coolers) {
  for (const char* oil_cooling : {"2", "3"}) {
    const Answer answer = answer_to(screw().set("H", "number", 1.5).set("H", "oil_cooling_mode", oil_cooling));
    // The sums run over all coolers and all demands in the answer, so it does not matter how the
    // coolers are divided among the compressors.
    EXPECT_GE(answer.sum("computed_oil_cooler", "capacity"), 0.995 * answer.sum("oil_cooling", "capacity"));
    // Half a compressor must count as half a cooler, not be rounded up to 2.
    EXPECT_EQ(answer.sum("computed_oil_cooler", "number"), 1.5);
  }
}

TEST_F(EquipmentOfUnits, a_common_oil_cooler_is_found_whatever_compressor_comes_first) {
  const UnitJob large = screw().set("H", "common_oilcooler", "TRUE"), small = UnitJob(large).set("H", "type", "128");
  const UnitJob piston = UnitJob("piston")
                             .set("H", "common_oilcooler", "TRUE")
                             .set("H", "evaporating_temperature", -30)
                             .set("H", "oil_cooler_select", "1");
  for (const UnitJob& other : {small, piston}) {
    const std::string last = answer_to(UnitJob(large).add(other.compressor())).joined("designation", "XOCS-");
    // Requires something after the bare prefix. Otherwise two answers without any model would
    // count as equal below.
    EXPECT_GT(last.size(), std::string("XOCS-\n").size());
    EXPECT_EQ(answer_to(UnitJob(other).add(large.compressor())).joined("designation", "XOCS-"), last);
  }
}

TEST_F(EquipmentOfUnits, a_booster_with_little_oil_heat_gets_a_small_cooler) {
  for (const char* oil_cooling : {"2", "3"}) {
    const UnitJob booster = screw().set("H", "oil_cooling_mode", oil_cooling).set("H", "suction_line_superheat", 5);
    const Answer answer = answer_to(with_booster(screw("128"), booster));
    EXPECT_EQ(answer.joined("COMPUTATION_ERROR"), "");
    // Makes sure that the booster really has oil heat to remove, so that the model below is not
    // chosen for nothing.
    EXPECT_GT(low().oil_cooler_capacity, 4);
    EXPECT_FALSE(component_definitions.oil_cooler.low.model.blank()) << oil_cooling;
  }
}

TEST_F(EquipmentOfUnits, a_booster_that_needs_its_cooler_at_its_lowest_load_only_gets_one) {
  for (const char* oil_cooling : {"2", "3"}) {
    UnitJob plant = with_booster(screw("151", "M"), screw("233", "L").set("H", "oil_cooling_mode", oil_cooling));
    compute(plant.set("", "refrigerant_designation", "R404A").set("L", "oil_number", "359"));
    // At the computed load there is no oil heat, and the oil may even be warmer than the discharge
    // gas. A choice that looked at this load alone would leave the booster without a cooler.
    EXPECT_EQ(low().oil_cooler_capacity, 0);
    EXPECT_GT(low().oil_inlet_temperature, records::stage_data.cycle.low.discharge_temperature);
    EXPECT_FALSE(component_definitions.oil_cooler.low.model.blank()) << oil_cooling;
  }
}

TEST_F(EquipmentOfUnits, a_high_stage_that_its_low_stage_does_not_fill_is_equipped) {
  const UnitJob piston = UnitJob("piston").set("H", "type", "106");
  // Puts the same small piston booster below any high stage, confirms that this stage is less than
  // 70 % loaded both in the records and in the answer, and returns the names of its coolers for
  // comparison.
  const auto coolers_below = [&piston](const UnitJob& job) {
    const Answer answer = answer_to(with_booster(job, piston));
    EXPECT_LT(high().load, 70);
    // The high stage comes first in the job, so its load is the first of the values.
    EXPECT_LT(answer.values("computed_compressor", "load").front(), 70);
    return answer.joined("designation", "XOCS-");
  };
  const std::string of_one = coolers_below(screw());
  EXPECT_NE(of_one.find("212440"), std::string::npos);
  // Two compressors share the same heat from below and are loaded even less, yet the cooler must
  // stay the same: it may not shrink with the load at hand.
  EXPECT_EQ(coolers_below(screw().set("H", "number", 2)), of_one);
  UnitJob sections = screw();
  // The same two machines again, this time entered as two compressor blocks instead of a number.
  EXPECT_EQ(coolers_below(sections.add(sections.compressor())), of_one);
}

TEST_F(EquipmentOfUnits, the_vessel_of_a_boosters_economizer_takes_the_liquid_of_its_stage) {
  UnitJob booster = screw("202", "L").set("H", "economizer_mode", "1");
  // The interstage cooling is set on the joined job, where the two stages can be addressed
  // separately as H and L.
  compute(with_booster(screw("128"), booster.set("H", "interstage_cooler_approach", 15))
              .set("H", "interstage_cooling_system", "C")
              .set("L", "interstage_cooling_system", "C"));
  const Real flow = records::stage_data.cycle.low.mass_flow;
  // The vessel must be sized for the mass flow of its own stage; the flow of the high stage would
  // not match within 1 %.
  EXPECT_NEAR(records::unit_equipment.economizer.low.flow, flow, 0.01 * flow);
}

TEST_F(EquipmentOfUnits, a_cascade_exchanger_as_evaporator_gets_its_oil_rectifier) {
  UnitJob job("piston");
  // R22 evaporates at -15 °C against another refrigerant that condenses at -10 °C, so the
  // exchanger has 5 K to work with.
  job.set("", "refrigerant_designation", "R22").set("H", "evaporating_temperature", -15);
  job.add(
      "<evaporator>\n<name>ECAS</name>\n<type>714020</type>\n<cascade_exchanger>\n<hot_side>\n"
      "<refrigerant_number>61</refrigerant_number>\n<condensing_temperature>-10</condensing_temperature>\n"
      "</hot_side>\n</cascade_exchanger>\n</evaporator>\n");
  EXPECT_NE(answer_to(job).joined("designation", "EORF"), "");
}

TEST_F(EquipmentOfUnits, the_heat_of_oil_that_a_plate_condenser_cools_counts_at_part_load_too) {
  const UnitJob chiller("plate_chiller_unit");
  // The cut ends before the closing tag, which is why the tag is added again below.
  const auto begin = chiller.text.find("<condenser>"), end = chiller.text.find("</condenser>\n");
  UnitJob job = screw().set("H", "oil_cooler_select", "3");
  job.add(chiller.text.substr(begin, end - begin) + "</condenser>\n");
  for (const int load : {100, 90}) {
    compute(job.set("H", "load", load));
    // With the oil cooled in the condenser, all heat leaves there: cooling capacity plus shaft
    // power. If the oil's part were counted at full load only, the run at 90 would fall short.
    const Real heat = plant().cooling_capacity + plant().shaft_power;
    EXPECT_NEAR(plant().heating_capacity, heat, 0.01 * heat) << load;
  }
}

TEST_F(EquipmentOfUnits, an_oil_cooler_that_was_not_chosen_still_names_its_oil) {
  for (const char* oil_cooling : {"2", "3"}) {
    // At a load of 60 no cooler is preselected, but the answer still has to carry the designation
    // of the oil.
    const Answer answer = answer_to(screw().set("H", "load", 60).set("H", "oil_cooling_mode", oil_cooling));
    EXPECT_TRUE(answer.says("no oil cooler preselected"));
    EXPECT_NE(answer.joined("designation", "M 68"), "") << oil_cooling;
  }
}

TEST_F(EquipmentOfUnits, the_oil_of_a_stage_is_that_behind_the_compressor_not_that_at_its_bearings) {
  const auto refrigerant_share = [](const char* family) {  // only the first of them has its bearings checked
    UnitJob job = screw().set("", "refrigerant_designation", "R22").set("H", "name", family);
    job.set("H", "oil_number", "352").set("H", "evaporating_temperature", 0).set("H", "condensing_temperature", 50);
    const Answer answer = answer_to(job);
    EXPECT_TRUE(answer.says("too much refrigerant in oil")) << family;
    return answer.sum("oil_cooling", "weight_percentage");
  };
  // If the share at the bearings were reported, the family that has them checked would differ from
  // the other.
  EXPECT_NEAR(refrigerant_share("NR1"), refrigerant_share("NR2"), 0.1);
}
