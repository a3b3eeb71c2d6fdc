#pragma once
#include "reffluid/common/fluid_file.h"

namespace reffluid {

/// Models 3 to 6 are reserved: their set-up answers error 49.
SectionSetUp set_up_viscosity_1, set_up_viscosity_2, set_up_viscosity_3, set_up_viscosity_4, set_up_viscosity_5,
    set_up_viscosity_6;
constexpr auto SETVS1 = set_up_viscosity_1;
constexpr auto SETVS2 = set_up_viscosity_2;
constexpr auto SETVS3 = set_up_viscosity_3;
constexpr auto SETVS4 = set_up_viscosity_4;
constexpr auto SETVS5 = set_up_viscosity_5;
constexpr auto SETVS6 = set_up_viscosity_6;

/// Dilute-gas viscosity in µPa·s.
double dilute_viscosity_1(int slot, double t);
constexpr auto ETA1DG = dilute_viscosity_1;
double dilute_viscosity_2(int slot, double t);
constexpr auto ETA2DG = dilute_viscosity_2;
/// Initial-density coefficient in L/mol; the second model has none.
double initial_viscosity_1(int slot, double t);
constexpr auto ETA1B2 = initial_viscosity_1;
/// Residual viscosity in µPa·s at `d` in mol/L.
double residual_viscosity_1(int slot, double t, double d);
constexpr auto ETA1RS = residual_viscosity_1;
double residual_viscosity_2(int slot, double t, double d);
constexpr auto ETA2RS = residual_viscosity_2;
/// The residual form of model 2 for coefficients `g`; the critical enhancement of the conductivity has its own set.
double dense_viscosity(const std::array<double, 11>& g, double t, double d, double d_crit);

}  // namespace reffluid
