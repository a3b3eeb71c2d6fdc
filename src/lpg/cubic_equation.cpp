/*
 * Solves a cubic equation of state for one phase of the mixture in `LPG_MODEL_WORK` and derives
 * fugacities, residual properties and their derivatives from the root. `solve_phase` scales the
 * amounts to fractions, gets the attraction of the components and then of the mixture, lets
 * `solve_cubic` choose the root and works out the rest from it. The two levels in the shared model
 * decide how far this goes, so they must be set before the call; `solve_phase_by_mode` does both.
 * Fields that a level leaves out keep their old values.
 */
#include "lpg/cubic_equation.h"

#include <cmath>
#include <utility>

namespace lpg {
namespace {

/// The cubic f(Z) = Z³ − c2·Z² + c1·Z − c0.
struct Cubic {
  double c2, c1, c0;

  double operator()(double z) const { return ((z - c2) * z + c1) * z - c0; }
  /// Replaces `z` by a better root and answers the step; `curvature` is f''/2 at the old one.
  double improve(double& z, double& curvature) const {
    // Newton's step with a correction for curvature, so that near a simple root the error shrinks
    // with its third power. The slope reuses the curvature: (3·z − 2·c2)·z + c1.
    curvature = 3 * z - c2;
    const double slope = (curvature - c2) * z + c1;
    const double newton = (*this)(z) / slope;
    const double step = newton * (1 + newton * curvature / slope);
    z -= step;
    return step;
  }
};

}  // namespace

void update_attraction(double kelvin, ComponentAttraction& attraction) {
  const auto& model = LPG_MODEL_WORK;
  const double root = std::sqrt(kelvin);
  for (int i = 0; i < model.count; ++i) {
    // √(a/T) splits into a part that falls with 1/√T and a constant, so both derivatives come from
    // the first part alone.
    const double falling = (1 + model.slope[i]) * model.root_attraction[i] / root;
    attraction.value[i] = falling - model.slope[i] * model.root_attraction[i] * model.inverse_root_temperature[i];
    attraction.first[i] = -0.5 / kelvin * falling;
    attraction.second[i] = -1.5 / kelvin * attraction.first[i];
  }
}

void mix_attraction(const Fractions& x, const ComponentAttraction& components, MixtureAttraction& mixture) {
  const auto& model = LPG_MODEL_WORK;
  const int n = model.count;
  const bool first = model.derivative_level != 0, second = first && model.derivative_level != 1;
  const bool composition = model.fugacity_level == 2;
  const auto& [s, s1, s2] = components;

  double sum = 0, sum1 = 0, sum2 = 0;
  for (int i = 0; i < n; ++i) {
    sum += x[i] * s[i];
    if (first) sum1 += x[i] * s1[i];
    if (second) sum2 += x[i] * s2[i];
  }
  // Half of d²A/dT² without interactions; the pairs are taken off below and the doubling comes
  // last.
  double curvature = sum1 * sum1 + sum * sum2;

  // Pairs that attract each other less (or more) than the geometric mean.
  Fractions pairs{}, pairs1{};
  // `pair` counts the upper triangle of the loaded components, not of the largest number: with 3
  // components the pair (1, 1) has index 3. `interaction` has to be packed for the same count.
  for (int i = 0, pair = 0; i < n; ++i)
    for (int j = i; j < n; ++j, ++pair) {
      const double k = i == j ? 0 : model.interaction[pair];
      if (composition) mixture.by_amounts[pair] = 2 * s[i] * s[j] * (1 - k);
      // Leaves after `by_amounts` is written, so pairs without interaction have their second
      // derivative too.
      if (k == 0) continue;
      pairs[i] += k * x[j] * s[j];
      pairs[j] += k * x[i] * s[i];
      if (first) {
        pairs1[i] += k * x[j] * s1[j];
        pairs1[j] += k * x[i] * s1[i];
      }
      if (second) curvature -= k * x[i] * x[j] * (s[i] * s2[j] + s[j] * s2[i] + 2 * s1[i] * s1[j]);
    }

  // A follows from its derivatives by the amounts, since it is homogeneous in them.
  mixture.value = mixture.first = mixture.second = mixture.covolume = 0;
  for (int i = 0; i < n; ++i) {
    mixture.by_amount[i] = 2 * s[i] * (sum - pairs[i]);
    mixture.value += x[i] * mixture.by_amount[i] / 2;
    mixture.covolume += x[i] * model.covolume[i];
    if (!first) continue;
    mixture.by_amount_temperature[i] = 2 * (s1[i] * (sum - pairs[i]) + s[i] * (sum1 - pairs1[i]));
    mixture.first += x[i] * mixture.by_amount_temperature[i] / 2;
  }
  if (second) mixture.second = 2 * curvature;
}

double solve_cubic(PhaseType type, double attraction, double covolume, double& other_root, double& gibbs_difference) {
  // The coefficients below hold for δ1 + δ2 = 1 + u and δ1·δ2 = −u, so `family` must agree with
  // the two deltas of the model.
  const double a = attraction, b = covolume, u = LPG_MODEL_WORK.family;
  other_root = gibbs_difference = 0;
  const Cubic cubic{1 - u * b, a - b * (2 * u * b + b + 1 + u), b * (a - (b + 1) * u * b)};
  const double inflection = cubic.c2 / 3;

  constexpr int most_steps = 200;
  // f(b) = −2·b² and f(b + 1) = a, so with positive a and b a root lies between them. A negative
  // value at the inflection means a root above it, hence the start from the upper end.
  double z = cubic(inflection) < 0 || inflection < b ? b + 1 : b, curvature = 0;
  for (int step = 0; step < most_steps && std::abs(cubic.improve(z, curvature)) > 1e-10; ++step) {
  }
  // Vapour is −1 and wants a root above the inflection, liquid is 1 and wants one below. For the
  // stable root the product is 0, so the search goes on to compare both.
  if (Int(type) * curvature < 0) return z;  // the root lies on the side asked for

  // The other two roots solve a quadratic; the one farther from z is the other phase.
  const double half = z - cubic.c2, discriminant = half * half - 4 * (half * z + cubic.c1);
  // With a single real root the caller gets it even if it belongs to the other phase;
  // `solve_phase` reports that as indicator −1.
  if (!(discriminant >= 0)) return z;
  // Gives the larger root in size first, which avoids cancellation; the product of the two then
  // yields the smaller. For roots 0.1, 0.2 and 0.7 with z = 0.7, `half` is −0.3 and the
  // discriminant 0.01, so `far` is 0.2 and then 0.02 / 0.2 = 0.1.
  double far = (std::sqrt(discriminant) + std::abs(half)) / 2;
  if (half > 0) far = -far;
  if (z > far) far = (half * z + cubic.c1) / far;
  cubic.improve(far, curvature);
  // A root below the covolume is no phase, and the logarithm below could not take it.
  if (!(far >= b)) return z;

  if (type == stable_root) {
    const double d1 = LPG_MODEL_WORK.delta1 * b, d2 = LPG_MODEL_WORK.delta2 * b;
    // Gibbs energy of the far root less that of `z`, over R·T. If it is negative, the far root is
    // the stable one and the two change places.
    const double difference = std::log((z - b) / (far - b)) +
                              a / (d2 - d1) * std::log((far + d1) * (z + d2) / ((z + d1) * (far + d2))) - (z - far);
    gibbs_difference = std::abs(difference);
    other_root = far;
    if (difference < 0) std::swap(z, other_root);
    return z;
  }
  return type == liquid_root ? std::min(z, far) : std::max(z, far);
}

void solve_phase(PhaseType type, double kelvin, double& atmospheres, const Fractions& amounts, CubicPhase& phase) {
  const auto& model = LPG_MODEL_WORK;
  const int n = model.count, fugacity = model.fugacity_level, derivative = model.derivative_level;
  const double t = kelvin;

  double sum = 0;
  for (int i = 0; i < n; ++i) sum += amounts[i];
  Fractions x;
  for (int i = 0; i < n; ++i) x[i] = amounts[i] / sum;
  ComponentAttraction components;
  MixtureAttraction mixture;
  update_attraction(t, components);
  mix_attraction(x, components, mixture);
  const double a = mixture.value, b = mixture.covolume, d1 = model.delta1, d2 = model.delta2;
  phase.covolume = b;
  // The compressibility is an input here: v/(R·T) times T gives V. Apart from the covolume,
  // `phase` stays as it was.
  if (derivative < -1) {
    const double v = phase.compressibility * t;
    atmospheres = t * (1 / (v - b) - a / ((v + d1 * b) * (v + d2 * b)));
    return;
  }

  const double p = atmospheres;
  const double z = phase.compressibility =
      solve_cubic(type, a * p / t, b * p / t, phase.other_root, phase.gibbs_difference);
  const double side = 1 - model.family * b * p / t - 3 * z;  // positive: the root is on the liquid side
  phase.indicator = type == stable_root ? (side > 0 ? 2 : side < 0 ? -2 : 1) : (Int(type) * side < 0 ? -1 : 1);

  const double v = z * t / p;
  const double e1 = 1 / (v + d1 * b), e2 = 1 / (v + d2 * b), e = e1 * e2;
  // Follows from the equation of state itself, without forming V − B, a small difference in a
  // dense liquid.
  const double f1 = a * e + p / t;  // 1/(V − B)
  const double f3 = d1 * e1 + d2 * e2;
  const double by_volume = phase.pressure_by_volume = a * e * (e1 + e2) - f1 * f1;
  // The logarithm comes from integrating the attraction over the volume; it needs different deltas
  // and a covolume other than 0.
  const double q1 = std::log(e1 / e2) / (d2 - d1), q2 = -q1 / b, q3 = a * q1 / b;
  const double l1 = std::log(v * f1);
  const double g2 = (a * v * e - q3) / b, g3 = -g2 / a;
  double by_temperature = 0;

  if (derivative >= 1) {
    const double w1 = q2 * mixture.first;
    phase.enthalpy = (z - w1 * t - 1) * t;
    // Measured against the ideal gas at the same temperature and pressure, hence ln Z. Enthalpy
    // over T less entropy is z − 1 − ln z + l1 − q3, the mean of ln φ over the mixture.
    phase.entropy = std::log(z) - (w1 * t + l1 - q3);
    by_temperature = phase.pressure_by_temperature = -e * t * mixture.first + p / t;
    if (derivative >= 2) {
      const double w2 = q2 * mixture.second;
      phase.heat_capacity = -((2 * w1 + w2 * t) * t + by_temperature * by_temperature / by_volume) - 1;
      const double expansion = phase.volume_by_temperature = -by_temperature / (by_volume * t);
      phase.entropy_by_pressure = 1 / p - expansion;
      phase.enthalpy_by_pressure = v - expansion * t;
    }
  }
  if (fugacity == 0) return;
  for (int i = 0; i < n; ++i)
    phase.log_fugacity[i] = (f1 - g2) * model.covolume[i] + q2 * mixture.by_amount[i] + l1 - std::log(z);
  if (derivative == 0 && fugacity < 2) return;

  Fractions partial_volume;  // with reversed sign
  const double pb = f1 * f1 + a * e * f3;
  for (int i = 0; i < n; ++i) partial_volume[i] = (pb * model.covolume[i] - e * mixture.by_amount[i] + f1) / by_volume;
  // The derivative by pressure is the partial volume over R·T less 1/p; the reversed sign of
  // `partial_volume` puts the minus in front of both.
  if (derivative != 0)
    for (int i = 0; i < n; ++i) phase.by_pressure[i] = -(partial_volume[i] / t + 1 / p);
  if (fugacity == 2) {
    const double g6 = f1 * f1 + (a * v * e * f3 + 2 * g2) / b;
    for (int i = 0, pair = 0; i < n; ++i) {
      const double bi = model.covolume[i], vi = partial_volume[i];
      const double t2 = f1 * bi + 1 + f1 * vi;
      const double t3 = g3 * bi - e * vi;
      const double t4 = g6 * bi + g3 * mixture.by_amount[i] + f1 + pb * vi;
      // The matrix is symmetric, so half of it is computed and mirrored. `pair` has to run in the
      // same order as in `mix_attraction`, which fills `by_amounts` at fugacity level 2.
      for (int j = i; j < n; ++j, ++pair)
        phase.by_amount(i, j) = phase.by_amount(j, i) =
            t4 * model.covolume[j] + t3 * mixture.by_amount[j] + t2 + q2 * mixture.by_amounts[pair];
    }
  }
  if (derivative >= 1)
    for (int i = 0; i < n; ++i)
      phase.by_temperature[i] = q2 * mixture.by_amount_temperature[i] + g3 * mixture.first * model.covolume[i] + 1 / t +
                                by_temperature / t * partial_volume[i];
}

void solve_phase_by_mode(PhaseMode mode, PhaseType type, double kelvin, double& atmospheres, const Fractions& amounts,
                         CubicPhase& phase) {
  struct Levels {
    int fugacity, derivative;
  };
  // Modes 0 and 5 act like 1 and 3, and a mode above 6 acts like 6.
  constexpr Levels levels[] = {{1, 0}, {1, 0}, {1, 1}, {2, 0}, {2, 1}, {2, 0}, {2, 2}};  // by mode, from 0
  const auto wanted = Int(mode) < 0 ? Levels{0, -2} : levels[std::min(Int(mode), 6)];
  // The levels stay in the shared model after the call, where a later direct call of `solve_phase`
  // finds them.
  LPG_MODEL_WORK.fugacity_level = wanted.fugacity;
  LPG_MODEL_WORK.derivative_level = wanted.derivative;
  solve_phase(type, kelvin, atmospheres, amounts, phase);
}

}  // namespace lpg
