#include "reffluid/common/fluid_information.h"
#include "reffluid/equations/helmholtz_equation.h"
#include "reffluid/equations/model_dispatch.h"
#include "reffluid/equations/state_properties.h"
#include "reffluid/saturation/saturation_at_temperature.h"
#include "tests/reffluid/fluid_system.h"
#include "tests/reffluid/water.h"

namespace reffluid {
namespace {

TEST(PublishedValues, WaterMeetsTheCheckTableOfItsRelease) {
  FluidFile file(water_equation);
  ErrorReport report;
  set_up_helmholtz_equation(file, 1, "7732-18-5", report);
  ASSERT_EQ(report.number, 0) << report.message();

  // Table 6: residual part at 500 K, 838.025 kg/m³ and at 647 K, 358 kg/m³, nine digits.
  const struct {
    double t, density;
    HelmholtzDerivatives expected;  // d03 is not in the table
  } states[] = {
      {500, 838.025, {-0.342693206e1, -0.364366650, 0.856063701, 0, -0.581403435e1, -0.112176915e1, -0.223440737e1}},
      {647, 358, {-0.121202657e1, -0.714012024, 0.475730696, 0, -0.321722501e1, -0.133214720e1, -0.996029507e1}},
  };
  for (const auto& [t, density, expected] : states) {
    const HelmholtzDerivatives found = helmholtz_residual_energy(1, 647.096 / t, density / 322);
    for (const auto derivative : {&HelmholtzDerivatives::d00, &HelmholtzDerivatives::d01, &HelmholtzDerivatives::d02,
                                  &HelmholtzDerivatives::d10, &HelmholtzDerivatives::d11, &HelmholtzDerivatives::d20}) {
      EXPECT_NEAR(found.*derivative, expected.*derivative, 1e-8) << t << " K";
    }
    const auto second = [&](double delta) { return helmholtz_residual_energy(1, 647.096 / t, delta).d02; };
    const double delta = density / 322, step = 1e-5;
    EXPECT_NEAR(found.d03, (second(delta + step) - second(delta - step)) / (2 * step), 1e-5 * std::abs(found.d03));
  }
}

// ASHRAE Handbook Fundamentals, chapter "Thermophysical properties of refrigerants": normal boiling point, latent heat
// there, and saturation pressure and liquid density at 25 °C. 0: not in the table, or above the critical point.
struct Published {
  const char* fluid;
  double t_boiling, latent_heat, p_25, density_25;  // K, kJ/kg, kPa, kg/m³
};
// clang-format off
constexpr Published published_values[] = {
    {"AMMONIA", 239.82, 1370.0, 1003, 602.8},
    {"BUTANE", 272.66, 385.7, 243, 573},
    {"CO2", 0, 0, 6434, 710.5},
    {"ETHANE", 184.57, 489.0, 4190, 315},
    {"ISOBUTAN", 261.40, 365.1, 350.5, 550.6},
    {"PROPANE", 231.04, 425.6, 952, 492.4},
    {"PROPYLEN", 225.46, 439.0, 1154, 505.3},
    {"R11", 296.86, 181.4, 105.7, 1476.5},
    {"R12", 243.40, 166.2, 651, 1311},
    {"R125", 225.06, 164.1, 1378, 1189},
    {"R13", 191.67, 149.5, 0, 0},
    {"R134A", 247.08, 217.0, 665.4, 1206.7},
    {"R143A", 225.91, 226.8, 1262, 930},
    {"R152A", 249.13, 330.0, 596.5, 899.5},
    {"R22", 232.34, 233.8, 1044, 1190.7},
    {"R23", 191.13, 239.0, 0, 0},
    {"R32", 221.50, 381.9, 1690, 961},
};
// clang-format on

TEST(PublishedValues, SaturatedRefrigerants) {
  for (const auto& [name, t_boiling, latent_heat, p_25, density_25] : published_values) {
    load_fluids(name);
    const double molar_mass = mixture_molar_mass(pure);
    SaturationState state;
    ErrorReport report;
    if (t_boiling > 0) {
      find_saturation_at_temperature(t_boiling, pure, liquid_phase, state, report);
      ASSERT_EQ(report.number, 0) << name << ": " << report.message();
      EXPECT_NEAR(state.p, 101.325, 0.003 * 101.325) << name;
      const double latent =
          phase_enthalpy(t_boiling, state.d_vapour, pure) - phase_enthalpy(t_boiling, state.d_liquid, pure);
      EXPECT_NEAR(latent / molar_mass, latent_heat, 0.007 * latent_heat) << name;
    }
    if (p_25 > 0) {
      find_saturation_at_temperature(298.15, pure, liquid_phase, state, report);
      ASSERT_EQ(report.number, 0) << name << ": " << report.message();
      // The proof of the fluid files allows R11 0.7 % of vapour pressure.
      const double tolerance = std::string(name) == "R11" ? 0.007 : 0.003;
      EXPECT_NEAR(state.p, p_25, tolerance * p_25) << name;
      EXPECT_NEAR(state.d_liquid * molar_mass, density_25, 0.003 * density_25) << name;
    }
  }
}

TEST(PublishedValues, CompiledInFluidsHaveTheirSaturationPressure) {
  // R134a and R123 as the 32-coefficient equation of McLinden and others has them (ASHRAE Transactions 95, 1989;
  // Younglove and McLinden, J. Phys. Chem. Ref. Data 23, 1994): 665.4 and 91.4 kPa at 25 °C.
  for (const auto& [cas_no, pressure] : {std::pair("811-97-2", 665.4), std::pair("306-83-2", 91.4)}) {
    ErrorReport report;
    const ModelCode equation = "BWR";
    choose_models("EOS", equation, {&equation, 1}, report);
    ModelCode reference = "IIR";
    const std::string file = "BDATA " + std::string(cas_no);
    load_fluid_system({&file, 1}, "", reference, report);
    ASSERT_EQ(report.number, 0) << report.message();
    SaturationState state;
    find_saturation_at_temperature(298.15, pure, liquid_phase, state, report);
    EXPECT_NEAR(state.p, pressure, 0.001 * pressure);
  }
}

// Temperature-pressure charts for refrigeration service (psig at 70 °F and 120 °F), as the refrigerants' makers and the
// makers of controls publish them; they round to whole pounds.
TEST(PublishedValues, BlendsMeetTheServiceCharts) {
  const struct {
    const char *blend, *components;
    Composition mass;
    double bubble_70, dew_70, bubble_120, dew_120;  // 0: not in the chart
  } charts[] = {
      {"R404A", "R125+R143A+R134A", {0.44, 0.52, 0.04}, 149, 147, 311, 310},
      {"R407C", "R32+R125+R134A", {0.23, 0.25, 0.52}, 140, 117, 298, 266},
      {"R410A", "R32+R125", {0.5, 0.5}, 201, 201, 418, 417},
      {"R507A", "R125+R143A", {0.5, 0.5}, 153, 153, 319, 319},
  };
  for (const auto& [blend, components, mass, bubble_70, dew_70, bubble_120, dew_120] : charts) {
    load_fluids(components);
    Composition x;
    convert_to_mole_fractions(mass, x);
    const struct {
      double t;
      Int side;
      double psig;
    } points[] = {{294.26, liquid_phase, bubble_70},
                  {294.26, vapour_phase, dew_70},
                  {322.04, liquid_phase, bubble_120},
                  {322.04, vapour_phase, dew_120}};
    for (const auto& [t, side, psig] : points) {
      const double pressure = (psig + 14.696) * 6.894757;
      SaturationState state;
      ErrorReport report;
      find_saturation_at_temperature(t, x, side, state, report);
      ASSERT_EQ(report.number, 0) << blend << ": " << report.message();
      EXPECT_NEAR(state.p, pressure, 0.01 * pressure) << blend << " at " << t << " K, side " << side;
    }
  }
}

// ASHRAE Standard 34, "Designation and safety classification of refrigerants": bubble and dew point of the blends at
// 101.325 kPa, given to 0.1 K.
TEST(PublishedValues, BlendsBoilWhereTheirStandardSays) {
  const struct {
    const char *blend, *components;
    Composition mass;
    double bubble, dew;  // °C
  } blends[] = {
      {"R404A", "R125+R143A+R134A", {0.44, 0.52, 0.04}, -46.2, -45.5},
      {"R407C", "R32+R125+R134A", {0.23, 0.25, 0.52}, -43.6, -36.6},
      {"R410A", "R32+R125", {0.5, 0.5}, -51.4, -51.4},
      {"R507A", "R125+R143A", {0.5, 0.5}, -46.7, -46.7},
  };
  for (const auto& [blend, components, mass, bubble, dew] : blends) {
    load_fluids(components);
    Composition x;
    convert_to_mole_fractions(mass, x);
    for (const auto& [side, celsius] : {std::pair(liquid_phase, bubble), std::pair(vapour_phase, dew)}) {
      SaturationState state;
      ErrorReport report;
      find_saturation_at_temperature(celsius + 273.15, x, side, state, report);
      ASSERT_EQ(report.number, 0) << blend << ": " << report.message();
      EXPECT_NEAR(state.p, 101.325, 0.01 * 101.325) << blend << ", side " << side;
    }
  }
}

}  // namespace
}  // namespace reffluid
