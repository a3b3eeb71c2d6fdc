#pragma once
#include "base/root_finder.h"
#include "exchanger/common/position_driver.h"
#include "records/stage.h"

namespace exchanger {

/// What the plant asks of its evaporator, and what it keeps of it from pass to pass.
struct EvaporatorCall {
  // asked
  bool trace = false;
  bool final_rating = false;  // rate at the stage's evaporating temperature
  bool full_load = false;     // an evaporator that is too big may then be adjusted
  Int unit_pass = 0;
  Real reference_temperature = 0, companion_value = 0;  // of the secondary medium
  Real superheat = 0;                                   // K, wanted
  // kept; the second of each pair is that of a two-stage unit
  Real adjustment = 0;                     // K by which the compressor sucks lower than the evaporator needs
  records::PerStage<Real> last_superheat;  // K
  base::Agreement evaporating;
  records::PerStage<Real> suction_loss;  // K
};

/// Rates the evaporator for the stage that it feeds and compares its evaporating temperature and superheat with those
/// of the stage, which move towards it.
DriverAnswer rate_evaporator(EvaporatorCall& call);
constexpr auto QH1043 = rate_evaporator;

}  // namespace exchanger
