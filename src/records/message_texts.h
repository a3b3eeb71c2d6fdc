#pragma once
#include "base/text.h"
#include "base/types.h"

// The texts of messages; only `find_message_text` puts their values in. Status 1: the slot has no message of that
// number.

namespace records {

/// "ERROR - " and the text of error `number` of a slot (1 to 40).
Status find_error_text(Int slot, Int number, base::TextSpan text);
constexpr auto QH0203 = find_error_text;

/// "WARNING - " and the text of a warning; blank when the warning has none.
Status find_warning_text(Int slot, Int number, base::TextSpan text);
constexpr auto QH0204 = find_warning_text;

/// "NB: " and the text of a note.
Status find_note_text(Int slot, Int number, base::TextSpan text);
constexpr auto QH0205 = find_note_text;

/// The full text of a message that is set, with its values. Status 1 failed, 2 the message is not set.
Status find_message_text(Int slot, Int kind, Int number, base::TextSpan text);
constexpr auto QH0826 = find_message_text;

enum class StatePointOperation : Int { write = 1, recognise = 2 };

/// Writes the refrigerant state points that failed in the last cycle computation into the slot's free texts, or turns
/// such a text into a short remark (status -1).
Status report_failed_states(StatePointOperation operation, Int slot, base::TextSpan text);
constexpr auto QH1249 = report_failed_states;

}  // namespace records
