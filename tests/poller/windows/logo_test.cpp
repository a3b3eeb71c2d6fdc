/*
 * Draws the blinking logo in a real window on the virtual display and counts the shapes kept for
 * window 0. The count shows whether a call replaced the old drawing, how often it blinked and
 * whether it drew at all.
 */
#include "poller/windows/logo.h"

#include <gtest/gtest.h>

#include <chrono>

#include "platform/events.h"
#include "platform/kit_state.h"
#include "tests/virtual_display.h"

namespace {

class Logo : public testing::Test {
 protected:
  void SetUp() override {
    ASSERT_TRUE(start_virtual_display());
    platform::initialise_windows(false);
    platform::WindowOpen({.options = 7, .x = 20, .y = 20, .width = 600, .height = 500});
    platform::wait_milliseconds(50);
    // The pause lets the events of the opening window arrive, and the loop throws them away. A
    // message left in the queue could end the blinking at once.
    while (platform::peek_message().kind != platform::MessageKind::none) {
    }
  }
  void TearDown() override { platform::close_main_window(); }
};

std::size_t shapes() {
  return platform::kit().windows[0].drawing.size();
}

}  // namespace

TEST_F(Logo, is_drawn_anew_at_every_call) {
  poller::draw_blinking_logo(2, 0, 0, 0);
  const auto count = shapes();
  keep_picture("logo2");
  poller::draw_blinking_logo(2, 0, 0, 0);
  EXPECT_EQ(shapes(), count) << "the old drawing is gone";
  poller::draw_blinking_logo(1, 0, 0, 0);
  keep_picture("logo1");
  poller::draw_blinking_logo(3, 0, 0, 0);
  keep_picture("logo3");
  EXPECT_EQ(shapes(), count - 11) << "without letters";
}

TEST_F(Logo, of_the_server_blinks_once_and_keeps_nobody_waiting) {
  constexpr Int by_the_clock = 0, only_blink = 2;
  const auto begin = std::chrono::steady_clock::now();
  poller::draw_blinking_logo(2, 60, by_the_clock, only_blink);
  EXPECT_LT(std::chrono::steady_clock::now() - begin, std::chrono::seconds(30)) << "a blink takes a second";
  EXPECT_EQ(shapes(), 6u) << "lid and corner, the closed lid twice, lid and corner";
}

TEST_F(Logo, blinks_until_somebody_does_something) {
  constexpr Int endless = 999, silent = 5, only_blink = 2;
  platform::enable_message(platform::MessageKind::menu, true);
  // The command waits before the logo is called, so it returns without drawing a shape. It may
  // look at the message but must not take it, as the caller still has to act on it.
  platform::choose_command(40003);
  poller::draw_blinking_logo(1, endless, silent, only_blink);
  EXPECT_EQ(shapes(), 0u);
  EXPECT_EQ(platform::wait_for_message().value, 40003) << "the message is still there";
}
