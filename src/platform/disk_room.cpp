#include "platform/disk_room.h"

#include <filesystem>
#include <utility>

namespace platform {

namespace {
bool was_full = false;
}

void watch_disk_room() {
  constexpr std::uintmax_t least_room = 64 << 10;  // bytes, for the files of one question and its answer
  std::error_code unknown;
  const auto room = std::filesystem::space(".", unknown);
  // Some disks without a limit tell no size at all.
  if (room.capacity > 0 && room.available < least_room) was_full = true;
}

void note_lost_write() {
  was_full = true;
}

bool disk_was_full() {
  watch_disk_room();
  return std::exchange(was_full, false);
}

}  // namespace platform
