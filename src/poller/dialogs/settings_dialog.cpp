#include "poller/dialogs/settings_dialog.h"

#include <cctype>
#include <string>

#include "base/formatter.h"
#include "base/text.h"
#include "base/trim.h"
#include "platform/channels.h"
#include "platform/dialogs.h"
#include "platform/files.h"
#include "platform/folders.h"
#include "poller/server/alive_file.h"
#include "poller/server/log.h"
#include "poller/server/server_settings.h"
#include "poller/windows/dialog_loop.h"
#include "poller/windows/window_geometry.h"
#include "records/poller_state.h"

namespace poller {

namespace {

using platform::FieldKind;
using platform::MessageKind;
using records::poller_state;

constexpr Int settings_dialog = 17080;
constexpr Int ok_button = 1, cancel_button = 2;

enum SettingsField : Int {
  work_folder = 1003,
  poller_number = 1005,
  message_line = 1006,
  backup_folder = 1008,
  clean_up_button = 1009,
  keep_temporary = 1010,
  poll_time = 1012,
  keep_selections = 1013,
};

// number, kind                             x   y    width height  text  style
constexpr platform::FieldDescription fields[] = {
    {1000, FieldKind::group, 6, 6, 288, 122},
    {1001, FieldKind::label, 14, 18, 84, 8, "Work directory used:"},
    {work_folder, FieldKind::text, 100, 16, 186, 12},
    {1007, FieldKind::label, 14, 36, 84, 8, "Backup directory used:"},
    {backup_folder, FieldKind::text, 100, 34, 186, 12},
    {1004, FieldKind::label, 14, 54, 84, 8, "Poller number:"},
    {poller_number, FieldKind::integer, 100, 52, 30, 12, "1", {.lowest = 1, .highest = 999}},
    {clean_up_button, FieldKind::button, 140, 51, 50, 14, "CleanUp"},
    {1011, FieldKind::label, 14, 72, 84, 8, "Poll time (s):"},
    {poll_time, FieldKind::real, 100, 70, 30, 12, "1.0", {.format = "(f5.1)", .lowest = 0.1f, .highest = 600}},
    {1014, FieldKind::label, 14, 90, 84, 8, "Keep temp. files:"},
    {keep_temporary, FieldKind::check_box, 98, 88, 14, 12},
    {1015, FieldKind::label, 140, 90, 76, 8, "Keep select details:"},
    {keep_selections, FieldKind::check_box, 216, 88, 14, 12},
    {message_line, FieldKind::label, 14, 110, 272, 8, "", {.text = {255, 0, 0}}},
    {ok_button, FieldKind::default_button, 100, 134, 40, 14, "OK"},
    {cancel_button, FieldKind::button, 160, 134, 40, 14, "Cancel"},
};
constexpr platform::DialogDescription dialog = {settings_dialog, 300, 154, "DRAV1W  poller settings", fields};

/// The closing separator of a folder, which a folder of the host has in its own way.
char separator_of(std::string_view folder) {
  return folder.starts_with('/') ? '/' : '\\';
}

void show_message(const std::string& text) {
  platform::WDialogPutString(message_line, text);
}

/// Whether it begins with a drive, a share or the host's root. Any other would lie in another place for each server.
bool is_whole_path(std::string_view folder) {
  const bool has_drive = folder.size() > 2 && std::isalpha(static_cast<unsigned char>(folder[0])) && folder[1] == ':';
  return has_drive || folder.starts_with("\\\\") || folder.starts_with('/');
}

/// Reads a folder field: upper case, with a closing separator. A folder of the host keeps its spelling. What is no
/// whole path gives way to `before`.
Text<256> read_folder(Int field, const Text<256>& before) {
  std::string folder(without_padding(platform::WDialogGetString(field)).substr(0, 255));
  const char separator = separator_of(folder);
  if (separator != '/') folder = base::upper_case(folder);
  if (!folder.ends_with(separator)) folder += separator;
  if (!is_whole_path(folder)) {
    show_message("not a whole path - reset !");
    folder = before.str();
  }
  platform::WDialogPutString(field, folder);
  return folder;
}

/// Goes back to earlier settings, and on with the log that belongs to them.
void take_back(const records::PollerState& before) {
  const Text<256> log = poller_state.log_file;
  poller_state = before;
  manage_server_settings(SettingsOperation::save);
  manage_server_settings(SettingsOperation::register_number);
  if (log == before.log_file) return;
  platform::close_channel(before.log_channel);
  platform::delete_file(log);
  platform::open_channel(before.log_channel, before.log_file, platform::Opening::append);
}

/// Folders, number and log go back; poll time and check boxes stay as they were left.
void cancel(records::PollerState before, records::PollerState running) {
  for (auto* state : {&before, &running}) {
    state->poll_time = poller_state.poll_time;
    state->keep_temp = poller_state.keep_temp;
    state->keep_selec = poller_state.keep_selec;
  }
  take_back(before);
  poller_state = running;
}

void change_work_folder() {
  const records::PollerState before = poller_state;
  poller_state.work_dir = read_folder(work_folder, before.work_dir);
  if (poller_state.work_dir == before.work_dir) return;
  const std::string folder = poller_state.work_dir.str();
  poller_state.backup_dir = folder + "BUP" + separator_of(folder);
  platform::WDialogPutString(backup_folder, poller_state.backup_dir);
  platform::make_folder(poller_state.work_dir);
  platform::make_folder(poller_state.backup_dir);
  manage_server_settings(SettingsOperation::save);
  if (open_log(LogStart::settings) == 0) {
    show_message("log file opened OK - " + std::string(poller_state.work_dir.view().substr(0, 79)));
  } else {
    show_message("Log file open failed !");
    take_back(before);
    platform::WDialogPutString(work_folder, before.work_dir);
    platform::WDialogPutString(backup_folder, before.backup_dir);
  }
}

void change_number(Int before) {
  poller_state.poller_number = platform::get_integer_field(poller_number);
  if (poller_state.poller_number == before) return;
  if (manage_server_settings(SettingsOperation::register_number) == 0) {
    show_message("new number saved OK !");
  } else {
    show_message("number save failed - reset !");
    poller_state.poller_number = before;
    platform::put_integer_field(poller_number, before);
  }
}

void change_backup_folder() {
  const Text<256> before = poller_state.backup_dir;
  poller_state.backup_dir = read_folder(backup_folder, before);
  if (poller_state.backup_dir == before) return;
  platform::make_folder(poller_state.backup_dir);
  manage_server_settings(SettingsOperation::save);
}

/// Takes over a field that was left. A check box counts when it was clicked, not when the focus passed it.
void take_field(Int left, Int entered, Int number_before) {
  switch (left) {
    case work_folder:
      return change_work_folder();
    case poller_number:
      return change_number(number_before);
    case backup_folder:
      return change_backup_folder();
    case poll_time:
      poller_state.poll_time = platform::get_real_field(poll_time);
      break;
    case keep_temporary:
    case keep_selections:
      if (entered != left) return;
      (left == keep_temporary ? poller_state.keep_temp : poller_state.keep_selec) = platform::WDialogGetCheckBox(left);
      break;
    default:
      return;
  }
  manage_server_settings(SettingsOperation::save);
}

void clean_up() {
  write_alive_file();  // under a number that may have been changed here
  const Status status = manage_server_settings(SettingsOperation::rebuild_numbers);
  show_message(status == 0 ? "cleanup OK" : "cleanup failed ! - " + base::format_value(status, "I3.3"));
}

void fill_fields() {
  show_message("");
  platform::WDialogPutString(work_folder, poller_state.work_dir);
  platform::put_integer_field(poller_number, poller_state.poller_number);
  platform::WDialogPutString(backup_folder, poller_state.backup_dir);
  // With all its decimals: what the field shows is taken for the setting when it is left.
  platform::WDialogPutString(poll_time, base::trimmed(spelled_poll_time()));
  platform::WDialogPutCheckBox(keep_temporary, poller_state.keep_temp);
  platform::WDialogPutCheckBox(keep_selections, poller_state.keep_selec);
}

}  // namespace

void show_settings() {
  const records::PollerState running = poller_state;
  manage_server_settings(SettingsOperation::read);  // another server may have changed them
  manage_server_settings(SettingsOperation::register_number);
  const records::PollerState before = poller_state;

  platform::register_dialog(dialog);
  platform::WDialogLoad(settings_dialog);
  fill_fields();
  show_centred(platform::ShowKind::own_loop, work_folder);
  for (bool open = true; open;) {
    const auto message = wait_in_dialog();
    const bool pressed = message.kind == MessageKind::button;
    if (message.kind == MessageKind::field_left) take_field(message.value, message.field_entered, before.poller_number);
    if (pressed && message.value == clean_up_button) clean_up();
    const bool is_accepted = pressed && message.value == ok_button;
    const bool is_given_up = message.kind == MessageKind::close || (pressed && message.value == cancel_button);
    if (is_given_up) cancel(before, running);
    open = !is_accepted && !is_given_up;
  }
  platform::WDialogSelect(settings_dialog);
  platform::WDialogUnload();
}

}  // namespace poller
