#pragma once
#include <array>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "hxplate/types/values.h"

namespace hxplate {

/// REFCORR.BNR: by plate model, side and fluid, what a refrigerant's heat transfer is multiplied by.
class RefCorrFile {
 public:
  enum class SideKey { cold = 0, hot = 1, none = 2 };  // where the refrigerant is

  enum class Finding { none = 0, unfit_channel_type = 1, too_many_plates = 2, no_file = 3 };

  struct Correction {
    float factor = 1;
    Finding finding = Finding::none;
  };

  /// Reads the file. `place` is its folder with the closing separator, or "Name:" and a whole path.
  bool Open(std::string_view place);

  /// Chooses the block of this fluid, else that for any fluid. `SideKey::none` chooses no block.
  void Load(std::string_view plate_name, SideKey side, int fluid);

  /// For a channel type, of which the first letter counts, at the refrigerant's temperature in °C. The factor is 1
  /// when nothing is known.
  Correction Factor(std::string_view channel_type, float temperature, int plates) const;

  /// The side that the correction is looked up for.
  int SideIndex() const { return side_ == SideKey::cold ? cold : hot; }

 private:
  struct Entry {
    char corrugation;
    float temperature;
    int fewest_plates, most_plates;
    std::array<float, 5> polynomial;  // in the number of plates, highest power first

    double value(int plates) const;
  };

  std::optional<std::vector<Entry>> find_block(std::string_view plate_name, int fluid) const;

  std::optional<std::string> bytes_;
  std::optional<std::vector<Entry>> entries_;
  SideKey side_ = SideKey::none;
};

}  // namespace hxplate
