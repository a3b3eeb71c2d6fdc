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
HeadCoolingTexts find_head_cooling_texts(Int cover_code, Int crankcase_code);
constexpr auto QH1573 = find_head_cooling_texts;

/// Of a screw, by its `oil_cooling_mode`.
std::string_view find_oil_cooling_text(Int mode, records::Stage stage);
constexpr auto QH1574 = find_oil_cooling_text;

}  // namespace batch
