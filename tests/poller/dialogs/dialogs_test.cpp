/*
 * Drives the dialogs of the server with no person at them. A test queues what a user would do with
 * fill_field, press_button or post_message, and only then calls the function that shows the
 * dialog, which works through the queue and returns when it is closed. What came of it is read
 * from poller_state, the registry and the files. Each test opens the status window before its
 * first dialog; one of them does so on a virtual display, where clicks and keys are sent to real
 * windows.
 */
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "platform/paths.h"
#include "platform/registry.h"
#include "platform/windows.h"
#include "poller/dialogs/about_box.h"
#include "poller/dialogs/project_dialog.h"
#include "poller/dialogs/settings_dialog.h"
#include "poller/dialogs/text_viewer.h"
#include "poller/server/alive_file.h"
#include "poller/server/log.h"
#include "poller/windows/status_window.h"
#include "tests/file_texts.h"
#include "tests/poller/window_test.h"
#include "tests/virtual_display.h"

using namespace poller;
using records::poller_state;

namespace {

constexpr Int ok = 1, cancel = 2, work_folder = 1003, number = 1005, backup_folder = 1008, clean_up = 1009,
              keep_temporary = 1010, poll_time = 1012;
constexpr const char* key = "software\\VELD Vurozuderevev\\Calvera\\Poller";

std::string stored(std::string_view name) {
  std::string value;
  // The status is dropped because a missing value leaves an empty text, which then fails the
  // comparison in the test.
  platform::read_registry(key, name, value);
  return value;
}

/// A server that has just started on a machine without settings.
class Dialogs : public WindowTest {
 protected:
  void SetUp() override {
    WindowTest::SetUp();
    std::filesystem::remove(platform::root_folder() + "/registry.txt");
    ASSERT_EQ(open_log(LogStart::program), 5);
  }
};

}  // namespace

TEST_F(Dialogs, settings_move_the_work_folder) {
  open_status_window(true);
  // Typed in small letters and without a final backslash, the folder comes back as D:\JOBS\. The
  // backup folder and the log have to follow it, and both must exist on the disk afterwards.
  platform::fill_field(work_folder, "d:\\jobs");
  platform::press_button(ok);
  show_settings();
  EXPECT_EQ(poller_state.work_dir, "D:\\JOBS\\");
  EXPECT_EQ(poller_state.backup_dir, "D:\\JOBS\\BUP\\");
  EXPECT_EQ(poller_state.log_file, "D:\\JOBS\\poller_log_001.txt");
  EXPECT_TRUE(platform::file_exists("D:\\JOBS\\poller_log_001.txt"));
  EXPECT_TRUE(platform::folder_exists("D:\\JOBS\\BUP"));
  EXPECT_EQ(stored("Workdir"), "D:\\JOBS\\");
}

TEST_F(Dialogs, settings_leave_a_folder_of_the_host_as_it_is) {
  const std::string folder = platform::root_folder() + "/Jobs/";
  platform::write_registry(key, "Workdir", folder);
  open_status_window(true);
  const auto backup = poller_state.backup_dir;
  // The same folder that was stored before the window opened. Being a path of the host, it must be
  // neither put in capitals nor given a backslash, and the backup folder must not move to a BUP
  // below it.
  platform::fill_field(work_folder, folder);
  platform::press_button(ok);
  show_settings();
  EXPECT_EQ(poller_state.work_dir.str(), folder);
  EXPECT_EQ(poller_state.backup_dir, backup);
}

TEST_F(Dialogs, settings_are_saved_when_a_field_is_left) {
  open_status_window(true);
  platform::fill_field(poll_time, "2.5");
  platform::fill_field(keep_temporary, "1");
  platform::fill_field(number, "3");
  platform::fill_field(backup_folder, "E:\\SAFE");
  // The number goes to 3 and back to 1, but 3 stays registered, which is why the list begins with
  // 01_03. Going to another field is also what saves the one before.
  platform::fill_field(number, "1");
  platform::press_button(ok);
  show_settings();
  EXPECT_EQ(poller_state.poll_time, 2.5f);
  EXPECT_EQ(stored("poll_time"), "                 2.5");
  EXPECT_EQ(stored("Keep_temp"), "1");
  EXPECT_EQ(stored("Bupdir"), "E:\\SAFE\\");
  EXPECT_EQ(poller_state.poller_number, 1);
  EXPECT_EQ(stored("Poller_nos"), "01_03_00_00_00_00_00_00_00");

  platform::fill_field(number, "12");
  // Cleaning up frees the places of servers without a sign of life: 3 goes, and 1, this server's
  // own, stays.
  platform::press_button(clean_up);
  platform::press_button(ok);
  show_settings();
  EXPECT_EQ(poller_state.poller_number, 1) << "12 cannot be registered";
  EXPECT_EQ(stored("Poller_nos"), "01_00_00_00_00_00_00_00_00") << "no other server has shown that it lives";
}

TEST_F(Dialogs, settings_take_no_nonsense) {
  open_status_window(true);
  for (const char* text : {"", "jobs", "\\", "..\\JOBS"}) {
    platform::fill_field(work_folder, text);
    platform::fill_field(backup_folder, text);
  }
  for (const char* text : {"abc", "2.5x", "1,5", ""}) {
    platform::fill_field(poll_time, text);
    platform::fill_field(number, text);
  }
  // A number, but not a whole one: it must become neither 2 nor 3.
  platform::fill_field(number, "2.7");
  platform::press_button(ok);
  show_settings();
  EXPECT_EQ(poller_state.work_dir, "C:\\WORK\\POLLER\\");
  EXPECT_EQ(poller_state.backup_dir, "C:\\WORK\\POLLER\\BUP\\");
  EXPECT_EQ(poller_state.poll_time, 1);
  EXPECT_EQ(poller_state.poller_number, 1);
}

TEST_F(Dialogs, settings_keep_a_short_poll_time_that_is_only_passed) {
  open_status_window(true);
  for (const char* seconds : {"0.02", "0.25", "3600", "2.0"}) {
    for (const Int button : {ok, cancel}) {
      platform::write_registry(key, "poll_time", seconds);
      // The field is left without any typing, so its text must not be written again. A typed 2.5
      // is stored with blanks in front, as the test above shows, whereas "2.0" has to come back
      // here letter for letter, after OK as well as after Cancel. The server still takes the new
      // time over from the registry.
      platform::post_message({.kind = platform::MessageKind::field_left, .value = poll_time});
      platform::press_button(button);
      show_settings();
      EXPECT_EQ(poller_state.poll_time, std::stof(seconds));
      EXPECT_EQ(stored("poll_time"), seconds);
    }
  }
}

TEST_F(Dialogs, cancel_takes_back_folders_and_number) {
  open_status_window(true);
  write_log_line("before");
  // Whatever was entered, Cancel must bring back both folders and the number in the registry and
  // in poller_state, so each round starts from the same settings.
  for (const char* folder : {"C:\\OTHER", "C:\\WORK\\POLLER\\poller_log_001.txt"}) {  // the second is no folder
    platform::fill_field(work_folder, folder);
    platform::fill_field(backup_folder, "E:\\SAFE");
    platform::fill_field(poll_time, "2.5");
    platform::fill_field(keep_temporary, "1");
    platform::fill_field(number, "3");
    platform::press_button(cancel);
    show_settings();
    EXPECT_EQ(stored("Workdir"), "C:\\WORK\\POLLER\\");
    EXPECT_EQ(stored("Bupdir"), "C:\\WORK\\POLLER\\BUP\\");
    EXPECT_EQ(std::stof(stored("poll_time")), 2.5f) << "this and the check boxes stay as they were left";
    EXPECT_EQ(poller_state.poll_time, 2.5f);
    EXPECT_EQ(stored("Keep_temp"), "1");
    EXPECT_EQ(poller_state.poller_number, 1);
  }
  write_log_line("after");
  const std::string log = text_of(platform::host_path("C:\\WORK\\POLLER\\poller_log_001.txt"));
  EXPECT_LT(log.find("before"), log.find("after"));
}

TEST_F(Dialogs, opening_the_settings_takes_no_number) {
  open_status_window(true);
  // Ten rounds are more than the nine places of Poller_nos, so a number taken at each opening
  // would be seen.
  for (int i = 0; i < 10; ++i) {
    platform::press_button(ok);
    show_settings();
  }
  EXPECT_EQ(stored("Poller_nos"), "01_00_00_00_00_00_00_00_00");
}

TEST_F(Dialogs, leave_the_server_its_signs_of_life) {
  open_status_window(true);
  for (const auto show : {show_settings, show_about_box}) {
    delete_alive_file();
    // Queued before OK, so that the timer runs out while the dialog is still open. The file was
    // deleted just before, so only the dialog's handling of the timer can bring it back.
    platform::post_message({.kind = platform::MessageKind::timer, .value = alive_timer});
    platform::press_button(ok);
    show();
    EXPECT_TRUE(platform::file_exists("C:\\WORK\\POLLER\\Poller_alive.001"));
  }
  delete_alive_file();
}

TEST_F(Dialogs, a_request_to_end_closes_them_and_reaches_the_server) {
  open_status_window(true);
  std::ofstream("events.txt") << "one event\n";
  void (*const dialogs[])() = {show_settings, show_about_box,
                               [] { show_text_file("Event log display", "events.txt"); }};
  for (const auto show : dialogs) {
    platform::post_message({.kind = platform::MessageKind::close});
    show();
    // The dialog ends on the request but must leave it in the queue for the server.
    EXPECT_EQ(platform::wait_for_message().kind, platform::MessageKind::close);
  }
  show_settings();  // nobody is there to answer: they end by themselves
  show_about_box();
}

TEST_F(Dialogs, are_closed_by_a_person) {
  ASSERT_TRUE(start_virtual_display());
  open_status_window(false);
  ASSERT_TRUE(platform::windows_are_visible());
  std::ofstream log("events.txt");
  for (int i = 0; i < 50; ++i) log << " 2009/02/18-14.03.07: Computing complete - load = 12.3 %\n";
  log.close();
  struct Shown {
    const char* name;
    void (*show)();
    const char* action;
    Int across, down;  // where, from the middle of the main window, in dialog units
  };
  const Shown windows[] = {
      {"settings", show_settings, "click 1", -30, 64},
      {"about", show_about_box, "click 1", 0, 81},
      {"viewer", [] { show_text_file("Event log display", "events.txt"); }, "key Escape", 0, 0},
  };
  const auto& table = window_table;
  for (const auto& window : windows) {
    // The main window counts as 300 units across and 240 down. With a width of 600, -30 units are
    // -30 * 600 / 300 = -60 from its middle. Multiplying comes first because -30 / 300 would be
    // cut to 0 in whole numbers.
    const Int x = table.area_left + table.area_width / 2 + window.across * table.area_width / 300;
    const Int y = table.area_top + table.area_height / 2 + window.down * table.area_height / 240;
    // Must be arranged before the window is shown, since show returns only when somebody has
    // closed it.
    act_soon(x, y, window.action, window.name);
    window.show();
  }
}

TEST_F(Dialogs, leave_a_request_to_end_the_server_to_it_also_while_they_show_their_help) {
  open_status_window(true);
  constexpr Int help = 110, title = 106, own_ok = 111;
  const platform::Message requests[] = {
      {.kind = platform::MessageKind::close},
      {.kind = platform::MessageKind::button, .window = status_dialog, .value = status_field::stop_button}};
  for (const auto& request : requests) {
    platform::press_button(help);
    platform::post_message(request);
    // No title means that the dialog was given up: the request ends the help and the dialog below
    // it and is then the next message for the server.
    EXPECT_EQ(ask_for_project_title("Cold store", 1), std::nullopt);
    EXPECT_EQ(platform::peek_message().kind, request.kind);
  }
  // What is meant for the dialog itself closes the help as well.
  platform::press_button(help);
  platform::fill_field(title, "Second store");
  platform::press_button(own_ok);
  EXPECT_EQ(ask_for_project_title("Cold store", 1), "Second store");
}
