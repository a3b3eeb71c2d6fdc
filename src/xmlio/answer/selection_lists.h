#pragma once
#include "base/types.h"
#include "elements/element_lines.h"
#include "xmlio/answer/exchanger_block.h"

// The lists that selections leave in the work folder, as elements of the answer. A selection without a result is
// answered with `error_none_found`. Status 1: the list is missing or shorter than the selection said.

namespace xmlio {

/// `records::selection_files.compressor_list`, one `selected_compressor` section a line.
Status write_selected_compressors(elements::ElementTarget target);
constexpr auto QH0914 = write_selected_compressors;

/// `records::selection_files.chiller_answer_list`. A chiller that could not be computed carries the errors of the list.
Status write_selected_chillers(elements::ElementTarget target);
constexpr auto QH0964 = write_selected_chillers;

/// `records::selection_files.exchanger_list`, of evaporators or condensers; any other kind gives status 1.
Status write_selected_exchangers(elements::ElementTarget target, ExchangerKind kind);
constexpr auto QH0965 = write_selected_exchangers;

}  // namespace xmlio
