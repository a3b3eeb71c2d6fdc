#pragma once
#include <deque>
#include <memory>
#include <string>

#include "hxplate/fluids/property_function.h"
#include "hxplate/fluids/refmflds.h"

namespace hxplate {

struct Blend;

/// A refrigerant or blend of the reference equations. Nothing is loaded before a value is asked for. When its files
/// cannot be loaded, the reason stands in "RefFlErr.out" of the current folder and its values are not given.
class ReferenceFluid {
 public:
  /// The files lie in the sub-folder "refdata" of `dataFolder` when there is one, else in that folder itself.
  ReferenceFluid(int modelCode, const std::string& dataFolder);

  /// A blend that glides by less than 1 K is rated as a pure fluid.
  bool has_glide() const;

  float EvaluateReference(double T, double p, Selector selector);

  /// While this is set, a vapour specific heat within 0.5 K and 5 % of pressure of a recent one is answered with it.
  /// A table of close rows needs each row's own value.
  bool approximate = true;

 private:
  struct Answer {
    double T, p;
    float value;
  };

  float Ask(double T, double p, Selector selector);
  float VapourSpecificHeat(double T, double p);
  float FreshVapourSpecificHeat(double T, double p);

  int number_;
  const Blend* blend_;
  std::string folder_;
  bool unloadable_ = false;
  std::deque<Answer> recent_;
};

/// One property of that fluid. Its inverse is the saturation temperature.
PropertyFunction ReferenceProperty(std::shared_ptr<ReferenceFluid> fluid, Selector selector);

}  // namespace hxplate
