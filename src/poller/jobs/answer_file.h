#pragma once
#include "base/types.h"

namespace poller {

/// Answers of `write_answer`. Whatever fails, the job stays under its work name.
namespace answer_status {
constexpr Status written = 0;
constexpr Status not_opened = 1;
constexpr Status not_read = 2;
constexpr Status not_written = 6;  // the disk is full, or the answer's name is taken
}  // namespace answer_status

/// Writes the answer of the computed request: the job itself and behind it the results.
Status QH1704();
constexpr auto write_answer = QH1704;

/// Counts an answer that has got its name, and tells the log and the window.
void count_answer();

}  // namespace poller
