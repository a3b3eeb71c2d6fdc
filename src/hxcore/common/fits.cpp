/*
 * Computes curve coefficients from three tabulated points, in closed form except where the end of
 * a latent heat curve needs Newton steps. The one-dimensional fits ask `FitOrder` how many points
 * are usable and take a simpler curve when there are fewer. The two-dimensional fits repeat them
 * at each of the three second values, and the results are joined by parabolas across that
 * variable.
 */
#include "hxcore/common/fits.h"

#include <optional>

namespace hxcore {
namespace {

/// The number of points that a curve can use.
int FitOrder(const Three& x, const Three& y) {
  constexpr double least_value = 1e-6;
  // A second value at or below the limit counts as absent, and equal temperatures would make the
  // slope divide by zero; both leave one point.
  if (y[1] <= least_value || x[0] == x[1] || (y[0] == y[1] && y[0] == y[2])) return 1;
  return y[2] <= least_value || x[2] == x[0] || x[2] == x[1] ? 2 : 3;
}

Parabola parabola_through(const Three& x, const Three& y, int points) {
  if (points == 1) return {y[0]};
  // Divided differences: (0, 1), (10, 2), (20, 5) give slopes 0.1 and 0.2, hence c2 = 0.01, c1 = 0
  // and c0 = 1.
  const double first_slope = (y[0] - y[1]) / (x[0] - x[1]);
  if (points == 2) return {y[0] - first_slope * x[0], first_slope};
  const double whole_slope = (y[0] - y[2]) / (x[0] - x[2]);
  const double c2 = (first_slope - whole_slope) / (x[1] - x[2]), c1 = whole_slope - c2 * (x[0] + x[2]);
  return {y[0] - x[0] * (c1 + c2 * x[0]), c1, c2};
}

/// Over a second variable every value counts, zero and negative ones too.
Parabola parabola_across(const Three& second, const Three& y) {
  const int points = second[0] == second[1] ? 1 : second[2] == second[0] || second[2] == second[1] ? 2 : 3;
  return parabola_through(second, y, points);
}

constexpr double watson_exponent = 0.38;

LatentHeat latent_through_two(double x1, double y1, double x2, double y2, double end) {
  // The logarithms and powers below need an end above both temperatures.
  if (end <= std::max(x1, x2)) return {mean(y1, y2)};
  const double exponent = std::log(y2 / y1) / std::log((end - x2) / (end - x1));
  return {y1 / std::pow(end - x1, exponent), end, exponent};
}

/// The temperature at which a power law through all three points ends, by Newton's method.
std::optional<double> end_of_latent_heat(const Three& x, const Three& y) {
  // `k` gives a starting end from the first two points with the fixed exponent. At the true end
  // ln(d1/d3) / ln(d1/d2) equals `ratio`, whatever the exponent, so the end is the only unknown.
  const double k = std::pow(y[1] / y[0], 1 / watson_exponent), ratio = std::log(y[0] / y[2]) / std::log(y[0] / y[1]);
  const double warmest = std::max({x[0], x[1], x[2]});
  double end = (x[1] - k * x[0]) / (1 - k);
  for (int step = 0; step < 20 && end < 1e12; ++step) {
    const double d1 = end - x[0], d2 = end - x[1], d3 = end - x[2];
    if (!(d1 / d2 > 0 && d1 / d3 > 0)) break;
    const double a = std::log(d1 / d2), b = std::log(d1 / d3);
    const double slope = ((x[0] - x[2]) / (d1 * d3) * a - (x[0] - x[1]) / (d1 * d2) * b) / square(a);
    const double before = end;
    // The clamp keeps the next distances positive, so that their logarithms exist.
    end = std::max(end - (b / a - ratio) / slope, warmest + 1e-4);
    if (std::abs((before + zero_celsius) / (end + zero_celsius) - 1) < 1e-4)
      return end - warmest >= 0.1 ? std::optional(end) : std::nullopt;
  }
  return std::nullopt;
}

}  // namespace

Parabola FitQuadratic(const Three& x, const Three& y) {
  return parabola_through(x, y, FitOrder(x, y));
}

Exponential FitExp(const Three& x, const Three& y) {
  const int points = FitOrder(x, y);
  if (points == 1) return {y[0]};
  const double b = std::log(y[1] / y[0]) / (x[0] - x[1]);
  // For the form with c2 this is (x[2] - x[1]) / (x[1] + c2): temperatures 0, 50, 100 and c2 = 150
  // give 0.25. Near 0 the shift would grow without bound, so a plain exponential through the first
  // two points is used.
  const double bend = points == 3 && b != 0 && y[0] != y[2] ? (x[2] - x[0]) * b / std::log(y[0] / y[2]) - 1 : 0;
  if (std::abs(bend) < 0.025) return {y[0] * std::exp(b * x[0]), -b, 0};
  const double c2 = (x[2] - x[1]) / bend - x[1];
  return {y[0] * std::exp(-b * (x[1] + c2)), (c2 + x[0]) * (c2 + x[1]) * b, c2};
}

VapourPressure FitAntoine(const Three& x, const Three& y) {
  const int points = FitOrder(x, y);
  if (points == 1 || y[0] == y[1]) return {y[0], 0, x[0]};
  const double t1 = x[0] + zero_celsius, t2 = x[1] + zero_celsius, t3 = x[2] + zero_celsius;
  // Equals (t3 + c2) / (t1 + c2), which is solved for c2: t1 = 250, t3 = 300 and k = 1.25 give
  // -50. Close to 1 the division is ill-conditioned, so c2 becomes 0 and the third point is
  // dropped.
  const double k = points == 3 ? std::log(y[0] / y[1]) * (t3 - t2) / (t2 - t1) / std::log(y[1] / y[2]) : 1;
  const double c2 = std::abs(k - 1) <= 0.15 ? 0 : (t3 - k * t1) / (k - 1);
  const double c1 = std::log(y[1] / y[0]) * (t2 + c2) * (t1 + c2) / (t1 - t2);
  return {std::log(y[0]) - c1 / (t1 + c2), c1, c2};
}

LatentHeat FitLatent(const Three& x, const Three& y, double critical_temperature) {
  const int points = FitOrder(x, y);
  // Separates a constant column from a single usable value, since `FitOrder` answers 1 for both.
  if (y[0] == y[1] && y[0] == y[2]) return {y[0]};
  if (points == 1) {
    if (critical_temperature <= x[0]) return {y[0]};
    return {y[0] / std::pow(critical_temperature - x[0], watson_exponent), critical_temperature, watson_exponent};
  }
  if (points == 2) return latent_through_two(x[0], y[0], x[1], y[1], critical_temperature);
  if (const auto end = end_of_latent_heat(x, y)) return latent_through_two(x[0], y[0], x[1], y[1], *end);
  return latent_through_two(x[0], y[0], x[2], y[2], critical_temperature);
}

Surface FitQuadratic2D(const Grid& grid) {
  const Parabola a = FitQuadratic(grid.x[0], grid.y[0]), b = FitQuadratic(grid.x[1], grid.y[1]);
  const Parabola c = FitQuadratic(grid.x[2], grid.y[2]);
  Surface surface;
  surface.c0 = parabola_across(grid.second, {a.c0, b.c0, c.c0});
  surface.c1 = parabola_across(grid.second, {a.c1, b.c1, c.c1});
  surface.c2 = parabola_across(grid.second, {a.c2, b.c2, c.c2});
  return surface;
}

ExponentialSurface FitExp2D(const Grid& grid) {
  return {{FitExp(grid.x[0], grid.y[0]), FitExp(grid.x[1], grid.y[1]), FitExp(grid.x[2], grid.y[2])}, grid.second};
}

// The curves' values are joined and not their coefficients, because each curve may have either of two forms.
double ExponentialSurface::operator()(double x, double at_second) const {
  if (second[0] == second[1]) return curves[0](x);
  const Three logarithms = {std::log(curves[0](x)), std::log(curves[1](x)), std::log(curves[2](x))};
  return std::exp(parabola_across(second, logarithms)(at_second));
}

double InterpTable(Outside outside, double x, const Points& grid, const Points& values) {
  constexpr int last = std::tuple_size_v<Points> - 1;
  const auto slope = [&](int segment) {
    // A repeated grid point has no slope of its own and borrows the mean slope of the whole table.
    if (grid[segment + 1] != grid[segment])
      return (values[segment + 1] - values[segment]) / (grid[segment + 1] - grid[segment]);
    return grid[last] != grid[0] ? (values[last] - values[0]) / (grid[last] - grid[0]) : 0;
  };
  // The product is not positive when x lies between the two points, in a rising or a falling grid.
  // At a repeated point the first value wins.
  for (int i = 0; i < last; ++i)
    if ((x - grid[i]) * (x - grid[i + 1]) <= 0) return values[i] + slope(i) * (x - grid[i]);
  const int end = std::abs(x - grid[last]) > std::abs(x - grid[0]) ? 0 : last;
  if (outside == Outside::hold) return values[end];
  return values[end] + slope(std::min(end, last - 1)) * (x - grid[end]);
}

}  // namespace hxcore
