/*
 * Checks dialogs, messages, timers and windows as a program sees them when no display is used. The
 * kit keeps its state for the whole process, so the fixture clears the events and loads the dialog
 * before each test and takes it down afterwards. Tests change fields or queue actions, then take
 * messages one by one and compare their order and content.
 */
#include <gtest/gtest.h>
#include <signal.h>

#include <chrono>
#include <fstream>

#include "platform/kit_state.h"

using namespace platform;

// Without a display everything works the same in memory, and nothing waits for a person.

namespace {

constexpr FieldDescription fields[] = {
    {1, FieldKind::default_button, 0, 0, 40, 14, "OK"},
    {10, FieldKind::text, 0, 20, 40, 12, "first"},
    {11, FieldKind::real, 0, 40, 40, 12, "1.0", {.format = "(f5.1)", .lowest = 0.1f, .highest = 600}},
    {12, FieldKind::check_box, 0, 60, 40, 12},
    {13, FieldKind::menu, 0, 80, 40, 12},
    {14, FieldKind::progress_bar, 0, 100, 40, 12},
};
constexpr DialogDescription dialog = {90002, 100, 200, "In memory", fields};

class Kit : public testing::Test {
 protected:
  // Registering has to come before loading, because WDialogLoad fails for a number it does not
  // know.
  void SetUp() override {
    initialise_windows(true);
    clear_events();
    enable_message(MessageKind::timer, true);
    enable_message(MessageKind::field_left, true);
    register_dialog(dialog);
    ASSERT_EQ(WDialogLoad(dialog.number), 0);
  }
  void TearDown() override {
    // WDialogUnload takes no number, and a test may have left another dialog selected or none, so
    // this one is selected first.
    WDialogSelect(dialog.number);
    WDialogUnload();
    close_main_window();
  }
};

}  // namespace

TEST_F(Kit, fields_keep_what_is_put_into_them) {
  WDialogPutString(10, "text  ");
  EXPECT_EQ(WDialogGetString(10), "text");
  put_real_field(11, 12.345f);
  // The field's own format has one decimal, so 12.345 becomes 12.3. The next call brings a format
  // for itself.
  EXPECT_EQ(WDialogGetString(11), "12.3");
  put_real_field(11, 7, "(f8.3)");
  EXPECT_EQ(get_real_field(11), 7);
  put_integer_field(10, -42);
  EXPECT_EQ(get_integer_field(10), -42);
  // Text that is empty, no number or too large even for a real reads as 0.
  for (const char* text : {"", "many", "1e999"}) {
    WDialogPutString(10, text);
    EXPECT_EQ(get_integer_field(10), 0) << text;
    EXPECT_EQ(get_real_field(10), 0) << text;
  }
  // Here the number is valid but beyond the range of an integer, so the largest integer is
  // returned and not 0.
  WDialogPutString(10, "5e9");
  EXPECT_EQ(get_integer_field(10), 2147483647);
  WDialogPutCheckBox(12, true);
  EXPECT_TRUE(WDialogGetCheckBox(12));
  WDialogFieldState(12, 0);
  EXPECT_EQ(get_field_state(12), 0);
  EXPECT_TRUE(WDialogGetCheckBox(12)) << "a disabled field keeps its value";
  WDialogPutProgressBar(14, 7);
  EXPECT_EQ(get_progress_bar(14), 7);
  EXPECT_GT(dialog_information(DialogInformation::width), 0);
}

TEST_F(Kit, a_missing_dialog_or_field_changes_nothing) {
  WDialogPutString(99, "x");
  EXPECT_EQ(WDialogGetString(99), "");
  // A failed load leaves no dialog selected. The text put into field 10 then goes nowhere and the
  // width is 0; once the dialog is selected again, the field still holds its first text.
  EXPECT_EQ(WDialogLoad(12345), 1);
  WDialogShow(0, 0, -1, ShowKind::modal);
  WDialogPutString(10, "x");
  EXPECT_EQ(dialog_information(DialogInformation::width), 0);
  WDialogSelect(dialog.number);
  EXPECT_EQ(WDialogGetString(10), "first");
}

TEST_F(Kit, a_program_can_act_in_a_persons_place) {
  WDialogShow(0, 0, -1, ShowKind::own_loop);
  // These calls only queue what a person would do. The messages come in the same order, and the
  // value is held to the field's range, so 9999 becomes 600.
  fill_field(11, "9999");
  fill_field(12, "1");
  press_button(1);
  auto message = wait_for_message();
  EXPECT_EQ(message.kind, MessageKind::field_left);
  EXPECT_EQ(get_real_field(11), 600);
  message = wait_for_message();
  EXPECT_EQ(message.value, 12);
  EXPECT_EQ(message.field_entered, 12);
  message = wait_for_message();
  EXPECT_EQ(message.kind, MessageKind::button);
  EXPECT_EQ(message.window, dialog.number);
  EXPECT_EQ(peek_message().kind, MessageKind::none);
}

TEST_F(Kit, nothing_waits_for_a_person) {
  start_timer(1, 3);
  WDialogShow(0, 0, -1, ShowKind::own_loop);
  bool cancelled = false, closed = false;
  // Takes just two messages, in either order: button 2 for the shown dialog, as if somebody had
  // cancelled it, and a request to close. A tick of the running timer must not take the place of
  // one of them. The number 2 arrives although the dialog has no such field.
  for (int i = 0; i < 2; ++i) {
    const auto message = wait_for_message();
    cancelled |= message.kind == MessageKind::button && message.value == 2 && message.window == dialog.number;
    closed |= message.kind == MessageKind::close;
  }
  EXPECT_TRUE(cancelled && closed);
  // Static, so that the lambda can reach it without a capture.
  static std::string logged;
  message_box_log = [](std::string_view title, std::string_view text) {
    logged = std::string(title) + ": " + std::string(text);
  };
  WMessageBox("Max. number of pollers running - exiting  ", "Error exit", BoxIcon::error);
  EXPECT_EQ(logged, "Error exit: Max. number of pollers running - exiting");
  EXPECT_EQ(choose_file("Save", "XML|*.XML|", "C:\\X.XML", true), "");
  WDialogUnload();
  clear_events();
  EXPECT_EQ(wait_for_message().kind, MessageKind::close) << "without a timer nothing could ever arrive";
}

TEST_F(Kit, a_request_to_end_arrives_as_a_message) {
  take_end_requests();
  // Gives the wait something to wait for. With no timer a close message would come anyway, and the
  // test would prove nothing about the signal.
  start_timer(20000, 1);
  // The comma makes sure that the signal is raised before the wait begins. Without the call to
  // take_end_requests() above, it would end the test program.
  const auto message = (raise(SIGTERM), wait_for_message());
  EXPECT_EQ(message.kind, MessageKind::close);
  EXPECT_EQ(message.window, 0);
  EXPECT_EQ(peek_message().kind, MessageKind::none);
  // Puts back the default actions, so that the tests that follow can be ended from outside again.
  for (const int request : {SIGTERM, SIGINT, SIGHUP}) signal(request, SIG_DFL);
}

TEST_F(Kit, timers_tick) {
  using namespace std::chrono;
  const auto start = steady_clock::now();
  // Timer 1 repeats, timer 2 ticks once because of false, and timer 3 is cancelled by the interval
  // 0 before it is waited for.
  start_timer(20, 1);
  start_timer(5, 2, false);
  start_timer(1, 3);
  start_timer(0, 3);
  Int ticks[4] = {};
  while (ticks[1] < 3) {
    const auto message = wait_for_message();
    ASSERT_EQ(message.kind, MessageKind::timer);
    ++ticks[message.value];
  }
  // Three ticks of 20 ms take 60 ms; one is allowed for rounding.
  EXPECT_GE(steady_clock::now() - start, 59ms);
  EXPECT_EQ(ticks[2], 1);
  EXPECT_EQ(ticks[3], 0) << "cancelled";
  // At least three ticks fall due in 70 ms, and the first wait takes them as one. Had they queued
  // up, two of the next three would be there at once and the last within 20 ms, below the 25
  // required.
  wait_milliseconds(70);
  wait_for_message();
  const auto late = steady_clock::now();
  for (int i = 0; i < 3; ++i) wait_for_message();
  EXPECT_GT(steady_clock::now() - late, 25ms) << "ticks of a long step arrive as one";
}

TEST_F(Kit, windows_have_handles_and_reproducible_places) {
  WindowOpen({.options = 7, .x = 10, .y = 30, .width = 1000, .height = 800, .title = "Main"});
  // 5000 stands for half of the window: 499 of 1000 pixels across and 399 of 800 down.
  EXPECT_EQ(units_to_pixels(5000, Axis::width), 499);
  EXPECT_EQ(units_to_pixels(5000, Axis::height), 399);
  const Int inside = WindowOpenChild({.options = 17, .x = 2500, .y = 2500, .width = 5000, .height = 5000});
  EXPECT_EQ(inside, 1);
  EXPECT_EQ(window_information(WindowInformation::width), 499);
  EXPECT_EQ(window_information(WindowInformation::x), 2500);
  // Child windows have the handles 1 to 20, and 0 reports that none is free. A closed window's
  // handle is given out again.
  for (Int handle = 2; handle <= 20; ++handle) EXPECT_EQ(WindowOpenChild({}), handle);
  EXPECT_EQ(WindowOpenChild({}), 0) << "no handle is left";
  WindowCloseChild(7);
  EXPECT_EQ(WindowOpenChild({}), 7);
  select_window(99);
  EXPECT_EQ(window_information(WindowInformation::client_x), 10);
  for (Int handle = 1; handle <= 20; ++handle) WindowCloseChild(handle);

  std::ofstream("some.log") << "text";
  EXPECT_EQ(WEditFile("SOME.LOG"), 0);
  EXPECT_EQ(WEditFile("none.log"), 1);
}
