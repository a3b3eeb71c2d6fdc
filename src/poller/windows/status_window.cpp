/*
 * Opens the window in which the server reports its state, and moves its progress bar while a
 * computation runs. Opening puts two functions into the shared records, through which other code
 * can report progress or have the window drawn anew without knowing it. The position of the bar is
 * kept in poller_state from tick to tick. Calls for fields go to the selected dialog, so the
 * status dialog is selected again after drawing and before the bar moves.
 */
#include "poller/windows/status_window.h"

#include "platform/dialogs.h"
#include "platform/windows.h"
#include "poller/windows/logo.h"
#include "poller/windows/main_window.h"
#include "poller/windows/progress_dialog.h"
#include "poller/windows/window_geometry.h"
#include "records/poller_state.h"
#include "records/progress.h"

namespace poller {

namespace {

using platform::FieldKind;
using platform::FieldStyle;

constexpr Int status_menu = 30001;

constexpr FieldStyle heading = {.text = {0, 128, 255}, .font_points = 20, .bold = true, .serif = true};
constexpr FieldStyle shown = {.read_only = true, .background = {146, 220, 239}};
constexpr FieldStyle centred = {.read_only = true, .centred = true, .background = {146, 220, 239}};
// The format has five places, just enough for 100.0.
constexpr FieldStyle percent = {.read_only = true, .centred = true, .background = {146, 220, 239}, .format = "(f5.1)"};
constexpr FieldStyle red = {.text = {255, 0, 0}};

// number, kind                      x    y    width height  text  style
constexpr platform::FieldDescription fields[] = {
    {1002, FieldKind::group, 4, 0, 292, 236},
    {1003, FieldKind::centred_label, 50, 12, 200, 20, "Kivanta Polling Server", heading},
    {status_field::poller_number, FieldKind::label, 254, 20, 36, 8, "No. xxx"},
    {1004, FieldKind::group, 10, 42, 280, 158, "Status"},
    {1005, FieldKind::label, 13, 60, 69, 8, "Current action:"},
    {status_field::action, FieldKind::text, 82, 58, 200, 12, "none", shown},
    {1007, FieldKind::label, 13, 80, 69, 8, "Started:"},
    {status_field::started, FieldKind::text, 82, 78, 80, 12, "YYYY/MM/DD - hh.mm.ss", centred},
    {1009, FieldKind::label, 170, 80, 55, 8, "Running time:"},
    {status_field::running_time, FieldKind::text, 226, 78, 55, 12, "ddd.hh.mm.ss", centred},
    {1011, FieldKind::label, 13, 100, 69, 8, "Requests handled:"},
    {status_field::requests_handled, FieldKind::integer, 82, 98, 30, 12, "0", centred},
    {1015, FieldKind::label, 170, 100, 55, 8, "Work time:"},
    {status_field::work_time, FieldKind::text, 226, 98, 55, 12, "ddd.hh.mm.ss", centred},
    {1019, FieldKind::label, 13, 120, 69, 8, "Requests in queue:"},
    {status_field::queue_length, FieldKind::integer, 82, 118, 30, 12, "0", centred},
    {1017, FieldKind::label, 170, 120, 55, 8, "Work load %:"},
    {status_field::work_load, FieldKind::real, 226, 118, 30, 12, "0.0", percent},
    {1024, FieldKind::label, 13, 140, 69, 8, "Handling errors:"},
    {status_field::handling_errors, FieldKind::integer, 83, 138, 30, 12, "0", centred},
    {1021, FieldKind::label, 13, 160, 69, 8, "Progress:"},
    {status_field::progress_bar, FieldKind::progress_bar, 82, 158, 200, 12},
    {status_field::message, FieldKind::label, 20, 180, 260, 8, "none", red},
    // Reset has the focus at the start, and Stop is no default button: one Return too many, meant for a dialog that has
    // just gone, would end the server.
    {status_field::reset_button, FieldKind::button, 100, 210, 40, 14, "Reset"},
    {status_field::stop_button, FieldKind::button, 160, 210, 40, 14, "Stop"},
};
constexpr platform::DialogDescription dialog = {status_dialog, 300, 240, "", fields};

constexpr platform::MenuItem menu[] = {
    {status_command::log_display, "&Log display", "&File"},
    {status_command::save_as_xml, "Save project as &XML", "&File"},
    {status_command::settings, "&Settings"},
    {status_command::about, "&About"},
};

}  // namespace

void open_status_window(bool hidden) {
  records::progress_tick = show_progress_tick;
  records::redraw_windows = redraw_status_window;
  // Dialog and menu are registered before the main window opens, because open_main_window gets
  // both by number and, with by_dialog, loads the dialog to take its size.
  platform::register_dialog(dialog);
  platform::register_menu(status_menu, menu);
  open_main_window(1, 1, hidden ? ShowMode::hidden : ShowMode::by_dialog, status_menu, status_dialog);
  records::poller_state.logo_mode = 2;
  records::poller_state.logo_blinks = 0;
  draw_logo();
  // Needs loading here in either mode: take_size has unloaded the dialog after measuring it, and a
  // hidden window didn't load it. show_centred then reads the size of the loaded dialog.
  platform::WDialogLoad(status_dialog);
  show_centred(platform::ShowKind::modeless);
}

void redraw_status_window() {
  // Selects the main window before the logo is drawn and also notes its present place and area, in
  // case it was moved or resized.
  remember_window(WindowChoice::slot, 0);
  draw_logo();
  platform::WDialogSelect(status_dialog);
}

Status advance_progress_bar(Int code) {
  auto& state = records::poller_state;
  // The codes -1 and -2, which open and close the progress dialog, end here without effect on the
  // bar.
  if (code < 1) return 0;
  // With a maximum of 5 the value runs from 0 up to and including 5, and the next tick takes it to
  // 0.
  if (++state.progress_value > state.progress_max) state.progress_value = 0;
  platform::WDialogSelect(status_dialog);
  platform::WDialogPutProgressBar(status_field::progress_bar, state.progress_value);
  return 0;
}

// The program's name is compared at each tick, so callers send the same codes whichever display is
// in use.
Status show_progress_tick(Int code) {
  return records::poller_state.program_name == "DRAV1" ? show_progress_dialog(code) : advance_progress_bar(code);
}

}  // namespace poller
