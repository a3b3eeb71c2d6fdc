/*
 * Finds a file by a name given in any case, and tells which names are writable. The folder is read
 * only when the exact name isn't there.
 */
#include "platform/any_case.h"

#include <dirent.h>
#include <sys/stat.h>

#include <algorithm>

#include "base/text.h"

namespace platform {

bool same_name(std::string_view a, std::string_view b) {
  return std::equal(a.begin(), a.end(), b.begin(), b.end(),
                    [](char x, char y) { return base::upper_case_letter(x) == base::upper_case_letter(y); });
}

bool name_is_writable(std::string_view name) {
  return std::none_of(name.begin(), name.end(), [](char c) {
    // Without the cast, bytes above 127 would be negative where char is signed, and be refused as
    // control characters.
    return (static_cast<unsigned char>(c) < 32) || std::string_view("\\/:*?\"<>|").find(c) != std::string_view::npos;
  });
}

std::string name_in_folder(const std::string& host, std::string_view name) {
  struct stat found;
  if (lstat((host + "/" + std::string(name)).c_str(), &found) == 0) return std::string(name);

  // Of several that differ in case only, always the same one.
  std::string best;
  if (DIR* folder = opendir(host.empty() ? "/" : host.c_str())) {
    while (const dirent* entry = readdir(folder)) {
      // readdir promises no order, so the smallest by bytes wins: README before Readme.
      if (same_name(entry->d_name, name) && (best.empty() || entry->d_name < best)) best = entry->d_name;
    }
    closedir(folder);
  }
  return best.empty() ? std::string(name) : best;
}

}  // namespace platform
