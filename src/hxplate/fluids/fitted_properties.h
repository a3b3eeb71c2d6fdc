#pragma once
#include "hxplate/fluids/fluid_data.h"
#include "hxplate/fluids/property_function.h"

// Properties through the up to three points of a record, and the gas law. A fit of no points is empty, one of a single
// point constant.

namespace hxplate {

constexpr double gas_constant = 8314;  // J/(kmol K)

/// The line or parabola through the points.
PropertyFunction PolynomialProperty(const ThreePoints& temperatures, const ThreePoints& values);

/// A liquid's viscosity a exp(b / (T + c)); where three points give no sound curve, the exponential through the outer
/// two.
PropertyFunction VogelProperty(const ThreePoints& temperatures, const ThreePoints& values);
PropertyFunction VogelProperty(double a, double b, double c);

/// A flow behaviour index, whose distance from 1 follows the same law.
PropertyFunction FlowIndexProperty(const ThreePoints& temperatures, const ThreePoints& values);

/// Vapour pressure with its inverse. With a `glide` the points are those of the bubble line, and a vapour fraction
/// moves the answer towards the dew line.
PropertyFunction AntoineProperty(const ThreePoints& temperatures, const ThreePoints& values, PropertyFunction glide);

/// Latent heat a (Tc - T)^n; 0 from the critical temperature on, which may be not given.
PropertyFunction WatsonProperty(const ThreePoints& temperatures, const ThreePoints& values, float criticalTemperature);

/// By Redlich and Kwong, at most 1; 1 without critical data or pressure.
PropertyFunction RealGasFactorProperty(PropertyFunction criticalPressure, PropertyFunction criticalTemperature);

/// A missing pressure counts as 1 Pa.
PropertyFunction GasDensityProperty(PropertyFunction molarMass, PropertyFunction realGasFactor);

}  // namespace hxplate
