#pragma once
#include "lpg/phase_split.h"
#include "lpg/saturation_point.h"

// Saturation points that the direct iteration misses: a line of constant temperature or pressure is followed through
// the two-phase region until the vapour fraction is 0 or 1.

namespace lpg {

/// Bubble point (`point.vapour_fraction` 0) or dew point (1) of the feed `z` at the value that is not sought.
/// Status 1: none found. A failure to find a two-phase state leaves a line on `message_channel`.
Status LPG050(Sought sought, const Fractions& z, TwoPhases& point, Int message_channel);
constexpr auto follow_saturation_line = LPG050;

/// A two-phase state to start from, at the given temperature or at the given pressure. The denser phase comes back as
/// the liquid. Status 1: none found.
Status LPG059(const Fractions& z, TwoPhases& start, Int message_channel);
constexpr auto start_line_at_temperature = LPG059;
Status LPG060(const Fractions& z, TwoPhases& start, Int message_channel);
constexpr auto start_line_at_pressure = LPG060;

/// A point on the line: ln(y/x) of the n components, ln T, ln p and the vapour fraction.
using LineState = std::array<double, EquilibriumSystem::most_unknowns>;

/// Cubic in the step from the current point, for each variable of the line.
using LinePredictor = std::array<std::array<double, 4>, EquilibriumSystem::most_unknowns>;

/// Temperature, pressure, fraction, ratios y/x and compositions of `state`.
void LPG052(const Fractions& z, const LineState& state, TwoPhases& point, Fractions& ratio);
constexpr auto unpack_line_state = LPG052;

/// One Newton step; `norm` gets its squared size. From `tolerance` down, `sensitivity` becomes the derivative of the
/// state by the specified variable, whose row is the last but one.
void LPG051(EquilibriumSystem& system, LineState& state, LineState& sensitivity, double& norm, double tolerance);
constexpr auto take_newton_step = LPG051;

/// The predicted state at `step`.
void LPG053(const LinePredictor& predictor, LineState& state, double step);
constexpr auto predict_line_state = LPG053;

/// One predicted variable and its derivative.
void LPG054(const std::array<double, 4>& predictor, double step, double& value, double& derivative);
constexpr auto predict_line_variable = LPG054;

/// `step` held within ±`longest`.
inline double LPG055(double step, double longest) {
  return bounded_value(step, longest);
}
constexpr auto bounded_step = LPG055;

/// Fits the predictor through the last two points and chooses the variable that changes fastest as the next one to
/// specify. `step` becomes its change since the last point, less where the ratios y/x change fast.
void LPG056(int& specified, const LineState& state, LineState& sensitivity, LinePredictor& predictor, double& step);
constexpr auto update_predictor = LPG056;

}  // namespace lpg
