#pragma once
#include <functional>

#include "base/types.h"

// The program that rates the second brand's compressors. It lies beside the data folder, and is spoken to through files
// in the current folder.

namespace screw {

namespace kesto_file {
constexpr const char* program = "QH0065W.exe";
constexpr const char* start = "KESTO_START.XML";  // beside the program: its first input when it is kept running
constexpr const char* work = "KESTO_IN.WRK";      // the input while it is written
constexpr const char* input = "KESTO_IN.XML";
constexpr const char* answer = "KESTO_OUT.XML";
constexpr const char* error = "KESTO_ERROR_OUT.XML";
}  // namespace kesto_file

/// Values of `poller_state.options.kesto_link_mode`. With any other one the program is started for each rating.
namespace kesto_link_mode {
constexpr Int off = 1, kept_running = 2;
}

/// How long one rating may take, in ms; half of it when the program runs already.
extern Int kesto_time_limit;

enum class KestoControl : Int { start = 0, stop = 2 };

/// `start` sees to it that a program which is to be kept running does answer. `stop` tells it to end, and ends one that
/// this process has started and that does not listen. Status 1: it can't be started or gives no sign of life.
void control_kesto_program(KestoControl mode, Status& status);
constexpr auto QH0335 = control_kesto_program;

/// Starts the program on the input file and waits for its end, unless it has answered the same in this job. False when
/// it could not be started.
bool run_kesto_program();

/// Waits until the program that is kept running has `answered`. False when it has died or the time is up: it is ended
/// then, lest its answer pass for the next one.
bool wait_for_kesto_program(const std::function<bool()>& answered);

}  // namespace screw
