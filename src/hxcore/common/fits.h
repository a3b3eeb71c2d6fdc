#pragma once
#include <array>

#include "hxcore/common/basics.h"

// Curves through the three rows that a fluid card gives of each property. x is a temperature in °C. A column that ends
// in zeros has only two values, or one; a column of equal values is that constant.

namespace hxcore {

using Three = std::array<double, 3>;

struct Parabola {
  double c0 = 0, c1 = 0, c2 = 0;

  double operator()(double x) const { return c0 + x * (c1 + x * c2); }
};
Parabola FitQuadratic(const Three& x, const Three& y);

/// c0 exp(c1 / (x + c2)), or c0 exp(c1 x) when c2 is 0: the viscosity of a liquid.
struct Exponential {
  double c0 = 0, c1 = 0, c2 = 0;

  double operator()(double x) const { return c0 * std::exp(c2 != 0 ? c1 / (x + c2) : c1 * x); }
};
Exponential FitExp(const Three& x, const Three& y);

/// ln p = c0 + c1 / (x + 273.15 + c2). Without a slope it is one point: the pressure c0 at the temperature c2.
struct VapourPressure {
  double c0 = 1, c1 = 0, c2 = 0;

  double pressure(double x) const { return c1 == 0 ? c0 : std::exp(c0 + c1 / (x + zero_celsius + c2)); }
  /// 0 for a pressure that is not positive.
  double temperature(double p) const {
    if (c1 == 0) return c2;
    return p > 0 ? c1 / (std::log(p) - c0) - c2 - zero_celsius : 0;
  }
};
VapourPressure FitAntoine(const Three& x, const Three& y);

/// c0 (c1 - x)^c2, and 0 above c1; a constant when c2 is 0.
struct LatentHeat {
  double c0 = 0, c1 = 0, c2 = 0;

  double operator()(double x) const {
    if (c2 == 0) return c0;
    return x < c1 ? c0 * std::pow(c1 - x, c2) : 0;
  }
};
LatentHeat FitLatent(const Three& x, const Three& y, double critical_temperature);

/// Nine rows: three temperatures at each of three values of a second variable.
struct Grid {
  Three second;
  std::array<Three, 3> x, y;
};

/// A parabola in the temperature whose coefficients are parabolas in a second variable.
struct Surface {
  Parabola c0, c1, c2;

  Surface() = default;
  Surface(const Parabola& p) : c0{p.c0}, c1{p.c1}, c2{p.c2} {}
  double operator()(double x, double second) const { return c0(second) + x * (c1(second) + x * c2(second)); }
};
Surface FitQuadratic2D(const Grid& grid);

/// One viscosity curve, or three of them whose logarithms are joined by a parabola in the second variable.
struct ExponentialSurface {
  std::array<Exponential, 3> curves;
  Three second = {};

  double operator()(double x, double at_second) const;
};
ExponentialSurface FitExp2D(const Grid& grid);

/// A column of a mixture, which is given point by point.
using Points = std::array<double, 11>;

enum class Outside { hold, extrapolate };

/// Linear interpolation over a grid that rises or falls and may repeat a point.
double InterpTable(Outside outside, double x, const Points& grid, const Points& values);

}  // namespace hxcore
