/*
 * Checks where windows are put and whether their places survive in a file. A main window of 1000 x
 * 800 at 10, 30 is opened without a display and remembered in slot 0; later placements are worked
 * out from that slot. Tests then write the table to the data folder, wipe or spoil it, and look at
 * what comes back.
 */
#include "poller/windows/window_geometry.h"

#include "platform/windows.h"
#include "poller/windows/main_window.h"
#include "tests/poller/window_test.h"

using namespace poller;

namespace {

class WindowGeometry : public WindowTest {
 protected:
  void SetUp() override {
    WindowTest::SetUp();
    platform::initialise_windows(true);
    platform::WindowOpen({.options = 7, .x = 10, .y = 30, .width = 1000, .height = 800});
    remember_window(WindowChoice::slot, 0);
  }
};

}  // namespace

TEST_F(WindowGeometry, places_windows_in_the_area_of_the_main_window) {
  struct Case {
    Int code, x, y;
  };
  // Code 1 is the centre: x = 10 + (1000 - 200) / 2 = 410 and y = 30 + (800 - 100) / 2 = 380. Code
  // 2 is the right edge, 10 + 1000 - 200 = 810, and code 5 the lower one, 30 + 800 - 100 = 730.
  // Codes that are not known give 0, 0.
  const Case cases[] = {{1, 410, 380}, {2, 810, 380}, {3, 10, 380}, {4, 410, 30}, {5, 410, 730}, {6, 810, 30},
                        {7, 810, 730}, {8, 10, 30},   {9, 10, 730}, {0, 0, 0},    {10, 0, 0},    {-5, 0, 0}};
  for (const auto& c : cases) {
    Int width = 200, height = 100, x, y;
    place_window(c.code, width, height, x, y);
    EXPECT_EQ(x, c.x) << c.code;
    EXPECT_EQ(y, c.y) << c.code;
  }
  // Code 11 also changes the size, which is why width and height are variables: both are cut to
  // half the area less one, 1000 / 2 - 1 = 499 and 800 / 2 - 1 = 399.
  Int width = 5000, height = 5000, x, y;
  place_window(11, width, height, x, y);
  EXPECT_EQ(width, 499);
  EXPECT_EQ(height, 399);
  EXPECT_EQ(x, 2500);
  width = 100000;
  place_window(7, width, height, x, y);
  EXPECT_EQ(x, 0) << "wider than the screen";
}

TEST_F(WindowGeometry, is_kept_from_one_run_to_the_next) {
  const Int handle = open_child_window(5, ChildWindowKind::owned, "Drawing", 0, 170);
  ASSERT_GT(handle, 0);
  EXPECT_EQ(open_child_window(5, ChildWindowKind::owned, "Drawing", 0, 170), handle) << "the same window again";
  EXPECT_EQ(window_table.place[5].width, 500);
  // Slot 21 lies outside the table, so no window is opened and the handle is 0.
  EXPECT_EQ(open_child_window(21, ChildWindowKind::owned, "", 0, 0), 0);
  const Int inside = open_child_window(6, ChildWindowKind::inside, "Page", 0, 170);
  close_windows(inside);
  exchange_window_file(WindowFileOperation::create);
  close_windows(0);

  // Wiped first, so that the values checked below can only come from the file. Slot 1 was never
  // opened and still has to read as unset, with width -1.
  std::fill(std::begin(window_table.place), std::end(window_table.place), WindowPlace());
  ASSERT_EQ(exchange_window_file(WindowFileOperation::read), 0);
  EXPECT_EQ(window_table.place[0].x, 10);
  EXPECT_EQ(window_table.place[0].width, 1000);
  EXPECT_EQ(window_table.place[1].width, -1);
  EXPECT_EQ(platform::file_size("C:\\WINDOWS\\DATA\\WIN32GUI_SETUP020.CON"), 336);
}

TEST_F(WindowGeometry, a_window_never_opens_off_the_screen) {
  // A place far to the right of the screen, as a larger screen may have left it. The window is
  // expected to start at x = 0, with its width and y brought to values that fit.
  window_table.place[0] = {5000, 700, 1900, 50};
  exchange_window_file(WindowFileOperation::create);
  open_main_window(1, 1, ShowMode::hidden, 0, 0);
  EXPECT_EQ(window_table.place[0].x, 0);
  EXPECT_EQ(window_table.place[0].y, 50);
  EXPECT_EQ(window_table.place[0].width, 1920);
  // The stored version is "1.40-2009/02/18"; the title takes the part in front of the dash.
  EXPECT_EQ(compose_window_title(1), "Norvale Calvera Program Kivanta - version 1.40");
  EXPECT_EQ(compose_window_title(2), "Kivanta - version 1.40");
}
