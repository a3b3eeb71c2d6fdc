#pragma once
#include <string_view>

#include "base/types.h"

namespace poller {

/// Why a job has no result.
enum class JobError : Int { input = 1, computation = 2, killed = 3 };

/// Gives the client its own job with the error behind it; only the error when the job can't be read. Answers the status
/// of `hand_over_answer`.
Status write_error_answer(JobError error, std::string_view message);
constexpr auto QH1712 = write_error_answer;

}  // namespace poller
