#pragma once
#include "base/text.h"
#include "base/types.h"
#include "records/job_request.h"

namespace xmlio {

enum JobLineStatus : Status { element_read = 0, read_error = 1, tag_unknown = 3, request_complete = 4 };

/// Reads the next line of the job on `records::poller_state.input_channel` as one element. `event` receives what the
/// log has to say, or blanks when an element was read. A request is complete at its last line, which counts as closing,
/// or at the end of the file.
Status read_job_line(records::JobElement& element, base::TextSpan event);
constexpr auto QH1706 = read_job_line;

/// Whether the line opens its section and closes it at once: `<documents></documents>`.
bool is_empty_section(const records::JobElement& element);

}  // namespace xmlio
