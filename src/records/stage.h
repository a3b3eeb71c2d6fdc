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
};

/// The letter that stands for the stage in jobs, file names and logs.
constexpr char letter_of(Stage stage) {
  return stage == Stage::high ? 'H' : 'L';
}

/// The message slot of the stage's compressor.
constexpr Int stage_slot(Stage stage) {
  return stage == Stage::high ? message_slot::high_stage : message_slot::low_stage;
}

/// The message slots of what each stage has besides.
namespace message_slot {
constexpr PerStage<Int> oil_cooler = {high_stage_oil_cooler, low_stage_oil_cooler};
constexpr PerStage<Int> economizer = {high_stage_economizer, low_stage_economizer};
constexpr PerStage<Int> oil_cooler_by_refrigerant = {high_stage_oil_cooler_by_refrigerant,
                                                     low_stage_oil_cooler_by_refrigerant};
constexpr PerStage<Int> oil_cooler_by_water = {high_stage_oil_cooler_by_water, low_stage_oil_cooler_by_water};
constexpr PerStage<Int> economizer_rating = {high_stage_economizer_rating, low_stage_economizer_rating};
}  // namespace message_slot

}  // namespace records
