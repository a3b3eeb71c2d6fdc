#include <cmath>

#include "models/type_codes.h"
#include "screw/limits/limits_common.h"
#include "screw/rating/second_brand.h"
#include "tests/screw/screw_stage.h"
#include "tests/slot_messages.h"

// Every screw compressor that the system rates itself, on every refrigerant that it has curves for.

namespace {

/// Whether its curves stand in this program. The second brand's do not, and nobody has any for the 250.
bool has_curves(Int type_code) {
  constexpr Int without = 27;
  return models::compressor_kind(type_code) == records::CompressorKind::screw && !screw::is_second_brand(type_code) &&
         type_code != without;
}

class ScrewFamilies : public ScrewStage {
 protected:
  void run_on(std::string_view refrigerant) {
    records::refrigerant_selection.designation = refrigerant;
    records::refrigerant_selection.code = refrigerant == "717"  ? 21
                                          : refrigerant == "22" ? 6
                                          : refrigerant == "12" ? 2
                                                                : 14;
  }
  /// Rates the stage as it was given, at another point.
  Status rate_at(Real te, Real tc) {
    stage = given;
    stage.evaporating_temperature = te;
    stage.condensing_temperature = tc;
    return rate();
  }
  /// Calls `check` with the name of each compressor and refrigerant, when the stage holds them.
  template <class Check>
  void for_each_compressor(Check check) {
    for (const auto& row : models::model_rows()) {
      if (!has_curves(row.type_code)) continue;
      models::for_each_word(row.models, [&](std::string_view model) {
        models::for_each_word(row.high_stage_refrigerants, [&](std::string_view refrigerant) {
          SetUp();
          run_on(refrigerant);
          choose(row.family_code, model, has_converter(row.type_code) ? "R" : "M");
          given = stage;
          if (is_refused()) {
            EXPECT_EQ(rate(), 3);
            EXPECT_TRUE(high_stage_messages.has(message::stage::wrong_refrigerant));
            return;
          }
          check(std::string(row.family_code) + " " + std::string(model) + " R" + std::string(refrigerant));
        });
      });
    }
  }
  /// KRA with long rotors have no oil flow for R12.
  bool is_refused() const {
    constexpr std::string_view refused[] = {"236B", "336M", "336B", "436M", "436B", "536B"};
    const std::string model = compressor.model_number.str() + compressor.length_letter.str();
    return records::refrigerant_selection.code == 2 && std::ranges::count(refused, model) > 0;
  }
  /// The rated stage is one that the limit check knows, whatever it says of the point.
  void expect_limits() const {
    const auto point = models::operating_point(compressor, stage, cycle, {}, models::Arrangement::cooled_outside,
                                               records::Stage::high);
    const auto found = screw::check_limits(point);
    // The shortest and the longest converter machines have no limit sheets.
    const bool has_sheet = !has_converter(given.compressor_type_code) ||
                           (compressor.length_letter != "S" && compressor.length_letter != "E");
    EXPECT_EQ(found.limit == models::Limit::unknown_compressor, !has_sheet);
    EXPECT_NE(found.limit, models::Limit::unknown_refrigerant) << "its refrigerant has limits";
  }
  static bool has_converter(Int type_code) { return models::type::is_converter_screw(type_code); }

  records::StageRecord given;
};

}  // namespace

TEST_F(ScrewFamilies, are_plausible_machines_in_balance) {
  struct Point {
    const char* about;
    Real te, tc;
  };
  constexpr Point points[] = {
      {"cold store", -30, 35}, {"water chilling", 0, 40}, {"heat pump", 15, 55}, {"booster", -40, -10}};
  int rated = 0;
  for_each_compressor([&](const std::string& name) {
    for (const auto& point : points) {
      SCOPED_TRACE(name + ", " + point.about);
      ASSERT_EQ(rate_at(point.te, point.tc), 0) << errors();
      ++rated;
      EXPECT_GT(cycle.volumetric_efficiency, 0.4);
      EXPECT_LT(cycle.volumetric_efficiency, 1);
      EXPECT_GT(cycle.isentropic_efficiency, 0.4);
      EXPECT_LT(cycle.isentropic_efficiency, 0.9);
      // What the gas takes to the condenser and the oil to its cooler has come in as cold and as power.
      const double gas = (cycle.discharge_enthalpy - cycle.liquid_enthalpy) * cycle.total_flow;
      const double in = stage.cooling_capacity + stage.shaft_power;
      EXPECT_NEAR(gas + stage.oil_cooler_capacity, in, 0.005 * in);
      EXPECT_NEAR(cycle.mass_flow, cycle.volumetric_efficiency * cycle.swept_volume_flow / cycle.suction_volume,
                  0.005 * cycle.mass_flow);
      expect_limits();
    }
  });
  EXPECT_EQ(rated, 4 * 136);
}

TEST_F(ScrewFamilies, change_smoothly_with_the_temperatures) {
  constexpr Real step = 0.25f;
  Real last = 0;
  Int last_port = 0;
  const auto expect_growth = [&](Real value, const std::string& where) {
    // Where another port becomes the better one, its smaller flow may cost half a per cent of both.
    const double least = stage.port_number == last_port ? 1 : 0.995;
    if (last > 0) {
      EXPECT_GT(value, least * last) << where;
      EXPECT_LT(value, 1.02 * last) << where;
    }
    last = value;
    last_port = stage.port_number;
  };
  for_each_compressor([&](const std::string& name) {
    last = 0;
    for (Real te = -35; te <= 10; te += step) {
      ASSERT_EQ(rate_at(te, 35), 0) << name << ' ' << te << errors();
      expect_growth(stage.cooling_capacity, name + ", evaporating at " + std::to_string(te));
    }
    last = 0;
    for (Real tc = 20; tc <= 55; tc += step) {
      ASSERT_EQ(rate_at(-10, tc), 0) << name << ' ' << tc << errors();
      expect_growth(stage.shaft_power, name + ", condensing at " + std::to_string(tc));
    }
    last = 0;
    for (Real tc = -30; tc <= 20; tc += 1) {
      ASSERT_EQ(rate_at(-45, tc), 0) << name << ' ' << tc << errors();
      EXPECT_GT(stage.shaft_power, last) << name << ", a booster condensing at " << tc;
      last = stage.shaft_power;
    }
  });
}
