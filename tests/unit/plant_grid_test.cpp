/*
 * Computes a table of refrigeration plants on a grid of evaporating and condensing temperatures
 * and holds the results against physics instead of stored numbers. A table row becomes a job text,
 * the job is computed for one point at a time, and the results are read from global records before
 * the next run replaces them. Each point is checked by itself for its heat balance and efficiency.
 * The points of one condensing temperature are also collected in a row, so that a jump between
 * neighbours shows.
 */
#include <cmath>
#include <vector>

#include "models/type_codes.h"
#include "tests/unit/unit_job.h"

// Every plant, over the range that it is built for: energy balances, the efficiency is that of a good machine, and
// neighbouring points belong together.

namespace {

using records::Stage;

// Rows of the table are filled by position, so one that sets bend has to spell out economizer too,
// as in "0", 0.04f. The widths of the two ranges must be multiples of 2.5 K and 5 K, or the grid
// stops short of their warm ends.
struct Plant {
  const char* about;
  const char* job;
  const char* refrigerant;
  const char *name, *type, *length, *drive;  // of the only or the high stage
  Real coldest, warmest;                     // °C, evaporating
  Real cool, hot;                            // °C, condensing
  const char* economizer = "0";
  Real bend = 0.02f;  // more where a compressor changes to another of its ports
};

constexpr Plant plants[] = {
    {"ammonia, reciprocating", "piston", "R717", "KRD", "108", "S", "", -25, 5, 25, 40},
    {"R22, reciprocating", "piston", "R22", "KRD", "108", "L", "", -30, 5, 30, 40},
    {"R134a, reciprocating", "piston", "R134A", "KRD", "108", "S", "", -15, 10, 30, 50},
    {"R404A, small machine", "piston", "R404A", "VLN", "26", "", "", -30, -5, 25, 35},
    {"ammonia, small machine", "piston", "R717", "DWU", "5", "", "", -20, 5, 25, 40},
    {"ammonia heat pump", "piston", "R717", "GZE", "104", "S", "", 10, 25, 55, 70},
    {"ammonia screw", "screw", "R717", "NRV", "163", "H", "M", -25, 5, 25, 40},
    {"ammonia screw with economizer", "screw", "R717", "NRV", "163", "H", "M", -30, 0, 25, 40, "2"},
    {"ammonia screw with economizer vessel", "screw", "R717", "NRV", "128", "H", "M", -30, 0, 25, 40, "1"},
    {"R22 screw", "screw", "R22", "NRV", "202", "L", "M", -20, 5, 25, 40},
    {"R134a screw", "screw", "R134A", "NRV", "85", "", "M", -5, 10, 30, 40, "0", 0.04f},
    {"large ammonia screw", "screw", "R717", "KRA", "336", "H", "M", -25, 5, 25, 40, "0", 0.04f},
    {"two stages, reciprocating", "two_stages", "R717", "KRD", "108", "L", "", -50, -30, 25, 40},
    {"both stages in one machine", "piston", "R717", "TKRD", "116", "L", "", -50, -30, 25, 40},
    {"cascade with carbon dioxide", "cascade", "R717", "NRV", "163", "H", "M", -50, -40, 25, 40},
};

struct Point {
  Real capacity, power, cop;
};

class PlantGrid : public UnitTest {
 protected:
  static UnitJob job_of(const Plant& p) {
    UnitJob job(p.job);
    job.set("", "refrigerant_designation", p.refrigerant);
    job.set("H", "name", p.name).set("H", "type", p.type).set("H", "length", p.length).set("H", "drive", p.drive);
    job.set("H", "economizer_mode", p.economizer).set("H", "economizer_approach", "5.0");
    return job;
  }

  /// Heat that leaves the stage elsewhere than in the condenser: cylinder heads, and oil that water cools.
  static Real heat_lost(Stage stage) {
    const auto& s = records::stage_data.stage[stage];
    const auto& cycle = records::stage_data.cycle[stage];
    const bool screw = records::component_definitions.compressor[stage].is_screw();
    if (screw) return 0;  // the oil of these plants gives its heat to boiling refrigerant
    const Real suction_enthalpy = s.compressor_type_code == models::type::tkrd_108
                                      ? records::stage_data.cycle.low.suction_enthalpy
                                      : cycle.suction_enthalpy;
    // Shaft power that the gas does not carry away is lost: of 100 kW, a flow of 0.5 kg/s that
    // gains 180 kJ/kg takes 90 kW and leaves 10 kW.
    return s.shaft_power - cycle.mass_flow * (cycle.discharge_enthalpy - suction_enthalpy);
  }

  // The result goes out through point because ASSERT needs a function that returns void. A failed
  // ASSERT leaves only this function, so the caller has to ask for it before using the point.
  void check(const Plant& p, UnitJob& job, bool two_stages, Real te, Real tc, Point& point) {
    SCOPED_TRACE(std::string(p.about) + " at " + std::to_string(te) + " / " + std::to_string(tc));
    ASSERT_EQ(compute(job.set(two_stages ? "L" : "H", "evaporating_temperature", te)), 0);
    ASSERT_EQ(messages("ERROR"), "");
    point = {plant().cooling_capacity, plant().shaft_power, plant().shaft_power_ratio};

    const bool compound = records::component_definitions.compressor.high.is_compound();
    // For a compound machine the loss is the remainder of the balance itself, so there the two
    // bounds on the loss do the checking.
    const Real lost = compound ? point.capacity + point.power - plant().heating_capacity
                               : heat_lost(Stage::high) + (two_stages ? heat_lost(Stage::low) : 0);
    EXPECT_NEAR(plant().heating_capacity, point.capacity + point.power - lost, 0.01 * plant().heating_capacity);
    EXPECT_GE(lost, -0.005 * plant().heating_capacity) << "cylinder heads are no heaters";
    EXPECT_LT(lost, 0.35 * point.power) << "most of the power ends in the gas";
    if (two_stages) {
      EXPECT_NEAR(high().cooling_capacity, low().condenser_duty, 0.005 * high().cooling_capacity);
    }
    // At -10 / 35 °C this is 263.15 / 45 = 5.85, so the ratio has to lie between 2.63 and 4.39.
    const Real carnot = (te + 273.15f) / (tc - te);
    EXPECT_GT(point.cop, 0.45 * carnot);
    EXPECT_LT(point.cop, 0.75 * carnot);
  }
};

/// How far the middle of three neighbours lies from the curve through the other two.
double bend(Real before, Real here, Real after) {
  // Zero when the values grow by a constant factor, as 100, 110, 121 do. A middle value that is 1
  // % off gives about 0.02, the usual limit of a plant. The values must be positive.
  return std::abs(std::log(double(before) * after / (double(here) * here)));
}

}  // namespace

TEST_F(PlantGrid, balances_everywhere_and_changes_smoothly) {
  constexpr Real step = 2.5f;  // K
  for (const Plant& p : plants) {
    UnitJob job = job_of(p);
    const bool two_stages = job.text.find("<stage>L") != std::string::npos;
    for (Real tc = p.cool; tc <= p.hot; tc += 5) {
      job.set("H", "condensing_temperature", tc);
      std::vector<Point> row;
      for (Real te = p.coldest; te <= p.warmest; te += step) {
        check(p, job, two_stages, te, tc, row.emplace_back());
        if (HasFatalFailure()) return;
      }
      // Adding to i, instead of subtracting from the unsigned size, keeps rows of fewer than three
      // points out of the loop.
      for (std::size_t i = 1; i + 1 < row.size(); ++i) {
        const Point &a = row[i - 1], &b = row[i], &c = row[i + 1];
        const auto where = [&] {
          return std::string(p.about) + " at " + std::to_string(p.coldest + Real(i) * step) + " / " +
                 std::to_string(tc);
        };
        // Capacity has to rise with the evaporating temperature. Power may rise or fall and only
        // has to do so smoothly.
        EXPECT_GT(c.capacity, b.capacity) << where();
        EXPECT_LT(bend(a.capacity, b.capacity, c.capacity), p.bend) << where();
        EXPECT_LT(bend(a.power, b.power, c.power), p.bend) << where();
      }
    }
  }
}
