#pragma once

// What the server does at each tick of its poll timer.

namespace poller {

/// Running time and work load count from here.
void start_running_time();

/// Takes one waiting job, has it computed, writes its answer and keeps copies of both in the backup folder. The status
/// window shows each step. True when the server is to leave: the job ends it, or it was to do this one job only.
bool take_poll_step();

/// Answers the jobs that other servers had in their hands when they died. They are not computed again: one of them may
/// be what the server died of.
void answer_left_over_jobs();

}  // namespace poller
