#pragma once
#include "kesto/compressor_record.h"
#include "kesto/efficiency_data.h"

// What part load, a volume ratio that does not fit, and injected liquid do to a screw's efficiencies. Pressures in
// psia.

namespace kesto {

/// `load` in percent. The volumetric factor is the share of the full flow that the compressor then delivers: one with
/// capacity steps takes the next step. `unknown_compressor_kind`: factors 1.
Status part_load_factors(CompressorKind kind, double pressure_ratio, double load, EfficiencyPair& factors);
constexpr auto GETPARTLOADCORR = part_load_factors;

/// The volume ratio that the efficiency data hold for; `k` is the isentropic exponent.
double DataVolumeRatio(CompressorKind kind, double pressure_ratio, double k);

/// The volume ratio that the compressor's control makes of the required one.
double SelectVolumeRatio(const CompressorGeometry& geometry, double required);

constexpr Status invalid_volume_ratio_input = 1;

/// For running at `volume_ratio` instead of `data_volume_ratio`. Factors 1 for invalid input, which includes a volume
/// ratio, pressure ratio or exponent of exactly 1.
Status volume_ratio_factors(double discharge_pressure, double suction_pressure, double data_volume_ratio,
                            double volume_ratio, double k, EfficiencyPair& factors);
constexpr auto VOLUMERATIOEFFDATACORR = volume_ratio_factors;

struct LiquidInjection {
  CompressorKind kind = CompressorKind::continuous;
  Arrangement arrangement = Arrangement::second;
  double suction_flow = 0, injection_flow = 0;
  double discharge_pressure = 0, port_pressure = 0;
  InjectionPort port = InjectionPort::none;
};

/// The adiabatic factor includes the volumetric one.
EfficiencyPair liquid_injection_factors(const LiquidInjection& injection);
constexpr auto LIOCCORR = liquid_injection_factors;

}  // namespace kesto
