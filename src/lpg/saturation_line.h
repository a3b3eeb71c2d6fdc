#pragma once
#include "lpg/phase_split.h"
#include "lpg/saturation_point.h"

// Saturation points that the direct iteration misses: a line of constant temperature or pressure is followed through
// the two-phase region until the vapour fraction is 0 or 1.

namespace lpg {

/// Bubble point (`point.vapour_fraction` 0) or dew point (1) of the feed `z` at the value that is not sought.
/// Status 1: none found. A failure to find a two-phase state leaves a line on `message_channel`.
Status follow_saturation_line(Sought sought, const Fractions& z, TwoPhases& point, Int message_channel);
constexpr auto LPG050 = follow_saturation_line;

/// A two-phase state to start from, at the given temperature or at the given pressure. The denser phase comes back as
/// the liquid. Status 1: none found.
Status start_line_at_temperature(const Fractions& z, TwoPhases& start, Int message_channel);
constexpr auto LPG059 = start_line_at_temperature;
Status start_line_at_pressure(const Fractions& z, TwoPhases& start, Int message_channel);
constexpr auto LPG060 = start_line_at_pressure;

/// A point on the line: ln(y/x) of the n components, ln T, ln p and the vapour fraction.
using LineState = std::array<double, EquilibriumSystem::most_unknowns>;

/// Cubic in the step from the current point, for each variable of the line.
using LinePredictor = std::array<std::array<double, 4>, EquilibriumSystem::most_unknowns>;

/// Temperature, pressure, fraction, ratios y/x and compositions of `state`.
void unpack_line_state(const Fractions& z, const LineState& state, TwoPhases& point, Fractions& ratio);
constexpr auto LPG052 = unpack_line_state;

/// One Newton step; `norm` gets its squared size. From `tolerance` down, `sensitivity` becomes the derivative of the
/// state by the specified variable, whose row is the last but one.
void take_newton_step(EquilibriumSystem& system, LineState& state, LineState& sensitivity, double& norm,
                      double tolerance);
constexpr auto LPG051 = take_newton_step;

/// The predicted state at `step`.
void predict_line_state(const LinePredictor& predictor, LineState& state, double step);
constexpr auto LPG053 = predict_line_state;

/// One predicted variable and its derivative.
void predict_line_variable(const std::array<double, 4>& predictor, double step, double& value, double& derivative);
constexpr auto LPG054 = predict_line_variable;

/// `step` held within ±`longest`.
inline double bounded_step(double step, double longest) {
  return bounded_value(step, longest);
}
constexpr auto LPG055 = bounded_step;

/// Fits the predictor through the last two points and chooses the variable that changes fastest as the next one to
/// specify. `step` becomes its change since the last point, less where the ratios y/x change fast.
void update_predictor(int& specified, const LineState& state, LineState& sensitivity, LinePredictor& predictor,
                      double& step);
constexpr auto LPG056 = update_predictor;

}  // namespace lpg
