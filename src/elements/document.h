#pragma once
#include "base/types.h"

// The element documents that the system writes: their names, their root lines, and the shared nesting level in
// `xml_queue_state`. One document at a time is written directly, on `document_channel`.

namespace elements {

constexpr Int document_channel = 49;

enum class DocumentOperation : Int {
  start_in_memory = 1,   // root CALVERA_OUTPUT, lines collected in `xml_queue_state`
  finish_in_memory = 2,  // writes them; more lines may follow, and the document may be written again
  start_output = 3,      // root CALVERA_OUTPUT, written directly
  finish_output = 4,
  start_input = 5,  // root DRAV1_INPUT; from here on the caller sets `xml_queue_state.document_file`
  finish_input = 6,
  start_plate_and_shell = 7,  // root VAHTERUS_INPUT
  finish_plate_and_shell = 8,
  start_work_output = 103,  // as 3 and 4, under the extension .WRK
  finish_work_output = 104,
};

/// Opens or closes a document. Up to operation 4 its name is the current folder, the project title and ".XML"; blanks
/// and characters that lead elsewhere become "_" in the title.
/// `status` 1: the file could not be created, or something written to it was lost; else 0.
void open_or_close_document(DocumentOperation operation, Status& status);
constexpr auto QH0226 = open_or_close_document;

}  // namespace elements
