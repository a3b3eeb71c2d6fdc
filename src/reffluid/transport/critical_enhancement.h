#pragma once
#include "reffluid/common/fluid_file.h"

namespace reffluid {

/// Models 4 to 6 are reserved: their set-up answers error 39. Model 2 is read with the conductivity section "TC2".
SectionSetUp set_up_critical_enhancement_1, set_up_critical_enhancement_3, set_up_critical_enhancement_4,
    set_up_critical_enhancement_5, set_up_critical_enhancement_6;
constexpr auto SETTK1 = set_up_critical_enhancement_1;
constexpr auto SETTK3 = set_up_critical_enhancement_3;
constexpr auto SETTK4 = set_up_critical_enhancement_4;
constexpr auto SETTK5 = set_up_critical_enhancement_5;
constexpr auto SETTK6 = set_up_critical_enhancement_6;

// What the vicinity of the critical point adds to the thermal conductivity, W/(m K), at K and mol/L.
double critical_enhancement_1(int slot, double t, double d);
constexpr auto TCX1CR = critical_enhancement_1;
double critical_enhancement_2(int slot, double t, double d);
constexpr auto TCX2CR = critical_enhancement_2;
double critical_enhancement_3(int slot, double t, double d);
constexpr auto TCX3CR = critical_enhancement_3;
/// Ammonia, with its constants built in.
double ammonia_critical_enhancement(int slot, double t, double d);
constexpr auto TCCNH3 = ammonia_critical_enhancement;

}  // namespace reffluid
