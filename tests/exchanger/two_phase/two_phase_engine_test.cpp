/*
 * Rates single exchangers from the catalogue and compares the results with hand computations,
 * published correlations, energy balances and expected messages. A test selects the refrigerant,
 * loads a model into the global records, builds a duty with one unknown and hands it to the
 * engine, which writes its answer back into the same duty. Checks then read that duty, the message
 * register and the records. Because records, engine settings and messages are global, the order of
 * refrigerant, load and rating matters, and a test that changes a setting halfway puts it back
 * before it goes on.
 */
#include "exchanger/two_phase/two_phase_engine.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <cstring>
#include <iterator>
#include <limits>
#include <string>

#include "exchanger/catalogue/model_lists.h"
#include "exchanger/catalogue/model_loading.h"
#include "exchanger/common/apparatus.h"
#include "exchanger/convection/shell_flow.h"
#include "records/cycle_state.h"
#include "records/exchanger_engine_settings.h"
#include "records/instances.h"
#include "records/message_register.h"
#include "refrig/common/fluid_slots.h"
#include "refrig/mixtures/constants.h"
#include "refrig/properties/saturation.h"
#include "refrig/properties/vapour.h"
#include "tests/exchanger/refrigerant_routes.h"
#include "tests/slot_messages.h"

using namespace exchanger;
using records::MessageKind;
using records::TwoPhaseDuty;

namespace {

namespace flow_kind = records::flow_kind;

constexpr Int salt_brine = 201, glycol = 202;

// The helpers are static and hold nothing of their own: what passes from one call to the next lies
// in the duty or in the global records.
class TwoPhaseEngine : public RefrigerantRoutes {
 protected:
  /// A duty of one unit whose flow is to be found.
  static TwoPhaseDuty duty_of(Int medium, Real capacity, Real inlet, Real outlet, Real concentration = 0) {
    // The flow is not set here, so its initial value has to be the one that marks an unknown. A
    // zero passed for the capacity or for a temperature marks that one as unknown too, and then a
    // flow must be stated.
    TwoPhaseDuty duty;
    duty.number = 1;
    duty.medium = medium;
    // For a brine this field is the concentration. When the medium is itself a refrigerant the
    // same field carries its pressure, as in the 1567000 further down.
    duty.companion_value = concentration;
    duty.fouling = 0.0001f;
    duty.capacity = capacity;
    duty.flow_kind = flow_kind::volume;
    duty.inlet_temperature = inlet;
    duty.outlet_temperature = outlet;
    duty.liquid_temperature = 33;
    return duty;
  }

  // Rates without an adjustment and drops the limits; the duty is changed in place, so callers
  // that need the original must copy it first.
  static Status rate(Position position, TwoPhaseDuty& duty) {
    MediumLimits limits;
    // Starts at a value that no test expects, so that a status left unwritten cannot pass for the
    // 0 of success.
    Status status = -1;
    rate_two_phase_exchanger(position, duty, 0, limits, status);
    return status;
  }

  // Lists what is set for a slot as text, errors first, then warnings, then notes, each by rising
  // number and followed by a blank: errors 21 and 22 give "E21 E22 ". An empty string means that
  // no message from 1 to 99 is set.
  static std::string messages_of(Int slot) {
    std::string found;
    for (const auto kind : {MessageKind::error, MessageKind::warning, MessageKind::note})
      for (Int number = 1; number < 100; ++number)
        if (records::message_is_set(slot, kind, number)) found += "EWN"[Int(kind) - 1] + std::to_string(number) + " ";
    return found;
  }

  /// The medium's heat and what the surface transfers are the duty. With the refrigerant in the tubes the
  /// coefficient holds for their inside, which is smaller by `area_ratio`.
  static void check_balance(const TwoPhaseDuty& duty, Position position, double area_ratio = 1) {
    // A volume flow needs the density to become a mass flow: 0.00794 m³/s of water at about 1000
    // kg/m³ and 4.2 kJ/(kg K), cooled by 6 K, gives about 200 kW. The absolute difference lets the
    // same check serve media that are cooled and media that are heated.
    const double mass_flow = duty.flow_kind == flow_kind::volume ? duty.flow * double(duty.density) : duty.flow;
    const double heat = mass_flow * duty.heat_capacity * std::abs(duty.inlet_temperature - duty.outlet_temperature);
    // Division by 1000 turns W into kW. With 1203 W/(m² K) and 6.57 K, a duty of 200 kW needs
    // about 25.3 m².
    const double transferred = duty.overall_k * area(position) / area_ratio * duty.mean_temperature_difference / 1000;
    EXPECT_NEAR(heat, duty.capacity, 0.005 * duty.capacity);
    EXPECT_NEAR(transferred, duty.capacity, 0.005 * duty.capacity);
  }
};

/// Computed by hand from the catalogue's geometry, the medium's properties, Gnielinski's law in the tubes, Nusselt's
/// film and the boiling of a bundle. Temperatures within 0.3 K, all else within 3 %.
TEST_F(TwoPhaseEngine, ApparatusMeetItsHandComputation) {
  // The rows below are filled by position, so the expected numbers must keep the order of these
  // fields.
  struct Case {
    const char* about;
    Position position;
    std::string_view type, model;
    TwoPhaseDuty duty;
    Real temperature, overall, tube, shell, difference, flow, velocity, head;
  };
  // The second row is half of the first one's 200 kW, since a unit is rated with its own share of
  // the duty.
  const Case cases[] = {
      {"ice water, one unit", Position::evaporator, "EFLA", "412440", duty_of(water, 200, 12, 6), 1.98f, 1203, 3515,
       4751, 6.57f, 0.00794f, 0.92f, 1.22f},
      {"ice water, one of two units", Position::evaporator, "EFLA", "322440", duty_of(water, 100, 12, 6), 2.49f, 1097,
       3045, 4230, 6.02f, 0.00397f, 0.77f, 0.87f},
      {"glycol", Position::evaporator, "EFLA", "513040", duty_of(glycol, 238, -2, -6, 34), -11.4f, 660, 1390, 2850,
       7.2f, 0.0159f, 1.17f, 2.7f},
      {"cooling water", Position::condenser, "CSHA", "413040", duty_of(water, 292, 25, 30), 31.4f, 2115, 5500, 12400,
       3.2f, 0.0140f, 1.18f, 2.2f},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(c.about);
    load(c.position, c.type, c.model);
    // The engine writes into the duty, and the table is constant, so each case is rated on a copy.
    TwoPhaseDuty duty = c.duty;
    // Everything after this reads results, which mean nothing after a failed rating; the assertion
    // therefore ends the test at the first case that fails.
    ASSERT_EQ(rate(c.position, duty), 0);
    check_balance(duty, c.position);
    EXPECT_NEAR(duty.saturation_temperature, c.temperature, 0.3);
    // Pairs each result with its expectation so that one relative tolerance serves quantities of
    // very different size: 1203 may be off by 36, a flow of 0.00794 by 0.00024.
    const struct {
      const char* quantity;
      Real found, expected;
    } values[] = {{"overall coefficient", duty.overall_k, c.overall},
                  {"coefficient in the tubes", duty.tube_coefficient, c.tube},
                  {"coefficient around the tubes", duty.shell_coefficient, c.shell},
                  {"mean temperature difference", duty.mean_temperature_difference, c.difference},
                  {"flow", duty.flow, c.flow},
                  {"velocity", duty.velocity, c.velocity},
                  {"pressure drop", duty.pressure_drop, c.head}};
    for (const auto& value : values) EXPECT_NEAR(value.found, value.expected, 0.03 * value.expected) << value.quantity;
    EXPECT_EQ(messages_of(find_position(c.position)->message_slot), "");
  }
}

/// Pool boiling on plain tubes in W/(m² K), by the reduced pressure, the molar mass and the heat flux in W/m²:
/// M. G. Cooper, Heat flow rates in saturated nucleate pool boiling, Adv. Heat Transfer 16 (1984) 157.
double cooper(double reduced_pressure, double molar_mass, double flux) {
  // The reduced pressure must lie between 0 and 1, both excluded: at 1 the logarithm is zero and
  // its negative power infinite, above 1 the result is not a number. For ammonia at 0.04 and 8000
  // W/m² it gives about 3100 W/(m² K).
  return 55 * std::pow(reduced_pressure, 0.12) * std::pow(-std::log10(reduced_pressure), -0.55) /
         std::sqrt(molar_mass) * std::pow(flux, 0.67);
}

/// For every fluid and size of plant the catalogue has a flooded evaporator and a condenser that do the duty with a
/// usual temperature difference and pressure drop and without a warning, and their coefficients are those of the
/// published correlations.
TEST_F(TwoPhaseEngine, CatalogueServesDutiesOfAllSizes) {
  // The two ranges are read differently: the one for boiling is compared with a ratio, the one for
  // condensing with the coefficient itself.
  struct Fluid {
    const char* name;
    Int code;
    std::string_view evaporator, condenser;
    double molar_mass;
    double boiling[2];     // multiples of Cooper's coefficient: bundles of plain tubes boil better
    double condensing[2];  // W/(m² K) on the outer surface
  };
  const Fluid fluids[] = {
      {"R717", r717, "EFLA", "CSHA", 17.03, {0.7, 1.7}, {7000, 20000}},
      {"R134a", r134a, "EFLH", "CSHH", 102.03, {0.8, 1.2}, {2000, 6000}},
      {"R404A", r404a, "EFLH", "CSHH", 97.6, {0.8, 1.2}, {1000, 5000}},
  };
  struct Medium {
    const char* name;
    Int code;
    Real inlet, outlet, concentration;
  };
  const Medium cooled[] = {
      {"water", water, 12, 7, 0}, {"glycol", glycol, -2, -6, 34}, {"brine", salt_brine, -4, -8, 22}};
  const Medium heated[] = {
      {"water", water, 25, 30, 0}, {"glycol", glycol, 30, 35, 30}, {"brine", salt_brine, 25, 30, 20}};
  for (const Fluid& fluid : fluids) {
    use_refrigerant(fluid.code);
    for (const bool condenser : {false, true}) {
      const Position position = condenser ? Position::condenser : Position::evaporator;
      const std::string_view type = condenser ? fluid.condenser : fluid.evaporator;
      const auto models = find_type(type)->models;
      for (const Medium& medium : condenser ? heated : cooled) {
        // Starts afresh for each medium, because surfaces are compared only between capacities of
        // the same medium.
        double last_surface = 0;
        for (const Real capacity : {20.0f, 200.0f, 2000.0f}) {
          SCOPED_TRACE(std::string(fluid.name) + " " + std::string(type) + " " + medium.name + " " +
                       std::to_string(int(capacity)) + " kW");
          TwoPhaseDuty duty;
          int units = 1;
          // Loads and rates one model and says whether it serves. It does so by side effect: the
          // search stops at the first model that fits, so the duty and the loaded records are then
          // those of that model, and the checks below rely on it. If no model fits, the whole list
          // is tried again with two units; a third fails the test.
          const auto does_it = [&](const Text<6>& model) {
            load(position, type, model);
            // Units share the capacity equally, so 2000 kW on two units is rated as 1000 kW each.
            duty = duty_of(medium.code, capacity / Real(units), medium.inlet, medium.outlet, medium.concentration);
            // Distance between the refrigerant and the medium's outlet, below it in an evaporator
            // and above it in a condenser, hence the absolute value.
            const auto approach = [&] { return std::abs(duty.saturation_temperature - medium.outlet); };
            // The status comes first, so that the other conditions read the duty only after a
            // successful rating.
            return rate(position, duty) == 0 && duty.pressure_drop <= 8 && approach() >= 1 && approach() <= 12 &&
                   messages_of(find_position(position)->message_slot).empty();
          };
          while (std::ranges::none_of(models, does_it)) ASSERT_LE(++units, 2);
          check_balance(duty, position);
          // Capacity and area both belong to one unit, so the flux needs no count of units: 100 kW
          // on 25 m² are 4000 W/m².
          const double flux = duty.capacity * 1000 / area(position);
          Status status, member;
          const double reduced_pressure =
              refrig::saturation_pressure(fluid.code, duty.saturation_temperature, status, member) /
              refrig::critical_pressure(fluid.code);
          // Dividing by 1 leaves a condensing coefficient as it is, while a boiling one becomes a
          // multiple of Cooper's value, so both go through the same two comparisons.
          const double unit = condenser ? 1 : cooper(reduced_pressure, fluid.molar_mass, flux);
          const auto& range = condenser ? fluid.condensing : fluid.boiling;
          EXPECT_GE(duty.shell_coefficient / unit, range[0]);
          EXPECT_LE(duty.shell_coefficient / unit, range[1]);
          EXPECT_GT(duty.velocity, 0.2);
          EXPECT_LT(duty.velocity, 3);
          // The total over all units has to grow with the capacity, also where a step goes from
          // one unit to two.
          EXPECT_GT(units * area(position), last_surface);
          last_surface = units * area(position);
        }
      }
    }
  }
}

// One duty is solved for its flow, then each of the four quantities is blanked in turn and must
// come back to the same value.
TEST_F(TwoPhaseEngine, EveryUnknownLeadsToTheSameSolution) {
  load(Position::evaporator, "EFLA", "412440");
  TwoPhaseDuty solution = duty_of(water, 200, 12, 6);
  ASSERT_EQ(rate(Position::evaporator, solution), 0);
  for (const auto unknown : {&TwoPhaseDuty::capacity, &TwoPhaseDuty::flow, &TwoPhaseDuty::inlet_temperature,
                             &TwoPhaseDuty::outlet_temperature}) {
    // The copy holds all four quantities, so blanking one leaves exactly one unknown.
    TwoPhaseDuty duty = solution;
    duty.*unknown = 0;
    ASSERT_EQ(rate(Position::evaporator, duty), 0);
    check_balance(duty, Position::evaporator);
    EXPECT_NEAR(duty.*unknown, solution.*unknown, 0.01 * solution.*unknown);
    EXPECT_NEAR(duty.saturation_temperature, solution.saturation_temperature, 0.2);
  }
  // A mass flow, and the flow at the design velocity.
  TwoPhaseDuty duty = duty_of(water, 200, 12, 6);
  duty.flow_kind = flow_kind::mass;
  ASSERT_EQ(rate(Position::evaporator, duty), 0);
  // The same water flow in other units: 0.00794 m³/s at about 1000 kg/m³ is about 7.94 kg/s.
  EXPECT_NEAR(duty.flow, solution.flow * solution.density, 0.01);
  duty = duty_of(water, 0, 12, 6);
  // A flow of -1 is not an unknown but asks for the design velocity, which leaves the capacity of
  // 0 as the one quantity to be found.
  duty.flow = -1;
  ASSERT_EQ(rate(Position::evaporator, duty), 0);
  EXPECT_NEAR(duty.velocity, 3, 0.01);
  // A stated 0 °C is no unknown.
  duty = duty_of(glycol, 50, 4, 1e-10f, 34);
  ASSERT_EQ(rate(Position::evaporator, duty), 0);
  EXPECT_NEAR(duty.outlet_temperature, 0, 0.001);
  check_balance(duty, Position::evaporator);
}

/// Liquid ammonia gives its heat to boiling ammonia. The same hand computation as above.
TEST_F(TwoPhaseEngine, RefrigerantAsSecondaryMedium) {
  load(Position::high_economizer, "EECA", "161860");
  // Both sides carry the same fluid, so slot 2 gets what slot 0 holds. The copy is made again
  // after the change of refrigerant below, as the two slots would otherwise differ.
  records::medium_slots.slot[2] = records::medium_slots.slot[0];
  // A refrigerant as medium has its own code plus 100. The outlet of 0 is the unknown here: 45.6
  // kW from 0.367 kg/s cooled from 33 to 6.4 °C correspond to about 4.67 kJ/(kg K).
  TwoPhaseDuty duty = duty_of(r717 + 100, 45.6f, 33, 0);
  duty.fouling = 0.00005f;
  duty.flow_kind = flow_kind::mass;
  duty.flow = 0.367f;
  duty.reference_temperature = 35;
  ASSERT_EQ(rate(Position::high_economizer, duty), 0);
  EXPECT_NEAR(duty.saturation_temperature, 2.5, 0.5);
  EXPECT_NEAR(duty.outlet_temperature, 6.4, 0.5);
  EXPECT_NEAR(duty.overall_k, 1350, 0.03 * 1350);
  EXPECT_NEAR(duty.velocity, 0.75, 0.03);
  // Kelvin that the liquid loses by its way through the tubes.
  EXPECT_GT(duty.pressure_drop, 0.05);
  EXPECT_LT(duty.pressure_drop, 0.3);
  EXPECT_EQ(messages_of(22), "");

  // Other refrigerants come with their pressure.
  use_refrigerant(r404a);
  records::medium_slots.slot[2] = records::medium_slots.slot[0];
  load(Position::high_economizer, "EECH", "272440");
  duty = duty_of(r404a + 100, 30, 33, 0);
  duty.flow_kind = flow_kind::mass;
  duty.flow = 1;
  duty.reference_temperature = -999;
  // The pressure is input, and the rating must hand it back unchanged, whereas it may raise the
  // concentration of a brine held in the same field.
  duty.companion_value = 1567000;
  ASSERT_EQ(rate(Position::high_economizer, duty), 0);
  EXPECT_GT(duty.density, 900);  // a liquid although it is saturated
  EXPECT_EQ(duty.companion_value, 1567000);
  check_balance(duty, Position::high_economizer,
                records::exchanger_results.tube[result_index(Position::high_economizer)].area_ratio);
}

// The rating may change its own input: a glycol too weak for the evaporating temperature is
// strengthened in the duty, from 20 to more than 30. At the -11.4 °C of the hand computation its
// reference temperature would have to lie below -14.9 °C.
TEST_F(TwoPhaseEngine, BrineStandsTheEvaporatingTemperature) {
  load(Position::evaporator, "EFLA", "513040");
  TwoPhaseDuty duty = duty_of(glycol, 238, -2, -6, 20);  // freezes at -8 °C
  ASSERT_EQ(rate(Position::evaporator, duty), 0);
  EXPECT_LT(duty.reference_temperature, duty.saturation_temperature - 3.5f);
  EXPECT_GT(duty.companion_value, 30);
  // What was strong enough stays.
  duty = duty_of(glycol, 238, -2, -6, 40);
  ASSERT_EQ(rate(Position::evaporator, duty), 0);
  EXPECT_NEAR(duty.companion_value, 40, 0.1);
}

/// Thick brine at a wall below its freezing temperature, and ammonia whose pressure loss in the tubes grows the colder
/// it gets: the search must find its way from any start.
TEST_F(TwoPhaseEngine, FindsTheSolutionFromAnyStart) {
  struct Case {
    std::string_view type, model;
    TwoPhaseDuty duty;
  };
  const Case cases[] = {{"EFLA", "412440", duty_of(glycol, 76, -22, -26, 45)},
                        {"EDRA", "413040", duty_of(salt_brine, 347, -2, -6, 25)}};
  for (const Case& c : cases) {
    SCOPED_TRACE(c.type);
    load(Position::evaporator, c.type, c.model);
    TwoPhaseDuty first = c.duty;
    ASSERT_EQ(rate(Position::evaporator, first), 0);
    check_balance(first, Position::evaporator);
    // The starts lie on both sides of the solution; 30 °C is even warmer than the medium's inlet,
    // where an evaporator could take up no heat.
    for (const Real start : {-30.0f, -15.0f, -5.0f, 30.0f}) {
      TwoPhaseDuty duty = c.duty;
      // The start is given in the duty and in the engine settings alike, so neither of the two can
      // bring in another one.
      duty.saturation_temperature = records::exchanger_engine_settings.start_temperature = start;
      ASSERT_EQ(rate(Position::evaporator, duty), 0) << start;
      EXPECT_NEAR(duty.saturation_temperature, first.saturation_temperature, 0.4) << start;
    }
    // The settings are global; without this the next case would take its first solution from the
    // last start instead of the default.
    records::exchanger_engine_settings = {};
  }
}

/// In a dry evaporator for ammonia that is much too big the vapour is too slow for the oil. It boils warmer all the
/// same the bigger it is.
TEST_F(TwoPhaseEngine, OversizedAmmoniaEvaporatorsHaveASolution) {
  for (const TwoPhaseDuty& asked : {duty_of(water, 50, 12, 7), duty_of(salt_brine, 50, -14, -18, 26)}) {
    // A bound 10 K below the outlet, -3 °C for the water, which the first and smallest model must
    // already exceed.
    Real last = asked.outlet_temperature - 10;
    // The models must stay sorted by rising size, since each has to evaporate warmer than the one
    // before.
    for (const std::string_view model : {"322440", "413040", "513640", "614240"}) {
      SCOPED_TRACE(std::string(model) + ", medium " + std::to_string(asked.medium));
      load(Position::evaporator, "EDRA", model);
      TwoPhaseDuty duty = asked;
      ASSERT_EQ(rate(Position::evaporator, duty), 0);
      check_balance(duty, Position::evaporator);
      EXPECT_GT(duty.saturation_temperature, last);
      last = duty.saturation_temperature;
    }
    // The biggest comes within 2 K of the medium's outlet: above 5 °C for the water, above -20 °C
    // for the brine.
    EXPECT_GT(last, asked.outlet_temperature - 2);
  }
}

TEST_F(TwoPhaseEngine, FailuresAndDoubtsSayWhy) {
  constexpr Int evaporator_slot = 4;
  // Takes the duty by value and returns the altered copy, so the good duty stays intact for the
  // other rows.
  const auto change = [](TwoPhaseDuty duty, auto field, auto value) {
    duty.*field = value;
    return duty;
  };
  const TwoPhaseDuty good = duty_of(water, 200, 12, 6);
  struct Case {
    const char* about;
    TwoPhaseDuty duty;
    Status status;
    const char* messages;
  };
  // The good duty leaves only its flow open. Stating the flow as well, or blanking the capacity
  // too, breaks the rule of one unknown and gives E25. A warning alone, as for water close to ice,
  // keeps the status at 0.
  const Case cases[] = {
      {"good", good, 0, ""},
      {"capacity and flow unknown", change(good, &TwoPhaseDuty::capacity, 0.0f), 99, "E25 "},
      {"no unknown", change(good, &TwoPhaseDuty::flow, 0.008f), 99, "E25 "},
      {"flow neither by volume nor by mass", change(good, &TwoPhaseDuty::flow_kind, 3), 99, "E25 "},
      {"water that gets warmer", duty_of(water, 200, 6, 12), 99, "E25 "},
      {"ice", duty_of(water, 200, 2, -3), 3, "E21 E22 "},
      {"water close to ice", duty_of(water, 200, 3, 1), 0, "W35 "},
      {"frozen glycol", duty_of(glycol, 100, -10, -14, 10), 99, "E44 "},
      {"oil without an inlet temperature", duty_of(353, 10, 0, 20), 99, "E2 "},
      {"unknown medium", duty_of(299, 200, 12, 6), 3, "E21 E22 "},
      {"stated medium without its properties", duty_of(999, 200, 12, 6), 99, "E21 E23 "},
      {"ten times too much", duty_of(water, 5000, 12, 6), 4, "E32 "},
  };
  load(Position::evaporator, "EFLA", "412440");
  for (const Case& c : cases) {
    SCOPED_TRACE(c.about);
    // Nothing is cleared between rows, so a message that outlived its rating would show up in the
    // next row.
    TwoPhaseDuty duty = c.duty;
    EXPECT_EQ(rate(Position::evaporator, duty), c.status);
    EXPECT_EQ(messages_of(evaporator_slot), c.messages);
  }
  // A rating takes back what the last one said, of another exchanger too.
  TwoPhaseDuty duty = good;
  EXPECT_EQ(rate(Position::evaporator, duty), 0);
  EXPECT_EQ(messages_of(evaporator_slot), "");
  use_refrigerant(r134a);
  load(Position::evaporator, "EDRH", "413040");
  // The assignment yields the duty itself, so it is refilled and passed by reference in one
  // expression. The two warnings it leaves must be gone after the next rating.
  EXPECT_EQ(rate(Position::evaporator, duty = duty_of(salt_brine, 150, -14, -18, 26)), 0);
  EXPECT_EQ(messages_of(evaporator_slot), "W2 W4 ");
  use_refrigerant(r717);
  load(Position::evaporator, "EFLA", "412440");
  EXPECT_EQ(rate(Position::evaporator, duty = good), 0);
  EXPECT_EQ(messages_of(evaporator_slot), "");

  records::exchanger_engine_settings.iteration_limit = 1;
  EXPECT_EQ(rate(Position::evaporator, duty = good), 99);
  EXPECT_EQ(messages_of(evaporator_slot), "E26 ");
  // The limit has to be restored before the next check, or that rating could fail for want of
  // iterations rather than for the missing refrigerant.
  records::exchanger_engine_settings.iteration_limit = 25;
  records::refrigerant_selection.code = 0;
  EXPECT_EQ(rate(Position::evaporator, duty = good), 4);
  EXPECT_EQ(rate(Position::interstage_cooler, duty = good), 99);
}

/// The thermostatic valve needs 6 K between the medium's inlet and the refrigerant. Where the surface would do with
/// less, the plant lowers the temperature by an adjustment until the valve works.
TEST_F(TwoPhaseEngine, AdjustmentGivesTheValveItsDifference) {
  use_refrigerant(r134a);
  load(Position::evaporator, "EDRH", "513620");
  for (const Real adjustment : {0.0f, 3.0f}) {
    TwoPhaseDuty duty = duty_of(water, 100, 12, 7);
    duty.superheat = 5;
    MediumLimits limits;
    Status status = -1;
    // Called directly because the helper always passes an adjustment of 0.
    rate_two_phase_exchanger(Position::evaporator, duty, adjustment, limits, status);
    ASSERT_EQ(status, 0);
    // With the inlet at 12 °C the refrigerant must lie between 5.5 and 7.5 °C in both runs; what
    // tells them apart is the message, expected only without an adjustment.
    EXPECT_NEAR(duty.inlet_temperature - duty.saturation_temperature, 5.5, 1);
    EXPECT_EQ(evaporator_messages.has(message::evaporator::valve_difference_below_6), adjustment == 0);
  }
}

/// The compressor of the hand computation above sends 0.2155 kg/s at 107.7 °C into this condenser.
TEST_F(TwoPhaseEngine, CondenserTakesTheCompressorsFlow) {
  load(Position::condenser, "CSHA", "413040");
  records::component_definitions.compressor.high.family_code = "KRD";
  Status status, member;
  const Real pressure = refrig::saturation_pressure(r717, 31.4f, status, member);
  // The rating takes the discharge state from the global cycle, so the enthalpy must be stored
  // before the call. It is taken at the pressure that belongs to the 31.4 °C of the cooling water
  // case.
  records::stage_data.cycle.high.discharge_enthalpy = refrig::vapour_enthalpy(r717, pressure, 107.7f, status);
  TwoPhaseDuty duty = duty_of(water, 292, 25, 30);
  duty.subcooling = 0.65f;
  ASSERT_EQ(rate(Position::condenser, duty), 0);
  // The flow is the duty over the enthalpy the refrigerant gives up: 292 kW and 0.2155 kg/s mean
  // about 1355 kJ/kg.
  EXPECT_NEAR(duty.refrigerant_flow, 0.2155, 0.01 * 0.2155);
}

TEST_F(TwoPhaseEngine, LeavesThePlantAsItWas) {
  load(Position::condenser, "CSHA", "413040");
  // Recognisable values are planted first and the snapshot is taken after them, so that a rating
  // which resets or overwrites the state is noticed.
  records::medium_slots.current_slot = 5;
  records::cycle_state.value.flash_fraction = 0.2f;
  records::cycle_state.value.condensing_bubble = 41;
  const records::CycleValues cycle = records::cycle_state.value;
  for (const Real capacity : {292.0f, -1.0f}) {
    TwoPhaseDuty duty = duty_of(water, capacity, 25, 30);
    // The status is ignored on purpose: the state must be the same afterwards whether or not the
    // rating succeeds, hence also the capacity of -1.
    rate(Position::condenser, duty);
    EXPECT_EQ(records::medium_slots.current_slot, 5);
    // Comparing the bytes of the whole struct also covers fields that are added to it later.
    EXPECT_EQ(std::memcmp(&cycle, &records::cycle_state.value, sizeof cycle), 0);
    EXPECT_EQ(records::refrigerant_selection.code, r717);
  }
}

/// Whatever a job says, the rating ends, and what it calls good is good.
TEST_F(TwoPhaseEngine, EndsForAnyInput) {
  constexpr Real odd[] = {0,
                          -1,
                          1e-10f,
                          1e10f,
                          -1e10f,
                          273.15f,
                          -300,
                          std::numeric_limits<Real>::infinity(),
                          std::numeric_limits<Real>::quiet_NaN()};
  // The list has one deduced type, so its entries must all be members of type Real; a field of
  // type Int cannot join them.
  const auto fields = {&TwoPhaseDuty::liquid_temperature,
                       &TwoPhaseDuty::superheat,
                       &TwoPhaseDuty::reference_temperature,
                       &TwoPhaseDuty::companion_value,
                       &TwoPhaseDuty::fouling,
                       &TwoPhaseDuty::capacity,
                       &TwoPhaseDuty::flow,
                       &TwoPhaseDuty::inlet_temperature,
                       &TwoPhaseDuty::outlet_temperature,
                       &TwoPhaseDuty::number};
  for (const std::string_view type : {"EFLA", "CSHA"}) {
    const Position position = type == "EFLA" ? Position::evaporator : Position::condenser;
    load(position, type, type == "EFLA" ? "412440" : "413040");
    for (const Int medium : {water, glycol, salt_brine, 205, 353, 400, 999, 21, 121, 161, 0, -7, 5000}) {
      // Each pair of fields is tried with each odd value: 10 by 10 fields, 9 values, 13 media and
      // 2 types make 23400 ratings, so the test also depends on every one of them ending soon.
      for (const auto first : fields) {
        for (const auto second : fields) {
          for (const Real value : odd) {
            TwoPhaseDuty duty = type == "EFLA" ? duty_of(medium, 200, 12, 6) : duty_of(medium, 200, 25, 30);
            duty.*first = value;
            // On the diagonal the field keeps its value, so that it is tested alone with the sign
            // from the table; otherwise the second field gets the opposite sign, such as 300
            // against -300.
            duty.*second = second == first ? value : -value;
            // Refusing odd input is a valid outcome; only a rating that reports success has to
            // show finite and positive results.
            if (rate(position, duty) != 0) continue;
            ASSERT_TRUE(std::isfinite(duty.saturation_temperature) && std::isfinite(duty.overall_k)) << medium;
            ASSERT_GT(duty.overall_k, 0);
          }
        }
      }
    }
  }
}

/// Models that no type of the catalogue has, on the shell of one that it has.
TEST_F(TwoPhaseEngine, OtherModelsOfTheShellSideLieWhereTheirPhysicsPutsThem) {
  constexpr Int blend_boiling = 4, enhanced_bundle = 8;
  const struct {
    const char* about;
    Int refrigerant;
    Position position;
    std::string_view type;
    Int model;
    double least, most;  // times the coefficient of the type's own model
  } cases[] = {
      {"a blend that nearly boils as one", r404a, Position::evaporator, "EFLH", blend_boiling, 0.8, 1.25},
      {"enhanced tubes beat low fins", r134a, Position::condenser, "CSHH", enhanced_bundle, 1.5, 8},
      {"still water beside baffled flow", r134a, Position::evaporator, "EDRH", shell_model::natural_convection, 0.05,
       0.4},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.about);
    use_refrigerant(c.refrigerant);
    load(c.position, c.type, "322440");
    const bool condenses = c.position == Position::condenser;
    // Both duties are equal before the first rating, so the second does not start from the results
    // of the first.
    TwoPhaseDuty usual = duty_of(water, 80, 25, condenses ? 30 : 20), other = usual;
    ASSERT_EQ(rate(c.position, usual), 0);
    // Only the kind changes between the two ratings, while the geometry stays as loaded; the ratio
    // of the coefficients therefore shows the effect of the model alone.
    records::exchanger_results.definition[result_index(c.position)].kind = c.model;
    ASSERT_EQ(rate(c.position, other), 0);
    EXPECT_GT(other.shell_coefficient / usual.shell_coefficient, c.least);
    EXPECT_LT(other.shell_coefficient / usual.shell_coefficient, c.most);
  }
}

TEST_F(TwoPhaseEngine, PlateFinsGiveTheEngineTheirCoefficientAndPressureDrop) {
  use_refrigerant(r134a);
  load(Position::evaporator, "EDRH", "322440");
  records::exchanger_results.definition[result_index(Position::evaporator)].kind = shell_model::plate_fin;
  records::TubeRecord& tube = records::exchanger_results.tube[result_index(Position::evaporator)];
  // These fin dimensions are written after loading, since the shell is that of another type and
  // the plate fin model needs them.
  tube.fin_pitch = 0.003f, tube.fin_thickness = 0.0003f, tube.fin_conductivity = 200, tube.fin_share = 0.8f;
  TwoPhaseDuty duty = duty_of(water, 60, 25, 19);
  ASSERT_EQ(rate(Position::evaporator, duty), 0);
  const Apparatus apparatus = apparatus_of(Position::evaporator);
  // The direct calls use the flow and the properties that the rating left in the duty. They agree
  // to float precision only if the engine's last step used these same values.
  const FluidProperties fluid = {duty.density, duty.heat_capacity, duty.viscosity, duty.conductivity};
  ShellFilm film;
  // This call also fills the film, whose velocity the next check reads, so the order of the two
  // matters.
  EXPECT_FLOAT_EQ(duty.shell_coefficient, plate_fin_coefficient(apparatus, duty.flow, fluid, film, status));
  EXPECT_FLOAT_EQ(duty.velocity, film.velocity);
  EXPECT_FLOAT_EQ(duty.pressure_drop, plate_fin_head(apparatus, duty.flow, duty.density, duty.viscosity, status));
}

TEST_F(TwoPhaseEngine, TheOilOfAHalocarbonLeavesAThinFilmInDryTubes) {
  use_refrigerant(r134a);
  load(Position::evaporator, "EDRA", "413040");
  TwoPhaseDuty duty = duty_of(water, 150, 12, 7);
  duty.superheat = 5;
  ASSERT_EQ(rate(Position::evaporator, duty), 0);
  const records::TubeRecord& tube = records::exchanger_results.tube[result_index(Position::evaporator)];
  // The known resistances in series, all referred to the outer surface, which is why the one in
  // the tubes is multiplied by the area ratio.
  const double without_oil = tube.area_ratio / duty.tube_coefficient + 1 / duty.shell_coefficient + duty.fouling +
                             tube.wall_thickness / tube.wall_conductivity;
  // What remains is put down to the oil. An overall 1000 W/(m² K) is a resistance of 0.001; if the
  // known parts made 0.0008, the film would be 0.0002 and pass, as half of them is 0.0004.
  const double film = 1 / duty.overall_k - without_oil;
  EXPECT_GT(film, 1e-6);
  EXPECT_LT(film, 0.5 * without_oil);
}

}  // namespace
