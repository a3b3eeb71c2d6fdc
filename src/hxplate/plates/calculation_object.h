#pragma once
#include <string>
#include <string_view>

#include "hxplate/duty/duty.h"
#include "hxplate/plates/plate_limits.h"
#include "hxplate/plates/refrigerant_corrections.h"
#include "hxplate/types/calc_context.h"
#include "hxplate/types/item.h"
#include "hxplate/types/item_result.h"

namespace hxplate {

/// The root of one rating: the duty, what the user asks of the exchanger, the plate data and the results.
/// Its parts point at each other, so it stays where it was made.
struct CalculationObject : CalcContext {
  /// Reads the plate data of `data_folder`, which ends in a separator. Without them no plate is known.
  CalculationObject(cDutyUI& host, std::string_view data_folder);

  Item item;
  Duty duty{*this};
  ItemResults results;  ///< one block for each of `item.selected`
  ThLimitsFile limits;
  RefCorrFile corrections;

  /// Whether `currentCandidate` points at a result block.
  bool has_candidate() const { return currentCandidate >= 0 && currentCandidate < int(results.size()); }
  ItemResult& CurrentResults() { return results[currentCandidate]; }
  const ItemResult& CurrentResults() const { return results[currentCandidate]; }

  /// Makes a candidate the current one. With `show` the duty takes its results and the host writes the report, or the
  /// host gets its error text.
  void ShowCandidate(int index, bool show);

  /// Going from design to rating keeps the designed pack as the given one; going back forgets it.
  void SetCalculationType(int type);

  /// In edit mode the user works on the current candidate's pack as on a given one.
  void SetEditMode(bool on);

  /// The required margin, a fraction. In edit mode the current result is restated for it and reported again.
  void SetMargin(FloatValue margin, bool fixed = true);

  void SetSelectedPlates(const PlateList& plates);

 private:
  void take_current_pack();
  void restate_for_margin(float margin);
};

}  // namespace hxplate
