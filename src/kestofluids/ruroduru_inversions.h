#pragma once
#include <optional>

#include "kestofluids/ruroduru_equation.h"
#include "kestofluids/start_values.h"

// The gas of the loaded refrigerant from other pairs of values than volume and temperature, in the units of the
// equation. The first letters of a name are what it finds, the last two what it is given. Where there is no gas with
// these values the answer is no number, or none.

namespace kestofluids {

/// The data files hold up to 1.1 times the critical density, and a gas below the critical temperature is thinner than
/// critical.
double lowest_volume(double t);

double VPT(double p, double t);
double TSV(double s, double v);
double THV(double h, double v);
double TPV(double p, double v);
double VST(double s, double t);
double VHT(double h, double t);
double PSTFN(double s, double t);

std::optional<VolumeAndTemperature> VTPS(double p, double s);
std::optional<VolumeAndTemperature> VTPH(double p, double h);
struct PressureVolumeAndTemperature {
  double p, v, t;
};
std::optional<PressureVolumeAndTemperature> PVTHS(double h, double s);

/// The state at a pressure and a temperature, and single values of it.
inline GasPoint gas_at(double p, double t) {
  return gas_point(VPT(p, t), t);
}
inline double HFPT(double p, double t) {
  return gas_at(p, t).h;
}
inline double SFPT(double p, double t) {
  return gas_at(p, t).s;
}
inline double CPFPT(double p, double t) {
  return gas_at(p, t).cp();
}

}  // namespace kestofluids
