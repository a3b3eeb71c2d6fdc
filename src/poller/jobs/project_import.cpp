#include "poller/jobs/project_import.h"

#include "platform/channels.h"
#include "platform/files.h"
#include "poller/jobs/job_intake.h"
#include "project/project_file.h"
#include "records/poller_state.h"
#include "records/project_data.h"
#include "xmlio/job/tag_dictionary.h"

namespace poller {

Status QH0122() {
  auto& data = records::project_data;
  const auto before = data;
  const auto& state = records::poller_state;
  platform::open_channel(state.log_channel, "decode_log.tmp", platform::Opening::any);
  xmlio::build_tag_dictionary();
  const Status read = take_job(data.import_path);
  platform::close_channel(state.log_channel, platform::Closing::discard);
  if (read == job_status::taken) {
    platform::delete_file(state.work_file);
    platform::delete_file(state.answer_file);
    if (project::save_project() == 0) return 0;
  }
  data = before;
  return 1;
}

}  // namespace poller
