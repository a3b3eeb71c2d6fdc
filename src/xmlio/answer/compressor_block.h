#pragma once
#include <string_view>

#include "base/types.h"
#include "elements/element_lines.h"
#include "records/stage.h"

namespace xmlio {

/// Writes the `computed_compressor` section of a stage and gives the compressor its
/// number in the answer.
void write_compressor_block(elements::ElementTarget target, records::Stage stage);
constexpr auto QH0769 = write_compressor_block;

}  // namespace xmlio
