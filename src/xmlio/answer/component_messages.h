#pragma once
#include "base/types.h"
#include "elements/element_lines.h"

namespace xmlio {

/// Writes the texts that a computation left in a message slot: first its errors, then its comments.
void QH1713(elements::ElementTarget target, Int slot);
constexpr auto write_component_messages = QH1713;

}  // namespace xmlio
