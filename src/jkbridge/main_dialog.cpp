/*
 * Runs the bridge as one message loop: buttons, the menu, closing the window and client requests
 * arrive as messages and are served one after another. At the start the work folder is cleared
 * before the server runs, so that it can't pick up a leftover job. While a job is handed over, the
 * loop takes no further message, for up to 10 s after a client's request and 2 s after the button.
 * Every way out leads through `OnCancel`, which sends the kill job only if this bridge started a
 * server.
 */
#include "jkbridge/main_dialog.h"

#include "jkbridge/client_link.h"
#include "platform/dialogs.h"
#include "platform/events.h"
#include "platform/files.h"
#include "platform/process.h"
#include "platform/programs.h"
#include "platform/windows.h"

namespace jkbridge {

namespace {

using platform::FieldKind;
using platform::MessageKind;

constexpr Int main_dialog = 102, main_menu = 101, about_dialog = 100;
constexpr Int run_button = 1, cancel_button = 2, about_command = 0x10;
constexpr Int about_text = 1010;
constexpr Int request_wait = 10000, button_wait = 2000;  // ms until a job counts as unanswered

// number, kind, x, y, width, height, text, style
constexpr platform::FieldDescription fields[] = {
    {1000, FieldKind::centred_label, 7, 10, 213, 14, "VELD  COMPRESSOR  INTERFACE", {.font_points = 10, .bold = true}},
    {1001, FieldKind::label, 7, 39, 30, 12, "Status"},
    {1002, FieldKind::text, 40, 39, 180, 12, "", {.read_only = true}},
    {run_button, FieldKind::default_button, 55, 70, 50, 14, "Run"},
    {cancel_button, FieldKind::button, 122, 70, 50, 14, "Cancel"},
};
constexpr platform::DialogDescription dialog = {main_dialog, 227, 93, "", fields};
// No message box: while that is open, no client would be served.
constexpr platform::FieldDescription about_fields[] = {
    {1011, FieldKind::centred_label, 7, 10, 136, 8, "jkbridge version 1.1"},
    {about_text, FieldKind::centred_label, 7, 22, 136, 8},
    {cancel_button, FieldKind::default_button, 50, 40, 50, 14, "OK"},
};
constexpr platform::DialogDescription about = {about_dialog, 150, 62, "About jkbridge", about_fields};
constexpr platform::MenuItem menu[] = {{about_command, "&About jkbridge..."}};

void open_window() {
  platform::initialise_windows(false);
  platform::register_dialog(dialog);
  platform::register_dialog(about);
  platform::register_menu(main_menu, menu);
  platform::WDialogLoad(main_dialog);
  platform::WindowOpen({.options = platform::system_menu + platform::minimise_box,
                        .width = platform::dialog_information(platform::DialogInformation::width),
                        .height = platform::dialog_information(platform::DialogInformation::height),
                        .menu = main_menu,
                        .title = "jkbridge"});
  platform::WDialogShow(0, 0, run_button, platform::ShowKind::modeless);
}

// Returns at once, as the box is modeless; its closing arrives later as a message that `run`
// handles.
void show_about_box() {
  Text<10> date;
  Text<8> time;
  platform::find_file_time(platform::program_file(), date, time);
  platform::WDialogLoad(about_dialog);
  platform::WDialogPutString(about_text, date.str() + " " + time.str());
  platform::WDialogShow(-1, -1, cancel_button, platform::ShowKind::modeless);
}

/// A bare name is looked for in the current folder, then beside the bridge.
bool start_server(const std::string& program) {
  // The first word stands in the place of the server's name: it is no keyword, and the server keeps running.
  platform::ProgramCall call{
      .path = program, .arguments = {"poller_visibility=hidden"}, .first_word = "poller_rummode=transient"};
  if (platform::start_program(call) != 0) return true;
  // A name with a separator is a path already, so the folder beside the bridge isn't tried for it.
  if (program.find_first_of("\\/") != std::string::npos) return false;
  const std::string bridge = platform::program_file();
  // For a bridge at C:\kit\jkbridge.exe the last separator is at index 6, so the first 7
  // characters are kept and "qhpoll" becomes C:\kit\qhpoll.
  call.path = bridge.substr(0, bridge.find_last_of("\\/") + 1) + program;
  return platform::start_program(call) != 0;
}

// Without job or answer tokens both names stay empty, and then the hand-over functions do nothing.
std::string token(const std::vector<std::string>& tokens, std::size_t index, const std::string& otherwise = "") {
  return index < tokens.size() ? tokens[index] : otherwise;
}

}  // namespace

CJkbridgeDlg::CJkbridgeDlg(const std::vector<std::string>& tokens, std::ostream& log)
    : program_(token(tokens, 0, "qhpoll")), files_{token(tokens, 1), token(tokens, 2)}, log_(log) {}

void CJkbridgeDlg::run() {
  OnInitDialog();
  while (open_) {
    const auto message = platform::wait_for_message();
    // Whatever the about box sends closes it. Its OK button has the same number as the main
    // window's Cancel, so without the `continue` it would end the bridge.
    if (message.window == about_dialog) {
      platform::WDialogSelect(about_dialog);
      platform::WDialogUnload();
      continue;
    }
    const bool pressed = message.kind == MessageKind::button;
    if (message.kind == MessageKind::peer_data) OnRunRequest();
    if (message.kind == MessageKind::menu && message.value == about_command) show_about_box();
    if (pressed && message.value == run_button) OnOK();
    if ((pressed && message.value == cancel_button) || message.kind == MessageKind::close) OnCancel();
  }
}

void CJkbridgeDlg::OnInitDialog() {
  prepare_work_folder(files_);
  server_started_ = start_server(program_);
  open_window();
}

void CJkbridgeDlg::OnRunRequest() {
  const Command command = OnCopyData();
  if (command == Command::run_job) {
    // The server is asked about first, so that without one the job stays untouched in the client's
    // folder.
    if (server_started_ && !hand_over_job(files_, request_wait)) log_ << "Wait timeout." << std::endl;
    reply(command, server_started_ ? HandOver::done : HandOver::no_server);
  }
  if (command == Command::query) reply(command);
  // The reply to a query has to go out before this call, which can wait up to 2 s for the server
  // to take the kill job.
  if (command == Command::query || command == Command::close) OnCancel();
}

void CJkbridgeDlg::OnOK() {
  // Needed for the case without a server, where `hand_over_job` is not reached and an old answer
  // would pass for a new one.
  platform::delete_file(files_.answer);
  if (server_started_) hand_over_job(files_, button_wait);
}

void CJkbridgeDlg::OnCancel() {
  // Without a server of its own another one would take the kill job.
  if (server_started_) hand_over_kill_job(files_);
  platform::close_main_window();
  open_ = false;
}

}  // namespace jkbridge
