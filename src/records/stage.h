#pragma once
#include "base/types.h"
#include "records/message_register.h"

// The two compressor stages of a unit. A single-stage unit has the high stage only.

namespace records {

enum class Stage : Int { high = 0, low = 1 };
constexpr Stage both_stages[] = {Stage::high, Stage::low};

/// One value for each stage, in the order in which files store them.
template <class T>
struct PerStage {
  T high{}, low{};

  constexpr T& operator[](Stage stage) { return stage == Stage::high ? high : low; }
  constexpr const T& operator[](Stage stage) const { return stage == Stage::high ? high : low; }
  constexpr T& operator[](int stage) { return stage == 0 ? high : low; }
  constexpr const T& operator[](int stage) const { return stage == 0 ? high : low; }
};

/// The letter that stands for the stage in jobs, file names and logs.
constexpr char letter_of(Stage stage) {
  return stage == Stage::high ? 'H' : 'L';
}

/// The message slot of the stage's compressor.
constexpr Int stage_slot(Stage stage) {
  return stage == Stage::high ? message_slot::high_stage : message_slot::low_stage;
}

}  // namespace records
