#pragma once
#include "base/types.h"
#include "elements/element_lines.h"
#include "records/stage.h"

namespace xmlio {

/// Writes the texts that a computation left in a message slot: first its errors, then its comments.
void write_component_messages(elements::ElementTarget target, Int slot);
constexpr auto QH1713 = write_component_messages;

/// Writes the messages of the stage's compressor, and why its oil cooler or economizer is missing; each text once.
void write_compressor_messages(elements::ElementTarget target, records::Stage stage);

/// Whether the answer has a block for the component of this message slot.
bool has_block(Int slot);

/// Writes the messages that no block of the answer shows: those of the unit as a whole, and of components that are
/// missing from it. So no error that was raised is lost.
void write_messages_without_block(elements::ElementTarget target);

}  // namespace xmlio
