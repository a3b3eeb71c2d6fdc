/*
 * Shows help sections from small files made here and compares the lines that appear. write_help
 * lays down an index, DRAV1.HL1, with the first and last line of each section, and the texts,
 * DRAV1.HL2. help_on then sets the shared help_section, runs show_help and collects the lines it
 * left in helptemp.tmp.
 */
#include "poller/dialogs/help_window.h"

#include <fstream>

#include "platform/channels.h"
#include "platform/windows.h"
#include "tests/poller/window_test.h"

using namespace poller;

namespace {

/// Help of three sections, "1.1" to "2.2", with two lines each.
class HelpWindow : public WindowTest {
 protected:
  void SetUp() override {
    WindowTest::SetUp();
    platform::initialise_windows(true);
    platform::WindowOpen({.options = 7, .width = 600, .height = 400});
  }

  static void write_help(const std::string& folder = "C:\\WINDOWS\\DATA\\") {
    struct Entry {
      char key[10];
      // The numbers are kept as bytes so that no padding comes in: an entry has 10 + 4 + 4 = 18
      // bytes, and ten of them fill a record of 180.
      char first[4], last[4];
    };
    Entry entries[10] = {};
    const char* keys[] = {"1.1", "2.1", "2.2"};
    for (Int i = 0; i < 3; ++i) {
      const Int first = 2 * i + 1, last = first + 1;
      const Text<10> key = keys[i];
      std::memcpy(entries[i].key, key.bytes, 10);
      std::memcpy(entries[i].first, &first, 4);
      std::memcpy(entries[i].last, &last, 4);
    }
    const Int head[2] = {2, 6};
    platform::open_record_channel(7, folder + "DRAV1.HL1", platform::Opening::fresh, 180);
    platform::write_record(7, 1, head);
    platform::write_record(7, 2, entries);
    platform::open_record_channel(7, folder + "DRAV1.HL2", platform::Opening::fresh, 78);
    for (Int line = 1; line <= 6; ++line) platform::write_record(7, line, Text<78>("line " + std::to_string(line)));
    platform::close_channel(7);
  }

  /// What the window showed, with "|" for each line's end.
  static std::string help_on(std::string_view section) {
    help_section = section;
    platform::Message message;
    show_help(message);
    std::string text;
    std::ifstream file("helptemp.tmp");
    for (std::string line; std::getline(file, line);) text += line + "|";
    return text;
  }
};

}  // namespace

TEST_F(HelpWindow, shows_the_lines_of_a_section) {
  EXPECT_EQ(help_on("2"), "Error opening help index file ! - C:\\WINDOWS\\DATA\\DRAV1.HL1|");
  write_help();
  // "2" stands for all sections below it, here 2.1 and 2.2.
  EXPECT_EQ(help_on("2"), "line 3|line 4|line 5|line 6|");
  EXPECT_EQ(help_on("1.1"), "line 1|line 2|");
  const auto everything = "line 1|line 2|line 3|line 4|line 5|line 6|";
  EXPECT_EQ(help_on("7"), everything);
  // The length is given because a text of zero bytes would otherwise end at once. Like an unknown
  // section, it shows everything, and help_section is then set to the first one.
  EXPECT_EQ(help_on(std::string_view("\0\0\0", 3)), everything);
  EXPECT_EQ(help_section, "1.1");
}

TEST_F(HelpWindow, finds_its_texts_below_a_folder_with_a_dot) {
  // The dot in the folder's name must not be taken for the start of a file extension.
  const std::string folder = "C:\\WINDOWS\\V1.4\\DATA\\";
  platform::make_folder(folder);
  write_help(folder);
  records::poller_state.product_file_stem = folder + "DRAV1";
  EXPECT_EQ(help_on("1.1"), "line 1|line 2|");
}

TEST_F(HelpWindow, reads_the_texts_of_the_data_folder) {
  records::poller_state.product_file_stem = DATA_FOLDER "/DRAV1";
  EXPECT_TRUE(help_on("3.1.5.").starts_with("Compressors|"));
}

TEST_F(HelpWindow, gives_way_to_other_windows) {
  platform::press_button(1025);
  platform::Message message;
  show_help(message);
  EXPECT_EQ(message.value, 1025) << "its caller handles it";
}
