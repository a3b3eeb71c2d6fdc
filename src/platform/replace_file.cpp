/*
 * Writes files so that others see either the old content or the whole new one: the bytes go into a
 * fresh file beside the target, and a rename puts it in place. replace_file does both halves,
 * while copy_beside stops after the first and hands its caller the name of the copy. Both call
 * report_size_limit first, so that an oversized write comes back as an error after which they can
 * remove the half-made file. The other functions open files behind links according to the owner,
 * and move files without overwriting.
 */
#include "platform/replace_file.h"

#include <errno.h>
#include <fcntl.h>
#include <signal.h>
#include <stdio.h>
#include <sys/stat.h>
#include <unistd.h>

#include <atomic>

namespace platform {

namespace {

/// Copies what is left of `from`. False when reading or writing failed.
bool copy_bytes(int from, int to) {
  char buffer[1 << 16];
  for (;;) {
    const auto count = read(from, buffer, sizeof buffer);
    if (count == 0) return true;
    if (count < 0 || !write_whole(to, {buffer, std::size_t(count)})) return false;
  }
}

bool is_trusted_user(uid_t user) {
  return user == geteuid() || user == 0;
}

// A link of this user or of root counts wherever it lies. Another user's link counts only in a
// folder that neither group nor others may write to; with in_own_folder that folder must also
// belong to this user or root.
bool is_trusted_link(const std::string& path, ForeignLinks links) {
  struct stat link, folder;
  if (lstat(path.c_str(), &link) != 0 || !S_ISLNK(link.st_mode)) return false;
  if (is_trusted_user(link.st_uid)) return true;
  // For "/link" the part before the slash is empty, and the added "/." still names the root
  // folder.
  if (stat((path.substr(0, path.rfind('/')) + "/.").c_str(), &folder) != 0) return false;
  const bool is_closed = !(folder.st_mode & (S_IWGRP | S_IWOTH));
  return is_closed && (links == ForeignLinks::in_closed_folder || is_trusted_user(folder.st_uid));
}

}  // namespace

int open_trusted(const std::string& path, int flags, unsigned rights, ForeignLinks links) {
  if (flags & O_CREAT) links = ForeignLinks::in_own_folder;
  // O_NOFOLLOW makes the open fail only when the last part of the path is a link. Only then can
  // the second open, which follows it, come into play.
  const int file = open(path.c_str(), flags | O_NOFOLLOW, rights);
  return file < 0 && is_trusted_link(path, links) ? open(path.c_str(), flags, rights) : file;
}

// The name lies in the same folder, so that a later rename stays on one file system. Process 812
// gets "/a/b:812.1" for its first call with "/a/b"; the atomic count keeps threads apart.
std::string name_beside(const std::string& path) {
  static std::atomic<int> count{0};
  // The colon makes it invisible: no name on a drive can hold one.
  return path + ":" + std::to_string(getpid()) + "." + std::to_string(++count);
}

bool write_whole(int file, std::string_view bytes) {
  while (!bytes.empty()) {
    // A write may take only some of the bytes, so the rest is offered again.
    const auto count = write(file, bytes.data(), bytes.size());
    if (count <= 0) return false;
    bytes.remove_prefix(std::size_t(count));
  }
  return true;
}

void report_size_limit() {
  struct sigaction action;
  // Only the default action is replaced; a handler that the program has set stays.
  if (sigaction(SIGXFSZ, nullptr, &action) == 0 && action.sa_handler == SIG_DFL) signal(SIGXFSZ, SIG_IGN);
}

bool remove_old_name(int folder, const std::string& old_name, const std::string& new_name) {
  if (unlinkat(folder, old_name.c_str(), 0) == 0) return true;
  unlinkat(folder, new_name.c_str(), 0);
  return false;
}

bool rename_if_free(int folder, const std::string& old_name, const std::string& new_name) {
  if (renameat2(folder, old_name.c_str(), folder, new_name.c_str(), RENAME_NOREPLACE) == 0) return true;
  // These two errors mean that the form is not supported. Others, such as EEXIST, are the final
  // answer.
  if (errno != EINVAL && errno != ENOSYS) return false;
  // A file system without that form: a second name for the file is refused when it exists.
  return linkat(folder, old_name.c_str(), folder, new_name.c_str(), 0) == 0 &&
         remove_old_name(folder, old_name, new_name);
}

Status replace_file(const std::string& path, std::string_view content) {
  report_size_limit();
  const auto beside = name_beside(path);
  const int file = open(beside.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, 0666);
  if (file < 0) return 1;
  // The content must reach the disk before the rename, or a power failure could leave the new name
  // with incomplete content.
  bool written = write_whole(file, content) && fsync(file) == 0;
  // close stands first so that it runs after a failed write too; it can also report a late write
  // error.
  written = close(file) == 0 && written;
  if (written && rename(beside.c_str(), path.c_str()) == 0) return 0;
  unlink(beside.c_str());
  return 1;
}

std::string copy_beside(const std::string& source, const std::string& target) {
  report_size_limit();
  struct stat about;
  // A pipe that somebody laid there would otherwise be waited for.
  const int from = open_trusted(source, O_RDONLY | O_CLOEXEC | O_NONBLOCK, 0, ForeignLinks::in_own_folder);
  if (from < 0) return "";
  // The type is asked of the open file, not of the name, which may lead elsewhere by now.
  if (fstat(from, &about) != 0 || !S_ISREG(about.st_mode)) {
    close(from);
    return "";
  }
  const auto beside = name_beside(target);
  const int to = open(beside.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, about.st_mode & 0777);
  bool copied = to >= 0 && copy_bytes(from, to);
  if (copied) {
    // Set after the last write, which would itself change the time. A failure here does not spoil
    // the copy.
    const timespec times[2] = {about.st_atim, about.st_mtim};
    futimens(to, times);
  }
  close(from);
  if (to < 0) return "";
  copied = close(to) == 0 && copied;
  if (copied) return beside;
  unlink(beside.c_str());
  return "";
}

}  // namespace platform
