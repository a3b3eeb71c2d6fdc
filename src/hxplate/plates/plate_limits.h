#pragma once
#include <optional>
#include <string>
#include <string_view>

#include "hxplate/plates/plate.h"

namespace hxplate {

/// THLIMITS.BNR, the plate models. Records of 96 bytes: one unused, the header, one per name, then per model its main
/// record, auxiliary records, two records of laws per channel set and the sets' data records.
class ThLimitsFile {
 public:
  enum class Opened { yes = 0, empty = 1, missing = 2 };

  /// Reads the file. `place` is its folder with the closing separator, or "Name:" and a whole path.
  Opened Open(std::string_view place);

  /// The first model of this name. Trailing blanks don't count. A model whose records are cut off is unknown.
  std::optional<Plate> FindName(std::string_view name) const;

 private:
  std::string bytes_;
  int name_count_ = 0;
};

}  // namespace hxplate
