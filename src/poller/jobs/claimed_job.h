#pragma once
#include <string>
#include <string_view>

#include "base/types.h"

// The job in this server's hands, from its claim to its answer.
//
// NAME_INP.XML is a waiting job, NAME_WRK.XML one that a server has claimed, NAME_OUT.XML its answer. Clients and other
// servers write to the work folder at any time, so the job is opened once, locked, and read whole at its claim.
// Whatever comes later uses that text and never looks for the file again.

namespace poller {

constexpr std::string_view waiting_ending = "_INP.XML";

enum class Claim {
  taken,
  gone,     // another server has it, or its client took it back
  waits,    // its client still writes it, or an earlier answer found no room on the disk
  blocked,  // it is no file, or a younger work file has its name
};

/// Claims the job `file`, a name in the work folder with that ending. When it was taken, the names of its files
/// are in `poller_state`, and the answer of an earlier job of this name is gone.
Claim claim_job(const std::string& file);

/// Takes over a job that a server left five minutes ago or more when it died. False when there is none.
bool take_over_job();

/// The job's own name: "A" of "A_INP.XML".
const std::string& job_name();

/// The job as it was at its claim; empty when it can't be read or is too long.
const std::string& job_text();

/// Why the text is missing; empty when it is not.
std::string_view missing_text_reason();

/// Puts a copy of the job into the backup folder, and later one of its answer.
void keep_copies();

namespace answer_status {
constexpr Status written = 0;
constexpr Status no_room = 3;  // the disk is full
constexpr Status no_name = 6;  // the answer's name is taken: the answer stands under the work file's name
}  // namespace answer_status

/// Gives the client its answer, which ends the work on the job; the log and the window count it. Without room for the
/// answer the job waits again, unless `only_once`.
Status hand_over_answer(std::string_view answer, bool only_once = false);

}  // namespace poller
