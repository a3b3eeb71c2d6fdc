#pragma once
#include <string>

#include "platform/channels.h"
#include "records/instances.h"
#include "xmlio/job/job_lines.h"
#include "xmlio/job/request_sections.h"

/// Reads a sound job, whose first line is its root, into the records.
inline void read_job_file(const std::string& path) {
  auto& job = records::job_request;
  const Int channel = records::poller_state.input_channel;
  platform::open_channel(channel, path, platform::Opening::read_only);
  std::string root;
  platform::read_line(channel, root);
  xmlio::start_request();
  while (xmlio::read_job_line(job.element, job.log_line) == xmlio::element_read) xmlio::decode_element();
  platform::close_channel(channel);
  xmlio::finish_request();
}
