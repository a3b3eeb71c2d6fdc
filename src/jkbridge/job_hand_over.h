#pragma once
#include <string>
#include <string_view>

#include "base/types.h"

// The files that pass between a client's folder and the server's work folder. Their contents are never read.

namespace jkbridge {

/// Where a job comes from and where its answer appears. Without one of the two names no file is touched.
struct JobFiles {
  std::string job;     // name in the current folder
  std::string answer;  // path in the server's work folder
};

/// Makes the work folder, and removes the job of this name that an earlier run has left there, waiting or half done.
void prepare_work_folder(const JobFiles& files);

/// Moves the job into the work folder and waits for its answer. False when the time ran out: then no answer is there,
/// and a job that could not be moved is still in the current folder.
bool hand_over_job(const JobFiles& files, Int milliseconds);

/// Copies the client's kill job into the work folder under the job's name, and gives the server 2 s to take it. Nothing
/// happens when that folder is the current one: the client's next job may wait there.
void hand_over_kill_job(const JobFiles& files);

}  // namespace jkbridge
