#pragma once
#include <array>
#include <cmath>

#include "base/temperature.h"

namespace kestofluids {

/// A property as a function of temperature alone, built on a polynomial C.
struct TransportCorrelation {
  enum class Form {
    celsius,      // C(t)
    kelvin,       // C(T) + q/T
    exponential,  // exp C(1/T)
    root,         // √T / C(1/T)
  };
  Form form = Form::celsius;
  double q = 0;
  std::array<double, 5> c{};  // the constant first

  /// What the polynomial is taken of at `T` in K.
  double variable(double T) const {
    if (form == Form::celsius) return T - base::zero_celsius;
    return form == Form::kelvin ? T : 1 / T;
  }

  double at(double T) const {
    const double x = variable(T), polynomial = c[0] + x * (c[1] + x * (c[2] + x * (c[3] + x * c[4])));
    if (form == Form::exponential) return std::exp(polynomial);
    return form == Form::root ? std::sqrt(T) / polynomial : polynomial + q / T;
  }
};

/// The correlations of a refrigerant, in kJ/(kg K), mPa s and W/(m K). "Gas" is the dilute gas, "vapour" the saturated.
namespace transport {
enum Property {
  liquid_cp,
  liquid_viscosity,
  gas_viscosity,
  vapour_viscosity,
  liquid_conductivity,
  gas_conductivity,
  vapour_conductivity,
  property_count
};
}  // namespace transport
using TransportCorrelations = std::array<TransportCorrelation, transport::property_count>;

}  // namespace kestofluids
