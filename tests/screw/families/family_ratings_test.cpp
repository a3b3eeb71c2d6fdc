// What sets the families KRA, KRB, LK, LM and NRV 81 to 89 apart, against the figures of their curve sheets.

#include "models/type_codes.h"
#include "records/cycle_state.h"
#include "refrig/properties/cycle_properties.h"
#include "screw/curves/brenna_curves.h"
#include "screw/curves/brenna_part_load.h"
#include "screw/curves/kra_efficiencies.h"
#include "screw/families/family_dispatch.h"
#include "screw/families/krb_family.h"
#include "tests/screw/screw_stage.h"
#include "tests/slot_messages.h"

using namespace screw;

namespace {

namespace type = models::type;

constexpr Int r12 = 2, r22 = 6, r134a = 14, r717 = 21;

/// A compressor between two flanges: 5 K superheat, 2 K subcooling, 49.5 1/s.
FamilyRating request(Int type_code, std::string_view family, std::string_view model, Int medium, Real te, Real tc) {
  FamilyRating rating;
  rating.type_code = type_code;
  rating.family_code = family;
  // The number is the leading digits and the letter is what follows them: "436M" gives "436" and
  // "M". A model without a letter, such as "81", is taken whole and leaves the letter empty. The
  // letter is cut at the length of the stored number, so the number has to be set first.
  rating.model_number = model.substr(0, model.find_first_not_of("0123456789"));
  rating.length_letter = model.substr(rating.model_number.view().size());
  rating.medium = medium;
  rating.te = te;
  rating.tc = tc;
  rating.suction_temperature = te + 5;
  rating.liquid_subcooling = 2;
  rating.speed = 49.5f;
  rating.oil_number = 351;
  Real limit = 0;
  Status status = 0;
  // The rating is not passed in, so what this works out for the cycle is kept outside the returned
  // request. The last call therefore decides which cycle the next rating finds. Its liquid and
  // suction temperatures must agree with the 2 K and 5 K set above.
  refrig::compute_cycle_properties(
      medium, {.mode = refrig::CycleMode::everything, .te = te, .tc = tc, .liquid = tc - 2, .suction = te + 5}, limit,
      status);
  // An ASSERT would not compile here, because it returns nothing and this function returns a
  // rating.
  EXPECT_EQ(status, 0);
  return rating;
}

}  // namespace

TEST(ScrewCurves, meet_the_values_of_their_sheets) {
  // Only the ratio of the pressures is given: 4 becomes 1e5 and 4e5 Pa. These need not be the
  // saturation pressures of te and tc, so each of the three can be varied alone.
  const auto kra = [](Int port, Int medium, Real te, Real tc, Real ratio) {
    Efficiencies found;
    CurveStates at = {
        .medium = medium, .te = te, .tc = tc, .suction_pressure = 1e5f, .discharge_pressure = ratio * 1e5f};
    EXPECT_EQ(find_kra_efficiencies(port, at, found), rated::good);
    return found;
  };
  EXPECT_NEAR(kra(1, r717, -10, 35, 4).isentropic, 0.7461, 1e-4);
  EXPECT_NEAR(kra(1, r717, -10, 35, 4).volumetric, 0.9010, 1e-4);
  EXPECT_NEAR(kra(2, r717, -10, 35, 4.657f).isentropic, 0.7870, 0.004);
  EXPECT_NEAR(kra(3, r22, -35, 40, 11.714f).volumetric, 0.7329, 0.004);
  // 47.5 lies midway, so the mean of both curves is expected: 0.92 - 2 * 0.01267 = 0.89466 and
  // 0.92 - 2 * 0.014 = 0.892 give 0.89333.
  EXPECT_NEAR(kra(1, r12, -10, 47.5f, 3).volumetric, 0.92 - 2 * (0.01267 + 0.014) / 2, 1e-5) << "between 45 and 50 °C";
  // The points at 0 and 20 °C are neighbours.
  EXPECT_NEAR(kra(1, r717, -30, 10, 3).volumetric,
              (kra(1, r717, -30, 0, 3).volumetric + kra(1, r717, -30, 20, 3).volumetric) / 2, 1e-6);

  EXPECT_NEAR(krb_torque(1, 3, 35, 2950), 86.99, 0.01);
  EXPECT_NEAR(krb_torque(2, 9, 35, 2950), 0.96 * 71.81, 0.4);
  EXPECT_NEAR(krb_torque(2, 7.001, 35, 2950), krb_torque(2, 6.999, 35, 2950), 0.1) << "two tables meet here";
  // Dividing by the value at 2950 rpm leaves the factor for speed alone: at 1450 rpm three
  // quarters of the volumetric efficiency remain, while the torque rises by 7 %.
  for (const auto& [rpm, volumetric, torque] : {std::array{1450.0, 0.75, 1.07}, {3550.0, 1.02, 0.985}}) {
    EXPECT_NEAR(krb_volumetric_efficiency(1, 3, 35, rpm) / krb_volumetric_efficiency(1, 3, 35, 2950), volumetric, 1e-6);
    EXPECT_NEAR(krb_torque(1, 3, 35, rpm) / krb_torque(1, 3, 35, 2950), torque, 1e-6);
  }

  TorqueCurvePoint point;
  constexpr double ps = 0.8;  // bar, on the first curve of the sheet
  // Names padded with blanks must be found as well as the bare ones in the other calls. The
  // pressures go in as Pa, whereas the polynomials below take ps in bar.
  ASSERT_EQ(find_brenna_geared_curves("LK  ", "13 ", 1, r717, 0.8e5f, 1.901142e5f, point), 0);
  EXPECT_NEAR(point.volumetric_efficiency, 0.7516418 + ps * (0.37207013 + ps * (-0.35408837 + ps * 0.12248692)), 1e-6);
  // The sheet's polynomial has no cubic term, hence ps * ps before the last coefficient. At 0.8
  // bar the bracket is 57.53 and the torque 28.24.
  EXPECT_NEAR(point.torque, 0.490917 * (48.87559 + ps * (36.49381 + ps * (-34.984848 + ps * ps * 4.5169))), 1e-4);
  ASSERT_EQ(find_brenna_81_curves("NRV ", "81 ", 1, r717, 2.9075e5f, 13.504e5f, point), 0);
  EXPECT_NEAR(point.volumetric_efficiency, 0.882, 0.005);
  EXPECT_NEAR(point.torque, 540.2, 2.7);
}

TEST(ScrewCurves, refuse_what_they_do_not_know) {
  struct Case {
    const char* about;
    // One signature for all three finders lets a row name the one it tests.
    Status (*find)(std::string_view, std::string_view, Int, Int, Real, Real, TorqueCurvePoint&);
    const char *family, *size;
    Int port, medium;
    Real ps, pd;
    Status status;
  };
  // The first row shows that a finder can succeed with such arguments. In the others, 2 stands for
  // a refrigerant without curves and 1 for any other refusal. A difference of 0.05 bar, from 3 to
  // 3.05, already counts as none.
  const Case cases[] = {
      {"good", find_brenna_81_curves, "LK", "89", 2, r134a, 2e5f, 9e5f, 0},
      {"third port", find_brenna_81_curves, "NRV", "81", 3, r717, 3e5f, 13e5f, 1},
      {"free volume ratio", find_brenna_81_curves, "NRV", "81", free_volume_ratio, r717, 3e5f, 13e5f, 1},
      {"no pressure difference", find_brenna_81_curves, "NRV", "81", 1, r717, 3e5f, 3.05e5f, 1},
      {"no pressure", find_brenna_93_curves, "LK", "93", 1, r717, 0, 3e5f, 1},
      {"refrigerant", find_brenna_93_curves, "LK", "93", 1, r134a, 3e5f, 13e5f, 2},
      {"size", find_brenna_24_curves, "LM", "19", 1, r717, 3e5f, 13e5f, 1},
      {"family", find_brenna_24_curves, "NRV", "24", 1, r717, 3e5f, 13e5f, 1},
  };
  for (const Case& c : cases) {
    TorqueCurvePoint point;
    EXPECT_EQ(c.find(c.family, c.size, c.port, c.medium, c.ps, c.pd, point), c.status) << c.about;
  }
}

TEST(ScrewFamilyRatings, refuse_with_the_reason) {
  struct Case {
    const char* about;
    Int type_code;
    const char *family, *model;
    Int medium;
    Status status;
    void (*change)(FamilyRating&) = nullptr;
  };
  // The two R12 rows differ only in the oil flow, which shows that its absence is the reason for
  // the refusal and not the refrigerant itself.
  const Case cases[] = {
      {"length", 6, "KRA", "436X", r717, rated::unknown_compressor},
      {"port", 6, "KRA", "436M", r717, rated::unknown_compressor, [](FamilyRating& r) { r.port_number = 4; }},
      {"refrigerant", 6, "KRA", "436M", r134a, rated::wrong_refrigerant},
      {"R12 without an oil flow", 6, "KRA", "436B", r12, rated::wrong_refrigerant},
      {"R12 with one", 6, "KRA", "436B", r12, rated::good, [](FamilyRating& r) { r.oil_flow = 0.005f; }},
      {"KRB runs on R22 alone", 8, "KRB", "113S", r717, rated::wrong_refrigerant},
      {"KRB is not cooled by injection", 8, "KRB", "113S", r22, rated::unknown_compressor,
       [](FamilyRating& r) { r.oil_cooling = OilCooling::injection; }},
      {"speed", 9, "KRA", "347H", r717, rated::wrong_speed, [](FamilyRating& r) { r.speed = 0; }},
      {"large KRA on R12", 9, "KRA", "347H", r12, rated::wrong_refrigerant},
      {"injection with R134a", 21, "LK", "26", r134a, rated::injection_refused,
       [](FamilyRating& r) { r.oil_cooling = OilCooling::injection; }},
      {"a large LK has no curves for R134a", 23, "LK", "93", r134a, rated::wrong_refrigerant},
  };
  for (const Case& c : cases) {
    FamilyRating rating = request(c.type_code, c.family, c.model, c.medium, -10, 35);
    // Comes after the request is filled in, so that a row can overwrite its defaults.
    if (c.change) c.change(rating);
    const Status status = rate_by_family(rating);
    EXPECT_EQ(status, c.status) << c.about;
  }
}

TEST(ScrewFamilyRatings, hold_the_load_within_what_the_machine_can_do) {
  struct Case {
    const char* about;
    Int type_code;
    const char *family, *model;
    Real asked, load, speed;  // %, 1/s
  };
  // A slide valve changes the load at a constant 49.5 1/s. The converter rows change the speed
  // instead, by two thirds of 1/s for each per cent: 60 % is 40 1/s, and the lowest load of 30 %
  // is 20 1/s.
  constexpr Case cases[] = {
      {"slide of a KRA", 6, "KRA", "436M", 5, 10, 49.5f},
      {"above full load", 6, "KRA", "436M", 120, 100, 49.5f},
      {"slide of a large KRA", 9, "KRA", "347H", 10, 15, 49.5f},
      {"KRB has none", 8, "KRB", "113S", 50, 100, 49.5f},
      {"gear", 21, "LK", "13", 50, 100, 49.5f},
      {"converter", 24, "LM", "24", 60, 60, 40},
      {"converter, load that floats round up", 24, "LM", "24", 75, 75, 50},
      {"slowest converter", 24, "LM", "24", 10, 30, 20},
      {"slide of a NRV", 22, "NRV", "81", 60, 60, 49.5f},
  };
  constexpr Int slot = records::message_slot::high_stage;
  records::message_register.current_message_slot = slot;
  for (const Case& c : cases) {
    FamilyRating rating = request(c.type_code, c.family, c.model, c.type_code == type::krb_090 ? r22 : r717, -10, 35);
    // Copied before the load is set, so it keeps the default load and serves as the measure for
    // the shares below.
    FamilyRating full = rating;
    rating.load = c.asked;
    // The rating with the asked load comes last, so that the messages read afterwards are not
    // those of the full one.
    for (FamilyRating* each : {&full, &rating}) {
      const Status status = rate_by_family(*each);
      ASSERT_EQ(status, rated::good) << c.about;
    }
    EXPECT_NEAR(rating.load, c.load, 0.05) << c.about;
    // Only a load that was raised is reported, not one cut from 120 to 100 %. Nothing in this loop
    // clears the slot, so the second row also shows that the message of the first does not linger.
    EXPECT_EQ(high_stage_messages.has(message::stage::load_raised), c.load > c.asked) << c.about;
    EXPECT_NEAR(rating.speed, c.speed, 0.01) << c.about;
    if (c.type_code == type::lm_19) continue;
    EXPECT_NEAR(rating.mass_flow, full.mass_flow * rating.load / 100, 1e-4) << c.about;
    // Power may not fall faster than the load: at 60 % load at least 60 % of the full power is
    // needed, less a margin of 0.1.
    EXPECT_GE(rating.shaft_power, full.shaft_power * rating.load / 100 - 0.1) << c.about << ": idle losses";
  }
}

TEST(ScrewFamilyRatings, count_the_load_of_the_better_port_in_its_own_capacity) {
  FamilyRating port_1 = request(22, "NRV", "85", r717, -30, 35), port_2 = port_1;
  port_2.port_number = 2;
  FamilyRating full = port_2;
  ASSERT_EQ(rate_by_family(full), rated::good);
  port_1.load = port_2.load = 50;
  // Another rating before must not leave anything behind.
  FamilyRating other = request(22, "NRV", "89", r22, 0, 35);
  ASSERT_EQ(rate_by_family(other), rated::good);
  // The result is dropped on purpose. The call brings back the ammonia cycle at -30 and 35 °C
  // after the R22 request above replaced it, and without it both ports would be rated on the wrong
  // cycle.
  request(22, "NRV", "85", r717, -30, 35);
  ASSERT_EQ(rate_by_family(port_2), rated::good);
  ASSERT_EQ(rate_by_family(port_1), rated::good);
  // Half load means half of what port 2 itself can do, which is why the full rating was made with
  // port 2 too.
  EXPECT_NEAR(port_2.cooling_capacity, 0.5 * full.cooling_capacity, 0.001 * port_2.cooling_capacity);
  EXPECT_LT(port_2.shaft_power, port_1.shaft_power) << "its volume ratio fits the pressures";
  EXPECT_FLOAT_EQ(port_2.load, 50);
}

TEST(ScrewFamilyRatings, let_a_slide_valve_save_power_steadily_at_any_pressure_ratio) {
  for (const Int medium : {r717, r22}) {
    for (const auto& [port, economizer] : {std::pair{1, false}, {1, true}, {2, true}}) {
      for (const Real ratio : {1.2f, 1.7f, 5.0f, 17.0f, 20.5f, 22.5f, 30.0f}) {
        Real last = 1;
        for (int percent = 98; percent >= 30; percent -= 2) {
          LoadShares share = {0.01 * percent, 1};
          // The discharge pressure stays at 12e5 Pa and the ratio sets the suction pressure: 5
          // gives 2.4e5 Pa. Power starts from a share of 1 and may stay level or fall by less than
          // 0.035 for every 2 % of load, so a jump between curves shows up at any step.
          ASSERT_EQ(find_slide_part_load({type::nrv_81, port, economizer, medium, 12e5f / ratio, 12e5f}, share), 0);
          const Real power = Real(share.power);
          EXPECT_LE(power, last) << percent << " % at ratio " << ratio << ", port " << port;
          EXPECT_GT(power, last - 0.035f) << percent << " % at ratio " << ratio << ", port " << port;
          last = power;
        }
      }
    }
  }
}

TEST(ScrewFamilyRatings, fill_in_the_oil_data_that_are_not_given) {
  struct Case {
    const char* about;
    Int type_code;
    const char* model;
    Int medium;
    OilCooling cooling;
    Real tc, temperature;
  };
  constexpr Case cases[] = {
      {"injection, ammonia", 6, "436H", r717, OilCooling::injection, 30, 50},
      {"injection, R22", 6, "436H", r22, OilCooling::injection, 35, 65},
      {"water, R12", 6, "436H", r12, OilCooling::water, 35, 45},
      {"water, R22", 6, "436H", r22, OilCooling::water, 35, 50},
      {"refrigerant counts as water", 6, "436H", r22, OilCooling::refrigerant, 45, 50},
      {"a large KRA knows it", 9, "447H", r22, OilCooling::refrigerant, 45, 55},
  };
  for (const Case& c : cases) {
    FamilyRating rating = request(c.type_code, "KRA", c.model, c.medium, -10, c.tc);
    rating.oil_cooling = c.cooling;
    ASSERT_EQ(rate_by_family(rating), rated::good) << c.about;
    // The request leaves this field alone, so the value comes from the rating. The 436H also gets
    // an oil flow for R12 here, while the 436B above is refused until one is given.
    EXPECT_EQ(rating.oil_inlet_temperature, c.temperature) << c.about;
    EXPECT_GT(rating.oil_density, 800) << c.about;
    EXPECT_GT(rating.oil_flow, 0) << c.about;
  }
}
