#pragma once
#include <optional>

#include "kestofluids/ruroduru_equation.h"
#include "kestofluids/start_values.h"

// The gas of the loaded refrigerant from other pairs of values than volume and temperature, in the units of the
// equation. The last two letters of a name are what it is given. Where there is no gas with these values the answer
// is no number, or none.

namespace kestofluids {

/// The data files hold up to 1.1 times the critical density, and a gas below the critical temperature is thinner than
/// critical.
double lowest_volume(double t);

double volume_of_pt(double p, double t);
constexpr auto VPT = volume_of_pt;
double temperature_of_sv(double s, double v);
constexpr auto TSV = temperature_of_sv;
double temperature_of_hv(double h, double v);
constexpr auto THV = temperature_of_hv;
double temperature_of_pv(double p, double v);
constexpr auto TPV = temperature_of_pv;
double volume_of_st(double s, double t);
constexpr auto VST = volume_of_st;
double volume_of_ht(double h, double t);
constexpr auto VHT = volume_of_ht;
double pressure_of_st(double s, double t);
constexpr auto PSTFN = pressure_of_st;

std::optional<VolumeAndTemperature> state_of_ps(double p, double s);
constexpr auto VTPS = state_of_ps;
std::optional<VolumeAndTemperature> state_of_ph(double p, double h);
constexpr auto VTPH = state_of_ph;
struct PressureVolumeAndTemperature {
  double p, v, t;
};
std::optional<PressureVolumeAndTemperature> state_of_hs(double h, double s);
constexpr auto PVTHS = state_of_hs;

/// The state at a pressure and a temperature, and single values of it.
inline GasPoint gas_at(double p, double t) {
  return gas_point(volume_of_pt(p, t), t);
}
inline double enthalpy_of_pt(double p, double t) {
  return gas_at(p, t).h;
}
constexpr auto HFPT = enthalpy_of_pt;
inline double entropy_of_pt(double p, double t) {
  return gas_at(p, t).s;
}
constexpr auto SFPT = entropy_of_pt;
inline double cp_of_pt(double p, double t) {
  return gas_at(p, t).cp();
}
constexpr auto CPFPT = cp_of_pt;

}  // namespace kestofluids
