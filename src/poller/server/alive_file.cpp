/*
 * Rewrites a small file whose age shows that this server still runs, and remembers the folder and
 * name last written, so that the file can still be removed after either has changed.
 */
#include "poller/server/alive_file.h"

#include <string>

#include "base/date_time.h"
#include "base/formatter.h"
#include "platform/shared_folder.h"
#include "records/poller_state.h"

namespace poller {

namespace {

struct {
  Text<256> folder;
  std::string name;  // blank when there is none
} written;

}  // namespace

void write_alive_file() {
  static const std::string start = base::time_stamp();
  const auto& state = records::poller_state;
  const std::string name = "Poller_alive." + base::format_value(state.poller_number, "I3.3");
  delete_alive_file();
  const platform::SharedFolder folder(state.work_dir);
  folder.remove(name);
  // Remembered only after a successful write; otherwise `written` stays blank and a later delete
  // does nothing.
  if (folder.put(name, base::time_stamp() + "-s:" + start + "\n") == 0) written = {state.work_dir, name};
}

void refresh_alive_file() {
  const Real age = platform::SharedFolder(written.folder).age(written.name);
  // The age is in seconds: from 30 on, the file is written anew.
  if (age * 1000 >= alive_interval) write_alive_file();
}

void delete_alive_file() {
  if (!written.name.empty()) platform::SharedFolder(written.folder).remove(written.name);
  written = {};
}

}  // namespace poller
