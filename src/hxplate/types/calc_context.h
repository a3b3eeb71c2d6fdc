#pragma once
#include <array>
#include <optional>
#include <string>
#include <string_view>

#include "hxcore/common/hxcore.h"
#include "hxplate/types/display_units.h"
#include "hxplate/types/values.h"

// What all parts of one rating share.

namespace hxplate {

/// The values of `CalcContext::calcType`, as in the input file.
namespace calc_type {
inline constexpr int none = 0;
inline constexpr int design = 1;  ///< find the number of plates
inline constexpr int flow_optimization = 2;
inline constexpr int performance = 3;
inline constexpr int rating = 4;                  ///< find the margin of a given pack
inline constexpr int saturation_temperature = 5;  ///< in the file only: a series of ratings
}  // namespace calc_type

struct Settings {
  float pressureDropMultiplier = 1;
  std::array<float, 2> resistanceFactor{1, 1}, pressureDropFactor{1, 1};  ///< by side
  bool calculationFlag = false;                                           ///< the channel model rates
};

struct CalcContext {
  explicit CalcContext(cDutyUI& host) : sink(&host) {}

  cDutyUI* sink;  ///< never null
  Settings settings;
  int calcTypeInput = calc_type::none;  ///< as the user gave it
  int calcType = calc_type::none;       ///< in force
  bool editMode = false;
  ShortValue currentCandidate = no_count;  ///< subscript of the result block and of the selected plate
  bool numericError = false;
  std::optional<bool> keepsCards;         ///< those of the channel model; unknown until its first run
  std::array<std::string, 2> fluidCards;  ///< of its last run, by side
  bool inSearch = false;                  ///< of the result only the margin counts: nobody will read its profile

  /// A message for the user. `where` names the step that sends it.
  void Error(std::string_view text, std::string_view where) const {
    sink->Error(0, std::string(text).c_str(), std::string(where).c_str());
  }
  /// A value and its unit as the host shows them.
  std::string ValueText(Quantity quantity, FloatValue value) const {
    return sink->FormatValue(std::int16_t(quantity), value);
  }
  std::string UnitText(Quantity quantity) const { return sink->UnitText(std::int16_t(quantity)); }
};

}  // namespace hxplate
