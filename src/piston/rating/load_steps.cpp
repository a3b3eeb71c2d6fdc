/*
 * Finds the loads in percent that a model can run at with part of its cylinders switched off. A
 * table pairs groups of model numbers with their steps. `find_load_steps` looks up the row, picks
 * the steps for grouped or single cylinders and, depending on the operation, moves a load up to a
 * step or copies the list out. `snap_load` wraps the first use and turns its status into a bool.
 */
#include "piston/rating/load_steps.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "models/type_codes.h"
#include "records/messages.h"

namespace piston {
namespace {

namespace message = records::message;
using records::stage_messages;
using Steps = std::array<Real, 15>;  // %, ascending; zeros fill the rest

struct Row {
  std::string_view models;
  Steps steps;
  Steps single_cylinders = steps;  // when each cylinder can be switched off by itself
};

constexpr Steps quarters = {25, 50, 75, 100};

constexpr Row rows[] = {
    {"12 22 32 102 182", {100}},
    {"3 4 5 4Z 4V 4T 4P 4N 4J 4H 4G 6J 6H 6G 6F", {100}},  // DWU, the smallest VLN, BITZ
    {"14 18 24 28 34 38 104 188", quarters},
    {"16 26 36", {33.3f, 50, 66.7f, 100}},
    {"106", {33.3f, 66.7f, 100}, {16.7f, 33.3f, 50, 66.7f, 83.3f, 100}},
    {"108", quarters, {12.5f, 25, 37.5f, 50, 62.5f, 75, 87.5f, 100}},
    {"112", {33.3f, 50, 66.7f, 83.3f, 100}, {16.7f, 25, 33.3f, 41.7f, 50, 58.3f, 66.7f, 75, 83.3f, 91.7f, 100}},
    {"116",
     {25, 37.5f, 50, 62.5f, 75, 87.5f, 100},
     {12.5f, 18.8f, 25, 31.3f, 37.5f, 43.8f, 50, 56.3f, 62.5f, 68.8f, 75, 81.3f, 87.5f, 93.8f, 100}},
    {"186", {33.3f, 66.7f, 100}},
};

// With steps of a quarter, 60 goes up to 75 and answers 1, while 74.95 becomes 75 with 0, as it
// lies within 0.1 of the step. 74.7 passes 75 and ends at 100. A load above the last step stays as
// it is.
Status snap(std::span<const Real> steps, Real& load) {
  for (const Real step : steps) {
    const Real above = load - step;
    // A load just below a step is past its switching point and goes on to the next one.
    if (std::abs(above) >= 0.1f && above >= -0.5f) continue;
    load = step;
    return above < -0.5f ? 1 : 0;
  }
  return 0;
}

}  // namespace

Status find_load_steps(LoadOperation operation, std::string_view model_number, bool single_cylinder_unloading,
                       Real& load, std::span<Real> list, Int& count) {
  stage_messages.clear(message::stage::no_load_steps);
  std::ranges::fill(list, 0.0f);
  count = 0;
  const std::string_view model = without_padding(model_number);
  const auto row = std::ranges::find_if(rows, [&](const Row& row) { return models::holds_word(row.models, model); });
  if (row == std::end(rows)) {
    stage_messages.raise(message::stage::no_load_steps);
    load = 100;
    // Callers that only snap pass an empty list.
    if (!list.empty()) list[std::size_t(count++)] = 100;
    return 0;
  }
  const Steps& all = single_cylinder_unloading ? row->single_cylinders : row->steps;
  // The first zero ends the steps. The row with all 15 places filled has none, and the search then
  // stops at the end of the array.
  const std::span<const Real> steps(all.begin(), std::ranges::find(all, 0.0f));
  if (operation == LoadOperation::snap) return snap(steps, load);
  if (operation == LoadOperation::list) {
    const auto listed = steps.first(std::min(steps.size(), list.size()));
    std::ranges::copy(listed, list.begin());
    count = Int(listed.size());
  }
  return 0;
}

bool snap_load(std::string_view model_number, bool single_cylinder_unloading, Real& load) {
  Int count = 0;
  return find_load_steps(LoadOperation::snap, model_number, single_cylinder_unloading, load, {}, count) == 1;
}

}  // namespace piston
