#include "batch/oil_solubility.h"

#include <algorithm>
#include <cmath>

#include "base/root_finder.h"
#include "records/medium_codes.h"
#include "records/medium_slots.h"
#include "refrig/properties/saturation.h"

namespace batch {

namespace {

using namespace records::medium;
using namespace solubility_status;

constexpr Int first_known_oil = 351, last_known_oil = 363;
constexpr double bar = 1e5;  // Pa

/// The pressure over the solution in bar is the sum of c[4 i + j] * celsius^j * dissolved^i, where `dissolved` is the
/// refrigerant's part of the mass: pure oil has next to no pressure.
struct Pair {
  Int oil, refrigerant;
  double c[16];
};

constexpr Pair pairs[] = {
    {352,
     r22,
     {-7.276054, 0, 0, -4.248574e-6, 83.89944, 2.325243, 0, 5.279585e-5, -149.3154, -12.20626, 0, 0, 0, 19.86869,
      6.554253e-2, -4.607217e-4}},
    {353,
     r22,
     {1.103512, -2.386779e-2, 0, 0, 12.29189, 0.9657981, 9.136948e-3, -5.710613e-5, -8.694815, -1.681258, -6.536383e-3,
      6.123704e-5, 0, 0.902638, 0, 0}},
    {354,
     r22,
     {0.1956973, -3.836910e-2, -6.396755e-4, -5.231907e-6, 16.81089, 1.056743, 1.926669e-2, 0, -12.19686, -2.060994,
      -5.152284e-2, 7.016652e-5, 0, 1.200203, 3.528793e-2, -5.432803e-5}},
    {355,
     r22,
     {0.3540137, -9.292351e-2, -1.399466e-4, 0, 16.69428, 1.840289, 6.832574e-3, 0, -12.04654, -4.777434, -4.449297e-3,
      1.434163e-5, 0, 3.182132, 0, 0}},
    {358,
     r404n,
     {-8.903581e-2, 0, 0, 3.533886e-7, 28.14174, 1.164447, 7.618799e-3, -2.913770e-5, -37.94264, -2.443275, 0,
      1.847707e-4, 15.58609, 1.622081, -1.247256e-2, -6.364065e-5}},
    {358,
     r407n,
     {-9.990702e-2, 0, -6.814011e-5, 7.875237e-7, 16.17817, 1.489884, 5.669110e-3, -1.953174e-5, -17.84252, -3.897321,
      1.560071e-2, 0, 6.392016, 2.570724, -1.974810e-2, 4.342118e-5}},
    {359,
     r134a,
     {-0.1782785, 3.970919e-3, 9.391356e-5, -1.186598e-6, 13.54851, 0.3107945, 5.310254e-3, 1.669673e-5, -18.03803,
      -0.1994355, -5.228546e-3, 0, 7.559432, 0, 8.215475e-4, 0}},
    {359,
     r404n,
     {0.1754509, 0, -4.517912e-4, 4.967359e-6, 22.59054, 1.355818, 9.594129e-3, -6.853088e-5, -16.79869, -3.372661, 0,
      2.812071e-4, 0, 2.221601, -7.333731e-3, -2.006079e-4}},
    {359,
     r507n,
     {0.1942158, -1.269432e-2, 6.843412e-5, 0, 24.41739, 0.9011021, 9.482324e-3, -5.614203e-6, -35.52919, -1.590674, 0,
      0, 17.37497, 0.8883348, -7.007328e-3, 2.032414e-5}},
    {361,
     r410n,
     {-0.9946529, 0, 0, 0, 63.63292, 0.432923, 1.927620e-2, 0, -225.5553, 0, 0, -4.150033e-4, 306.041, 1.660588,
      -8.285488e-2, 1.429639e-3}},
    {362,
     r134a,
     {-0.1512758, 1.788126e-2, -2.751025e-4, 9.873023e-7, 11.99346, 0.314084, 8.917942e-3, -4.004410e-6, -8.931914,
      -1.124165, 0, 0, 0, 0.9026308, -7.487237e-3, 1.731163e-5}},
    {362,
     r404n,
     {-0.1938046, 2.562676e-2, -3.097047e-4, 1.189003e-6, 35.21604, 0.2117861, 2.089918e-2, -2.375682e-5, -70.68628, 0,
      -2.582149e-2, 0, 41.58741, 0, 5.675403e-3, 5.628651e-5}},
    {362,
     r407n,
     {0.3866338, -1.215713e-2, 0, 6.524957e-7, 19.3041, 0.9560716, 9.845546e-3, 0, -41.89006, -0.6775844, -1.680930e-2,
      0, 25.51845, 0, 7.526923e-3, 2.156287e-5}},
    {362,
     r507n,
     {0.1060258, 0, 0, -1.013240e-7, 23.30574, 0.7147607, 1.005648e-2, -8.367982e-6, -36.08671, -0.8231752,
      -6.947673e-3, 3.879081e-5, 18.93749, 0.326736, -2.094843e-3, 0}},
    {363,
     r410n,
     {-0.1350166, 0, 1.871838e-3, -2.553307e-5, 23.23104, 1.579486, 0, 1.163372e-4, 0, -3.862209, 0, 0, 0, 5.14408, 0,
      0}},
};

double solution_pressure(const Pair& pair, double celsius, double dissolved) {
  const auto off_zero = [](double x) { return std::abs(x) < 1e-5 ? 1e-5 : x; };
  const double t = off_zero(celsius), y = off_zero(dissolved);
  double sum = 0;
  for (int i = 3; i >= 0; --i) {
    const double* c = &pair.c[4 * i];
    sum = sum * y + c[0] + t * (c[1] + t * (c[2] + t * c[3]));
  }
  return std::clamp(sum, 1e-4, 200.0);
}

Status find_share(const Pair& pair, Solubility& s) {
  if (s.saturation_temperature > s.temperature) return too_cold;
  Status status = 0, member_status = 0;
  s.pressure = refrig::saturation_pressure(s.medium, s.saturation_temperature, status, member_status);
  if (status != 0) return no_saturation;
  const auto miss = [&](Real dissolved) {
    return Real(std::abs(s.pressure / bar - solution_pressure(pair, s.temperature, dissolved)));
  };
  s.oil_share = 90;
  const Real start = 1 - s.oil_share / 100;
  base::SecantSearch search{.f_prev = miss(start),
                            .x_prev = start,
                            .x_curr = 1.1f * start,
                            .x_high = 1,
                            .x_low = 0,
                            .x_tol = 1e-5f,
                            .f_tol = 1e-5f};
  constexpr int most_passes = 100;
  for (int pass = 2; pass <= most_passes; ++pass) {
    const Real dissolved = search.x_curr;
    search.f_curr = miss(dissolved);
    base::take_secant_step(search);
    if (!search.converged()) continue;
    s.oil_share = std::clamp((1 - dissolved) * 100, 0.0f, 100.0f);
    return 0;
  }
  return no_convergence;
}

Status find_pressure(const Pair& pair, Solubility& s) {
  s.pressure = Real(solution_pressure(pair, s.temperature, 1 - s.oil_share / 100.0) * bar);
  Status status = 0, member_status = 0;
  s.saturation_temperature = refrig::saturation_temperature(s.medium, s.pressure, status, member_status);
  return status == 0 ? 0 : no_saturation;
}

}  // namespace

Status QH1510(SolubilityTask task, Solubility& solution) {
  const Int refrigerant = filed_refrigerant(solution.medium);
  if (std::ranges::find(pairs, refrigerant, &Pair::refrigerant) == std::end(pairs))
    return solubility_status::unknown_medium;
  auto& slots = records::medium_slots;
  slots.slot[slots.current_slot - 1].bubble_side = true;
  if (solution.oil < first_known_oil || solution.oil > last_known_oil) return solubility_status::unknown_medium;
  const auto pair = std::ranges::find_if(
      pairs, [&](const Pair& row) { return row.oil == solution.oil && row.refrigerant == refrigerant; });
  if (pair == std::end(pairs)) return not_measured;
  const Status status =
      task == SolubilityTask::find_share ? find_share(*pair, solution) : find_pressure(*pair, solution);
  if (status == 0) solution.refrigerant_share = 100 - solution.oil_share;
  return status;
}

}  // namespace batch
