#pragma once
#include "reffluid/common/fluid_file.h"

namespace reffluid {

/// Models 3 to 6 are reserved: their set-up answers error 39.
SectionSetUp set_up_conductivity_1, set_up_conductivity_2, set_up_conductivity_3, set_up_conductivity_4,
    set_up_conductivity_5, set_up_conductivity_6;
constexpr auto SETTC1 = set_up_conductivity_1;
constexpr auto SETTC2 = set_up_conductivity_2;
constexpr auto SETTC3 = set_up_conductivity_3;
constexpr auto SETTC4 = set_up_conductivity_4;
constexpr auto SETTC5 = set_up_conductivity_5;
constexpr auto SETTC6 = set_up_conductivity_6;

/// Conductivity of the dilute gas in W/(m K).
double dilute_conductivity_1(int slot, double t);
constexpr auto TCX1DG = dilute_conductivity_1;
double dilute_conductivity_2(int slot, double t);
constexpr auto TCX2DG = dilute_conductivity_2;
/// What the density (mol/L) adds, without the critical enhancement.
double background_conductivity_1(int slot, double t, double d);
constexpr auto TCX1BK = background_conductivity_1;
double background_conductivity_2(int slot, double t, double d);
constexpr auto TCX2BK = background_conductivity_2;

}  // namespace reffluid
