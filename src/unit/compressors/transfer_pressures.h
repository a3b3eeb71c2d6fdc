#pragma once
#include "records/stage_data.h"

namespace unit {

/// In a transfer computation the ratings take pressures (Pa) in place of the saturation temperatures, but for the
/// refrigerants with formulas of their own. A job names temperatures: as long as the object lives, the record of the
/// stage holds their pressures. Afterwards it has its temperatures again, those on both sides of the glide too.
class TransferPressures {
 public:
  explicit TransferPressures(records::StageRecord& stage);
  ~TransferPressures();
  TransferPressures(const TransferPressures&) = delete;
  TransferPressures& operator=(const TransferPressures&) = delete;

  /// False: the refrigerant has no saturation pressure at one of them. An error of the stage says at which.
  bool found() const { return found_; }

 private:
  records::StageRecord& stage_;
  const Real evaporating_, condensing_;
  Real evaporating_bubble_ = evaporating_, condensing_dew_ = condensing_;
  bool replaced_ = false, found_ = true;
};

}  // namespace unit
