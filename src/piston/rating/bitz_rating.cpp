/*
 * Rates a BITZ compressor from its displacement per revolution and from efficiency curves over the
 * pressure ratio. rate_bitz looks up the model and has the cycle states found first, since the
 * pressure ratio for both curves is read from the cycle. Swept volume flow and efficiencies then
 * go to rate_all_cylinders; an unknown model, failed states or a missing efficiency end the rating
 * before that.
 */
#include "piston/rating/bitz_rating.h"

#include <algorithm>

#include "piston/rating/machines.h"
#include "piston/rating/rating_steps.h"
#include "records/refrigerant_selection.h"

namespace piston {
namespace {

struct Model {
  std::string_view name;
  double displacement;  // dm³ per revolution
};
constexpr Model models[] = {
    {"4Z", 0.3231},  {"4V", 0.38011}, {"4T", 0.45241}, {"4P", 0.54184}, {"4N", 0.64483}, {"4J", 0.72988},
    {"4H", 0.84598}, {"4G", 0.97126}, {"6J", 1.0954},  {"6H", 1.27011}, {"6G", 1.45747}, {"6F", 1.74253},
};

/// Efficiencies as polynomials of the pressure ratio. Beyond `last_ratio` the isentropic one would rise again, which no
/// machine does.
struct Curves {
  Int medium;
  // Coefficients in rising powers, from the constant term on; those left out are 0.
  double volumetric[5], isentropic[5];
  Real last_ratio;
};
constexpr Curves curves[] = {
    {medium::r22, {0.9856429, -0.0484572, 0.0010068}, {0.5005869, 0.0834679, -0.0117267, 0.0004995}, 10.2f},
    {medium::r404a, {0.9428019, -0.0311447, 0, 2.16e-05}, {0.5287678, 0.0643218, -0.0072625, 0.0002457}, 13.0f},
    {medium::r290, {1.07749, -0.0857561, 0.0044545, -0.0001169}, {0.6957965, 0, -0.0007206}, 30.0f},
    {medium::r1270,
     {1.0834842, -0.0931858, 0.009716, -0.0005203, 8.7e-06},
     {0.6129239, 0.0259593, -0.0019372, 0, 1.8e-06},
     18.4f},
};

// The member pointer picks the curve, so both efficiencies share the refrigerant mapping and the
// status rules.
Real efficiency(const double (Curves::*coefficients)[5], Int medium, Real pressure_ratio, Status& status) {
  if (medium == medium::r404l || medium == medium::r404n) medium = medium::r404a;
  if (medium == medium::r290d || medium == medium::r290l) medium = medium::r290;
  const auto row = std::ranges::find(curves, medium, &Curves::medium);
  // The missing row is tested first, as the lines below may use the row only with status 0.
  status = row == std::end(curves) ? 1 : pressure_ratio > 0.01f ? 0 : 2;
  if (status != 0) return 1;
  // Only the isentropic curve is held at its last ratio: on R22 a ratio of 12 gives the value at
  // 10.2.
  if (coefficients == &Curves::isentropic) pressure_ratio = std::min(pressure_ratio, row->last_ratio);
  double value = 0;
  // Horner's scheme from the highest power down. The volumetric curve of R22 at a ratio of 4 gives
  // 0.9856 - 0.1938 + 0.0161 = 0.808.
  for (int power = 4; power >= 0; --power) value = value * pressure_ratio + ((*row).*coefficients)[power];
  return Real(std::clamp(value, 0.1, 1.0));
}

}  // namespace

Real bitz_volumetric_efficiency(Int medium, Real pressure_ratio, Status& status) {
  return efficiency(&Curves::volumetric, medium, pressure_ratio, status);
}

Real bitz_isentropic_efficiency(Int medium, Real pressure_ratio, Status& status) {
  return efficiency(&Curves::isentropic, medium, pressure_ratio, status);
}

Status rate_bitz(StagePart part, Real line_drop, const records::CompressorDefinition& compressor,
                 records::StageRecord& stage, records::StageCycleRecord& cycle) {
  const auto model = std::ranges::find(models, compressor.model_number.view(), &Model::name);
  if (compressor.family_code != "BITZ" || model == std::end(models)) return refuse_compressor();
  const Int medium = records::refrigerant_selection.code;
  const PointTemperatures at = point_temperatures(line_drop, stage, cycle);
  const Status status = find_cycle_states(at, stage, cycle);
  if (status != 0) return status;
  // Equal to the actual load, as there is no smaller one.
  stage.minimum_load = stage.load;
  stage.cooling_capacity_min_load = 0;  // a fraction here: it can't run at part load

  Status volumetric_status = 0, isentropic_status = 0;
  const Real volumetric = bitz_volumetric_efficiency(medium, cycle.pressure_ratio, volumetric_status);
  const Real isentropic = bitz_isentropic_efficiency(medium, cycle.pressure_ratio, isentropic_status);
  if (volumetric_status != 0 || isentropic_status != 0)
    return fail_point(StageError::refrigerant_unknown, {Real(medium)});
  // The factor 0.001 turns dm³ into m³: a 4Z at 25 revolutions per second sweeps 0.0081 m³/s.
  return rate_all_cylinders(part, at, 0.001 * model->displacement * stage.shaft_speed, volumetric, isentropic, stage,
                            cycle);
}

}  // namespace piston
