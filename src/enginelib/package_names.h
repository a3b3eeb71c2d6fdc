#pragma once
#include "records/component_definitions.h"

// Our compressors and refrigerants as the package rating knows them.

namespace enginelib {

struct PackageModel {
  Int family = -1, model = -1;
  Real swept_volume = -1;  // m³ per revolution of the drive
};
/// All -1 when the package rating has no such model.
PackageModel find_package_model(const records::CompressorDefinition& compressor);
constexpr auto QH0042 = find_package_model;

/// The index of a medium code; -1 when it has none.
Int find_refrigerant_index(Int medium);
constexpr auto QH1616 = find_refrigerant_index;

struct ValveFlow {
  Real mass_flow, density;  // kg/s, kg/m³
};
struct ValveDrops {
  Real suction = 0, discharge = 0;  // Pa
};
/// Over the stop valves of an NRV 283 or 355; 0 for any other model, and without densities.
ValveDrops find_valve_pressure_drops(Int medium, const records::CompressorDefinition& compressor, ValveFlow suction,
                                     ValveFlow discharge);
constexpr auto QH0060 = find_valve_pressure_drops;

}  // namespace enginelib
