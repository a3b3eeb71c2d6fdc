/*
 * Turns up to three points of temperature and value into functions that can be evaluated at other
 * temperatures, and builds the gas law on a cubic equation of state. Each fit first gathers its
 * usable points, then solves in closed form or by Newton steps for the coefficients, and captures
 * these in the function it returns. Where the points do not support the full curve, a simpler one
 * takes its place, down to a constant. Vapour pressure and latent heat are fitted in kelvin, the
 * others in °C, but the returned functions take °C throughout.
 */
#include "hxplate/fluids/fitted_properties.h"

#include <cmath>
#include <optional>
#include <vector>

namespace hxplate {
namespace {

struct Point {
  double T, y;
};
using FitPoints = std::vector<Point>;

// Reads one value even when no temperature is given, so that a lone value without a temperature
// still becomes a constant.
FitPoints GetPoints(const ThreePoints& temperatures, const ThreePoints& values) {
  FitPoints points;
  for (int i = 0; i < std::max(CountGiven(temperatures), 1); ++i)
    if (given(values[i])) points.push_back({temperatures[i], values[i]});
  return points;
}

FitPoints in_kelvin(FitPoints points) {
  for (Point& point : points) point.T += zero_celsius;
  return points;
}

double limited_exp(double exponent, double limit) {
  return std::exp(std::clamp(exponent, -limit, limit));
}

// ---- Viscosity

constexpr double largest_viscosity_exponent = 70;

/// Minus the slope of ln y between two points.
double decay(Point a, Point b) {
  return std::log(b.y / a.y) / (a.T - b.T);
}

/// Empty for points that lie on an exponential, or nearly so: the pole then moves out of all bounds.
PropertyFunction vogel_through(Point p1, Point p2, Point p3) {
  const double rate = decay(p1, p2);
  // The quotient equals (c + T3) / (c + T2), whatever a and b are. For exponents 6, 4 and 3 at 0,
  // 50 and 100 °C the rate is 0.04, the quotient 0.04 * 100 / 3 = 1.333 and c = 50 / 0.333 - 50 =
  // 100. Then b is 0.04 * 150 * 100 = 600.
  const double c = (p3.T - p2.T) / (rate * (p3.T - p1.T) / std::log(p1.y / p3.y) - 1) - p2.T;
  const double b = rate * (c + p2.T) * (c + p1.T);
  const double a = p1.y * std::exp(-rate * (c + p2.T));
  // 67 stays below the limit of 70 in VogelProperty, so the returned curve is not clipped at its
  // own points.
  const auto sound_at = [&](Point point) { return std::abs(b / (c + point.T)) <= 67; };
  const bool pole_outside = (c + p1.T) * (c + p3.T) > 0;
  // Written as a negated condition so that the NaN from an infinite c is refused too.
  if (!(std::abs(a) >= 1e-25 && pole_outside && sound_at(p1) && sound_at(p2) && sound_at(p3))) return {};
  return VogelProperty(a, b, c);
}

// ---- Latent heat

constexpr double watson_exponent = 0.38;

/// r = r1 ((end - T) / (end - T1))^exponent, temperatures in K.
struct WatsonCurve {
  double end, exponent;
};

double exponent_through(Point p1, Point p2, double end) {
  return std::log(p2.y / p1.y) / std::log((end - p2.T) / (end - p1.T));
}

/// Where the latent heat vanishes when it falls with the usual exponent.
double usual_end(Point p1, Point p2) {
  // The values' ratio with the exponent undone is (end - T2) / (end - T1). If that is 0.5 between
  // 300 and 350 K, the end is (350 - 150) / 0.5 = 400 K.
  const double ratio = std::pow(p2.y / p1.y, 1 / watson_exponent);
  return (p2.T - ratio * p1.T) / (1 - ratio);
}

std::optional<WatsonCurve> watson_through(Point p1, Point p2, Point p3) {
  // A ratio of logarithms, in which both the factor and the exponent of the curve cancel. That
  // leaves the end as the one unknown for the Newton steps below.
  const double wanted = std::log(p1.y / p3.y) / std::log(p1.y / p2.y);
  const double hottest = std::max({p1.T, p2.T, p3.T});
  const auto usable = [](double ratio) { return ratio >= 1e-20 && ratio <= 1e20; };
  double end = usual_end(p1, p2);
  for (int step = 0; step < 20; ++step) {
    const double d1 = end - p1.T, d2 = end - p2.T, d3 = end - p3.T;
    if (end > 1e12 || !usable(d1 / d2) || !usable(d1 / d3)) return {};
    const double u = std::log(d1 / d2), w = std::log(d1 / d3);
    const double slope = ((p1.T - p3.T) / (d1 * d3) * u - (p1.T - p2.T) / (d1 * d2) * w) / (u * u);
    // Keeps the end above the hottest point, since the logarithms of the next step need positive
    // distances.
    const double before = std::exchange(end, std::max(end - (w / u - wanted) / slope, hottest + 0.0001));
    if (!(std::abs(before / end - 1) <= 0.0001)) continue;
    if (end - hottest < 0.1) return {};
    return WatsonCurve{end, exponent_through(p1, p2, end)};
  }
  return {};
}

/// None when the points say nothing of a trend.
std::optional<WatsonCurve> fit_watson(const FitPoints& points, float criticalTemperature) {
  // When the three-point curve fails, the middle point is dropped and the outer two go on alone.
  if (points.size() == 3)
    if (const auto curve = watson_through(points[0], points[1], points[2])) return curve;
  const Point first = points.front(), last = points.back();
  if (given(criticalTemperature)) {
    const double end = criticalTemperature + zero_celsius;
    return WatsonCurve{end, points.size() == 1 ? watson_exponent : exponent_through(first, last, end)};
  }
  if (points.size() == 1) return {};
  const double end = usual_end(first, last);
  if (!std::isfinite(end) || end <= 1e-6) return {};
  return WatsonCurve{end, watson_exponent};
}

/// The largest real root of z³ - z² + linear z - constant.
double largest_root(double linear, double constant) {
  // Shifting z by 1/3 removes the square term. For an ideal gas, linear = constant = 0, the
  // discriminant is 0 and the root 2/3 + 1/3 = 1. Rounding may push that case into the branch with
  // three real roots, where the clamp keeps acos defined and angle / 3 picks the largest.
  const double p = linear - 1.0 / 3, q = linear / 3 - constant - 2.0 / 27;
  const double discriminant = q * q / 4 + p * p * p / 27;
  if (discriminant >= 0) {
    const double root = std::sqrt(discriminant);
    return std::cbrt(-q / 2 + root) + std::cbrt(-q / 2 - root) + 1.0 / 3;
  }
  const double radius = std::sqrt(-p / 3);
  const double angle = std::acos(std::clamp(-q / (2 * radius * radius * radius), -1.0, 1.0));
  return 2 * radius * std::cos(angle / 3) + 1.0 / 3;
}

}  // namespace

PropertyFunction PolynomialProperty(const ThreePoints& temperatures, const ThreePoints& values) {
  const FitPoints points = GetPoints(temperatures, values);
  if (points.empty()) return {};
  const Point first = points.front(), last = points.back();
  if (points.size() == 1) return ConstantProperty(first.y);
  const auto slope_to = [&](Point other) { return (first.y - other.y) / (first.T - other.T); };
  const double slope = slope_to(last);
  // Makes the parabola meet the middle point. For (0, 1), (50, 2) and (100, 5) the slope is 0.04
  // and the bend (0.02 - 0.04) / -50 = 0.0004, so at 50 it gives 1 + 50 * (0.04 - 0.02) = 2.
  const double bend = points.size() == 3 ? (slope_to(points[1]) - slope) / (points[1].T - last.T) : 0;
  return of_temperature([=](double T) { return first.y + (T - first.T) * (slope + bend * (T - last.T)); });
}

PropertyFunction VogelProperty(double a, double b, double c) {
  return of_temperature([=](double T) { return a * limited_exp(b / (T + c), largest_viscosity_exponent); });
}

PropertyFunction VogelProperty(const ThreePoints& temperatures, const ThreePoints& values) {
  const FitPoints points = GetPoints(temperatures, values);
  if (points.empty()) return {};
  const Point first = points.front();
  if (points.size() == 1) return ConstantProperty(first.y);
  if (points.size() == 3)
    if (PropertyFunction curve = vogel_through(first, points[1], points[2])) return curve;
  const double rate = decay(first, points.back());
  return of_temperature(
      [=](double T) { return first.y * limited_exp(rate * (first.T - T), largest_viscosity_exponent); });
}

PropertyFunction FlowIndexProperty(const ThreePoints& temperatures, const ThreePoints& values) {
  FitPoints points = GetPoints(temperatures, values);
  if (points.empty()) return {};
  if (points.size() == 1 || points[0].y == 1) return ConstantProperty(points[0].y);
  if (points.size() == 2)
    points.insert(points.begin() + 1, {(points[0].T + points[1].T) / 2, (points[0].y + points[1].y) / 2});
  if (std::abs(points[0].y - points[2].y) < 0.0001) return ConstantProperty(points[1].y);

  // The logarithms need positive distances, so an index below 1 is mirrored: 0.4 becomes 0.6. The
  // first point decides the side, and the others have to lie on the same one.
  const double sign = points[0].y > 1 ? 1 : -1;
  for (Point& point : points) point.y = sign * (point.y - 1);
  const Point p1 = points[0], p2 = points[1], p3 = points[2];
  const double rate = decay(p1, p2);
  // Near 0 for points on an exponential, where c would grow without bound.
  const double bend = (p3.T - p1.T) * rate / std::log(p1.y / p3.y) - 1;
  if (std::abs(bend) < 0.01)
    return of_temperature([=](double T) { return 1 + sign * p1.y * limited_exp(rate * (p1.T - T), 50); });
  const double c = (p3.T - p2.T) / bend - p2.T;
  const double b = (c + p1.T) * (c + p2.T) * rate, a = p1.y * std::exp(-(c + p2.T) * rate);
  return of_temperature([=](double T) { return 1 + sign * a * limited_exp(b / (c + T), 50); });
}

PropertyFunction AntoineProperty(const ThreePoints& temperatures, const ThreePoints& values, PropertyFunction glide) {
  const FitPoints points = in_kelvin(GetPoints(temperatures, values));
  if (points.empty()) return {};
  if (points.size() == 1) return ConstantProperty(points[0].y);

  const Point p1 = points[0], p2 = points[1];
  double c = 0;
  if (points.size() == 3) {
    const Point p3 = points[2];
    // Equals (c + T3) / (c + T1). At 300, 350 and 400 K a ratio of 1.4 gives c = (400 - 420) / 0.4
    // = -50. Close to 1 it settles c badly, so c stays 0 and the curve follows the first two
    // points.
    const double ratio = std::log(p1.y / p2.y) * (p3.T - p2.T) / (p2.T - p1.T) / std::log(p2.y / p3.y);
    if (std::abs(ratio - 1) >= 0.15) c = (p3.T - ratio * p1.T) / (ratio - 1);
  }
  const double b = decay(p1, p2) * (c + p1.T) * (c + p2.T);
  const double a = std::log(p1.y) - b / (c + p1.T);

  const auto pressure = [=](double T, double, double x) -> double {
    if (!given(T)) return not_given;
    double bubble = T;
    // The glide depends on the bubble temperature being sought, hence the repeated substitution.
    // At 23 °C, half vapour and a glide of 6 K it settles at 20 °C.
    if (given(x) && glide)
      for (int step = 0; step < 3; ++step) bubble = T - std::clamp(x, 0.0, 1.0) * glide(bubble);
    const double denominator = bubble + zero_celsius + c;
    return limited_exp(a + b / (std::abs(denominator) <= 0.1 ? 0.1 : denominator), 50);
  };
  const auto temperature = [=](double p, double x) -> double {
    if (!(p > 0)) return not_given;
    // For a vapour pressure that rises with temperature, ln p approaches a from below and reaches
    // it at no finite temperature. Holding it just under a keeps the inverse on the right branch.
    const double distance = std::min(std::log(p), a - 0.001 * std::abs(a)) - a;
    const double bubble = b / (std::abs(distance) < 1e-15 ? 1e-15 : distance) - c - zero_celsius;
    return given(x) && glide ? bubble + std::clamp(x, 0.0, 1.0) * glide(bubble) : bubble;
  };
  return PropertyFunction(pressure, temperature);
}

PropertyFunction WatsonProperty(const ThreePoints& temperatures, const ThreePoints& values, float criticalTemperature) {
  const FitPoints points = in_kelvin(GetPoints(temperatures, values));
  if (points.empty()) return {};
  const Point first = points.front();
  const auto curve = fit_watson(points, criticalTemperature);
  if (!curve) return ConstantProperty(first.y);
  const double span = curve->end - first.T;
  const double factor = span > 1e-10 ? first.y / std::pow(span, curve->exponent) : 0;
  return of_temperature([=](double T) {
    const double below_end = curve->end - (T + zero_celsius);
    // Tested before the power, which is NaN for a negative base. The record's critical temperature
    // cuts the curve off even where a three-point fit ends higher.
    if (below_end <= 0 || (given(criticalTemperature) && T >= criticalTemperature)) return 0.0;
    return factor * std::pow(below_end, curve->exponent);
  });
}

PropertyFunction RealGasFactorProperty(PropertyFunction criticalPressure, PropertyFunction criticalTemperature) {
  return PropertyFunction([=](double T, double p, double) {
    const double pc = criticalPressure(T, p), Tc = criticalTemperature(T, p);
    if (!given(pc) || !given(Tc) || !given(p)) return 1.0;
    const double coldness = (Tc + zero_celsius) / (T + zero_celsius);
    const double a = 0.4278 * coldness * coldness * std::sqrt(coldness) * p / pc, b = 0.08664 * coldness * p / pc;
    const double z = largest_root(a - b - b * b, a * b);
    // So small a root is the liquid's: the state lies far inside the two-phase region.
    return z < 0.05 ? 0.3 : std::min(z, 1.0);
  });
}

PropertyFunction GasDensityProperty(PropertyFunction molarMass, PropertyFunction realGasFactor) {
  return PropertyFunction([=](double T, double p, double) -> double {
    const double M = molarMass(T, p);
    if (!given(M)) return not_given;
    // Molar mass 29 at 1e5 Pa, 20 °C and a factor of 1 gives about 1.19 kg/m³.
    return M * (p >= 0 ? p : 1) / (realGasFactor(T, p) * gas_constant * (T + zero_celsius));
  });
}

}  // namespace hxplate
