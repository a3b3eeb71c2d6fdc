/*
 * Compares the boiling and condensation correlations, and the mean temperature differences that go
 * with them, with published formulas, worked examples and balances written out here. Most tests
 * build a Fluid, which sets up a refrigerant in the global records and copies its saturation
 * values, then call one correlation and compare the coefficient within the scatter to be expected.
 * The remaining checks cover refused input, where the status names the reason and the coefficient
 * is 0. Heat loads go in as kW and latent heat is in kJ/kg, while the formulas here work in W and
 * J, hence the many factors of 1000.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "exchanger/common/refrigerant_values.h"
#include "exchanger/phase_change/bundle_boiling.h"
#include "exchanger/phase_change/film_condensation.h"
#include "exchanger/phase_change/pool_boiling.h"
#include "exchanger/phase_change/shell_condensation.h"
#include "exchanger/run_state.h"
#include "exchanger/two_phase/mean_temperature_difference.h"
#include "records/instances.h"
#include "refrig/common/fluid_slots.h"
#include "refrig/mixtures/constants.h"

using namespace exchanger;

namespace {

constexpr double gravity = 9.81;  // m/s²

/// A refrigerant at its saturation temperature.
struct Fluid {
  Int code;
  Real celsius;
  records::CycleValues values;

  // Clears all records before it sets up its refrigerant, so it has to come before anything else a
  // test puts there. A second Fluid wipes the slots of the first, whose copied values stay usable.
  Fluid(Int code, Real celsius) : code(code), celsius(celsius) {
    records::reset_records();
    forget_run_state();
    records::poller_state.data_path = DATA_FOLDER "/";
    Status status = -1;
    refrig::set_up_fluid(code, status);
    EXPECT_EQ(status, 0);
    // The same temperature is given three times, so the evaporating values describe saturation at
    // that temperature. The condensation tests read them too, at 35 or 40 °C.
    EXPECT_EQ(copy_cycle_values(code, {celsius, celsius, celsius}, values), 0);
  }
  double liquid_density() const { return 1 / values.evaporating_liquid_volume; }
  double vapour_density() const { return 1 / values.evaporating_vapour_volume; }
  double reduced_pressure() const { return values.evaporating_pressure / refrig::critical_pressure(code); }
};

// A plain tube returns early and keeps its fin data unset, which a later test uses to provoke a
// refusal. Every other kind gets the same fins, so differences between kinds come from the
// correlation and not from the tube.
records::TubeRecord tube_of_kind(Int kind) {
  records::TubeRecord tube;
  tube.layout_code = kind;
  tube.outer_diameter = tube.root_diameter = 0.020f;
  if (kind == outer_kind::plain) return tube;
  tube.outer_diameter = 0.019f;
  tube.root_diameter = 0.0175f;
  tube.fin_thickness = 0.0004f;
  tube.fin_conductivity = 380;
  tube.fin_pitch = 0.00135f;
  tube.fin_share = 0.75f;
  return tube;
}

/// M. G. Cooper, Adv. Heat Transfer 16 (1984) 157, for plain tubes; his data scatter by 30 %.
TEST(PoolBoiling, PlainTubesAgreeWithCooper) {
  const struct {
    Int code;
    Real celsius;
    double molar_mass;
  } fluids[] = {{21, -10, 17.03}, {21, 5, 17.03}, {14, -10, 102.03}, {14, 5, 102.03}, {6, 0, 86.47}, {61, -30, 97.6}};
  for (const auto& f : fluids) {
    const Fluid fluid(f.code, f.celsius);
    const double p = fluid.reduced_pressure();
    for (const Real flux : {2000.0f, 10000.0f, 30000.0f}) {
      Status status = -1;
      // The heat load in kW is spread over 1 m², so flux / 1000 here is the same flux that the
      // formula below takes in W/m².
      const Real found = pool_boiling_coefficient(outer_kind::plain, tube_of_kind(outer_kind::plain),
                                                  {fluid.values, f.code, f.celsius, flux / 1000, 1, 100}, status);
      ASSERT_EQ(status, 0);
      const double cooper =
          55 * std::pow(p, 0.12) * std::pow(-std::log10(p), -0.55) / std::sqrt(f.molar_mass) * std::pow(flux, 0.67);
      EXPECT_NEAR(found, cooper, 0.3 * cooper) << f.code << " " << f.celsius << " " << flux;
    }
  }
}

TEST(PoolBoiling, EveryKindOfTubeAnswersOrSaysWhyNot) {
  struct Case {
    const char* about;
    Int refrigerant, kind;
    Status status;
    // Refused cases have 0 for both limits. Together the two comparisons then demand a coefficient
    // of exactly 0.
    double least, most;  // multiples of the plain tube
  };
  constexpr Case cases[] = {
      {"low fins, on their whole surface", 14, 1, 0, 0.8, 1.2},
      {"first enhanced", 14, 3, 0, 1, 8},
      {"the same", 14, 9, 0, 1, 8},
      {"second enhanced", 14, 4, 0, 1, 8},
      {"the same", 14, 8, 0, 1, 8},
      {"special", 14, 10, 0, 1, 8},
      {"special, ammonia", 21, 10, 1, 0, 0},
      {"unknown kind", 14, 7, 2, 0, 0},
  };
  for (const Case& c : cases) {
    const Fluid fluid(c.refrigerant, 0);
    const PoolBoiling boiling{fluid.values, c.refrigerant, 0, 10, 1, 100};
    Status status = -1;
    // The status of this call is overwritten by the next one; only the tube under test is judged
    // by it.
    const Real plain = pool_boiling_coefficient(outer_kind::plain, tube_of_kind(2), boiling, status);
    const Real found = pool_boiling_coefficient(c.kind, tube_of_kind(c.kind), boiling, status);
    EXPECT_EQ(status, c.status) << c.about;
    EXPECT_GE(found, c.least * plain) << c.about;
    EXPECT_LE(found, c.most * plain) << c.about;
  }
  // Without fin data a finned tube can't be rated, without heat nothing boils.
  const Fluid fluid(14, 0);
  // Starts at 0 this time, because the calls below have to replace it with an error.
  Status status = 0;
  EXPECT_EQ(pool_boiling_coefficient(1, tube_of_kind(2), {fluid.values, 14, 0, 10, 1, 100}, status), 0);
  EXPECT_EQ(status, 2);
  // The area is 0 here, so there is no heat flux to work with.
  EXPECT_EQ(pool_boiling_coefficient(2, tube_of_kind(2), {fluid.values, 14, 0, 10, 0, 100}, status), 0);
  EXPECT_EQ(status, 2);
}

TEST(PoolBoiling, BlendBoilsLikeItsComponentsInSeries) {
  const Fluid fluid(66, -10);  // R407C
  // Kept to show that the blend calculation leaves this slot, and the choice of the current slot,
  // as it found them.
  const auto slot_before = records::medium_slots.slot[7];
  Status status = -1;
  const PoolBoiling boiling{fluid.values, 66, -10, 10, 1, 100};
  const Real as_pure = pool_boiling_coefficient(2, tube_of_kind(2), boiling, status);
  const Real blend = blend_pool_boiling_coefficient(2, tube_of_kind(2), boiling, status);
  ASSERT_EQ(status, 0);
  EXPECT_NEAR(blend, as_pure, 0.4 * as_pure);
  EXPECT_EQ(records::medium_slots.current_slot, 1);
  EXPECT_EQ(std::memcmp(&slot_before, &records::medium_slots.slot[7], sizeof slot_before), 0);

  // Building this fluid resets the records, so the slot checks have to be finished by now.
  const Fluid pure(14, -10);
  const PoolBoiling of_pure{pure.values, 14, -10, 10, 1, 100};
  // A pure refrigerant has to take the plain route and give the identical number, not just a close
  // one.
  EXPECT_EQ(blend_pool_boiling_coefficient(2, tube_of_kind(2), of_pure, status),
            pool_boiling_coefficient(2, tube_of_kind(2), of_pure, status));
}

/// A flooded bundle of the catalogue's size.
constexpr FloodedBundle bundle{.tubes = 172,
                               .diameter = 0.38f,
                               .tube_diameter = 0.020f,
                               .pitch = 0.0318f,
                               .pattern = tube_pattern::staggered,
                               .length = 2.34f,
                               .shell_diameter = 0.41f,
                               .tube_conductance = 1700};

TEST(BundleBoiling, CirculationHelpsUpToTwicePoolBoiling) {
  // The area belongs to the bundle above: 172 · π · 0.020 · 2.34 = 25.3 m². 200 kW on it are about
  // 7.9 kW/m².
  const Fluid fluid(21, 0);
  const PoolBoiling boiling{fluid.values, 21, 0, 200, 25.3f, 172};
  Status status = -1;
  const Real pool = pool_boiling_coefficient(2, tube_of_kind(2), boiling, status);
  BundleBoiling result;
  find_bundle_boiling(bundle, boiling, 8, 6.5f, result, status);
  ASSERT_EQ(status, 0);
  // The tolerance is a thousandth of pool boiling, so this checks that the result sits on the
  // limit of 2 itself.
  EXPECT_NEAR(result.coefficient, 2 * pool, 0.001 * pool);
  EXPECT_GT(result.exit_quality, 0.0005);
  EXPECT_LT(result.exit_quality, 0.99);
  // With a large difference the model was confirmed to 1.6 times only.
  find_bundle_boiling(bundle, boiling, 8, 15, result, status);
  EXPECT_NEAR(result.coefficient, 1.6 * pool, 0.001 * pool);
  find_bundle_boiling(bundle, boiling, 40, 30, result, status);
  EXPECT_NEAR(result.coefficient, 1.6 * pool, 0.001 * pool) << "and does not stop where the model ends";

  struct Case {
    const char* about;
    FloodedBundle bundle;
    Status status;
  };
  // Copies the bundle and changes one member through a pointer to it, so each case differs from
  // the valid bundle in a single value.
  const auto with = [](auto field, auto value) {
    FloodedBundle changed = bundle;
    changed.*field = value;
    return changed;
  };
  // The first two are too small for circulation to count and fall back on pool boiling. The others
  // leave no gap between tubes (pitch 0.020 equals the diameter) or beside the bundle (0.38 in
  // 0.38), or have a pattern that is not known.
  const Case cases[] = {
      {"small bundle", with(&FloodedBundle::tubes, 9.0f), 0},
      {"short tubes", with(&FloodedBundle::length, 0.4f), 0},
      {"tubes touch", with(&FloodedBundle::pitch, 0.02f), 1},
      {"no room beside the bundle", with(&FloodedBundle::shell_diameter, 0.38f), 1},
      {"unknown pattern", with(&FloodedBundle::pattern, 3), 1},
  };
  for (const Case& c : cases) {
    find_bundle_boiling(c.bundle, boiling, 8, 6.5f, result, status);
    EXPECT_EQ(status, c.status) << c.about;
    if (c.status != 0) continue;
    // Compared for equality: the fallback is the pool boiling value itself, without any factor.
    EXPECT_EQ(result.coefficient, pool) << c.about;
  }
}

/// What the circulating liquid carries off as vapour is what the tubes transfer. The circulation is worked out here
/// from its balance of lift, friction and acceleration.
TEST(BundleBoiling, TheVapourThatLeavesTheBundleCarriesItsHeat) {
  const Fluid fluid(21, 0);
  const auto& v = fluid.values;
  constexpr double driving = 8, g = 9.81;
  BundleBoiling result;
  Status status = -1;
  // A duty so large that the limit of twice pool boiling does not hide the coefficient.
  find_bundle_boiling(bundle, {v, 21, 0, 2000, 25.3f, 172}, driving, 6.5f, result, status);
  ASSERT_EQ(status, 0);
  const double d = bundle.tube_diameter, p = bundle.pitch, height = bundle.diameter, r = 1000 * v.latent_heat;
  // Expansion is the density ratio of liquid to vapour less 1. Times the exit quality it gives y,
  // the growth in volume on the way through the bundle.
  const double liquid = 1 / v.evaporating_liquid_volume, expansion = liquid * v.evaporating_vapour_volume - 1;
  const double y = expansion * result.exit_quality;
  // 273e3 is the fluid's 0 °C in kelvin times 1000 for a heat capacity in kJ. It has to change
  // along with the temperature of the fluid.
  const double head = 273e3 * v.evaporating_liquid_heat_capacity * g * height * std::pow(expansion / r, 2);
  const double galileo = std::pow(liquid * d / v.evaporating_liquid_viscosity, 2) * g * height;
  // 1.103 p² - d² is the free area of a triangular layout: 4 · (√3/2) / π = 1.103. The exponent
  // 1.733 is 2 - 0.267, since friction grows with the square of the mass flux but its factor falls
  // with the power 0.267.
  const double friction = 2 * std::pow(0.45 * height * (1.103 * p * p - d * d) / std::pow(p - d, 3), 2 / 1.733) *
                          (y * y / (2 * (head + y)) + 1) *
                          std::pow((4 * (head + y) / (y * y) + y) / galileo, 0.267 / 1.733);
  // The term y - ln(1 + y) is 0 without vapour, so without boiling there is no circulation.
  const double mass_flux = liquid * std::sqrt(g * height * (y - std::log(1 + y)) / (head + y) / (friction + y));
  const double carried = result.exit_quality * mass_flux * height * r / (4 * bundle.tubes * d);
  // Heat flux times the resistances of boiling film and tube has to use up the driving 8 K, so the
  // ratio is 1.
  EXPECT_NEAR(carried * (1 / result.coefficient + 1 / bundle.tube_conductance) / driving, 1, 0.01);
}

TEST(BundleBoiling, ABracketKeepsTheRootBetweenItsEnds) {
  // The ends each come with their function value: 2 - x² is 2 at x = 0 and -14 at x = 4. The
  // differing signs are what guarantees a root in between.
  RootBracket bracket{0, 2, 4, -14};
  double x = 0;
  for (int halvings = 0; halvings < 20; ++halvings) {
    x = (bracket.a + bracket.b) / 2;
    if (narrow_bracket(bracket, x, 2 - x * x, 0.001)) break;
  }
  // Near the root a remainder of 0.001 in 2 - x² means 0.001 / (2 · 1.414) = 0.00035 in x, just
  // inside this tolerance.
  EXPECT_NEAR(x, std::sqrt(2.0), 0.0004);
}

/// A. Zukauskas, Adv. Heat Transfer 8 (1972) 93: staggered banks with close tubes, Nu = 0.35 (a/b)^0.2 Re^0.6 Pr^0.36
/// at the velocity between the tubes.
TEST(BundleBoiling, CrossFlowAgreesWithZukauskas) {
  constexpr FluidProperties water{998.2f, 4.182f, 0.001002f, 0.5984f};
  FloodedBundle bank = bundle;
  bank.pitch = 0.026f;
  // Narrow is the open share of the front, 1 - 0.020 / 0.026 = 0.23; a and b are the pitches
  // across and along the flow in tube diameters. The Prandtl number follows from the water values:
  // 4182 · 0.001002 / 0.5984 = 7.0.
  const double narrow = 1 - 0.020 / 0.026, a = 1.3, b = 1.3 * std::sqrt(3) / 2, prandtl = 7.0;
  for (const double reynolds : {1500.0, 5000.0, 20000.0}) {
    const double mass_flux = reynolds * water.viscosity / 0.020;  // between the tubes
    Status status = -1;
    // The function takes the flow over the whole front, so the flux between the tubes is
    // multiplied by the open share. At Reynolds 5000 that is 250 kg/m²s in the gaps and 58 in
    // front of the bank.
    const Real found = bundle_film_coefficient(Real(mass_flux * narrow), 1, bank, water, water.viscosity, status);
    ASSERT_EQ(status, 0);
    const double zukauskas =
        0.35 * std::pow(a / b, 0.2) * std::pow(reynolds, 0.6) * std::pow(prandtl, 0.36) * water.conductivity / 0.020;
    EXPECT_NEAR(found, zukauskas, 0.35 * zukauskas) << reynolds;
  }
}

/// Nusselt's film with the heat flux in place of the temperature difference: 0.655 around a level tube, 0.925 on an
/// upright one (Incropera and DeWitt, Fundamentals of Heat and Mass Transfer, section 10.9).
TEST(Condensation, PlainTubesAgreeWithNusselt) {
  const Fluid fluid(21, 35);
  const auto& v = fluid.values;
  Apparatus apparatus;
  apparatus.tube = tube_of_kind(outer_kind::plain);
  apparatus.geometry.transfer_area = 10;
  apparatus.geometry.pass_length = 3;
  apparatus.geometry.row_count = 1;
  const double flux = 8000, density = fluid.liquid_density();
  // The extent is the tube diameter for a level tube and the tube length for an upright one. With
  // the flux given, the film law becomes a cube root instead of a fourth root.
  const auto nusselt = [&](double constant, double extent) {
    return constant * v.evaporating_liquid_conductivity *
           std::cbrt(density * (density - fluid.vapour_density()) * gravity * v.latent_heat * 1000 /
                     (v.evaporating_liquid_viscosity * extent * flux));
  };
  struct Case {
    const char* about;
    Real angle, rows;
    double expected;
    Status status;
  };
  // 64 rows halve the coefficient because 64^(-1/6) = 1/2. Inclined tubes count only the part of
  // gravity across the tube, up to a limit that 75° exceeds.
  const Case cases[] = {
      {"one level tube", 0, 1, nusselt(0.655, 0.020), 0},
      {"the lower of 64 rows get the condensate of the others", 0, 64, nusselt(0.655, 0.020) / 2, 0},
      {"upright", 90, 1, nusselt(0.925, 3), 0},
      {"half-way up: cos(60°)", 60, 1, nusselt(0.655, 0.020) * std::cbrt(0.5), 0},
      {"steep", 75, 1, 0, 2},
      {"no tubes", 0, 0, 0, 3},
  };
  for (const Case& c : cases) {
    apparatus.definition.inclination = c.angle;
    apparatus.geometry.row_count = c.rows;
    Status status = -1;
    // flux / 100 is the load in kW: 8000 W/m² on the 10 m² set above are 80 kW.
    const Real found = shell_condensation_coefficient(apparatus, 21, 35, v, Real(flux / 100), status);
    EXPECT_EQ(status, c.status) << c.about;
    // For the refused cases the tolerance is 0 as well, so the answer has to be exactly 0.
    EXPECT_NEAR(found, c.expected, 0.01 * c.expected) << c.about;
  }
}

/// K. O. Beatty and D. L. Katz, Chem. Eng. Progr. 44 (1948) 55: low fins of halocarbon condensers, on the whole
/// surface.
TEST(Condensation, LowFinsAgreeWithBeattyAndKatz) {
  const Fluid fluid(14, 35);
  const auto& v = fluid.values;
  Apparatus apparatus;
  apparatus.tube = tube_of_kind(outer_kind::low_fins);
  apparatus.geometry.transfer_area = 10;
  apparatus.geometry.pass_length = 3;
  apparatus.geometry.row_count = 1;
  Status status = -1;
  const double found = shell_condensation_coefficient(apparatus, 14, 35, v, 40, status);
  ASSERT_EQ(status, 0);
  // The formula needs a temperature difference, while the function was given a load. 40 kW on 10
  // m² are 4000 W/m², and dividing by the coefficient found gives the difference that belongs to
  // it. A coefficient 10 % higher thus also raises the comparison value by about 2.4 %.
  const double difference = 4000 / found, density = fluid.liquid_density();
  const double film = std::pow(density * density * gravity * std::pow(v.evaporating_liquid_conductivity, 3) *
                                   v.latent_heat * 1000 / (v.evaporating_liquid_viscosity * difference),
                               0.25);
  // The mean height of a fin as the condensate sees it: π · (0.019² - 0.0175²) / (4 · 0.019) =
  // 0.0023 m.
  const double root = 0.0175, tip = 0.019, fin_length = M_PI * (tip * tip - root * root) / (4 * tip);
  // 0.25 and 0.75 are the shares of bare root and fins in the surface; the latter has to match the
  // fin_share in tube_of_kind.
  const double beatty_katz = 0.689 * film * (0.25 / std::pow(root, 0.25) + 1.3 * 0.75 / std::pow(fin_length, 0.25));
  EXPECT_NEAR(found, beatty_katz, 0.2 * beatty_katz);
}

/// J. C. Chato, ASHRAE J. 4 (1962) 52: 0.555 in level tubes.
TEST(Condensation, InsideTubesAgreesWithChato) {
  const Fluid fluid(14, 40);
  const auto& v = fluid.values;
  records::TubeRecord tube;
  tube.tube_type = 2;
  tube.inner_diameter = 0.016f;
  const Condensate film{v.latent_heat, v.evaporating_liquid_volume, v.evaporating_liquid_conductivity,
                        v.evaporating_liquid_viscosity};
  FilmGroups groups;
  for (const Real difference : {1.0f, 5.0f}) {
    Status status = -1;
    const Real found = film_condensation_coefficient(tube, 2, film, difference, groups, status);
    ASSERT_EQ(status, 0);
    const double density = fluid.liquid_density();
    const double chato =
        0.555 * std::pow(density * (density - fluid.vapour_density()) * gravity * std::pow(film.conductivity, 3) *
                             film.latent_heat * 1000 / (film.viscosity * 0.016 * difference),
                         0.25);
    EXPECT_NEAR(found, chato, 0.25 * chato);
  }
  // Starts at 0 so that both refusals below have to set it. They are told apart: 1 for no
  // temperature difference, 2 for the second argument out of range.
  Status status = 0;
  EXPECT_EQ(film_condensation_coefficient(tube, 2, film, 0, groups, status), 0);
  EXPECT_EQ(status, 1);
  EXPECT_EQ(film_condensation_coefficient(tube, 2000, film, 1, groups, status), 0);
  EXPECT_EQ(status, 2);
}

TEST(Condensation, EnhancedTubesKnowTheirRefrigerants) {
  Status status = -1;
  // 100 kW on 10 m² are the 10000 W/m² in the formula below, and 35 °C are its 308.15 K.
  const Real r22 = enhanced_condensation_coefficient(6, 35, 100, 10, status);
  EXPECT_EQ(status, 0);
  // 103069 · 10000^-0.1408 · (2.5005 - 0.0054955 · 308.15)
  EXPECT_NEAR(r22, 22745, 250);
  EXPECT_NEAR(enhanced_condensation_coefficient(14, 35, 100, 10, status), 1.06 * r22, 0.001 * r22);
  EXPECT_EQ(enhanced_condensation_coefficient(51, 35, 100, 10, status),
            enhanced_condensation_coefficient(61, 35, 100, 10, status));  // both are R404A
  // Ammonia has no constants for these tubes and is refused with 2, whereas a missing heat load
  // gives 1.
  EXPECT_EQ(enhanced_condensation_coefficient(21, 35, 100, 10, status), 0);
  EXPECT_EQ(status, 2);
  EXPECT_EQ(enhanced_condensation_coefficient(6, 35, 0, 10, status), 0);
  EXPECT_EQ(status, 1);
  EXPECT_LT(enhanced_bundle_condensation_coefficient(6, 35, 100, 200, 3, 0.019f), 1.2 * r22);
}

TEST(MeanTemperatureDifference, WorkedExamples) {
  // D. Q. Kern, Process Heat Transfer (1950), example 7.3: kerosene 390 to 200 °F, crude oil 100 to 170 °F; he
  // read the correction from a chart.
  const EndTemperatures kern{.refrigerant_in = 170, .refrigerant_out = 100, .medium_in = 390, .medium_out = 200};
  EXPECT_NEAR(lmtd_correction(kern), 0.905, 0.02);
  // By hand: (220 - 100) / ln(220 / 100) = 152.2.
  EXPECT_NEAR(logarithmic_mean(390 - 170, 200 - 100), 152.5, 0.5);
  // Equal streams with half the possible change: 0.80 in the charts of R. A. Bowman et al., Trans. ASME 62 (1940) 283.
  EXPECT_NEAR(lmtd_correction({50, 0, 100, 50}), 0.80, 0.005);
  // 0 is the answer for "no correction" and must not be used as a factor.
  EXPECT_EQ(lmtd_correction({0, 0, 12, 6}), 0);  // no pressure loss: nothing to correct
  // Equal ends would make the formula 0 / 0, so the common value has to be returned directly. Ends
  // of opposite sign have no logarithmic mean and give 0.
  EXPECT_EQ(logarithmic_mean(5, 5), 5);
  EXPECT_EQ(logarithmic_mean(5, -1), 0);

  Status status = -1;
  const EndTemperatures evaporator{.refrigerant_in = 3, .refrigerant_out = 2, .medium_in = 12, .medium_out = 7};
  // One end is fixed at 12 - 3 = 9 K, and the other is sought through the refrigerant temperature.
  // Wanting 9 is the special case of equal ends, at 7 - 9 = -2 °C; wanting 20 pushes the result
  // down to about -31 °C.
  for (const double wanted : {1.0, 5.0, 9.0, 20.0}) {
    const double found = refrigerant_temperature_for_lmtd(evaporator, wanted, status);
    ASSERT_EQ(status, 0) << wanted;
    EXPECT_NEAR(logarithmic_mean(12 - 3, 7 - found), wanted, 0.002 * wanted);
  }
  // Refrigerant at 13 °C is warmer than the medium entering at 12 °C, so no temperature at the
  // other end can help. Below, the medium warms up in an evaporator, which has a status of its
  // own.
  refrigerant_temperature_for_lmtd({13, 2, 12, 7}, 5, status);
  EXPECT_EQ(status, 1);
  refrigerant_temperature_for_lmtd({3, 2, 7, 12}, 5, status);
  EXPECT_EQ(status, 2);
}

TEST(Mixtures, LowerTheCoefficientByTheirMainComponent) {
  records::reset_records();
  forget_run_state();
  auto& slot = records::medium_slots.slot[0];
  slot.component_count = 2;
  // The factor falls from 1 to 0.4 as the share falls from 1 to 0.4; a share of 0 leaves the
  // coefficient as it was.
  for (const auto& [share, factor] : {std::pair{1.0, 1.0}, {0.7, 0.55}, {0.5, 0.41667}, {0.4, 0.4}, {0.0, 1.0}}) {
    slot.composition[0] = share;
    EXPECT_NEAR(correct_coefficient_for_mixture(1000), 1000 * factor, 1) << share;
  }
}

}  // namespace
