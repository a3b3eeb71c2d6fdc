/*
 * Relates the temperatures at both ends of an exchanger to its mean temperature difference,
 * forwards with a correction for tube passes and backwards by iteration. The functions keep no
 * state, and the inverse calls `logarithmic_mean` in each pass.
 */
#include "exchanger/two_phase/mean_temperature_difference.h"

#include <cmath>

namespace exchanger {

// A medium from 12 to 7 °C against a refrigerant from 3 to 2 °C has p = 0.1 and r = 5, which gives
// 0.981.
double lmtd_correction(const EndTemperatures& t) {
  const double refrigerant = t.refrigerant_in - t.refrigerant_out, medium = t.medium_in - t.medium_out;
  const double widest = t.medium_in - t.refrigerant_out;
  const double p = widest == 0 ? 0 : refrigerant / widest;
  double r = refrigerant == 0 ? 0 : medium / refrigerant;
  const double ratio = (1 - p) / (1 - r * p);
  if (!(ratio > 0) || !std::isfinite(ratio)) return 0;
  // At r = 1 the general formula becomes 0/0, so its limit is used.
  const bool equal_streams = std::abs(ratio - 1) <= 0.00001;
  if (equal_streams) r = 1;

  const double root = std::sqrt(r * r + 1);
  const double a = 2 - p * (r + 1 - root), b = 2 - p * (r + 1 + root);
  if (!(a > 0) || !(b > 0) || a == b) return 0;
  if (equal_streams) return p == 1 ? 0 : root * p / ((1 - p) * std::log(a / b));
  return r == 0 || r == 1 ? 0 : root * std::log(ratio) / ((r - 1) * std::log(a / b));
}

double logarithmic_mean(double a, double b) {
  if (!(a > 0) || !(b > 0)) return 0;
  // Nearly equal differences would also lead to 0/0.
  return std::abs(a - b) > 0.01 ? (a - b) / std::log(a / b) : (a + b) / 2;
}

double refrigerant_temperature_for_lmtd(const EndTemperatures& t, double lmtd, Status& status) {
  status = 1;
  const double at_inlet = t.medium_in - t.refrigerant_in;
  if (!(at_inlet >= 0)) return 0;
  status = 2;
  if (!(t.refrigerant_in >= t.refrigerant_out) || !(t.medium_in > t.medium_out) || !(lmtd > 0)) return 0;
  const double last = std::max(t.medium_out - t.refrigerant_out, 0.1);
  double at_outlet = at_inlet - std::log(at_inlet / last) * lmtd;
  if (!(at_outlet > 0)) at_outlet = 0.01;
  for (int pass = 0; pass < 100; ++pass) {
    const double mean = logarithmic_mean(at_inlet, at_outlet);
    if (!(mean > 0)) return 0;
    if (std::abs(mean - lmtd) <= 0.001 * lmtd) {
      status = 0;
      return t.medium_out - at_outlet;
    }
    // For 10 K at the inlet and a wanted mean of 7.21 K, a guess of 4 K has a mean of 6.55 K and
    // becomes 4.40 K, on its way to 5 K.
    at_outlet *= lmtd / mean;
  }
  return 0;
}

}  // namespace exchanger
