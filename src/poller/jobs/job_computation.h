#pragma once
#include "base/types.h"
#include "requests/request_messages.h"

namespace poller {

/// What became of the computation.
namespace computation_status {
constexpr Status answer_follows = 0;
constexpr Status failed = 1;  // the client has an error answer
constexpr Status killed = 2;  // the job ends the server, and has its answer
}  // namespace computation_status

/// Computes the request that was taken last. `action` shows its progress in words.
Status compute_job(const requests::ActionField& action);
constexpr auto QH1702 = compute_job;

}  // namespace poller
