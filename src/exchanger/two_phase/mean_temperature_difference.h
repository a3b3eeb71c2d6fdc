#pragma once
#include "base/types.h"

// Temperatures at both ends of an exchanger in which a refrigerant boils or condenses, in °C.

namespace exchanger {

struct EndTemperatures {
  double refrigerant_in, refrigerant_out;  // they differ by the pressure that the refrigerant loses
  double medium_in, medium_out;
};

/// Share of the logarithmic mean difference that one shell pass with an even number of tube passes makes use of.
/// 0 when the temperatures don't allow it.
double lmtd_correction(const EndTemperatures& t);
constexpr auto QH1691 = lmtd_correction;

/// Logarithmic mean of two temperature differences; 0 unless both are positive.
double logarithmic_mean(double a, double b);
constexpr auto QH1853 = logarithmic_mean;

namespace lmtd_status {
constexpr Status no_inlet_difference = 1;
}  // namespace lmtd_status

/// The refrigerant's temperature at the medium's outlet that gives the mean difference `lmtd` with the difference at
/// the medium's inlet as it stands. Status 1: no difference at the inlet, 2: no such temperature.
double refrigerant_temperature_for_lmtd(const EndTemperatures& t, double lmtd, Status& status);
constexpr auto QH1854 = refrigerant_temperature_for_lmtd;

}  // namespace exchanger
