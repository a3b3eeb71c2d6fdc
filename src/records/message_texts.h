#pragma once
#include "base/text.h"
#include "base/types.h"

// The texts of messages, without their values but for QH0826. Status 1: the slot has no message of that number.

namespace records {

/// "ERROR - " and the text of error `number` of a slot (1 to 40).
Status QH0203(Int slot, Int number, base::TextSpan text);
constexpr auto find_error_text = QH0203;

/// "WARNING - " and the text of a warning; blank when the warning has none.
Status QH0204(Int slot, Int number, base::TextSpan text);
constexpr auto find_warning_text = QH0204;

/// "NB: " and the text of a note.
Status QH0205(Int slot, Int number, base::TextSpan text);
constexpr auto find_note_text = QH0205;

/// The full text of a message that is set, with its values. Status 1 failed, 2 the message is not set.
Status QH0826(Int slot, Int kind, Int number, base::TextSpan text);
constexpr auto find_message_text = QH0826;

enum class StatePointOperation : Int { write = 1, recognise = 2 };

/// Writes the refrigerant state points that failed in the last cycle computation into the slot's free texts, or turns
/// such a text into a short remark (status -1).
Status QH1249(StatePointOperation operation, Int slot, base::TextSpan text);
constexpr auto report_failed_states = QH1249;

}  // namespace records
