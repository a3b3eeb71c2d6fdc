#include "reffluid/equations/state_properties.h"
#include "tests/reffluid/fluid_system.h"
#include "tests/reffluid/water.h"

namespace reffluid {
namespace {

// Ideal-gas part of the same release, table 1.
constexpr char water_header[] =
    "water\n7732-18-5\nwater\nR718\n-\n18.015268\n273.16\n373.124\n647.096\n22064\n17.87371609\n0.344292\n1.8546\nNBP\n"
    "7.0\n#EOS\nFEQ\n?\n!\n";
constexpr char water_ideal_gas[] = R"(#AUX
PH0
?
!
273.16
1273
0
0
1 2 5
 3.00632          1
-8.3204464837497  0
 6.6832105275932  1
 0.012436        -1.28728967
 0.97315         -3.53734222
 1.27950         -7.74073708
 0.96956         -9.24437796
 0.24873         -27.5075105
 END
)";

// Tillner-Roth, R., Friend, D.G.: A Helmholtz free energy formulation of the thermodynamic properties of the mixture
// {water + ammonia}. J. Phys. Chem. Ref. Data 27 (1998) 63.
constexpr char mixture_file[] = R"(HMX
#BNC
BNC
?
!
?ammonia + water
!
7664-41-7    7732-18-5    TR1    1.2395117   0.9648407    1.125455   0.8978069   0.5248379         0.0
                          TC1          0.0         0.0         0.0         0.0         0.0         0.0
                          VC1          0.0         0.0         0.0         0.0         0.0         0.0
!
!
#MXM
TR1
?
!
k_V      k_T      alpha    beta     gamma
0 0 0 0 0 0
14 3 1
-1.855822E-2    1.5  4 0
 5.258010E-2    0.5  5 1
 3.552874E-10   6.5 15 1
 5.451379E-6    1.75 12 1
-5.998546E-13  15   12 1
-3.687808E-6    6   15 2
 0.2586192     -1    4 1
-1.368072E-8    4   15 1
 1.226146E-2    3.5  4 1
-7.181443E-2    0    5 1
 9.970849E-2   -1    6 2
 1.0584086E-3   8   10 2
-0.1963687      7.5  6 2
-0.7777897      4    2 2
@END
)";

TEST(AmmoniaWater, MeetsTheCheckValuesOfItsGuideline) {
  std::ofstream("WATER.fld") << water_header << water_equation << water_ideal_gas;
  std::ofstream("AW.BNC") << mixture_file;
  // IAPWS, Guideline on the IAPWS formulation 2001 for the thermodynamic properties of ammonia-water mixtures: ammonia
  // fraction, K, mol/L, MPa, m/s.
  const struct {
    double x, t, d, p, w;
  } states[] = {{0.1, 600, 35, 32.1221, 883.925},
                {0.1, 600, 4, 12.7721, 471.762},
                {0.5, 500, 32, 21.3208, 830.295},
                {0.5, 500, 1, 3.64230, 510.258}};
  std::vector<std::string> files = {DATA_FOLDER "/AMMONIA.fld", "WATER.fld"};
  for (const bool water_first : {false, true}) {
    if (water_first) std::swap(files[0], files[1]);
    ModelCode reference = "NBP";
    ErrorReport report;
    load_fluid_system(files, "AW.BNC", reference, report);
    ASSERT_EQ(report.number, 0) << report.message();
    for (const auto& [x, t, d, p, w] : states) {
      const ThermalState state = thermal_state(t, d, water_first ? Composition{1 - x, x} : Composition{x, 1 - x});
      EXPECT_NEAR(state.p, 1000 * p, 0.02 * p) << x << ", " << t << " K, " << d;  // the gas constant has changed since
      EXPECT_NEAR(state.w, w, 0.01) << x << ", " << t << " K, " << d;
    }
  }
}

}  // namespace
}  // namespace reffluid
