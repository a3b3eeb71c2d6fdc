/*
 * Tests complete_state and the functions beneath it, which find a whole state from two known
 * values or, on the saturation line, from one. Saturated states are first held against tables;
 * then each state is worked out from temperature or from temperature and pressure, and its other
 * values are fed back to see whether the same state returns. Derivatives are checked by central
 * differences. The last test runs through the refusals, with their status, their number of boxes
 * and the state left untouched. Units are °F, psia, ft³/lb and Btu/lb.
 */
#include <cmath>

#include "kestofluids/ruroduru_files.h"
#include "kestofluids/ruroduru_inversions.h"
#include "kestofluids/ruroduru_saturation.h"
#include "kestofluids/ruroduru_states.h"
#include "kestofluids/units.h"
#include "tests/kestofluids/boxes.h"

namespace kestofluids {
namespace {

using namespace refrigerant;
using States = test::WithBoxes;
using State = RurodUruState;

// The state comes by value, so the caller's known values stay as they were and the completed copy
// is returned. A failed status is reported without ending the test.
State state_of(Int index, Given given, State state) {
  EXPECT_EQ(complete_state(index, given, state), 0) << "type " << Int(given);
  return state;
}

TEST_F(States, SaturatedStatesAreThoseOfTheTables) {
  const struct {
    Int index;
    double t, dew, bubble, v, h, s, liquid_h;
  } cases[] = {{r717, 14, 42.17, 42.17, 6.700, 616.3, 1.3084, 58.3},
               {r22, -4, 35.59, 35.59, 1.484, 104.2, 0.2294, 9.6},
               {r404a, -22, 29.33, 30.13, 1.518, 87.6, 0.2002, 5.6}};
  for (const auto& one : cases) {
    SCOPED_TRACE(one.index);
    const State vapour = state_of(one.index, Given::dew_t, {.t = one.t});
    const State liquid = state_of(one.index, Given::bubble_t, {.t = one.t});
    EXPECT_NEAR(vapour.p, one.dew, 0.005 * one.dew);
    EXPECT_NEAR(liquid.p, one.bubble, 0.005 * one.bubble);
    EXPECT_NEAR(vapour.v, one.v, 0.005 * one.v);
    EXPECT_NEAR(vapour.h, one.h, 0.005 * one.h);
    EXPECT_NEAR(vapour.s, one.s, 0.005 * one.s);
    // u = h - pv, with 0.185 Btu in one psia ft³. For r717: 616.3 - 0.185 * 42.17 * 6.700 = 564.0.
    EXPECT_NEAR(vapour.u, one.h - 0.185 * one.dew * one.v, 0.005 * one.h);
    // The liquid's enthalpy lies near the zero of its scale, so the tolerance is absolute: 0.5 %
    // of 5.6 would be just 0.03 Btu/lb.
    EXPECT_NEAR(liquid.h, one.liquid_h, 1.5);
    EXPECT_EQ(vapour.x - liquid.x, 1);
  }
}

void find_saturation_again(Int index, const State& dew) {
  EXPECT_NEAR(state_of(index, Given::dew_p, {.p = dew.p}).t, dew.t, 0.01);
  EXPECT_NEAR(state_of(index, Given::dew_v, {.v = dew.v}).v, dew.v, 0.001 * dew.v);
  // The bubble point is taken at the pressure of the dew point, not at its temperature. For a
  // blend the two temperatures differ, and the mixture between them has to move in proportion to
  // its quality.
  const State liquid = state_of(index, Given::bubble_p, {.p = dew.p});
  EXPECT_NEAR(state_of(index, Given::bubble_t, {.t = liquid.t}).p, dew.p, 1e-4 * dew.p);
  const State mixture = state_of(index, Given::mixture_ph, {.p = dew.p, .h = std::lerp(liquid.h, dew.h, 0.3)});
  EXPECT_NEAR(mixture.x, 0.3, 1e-4);
  EXPECT_NEAR(mixture.t, std::lerp(liquid.t, dew.t, 0.3), 0.01);
  EXPECT_NEAR(mixture.v, std::lerp(liquid.v, dew.v, 0.3), 1e-3 * dew.v);
}

void find_gas_again(Int index, const State& gas) {
  // Each pair keeps two values of the gas and leaves the rest at zero, so an inversion cannot lean
  // on the answer. Temperature with pressure is missing here because the callers use it to make
  // the gas.
  const std::pair<Given, State> inversions[] = {
      {Given::gas_pv, {.p = gas.p, .v = gas.v}}, {Given::gas_ph, {.p = gas.p, .h = gas.h}},
      {Given::gas_ps, {.p = gas.p, .s = gas.s}}, {Given::gas_hs, {.h = gas.h, .s = gas.s}},
      {Given::gas_vh, {.v = gas.v, .h = gas.h}}, {Given::gas_tv, {.t = gas.t, .v = gas.v}},
      {Given::gas_vs, {.v = gas.v, .s = gas.s}}};
  for (const auto& [given, known] : inversions) {
    const State found = state_of(index, given, known);
    // A NaN makes its comparison false and so fails here as well.
    EXPECT_TRUE(std::abs(found.t - gas.t) < 0.02 && std::abs(found.p / gas.p - 1) < 5e-4 &&
                std::abs(found.v / gas.v - 1) < 5e-4 && std::abs(found.h - gas.h) < 0.02)
        << "type " << Int(given) << " found " << found.t << " °F, " << found.p << " psia";
  }
}

TEST_F(States, EveryInversionFindsItsStateAgain) {
  for (Int index = 1; index <= refrigerant_count; ++index) {
    const CriticalConstants critical = critical_constants(index);
    for (const double reduced : {0.55, 0.6, 0.65, 0.7, 0.75, 0.8, 0.85, 0.9, 0.93}) {
      // The reduced temperature applies to the absolute scale: a critical point of 240.33 °F is
      // 700 °R, and 0.55 of it is 385 °R or -74.67 °F.
      const State dew = state_of(index, Given::dew_t, {.t = reduced * rankine(critical.t) - zero_fahrenheit});
      if (dew.p < 1 || (index == r744 && reduced < 0.72)) continue;  // no plant works there; solid
      SCOPED_TRACE(testing::Message() << refrigerant_names[std::size_t(index - 1)] << " at " << dew.p << " psia");
      find_saturation_again(index, dew);
      // A superheat of 0 puts the gas on the dew line itself, where rounding must not have it
      // refused as wet.
      for (const double superheat : {0, 2, 20, 60, 150, 250}) {
        SCOPED_TRACE(testing::Message() << dew.t + superheat << " °F");
        find_gas_again(index, state_of(index, Given::gas_tp, {.t = dew.t + superheat, .p = dew.p}));
      }
    }
    // Above the critical temperature there is no dew point to start from or to test against. The
    // pairs lie on both sides of the critical pressure.
    for (const auto& [temperature, pressure] :
         {std::pair{1.01, 0.95}, {1.02, 1.03}, {1.05, 1.15}, {1.1, 1.35}, {1.3, 1.2}, {1.3, 2.0}}) {
      SCOPED_TRACE(testing::Message() << refrigerant_names[std::size_t(index - 1)] << " at " << temperature << " Tc, "
                                      << pressure << " pc");
      find_gas_again(index,
                     state_of(index, Given::gas_tp,
                              {.t = temperature * rankine(critical.t) - zero_fahrenheit, .p = pressure * critical.p}));
    }
  }
  EXPECT_EQ(titles, Titles{});
}

TEST_F(States, InversionsThatNoTypeUsesFindTheirStateToo) {
  for (const Int index : {r717, r22, r290}) {
    ASSERT_EQ(select_refrigerant(index), 0);
    const GasPoint gas = gas_at(150, 200);
    EXPECT_NEAR(volume_of_st(gas.s, gas.t), gas.v, 1e-3);
    EXPECT_NEAR(volume_of_ht(gas.h, gas.t), gas.v, 1e-3);
    EXPECT_NEAR(pressure_of_st(gas.s, gas.t), gas.p, 0.01);
    // Estimates only.
    EXPECT_NEAR(waals_temperature_of_ph(gas.p, gas.h), gas.t, 30);
    EXPECT_NEAR(waals_state(gas.p, gas.h).v, gas.v, 0.05 * gas.v);
  }
  EXPECT_EQ(titles, Titles{});
  // Here the box is what counts, so the returned state is dropped.
  waals_state(600, -500);  // no gas is that cold
  EXPECT_TRUE(say("(VTPHVW): Iteration exceeds: 50\rP in =     600.0000\rH in =    -500.0000")) << all();
}

TEST_F(States, HeatCapacitiesAndLatentHeatAgreeWithEnthalpyAndEntropy) {
  for (const Int index : {r717, r404a, r290}) {
    SCOPED_TRACE(index);
    ASSERT_EQ(select_refrigerant(index), 0);
    const double p = 150, t = 200, v = volume_of_pt(p, t), cp = cp_of_pt(p, t), cv = cv_of_vt(v, t);
    // The two temperatures are 1 °F apart, so the difference is already the slope dh/dT, which is
    // cp.
    EXPECT_NEAR(enthalpy_of_pt(p, t + 0.5) - enthalpy_of_pt(p, t - 0.5), cp, 0.002 * cp);
    // At constant pressure T ds/dT is cp, and in the next check at constant volume it is cv. T has
    // to be absolute.
    EXPECT_NEAR(rankine(t) * (entropy_of_pt(p, t + 0.5) - entropy_of_pt(p, t - 0.5)), cp, 0.002 * cp);
    EXPECT_NEAR(rankine(t) * (entropy_of_vt(v, t + 0.5) - entropy_of_vt(v, t - 0.5)), cv, 0.002 * cv);
    // Along the bubble line dh = T ds + v dp, which holds only when the latent heat fits the equation of the gas.
    const double boiling = 20, rise = liquid_enthalpy(boiling + 0.5) - liquid_enthalpy(boiling - 0.5);
    // Dividing the rise in pressure by the density gives v dp in psia ft³/lb; btu_per_psia_ft3
    // turns it into Btu/lb where it is added.
    const double work = (bubble_pressure(boiling + 0.5) - bubble_pressure(boiling - 0.5)) / liquid_density(boiling);
    EXPECT_NEAR(
        rankine(boiling) * (liquid_entropy(boiling + 0.5) - liquid_entropy(boiling - 0.5)) + work * btu_per_psia_ft3,
        rise, 0.01 * rise);
    // Liquid entropy plus evaporation entropy must end on the entropy that the gas equation gives
    // at the dew pressure, or the states would jump at the dew line.
    EXPECT_NEAR(liquid_entropy(boiling) + evaporation_entropy(boiling), entropy_of_pt(dew_pressure(boiling), boiling),
                1e-6);
  }
}

TEST_F(States, SlopesAreThoseOfTheValues) {
  for (const Int index : {r22, r290}) {
    ASSERT_EQ(Load_Ref_Cons(index), 0);
    // The built files leave these terms out; a file of the user's may have them.
    loaded.alpha = 200, loaded.A[5] = 1e6, loaded.B[5] = -2e3, loaded.C[5] = 3e7;
    loaded.CV0[0] = 900, loaded.CV0[8] = 1e-17f, loaded.CV0[9] = 2e5;
    loaded.VP[5] = 1e-9f, loaded.VP[6] = 0.4f, loaded.VP[7] = 380;
    const double v = 0.25, t = 200, d = 1e-5;
    const GasPoint gas = gas_point(v, t);
    const auto expect = [&](double slope, double above, double below) {
      // The points lie d to either side, hence the division by 2d. The tolerance is a share of the
      // slope, whose size differs greatly from one derivative to the next.
      EXPECT_NEAR(slope, (above - below) / (2 * d), 1e-4 * std::abs(slope)) << index;
    };
    expect(gas.dp_dt, pressure_of_vt(v, t + d), pressure_of_vt(v, t - d));
    expect(gas.dp_dv, pressure_of_vt(v + d, t), pressure_of_vt(v - d, t));
    expect(gas.dh_dt, enthalpy_of_vt(v, t + d), enthalpy_of_vt(v, t - d));
    expect(gas.dh_dv, enthalpy_of_vt(v + d, t), enthalpy_of_vt(v - d, t));
    expect(gas.ds_dt, entropy_of_vt(v, t + d), entropy_of_vt(v, t - d));
    expect(gas.ds_dv, entropy_of_vt(v + d, t), entropy_of_vt(v - d, t));
    // To stay at constant pressure the volume has to follow the temperature, so both are moved
    // together in the check of the isobaric slope.
    const double expansion = gas.dv_dt_isobaric() * d;
    expect(gas.ds_dt_isobaric(), entropy_of_vt(v + expansion, t + d), entropy_of_vt(v - expansion, t - d));
    // Multiplied by dp/dv at constant temperature, a slope over pressure becomes one over volume,
    // which can be compared at fixed t.
    expect(gas.ds_dp_isothermal() * gas.dp_dv, entropy_of_vt(v + d, t), entropy_of_vt(v - d, t));
    EXPECT_NEAR(gas.dh_dp_isothermal() * gas.dp_dv / gas.dh_dv, 1, 0.001);  // its Btu is another
    expect(saturation_slope(50), saturation_pressure(50 + d), saturation_pressure(50 - d));
    // The terms written above went into the shared record; reading the file again puts its own
    // constants back before the next user.
    ASSERT_EQ(Load_Ref_Cons(index), 0);
  }
}

TEST_F(States, SaturationTemperatureIsFoundUpToTheCriticalPressure) {
  for (Int index = 1; index <= refrigerant_count; ++index) {
    const CriticalConstants critical = critical_constants(index);
    // At 0.05 % under the critical pressure the search works at the very end of the saturation
    // line, and still must neither overshoot nor leave a box.
    EXPECT_NEAR(dew_temperature(0.9995 * critical.p), critical.t, 3) << index;
  }
  EXPECT_EQ(titles, Titles{});
}

TEST_F(States, AFailureLeavesTheStateAndSaysWhy) {
  using namespace state_status;
  const State dew = state_of(r717, Given::dew_t, {.t = 14});
  // The known values are taken from the dew point of ammonia at 14 °F and then spoiled by little:
  // 0.1 °F too cold, or 2 % off in volume, enthalpy or entropy. The column boxes counts the
  // messages expected while they are switched on.
  const struct {
    const char* about;
    Int index;
    Given given;
    State state;
    Status status;
    std::size_t boxes;
  } cases[] = {
      {"index 0", 0, Given::dew_t, dew, unknown_refrigerant, 1},
      {"index 36", 36, Given::dew_t, dew, unknown_refrigerant, 1},
      {"no such type", r717, Given(13), dew, unknown_type, 1},
      {"too cold", r717, Given::gas_tp, {.t = 13.9, .p = dew.p}, not_superheated, 1},
      {"wet by its volume", r717, Given::gas_pv, {.p = dew.p, .v = 0.98 * dew.v}, not_superheated, 1},
      {"wet by its enthalpy", r717, Given::gas_ph, {.p = dew.p, .h = 0.98 * dew.h}, not_superheated, 1},
      {"wet by its entropy", r717, Given::gas_ps, {.p = dew.p, .s = 0.98 * dew.s}, not_superheated, 1},
      {"denser than critical", r717, Given::dew_v, {.v = 0.05}, volume_below_critical, 2},
      {"thinner than the search goes", r717, Given::dew_v, {.v = 1e6}, dew_point_not_found, 2},
      {"NaN", r717, Given::gas_ph, {.p = dew.p, .h = NAN}, not_a_number, 1},
      {"no pressure", r717, Given::dew_p, {}, not_a_number, 1},
      {"no dew point above critical", r717, Given::dew_t, {.t = 300}, not_a_number, 2},
      {"nor by its pressure", r22, Given::dew_p, {.p = 798}, not_a_number, 2},
      {"no liquid either", r744, Given::bubble_p, {.p = 1305}, not_a_number, 2},
      {"nor a mixture", r717, Given::mixture_ph, {.p = 1700, .h = 300}, not_a_number, 3},
      {"the critical pressure itself", r717, Given::bubble_p, {.p = critical_constants(r717).p}, not_a_number, 2},
      {"denser than the data", r744, Given::gas_tp, {.t = 95, .p = 1305}, not_a_number, 1},
      {"denser than the data, by its volume", r744, Given::gas_tv, {.t = 95, .v = 0.025}, not_a_number, 1},
      {"in the wet region", r717, Given::gas_tv, {.t = 14, .v = 0.3}, not_a_number, 1},
  };
  for (const auto& one : cases) {
    SCOPED_TRACE(one.about);
    // Switching the messages off may silence the boxes but must not change the status.
    for (const bool on : {true, false}) {
      titles.clear();
      messages_on = on;
      State state = one.state;
      EXPECT_EQ(complete_state(one.index, one.given, state), one.status);
      // Comparing bytes finds a change in any field and also accepts the untouched NaN, which
      // would not equal itself.
      EXPECT_EQ(std::memcmp(&state, &one.state, sizeof state), 0);
      EXPECT_EQ(titles.size(), on ? one.boxes : 0);
    }
  }
  messages_on = true;
  // At 0.04 °F below the dew point the state is accepted, while the 0.1 °F of the table above is
  // refused.
  State state{.t = 13.96, .p = dew.p};
  EXPECT_EQ(complete_state(r717, Given::gas_tp, state), 0) << "a hair below the dew point";
  // Ammonia has 42.17 psia at 14 °F, so at 50 psia its dew point is higher still and 1 °F is
  // refused. Values that were not given are printed as zero.
  state = {.t = 1, .p = 50};
  complete_state(r717, Given::gas_tp, state);
  EXPECT_EQ(texts.back(),
            "Error #    3003\rRefrigIndex =       23\rCalcType   =        5\rT =     1.0000\rP =    50.0000\r"
            "V =     0.0000\rH =     0.0000\rS =     0.0000");
}

}  // namespace
}  // namespace kestofluids
