#pragma once
#include "base/types.h"

namespace poller {

/// Gives the client the answer to the computed request: the job itself and behind it the results. Answers the status of
/// `hand_over_answer`.
Status write_answer();
constexpr auto QH1704 = write_answer;

}  // namespace poller
