#pragma once
#include "base/root_finder.h"
#include "exchanger/common/position_driver.h"

namespace exchanger {

/// What the plant asks of its condenser, and what it keeps of it from pass to pass.
struct CondenserCall {
  // asked
  bool trace = false;
  bool final_rating = false;                            // rate at the stage's condensing temperature
  Real reference_temperature = 0, companion_value = 0;  // of the secondary medium
  Real subcooling = 0;                                  // K, wanted
  // kept
  Int ratings = 0;  // good ones; the desuperheater waits for the first
  base::Agreement condensing;
};

/// K of subcooling that cooling water of this temperature gives by itself.
Real natural_subcooling(Real condensing, Real coolant_inlet);

/// Rates the condenser for the heat that the unit rejects and compares condensing temperature and subcooling with those
/// of the stage, which move towards it.
DriverAnswer rate_condenser(CondenserCall& call);
constexpr auto QH1120 = rate_condenser;

}  // namespace exchanger
