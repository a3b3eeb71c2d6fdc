#pragma once

// Simple models of the loaded refrigerant, from which the inversions of its equation start. US units throughout.

namespace kestofluids {

struct VolumeAndTemperature {
  double v = 0, t = 0;
};

/// Redlich-Kwong: the largest volume, and the temperature.
double redlich_kwong_volume(double p, double t);
constexpr auto VPTRK = redlich_kwong_volume;
double redlich_kwong_temperature(double p, double v);
constexpr auto TPVRW = redlich_kwong_temperature;

/// Ideal gas: with a cv that is linear in temperature for the enthalpy, with a constant one for the entropy.
double ideal_temperature_of_enthalpy(double h);
double ideal_temperature_of_entropy(double s, double v);
double ideal_pressure_of_entropy(double s, double t);
double ideal_volume_of_entropy(double s, double t);

/// Van der Waals.
double waals_temperature(double h, double v);
double waals_volume(double h, double t);
VolumeAndTemperature waals_state(double p, double h);
constexpr auto VTPHVW = waals_state;
double waals_temperature_of_ph(double p, double h);
constexpr auto TPHVW = waals_temperature_of_ph;

}  // namespace kestofluids
