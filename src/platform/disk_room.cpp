#include "platform/disk_room.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <filesystem>
#include <utility>

#include "platform/replace_file.h"

namespace platform {

namespace {
bool was_full = false;

/// Whoever deletes the files of the current folder deletes this one too, and by its name first.
constexpr const char* witness = "0_untouched.tmp";
bool has_witness = false;

void lay_witness() {
  const int file = open_trusted(witness, O_WRONLY | O_CREAT | O_NONBLOCK | O_CLOEXEC, 0666);
  has_witness = file >= 0;
  if (!has_witness) return;
  futimens(file, nullptr);  // as young as the next job's files: whoever clears old ones away does it no harm
  close(file);
}
}  // namespace

bool files_were_deleted() {
  std::error_code unknown;
  return std::filesystem::current_path(unknown).empty() || (has_witness && access(witness, F_OK) != 0);
}

void watch_disk_room() {
  constexpr std::uintmax_t least_room = 64 << 10;  // bytes, for the files of one question and its answer
  std::error_code unknown;
  const auto room = std::filesystem::space(".", unknown);
  // Some disks without a limit tell no size at all.
  const bool is_full = room.capacity > 0 && room.available < least_room;
  if (is_full || files_were_deleted()) was_full = true;
}

void note_lost_write() {
  was_full = true;
}

bool disk_was_full() {
  watch_disk_room();
  lay_witness();
  return std::exchange(was_full, false);
}

}  // namespace platform
