#pragma once
#include <functional>
#include <utility>

#include "hxplate/types/values.h"

namespace hxplate {

/// One physical property of a fluid as a function of temperature T in °C, pressure p in Pa and vapour fraction x.
/// Arguments and answers may be not given. An empty function, a property that the fluid lacks, answers not given.
class PropertyFunction {
 public:
  using Formula = std::function<double(double T, double p, double x)>;
  using InverseFormula = std::function<double(double p, double x)>;

  PropertyFunction() = default;
  explicit PropertyFunction(Formula value, InverseFormula inverse = {})
      : value_(std::move(value)), inverse_(std::move(inverse)) {}

  explicit operator bool() const { return bool(value_); }

  /// Constants of a fluid, such as its molar mass, are asked for without arguments.
  float operator()(double T = not_given, double p = not_given, double x = not_given) const {
    return value_ ? float(value_(T, p, x)) : not_given;
  }

  /// Of a vapour pressure: the saturation temperature at `p`.
  float Inverse(double p, double x = not_given) const { return inverse_ ? float(inverse_(p, x)) : not_given; }

 private:
  Formula value_;
  InverseFormula inverse_;
};

/// A property that depends on the temperature alone.
template <class Formula>
PropertyFunction of_temperature(Formula formula) {
  return PropertyFunction([formula](double T, double, double) { return formula(T); });
}

inline PropertyFunction ConstantProperty(double value) {
  return of_temperature([value](double) { return value; });
}

}  // namespace hxplate
