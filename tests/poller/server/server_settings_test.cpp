/*
 * Tests how a server reads and saves its settings and gets its number, within the test's own
 * process. The settings are in a text registry, and poller_state holds them in memory. A number is
 * listed in the nine places of Poller_nos, but what really claims it is a lock on the folder that
 * belongs to it, so the list may be wrong without two servers sharing a number. The last test
 * starts several processes that compete for the numbers.
 */
#include "poller/server/server_settings.h"

#include <gtest/gtest.h>
#include <sys/ioctl.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <optional>
#include <set>

#include "platform/channels.h"
#include "platform/files.h"
#include "platform/folders.h"
#include "platform/paths.h"
#include "platform/registry.h"
#include "platform/shared_folder.h"
#include "poller/server/log.h"
#include "records/instances.h"
#include "tests/file_texts.h"
#include "tests/full_disk.h"
#include "tests/processes.h"
#include "unit/run_state.h"

using namespace poller;
using records::poller_state;

namespace {

constexpr const char* key = "software\\VELD Vurozuderevev\\Calvera\\Poller";

// Empty when the registry has no such entry.
std::string numbers() {
  std::string value;
  platform::read_registry(key, "Poller_nos", value);
  return value;
}

class ServerSettings : public testing::Test {
 protected:
  void SetUp() override {
    // Comes first because freeing goes by the number in poller_state, which reset_records clears.
    manage_server_settings(SettingsOperation::free_number);
    std::filesystem::remove(platform::root_folder() + "/registry.txt");
    std::filesystem::remove_all(platform::root_folder() + "/C/WORK");
    records::reset_records();
    unit::forget_run_state();
  }
  void TearDown() override { platform::close_channel(111); }
};

/// Holds its number as another process would.
class OtherServer {
 public:
  // Locks the folder of the number for as long as the object lives. After that the folder remains
  // without a lock, which is what a dead server leaves.
  explicit OtherServer(Int number) {
    platform::make_folder(own_folder(number));
    folder_ = platform::open_folder(own_folder(number));
    EXPECT_EQ(folder_.lock(), true);
  }

 private:
  platform::HeldFile folder_;
};

}  // namespace

TEST_F(ServerSettings, begin_with_usable_values) {
  EXPECT_EQ(open_log(LogStart::program), 5);
  EXPECT_EQ(poller_state.poller_number, 1);
  EXPECT_EQ(poller_state.poll_time, 1.0f);
  EXPECT_EQ(numbers(), "01_00_00_00_00_00_00_00_00");
  EXPECT_EQ(poller_state.log_file, "C:\\WORK\\POLLER\\poller_log_001.txt");
  EXPECT_TRUE(platform::folder_exists("C:\\WORK\\POLLER\\BUP"));
  write_log_line("Computing complete");
  std::ifstream log(platform::host_path(poller_state.log_file));
  std::string first, second;
  std::getline(log, first);
  std::getline(log, second);
  EXPECT_TRUE(first.ends_with(": Poller log started -")) << first;
  EXPECT_TRUE(first.starts_with(" 2")) << "a blank in front of the year";
  EXPECT_TRUE(second.ends_with(": Computing complete")) << second;

  poller_state.poll_time = 0.5f;
  poller_state.keep_selec = true;
  EXPECT_EQ(manage_server_settings(SettingsOperation::save), 0);
  // Values other than the saved ones, so that the checks below can only pass if reading really
  // brings them back from the registry.
  poller_state.poll_time = 9;
  poller_state.keep_selec = false;
  EXPECT_EQ(manage_server_settings(SettingsOperation::read), 0);
  EXPECT_EQ(poller_state.poll_time, 0.5f);
  EXPECT_TRUE(poller_state.keep_selec);
}

// The entries are accepted in both spellings and come out with exactly one separator at the end.
TEST_F(ServerSettings, name_folders_with_or_without_their_last_separator) {
  manage_server_settings(SettingsOperation::read_and_take_number);
  for (const char* folder : {"D:\\JOBS", "D:\\JOBS\\"}) {
    platform::write_registry(key, "Workdir", folder);
    platform::write_registry(key, "Bupdir", folder);
    manage_server_settings(SettingsOperation::read);
    EXPECT_EQ(poller_state.work_dir, "D:\\JOBS\\");
    EXPECT_EQ(poller_state.backup_dir, "D:\\JOBS\\");
  }
}

TEST_F(ServerSettings, count_in_a_short_file_that_the_server_may_not_write) {
  struct Case {
    const char* line;
    bool writable;
    Status status;
  };
  // The files lack some settings. Status 5 comes only where Workdir is missing and the disk can be
  // written; with a full disk the server still starts, with status 0.
  const Case cases[] = {
      {"", true, 5},
      {"", false, 0},
      {"Workdir = \"D:\\JOBS\\\"\n", true, 0},
      {"Workdir = \"D:\\JOBS\\\"\n", false, 0},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.line);
    // Each case needs the state of a new test: no number held, no registry and reset records.
    SetUp();
    write_file(
        platform::root_folder() + "/registry.txt",
        "[HKEY_LOCAL_MACHINE\\" + std::string(key) + "]\npoll_time = \"0.02\"\nBupdir = \"E:\\SAFE\\\"\n" + c.line);
    std::optional<FullDisk> full;
    // Only now, since the registry file above has to be written first.
    if (!c.writable) full.emplace(0);
    EXPECT_EQ(open_log(LogStart::program), c.status);
    // Ended before the next case, which writes its own registry file.
    full.reset();
    EXPECT_TRUE(platform::channel_is_open(poller_state.log_channel));
    EXPECT_EQ(poller_state.work_dir, *c.line ? "D:\\JOBS\\" : "C:\\WORK\\POLLER\\");
    EXPECT_EQ(poller_state.backup_dir, "E:\\SAFE\\");
    EXPECT_EQ(poller_state.poll_time, 0.02f);
    EXPECT_EQ(poller_state.poller_number, 1);
    // On a full disk the server still has number 1, although the list could not be written.
    EXPECT_EQ(numbers(), c.writable ? "01_00_00_00_00_00_00_00_00" : "");
  }
}

TEST_F(ServerSettings, hand_out_and_take_back_numbers) {
  manage_server_settings(SettingsOperation::read_and_take_number);
  struct Case {
    const char* before;
    SettingsOperation operation;
    Int number;
    Status status;
    Int number_after;
    const char* after;
  };
  using enum SettingsOperation;
  // Taking a number picks the lowest free one and writes it into the first empty place: "02_00"
  // becomes "02_01". A full list gives status 3 and an unreadable one status 2, both with number
  // 0. Freeing 3 clears both places that name it, and registering 5 twice lists it once. 12 is
  // beyond the nine numbers and gives status 4.
  const Case cases[] = {
      {"01_02_00_00_00_00_00_00_00", read_and_take_number, 0, 0, 1, "01_02_00_00_00_00_00_00_00"},  // 1 has died
      {"02_00_00_00_00_00_00_00_00", read_and_take_number, 0, 0, 1, "02_01_00_00_00_00_00_00_00"},
      {"12_13_14_15_16_17_18_19_20", read_and_take_number, 0, 3, 0, "12_13_14_15_16_17_18_19_20"},
      {"01_xx_00_00_00_00_00_00_00", read_and_take_number, 0, 2, 0, "01_xx_00_00_00_00_00_00_00"},
      {"03_01_03_00_00_00_00_00_00", free_number, 3, 0, 3, "00_01_00_00_00_00_00_00_00"},
      {"01_00_00_00_00_00_00_00_00", register_number, 5, 0, 5, "01_05_00_00_00_00_00_00_00"},
      {"01_05_00_00_00_00_00_00_00", register_number, 5, 0, 5, "01_05_00_00_00_00_00_00_00"},
      {"01_00_00_00_00_00_00_00_00", register_number, 12, 4, 12, "01_00_00_00_00_00_00_00_00"},
  };
  for (const auto& c : cases) {
    // Releases what the case before has taken. It may change the list as well, so the list is
    // written after it.
    manage_server_settings(SettingsOperation::free_number);
    platform::write_registry(key, "Poller_nos", c.before);
    poller_state.poller_number = c.number;
    EXPECT_EQ(manage_server_settings(c.operation), c.status) << c.before;
    EXPECT_EQ(poller_state.poller_number, c.number_after) << c.before;
    EXPECT_EQ(numbers(), c.after);
  }
}

TEST_F(ServerSettings, free_the_numbers_of_dead_servers) {
  open_log(LogStart::program);
  const OtherServer second(2), twelfth(12);
  { const OtherServer dead(5); }
  EXPECT_EQ(manage_server_settings(SettingsOperation::rebuild_numbers), 0);
  // 1 is this server's own number and 2 is locked; 12 is locked as well but has no place in the
  // list.
  EXPECT_EQ(numbers(), "01_02_00_00_00_00_00_00_00");
}

TEST_F(ServerSettings, never_give_a_number_away_that_a_living_server_has) {
  manage_server_settings(SettingsOperation::read_and_take_number);
  manage_server_settings(SettingsOperation::free_number);
  const OtherServer first(1), twelfth(12);
  struct Case {
    const char *about, *listed;
    Int given, number;
  };
  // 1 and 12 are locked throughout. Whatever the list says, the lowest number without a lock is 2,
  // and a number given by hand is kept only if it is free, as 3 is.
  const Case cases[] = {
      {"the list was set back", "00_00_00_00_00_00_00_00_00", 0, 2},
      {"the list is damaged", "zz", 0, 2},
      {"the list names dead servers only", "01_02_03_04_05_06_07_08_09", 0, 2},
      {"given by hand", "01_00_00_00_00_00_00_00_00", 1, 2},
      {"given by hand, above nine", "01_00_00_00_00_00_00_00_00", 12, 2},
      {"given by hand, free", "01_00_00_00_00_00_00_00_00", 3, 3},
  };
  for (const auto& c : cases) {
    platform::write_registry(key, "Poller_nos", c.listed);
    poller_state.poller_number = c.given;
    EXPECT_EQ(open_log(LogStart::program), 0) << c.about;
    EXPECT_EQ(poller_state.poller_number, c.number) << c.about;
    // Gives the number back, so that 2 is free again for the next case.
    manage_server_settings(SettingsOperation::free_number);
  }

  // The server has a number of its own here and asks for 1, which another holds; that is refused
  // with status 4 instead of being replaced by a free number.
  open_log(LogStart::program);
  poller_state.poller_number = 1;
  EXPECT_EQ(manage_server_settings(SettingsOperation::register_number), 4) << "in the settings dialog";
}

TEST_F(ServerSettings, keep_the_time_between_two_looks_when_others_are_saved) {
  open_log(LogStart::program);
  platform::write_registry(key, "poll_time", "0.04");
  manage_server_settings(SettingsOperation::read);
  // Saving writes the time back from a float, which holds 0.04 only approximately; the text must
  // still come out as it was.
  EXPECT_EQ(manage_server_settings(SettingsOperation::save), 0);
  std::string time;
  platform::read_registry(key, "poll_time", time);
  EXPECT_EQ(time, "0.04");
}

TEST_F(ServerSettings, servers_that_start_together_get_different_numbers) {
  constexpr int servers = 12;
  int results[2];
  ASSERT_EQ(pipe(results), 0);
  run_in_processes(servers, [&] {
    const Status status = open_log(LogStart::program);
    // Status 3 means that no number was left, told as 0.
    const Int answer = status == 3 ? 0 : poller_state.poller_number;
    // A write this small to a pipe is not split, so the answers of several processes do not mix.
    // Each process then stays until the pipe holds all twelve, asking for the amount without
    // reading.
    [[maybe_unused]] const auto told = write(results[1], &answer, sizeof answer);
    // A number comes free when its server ends.
    for (int bytes = 0; bytes < servers * int(sizeof answer); ioctl(results[0], FIONREAD, &bytes)) usleep(1000);
  });
  // Read only after the processes are done: taking an answer out earlier would keep those still
  // waiting from ever seeing the full amount.
  std::multiset<Int> taken;
  for (int i = 0; i < servers; ++i) {
    Int number = -1;
    ASSERT_EQ(read(results[0], &number, sizeof number), ssize_t(sizeof number));
    taken.insert(number);
  }
  // Twelve servers for nine numbers: three go without, and each number from 1 to 9 is given once.
  EXPECT_EQ(taken, (std::multiset<Int>{0, 0, 0, 1, 2, 3, 4, 5, 6, 7, 8, 9}));
}
