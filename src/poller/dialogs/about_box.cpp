/*
 * Builds a box from a fixed table of fields, puts the program's version in it and keeps it open
 * with a message loop of its own. The dialog is registered, loaded, filled and shown in that
 * order, and unloaded once the loop ends. A request to end the program arrives here as a close, so
 * it takes the box down too.
 */
#include "poller/dialogs/about_box.h"

#include <string>

#include "platform/dialogs.h"
#include "poller/windows/dialog_loop.h"
#include "poller/windows/window_geometry.h"
#include "records/poller_state.h"

namespace poller {

namespace {

using platform::FieldKind;

constexpr Int about_dialog = 17110;
constexpr Int version_field = 1013;

// number, kind                     x   y   width height  text  style
constexpr platform::FieldDescription fields[] = {
    {1000, FieldKind::group, 6, 6, 268, 156},
    {1001, FieldKind::centred_label, 14, 14, 252, 12, "Kivanta - polling server.", {.font_points = 10, .bold = true}},
    {version_field, FieldKind::centred_label, 90, 28, 100, 8, "(xx.xx)"},
    {1002, FieldKind::label, 14, 44, 252, 8, "Purpose: DRAV1 selections and computations via XML input and -output."},
    {1003, FieldKind::label, 14, 58, 252, 8, "1.00 - compressors and whole units"},
    {1004, FieldKind::label, 14, 68, 252, 8, "1.40 - selections of chillers, evaporators and condensers"},
    {1005, FieldKind::label, 14, 84, 252, 8, "Command line options:"},
    {1006, FieldKind::label, 22, 96, 244, 8, "Poller_visibility=HIDDEN  - no dialog displayed"},
    {1007, FieldKind::label, 22, 106, 244, 8, "Poller_runmode=TRANSIENT  - poller stops after one job"},
    {1008, FieldKind::label, 14, 124, 252, 8, "NB: If poller is hidden and not transient, it may be terminated"},
    {1009, FieldKind::label, 14, 134, 252, 8, "with the follwing XML command:  <kill_program>YES</kill_program>"},
    {1, FieldKind::default_button, 120, 168, 40, 14, "OK"},
};
constexpr platform::DialogDescription dialog = {about_dialog, 280, 188, "About Kivanta", fields};

}  // namespace

void show_about_box() {
  platform::register_dialog(dialog);
  platform::WDialogLoad(about_dialog);
  // At most 18 characters are used, which with the two brackets makes a text of at most 20; a
  // shorter version is taken whole.
  const auto version = std::string(records::poller_state.program_version.view().substr(0, 18));
  platform::WDialogPutString(version_field, "(" + version + ")");
  show_centred(platform::ShowKind::own_loop);
  for (bool open = true; open;) {
    const auto message = wait_in_dialog();
    const bool pressed = message.kind == platform::MessageKind::button;
    // A close ends the loop, and so does a button numbered 1 or 2; OK is number 1. Other messages
    // leave the box open.
    open = message.kind != platform::MessageKind::close && !(pressed && message.value <= 2);
  }
  // Unloading names no dialog, so this one is selected first.
  platform::WDialogSelect(about_dialog);
  platform::WDialogUnload();
}

}  // namespace poller
