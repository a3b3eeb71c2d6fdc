// The polling server: starts, polls its work folder until somebody stops it, and leaves in good order.

#include <malloc.h>

#include <algorithm>
#include <filesystem>
#include <string>
#include <utility>

#include "base/date_time.h"
#include "base/formatter.h"
#include "elements/tag_dictionary.h"
#include "platform/channels.h"
#include "platform/dialogs.h"
#include "platform/events.h"
#include "platform/files.h"
#include "platform/folders.h"
#include "platform/process.h"
#include "platform/registry.h"
#include "platform/shared_folder.h"
#include "poller/dialogs/about_box.h"
#include "poller/dialogs/combination_grid.h"
#include "poller/dialogs/efficiency_panel.h"
#include "poller/dialogs/message_dialog.h"
#include "poller/dialogs/settings_dialog.h"
#include "poller/dialogs/text_viewer.h"
#include "poller/jobs/command_line.h"
#include "poller/jobs/poll_loop.h"
#include "poller/jobs/project_import.h"
#include "poller/server/alive_file.h"
#include "poller/server/log.h"
#include "poller/server/server_settings.h"
#include "poller/windows/child_windows.h"
#include "poller/windows/main_window.h"
#include "poller/windows/status_window.h"
#include "project/default_project.h"
#include "project/project_file.h"
#include "records/poller_state.h"
#include "records/unit_run_flags.h"
#include "screw/rating/kesto_link.h"
#include "unit/compressors/definition_check.h"
#include "unit/table/tabulation.h"
#include "xmlio/answer/result_blocks.h"

namespace {

using namespace poller;
using platform::MessageKind;
using records::poller_state;

// These come back as the value of a timer message and are told apart in handle_tick, so both must
// differ from alive_timer.
constexpr Int poll_timer = 1, display_timer = 2;

// Runs again after a change of settings and on the reset button. A poll time of 3 s gives a poll
// tick each 3000 ms and a display tick each 1000 ms; zero or a negative time gives an interval of
// 0.
void start_timers() {
  // Keeps the milliseconds within an integer: 1e5 s are 1e8 ms, while 32 bits end near 2.1e9.
  constexpr Real longest = 1e5f;  // s
  const Real seconds = poller_state.poll_time > 0 ? std::min(poller_state.poll_time, longest) : 0.0f;
  const Int poll_interval = Int(seconds * 1000);
  platform::start_timer(poll_interval, poll_timer);
  platform::start_timer(poll_interval / 3, display_timer);
  platform::start_timer(alive_interval, alive_timer);
}

std::string temporary_folder;  // blank unless the server's own folder is closed to it
bool is_alone = true;          // in its current folder

/// Many work files have fixed names: two servers in one folder would answer with each other's figures.
void enter_folder() {
  // While the server has no folder of its own, has_folder comes here again at each poll tick. The
  // former state lets the log tell of the trouble once, when it begins, and not at each tick.
  const bool was_alone = std::exchange(is_alone, true);
  const Int number = poller_state.poller_number;
  if (enter_own_folder(number)) return;
  if (was_alone) write_log_line("folder not usable - " + own_folder(number));
  if (temporary_folder.empty()) temporary_folder = platform::make_temporary_folder();
  // If the temporary folder can't be entered, a current folder that is closed to writing counts as
  // well, since this server can put no work files there to mix with another's.
  is_alone = platform::change_folder(temporary_folder) == 0 || !platform::folder_is_writable(".");
  if (was_alone && !is_alone) write_log_line("no temporary folder either - jobs have to wait");
}

/// The next server may take a number that was given up, with its folder and its log.
void keep_one_number() {
  const platform::RegistryLock lock;  // so that nobody takes the new one in between
  // What is held goes first, then the number now in poller_number is held and entered. It may be
  // the same number as before, as after the loss of the folder.
  manage_server_settings(SettingsOperation::free_number);
  hold_number(poller_state.poller_number);  // above nine it has no place in the list
  manage_server_settings(SettingsOperation::register_number);
}

/// Somebody may delete the current folder at any time. From there no other can be made, and no job computed.
bool has_folder() {
  char drive;
  std::string folder;
  const bool is_deleted = platform::find_current_folder(drive, folder) != 0;
  // The usual case. Otherwise the folder is gone or may be shared, and the steps below look for
  // another one.
  if (is_alone && !is_deleted) return true;
  if (platform::change_folder("C:\\") != 0) return false;
  if (is_deleted) write_log_line("current folder was deleted - a new one is made");
  // A blank name makes enter_folder create a new temporary folder instead of trying the deleted
  // one.
  temporary_folder.clear();
  keep_one_number();  // the lock lay on the deleted folder
  enter_folder();
  // On false the tick takes no job: the files stay in the work folder, and the next tick tries
  // again.
  return is_alone;
}

void show_number() {
  // Three digits with leading zeros: 7 is shown as "No. 007".
  const auto number = base::format_value(poller_state.poller_number, "I3.3");
  platform::WDialogPutString(status_field::poller_number, "No. " + number);
}

// Only no_free_number ends the start. The other texts are merely shown in the status window, and
// the server runs on even when its log could not be created.
std::string start_message(Status logging) {
  switch (logging) {
    case log_status::not_created:
      return "Log file open failed !";
    case log_status::settings_unreadable:
      return "registry retrieval failed !";
    case log_status::no_free_number:
      return "Max. number of pollers running - exiting";
    case log_status::new_settings:
      return "new registry keys created !";
    default:
      return "log file opened OK - " + std::string(poller_state.work_dir.view().substr(0, 59));
  }
}

void name_version() {
  Text<10> date;
  Text<8> time;
  platform::find_file_time(platform::program_file(), date, time);
  // The date of the program file is part of the version, so a file with another date names itself
  // differently though the edition is the same.
  poller_state.program_version = std::string(program_edition) + "-" + date.str();
}

void start_interface() {
  const std::string starting = "Starting interface...";
  Status status = 0;
  platform::WDialogPutString(status_field::action, starting);
  screw::control_kesto_program(screw::KestoControl::start, status);
  // A failure is only shown: the server starts polling all the same.
  platform::WDialogPutString(status_field::action, status == 0 ? starting + "OK" : "Interface start failed !");
}

/// False when as many servers run as there are numbers for them.
bool start() {
  auto& state = poller_state;
  state.program_name = "Kivanta";
  records::unit_run_flags.resumable_run = true;
  // Through these hooks the computing code reaches the project file, the answer and the log. They
  // have to be set before the first job is computed.
  unit::reload_project = project::load_project;
  unit::answer_point = [] { xmlio::write_result_blocks({elements::ElementMode::append}); };
  write_project = project::save_project;
  records::lost_text_log = write_log_line;
  platform::take_end_requests();
  char drive;
  std::string callers_folder;
  // Noted before the change of folder below, after which it could no longer be found for the
  // command line.
  platform::find_current_folder(drive, callers_folder);
  platform::make_folder("C:\\WORK\\");
  platform::change_folder("C:\\WORK\\");
  read_command_line(callers_folder);
  // The log is not open yet, so the status is kept and reported further down.
  const Status default_project = project::load_default_project(project::LogoSettings::keep);
  name_version();
  unit::unit_panels = {open_efficiency_panel, show_combinations, show_refusals, show_unit_messages};
  open_status_window(state.hidden_mode);
  elements::build_tag_dictionary();

  // This also tells whether a number was free for the server. The own folder, the alive file and
  // the number shown depend on it and so come later.
  const Status logging = open_log(LogStart::program);
  const std::string message = start_message(logging);
  if (logging == log_status::no_free_number) {
    platform::WMessageBox(message, "Error exit", platform::BoxIcon::error);
    return false;
  }
  if (default_project != 0) write_log_line("default project not loaded - " + state.data_path.str() + "SYSINIT2.DAT");
  enter_folder();
  platform::make_folder(state.work_dir.str() + "DEBUG\\");
  platform::make_folder(state.backup_dir);
  if (!platform::open_copy_folder(state.backup_dir)) write_log_line("folder not usable - " + state.backup_dir.str());
  write_alive_file();

  start_running_time();
  const std::string stamp = base::time_stamp();
  platform::WDialogPutString(status_field::started, stamp.substr(0, 10) + " - " + stamp.substr(11));
  platform::WDialogPutString(status_field::action, "Starting...");
  platform::WDialogPutString(status_field::message, message);
  platform::WDialogRangeProgressBar(status_field::progress_bar, 0, state.progress_max);
  show_number();
  start_interface();
  platform::enable_message(MessageKind::timer, true);
  platform::enable_message(MessageKind::field_left, true);
  // Started last, so that the first tick finds the log, the folder and the window ready.
  start_timers();
  return true;
}

void show_log() {
  const auto& state = poller_state;
  // Closed while the viewer shows the file, then opened for appending, so that the earlier lines
  // stay.
  platform::close_channel(state.log_channel);
  show_text_file("Event log display", state.log_file);
  platform::open_channel(state.log_channel, state.log_file, platform::Opening::append);
}

void save_as_xml() {
  const auto& state = poller_state;
  // Reading the job file opens a log of its own on this same channel, so the channel has to be
  // free. The server's log must be open again before the message is written to it.
  platform::close_channel(state.log_channel);
  const std::string message = save_project_as_xml();
  platform::open_channel(state.log_channel, state.log_file, platform::Opening::append);
  write_log_line(message);  // the window shows it only until the next look into the work folder
  platform::WDialogSelect(status_dialog);
  platform::WDialogPutString(status_field::message, message);
}

void handle_command(Int command) {
  if (command == status_command::save_as_xml) save_as_xml();
  if (command == status_command::about) show_about_box();
  if (command == status_command::log_display) show_log();
  if (command == status_command::settings) {
    const Int number = poller_state.poller_number;
    show_settings();
    // The log and the own folder both belong to the number, so a new number needs both anew. The
    // steps after this block run for an unchanged number too, as the poll time may have changed.
    if (poller_state.poller_number != number) {
      open_log(LogStart::settings);
      enter_folder();
    }
    keep_one_number();
    write_alive_file();
    start_timers();
  }
  platform::WDialogSelect(status_dialog);
  // The other commands must leave the message field alone: save_as_xml has just put its result
  // there.
  if (command != status_command::settings) return;
  const std::string folder(poller_state.work_dir.view().substr(0, 59));
  platform::WDialogPutString(status_field::message, "work directory used: " + folder);
  show_number();
}

/// True when the server is to leave.
bool handle_tick(Int timer) {
  // The folder is checked first; without a usable one no job is claimed.
  if (timer == poll_timer) return has_folder() && take_poll_step();
  if (timer == display_timer) platform::WDialogPutString(status_field::action, "Waiting...");
  if (timer == alive_timer) {
    // The own sign of life is renewed first, so that time spent on the jobs of dead servers can't
    // delay it.
    write_alive_file();
    answer_left_over_jobs();
  }
  return false;
}

// Leaves on the stop or cancel button, on closing the window, or when a tick says so. A job is
// computed within its tick, so this loop fetches the next message only when the job is done.
void serve() {
  constexpr Int cancel_button = 2;
  for (;;) {
    const auto message = platform::wait_for_message();
    switch (message.kind) {
      case MessageKind::menu:
        handle_command(message.value);
        break;
      case MessageKind::button:
        if (message.value == cancel_button || message.value == status_field::stop_button) return;
        if (message.value == status_field::reset_button) start_timers();
        break;
      case MessageKind::exposed:
      case MessageKind::resized:
        redraw_status_window();
        break;
      case MessageKind::close:
        return;
      case MessageKind::timer:
        if (handle_tick(message.value)) return;
        break;
      default:
        break;
    }
  }
}

/// The log's name in the backup folder: "poller_log_007_20090218_171502.txt".
std::string log_backup() {
  const std::string name = poller_state.log_file.str();
  // In a name without a folder nothing is found, and adding one to npos wraps to 0, so the whole
  // name is used.
  const auto start = name.find_last_of("\\/") + 1;
  std::string stamp = base::time_stamp();
  std::erase_if(stamp, [](char c) { return c == '/' || c == '.'; });
  // Without its separators the stamp has eight digits of date, one character, then the time. Index
  // 8 is that character.
  stamp[8] = '_';
  return poller_state.backup_dir.str() + name.substr(start, name.rfind('.') - start) + "_" + stamp + ".txt";
}

void leave() {
  const auto& state = poller_state;
  if (!state.transient_mode) close_windows(0);
  // The last line has to be written and the channel closed before the file is copied, or the copy
  // could lack its end.
  write_log_line("log file closed");
  platform::close_channel(state.log_channel);
  // Without the backup folder, or with a link in its place that a client has laid, there is no copy.
  if (platform::open_copy_folder(state.backup_dir)) platform::copy_file(state.log_file, log_backup());
  // Given up only after the log was copied: from here on another server may take the number, and
  // the log with it.
  manage_server_settings(SettingsOperation::free_number);
  delete_alive_file();
  std::error_code ignored;
  if (!temporary_folder.empty()) std::filesystem::remove_all(temporary_folder, ignored);
}

/// What a job gives back stays with the process for the next one: to get it anew from the system takes longer.
void keep_memory() {
  // 32 MiB. Smaller blocks come from the heap instead of separate mappings, and the heap is
  // trimmed only when more than 64 MiB lie free at its top. glibc accepts no larger mapping
  // threshold on 64-bit systems.
  constexpr int most = 32 << 20;  // bytes
  mallopt(M_MMAP_THRESHOLD, most);
  mallopt(M_TRIM_THRESHOLD, 2 * most);
}

}  // namespace

// Memory is set up before anything large is allocated. A failed start skips the loop but still
// passes through leave, which closes the log and gives up the number; the interface program is
// stopped only after a start that succeeded.
int main() {
  keep_memory();
  if (start()) {
    serve();
    Status ignored = 0;
    screw::control_kesto_program(screw::KestoControl::stop, ignored);
  }
  leave();
}
