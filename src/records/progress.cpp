#include "records/progress.h"

#include <string>

#include "base/formatter.h"
#include "records/poller_state.h"

namespace records {
namespace {

struct TraceCode {
  std::string_view name;
  Int row, column;  // on the console
};

constexpr TraceCode undefined = {"ndef", 1, 1};
constexpr TraceCode trace_codes[30] = {
    {"ite.", 2, 1},  {"ithp", 3, 1}, {"itlp", 4, 1}, {"itE", 5, 1},   undefined,       undefined,
    undefined,       undefined,      undefined,      {"TEH", 2, 11},  {"TCH", 3, 11},  {"TEL", 4, 11},
    {"TCL", 5, 11},  {"TEE", 2, 24}, {"TCC", 3, 24}, {"DTEH", 2, 37}, {"DTCH", 3, 37}, {"DTEL", 4, 37},
    {"DTCL", 5, 37}, undefined,      undefined,      undefined,       undefined,       undefined,
    undefined,       undefined,      undefined,      undefined,       undefined,       {"delt", 2, 63},
};

}  // namespace

void (*progress_display)(std::string_view text) = nullptr;
void (*trace_display)(std::string_view text, Int row, Int column) = nullptr;
Status (*progress_tick)(Int code) = nullptr;
void (*redraw_windows)() = nullptr;

void show_progress(std::string_view text) {
  if (progress_display) progress_display(text);
}

void trace_iteration(Int code, Real real_value, Int integer_value) {
  if (!trace_display || code < 1 || code > 30) return;
  const TraceCode& trace = trace_codes[code - 1];
  const std::string value = code < 10   ? base::format_value(integer_value, "I3.2")
                            : code < 30 ? base::format_value(real_value, "F7.2")
                                        : base::format_value(real_value, "F9.4");
  trace_display(std::string(trace.name) + ":" + value, trace.row, trace.column);
}

Status report_progress(Int code) {
  const auto& program = poller_state.program_name;
  const bool has_display = program == "Kivanta" || program == "DRAV1";
  return has_display && progress_tick ? progress_tick(code) : 2;
}

}  // namespace records
