#pragma once
#include <array>
#include <string_view>

#include "base/types.h"
#include "records/stage.h"

// How a compressor is cooled, in words. A code that is not known is "not defined".

namespace batch {

struct HeadCoolingTexts {
  std::string_view top, side;                 // of the cylinder covers; the side is always blank
  std::array<std::string_view, 3> crankcase;  // the lines that are not needed are blank
};

/// Of a reciprocating compressor, by `cover_cooling_mode` and `recip_oil_cooling_mode` of its stage.
HeadCoolingTexts QH1573(Int cover_code, Int crankcase_code);
constexpr auto find_head_cooling_texts = QH1573;

/// Of a screw, by its `oil_cooling_mode`.
std::string_view QH1574(Int mode, records::Stage stage);
constexpr auto find_oil_cooling_text = QH1574;

}  // namespace batch
