#pragma once
#include <string_view>

#include "base/types.h"
#include "elements/element_lines.h"

namespace xmlio {

/// Writes the `computed_compressor` section of a stage ("L" low, any other letter high) and gives the compressor its
/// number in the answer.
void QH0769(elements::ElementTarget target, std::string_view stage_letter);
constexpr auto write_compressor_block = QH0769;

}  // namespace xmlio
