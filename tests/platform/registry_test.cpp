/*
 * Exercises the registry that is kept as the text file registry.txt in the root folder, through
 * read_registry, write_registry and IOsRegistryPut. The fixture empties the file before each test
 * and puts in one key with the value Workdir, because write_registry answers 1 for a key that
 * isn't there. From that state the tests cover round trips, the codes for missing things, edits by
 * hand, a full disk, a file that can't be opened and processes that count together.
 */
#include "platform/registry.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "platform/paths.h"
#include "tests/file_texts.h"
#include "tests/full_disk.h"
#include "tests/processes.h"

using namespace platform;

namespace {

constexpr const char* key = "software\\VELD Vurozuderevev\\Calvera\\Poller";
const std::string full_key = std::string("HKEY_LOCAL_MACHINE\\") + key;

std::string value_of(std::string_view name) {
  std::string value;
  EXPECT_EQ(read_registry(key, name, value), 0) << name;
  return value;
}

class Registry : public testing::Test {
 protected:
  void SetUp() override {
    std::ofstream(root_folder() + "/registry.txt").close();
    ASSERT_EQ(IOsRegistryPut(full_key, "Workdir", "C:\\WORK\\POLLER\\"), 0);
  }
};

}  // namespace

TEST_F(Registry, keeps_values_of_every_form) {
  EXPECT_EQ(value_of("WORKDIR"), "C:\\WORK\\POLLER\\") << "names count in any case";
  const std::string values[] = {"", "  1.5", "say \"yes\"", "100% = all", "line\nend\x01", "bl\x86 b\xC3\xA6r", "%41"};
  for (const auto& value : values) {
    // The two blanks added at the end are gone when the value is read, while leading ones stay: "
    // 1.5" comes back as it was, and the empty text comes back empty.
    EXPECT_EQ(write_registry(key, "poll_time", value + "  "), 0);
    EXPECT_EQ(value_of("Poll_Time"), value);
  }
  EXPECT_EQ(write_registry(key, "default", "unnamed"), 0);
  EXPECT_EQ(value_of("default"), "unnamed");
  EXPECT_EQ(write_registry(key, "long", std::string(300, 'x')), 0);
  EXPECT_EQ(value_of("long").size(), 255u);
  EXPECT_EQ(value_of("Workdir"), "C:\\WORK\\POLLER\\");
}

TEST_F(Registry, tells_what_is_missing) {
  std::string value = "old";
  EXPECT_EQ(read_registry("software\\none", "Workdir", value), 1);
  EXPECT_EQ(read_registry(key, "none", value), 2);
  // Checked after both failures: a read that finds nothing also clears the caller's old text.
  EXPECT_EQ(value, "");
  EXPECT_EQ(write_registry("software\\none", "Workdir", "x"), 1) << "a key is never created";
  EXPECT_EQ(IOsRegistryPut("HKEY_LOCAL_MACHINE\\a]\n[b", "x", "y"), 2);
}

TEST_F(Registry, can_be_corrected_by_hand) {
  std::ofstream(root_folder() + "/registry.txt")
      << "\xEF\xBB\xBF; my notes\r\n\t[" << full_key << "]\t\r\n  Workdir\t= \" D:\\JOBS\\\"\r\n";
  EXPECT_EQ(value_of("Workdir"), " D:\\JOBS\\") << "a blank inside the quotation marks counts";
  EXPECT_EQ(write_registry(key, "Bupdir", "D:\\BUP\\"), 0);
  // The write has dropped the byte order mark and ends the line with a plain line feed, but the
  // note itself survives.
  EXPECT_TRUE(text_of(root_folder() + "/registry.txt").starts_with("; my notes\n"));
  EXPECT_EQ(value_of("Bupdir"), "D:\\BUP\\");
}

TEST_F(Registry, loses_nothing_when_the_disk_is_full) {
  {
    const FullDisk disk(20);
    EXPECT_EQ(write_registry(key, "Bupdir", "D:\\BUP\\"), 2);
  }
  EXPECT_EQ(value_of("Workdir"), "C:\\WORK\\POLLER\\");
}

TEST_F(Registry, is_never_replaced_unread) {
  const auto file = root_folder() + "/registry.txt";
  std::filesystem::remove(file);
  // A link to itself can't be resolved, so opening fails although the name is taken.
  std::filesystem::create_symlink(file, file);  // there, but nobody can open it
  std::string value;
  EXPECT_EQ(read_registry(key, "Workdir", value), 1);
  EXPECT_EQ(write_registry(key, "Workdir", "x"), 1);
  EXPECT_EQ(IOsRegistryPut(full_key, "Workdir", "x"), 2);
  EXPECT_TRUE(std::filesystem::is_symlink(file));
  std::filesystem::remove(file);
}

TEST_F(Registry, is_shared_by_processes_of_all_users) {
  constexpr int processes = 4, steps = 50;
  ASSERT_EQ(write_registry(key, "count", "0"), 0);
  std::filesystem::permissions(root_folder(), std::filesystem::perms::all);
  run_in_processes(processes, [] {
    [[maybe_unused]] const int other_user = setuid(uid_t(getpid()));  // only the administrator can become one
    for (int step = 0; step < steps; ++step) {
      // Held over both the read and the write; otherwise two processes could read the same count
      // and one step would be lost from the 4 * 50 = 200.
      const RegistryLock lock;
      std::string count;
      read_registry(key, "count", count);
      write_registry(key, "count", std::to_string(std::stoi(count) + 1));
    }
  });
  EXPECT_EQ(value_of("count"), std::to_string(processes * steps));
}
