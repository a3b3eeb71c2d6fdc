#include "platform/files.h"

#include <dirent.h>
#include <errno.h>
#include <fcntl.h>
#include <limits.h>
#include <stdio.h>
#include <sys/stat.h>
#include <time.h>
#include <unistd.h>

#include <algorithm>
#include <limits>
#include <vector>

#include "base/formatter.h"
#include "base/text.h"
#include "platform/any_case.h"
#include "platform/disk_room.h"
#include "platform/folders.h"
#include "platform/paths.h"
#include "platform/replace_file.h"

namespace platform {

namespace {

/// The one search of the process: what it has still to deliver.
struct Search {
  std::string host_folder;
  std::vector<std::string> names;  // the next one last
};
Search search;

/// Whether `name` fits a pattern with `*` (any characters) and `?` (one character).
bool fits(std::string_view pattern, std::string_view name) {
  // On a mismatch the last `*` takes one more character and the comparison starts again behind it.
  std::size_t p = 0, n = 0, star = std::string_view::npos, taken = 0;
  while (n < name.size()) {
    if (p < pattern.size() && pattern[p] == '*') {
      star = p++;
      taken = n;
    } else if (p < pattern.size() && (pattern[p] == '?' || same_name(pattern.substr(p, 1), name.substr(n, 1)))) {
      ++p, ++n;
    } else if (star != std::string_view::npos) {
      p = star + 1;
      n = ++taken;
    } else {
      return false;
    }
  }
  return pattern.find_first_not_of('*', p) == std::string_view::npos;
}

/// As `fits`; `NAME.*` also fits a name without an extension.
bool fits_file(std::string_view pattern, std::string_view name) {
  if (fits(pattern, name)) return true;
  return pattern.ends_with(".*") && name.find('.') == std::string_view::npos &&
         fits(pattern.substr(0, pattern.size() - 2), name);
}

std::size_t name_start(std::string_view path) {
  return path.find_last_of("\\/:") + 1;
}

/// Starts a search. Answers `search_files`'s status; 0 also when nothing fits.
Status start_search(std::string_view pattern) {
  search = {};
  const auto start = name_start(pattern);
  const auto name = pattern.substr(start);
  const auto folder = pattern.substr(0, start);
  search.host_folder = host_path(folder.empty() ? "." : folder);

  if (name.find_first_of("*?") == std::string_view::npos) {
    if (!name.empty()) search.names.push_back(name_in_folder(search.host_folder, name));
    return 0;
  }
  DIR* opened = opendir(search.host_folder.c_str());
  if (!opened) return errno == ENOENT || errno == ENOTDIR ? 0 : 3;
  while (const dirent* entry = readdir(opened)) {
    const std::string_view found = entry->d_name;
    if (found == "." || found == ".." || !name_is_writable(found) || !fits_file(name, found)) continue;
    search.names.emplace_back(found);
  }
  closedir(opened);
  std::vector<std::pair<std::string, std::string>> sorted;
  for (auto& found : search.names) sorted.emplace_back(base::upper_case(found), found);
  std::sort(sorted.rbegin(), sorted.rend());
  for (std::size_t i = 0; i < sorted.size(); ++i) search.names[i] = sorted[i].second;
  return 0;
}

/// What the system calls the folder of a search: the pattern's own folder part, completed by the current folder.
Status name_folder(std::string_view pattern, std::string& folder) {
  folder = pattern.substr(0, name_start(pattern));
  const bool whole = folder.starts_with("/") || folder.starts_with("\\\\") || (folder.size() > 1 && folder[1] == ':');
  if (whole) return 0;
  char drive;
  std::string current;
  if (find_current_folder(drive, current) != 0) return 2;
  folder = folder.starts_with("\\") ? std::string(1, drive) + ":" + folder : current + folder;
  return 0;
}

void describe(const struct stat& about, FoundFile& found) {
  const bool is_folder = S_ISDIR(about.st_mode);
  found.attributes = (is_folder ? folder : archive) | (about.st_mode & S_IWUSR ? 0 : read_only);
  found.size = is_folder ? 0 : Int(std::min<off_t>(about.st_size, std::numeric_limits<Int>::max()));
  tm local = {};
  localtime_r(&about.st_mtime, &local);
  found.date = base::format_line("(I4.4,'/',I2.2,'/',I2.2)", {local.tm_year + 1900, local.tm_mon + 1, local.tm_mday});
  found.time = base::format_line("(I2.2,'.',I2.2,'.',I2.2)", {local.tm_hour, local.tm_min, local.tm_sec});
}

}  // namespace

Status search_files(Int mode, std::string_view pattern, FoundFile& found) {
  found.name.clear();
  pattern = without_padding(pattern.substr(0, pattern.find('\0')));
  if ((mode != 1 && mode != 2) || pattern.empty()) return 1;
  std::string folder_name;
  if (const Status status = name_folder(pattern, folder_name); status != 0) return status;
  if (mode == 1) {
    if (const Status status = start_search(pattern); status != 0) return status;
  }
  while (!search.names.empty()) {
    const auto name = search.names.back();
    search.names.pop_back();
    struct stat about;
    // Another process may have taken the file since the search began.
    if (stat((search.host_folder + "/" + name).c_str(), &about) != 0) continue;
    describe(about, found);
    found.name = folder_name + name;
    return 0;
  }
  found.size = 0;
  return 4;
}

Status delete_files(std::string_view pattern) {
  FoundFile found;
  for (Int mode = 1;; mode = 2) {
    const Status status = search_files(mode, pattern, found);
    if (status == 4) return 0;
    if (status != 0) return 1;
    if (!(found.attributes & folder)) delete_file(found.name);
  }
}

Status copy_file(std::string_view source, std::string_view target, std::string* copied_to) {
  source = without_padding(source);
  const auto own_name = source.substr(name_start(source));
  if (own_name.empty()) return 1;
  std::string full_target(without_padding(target));
  if (const auto at = full_target.find("*.*"); at != std::string::npos) {
    full_target.replace(at, std::string::npos, own_name);
  }
  if (copied_to) *copied_to = full_target;

  const auto path = host_path(full_target);
  struct stat about;
  if (stat(path.c_str(), &about) == 0 && (S_ISDIR(about.st_mode) || !(about.st_mode & S_IWUSR))) return 2;
  const auto copy = copy_beside(host_path(source), path);
  if (copy.empty()) return 2;
  if (rename(copy.c_str(), path.c_str()) == 0) return 0;
  unlink(copy.c_str());
  return 2;
}

Status rename_file(std::string_view old_name, std::string_view new_name) {
  const auto old_path = host_path(old_name);
  const auto new_path = host_path(new_name);
  if (old_path.empty() || new_path.empty()) return 1;
  if (old_path == new_path) {
    // The same file, spelled otherwise at most.
    new_name = without_padding(new_name);
    const auto spelled =
        old_path.substr(0, old_path.rfind('/') + 1) + std::string(new_name.substr(name_start(new_name)));
    return rename(old_path.c_str(), spelled.c_str()) == 0 ? 0 : 1;
  }
  if (rename_if_free(AT_FDCWD, old_path, new_path)) return 0;
  if (errno != EXDEV) return 1;
  const auto copy = copy_beside(old_path, new_path);
  if (copy.empty()) return 1;
  if (rename_if_free(AT_FDCWD, copy, new_path)) return remove_old_name(AT_FDCWD, old_path, new_path) ? 0 : 1;
  unlink(copy.c_str());
  return 1;
}

Int file_size(std::string_view pattern) {
  FoundFile found;
  return search_files(1, pattern, found) == 0 ? found.size : -999;
}

void find_file_time(std::string_view pattern, Text<10>& date, Text<8>& time) {
  FoundFile found;
  const bool exists = search_files(1, pattern, found) == 0;
  date = exists ? found.date : Text<10>();
  time = exists ? found.time : Text<8>();
}

Status set_file_attributes(Int attributes, std::string_view name) {
  const auto path = host_path(name);
  struct stat about;
  if (stat(path.c_str(), &about) != 0) return 3;
  const auto write_rights = S_IWUSR | S_IWGRP | S_IWOTH;
  const auto rights = attributes & read_only ? about.st_mode & ~write_rights : about.st_mode | S_IWUSR;
  return chmod(path.c_str(), rights & 07777) == 0 ? 0 : 3;
}

void convert_bits(Int operation, char& byte, Int (&flags)[8]) {
  if (operation == 1) {
    for (int k = 0; k < 8; ++k) flags[k] = (byte >> k) & 1;
    return;
  }
  Int sum = 0;
  for (int k = 0; k < 8; ++k) sum += flags[k] << k;
  byte = char(sum & 0xff);
}

bool file_exists(std::string_view name) {
  struct stat about;
  const auto path = host_path(name);
  return !path.empty() && stat(path.c_str(), &about) == 0 && !S_ISDIR(about.st_mode);
}

Status write_whole_file(std::string_view name, std::string_view text) {
  const int file = open(host_path(name).c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0666);
  const bool refused = file < 0 && errno != ENOSPC;  // for good, however much room there is
  const bool written = write_whole(file, text), closed = close(file) == 0;
  watch_disk_room();
  if (written && closed) return 0;
  if (!refused) note_lost_write();
  return 1;
}

Status delete_file(std::string_view name) {
  const auto path = host_path(name);
  if (path.empty()) return 1;
  return unlink(path.c_str()) == 0 || errno == ENOENT || errno == ENOTDIR ? 0 : 1;
}

}  // namespace platform
