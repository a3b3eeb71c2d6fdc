#include "reffluid/fluid_information.h"
#include "reffluid/helmholtz_equation.h"
#include "reffluid/model_dispatch.h"
#include "reffluid/saturation_at_temperature.h"
#include "reffluid/state_properties.h"
#include "tests/reffluid/fluid_system.h"

namespace reffluid {
namespace {

// IAPWS, Revised release on the IAPWS formulation 1995 for the thermodynamic properties of ordinary water substance
// (2016): coefficients of table 2. It has every kind of term that an equation may hold.
constexpr char water[] = R"(273.16
1273
1000000
73.96
PH0
18.015268
273.16
0.611655
55.4967
373.124
0.344292
647.096 22064 17.87371609
647.096 17.87371609
8.314371357587
51 4 5 12 0 0
 0.12533547935523E-1  -0.5   1 0
 0.78957634722828E1    0.875 1 0
-0.87803203303561E1    1     1 0
 0.31802509345418      0.5   2 0
-0.26145533859358      0.75  2 0
-0.78199751687981E-2   0.375 3 0
 0.88089493102134E-2   1     4 0
-0.66856572307965      4  1 1
 0.20433810950965      6  1 1
-0.66212605039687E-4  12  1 1
-0.19232721156002      1  2 1
-0.25709043003438      5  2 1
 0.16074868486251      4  3 1
-0.40092828925807E-1   2  4 1
 0.39343422603254E-6  13  4 1
-0.75941377088144E-5   9  5 1
 0.56250979351888E-3   3  7 1
-0.15608652257135E-4   4  9 1
 0.11537996422951E-8  11 10 1
 0.36582165144204E-6   4 11 1
-0.13251180074668E-11 13 13 1
-0.62639586912454E-9   1 15 1
-0.10793600908932      7  1 2
 0.17611491008752E-1   1  2 2
 0.22132295167546      9  2 2
-0.40247669763528     10  2 2
 0.58083399985759     10  3 2
 0.49969146990806E-2   3  4 2
-0.31358700712549E-1   7  4 2
-0.74315929710341     10  4 2
 0.47807329915480     10  5 2
 0.20527940895948E-1   6  6 2
-0.13636435110343     10  6 2
 0.14180634400617E-1  10  7 2
 0.83326504880713E-2   1  9 2
-0.29052336009585E-1   2  9 2
 0.38615085574206E-1   3  9 2
-0.20393486513704E-1   4  9 2
-0.16554050063734E-2   8  9 2
 0.19955571979541E-2   6 10 2
 0.15870308324157E-3   9 10 2
-0.16388568342530E-4   8 12 2
 0.43613615723811E-1  16  3 3
 0.34994005463765E-1  22  4 3
-0.76788197844621E-1  23  4 3
 0.22446277332006E-1  23  5 3
-0.62689710414685E-4  10 14 4
-0.55711118565645E-9  50  3 6
-0.19905718354408     44  6 6
 0.31777497330738     46  6 6
-0.11841182425981     50  6 6
-0.31306260323435E2    0  3 2  -20 -150 1.21 1 0 0 0
 0.31546140237781E2    1  3 2  -20 -150 1.21 1 0 0 0
-0.25213154341695E4    4  3 2  -20 -250 1.25 1 0 0 0
-0.14874640856724      0  1 2  0.85 0.3 0.32 28 700 0.2 3.5
 0.31806110878444      0  1 2  0.95 0.3 0.32 32 800 0.2 3.5
)";

TEST(PublishedValues, WaterMeetsTheCheckTableOfItsRelease) {
  FluidFile file(water);
  ErrorReport report;
  SETFEQ(file, 1, "7732-18-5", report);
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
    const HelmholtzDerivatives found = PHIFEQ(1, 647.096 / t, density / 322);
    for (const auto derivative : {&HelmholtzDerivatives::d00, &HelmholtzDerivatives::d01, &HelmholtzDerivatives::d02,
                                  &HelmholtzDerivatives::d10, &HelmholtzDerivatives::d11, &HelmholtzDerivatives::d20}) {
      EXPECT_NEAR(found.*derivative, expected.*derivative, 1e-8) << t << " K";
    }
    const auto second = [&](double delta) { return PHIFEQ(1, 647.096 / t, delta).d02; };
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

TEST(PublishedValues, SaturatedRefrigerants) {
  for (const auto& [name, t_boiling, latent_heat, p_25, density_25] : published_values) {
    load_fluids(name);
    const double molar_mass = WMOL(pure);
    SaturationState state;
    ErrorReport report;
    if (t_boiling > 0) {
      SATT(t_boiling, pure, liquid_phase, state, report);
      ASSERT_EQ(report.number, 0) << name << ": " << report.message();
      EXPECT_NEAR(state.p, 101.325, 0.003 * 101.325) << name;
      const double latent = ENTHAL(t_boiling, state.d_vapour, pure) - ENTHAL(t_boiling, state.d_liquid, pure);
      EXPECT_NEAR(latent / molar_mass, latent_heat, 0.007 * latent_heat) << name;
    }
    if (p_25 > 0) {
      SATT(298.15, pure, liquid_phase, state, report);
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
    SETMOD("EOS", equation, {&equation, 1}, report);
    ModelCode reference = "IIR";
    const std::string file = "BDATA " + std::string(cas_no);
    SETUP({&file, 1}, "", reference, report);
    ASSERT_EQ(report.number, 0) << report.message();
    SaturationState state;
    SATT(298.15, pure, liquid_phase, state, report);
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
    XMOLE(mass, x);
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
      SATT(t, x, side, state, report);
      ASSERT_EQ(report.number, 0) << blend << ": " << report.message();
      EXPECT_NEAR(state.p, pressure, 0.01 * pressure) << blend << " at " << t << " K, side " << side;
    }
  }
}

}  // namespace
}  // namespace reffluid
