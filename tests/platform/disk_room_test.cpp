#include "platform/disk_room.h"

#include <gtest/gtest.h>

#include <filesystem>

TEST(DiskRoom, is_not_short_on_a_disk_without_a_size) {
  const auto before = std::filesystem::current_path();
  std::filesystem::current_path("/proc");  // 0 of 0 bytes are free there
  platform::disk_was_full();
  EXPECT_FALSE(platform::disk_was_full());
  std::filesystem::current_path(before);
}
