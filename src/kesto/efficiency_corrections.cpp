/*
 * Computes factors that multiply a screw's volumetric and adiabatic efficiencies. Part load and
 * liquid injection are read from fitted curves and small tables, with straight lines between the
 * tabulated places. For the volume ratio, DataVolumeRatio tells what the data assume and
 * SelectVolumeRatio what the machine can run at; volume_ratio_factors then compares the two. The
 * functions share no state, and factors of 1 mean no correction.
 */
#include "kesto/efficiency_corrections.h"

#include <algorithm>
#include <cmath>

#include "base/arithmetic.h"
#include "kesto/model_size.h"

namespace kesto {
namespace {

using base::polynomial;

constexpr double lowest_volume_ratio = 2.2, highest_volume_ratio = 5.0;

// Also extends the line beyond both points, which the callers rely on outside their tables. `xa`
// and `xb` must differ.
double on_line(double xa, double ya, double xb, double yb, double x) {
  return ya + (x - xa) / (xb - xa) * (yb - ya);
}

/// Both in percent of full load.
struct PartLoad {
  double capacity = 100, power = 100;
};

double PartLoadPowerKind1(double load, double pressure_ratio) {
  constexpr double ratios[] = {1, 2.5, 3, 6, 10, 19};
  // One power for each entry of `ratios`, in the same order. At load 50 and ratio 2 the neighbours
  // are 50 at ratio 1 and about 57.8 at 2.5, which gives about 55.2 percent power.
  const double powers[] = {load,
                           polynomial({26.4825, 0.391404, 0.00594554, -2.511e-5}, load),
                           polynomial({32.0472, 0.181501, 0.00980072, -4.82682e-5}, load),
                           polynomial({39.4068, 0.170607, 0.00884366, -4.49473e-5}, load),
                           polynomial({49.9831, 0.251245, 0.004038, -1.54915e-5}, load),
                           polynomial({59.97716, 0.237378, 0.00192923, -2.77853e-6}, load)};
  const auto [low, high] = BracketAxis(ratios, pressure_ratio);
  return on_line(ratios[low], powers[low], ratios[high], powers[high], pressure_ratio);
}

PartLoad PartLoadStepsKind2(double load, double pressure_ratio) {
  const double x = std::min(pressure_ratio, 12.0);
  // The load only picks a step; the capacity comes from the step's curve. Load 75 at ratio 4 gives
  // about 79.1 percent capacity for 88.8 percent power.
  if (load >= 90) return {};
  if (load >= 70)
    return {polynomial({79.2082, 2.77723, -1.127, 0.120829, -0.00354713}, x), polynomial({101, -53.89, 20.04}, 1 / x)};
  const PartLoad middle_step{polynomial({55.2262, -2.34228, 0.152767, 0.00271525, -0.000266579}, x),
                             polynomial({103.1, -119, 60.89}, 1 / x)};
  // The lowest step has no curve of its own: it lies a fixed distance below the middle one.
  return load >= 40 ? middle_step : PartLoad{middle_step.capacity - 30.4, middle_step.power - 7};
}

/// The work with a pressure ratio `q` built in over that of an ideal compression by `p`.
double ViLossRatio(double p, double q, double k) {
  const double r = (k - 1) / k;
  // Equal `p` and `q` give exactly 1, as the mismatch term and the power term drop out. `k` = 1 or
  // `p` = 1 leads to a division by zero, which volume_ratio_factors catches by its test for finite
  // results.
  return ((1 - std::pow(q, -r)) / r - (1 - p / q)) * std::pow(q / p, r) / ((1 - std::pow(p, -r)) / r);
}

double ViVolumeFactor(double volume_ratio, double data_volume_ratio, double pressure_ratio) {
  const auto efficiency = [x = pressure_ratio](double v) {
    return 88.05487 + 18.935635 / v - 6.6411633 / (v * v) + 0.26757237 * x - 0.004567308 * x * x - 2.6310713 * x / v;
  };
  // Only the quotient of the fitted efficiencies is used, so equal volume ratios give 1.
  return efficiency(volume_ratio) / efficiency(data_volume_ratio);
}

/// The share of the suction flow that is lost for each share of injected liquid.
double displacement_by_liquid(InjectionPort port, double discharge_pressure) {
  constexpr double pressures[] = {140, 195, 265};
  constexpr double at_port_4[] = {0.1607142, 0.1153846, 0.09574465}, at_others[] = {0.3076924, 0.2051283, 0.16};
  const double* losses = port == InjectionPort::port_4 ? at_port_4 : at_others;
  const auto [low, high] = BracketAxis(pressures, discharge_pressure);
  // At 167.5 psia, halfway between the first two pressures, port_4 loses about 0.138 of the
  // injected share; injecting 10 percent then costs about 1.4 percent of the volumetric
  // efficiency.
  return on_line(pressures[low], losses[low], pressures[high], losses[high], discharge_pressure);
}

}  // namespace

Status part_load_factors(CompressorKind kind, double pressure_ratio, double load, EfficiencyPair& factors) {
  // Set first, so that the return for an unknown kind leaves factors of 1.
  factors = {};
  PartLoad part;
  if (kind == CompressorKind::stepped)
    part = PartLoadStepsKind2(load, pressure_ratio);
  else if (kind != CompressorKind::continuous)
    return rating_status::unknown_compressor_kind;
  else if (!(load >= 100))
    part = {load, PartLoadPowerKind1(load, pressure_ratio)};
  // Capacity over power is the change in efficiency: 50 percent capacity for 55.2 percent power
  // gives 0.5 and about 0.906.
  factors = {part.capacity / 100, part.capacity / part.power};
  return 0;
}

double DataVolumeRatio(CompressorKind kind, double pressure_ratio, double k) {
  if (kind == CompressorKind::stepped) return 2.8;
  // The volume ratio of an ideal compression. A pressure ratio of 4 with `k` = 1.3 gives about
  // 2.9; a ratio of 2 gives about 1.7, which is raised to 2.2.
  return std::clamp(std::pow(pressure_ratio, 1 / k), lowest_volume_ratio, highest_volume_ratio);
}

double SelectVolumeRatio(const CompressorGeometry& geometry, double required) {
  if (geometry.control == VolumeRatioControl::fixed) return geometry.fixed_volume_ratio;
  // A required 3.0 is served by 3.5 and a required 4.5 by 5.0; a value equal to a threshold takes
  // the lower step.
  if (geometry.control == VolumeRatioControl::stepped)
    return required <= 2.8 ? lowest_volume_ratio : required <= 4.2 ? 3.5 : highest_volume_ratio;
  if (geometry.control != VolumeRatioControl::continuous) return required;
  constexpr double short_slide_variant = 2.1;
  // Models that are not listed run at the required ratio without limits.
  switch (geometry.model_number) {
    case model_size::d283:
      if (geometry.volume_ratio_variant == short_slide_variant) return std::clamp(required, lowest_volume_ratio, 4.15);
      [[fallthrough]];
    case model_size::d163:
    case model_size::d193:
    case model_size::d233:
    case model_size::d355:
      return std::clamp(required, lowest_volume_ratio, highest_volume_ratio);
    default:
      return required;
  }
}

Status volume_ratio_factors(double discharge_pressure, double suction_pressure, double data_volume_ratio,
                            double volume_ratio, double k, EfficiencyPair& factors) {
  factors = {};
  if (k <= 0 || volume_ratio < 1 || data_volume_ratio < 1 || discharge_pressure <= 0 || suction_pressure <= 0)
    return invalid_volume_ratio_input;
  const double pressure_ratio = discharge_pressure / suction_pressure;
  const double loss_of_data = ViLossRatio(pressure_ratio, std::pow(data_volume_ratio, k), k);
  // Here the two ratios change places: the ratings that hosts know rest on that.
  const double loss = ViLossRatio(std::pow(volume_ratio, k), pressure_ratio, k);
  if (!std::isfinite(loss_of_data) || !std::isfinite(loss)) return invalid_volume_ratio_input;
  factors = {ViVolumeFactor(volume_ratio, data_volume_ratio, pressure_ratio), loss_of_data / loss};
  return 0;
}

EfficiencyPair liquid_injection_factors(const LiquidInjection& injection) {
  if (injection.suction_flow <= 0) return {};
  const double share = injection.injection_flow / injection.suction_flow;
  // Up to one percent of injected liquid counts as no injection.
  if (share <= 0.01) return {};

  EfficiencyPair factors;
  if (injection.arrangement != Arrangement::first)
    factors = {1 - displacement_by_liquid(injection.port, injection.discharge_pressure) * share, 0.99};
  else if (injection.kind == CompressorKind::continuous && injection.port_pressure < injection.discharge_pressure)
    factors = {0.98, 0.99};
  // The two lowest ports leak to the suction side.
  if (injection.port == InjectionPort::port_2) factors = {factors.volumetric * 0.97, 0.98};
  if (injection.port == InjectionPort::port_1) factors = {factors.volumetric * 0.9409, 0.98};
  // The extended loss line turns negative at high pressure, near 513 psia for ports other than
  // port_4, and would lift the factor above 1.
  const double volumetric = std::min(factors.volumetric, 1.0);
  return {volumetric, volumetric * factors.adiabatic};
}

}  // namespace kesto
