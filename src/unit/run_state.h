#pragma once

namespace unit {

/// Drops what this folder and those that it calls keep between calls outside the shared records. With
/// `records::reset_records` it gives a test the state of a program that has just been started.
void forget_run_state();

}  // namespace unit
