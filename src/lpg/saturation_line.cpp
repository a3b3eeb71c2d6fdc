/*
 * Follows a line of constant temperature or pressure from a state with two phases to the bubble or
 * dew point. A scan with the stability test finds a first value that splits, and a flash by
 * Newton's method turns it into a starting state. Then the loop corrects a state, fits a cubic
 * through the last two corrected states and predicts the next one, until the vapour fraction
 * crosses its target. The functions share the loaded mixture in LPG_MODEL_WORK, whose component
 * count n fixes the layout: n values ln(y/x), then ln T, ln p and the vapour fraction.
 */
#include "lpg/saturation_line.h"

#include <algorithm>
#include <cmath>
#include <span>
#include <string>

#include "base/formatter.h"
#include "lpg/cubic_equation.h"
#include "lpg/mixing.h"
#include "lpg/phase_tools.h"
#include "platform/channels.h"

namespace lpg {
namespace {

// Compared with a sum of squares over the unknowns, so 1e-8 means a step of about 1e-4 in length.
constexpr double tolerance = 1e-8;  // of squared steps

/// Values that are tried one after the other until the feed splits.
struct Scan {
  double start, step;
  int count;
};
// The coarse pass runs from 100 to 575 K and costs 20 tests. The finer ones, to 595 K and 599 K,
// are reached when it steps over a narrow two-phase range.
constexpr Scan temperature_scans[] = {{100, 25, 20}, {100, 5, 100}, {100, 1, 500}};  // K
// Runs downwards: 101 to 11 atm in tens, then 505 to 6 atm in ones.
constexpr Scan pressure_scans[] = {{101, -10, 10}, {505, -1, 500}};                  // atm

/// Moves the temperature or pressure of `point`, whichever `scanned` names, to the first value at which the feed
/// splits.
bool find_split(std::span<const Scan> scans, double TwoPhases::*scanned, const Fractions& z, TwoPhases& point,
                Fractions& log_ratio) {
  for (const Scan& scan : scans) {
    point.*scanned = scan.start;
    for (int i = 0; i < scan.count; ++i, point.*scanned += scan.step)
      if (test_stability(z, point.kelvin, point.atmospheres, log_ratio)) return true;
  }
  // The scanned member does not return to its old value: after the temperature scans it stands at
  // 600 K, one step past the last try.
  return false;
}

/// Splits the feed at the temperature and pressure of `phases` by Newton's method.
bool flash(const Fractions& z, TwoPhases& phases, Fractions log_ratio) {
  const int n = LPG_MODEL_WORK.count;
  CubicPhase liquid, vapour;
  SquareMatrix<most_components> matrix;
  phases.vapour_fraction = 0.5;
  double change = 1;
  for (int step = 1; change > tolerance; ++step) {
    split_phases(z, log_ratio, phases);
    const auto mode = PhaseMode::with_composition;
    // Both phases take the stable root because it is not yet known which of them is the denser
    // one; order_phases settles that at the end.
    solve_phase_by_mode(mode, stable_root, phases.kelvin, phases.atmospheres, phases.liquid, liquid);
    solve_phase_by_mode(mode, stable_root, phases.kelvin, phases.atmospheres, phases.vapour, vapour);
    const double beta = phases.vapour_fraction;
    Fractions error, weight;
    for (int i = 0; i < n; ++i) {
      error[i] = log_ratio[i] + vapour.log_fugacity[i] - liquid.log_fugacity[i];
      weight[i] = z[i] / (phases.liquid[i] * phases.vapour[i]);
      for (int j = i; j < n; ++j)
        matrix(i, j) = (1 - beta) * vapour.by_amount(i, j) + beta * liquid.by_amount(i, j) - 1;
      matrix(i, i) += weight[i];
    }
    // Just the upper triangle was filled above, as the matrix is symmetric. The solution replaces
    // `error`.
    solve_symmetric(n, matrix, error.data(), SymmetricOperation::factorise);
    solve_symmetric(n, matrix, error.data(), SymmetricOperation::solve);
    double sum = 0;
    for (int i = 0; i < n; ++i) sum += error[i];
    change = 0;
    for (int i = 0; i < n; ++i) {
      // Turns the solved changes of the component amounts into changes of ln(y/x).
      const double difference = error[i] * weight[i] - sum;
      log_ratio[i] -= difference;
      change += difference * difference;
    }
    // A NaN would end the loop as if it had converged, because `change > tolerance` is false for
    // it. Convergence has to come by step 24.
    if (step == 25 || !std::isfinite(change)) return false;
  }
  PhaseWeights weights{liquid.compressibility, vapour.compressibility, 0, 0};
  find_mean_molar_mass(phases.liquid, weights.liquid_molar_mass);
  find_mean_molar_mass(phases.vapour, weights.vapour_molar_mass);
  order_phases(phases, weights);
  return true;
}

Status report_failure(Int channel, const std::string& value) {
  platform::write_line(channel, " THE LOCATION AF THE SATURATION POINT HAS FAILED AT " + value);
  return 1;
}

/// Solves the state with the variables `given` and `specified` held. False: no convergence.
bool converge(const Fractions& z, int given, int specified, LineState& state, LineState& sensitivity, TwoPhases& point,
              double& vapour_compressibility) {
  constexpr int most_steps = 20;
  const int n = LPG_MODEL_WORK.count, temperature = n, pressure = n + 1;
  EquilibriumSystem system;
  Fractions ratio, log_ratio;
  for (int step = 0; step < most_steps; ++step) {
    // Rebuilds the compositions from the state, so that they agree with `log_ratio` before the
    // derivatives are taken.
    unpack_line_state(z, state, point, ratio);
    std::copy_n(state.begin(), n, log_ratio.begin());
    build_equilibrium_system(z, point, log_ratio, system);
    for (int row = 0; row < n; ++row) {  // the line counts in ln T and ln p
      // d/d ln T = T · d/dT, and likewise for p.
      system.matrix(row, temperature) *= point.kelvin;
      system.matrix(row, pressure) *= point.atmospheres;
    }
    // The right side of these two rows is 0, so the Newton step leaves both variables where the
    // prediction put them. Without them the last two rows would be empty and the matrix singular.
    system.matrix(n + 1, specified) = 1;
    system.matrix(n + 2, given) = 1;
    double norm;
    take_newton_step(system, state, sensitivity, norm, tolerance);
    if (norm <= tolerance) {
      // The last step moved the state after `point` was unpacked, so it is unpacked again.
      unpack_line_state(z, state, point, ratio);
      vapour_compressibility = system.vapour_compressibility;
      return true;
    }
    if (!std::isfinite(norm)) return false;
  }
  return false;
}

/// Step between 0 and `step` at which the predicted vapour fraction is `target`.
double step_to_target(const std::array<double, 4>& fraction, double target, double step) {
  double value, slope, near = 0, far = step;
  predict_line_variable(fraction, far, value, slope);
  // Remembers on which side of the target the far end lies. Bisection needs the near end on the
  // other side, which the caller has checked.
  const bool far_above = value > target;
  for (int half = 0; half < 60; ++half) {
    const double middle = (near + far) / 2;
    predict_line_variable(fraction, middle, value, slope);
    ((value > target) == far_above ? far : near) = middle;
  }
  // The far end is on the target or just past it. With a fraction falling evenly from 0.3 to -0.1
  // over a step of 1 and target 0, the result is about 0.75.
  return far;
}

}  // namespace

Status start_line_at_pressure(const Fractions& z, TwoPhases& start, Int message_channel) {
  Fractions log_ratio;
  // The flash starts from the ratios that the stability test left in `log_ratio`. If it fails, the
  // scan is not resumed.
  if (find_split(temperature_scans, &TwoPhases::kelvin, z, start, log_ratio) && flash(z, start, log_ratio)) return 0;
  const double pascals = pressure_in_pascals(start.atmospheres);
  return report_failure(message_channel, base::format_value(pascals, "G10.4") + " Pa");
}

Status start_line_at_temperature(const Fractions& z, TwoPhases& start, Int message_channel) {
  Fractions log_ratio;
  if (find_split(pressure_scans, &TwoPhases::atmospheres, z, start, log_ratio) && flash(z, start, log_ratio)) return 0;
  return report_failure(message_channel, base::format_value(start.kelvin, "F6.1") + " K");
}

void unpack_line_state(const Fractions& z, const LineState& state, TwoPhases& point, Fractions& ratio) {
  const int n = LPG_MODEL_WORK.count;
  // The caps keep a wild Newton step from turning into infinity.
  point.kelvin = std::min(std::exp(state[n]), 1e200);
  point.atmospheres = std::min(std::exp(state[n + 1]), 1e200);
  point.vapour_fraction = state[n + 2];
  for (int i = 0; i < n; ++i) {
    ratio[i] = std::min(std::exp(state[i]), 1e100);
    // The compositions are not normalised. Their sums agree, and equal the sum of `z`, once the
    // balance row of the system is met.
    point.liquid[i] = z[i] / (ratio[i] * point.vapour_fraction + (1 - point.vapour_fraction));
    point.vapour[i] = ratio[i] * point.liquid[i];
  }
}

void take_newton_step(EquilibriumSystem& system, LineState& state, LineState& sensitivity, double& norm, double limit) {
  const int n = LPG_MODEL_WORK.count, unknowns = n + 3;
  int pivots[EquilibriumSystem::most_unknowns];
  factorise_matrix(unknowns, system.matrix, pivots);
  // `right` enters as the residuals and leaves as the step to subtract; the matrix now holds its
  // factors.
  solve_factorised(unknowns, system.matrix, pivots, system.right.data());
  norm = 0;
  for (int i = 0; i < unknowns; ++i) {
    state[i] -= system.right[i];
    norm += system.right[i] * system.right[i];
  }
  if (norm > limit) return;
  sensitivity = {};
  // Reuses the factors with a 1 in the row of the specified variable. The row of the given
  // variable keeps 0, so its sensitivity is 0.
  sensitivity[n + 1] = 1;
  solve_factorised(unknowns, system.matrix, pivots, sensitivity.data());
}

void predict_line_state(const LinePredictor& predictor, LineState& state, double step) {
  double slope;
  for (int i = 0; i < LPG_MODEL_WORK.count + 3; ++i) predict_line_variable(predictor[i], step, state[i], slope);
}

void predict_line_variable(const std::array<double, 4>& c, double step, double& value, double& derivative) {
  value = ((c[3] * step + c[2]) * step + c[1]) * step + c[0];
  derivative = (3 * c[3] * step + 2 * c[2]) * step + c[1];
}

void update_predictor(int& specified, const LineState& state, LineState& sensitivity, LinePredictor& predictor,
                      double& step) {
  const int n = LPG_MODEL_WORK.count, unknowns = n + 3;
  constexpr double preference = 2.5;  // for temperature, pressure and vapour fraction
  for (int i = 0; i < unknowns; ++i) {
    // Columns 0 and 1 still hold value and slope of the last point. They are parked in 2 and 3
    // until the cubic is fitted.
    predictor[i][2] = predictor[i][0];
    predictor[i][3] = predictor[i][1];
  }
  int next = specified;
  double scale = 0;
  for (int i = 0; i < unknowns; ++i) {
    const double weight = std::abs(sensitivity[i]) * (i < n ? 1 : preference);
    if (weight > scale) {
      scale = weight;
      next = i;
    }
  }
  if (specified >= n) scale /= preference;
  specified = next;
  // The caller starts with a predictor of zeros, so 0 here means that there is no earlier point
  // and the prediction stays a straight line.
  const bool second_point = predictor[0][2] != 0;
  if (second_point) scale = sensitivity[next];
  const double last_slope = predictor[next][3];
  for (int i = 0; i < unknowns; ++i) {
    predictor[i][0] = state[i];
    predictor[i][1] = sensitivity[i] / scale;
    // The last point's slopes were taken by the old variable. Dividing by the slope of the new one
    // there expresses them by the new one.
    if (second_point) predictor[i][3] /= last_slope;
  }
  if (!second_point) return;

  // The cubic is counted from the current point, so the last point lies at -h.
  const double h = step = predictor[next][0] - predictor[next][2];
  for (auto& c : predictor) {
    // Matches value and slope at both points. For x² from x = 1 to 2: d = 1, e = -2, which gives 4
    // + 4s + s² with no cubic term.
    const double d = (c[2] - c[0] + h * c[1]) / (h * h), e = (c[3] - c[1]) / h;
    c[2] = 3 * d + e;
    c[3] = (2 * d + e) / h;
  }
  if (next >= n) return;

  // Near a critical point the ratios run away from a long step.
  const auto too_fast = [&] {
    for (int i = 0; i < n; ++i)
      if (std::abs((sensitivity[i] - predictor[i][0]) / step) >= 1.1f) return true;
    return false;
  };
  // From here `sensitivity` is scratch space for the predicted state; the next converged Newton
  // step fills it anew.
  predict_line_state(predictor, sensitivity, step);
  for (int shorter = 0; shorter < 100 && too_fast(); ++shorter) {
    step *= 2.0 / 3;
    predict_line_state(predictor, sensitivity, step);
  }
}

Status follow_saturation_line(Sought sought, const Fractions& z, TwoPhases& point, Int message_channel) {
  constexpr int most_points = 200, most_halvings = 10;
  const int n = LPG_MODEL_WORK.count, fraction = n + 2;
  const int given = sought == Sought::pressure ? n : n + 1;
  // Kept now because the flash overwrites the vapour fraction.
  const double target = point.vapour_fraction;
  const auto start_line = sought == Sought::pressure ? start_line_at_temperature : start_line_at_pressure;
  if (start_line(z, point, message_channel) != 0) return 1;

  LineState state{}, sensitivity{};
  for (int i = 0; i < n; ++i) state[i] = std::log(point.vapour[i] / point.liquid[i]);
  state[n] = std::log(point.kelvin);
  state[n + 1] = std::log(point.atmospheres);
  state[fraction] = point.vapour_fraction;

  LinePredictor predictor{};
  int specified = fraction, halvings = 0;
  double step = 0, vapour_compressibility = 0;
  bool at_target = false;
  for (int points = 0; points < most_points; ++points) {
    if (!converge(z, given, at_target ? fraction : specified, state, sensitivity, point, vapour_compressibility)) {
      // A step of 0 means that not even the starting state converged. Otherwise the tenth failure
      // in a row gives up.
      if (step == 0 || ++halvings == most_halvings) return 1;
      step /= 2;
      // The predictor still belongs to the last good point, so a shorter step can be tried from
      // there.
      predict_line_state(predictor, state, step);
      at_target = false;
      continue;
    }
    halvings = 0;
    // With all y/x near 1 the phases have become the same, and no boundary can be told from them.
    if (std::all_of(state.begin(), state.begin() + n, [](double k) { return std::abs(k) < 0.001; })) return 1;
    if (at_target) return vapour_compressibility < 0.25 ? 1 : 0;  // below: the second phase is a liquid too

    const bool first = step == 0;
    update_predictor(specified, state, sensitivity, predictor, step);
    if (first)
      step = std::copysign(0.1, (target - state[fraction]) * predictor[fraction][1]);
    else
      step *= 1.5;
    step = bounded_step(step, 3);
    double next, slope;
    predict_line_variable(predictor[fraction], step, next, slope);
    // True when the target lies between the current and the predicted fraction or on one of them.
    at_target = (next - target) * (state[fraction] - target) <= 0;
    if (at_target) step = step_to_target(predictor[fraction], target, step);
    predict_line_state(predictor, state, step);
    // Removes the rest of the bisection error, since the next correction holds the fraction at
    // exactly this value.
    if (at_target) state[fraction] = target;
  }
  return 1;
}

}  // namespace lpg
