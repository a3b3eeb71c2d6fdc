#include "exchanger/single_phase/single_phase_engine.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <iterator>
#include <limits>
#include <random>
#include <string>
#include <vector>

#include "exchanger/catalogue/model_loading.h"
#include "exchanger/run_state.h"
#include "records/instances.h"
#include "records/message_register.h"
#include "records/refrigerant_selection.h"
#include "refrig/common/fluid_slots.h"
#include "refrig/properties/saturation_sides.h"

using namespace exchanger;
using records::MessageKind;
using records::SinglePhaseDuty;

namespace {

constexpr int cooled_side = 0, heated_side = 1;

namespace flow_kind = records::flow_kind;

constexpr Int water = 200, glycol = 202, salt_brine = 205, oil = 353;

void load(Position position, std::string_view type, std::string_view model) {
  Text<20> class_code;
  LoadFailure detail;
  Status status = -1;
  load_model(position, type, model, class_code, detail, status);
  ASSERT_EQ(status, 0) << type << " " << model;
}

/// Heat that a side gives or takes, kW.
double heat_of(const SinglePhaseDuty& duty, int side) {
  const double mass_flow = duty.flow[side] * (duty.flow_kind[side] == flow_kind::volume ? duty.density[side] : 1);
  return mass_flow * duty.heat_capacity[side] * std::abs(duty.inlet_temperature[side] - duty.outlet_temperature[side]);
}

/// What every rating must fulfil: both sides exchange the same heat, and the surface can transfer it.
void check_balance(const SinglePhaseDuty& duty, Position position) {
  const double surface = records::exchanger_results.geometry[result_index(position)].transfer_area;
  const double transferred = duty.overall_k * surface * duty.mean_temperature_difference / 1000;
  EXPECT_NEAR(heat_of(duty, 0), duty.capacity, 0.005 * duty.capacity);
  EXPECT_NEAR(heat_of(duty, 1), duty.capacity, 0.005 * duty.capacity);
  EXPECT_NEAR(transferred, duty.capacity, 0.005 * duty.capacity);
}

class SinglePhaseEngine : public testing::Test {
 protected:
  void SetUp() override {
    records::reset_records();
    forget_run_state();
    records::poller_state.data_path = DATA_FOLDER "/";
  }

  Status rate(Position position, SinglePhaseDuty& duty) {
    Status status = -1;
    rate_single_phase_exchanger(position, duty, verdict, status);
    return status;
  }

  static SinglePhaseDuty oil_cooler_duty() {
    SinglePhaseDuty duty;
    duty.number = 1;
    duty.tube_side = 2;
    duty.medium[cooled_side] = oil;
    duty.medium[heated_side] = water;
    duty.companion_value[cooled_side] = 100;
    duty.fouling[heated_side] = 0.0002f;
    duty.flow_kind[cooled_side] = duty.flow_kind[heated_side] = flow_kind::volume;
    duty.flow[cooled_side] = 1.736e-3f;
    duty.inlet_temperature[cooled_side] = 70.7f;
    duty.inlet_temperature[heated_side] = 25;
    duty.outlet_temperature[heated_side] = 30;
    return duty;
  }

  SideVerdict verdict[2] = {};
};

TEST_F(SinglePhaseEngine, OilCoolerMeetsItsHandComputation) {
  load(Position::high_oil_cooler, "XOCS", "212440");
  SinglePhaseDuty duty = oil_cooler_duty();
  ASSERT_EQ(rate(Position::high_oil_cooler, duty), 0);
  check_balance(duty, Position::high_oil_cooler);
  const struct {
    const char* about;
    double found, expected;
  } values[] = {
      {"capacity kW", duty.capacity, 67.7},
      {"overall coefficient", duty.overall_k, 271},
      {"coefficient of the oil", duty.film_coefficient[cooled_side], 336},
      {"coefficient of the water", duty.film_coefficient[heated_side], 5480},
      {"mean temperature difference K", duty.mean_temperature_difference, 31},
      {"oil outlet °C", duty.outlet_temperature[cooled_side], 48.8},
      {"water flow l/s", 1000 * duty.flow[heated_side], 3.25},
      {"water velocity m/s", duty.velocity[heated_side], 1.18},
      {"Reynolds number of the oil", duty.reynolds[cooled_side], 390},
      {"pressure drop of the oil m", duty.pressure_drop[cooled_side], 2.0},
  };
  for (const auto& value : values) EXPECT_NEAR(value.found, value.expected, 0.035 * value.expected) << value.about;
  EXPECT_EQ(verdict[cooled_side], SideVerdict::fine);
  EXPECT_EQ(verdict[heated_side], SideVerdict::fine);
  for (Int warning = 1; warning <= 60; ++warning)
    EXPECT_FALSE(
        records::message_is_set(records::message_slot::high_stage_oil_cooler_by_water, MessageKind::warning, warning))
        << warning;
}

TEST_F(SinglePhaseEngine, EveryUnknownLeadsToTheSameSolution) {
  load(Position::high_oil_cooler, "XOCS", "212440");
  SinglePhaseDuty solution = oil_cooler_duty();
  ASSERT_EQ(rate(Position::high_oil_cooler, solution), 0);

  enum Quantity { flow, inlet, outlet };
  const auto clear = [](SinglePhaseDuty& duty, int side, Quantity quantity) {
    (quantity == flow ? duty.flow : quantity == inlet ? duty.inlet_temperature : duty.outlet_temperature)[side] = 0;
  };
  for (const Quantity first : {flow, inlet, outlet}) {
    for (const Quantity second : {flow, inlet, outlet}) {
      if (first == flow && second == flow) continue;
      SCOPED_TRACE(std::to_string(first) + std::to_string(second));
      SinglePhaseDuty duty = solution;
      clear(duty, 0, first);
      clear(duty, 1, second);
      ASSERT_EQ(rate(Position::high_oil_cooler, duty), 0);
      check_balance(duty, Position::high_oil_cooler);
      for (int side = 0; side < 2; ++side) {
        EXPECT_NEAR(duty.flow[side], solution.flow[side], 0.03 * solution.flow[side]);
        EXPECT_NEAR(duty.inlet_temperature[side], solution.inlet_temperature[side], 1);
        EXPECT_NEAR(duty.outlet_temperature[side], solution.outlet_temperature[side], 1);
      }
    }
  }
}

TEST_F(SinglePhaseEngine, WaterLeavesColderThanTheOilEnters) {
  load(Position::high_oil_cooler, "XOCS", "212440");
  for (const Real asked : {70.65f, 70.7f, 75.0f}) {
    SinglePhaseDuty duty = oil_cooler_duty();
    duty.outlet_temperature[heated_side] = asked;
    ASSERT_EQ(rate(Position::high_oil_cooler, duty), 0) << asked;
    EXPECT_NEAR(duty.outlet_temperature[heated_side], 70.6, 0.001) << asked;
  }
}

/// Oil coolers, subcoolers, superheaters and desuperheaters of the catalogue with the fluids that they are built for.
TEST_F(SinglePhaseEngine, CatalogueAndFluidsFitTogether) {
  struct Series {
    Position position;
    std::string_view type;
    std::vector<std::string_view> models;  // by growing surface
  };
  const Series series[] = {
      {Position::subcooler, "XSUB", {"161260", "211840", "272440", "322440", "413040"}},
      {Position::high_superheater, "XSUP", {"161810", "212410", "322410", "413010", "513610"}},
      {Position::desuperheater, "XDSH", {"161840", "211840", "272440", "322440", "413040"}},
  };
  const struct {
    Int code;
    Real condensing_pressure, evaporating_pressure;  // Pa at 35 and -10 °C
  } refrigerants[] = {{21, 1350000, 291000}, {14, 887000, 201000}, {61, 1610000, 436000}};
  for (const auto& refrigerant : refrigerants) {
    records::refrigerant_selection.code = refrigerant.code;
    for (const Int slot : {2, 1}) {
      Status status;
      records::medium_slots.current_slot = slot;
      refrig::set_up_fluid(refrigerant.code, status);
      ASSERT_EQ(status, 0);
    }
    for (const Int secondary : {water, glycol, salt_brine}) {
      for (const Series& s : series) {
        const bool superheater = s.position == Position::high_superheater;
        SinglePhaseDuty duty;
        duty.number = 1;
        duty.tube_side = 2;
        duty.flow_kind[cooled_side] = duty.flow_kind[heated_side] = flow_kind::mass;
        duty.medium[cooled_side] = refrigerant.code + 100;
        duty.reference_temperature[cooled_side] = 35;
        duty.companion_value[cooled_side] = refrigerant.condensing_pressure;
        duty.flow[cooled_side] = 0.4f;
        duty.inlet_temperature[cooled_side] = s.position == Position::desuperheater ? 85 : 33;
        duty.medium[heated_side] = superheater ? duty.medium[cooled_side] : secondary;
        duty.companion_value[heated_side] = superheater          ? refrigerant.evaporating_pressure
                                            : secondary == water ? 0
                                                                 : 30;
        duty.reference_temperature[heated_side] = superheater ? -10 : 0;
        duty.flow[heated_side] = superheater ? 0.4f : 1.5f;
        duty.inlet_temperature[heated_side] = superheater ? -9.5f : 15;
        Real last_outlet = duty.inlet_temperature[cooled_side];
        for (const auto model : s.models) {
          SCOPED_TRACE(std::string(s.type) + std::string(model) + " R" + std::to_string(refrigerant.code) + " medium " +
                       std::to_string(secondary));
          load(s.position, s.type, model);
          SinglePhaseDuty rated = duty;
          ASSERT_EQ(rate(s.position, rated), 0);
          check_balance(rated, s.position);
          // A larger surface cools more; only where the flow in its wider tubes turns laminar it gains nothing.
          EXPECT_LT(rated.outlet_temperature[cooled_side], last_outlet + 0.5);
          EXPECT_GT(rated.outlet_temperature[cooled_side], rated.inlet_temperature[heated_side]);
          EXPECT_LT(rated.pass_count, 15);
          last_outlet = rated.outlet_temperature[cooled_side];
        }
      }
    }
  }
}

TEST_F(SinglePhaseEngine, DutiesThatCannotBeAreNamed) {
  struct Case {
    const char* about;
    void (*change)(SinglePhaseDuty&);
    Status status;
    Int error;
  };
  constexpr Real nan = std::numeric_limits<Real>::quiet_NaN();
  const Case cases[] = {
      {"nothing to be found on side 1", [](SinglePhaseDuty& d) { d.outlet_temperature[cooled_side] = 50; }, 1, 15},
      {"two unknowns on side 1", [](SinglePhaseDuty& d) { d.inlet_temperature[cooled_side] = 0; }, 1, 15},
      {"no flow at all", [](SinglePhaseDuty& d) { d.flow[cooled_side] = 0, d.outlet_temperature[cooled_side] = 50; }, 1,
       15},
      {"water gets colder", [](SinglePhaseDuty& d) { d.outlet_temperature[heated_side] = 20; }, 1, 15},
      {"unknown flow kind", [](SinglePhaseDuty& d) { d.flow_kind[heated_side] = 3; }, 1, 15},
      {"no number", [](SinglePhaseDuty& d) { d.inlet_temperature[cooled_side] = nan; }, 1, 15},
      {"no number as flow", [](SinglePhaseDuty& d) { d.flow[cooled_side] = nan; }, 1, 15},
      {"no tube side", [](SinglePhaseDuty& d) { d.tube_side = 0; }, 5, 19},
      {"medium without data", [](SinglePhaseDuty& d) { d.medium[heated_side] = 250; }, 4, 18},
      {"stated medium without properties", [](SinglePhaseDuty& d) { d.medium[heated_side] = 999; }, 4, 18},
      {"oil without data", [](SinglePhaseDuty& d) { d.medium[cooled_side] = 345; }, 11, 22},
      {"water colder than ice",
       [](SinglePhaseDuty& d) { d.inlet_temperature[heated_side] = -30, d.outlet_temperature[heated_side] = -20; }, 4,
       18},
  };
  load(Position::high_oil_cooler, "XOCS", "212440");
  for (const Case& c : cases) {
    records::clear_messages(records::ClearOperation::whole_register, 0, 0, 0);
    SinglePhaseDuty duty = oil_cooler_duty();
    c.change(duty);
    EXPECT_EQ(rate(Position::high_oil_cooler, duty), c.status) << c.about;
    EXPECT_TRUE(
        records::message_is_set(records::message_slot::high_stage_oil_cooler_by_water, MessageKind::error, c.error))
        << c.about;
    EXPECT_EQ(duty.capacity, 0) << c.about;
  }

  SinglePhaseDuty duty = oil_cooler_duty();
  EXPECT_EQ(rate(Position::evaporator, duty), 1) << "not a position of this engine";
  load(Position::high_oil_cooler, "EFLA", "212040");
  EXPECT_EQ(rate(Position::high_oil_cooler, duty), 2) << "an evaporator";
}

/// Whatever a job asks for, the engine ends, and what it calls rated is balanced.
TEST_F(SinglePhaseEngine, AnyDutyEndsBalancedOrRefused) {
  constexpr Int media[] = {200, 201, 202, 205, 208, 251, 353, 358, 400, 121, 114, 106, 999, 0, -7, 777};
  constexpr Real odd_values[] = {0, -1, NAN, INFINITY, 1e30f, -1e30f, 1e-30f};
  constexpr Status answers[] = {0, 1, 3, 4, 5, 6, 7, 11, 12, 99};
  std::mt19937 random(7);
  const auto between = [&random](double low, double high) {
    return Real(std::uniform_real_distribution<double>(low, high)(random));
  };
  load(Position::subcooler, "XSUB", "272440");
  int balanced = 0;
  for (int draw = 0; draw < 5000; ++draw) {
    SinglePhaseDuty duty;
    duty.number = 1;
    duty.tube_side = 1 + Int(random() % 2);
    for (int side = 0; side < 2; ++side) {
      duty.medium[side] = media[random() % std::size(media)];
      duty.flow_kind[side] = flow_kind::volume + Int(random() % 2);
      duty.flow[side] = duty.flow_kind[side] == flow_kind::volume ? between(1e-5, 0.02) : between(0.01, 20);
      duty.reference_temperature[side] = between(-30, 40);
      duty.companion_value[side] = duty.medium[side] == 353 ? 100 : between(0, 50);
      duty.density[side] = between(1, 1200);
      duty.heat_capacity[side] = between(0.5, 4.2);
      duty.viscosity[side] = between(1e-5, 0.1);
      duty.conductivity[side] = between(0.02, 0.6);
    }
    duty.inlet_temperature[cooled_side] = between(20, 120);
    duty.outlet_temperature[cooled_side] = between(0, 90);
    duty.inlet_temperature[heated_side] = between(-20, 30);
    duty.outlet_temperature[heated_side] = between(-10, 60);
    for (int side = 0; side < 2; ++side) {
      Real* quantities[] = {&duty.flow[side], &duty.inlet_temperature[side], &duty.outlet_temperature[side]};
      *quantities[random() % 3] = 0;
    }
    if (draw % 8 == 0) {
      Real* inputs[] = {
          &duty.flow[cooled_side],     &duty.inlet_temperature[heated_side], &duty.reference_temperature[cooled_side],
          &duty.fouling[cooled_side],  &duty.companion_value[heated_side],   &duty.density[cooled_side],
          &duty.viscosity[heated_side]};
      *inputs[random() % std::size(inputs)] = odd_values[random() % std::size(odd_values)];
    }
    SCOPED_TRACE(draw);
    const Status status = rate(Position::subcooler, duty);
    ASSERT_NE(std::ranges::find(answers, status), std::end(answers)) << status;
    if (status != 0 || duty.capacity < 0.1f) continue;
    check_balance(duty, Position::subcooler);
    ++balanced;
  }
  EXPECT_GT(balanced, 1000);
}

/// Hot R404A around tubes with a slow liquid, whose coefficient depends much on the wall.
class SlowLiquid : public SinglePhaseEngine {
 protected:
  static constexpr Int r404a = 61;

  void SetUp() override {
    SinglePhaseEngine::SetUp();
    records::refrigerant_selection.code = r404a;
    Status status = -1;
    refrig::set_up_fluid(r404a, status);
    ASSERT_EQ(status, 0);
  }
  static SinglePhaseDuty duty(Int liquid, Real flow, Real gas_flow, Real gas_inlet) {
    SinglePhaseDuty duty;
    duty.number = 1;
    duty.tube_side = 2;
    duty.medium[cooled_side] = r404a + 100;
    duty.medium[heated_side] = liquid;
    duty.companion_value[cooled_side] = *refrig::pressure_at(refrig::Side::dew, r404a, 30);
    duty.companion_value[heated_side] = 20;
    duty.flow_kind[cooled_side] = flow_kind::mass;
    duty.flow_kind[heated_side] = flow_kind::volume;
    duty.flow[cooled_side] = gas_flow;
    duty.flow[heated_side] = flow;
    duty.fouling[heated_side] = 0.0001f;
    duty.inlet_temperature[cooled_side] = gas_inlet;
    return duty;
  }
};

TEST_F(SlowLiquid, SettlesOnAnySurface) {
  load(Position::desuperheater, "XDSH", "322440");
  Real last = 0;
  for (Real surface = 10; surface < 18; surface += 0.05f) {
    records::exchanger_results.geometry[result_index(Position::desuperheater)].transfer_area = surface;
    SinglePhaseDuty rated = duty(water, 0.0008f, 1.0866f, 44.577f);
    rated.outlet_temperature[heated_side] = 28.54f;
    ASSERT_EQ(rate(Position::desuperheater, rated), 0) << surface;
    EXPECT_GT(rated.capacity, last) << surface;
    last = rated.capacity;
  }
}

TEST_F(SlowLiquid, SettlesAtAnyTemperature) {
  constexpr Int calcium_chloride = 201;
  load(Position::desuperheater, "XDSH", "513640");
  for (Real inlet = 41; inlet < 42; inlet += 0.01f) {
    SinglePhaseDuty rated = duty(calcium_chloride, 0.002f, 2.2f, 43.423f);
    rated.inlet_temperature[heated_side] = inlet;
    ASSERT_EQ(rate(Position::desuperheater, rated), 0) << inlet;
  }
}

TEST_F(SinglePhaseEngine, StatedZeroAndDesignVelocity) {
  load(Position::subcooler, "XSUB", "211840");
  SinglePhaseDuty duty;
  duty.tube_side = 2;
  duty.flow_kind[cooled_side] = duty.flow_kind[heated_side] = flow_kind::volume;
  duty.medium[cooled_side] = water;
  duty.medium[heated_side] = glycol;
  duty.companion_value[heated_side] = 30;
  duty.flow[cooled_side] = 0.001f;
  duty.inlet_temperature[cooled_side] = 12;
  duty.flow[heated_side] = -1;  // at the design velocity, 3 m/s
  duty.inlet_temperature[heated_side] = 1e-10f;
  ASSERT_EQ(rate(Position::subcooler, duty), 0);
  check_balance(duty, Position::subcooler);
  EXPECT_NEAR(duty.velocity[heated_side], 3, 0.01);
  EXPECT_NEAR(duty.inlet_temperature[heated_side], 0, 1e-6);
  EXPECT_GT(duty.outlet_temperature[heated_side], 0);
}

/// Marches through a shell whose tubes pass it `passes` times; the fluid in the shell is mixed across the tubes.
double simulated_effectiveness(int passes, double units, double ratio, bool smaller_in_tubes) {
  constexpr int cells = 400;
  const double tube_rate = smaller_in_tubes ? 1 : 1 / ratio, shell_rate = smaller_in_tubes ? 1 / ratio : 1;
  const double ua = units / passes / cells;  // of one pass in one cell
  std::vector<double> shell(cells, 0.0), taken(cells);
  double tube = 1;
  for (int round = 0; round < 2000; ++round) {
    std::ranges::fill(taken, 0.0);
    tube = 1;
    for (int pass = 0; pass < passes; ++pass) {
      for (int step = 0; step < cells; ++step) {
        const int cell = pass % 2 == 0 ? step : cells - 1 - step;
        const double next = shell[cell] + (tube - shell[cell]) * std::exp(-ua / tube_rate);
        taken[cell] += (tube - next) * tube_rate;
        tube = next;
      }
    }
    double temperature = 0;
    for (int cell = 0; cell < cells; ++cell) {
      const double out = temperature + taken[cell] / shell_rate;
      shell[cell] += 0.5 * ((temperature + out) / 2 - shell[cell]);
      temperature = out;
    }
  }
  return (1 - tube) * tube_rate;
}

TEST(ExchangerEffectiveness, AgreesWithAMarchThroughTheShell) {
  for (const int passes : {2, 4, 6}) {
    for (const double units : {0.5, 1.5}) {
      for (const double ratio : {0.3, 0.9}) {
        for (const bool smaller_in_tubes : {true, false}) {
          // Side 1 in the tubes; densities and heat capacities of 1 leave the volume flow as rate.
          const Real tube = Real(smaller_in_tubes ? 1 : 1 / ratio), shell = Real(smaller_in_tubes ? 1 / ratio : 1);
          const HeatStream stream[] = {{tube, 1, 1}, {shell, 1, 1}};
          Real smaller_rate;
          Status status = -1;
          const Real found = exchanger_effectiveness(1, passes, 1000, Real(units), stream, smaller_rate, status);
          EXPECT_EQ(status, 0);
          EXPECT_NEAR(smaller_rate, 1, 1e-6);
          EXPECT_NEAR(found, simulated_effectiveness(passes, units, ratio, smaller_in_tubes), 0.003)
              << passes << " passes, " << units << " units, ratio " << ratio << smaller_in_tubes;
        }
      }
    }
  }
  // Counterflow, an odd number of passes: NTU / (1 + NTU) for equal rates.
  const HeatStream equal[] = {{1, 1, 1}, {1, 1, 1}};
  Real smaller_rate;
  Status status = -1;
  EXPECT_NEAR(exchanger_effectiveness(1, 3, 1000, 2, equal, smaller_rate, status), 2.0 / 3, 0.004);
  EXPECT_EQ(status, 0);
  const HeatStream none[] = {{0, 1, 1}, {1, 1, 1}};
  exchanger_effectiveness(1, 1, 1000, 2, none, smaller_rate, status);
  EXPECT_EQ(status, 1);
}

}  // namespace
