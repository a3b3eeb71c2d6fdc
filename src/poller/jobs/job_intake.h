#pragma once
#include <string_view>

#include "base/types.h"

// How a job file of the work folder becomes a request.

namespace poller {

/// What became of the intake. From `unreadable` on the client has an error answer.
namespace job_status {
constexpr Status taken = 0;
constexpr Status none = 1;     // no job waits
constexpr Status blocked = 2;  // a job can't be claimed and stays; said once for each, then it counts as none
constexpr Status unreadable = 4;
constexpr Status no_request = 5;       // the file holds no DRAV1_INPUT
constexpr Status refused = 6;          // a compressor that does not exist, or not on this refrigerant
constexpr Status unknown_element = 7;  // of a project that is imported
}  // namespace job_status

/// Claims the first job of the work folder that no other server has, and reads it into the shared records, which start
/// from the default project. With the name of a `file`, which is blank for the server, that one is only read: it is an
/// import, and no file of the user's is touched.
Status take_job(std::string_view file);
constexpr auto QH1703 = take_job;

}  // namespace poller
