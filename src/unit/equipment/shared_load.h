#pragma once
#include "records/stage_data.h"

namespace unit {

/// Equipment that a stage has once is chosen in the pass of one of its compressors. While this lives, that compressor's
/// records show the oil and the gas of all.
class SharedLoad {
 public:
  /// Changes nothing unless the equipment is `common` and the stage is equipped compressor by compressor.
  SharedLoad(records::Stage stage, bool common);
  ~SharedLoad();
  SharedLoad(const SharedLoad&) = delete;
  SharedLoad& operator=(const SharedLoad&) = delete;

  /// For an oil cooler: the heat of all oil, at the hottest discharge.
  void take_oil_heat();
  /// For a separator: the gas of the whole stage.
  void take_gas(const records::StageCycleRecord& whole_stage);

 private:
  const records::Stage which_;
  const bool applies_;
  records::StageRecord& stage_ = records::stage_data.stage[which_];
  records::StageCycleRecord& cycle_ = records::stage_data.cycle[which_];
  const records::StageRecord own_stage_ = stage_;
  const records::StageCycleRecord own_cycle_ = cycle_;
};

}  // namespace unit
