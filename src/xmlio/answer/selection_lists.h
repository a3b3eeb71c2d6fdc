#pragma once
#include "base/types.h"
#include "elements/element_lines.h"
#include "xmlio/answer/exchanger_block.h"

// The lists that selections leave in the work folder, as elements of the answer. A selection without a result is
// answered with `error_none_found`. Status 1: the list is missing or shorter than the selection said.

namespace xmlio {

/// `records::selection_files.compressor_list`, one `selected_compressor` section a line.
Status QH0914(elements::ElementTarget target);
constexpr auto write_selected_compressors = QH0914;

/// `records::selection_files.chiller_answer_list`. A chiller that could not be computed carries the errors of the list.
Status QH0964(elements::ElementTarget target);
constexpr auto write_selected_chillers = QH0964;

/// `records::selection_files.exchanger_list`, of evaporators or condensers; any other kind gives status 1.
Status QH0965(elements::ElementTarget target, ExchangerKind kind);
constexpr auto write_selected_exchangers = QH0965;

}  // namespace xmlio
