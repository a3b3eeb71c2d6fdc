/*
 * Plays the server's part towards its status window: fills the fields, moves the bar and waits for
 * a message. The same helper runs with and without a display, so both ways are held to the same
 * result. Events are put into the queue before the wait, since nothing else runs that could send
 * them later.
 */
#include "poller/windows/status_window.h"

#include <gtest/gtest.h>

#include "platform/dialogs.h"
#include "platform/windows.h"
#include "tests/poller/window_test.h"
#include "tests/virtual_display.h"

using namespace poller;
using platform::MessageKind;
using records::poller_state;

namespace {

/// What the server does with its window: fills it, shows progress, and waits until somebody stops it.
platform::Message serve() {
  platform::WDialogPutString(status_field::action, "Working...");
  platform::WDialogPutString(status_field::started, "2009/02/18 - 14.03.07");
  platform::WDialogPutString(status_field::running_time, "  1.01.01.01");
  platform::WDialogPutString(status_field::work_time, "       12.05");
  platform::put_integer_field(status_field::requests_handled, 128);
  platform::put_integer_field(status_field::queue_length, 300);
  platform::put_real_field(status_field::work_load, 37.26f);
  platform::WDialogPutString(status_field::poller_number, "No. 001");
  platform::WDialogPutString(status_field::message, "processing: C:\\WORK\\POLLER\\AMMONIA_SCREW_UNIT_INP.XML");
  platform::WDialogRangeProgressBar(status_field::progress_bar, 0, poller_state.progress_max);
  for (int tick = 0; tick < 7; ++tick) show_progress_tick(1);
  // Keeps the wait from lasting for ever: if the expected click does not arrive, the timer's
  // message ends the loop. The caller can tell the two apart by the kind.
  platform::start_timer(10000, 1, false);
  for (;;) {
    const auto message = platform::wait_for_message();
    if (message.kind == MessageKind::button || message.kind == MessageKind::timer) return message;
    // Other messages are answered by drawing the window again, and the wait goes on.
    redraw_status_window();
  }
}

class StatusWindow : public WindowTest {};

}  // namespace

TEST_F(StatusWindow, is_stopped_by_a_click) {
  ASSERT_TRUE(start_virtual_display());
  open_status_window(false);
  ASSERT_TRUE(platform::windows_are_visible());
  const auto& table = window_table;
  // Makes the first serve() return as soon as the window is filled, which leaves time for the
  // picture and the real click. The second serve() then has to find that click.
  platform::press_button(9999);  // something else that waits already
  serve();
  keep_picture("status_window");
  // The dialog of 300 x 240 units fills the window; the button's middle lies at 180, 217.
  ASSERT_TRUE(click_at(table.area_left + table.area_width * 180 / 300, table.area_top + table.area_height * 217 / 240));
  const auto message = serve();
  EXPECT_EQ(message.kind, MessageKind::button);
  EXPECT_EQ(message.value, status_field::stop_button);
}

TEST_F(StatusWindow, works_the_same_without_a_display) {
  open_status_window(true);
  EXPECT_FALSE(platform::windows_are_visible());
  platform::press_button(status_field::stop_button);
  const auto message = serve();
  EXPECT_EQ(message.kind, MessageKind::button);
  EXPECT_EQ(message.value, status_field::stop_button);
  // 37.26 is rounded to one decimal place. The bar stands at 7 because serve() ticked seven times
  // from zero.
  EXPECT_EQ(platform::WDialogGetString(status_field::work_load), "37.3");
  EXPECT_EQ(platform::get_progress_bar(status_field::progress_bar), 7);
}

TEST_F(StatusWindow, progress_runs_round) {
  open_status_window(true);
  struct Case {
    Int before, code, after;
  };
  // A positive code moves the bar one step, and after 10 it returns to 0. Codes 0 and -1 leave it
  // at 4, so they can be reported without a visible step.
  const Case cases[] = {{9, 1, 10}, {10, 3, 0}, {-1, 1, 0}, {4, 0, 4}, {4, -1, 4}};
  for (const auto& c : cases) {
    poller_state.progress_value = c.before;
    EXPECT_EQ(show_progress_tick(c.code), 0);
    EXPECT_EQ(poller_state.progress_value, c.after) << c.before;
  }
}
