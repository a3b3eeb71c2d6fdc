#pragma once
#include "records/stage_data.h"

namespace unit {

/// The records of a stage as its rating has left them, before the passes over its equipment use them.
struct WholeStage {
  records::StageRecord stage;
  records::StageCycleRecord cycle;
};

/// Equipment that a stage has once is chosen in the pass of one of its compressors. While this lives, that compressor's
/// records show the oil and the gas of all.
class SharedLoad {
 public:
  /// Changes nothing unless the equipment is `common` and the stage is equipped for one of its compressors.
  SharedLoad(records::Stage which, bool common, const WholeStage& whole);
  ~SharedLoad();
  SharedLoad(const SharedLoad&) = delete;
  SharedLoad& operator=(const SharedLoad&) = delete;

  /// An oil cooler must do at the hottest discharge, not at the mean one.
  void take_hottest_gas();

 private:
  const records::Stage which_;
  const bool applies_;
  records::StageRecord& stage_ = records::stage_data.stage[which_];
  records::StageCycleRecord& cycle_ = records::stage_data.cycle[which_];
  const WholeStage own_ = {stage_, cycle_};
};

}  // namespace unit
