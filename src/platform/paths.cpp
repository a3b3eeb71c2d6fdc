#include "platform/paths.h"

#include <dirent.h>
#include <pwd.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <vector>

#include "base/text.h"
#include "platform/any_case.h"

namespace platform {

namespace {

using Levels = std::vector<std::string>;

constexpr const char* network_folder = "network";  // holds the servers of `\\server\share\`

bool is_separator(char c) {
  return c == '\\' || c == '/';
}

bool is_letter(char c) {
  return (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z');
}

/// Adds the levels of `name`. `..` goes up, but not above the first level.
void add_levels(Levels& levels, std::string_view name) {
  std::size_t at = 0;
  while (at < name.size()) {
    std::size_t end = at;
    while (end < name.size() && !is_separator(name[end])) ++end;
    const auto level = name.substr(at, end - at);
    at = end + 1;
    if (level.empty() || level == ".") continue;
    if (level != "..") {
      levels.emplace_back(level);
    } else if (!levels.empty()) {
      levels.pop_back();
    }
  }
}

/// `folder` with the levels behind it, each as the disk spells it. From the first that is missing on they stay as
/// given.
std::string find_levels(std::string folder, const Levels& levels) {
  const auto exists = [](const std::string& path) {
    struct stat about;
    return lstat(path.c_str(), &about) == 0;
  };
  // Most names are spelled as on the disk, up to a file that is still to be made.
  std::vector<std::string> as_given = {folder};
  for (const auto& level : levels) as_given.push_back(as_given.back() + "/" + level);
  std::size_t known = levels.size();
  while (known > 0 && !exists(as_given[known])) --known;

  folder = as_given[known];
  bool found = true;
  for (std::size_t i = known; i < levels.size(); ++i) {
    folder += "/" + (found ? name_in_folder(folder, levels[i]) : levels[i]);
    found = found && i + 1 < levels.size() && exists(folder);
  }
  return folder.empty() ? "/" : folder;
}

std::string real_folder(const std::string& folder) {
  char* resolved = realpath(folder.c_str(), nullptr);
  if (!resolved) return folder;
  std::string answer = resolved;
  std::free(resolved);
  return answer;
}

/// The home folder of a user whose environment names none, as that of a service may. Only the machine's own list is
/// asked: other ones need shared libraries, which the small programs do without.
std::string home_in_user_list() {
  std::string home;
  std::FILE* list = std::fopen("/etc/passwd", "r");
  if (!list) return home;
  const passwd* user = fgetpwent(list);
  while (user && user->pw_uid != getuid()) user = fgetpwent(list);
  if (user) home = user->pw_dir;
  std::fclose(list);
  return home;
}

std::string current_folder() {
  char* folder = getcwd(nullptr, 0);
  if (!folder) return "";
  std::string answer = folder;
  std::free(folder);
  return answer;
}

/// A drive (or the network) and what follows it in a path of this machine.
struct DrivePlace {
  std::string drive;  // "C", "network", or blank outside the drives
  std::string rest;   // "/WORK/POLLER"
};

std::vector<std::string> drives_in(const std::string& root) {
  std::vector<std::string> drives;
  if (DIR* folder = opendir(root.c_str())) {
    while (const dirent* entry = readdir(folder)) {
      if (is_letter(entry->d_name[0]) && entry->d_name[1] == '\0') drives.push_back(entry->d_name);
    }
    closedir(folder);
  }
  std::sort(drives.begin(), drives.end());
  return drives;
}

bool lies_in(std::string_view host, std::string_view folder) {
  return host.starts_with(folder) && (host.size() == folder.size() || host[folder.size()] == '/');
}

/// The place of `host` by its name alone; blank unless it begins with `root` and a drive.
DrivePlace place_below(std::string_view root, std::string_view host) {
  if (!lies_in(host, root) || host.size() <= root.size() + 1) return {};
  const auto below = host.substr(root.size() + 1);
  const auto drive = below.substr(0, below.find('/'));
  const bool is_drive = (drive.size() == 1 && is_letter(drive[0])) || drive == network_folder;
  return is_drive ? DrivePlace{std::string(drive), std::string(below.substr(drive.size()))} : DrivePlace{};
}

/// The root and each drive may be links to folders elsewhere. To follow them takes long, and most names don't need it.
DrivePlace find_drive(std::string_view host) {
  const auto root = root_folder();
  if (const auto place = place_below(root, host); !place.drive.empty()) return place;
  const auto real_root = real_folder(root);
  if (const auto place = place_below(real_root, host); !place.drive.empty()) return place;
  for (const auto& drive : drives_in(real_root)) {
    const auto folder = real_folder(real_root + "/" + drive);
    if (lies_in(host, folder)) return {drive, std::string(host.substr(folder.size()))};
  }
  return {};
}

std::string drive_folder(std::string_view drive) {
  const auto root = root_folder();
  return root + "/" + name_in_folder(root, drive);
}

std::string relative_path(std::string_view name) {
  const auto current = current_folder();
  if (current.empty()) return "";
  const auto place = find_drive(current);
  Levels levels;
  if (place.drive.empty()) {
    add_levels(levels, name);
    return find_levels(current, levels);
  }
  add_levels(levels, place.rest);
  add_levels(levels, name);
  return find_levels(drive_folder(place.drive), levels);
}

}  // namespace

std::string root_folder() {
  static const std::string start_folder = current_folder();  // a relative QRCROOT must not move with the current folder
  std::string root;
  if (const char* given = std::getenv("QRCROOT"); given && *given) {
    root = given;
  } else if (const char* home = std::getenv("HOME"); home && *home) {
    root = std::string(home) + "/.qrc";
  } else {
    root = home_in_user_list() + "/.qrc";
  }
  while (root.size() > 1 && root.back() == '/') root.pop_back();
  return root[0] == '/' ? root : start_folder + "/" + root;
}

std::string host_path(std::string_view name) {
  name = without_padding(name.substr(0, name.find('\0')));
  if (name.empty()) return "";

  Levels levels;
  if (name[0] == '/') {
    std::string path(name);
    for (char& c : path) c = is_separator(c) ? '/' : c;
    // `..` is left to the machine here, so it must not be worked out beforehand.
    for (std::size_t at = 0; at < path.size();) {
      const auto end = std::min(path.find('/', at), path.size());
      if (end > at) levels.push_back(path.substr(at, end - at));
      at = end + 1;
    }
    return find_levels("", levels);
  }
  if (name.starts_with("\\\\")) {
    add_levels(levels, name);
    return find_levels(root_folder() + "/" + network_folder, levels);
  }
  if (name.size() >= 2 && is_letter(name[0]) && name[1] == ':') {
    add_levels(levels, name.substr(2));
    return find_levels(drive_folder(std::string(1, base::upper_case_letter(name[0]))), levels);
  }
  if (name[0] == '\\') {
    const auto drive = find_drive(current_folder()).drive;
    add_levels(levels, name);
    return find_levels(drive_folder(drive.empty() ? "C" : drive), levels);
  }
  return relative_path(name);
}

std::string system_path(std::string_view host) {
  const auto place = find_drive(host);
  std::string name;
  if (place.drive.empty()) {
    name = host;
  } else if (place.drive == network_folder) {
    name = "\\" + place.rest;
  } else {
    name = std::string(1, base::upper_case_letter(place.drive[0])) + ":" + (place.rest.empty() ? "\\" : place.rest);
  }
  // The first character of a path outside the drives stays: it marks such a path.
  for (std::size_t i = place.drive.empty() ? 1 : 0; i < name.size(); ++i) {
    if (name[i] == '/') name[i] = '\\';
  }
  return name;
}

}  // namespace platform
