#include "poller/server/alive_file.h"

#include <string>

#include "base/date_time.h"
#include "platform/channels.h"
#include "platform/files.h"
#include "poller/server/server_settings.h"
#include "records/poller_state.h"

namespace poller {

namespace {
std::string written;  // name of the file
}

void write_alive_file() {
  static const std::string start = base::time_stamp();
  const auto& state = records::poller_state;
  const std::string name = alive_file_name(state.poller_number).str();
  if (written != name) delete_alive_file();
  if (platform::open_channel(state.output_channel, name, platform::Opening::any) != 0) return;
  platform::write_line(state.output_channel, base::time_stamp() + "-s:" + start);
  platform::close_channel(state.output_channel);
  written = name;
}

void refresh_alive_file() {
  const Real age = platform::file_age(written);
  if (age < 0 || age * 1000 >= alive_interval) write_alive_file();
}

void delete_alive_file() {
  if (!written.empty()) platform::delete_file(written);
  written.clear();
}

}  // namespace poller
