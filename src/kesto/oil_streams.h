#pragma once
#include "kesto/compressor_record.h"

// The oil that a screw takes, in gpm: through the orifice of its main injection, and through its bearings and seals.
// Pressures in psia. An oil without a density counts with that of a mineral oil.

namespace kesto {

/// `nominal_bore` in inch. 0 for an unknown model number.
double InjectionOilFlow(Int model_number, double supply_pressure, double suction_pressure, const OilProperties& oil,
                        double nominal_bore);

/// 0 for an unknown model number.
double BearingOilFlow(Int model_number, double supply_pressure, double discharge_pressure, double suction_pressure,
                      const OilProperties& oil);

/// Through an orifice in a line; inch, psi, lb/gal.
double OrificeVolumeFlow(double line_bore, double bore, double pressure_difference, double density);

/// The properties of the three streams at their temperatures.
void find_oil_properties(CompressorRatingRecord& compressor);

/// The volume flows of main and bearing oil from their supply pressures and the pressures of the gas.
void estimate_oil_flows(CompressorRatingRecord& compressor);

/// The volume flow of the main oil from the pressure in the thread that its orifice opens into.
void OilOrificeFlow(CompressorRatingRecord& compressor);

/// The mass flows of those two, the volume flow of the suction oil, and the totals.
void sum_oil_flows(CompressorRatingRecord& compressor);

/// The least main oil flow that seals and cools, in lbm/min.
double RequiredMainOilFlow(const CompressorRatingRecord& compressor);

}  // namespace kesto
