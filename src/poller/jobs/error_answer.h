#pragma once
#include <string_view>

#include "base/types.h"

namespace poller {

/// Why a job has no result.
enum class JobError : Int { input = 1, computation = 2, killed = 3 };

/// Appends the error to the job's work file and gives it the answer's name, so that the client gets an answer.
/// Status 1: the work file can't be opened, 2: read, 3: written to, 6: renamed; it keeps its name then.
Status QH1712(JobError error, std::string_view message);
constexpr auto write_error_answer = QH1712;

}  // namespace poller
