/*
 * Relates temperature, pressure and oil share of an oil and refrigerant mixture through a measured
 * pair. The entry function checks both media, fetches the pair, and either searches for the share
 * that matches a given saturation temperature or computes pressure and saturation temperature from
 * a given share. The refrigerant share is filled in after success; on a failure the solution may
 * hold values from the steps before it, so the status decides whether it may be used.
 */
#include "batch/oil_solubility.h"

#include <algorithm>
#include <cmath>

#include "auxfluids/measured_solutions.h"
#include "base/root_finder.h"
#include "records/medium_slots.h"
#include "refrig/properties/saturation.h"

namespace batch {

namespace {

using auxfluids::MeasuredPair;
using namespace solubility_status;

constexpr Int first_known_oil = 351, last_known_oil = 363;
constexpr double bar = 1e5;  // Pa

/// Bar, kept where a saturation temperature can be looked for.
double solution_pressure(const MeasuredPair& pair, double celsius, double dissolved) {
  // Moves a value within 1e-5 of zero to 1e-5, so the pair is not evaluated at exactly zero
  // temperature or share.
  const auto off_zero = [](double x) { return std::abs(x) < 1e-5 ? 1e-5 : x; };
  return std::clamp(pair.pressure(off_zero(celsius), off_zero(dissolved)), 1e-4, 200.0);
}

Status find_share(const MeasuredPair& pair, Solubility& s) {
  if (s.saturation_temperature > s.temperature) return too_cold;
  Status status = 0, member_status = 0;
  s.pressure = refrig::saturation_pressure(s.medium, s.saturation_temperature, status, member_status);
  if (status != 0) return no_saturation;
  // Distance in bar between the wanted pressure and that of a trial share; the search drives it
  // towards zero.
  const auto miss = [&](Real dissolved) {
    return Real(std::abs(s.pressure / bar - solution_pressure(pair, s.temperature, dissolved)));
  };
  s.oil_share = 90;
  // The search runs over the dissolved mass fraction, not the oil share: 90 % oil gives 0.1 as the
  // first point and 0.11 as the second.
  const Real start = 1 - s.oil_share / 100;
  base::SecantSearch search{.f_prev = miss(start),
                            .x_prev = start,
                            .x_curr = 1.1f * start,
                            .x_high = 1,
                            .x_low = 0,
                            .x_tol = 1e-5f,
                            .f_tol = 1e-5f};
  constexpr int most_passes = 100;
  // The starting point counts as the first pass, so the loop begins at 2.
  for (int pass = 2; pass <= most_passes; ++pass) {
    // Copied before the step, so the share comes from the point whose miss was just computed: 0.25
    // dissolved gives 75 % oil.
    const Real dissolved = search.x_curr;
    search.f_curr = miss(dissolved);
    base::take_secant_step(search);
    if (!search.converged()) continue;
    s.oil_share = std::clamp((1 - dissolved) * 100, 0.0f, 100.0f);
    return 0;
  }
  return no_convergence;
}

Status find_pressure(const MeasuredPair& pair, Solubility& s) {
  s.pressure = Real(solution_pressure(pair, s.temperature, 1 - s.oil_share / 100.0) * bar);
  Status status = 0, member_status = 0;
  s.saturation_temperature = refrig::saturation_temperature(s.medium, s.pressure, status, member_status);
  return status == 0 ? 0 : no_saturation;
}

}  // namespace

Status solve_oil_solubility(SolubilityTask task, Solubility& solution) {
  if (!auxfluids::has_measured_pair(solution.medium)) return unknown_medium;
  auto& slots = records::medium_slots;
  // The current slot counts from 1.
  slots.slot[slots.current_slot - 1].bubble_side = true;
  if (solution.oil < first_known_oil || solution.oil > last_known_oil) return unknown_medium;
  const MeasuredPair* pair = auxfluids::find_measured_pair(solution.oil, solution.medium);
  if (!pair) return not_measured;
  const Status status =
      task == SolubilityTask::find_share ? find_share(*pair, solution) : find_pressure(*pair, solution);
  if (status == 0) solution.refrigerant_share = 100 - solution.oil_share;
  return status;
}

}  // namespace batch
