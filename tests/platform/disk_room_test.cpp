/*
 * Checks disk_was_full(), which answers for the time since its previous call. Each test therefore
 * calls it once at the start and ignores that answer, to get rid of what happened earlier. It
 * leaves files in the current folder and notices their loss, so most tests work in a folder of
 * their own.
 */
#include "platform/disk_room.h"

#include <gtest/gtest.h>

#include <chrono>
#include <filesystem>

#include "platform/files.h"

namespace fs = std::filesystem;

TEST(DiskRoom, is_not_short_on_a_disk_without_a_size) {
  const auto before = fs::current_path();
  fs::current_path("/proc");  // 0 of 0 bytes are free there
  platform::disk_was_full();
  EXPECT_FALSE(platform::disk_was_full());
  fs::current_path(before);
}

TEST(DiskRoom, is_not_short_when_somebody_clears_old_files_away) {
  const auto before = fs::current_path(), folder = before / "room";
  fs::create_directory(folder);
  fs::current_path(folder);
  platform::disk_was_full();
  const auto an_hour_ago = fs::file_time_type::clock::now() - std::chrono::hours(1);
  // Makes all files look an hour old. The next call has to renew the ones it relies on, or the
  // clean-up below would remove them and the disk would seem short.
  for (const auto& file : fs::directory_iterator(folder)) fs::last_write_time(file, an_hour_ago);
  platform::disk_was_full();  // the next job begins
  for (const auto& file : fs::directory_iterator(folder)) {
    if (fs::last_write_time(file) <= an_hour_ago) fs::remove(file);
  }
  EXPECT_FALSE(platform::disk_was_full());
  fs::current_path(before);
  fs::remove_all(folder);
}

TEST(DiskRoom, was_short_for_a_file_that_did_not_find_any) {
  platform::disk_was_full();
  EXPECT_EQ(platform::write_whole_file("question", "text"), 0);
  EXPECT_EQ(platform::write_whole_file("no_folder\\question", "text"), 1);
  EXPECT_FALSE(platform::disk_was_full()) << "there is room, but no such folder";
  // Linux fails each write to /dev/full for lack of space. The status is 1 as for the missing
  // folder, so only disk_was_full() tells the two apart.
  EXPECT_EQ(platform::write_whole_file("/dev/full", "text"), 1);
  EXPECT_TRUE(platform::disk_was_full()) << "although there is room now";
}

TEST(DiskRoom, counts_as_short_when_somebody_deletes_the_files) {
  const auto before = fs::current_path(), folder = before / "room";
  fs::create_directory(folder);
  fs::current_path(folder);
  platform::disk_was_full();
  EXPECT_FALSE(platform::disk_was_full());
  for (const auto& file : fs::directory_iterator(folder)) fs::remove(file);
  EXPECT_TRUE(platform::disk_was_full());
  EXPECT_FALSE(platform::disk_was_full()) << "a matter of the time before";
  fs::remove_all(folder);
  EXPECT_TRUE(platform::disk_was_full());
  EXPECT_TRUE(platform::disk_was_full()) << "as long as there is no folder";
  fs::current_path(before);
}
