/*
 * Works on a folder through an open descriptor, so that its operations reach the same folder even
 * after its path was renamed. find gives names only; open turns a name into a HeldFile, whose
 * lock, has_writer and read then act on that very file, and holds tells whether the name still
 * leads to it. put writes under a temporary name and lets rename, which never overwrites, decide
 * whether the final name was free. Inside the folder a link is looked at itself and not followed.
 */
#include "platform/shared_folder.h"

#include <dirent.h>
#include <errno.h>
#include <fcntl.h>
#include <signal.h>
#include <stdio.h>
#include <strings.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <time.h>
#include <unistd.h>

#include <algorithm>

#include "base/text.h"
#include "platform/paths.h"
#include "platform/replace_file.h"

namespace platform {

namespace {

constexpr int folder_flags = O_RDONLY | O_DIRECTORY | O_CLOEXEC;

// Inode numbers are unique only within one device, so both must agree.
bool same_file(const struct stat& a, const struct stat& b) {
  return a.st_dev == b.st_dev && a.st_ino == b.st_ino;
}

/// False when the disk did not take the file's content. Where it can't be asked to, files must appear all the same.
bool flush_content(int file) {
  return fdatasync(file) == 0 || errno == EINVAL || errno == ENOSYS || errno == EOPNOTSUPP;
}

}  // namespace

// A moved-from object holds -1, so a descriptor is closed by its last owner only. Closing it also
// gives up the lock.
HeldFile::~HeldFile() {
  if (descriptor_ >= 0) close(descriptor_);
}

std::optional<bool> HeldFile::lock() const {
  // LOCK_NB answers at once instead of waiting. The lock belongs to this opening of the file, so a
  // second opening in the same process is refused as well.
  if (flock(descriptor_, LOCK_EX | LOCK_NB) == 0) return true;
  return errno == EWOULDBLOCK ? std::optional(false) : std::nullopt;
}

std::optional<bool> HeldFile::has_writer() const {
  // The machine grants a lease on a file that nobody writes to. Whoever opens it meanwhile would make it send us a
  // signal, which ends a process that does not expect it.
  signal(SIGIO, SIG_IGN);
  // The lease is only a probe and is given back at once. EAGAIN is the refusal because of a
  // writer; other errors say nothing about one.
  if (fcntl(descriptor_, F_SETLEASE, F_RDLCK) == 0) {
    fcntl(descriptor_, F_SETLEASE, F_UNLCK);
    return false;
  }
  return errno == EAGAIN ? std::optional(true) : std::nullopt;
}

std::string HeldFile::read(std::size_t most) const {
  std::string text;
  char buffer[1 << 16];
  while (text.size() < most) {
    // pread starts at the given offset and leaves the file position alone, so each call reads from
    // the beginning. With `most` = 100000 the first round asks for 65536 bytes and, if it gets
    // them, the next for 34464.
    const auto count = pread(descriptor_, buffer, std::min(sizeof buffer, most - text.size()), off_t(text.size()));
    if (count <= 0) break;
    text.append(buffer, std::size_t(count));
  }
  return text;
}

void HeldFile::refresh() const {
  // The null pointer sets the times of both last access and last change to now.
  futimens(descriptor_, nullptr);
}

bool HeldFile::enter() const {
  // The current folder belongs to the whole process: relative names in every thread start here
  // afterwards.
  return fchdir(descriptor_) == 0 && access(".", W_OK | X_OK) == 0;
}

HeldFile open_folder(std::string_view name) {
  return HeldFile(open_trusted(host_path(name), folder_flags));
}

HeldFile open_copy_folder(std::string_view name) {
  return HeldFile(open_trusted(host_path(name), folder_flags, 0, ForeignLinks::in_own_folder));
}

// Compares the folders themselves, so two different paths to one folder are equal. An empty
// SharedFolder equals nothing, not even another empty one.
bool SharedFolder::operator==(const SharedFolder& other) const {
  struct stat here, there;
  return fstat(folder_.descriptor(), &here) == 0 && fstat(other.folder_.descriptor(), &there) == 0 &&
         same_file(here, there);
}

std::vector<std::string> SharedFolder::find(std::string_view ending) const {
  std::vector<std::pair<std::string, std::string>> found;  // in upper case, and as it is
  // Opening "." anew gives this search its own reading position. fdopendir takes over the new
  // descriptor and closedir closes it, while folder_ stays open.
  const int descriptor = openat(folder_.descriptor(), ".", O_RDONLY | O_DIRECTORY | O_CLOEXEC);
  DIR* folder = descriptor < 0 ? nullptr : fdopendir(descriptor);
  if (!folder) return {};
  while (const dirent* entry = readdir(folder)) {
    const std::string_view name = entry->d_name;
    // The length must be checked first, because the comparison steps back from the end of the name
    // by the length of the ending.
    if (entry->d_type == DT_DIR || name.size() < ending.size()) continue;
    if (strncasecmp(name.end() - ending.size(), ending.data(), ending.size()) != 0) continue;
    found.emplace_back(base::upper_case(name), name);
  }
  closedir(folder);
  // Pairs sort by the upper-case form first and by the spelling second: "a.txt" comes before
  // "B.txt", and "A.txt" before "a.txt".
  std::ranges::sort(found);
  std::vector<std::string> names;
  for (auto& [upper, name] : found) names.push_back(std::move(name));
  return names;
}

// The folder's own time moves when its entries change, not when a file in it gets new content. 2 s
// and 5 ns give 2000000005.
std::int64_t SharedFolder::last_change() const {
  struct stat about;
  if (fstat(folder_.descriptor(), &about) != 0) return 0;
  return std::int64_t(about.st_mtim.tv_sec) * 1'000'000'000 + about.st_mtim.tv_nsec;
}

bool SharedFolder::holds(const std::string& name) const {
  struct stat about;
  return fstatat(folder_.descriptor(), name.c_str(), &about, AT_SYMLINK_NOFOLLOW) == 0;
}

bool SharedFolder::holds_file(const std::string& name) const {
  struct stat about;
  return fstatat(folder_.descriptor(), name.c_str(), &about, AT_SYMLINK_NOFOLLOW) == 0 && S_ISREG(about.st_mode);
}

bool SharedFolder::holds(const std::string& name, const HeldFile& file) const {
  struct stat named, held;
  return fstatat(folder_.descriptor(), name.c_str(), &named, AT_SYMLINK_NOFOLLOW) == 0 &&
         fstat(file.descriptor(), &held) == 0 && same_file(named, held);
}

Real SharedFolder::age(const std::string& name) const {
  constexpr double uneven_clocks = 60, long_ago = 1e9;  // s
  struct stat about;
  if (fstatat(folder_.descriptor(), name.c_str(), &about, AT_SYMLINK_NOFOLLOW) != 0) return Real(long_ago);
  const double age = difftime(time(nullptr), about.st_mtime);
  // A file dated 30 s ahead has age 0, as clocks of different machines differ a little; one dated
  // 90 s ahead gets 1e9, like a missing file.
  return Real(age < -uneven_clocks ? long_ago : std::max(age, 0.0));
}

HeldFile SharedFolder::open(const std::string& name) const {
  // A pipe that somebody laid there must not be waited for.
  HeldFile file(openat(folder_.descriptor(), name.c_str(), O_RDONLY | O_NOFOLLOW | O_NONBLOCK | O_CLOEXEC));
  struct stat about;
  // The check looks at the opened file, so the name can't change its meaning in between. Anything
  // but a regular file is closed again when `file` goes out of scope.
  return file && fstat(file.descriptor(), &about) == 0 && S_ISREG(about.st_mode) ? std::move(file) : HeldFile();
}

bool SharedFolder::rename(const std::string& old_name, const std::string& new_name) const {
  return rename_if_free(folder_.descriptor(), old_name, new_name);
}

bool SharedFolder::remove(const std::string& name) const {
  // ENOENT counts as success, since another process may have removed the file first.
  return unlinkat(folder_.descriptor(), name.c_str(), 0) == 0 || errno == ENOENT;
}

Status SharedFolder::put(const std::string& name, std::string_view content, Flush flush,
                         const std::function<bool()>& is_wanted) const {
  report_size_limit();
  static int count = 0;
  std::string beside;
  int file;
  // A file left by an earlier process with the same number may hold the name; O_EXCL refuses it
  // and the next count is tried, such as poller_812_2.tmp after poller_812_1.tmp.
  do {
    beside = "poller_" + std::to_string(getpid()) + "_" + std::to_string(++count) + ".tmp";
    file = openat(folder_.descriptor(), beside.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, 0666);
  } while (file < 0 && errno == EEXIST);
  if (file < 0) return put_status::not_written;
  const bool written = write_whole(file, content) && (flush == Flush::no || flush_content(file));
  // close comes first so that it runs in any case. is_wanted is asked last, just before the
  // rename, and only when all was written.
  const bool is_whole = close(file) == 0 && written && (!is_wanted || is_wanted());
  if (is_whole && rename(beside, name)) return put_status::written;
  // A failed rename alone does not tell why, so the name is looked up.
  const bool is_taken = is_whole && holds(name);
  remove(beside);
  return is_taken ? put_status::name_taken : put_status::not_written;
}

}  // namespace platform
