/*
 * Finds a bubble or dew point directly, without following a line. The Wilson correlation supplies
 * a first pressure or temperature with compositions; an iteration on ln(y/x) that neglects how
 * fugacities depend on composition improves them, and full Newton steps finish a result that is
 * close but not converged. `TwoPhases` carries the state from stage to stage, with the vapour
 * fraction held fixed, and each stage needs the compositions that the one before left. Status 0 is
 * success, 1 no convergence, 3 phases that merge or a search that swings, 999 no estimate. The
 * component data come from LPG_MODEL_WORK, which must be loaded.
 */
#include "lpg/saturation_point.h"

#include <algorithm>
#include <cmath>

#include "lpg/cubic_equation.h"

namespace lpg {
namespace {

constexpr int most_steps = 200;
// Limit for both the difference in compressibility and the largest |ln(y/x)|; below it the two
// phases count as one.
constexpr double same_phase = 0.01;
// Limit for a sum of unlike parts: an error in ln(y/x) plus a change in K or atm.
constexpr double converged = 1e-5;

double wilson_factor(int i) {
  return 5.373f * (1 + LPG_MODEL_WORK.acentric_factor[i]);  // the constant of the correlation as a 32-bit number
}

/// Compositions that belong to the ratios y/x.
void split(const Fractions& z, const Fractions& ratio, TwoPhases& point) {
  for (int i = 0; i < LPG_MODEL_WORK.count; ++i) {
    // Follows from z = (1 - β)x + βy with y = ratio · x. For z = 0.5, ratio 3 and β = 0.5, x is
    // 0.25 and y 0.75. The sums are not forced to 1.
    point.liquid[i] = z[i] / (1 + point.vapour_fraction * (ratio[i] - 1));
    point.vapour[i] = ratio[i] * point.liquid[i];
  }
}

void take_exponentials(const Fractions& log_ratio, Fractions& ratio) {
  for (int i = 0; i < LPG_MODEL_WORK.count; ++i) ratio[i] = bounded_exponential(log_ratio[i]);
}

Fractions log_ratios(const TwoPhases& point) {
  Fractions log_ratio{};
  // Needs compositions above 0 in both phases; a component with 0 in both would give NaN.
  for (int i = 0; i < LPG_MODEL_WORK.count; ++i) log_ratio[i] = std::log(point.vapour[i] / point.liquid[i]);
  return log_ratio;
}

/// ln(y/x) + ln p of the correlation.
Fractions pressure_free_ratios(double kelvin) {
  const auto& model = LPG_MODEL_WORK;
  Fractions ratio{};
  for (int i = 0; i < model.count; ++i)
    ratio[i] = wilson_factor(i) * (1 - model.critical_temperature[i] / kelvin) + std::log(model.critical_pressure[i]);
  return ratio;
}

Status estimate_pressures(const Fractions& z, TwoPhases& point, WilsonEstimate& estimate) {
  const int n = LPG_MODEL_WORK.count;
  // Written as a negation so that NaN is refused too.
  if (!(point.kelvin > 0)) return 1;
  Fractions ratio;
  take_exponentials(pressure_free_ratios(point.kelvin), ratio);
  double vapour = 0, liquid = 0;
  for (int i = 0; i < n; ++i) {
    // `ratio` is y/x times p here. At the bubble point the sum of z · ratio / p is 1, so the plain
    // sum is the pressure; the dew pressure follows in the same way from the liquid.
    vapour += point.vapour[i] = z[i] * ratio[i];
    liquid += point.liquid[i] = z[i] / ratio[i];
  }
  for (int i = 0; i < n; ++i) {
    point.vapour[i] /= vapour;
    point.liquid[i] /= liquid;
  }
  // With z = 0.5 each and ratios 4 and 1, the bubble pressure is 2.5 and the dew pressure 1 /
  // 0.625 = 1.6.
  estimate.bubble = vapour;
  estimate.dew = 1 / liquid;
  return 0;
}

/// Temperature at which the incipient phase sums to 1: the vapour of the bubble point (`sign` 1) or the liquid of the
/// dew point (-1). Its composition goes to `incipient`.
Status estimate_temperature(double sign, const Fractions& z, double atmospheres, double& kelvin, Fractions& incipient) {
  const auto& model = LPG_MODEL_WORK;
  // Starts afresh, whatever temperature the caller passed in.
  kelvin = 300;
  for (int step = 0; step < most_steps; ++step) {
    double sum = 0, slope = 0;
    for (int i = 0; i < model.count; ++i) {
      const double w = wilson_factor(i), tc = model.critical_temperature[i];
      const double ratio = model.critical_pressure[i] / atmospheres * bounded_exponential(w * (1 - tc / kelvin));
      incipient[i] = z[i] * (sign > 0 ? ratio : 1 / ratio);
      sum += incipient[i];
      slope += sign * incipient[i] * w * tc / (kelvin * kelvin);
    }
    // Stops before the logarithm and the division meet a sum that has vanished, and on NaN.
    if (!(sum >= 1e-20f)) return 1;
    // Newton step on ln(sum) = 0, which is closer to linear than the sum itself; limited to 50 K.
    const double change = bounded_value(-std::log(sum) * sum / slope, 50);
    kelvin += change;
    if (kelvin <= 0) kelvin = 1;
    if (std::abs(change) <= 1e-4) return 0;
  }
  return 1;
}

Status estimate_pressure(const Fractions& z, TwoPhases& point, WilsonEstimate& estimate) {
  const int n = LPG_MODEL_WORK.count;
  if (!(point.kelvin > 0)) return 1;
  // Calculated once, since these values do not change while the pressure is sought.
  estimate.log_ratio = pressure_free_ratios(point.kelvin);
  Fractions ratio;
  take_exponentials(estimate.log_ratio, ratio);
  const double beta = point.vapour_fraction;
  double& p = point.atmospheres;
  for (int step = 0; step < most_steps; ++step) {
    double liquid = 0, vapour = 0, weight = 0;
    for (int i = 0; i < n; ++i) {
      // Equals 1 / (β · y/x + 1 - β), with the pressure multiplied through.
      const double r = p / (beta * ratio[i] + (1 - beta) * p);
      liquid += point.liquid[i] = r * z[i];
      vapour += point.vapour[i] = ratio[i] / p * point.liquid[i];
      weight += point.vapour[i] * r;
    }
    // This is minus the derivative of ln(vapour / liquid) by ln p, which is why the change below
    // is added.
    const double slope = (beta / liquid + (1 - beta) / vapour) * weight;
    const double change = bounded_value(std::log(vapour / liquid) / slope, 1);
    // Stepping in ln p keeps the pressure positive, and the limit of 1 allows at most a factor e.
    // At β = 0 the slope is 1: with ratios 4 and 1, z = 0.5 each and p = 2, the vapour sums to
    // 1.25 and one step reaches 2.5.
    p *= bounded_exponential(change);
    if (std::abs(change) <= 1e-5) {
      // Puts the pressure back in, so that the caller receives true ln(y/x).
      for (int i = 0; i < n; ++i) estimate.log_ratio[i] -= std::log(p);
      return 0;
    }
  }
  return 1;
}

/// Leaves the compositions alone.
Status estimate_temperature_at_fraction(const Fractions& z, TwoPhases& point, WilsonEstimate& estimate) {
  const auto& model = LPG_MODEL_WORK;
  const double beta = point.vapour_fraction;
  for (int step = 0; step < most_steps; ++step) {
    if (!(point.kelvin > 0)) return 1;
    estimate.log_ratio = wilson_ratios(point.kelvin, point.atmospheres);
    double liquid = 0, vapour = 0, weight = 0;
    for (int i = 0; i < model.count; ++i) {
      const double ratio = bounded_exponential(estimate.log_ratio[i]), share = beta * ratio + (1 - beta);
      const double x = z[i] / share, y = ratio * x;
      liquid += x;
      vapour += y;
      // Derivative by 1/T, in which the correlation is linear.
      weight -= y / share * model.critical_temperature[i] * wilson_factor(i);
    }
    const double slope = (beta / liquid + (1 - beta) / vapour) * weight;
    // The step is a relative change of 1/T. The limit of 0.25 lets 300 K move no further than to
    // 240 or 400 K.
    const double relative = bounded_value(-std::log(vapour / liquid) / slope * point.kelvin, 0.25);
    const double next = point.kelvin / (1 + relative);
    // Returns before `next` is stored, so the temperature still matches `estimate.log_ratio`.
    if (std::abs(point.kelvin - next) <= 0.001) return 0;
    point.kelvin = next;
  }
  return 1;
}

/// Notices that the sought value swings to and fro in large steps.
class SwingGuard {
 public:
  /// True when the large step `change` goes against the first one.
  bool swings(double change) {
    // Whole units count: a change smaller than 1 truncates to 0 and leaves the direction open for
    // the next call.
    if (direction_ == 0) direction_ = std::trunc(change);
    return direction_ * change < 0;
  }

 private:
  double direction_ = 0;
};

/// Lengthens the steps of an iteration that approaches its limit evenly, like a geometric series.
class Acceleration {
 public:
  /// Factor by which `step` (`size` values) is to be repeated, 0 = not at all.
  double factor(const double* step, int size, bool large_step) {
    ++count_;
    double square = 0, product = 0;
    for (int i = 0; i < size; ++i) {
      square += step[i] * step[i];
      product += step[i] * last_step_[i];
      last_step_[i] = step[i];
    }
    const double last_ratio = ratio_;
    // For steps that shrink by a constant factor this quotient is that factor. It needs a previous
    // step, hence the count of 2.
    if (count_ >= 2) ratio_ = square / product;
    // Two successive quotients must agree within 5 %, so the third step is the earliest that can
    // be lengthened.
    const bool even = count_ >= 3 && !large_step && std::abs(ratio_ / last_ratio - 1) < 0.05f;
    // The remaining steps of the series add up to this multiple. If steps halve, the quotient is
    // 0.5 and the factor 1: a step of 0.1 is taken twice, which is 0.1 + 0.05 + 0.025 and so on.
    return even ? ratio_ / (1 - ratio_) : 0;
  }

 private:
  int count_ = 0;
  double ratio_ = 0;
  std::array<double, most_components + 1> last_step_{};
};

}  // namespace

Fractions wilson_ratios(double kelvin, double atmospheres) {
  const auto& model = LPG_MODEL_WORK;
  Fractions ratio{};
  for (int i = 0; i < model.count; ++i)
    ratio[i] = wilson_factor(i) * (1 - model.critical_temperature[i] / kelvin) +
               std::log(model.critical_pressure[i] / atmospheres);
  return ratio;
}

Status estimate_by_wilson(WilsonMode mode, const Fractions& z, TwoPhases& point, WilsonEstimate& estimate) {
  switch (mode) {
    case WilsonMode::pressures:
      return estimate_pressures(z, point, estimate);
    case WilsonMode::pressure:
      return estimate_pressure(z, point, estimate);
    case WilsonMode::temperature:
      return estimate_temperature_at_fraction(z, point, estimate);
    case WilsonMode::temperatures:
      break;
  }
  // Both calls write to the same temperature, so the bubble value is saved before the second one.
  // Afterwards `point.kelvin` holds the dew temperature.
  if (estimate_temperature(1, z, point.atmospheres, point.kelvin, point.vapour) != 0) return 1;
  estimate.bubble = point.kelvin;
  if (estimate_temperature(-1, z, point.atmospheres, point.kelvin, point.liquid) != 0) return 1;
  estimate.dew = point.kelvin;
  return 0;
}

Status find_saturation_point(Sought sought, const Fractions& z, TwoPhases& point) {
  constexpr int most_iterations = 15;
  constexpr Status no_estimate = 999;
  WilsonEstimate estimate;
  const double beta = point.vapour_fraction;
  if (sought == Sought::pressure) {
    if (estimate_by_wilson(WilsonMode::pressures, z, point, estimate) != 0) return no_estimate;
    // Interpolates in ln p between bubble (β = 0) and dew point (β = 1). With 2.5 and 1.6 atm, β =
    // 0.5 gives 2 atm.
    point.atmospheres =
        bounded_exponential(std::log(estimate.bubble) + beta * std::log(estimate.dew / estimate.bubble));
    if (estimate_by_wilson(WilsonMode::pressure, z, point, estimate) != 0) return no_estimate;
  } else {
    if (estimate_by_wilson(WilsonMode::temperatures, z, point, estimate) != 0) return no_estimate;
    point.kelvin = estimate.bubble + beta * (estimate.dew - estimate.bubble);
    if (estimate_by_wilson(WilsonMode::temperature, z, point, estimate) != 0) return no_estimate;
    // The compositions so far belong to two points, the bubble and the dew point.
    Fractions ratio;
    take_exponentials(estimate.log_ratio, ratio);
    split(z, ratio, point);
  }
  double residual = 0;
  const Status status = iterate_equilibrium_ratios(sought, z, most_iterations, point, residual);
  // Full Newton steps need a close start, so they follow only when the iterations ran out with a
  // small residual. Other results, and a NaN residual, go back as they are.
  if (status != 1 || !(residual < 0.01)) return status;
  return refine_saturation_point(sought, z, most_iterations, point, residual);
}

Status iterate_equilibrium_ratios(Sought sought, const Fractions& z, int most_iterations, TwoPhases& point,
                                  double& residual) {
  const int n = LPG_MODEL_WORK.count;
  const bool pressure_sought = sought == Sought::pressure;
  // A reference: changing `value` moves the point itself, and the next pass evaluates the phases
  // there.
  double& value = pressure_sought ? point.atmospheres : point.kelvin;
  CubicPhase liquid, vapour;
  Fractions log_ratio = log_ratios(point), ratio{};
  for (int i = 0; i < n; ++i) ratio[i] = point.vapour[i] / point.liquid[i];
  SwingGuard guard;
  Acceleration acceleration;

  for (int iteration = 1; iteration <= most_iterations; ++iteration) {
    const auto mode = PhaseMode::with_derivatives;
    // The roots are prescribed here, so the first phase stays the liquid and the second the
    // vapour.
    solve_phase_by_mode(mode, liquid_root, point.kelvin, point.atmospheres, point.liquid, liquid);
    solve_phase_by_mode(mode, vapour_root, point.kelvin, point.atmospheres, point.vapour, vapour);
    const auto& liquid_slope = pressure_sought ? liquid.by_pressure : liquid.by_temperature;
    const auto& vapour_slope = pressure_sought ? vapour.by_pressure : vapour.by_temperature;

    // Newton's method with the fugacities taken as independent of the compositions.
    double distance = std::abs(liquid.compressibility - vapour.compressibility);
    double balance = 0, error_sum = 0, slope_sum = 0, largest_error = 0;
    Fractions error, slope;
    for (int i = 0; i < n; ++i) {
      distance = std::max(distance, std::abs(log_ratio[i]));
      // `weight` is the derivative of y - x by ln(y/x) for this component.
      const double share = 1 + point.vapour_fraction * (ratio[i] - 1), weight = ratio[i] * z[i] / (share * share);
      error[i] = log_ratio[i] + vapour.log_fugacity[i] - liquid.log_fugacity[i];
      slope[i] = vapour_slope[i] - liquid_slope[i];
      balance += point.vapour[i] - point.liquid[i];
      error_sum += weight * error[i];
      slope_sum += weight * slope[i];
      largest_error = std::max(largest_error, std::abs(error[i]));
    }
    // Identical phases fulfil the equations at any pressure or temperature, so such a solution
    // means nothing.
    if (distance < same_phase) return 3;

    // Eliminates the ratios: their steps, -(error + slope · change), must bring the sum of y - x
    // to 0, which leaves one equation for the change.
    double change = (balance - error_sum) / slope_sum;
    bool large_step;
    if (pressure_sought) {
      // At most halves or doubles the pressure, before any lengthening.
      change = std::clamp(change, -value / 2, value);
      large_step = std::abs(change) > 0.4f * value;
    } else {
      change = bounded_value(change, 30);
      large_step = std::abs(change) > 29;
    }
    // The guard sees only large steps from the third iteration on, so the unsettled first two do
    // not set its direction.
    if (large_step && iteration >= 3 && guard.swings(change)) return 3;

    std::array<double, most_components + 1> step;
    for (int i = 0; i < n; ++i) step[i] = -(error[i] + slope[i] * change);
    step[n] = change;
    // The sought value is stretched together with the ratios, as both belong to the same series of
    // steps.
    const double stretch = 1 + acceleration.factor(step.data(), n + 1, large_step);
    for (int i = 0; i < n; ++i) log_ratio[i] += stretch * step[i];
    value += stretch * change;
    take_exponentials(log_ratio, ratio);
    split(z, ratio, point);
    // Uses the step before stretching. The caller reads it to decide whether refining is
    // worthwhile.
    residual = largest_error + std::abs(change);
    if (residual < converged) return 0;
  }
  return 1;
}

void build_equilibrium_system(const Fractions& z, const TwoPhases& point, const Fractions& log_ratio,
                              EquilibriumSystem& system) {
  const int n = LPG_MODEL_WORK.count;
  const int temperature = n, pressure = n + 1, fraction = n + 2;  // columns
  auto& a = system.matrix;
  auto& f = system.right;
  // Rows n + 1 and n + 2 stay 0 on both sides. The caller must enter there which two variables are
  // held, or the matrix is singular.
  a = {};
  f = {};
  CubicPhase liquid, vapour;
  const auto mode = PhaseMode::with_second_derivatives;
  double atmospheres = point.atmospheres;
  solve_phase_by_mode(mode, liquid_root, point.kelvin, atmospheres, point.liquid, liquid);
  solve_phase_by_mode(mode, vapour_root, point.kelvin, atmospheres, point.vapour, vapour);
  system.vapour_compressibility = vapour.compressibility;
  system.distance = std::abs(liquid.compressibility - vapour.compressibility);

  // How both compositions follow the ratio y/x of their component and the vapour fraction.
  Fractions liquid_by_ratio, vapour_by_ratio, liquid_by_fraction, vapour_by_fraction;
  for (int i = 0; i < n; ++i) {
    const double ratio = bounded_exponential(log_ratio[i]);
    // `log_ratio` and the compositions in `point` must belong together, because the derivatives
    // mix both. With z = 0.5, ratio 3 and β = 0.5, the weight is 1.5 / 4 = 0.375, of which the
    // liquid takes -0.1875 and the vapour 0.1875.
    const double share = 1 + point.vapour_fraction * (ratio - 1), weight = ratio * z[i] / (share * share);
    liquid_by_ratio[i] = -point.vapour_fraction * weight;
    vapour_by_ratio[i] = (1 - point.vapour_fraction) * weight;
    liquid_by_fraction[i] = -(point.vapour[i] - point.liquid[i]) / share;
    vapour_by_fraction[i] = ratio * liquid_by_fraction[i];
    a(n, i) = weight;
    a(n, fraction) += vapour_by_fraction[i] - liquid_by_fraction[i];
    // Row n is the balance of the sums of y and x. It has no entries for temperature and pressure,
    // as the ratios are unknowns of their own.
    f[n] += point.vapour[i] - point.liquid[i];
    system.distance = std::max(system.distance, std::abs(log_ratio[i]));
  }
  for (int i = 0; i < n; ++i) {
    f[i] = log_ratio[i] + vapour.log_fugacity[i] - liquid.log_fugacity[i];
    // Derivatives by T and p themselves; a caller that counts in logarithms has to scale these
    // columns.
    a(i, temperature) = vapour.by_temperature[i] - liquid.by_temperature[i];
    a(i, pressure) = vapour.by_pressure[i] - liquid.by_pressure[i];
    for (int j = 0; j < n; ++j) {
      // Chain rule: the ratio of component j shifts both compositions, and these shift the
      // fugacities of component i.
      a(i, j) = vapour.by_amount(i, j) * vapour_by_ratio[j] - liquid.by_amount(i, j) * liquid_by_ratio[j];
      a(i, fraction) += vapour.by_amount(i, j) * vapour_by_fraction[j] - liquid.by_amount(i, j) * liquid_by_fraction[j];
    }
    // The equation contains ln(y/x) of its own component directly.
    a(i, i) += 1;
  }
}

Status refine_saturation_point(Sought sought, const Fractions& z, int most_iterations, TwoPhases& point,
                               double& residual) {
  const int n = LPG_MODEL_WORK.count, unknowns = n + 3;
  const int temperature = n, pressure = n + 1;
  Fractions log_ratio = log_ratios(point), ratio;
  EquilibriumSystem system;
  int pivots[EquilibriumSystem::most_unknowns];
  // Replaces the residual of the earlier iteration, also when the phases turn out the same in the
  // first pass.
  residual = 1;
  for (int iteration = 0; iteration < most_iterations; ++iteration) {
    build_equilibrium_system(z, point, log_ratio, system);
    if (system.distance < same_phase) return 3;
    // With 0 on the right side, the row makes the step of the held variable 0, so one of the two
    // updates below changes nothing.
    system.matrix(n + 1, sought == Sought::pressure ? temperature : pressure) = 1;  // the given value stays
    system.matrix(n + 2, n + 2) = 1;                                                // so does the vapour fraction
    factorise_matrix(unknowns, system.matrix, pivots);
    solve_factorised(unknowns, system.matrix, pivots, system.right.data());

    const auto& step = system.right;
    double largest = 0;
    for (int i = 0; i < n; ++i) {
      log_ratio[i] -= step[i];
      largest = std::max(largest, std::abs(step[i]));
    }
    take_exponentials(log_ratio, ratio);
    // Restores the agreement between ratios and compositions that the next system relies on.
    split(z, ratio, point);
    const double warmer = bounded_value(step[temperature], 30);
    const double higher = bounded_value(step[pressure], point.atmospheres / 2);
    point.kelvin -= warmer;
    // The limit of half the pressure keeps it above 0.
    point.atmospheres -= higher;
    residual = largest + std::abs(warmer) + std::abs(higher);
    if (residual < converged) return 0;
  }
  return 1;
}

}  // namespace lpg
