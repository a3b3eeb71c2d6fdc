/*
 * Keeps a table of 50 places for selected packages, each holding its own stage and cycle records
 * by value, so that an entry can be copied as plain bytes.
 */
#pragma once
#include <cstddef>
#include <type_traits>

#include "base/types.h"
#include "records/stage_data.h"

// Selected packages of the second brand.

namespace records {

/// kesto_selections.entry[50]
struct KestoSelection {
  Text<45> designation;
  StageRecord stage;
  StageCycleRecord cycle;
  Logical converged;
};
static_assert(std::is_trivially_copyable_v<KestoSelection>);

/// kesto_selections
struct KestoSelections {
  KestoSelection entry[50];
};
static_assert(std::is_trivially_copyable_v<KestoSelections>);

extern KestoSelections kesto_selections;

}  // namespace records
