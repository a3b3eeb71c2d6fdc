#pragma once
#include "reffluid/common/fluid_state.h"

namespace reffluid {

/// Fugacity of every component in kPa; 0 behind the last one and at zero density, -9999970.0 where it overflows.
std::array<double, max_components> fugacities(double t, double d, const Composition& x);
constexpr auto FGCTY = fugacities;
/// Activity coefficients: 1 for every component.
std::array<double, max_components> activity_coefficients(double t, double d, const Composition& x);
constexpr auto ACTVY = activity_coefficients;
/// Second (L/mol) and third ((L/mol)²) virial coefficient.
double second_virial_coefficient(double t, const Composition& x);
constexpr auto VIRB = second_virial_coefficient;
double third_virial_coefficient(double t, const Composition& x);
constexpr auto VIRC = third_virial_coefficient;

}  // namespace reffluid
