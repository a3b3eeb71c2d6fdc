#pragma once
#include <string>
#include <string_view>

#include "hxplate/plates/calculation_object.h"

namespace hxplate {

inline constexpr int input_version = 6;

/// What the input asks of the run, beside the model.
struct RunRequest {
  bool find_saturation_temperature = false;
  FloatValue required_margin = not_given;  ///< of that search, %
  bool profile_files = false;              ///< PROFILE.OUT and DETAILS.OUT
  bool notes_in_head = false;              ///< pressure limits in notes are shown as a head of liquid
  std::string fault;                       ///< not empty: why the input could not be read; nothing may be computed
};

/// Fills the calculation from HXRATE.INP in the current folder, with the fluids of `data_folder`.
/// Values that no exchanger can have are a fault; how the others go together is judged by the duty and by
/// `ThermalConfigCheck`.
RunRequest ReadHxrateInput(CalculationObject& calculation, std::string_view data_folder);

}  // namespace hxplate
