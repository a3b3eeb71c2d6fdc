/*
 * Drives real windows on a virtual display with xdotool, as a person with mouse and keyboard
 * would. In the first test one dialog stays open, input is sent to it, and the messages that
 * follow are compared with the contents of the fields. In the second test the calls block until
 * somebody answers, so the answer has to be arranged before each call.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <fstream>

#include "platform/kit_state.h"
#include "platform/paths.h"
#include "tests/virtual_display.h"

using namespace platform;

namespace {

// The values without a number count on: cancel is 2, and speed to status are 102 to 107.
enum Field : Int { ok = 1, cancel, name = 101, speed, keep, kind, bar, table, status };

// Places and sizes are in dialog units, which click() turns into pixels. Fields 98 to 100 have no
// name above because no test touches them.
constexpr FieldDescription fields[] = {
    {100, FieldKind::group, 4, 4, 192, 60, "Machine"},
    {99, FieldKind::label, 10, 16, 30, 8, "Name:"},
    {name, FieldKind::text, 42, 14, 60, 12},
    {98, FieldKind::label, 108, 16, 30, 8, "Speed:"},
    {speed, FieldKind::real, 140, 14, 40, 12, "1.0", {.format = "(f7.1)", .lowest = 1, .highest = 600}},
    {keep, FieldKind::check_box, 10, 30, 80, 12, "Keep it"},
    {kind, FieldKind::menu, 108, 30, 72, 12},
    {bar, FieldKind::progress_bar, 10, 48, 170, 10},
    {table, FieldKind::grid, 4, 70, 192, 50},
    {status, FieldKind::label, 10, 124, 100, 8, "@ready", {.text = {255, 0, 0}}},
    {cancel, FieldKind::button, 108, 124, 40, 14, "Cancel"},
    {ok, FieldKind::default_button, 150, 124, 40, 14, "OK"},
};
constexpr DialogDescription dialog = {90001, 200, 142, "Test dialog", fields};

/// Clicks the middle of a field, when its dialog stands at 50, 40. `then` follows in the same go: an open menu keeps
/// the program until something is chosen.
void click(Int field, std::vector<std::string> then = {}) {
  // The result of the search is used unchecked, so the field must be in the table.
  const auto& f = *std::ranges::find(fields, field, &FieldDescription::number);
  const Int x = 50 + pixels_across(f.x) + pixels_across(f.width) / 2;
  const Int y = 40 + pixels_down(f.y) + pixels_down(f.height) / 2;
  then.insert(then.begin(), {"mousemove", std::to_string(x), std::to_string(y), "click", "1"});
  use_display("xdotool", then);
}

/// The next message of this kind; others are taken and ignored.
Message next(MessageKind wanted) {
  // Bounds the wait: if the wanted message does not come within five seconds, the timer message is
  // returned and the caller's expectation fails instead of the test hanging. Timer messages must
  // have been enabled before.
  start_timer(5000, 77, false);
  for (;;) {
    const auto message = wait_for_message();
    if (message.kind == wanted || message.kind == MessageKind::timer) return message;
  }
}

}  // namespace

TEST(Desktop, a_person_fills_a_dialog) {
  ASSERT_TRUE(start_virtual_display());
  initialise_windows(false);
  ASSERT_TRUE(windows_are_visible());
  enable_message(MessageKind::timer, true);
  enable_message(MessageKind::field_left, true);
  register_dialog(dialog);
  ASSERT_EQ(WDialogLoad(dialog.number), 0);
  const std::string kinds[] = {"screw/oil", "piston"};
  // Choice 1 is set at the start, so one press of Down below has to lead to 2.
  WDialogPutMenu(kind, kinds, 1);
  WDialogPutProgressBar(bar, 40);
  WGridLabelColumn(table, 1, "compressor");
  WGridPutCellString(table, 2, 1, "X");
  WDialogShow(50, 40, name, ShowKind::own_loop);

  click(name);
  type_text("VLN 28");
  // Clicking another field makes the first one lose the focus, and that is what sends field_left
  // for name.
  click(speed);
  auto message = next(MessageKind::field_left);
  EXPECT_EQ(message.value, name);
  EXPECT_EQ(message.field_entered, speed);
  EXPECT_EQ(WDialogGetString(name), "VLN 28");

  // Selects the old 1.0, so that the typed digits replace it. 7000 is above the highest value of
  // 600 and is cut to that when the field is left; its format then shows 600.0.
  use_display("xdotool", {"key", "ctrl+a"});
  type_text("7000");
  click(keep);
  message = next(MessageKind::field_left);
  EXPECT_EQ(message.value, speed);
  EXPECT_EQ(WDialogGetString(speed), "600.0") << "the field's range holds";
  // A click on the check box sends a message of its own, with the box as both the field left and
  // the field entered.
  message = next(MessageKind::field_left);
  EXPECT_EQ(message.value, keep);
  EXPECT_EQ(message.field_entered, keep);
  EXPECT_TRUE(WDialogGetCheckBox(keep));

  click(kind, {"key", "Down", "Return"});
  // Skips field_left messages of other fields. The loop also ends on the timer message, so it
  // cannot run forever.
  do message = next(MessageKind::field_left);
  while (message.kind == MessageKind::field_left && message.value != kind);
  EXPECT_EQ(get_menu_choice(kind), 2);

  WDialogTitle("VLN 28");
  keep_picture("dialog");
  click(ok);
  message = next(MessageKind::button);
  EXPECT_EQ(message.value, ok);
  EXPECT_EQ(message.window, dialog.number);
  EXPECT_TRUE(use_display("xdotool", {"search", "--name", "^VLN 28$"})) << "the window has its new title";
  // Both Enter keys must behave alike: from a text field they press the default button, but on a
  // button that has the focus they press that one.
  for (const char* key : {"Return", "KP_Enter"}) {
    WDialogSetField(name);
    use_display("xdotool", {"key", key});
    EXPECT_EQ(next(MessageKind::button).value, ok) << "the default button";
    WDialogSetField(cancel);
    use_display("xdotool", {"key", key});
    EXPECT_EQ(next(MessageKind::button).value, cancel) << "the button that has the focus";
  }
  WDialogSetField(speed);
  // Return is pressed while speed still has the focus. Its field_left must come before the button
  // message, so that a program reacting to OK already reads 50.0.
  use_display("xdotool", {"key", "ctrl+a", "5", "0", "Return"});
  do message = next(MessageKind::field_left);
  while (message.kind == MessageKind::field_left && message.value != speed);
  EXPECT_EQ(WDialogGetString(speed), "50.0") << "a field that is being filled in counts, too";
  EXPECT_EQ(next(MessageKind::button).value, ok);
  use_display("xdotool", {"key", "Escape"});
  EXPECT_EQ(next(MessageKind::button).value, cancel);
  WDialogUnload();
}

TEST(Desktop, message_boxes_wait_for_a_person) {
  ASSERT_TRUE(start_virtual_display());
  initialise_windows(false);
  // Must come before the SIGTERM at the end of this test, which would otherwise end the process by
  // its default action.
  take_end_requests();
  act_soon(200, 60, "key Return", "message_box");
  WMessageBox("Max. number of pollers running - exiting", "Error exit", BoxIcon::error);
  act_soon(200, 60, "key Escape", "file_dialog");
  EXPECT_EQ(choose_file("Please choose save path", "XML project files|*.XML|", "C:\\UNIT_INP.XML", true), "");

  const std::string folder = system_path(std::filesystem::current_path().string() + "/");
  std::ofstream("old_INP.XML") << "a job of somebody";
  const std::string save = "key ctrl+a type --delay 30 --args 1 old_INP.XML";
  // Return accepts the name of a file that exists, which brings up a question. The first Escape
  // declines it and the second leaves the file dialog, so the result is empty.
  act_soon(200, 60, save + " key Return sleep 0.5 key Escape sleep 0.5 key Escape", "overwrite");
  EXPECT_EQ(choose_file("Please choose save path", "XML project files|*.XML|", folder + "UNIT_INP.XML", true), "")
      << "no file is replaced without a word";
  act_soon(200, 60, "key ctrl+a type --delay 30 --args 1 new_INP.XML key Return", "save");
  EXPECT_TRUE(choose_file("Please choose save path", "XML project files|*.XML|", folder + "UNIT_INP.XML", true)
                  .ends_with("new_INP.XML"));
  const std::string elsewhere = std::filesystem::current_path().parent_path() / "plant_INP.XML";
  // A full path typed over the suggestion must win over the suggested folder, whether the old text
  // is just selected or deleted first.
  for (const std::string clear : {"key ctrl+a", "key ctrl+a key Delete"}) {
    act_soon(200, 60, clear + " type --delay 1 --args 1 '" + elsewhere + "' key Return", "save_elsewhere");
    EXPECT_EQ(choose_file("Please choose save path", "XML project files|*.XML|", folder + "UNIT_INP.XML", true),
              system_path(elsewhere));
  }

  // The child ends the box from outside: half a second after the fork it sends SIGTERM to this
  // process. WMessageBox then has to return without an answer, and the request must still be there
  // as a close message.
  const pid_t machine = fork();
  if (machine == 0) {
    usleep(500000);
    kill(getppid(), SIGTERM);
    _exit(0);
  }
  WMessageBox("Nobody reads this", "Error exit", BoxIcon::error);
  EXPECT_EQ(wait_for_message().kind, MessageKind::close);
  waitpid(machine, nullptr, 0);
}
