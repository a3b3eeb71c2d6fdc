/*
 * Asks for a title when an imported project is stored already, and reports an import that failed.
 * Both dialogs are built from the tables below, filled after loading and unloaded before the call
 * returns. The title dialog runs its own message loop, which also has to deal with messages that
 * come back from the help window; the failure dialog is modal and needs no loop.
 */
#include "poller/dialogs/project_dialog.h"

#include <algorithm>

#include "base/formatter.h"
#include "platform/dialogs.h"
#include "poller/dialogs/help_window.h"
#include "poller/windows/dialog_loop.h"
#include "poller/windows/window_geometry.h"

namespace poller {

namespace {

using platform::FieldKind;
using platform::MessageKind;

constexpr Int project_dialog = 1220, failure_dialog = 9900;
constexpr Int title_field = 106, count_field = 112, cancel_button = 2, help_button = 110, ok_button = 111;
// show_refusals writes to fields of the same numbers in a dialog that is also numbered 9900.
constexpr Int message_field = 1975, detail_field = 1875;

// number, kind, x, y, width, height, text, style
constexpr platform::FieldDescription project_fields[] = {
    {102, FieldKind::label, 8, 8, 284, 10, title_is_taken},
    {103, FieldKind::label, 8, 20, 284, 10, "Please enter new project title or press OK to overwrite."},
    {1000, FieldKind::label, 8, 40, 80, 12, "Project title"},
    {title_field, FieldKind::text, 90, 40, 130, 12},
    {1001, FieldKind::label, 8, 56, 80, 12, "Stored projects"},
    {count_field, FieldKind::text, 90, 56, 30, 12, "", {.read_only = true}},
    {ok_button, FieldKind::default_button, 65, 80, 50, 14, "OK"},
    {cancel_button, FieldKind::button, 125, 80, 50, 14, "Cancel"},
    {help_button, FieldKind::button, 185, 80, 50, 14, "Help"},
};
constexpr platform::FieldDescription failure_fields[] = {
    {message_field, FieldKind::label, 8, 8, 284, 10},
    {detail_field, FieldKind::label, 8, 20, 284, 10},
    {1, FieldKind::default_button, 125, 40, 50, 14, "OK"},
};
constexpr platform::DialogDescription dialogs[] = {
    {project_dialog, 300, 102, "Import project", project_fields},
    {failure_dialog, 300, 62, "Project import", failure_fields},
};

// Registers both descriptions on each call, since a dialog has to be known before it can be
// loaded. The loaded one is then current for the calls that fill it.
void load(Int dialog) {
  for (const auto& description : dialogs) platform::register_dialog(description);
  platform::WDialogLoad(dialog);
}

std::optional<std::string> wait_for_title() {
  for (;;) {
    auto message = wait_in_dialog();
    if (message.kind == MessageKind::button && message.value == help_button) {
      help_section = "1.1";
      show_help(message);
      // show_help has replaced the message by the one that ended it. If that belongs to this
      // dialog, it is handled below as if it had been waited for here.
      if (message.window != project_dialog) {
        // What ends the program has closed the help, too. The wait in the dialog knows it.
        const bool closed_help_alone = message.kind == MessageKind::close && message.window != 0;
        // Messages for other windows go back into the queue, as does a close that names window 0.
        // A close that names a window is used up, and the question stays open.
        if (!closed_help_alone) platform::post_message(message);
        continue;
      }
    }
    // The title is read from the selected dialog, and another one may have been selected during
    // the wait.
    platform::WDialogSelect(project_dialog);
    const bool pressed = message.kind == MessageKind::button;
    if (message.kind == MessageKind::close || (pressed && message.value == cancel_button)) return std::nullopt;
    const Text<24> title = platform::WDialogGetString(title_field);
    // OK with a blank title is passed over and the dialog stays open, so an answer is never blank.
    if (pressed && message.value == ok_button && !title.blank()) return title.str();
  }
}

}  // namespace

std::optional<std::string> ask_for_project_title(std::string_view title, Int stored_projects) {
  load(project_dialog);
  platform::WDialogPutString(title_field, title);
  // The question implies at least one stored project, so a count of 0 is shown as 1.
  platform::WDialogPutString(count_field, base::format_value(std::max(stored_projects, 1), "I3"));
  // With its own loop the call returns while the dialog is still open; wait_for_title then takes
  // the messages.
  show_centred(platform::ShowKind::own_loop, title_field);
  const auto answer = wait_for_title();
  platform::WDialogUnload();
  return answer;
}

void show_import_failure(std::string_view message, std::string_view detail) {
  load(failure_dialog);
  platform::WDialogPutString(message_field, message);
  platform::WDialogPutString(detail_field, detail);
  show_centred(platform::ShowKind::modal, 1);
  platform::WDialogUnload();
}

}  // namespace poller
