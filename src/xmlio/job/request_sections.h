#pragma once
#include "base/types.h"
#include "records/job_request.h"
#include "records/program_paths.h"

// What a job asks for: its elements one by one into `records::job_request`, its sections into the project's records.
//
//   start_request();
//   while (read_job_line(job_request.element, job_request.log_line) == element_read) decode_element();
//   finish_request();

namespace xmlio {

/// What `computation_mode` can ask for.
struct RequestKind {
  std::string_view name;
  Int mode;
  Int run_kind;
};
inline constexpr RequestKind request_kinds[] = {
    {"COMPRESSOR_SELECT", records::job_mode::compressor_selection, records::run::compressor_selection},
    {"EVAPORATOR_SELECT", records::job_mode::evaporator_selection, records::run::evaporator_selection},
    {"CONDENSER_SELECT", records::job_mode::condenser_selection, records::run::condenser_selection},
    {"CHILLER_SELECT", records::job_mode::chiller_selection, records::run::chiller_selection},
    {"DRAV1_COMPUTATION", records::job_mode::unit_computation, records::run::computation},
};

enum Decoding : Status {
  element_decoded = 0,
  request_refused = 4,     // the request ends: a number that is none, or a section or element out of its place
  compressor_refused = 6,  // the request ends
  element_unknown = 7,     // nothing in the request answers to it
};

/// Forgets what the job before has asked for. The project's records are the default project's again before it is
/// called.
void start_request();

/// Puts both stages back to the defaults of a request and, for mode 1 (compressor selection), the selection settings
/// too.
void reset_request(Int computation_mode);
constexpr auto QH1707 = reset_request;

/// Takes `job_request.element` into the request. `job_request.log_line` is an event for the log, or blank.
Decoding decode_element();

/// Completes the request when all of its elements are read: limits, exchanger models, titles. A request that would be
/// computed without a component that it names, or without any, is refused.
Decoding finish_request();

}  // namespace xmlio
