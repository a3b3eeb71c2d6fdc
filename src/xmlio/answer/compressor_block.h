#pragma once
#include <string_view>

#include "base/types.h"
#include "elements/element_lines.h"
#include "records/stage.h"

namespace xmlio {

/// Writes the `computed_compressor` section of a stage and gives the compressor its
/// number in the answer.
void QH0769(elements::ElementTarget target, records::Stage stage);
constexpr auto write_compressor_block = QH0769;

}  // namespace xmlio
