#include "platform/folders.h"

#include <sys/stat.h>
#include <unistd.h>

#include <cstdlib>
#include <filesystem>

#include "base/text.h"
#include "platform/paths.h"

namespace platform {

Status make_folder(std::string_view folder) {
  char drive;
  std::string before;
  if (find_current_folder(drive, before) != 0) return 5;
  const auto path = host_path(folder);
  if (path.empty()) return 3;
  // Levels that exist already, or cannot be made, show in the end.
  for (std::size_t end = path.find('/', 1);; end = path.find('/', end + 1)) {
    mkdir(path.substr(0, end).c_str(), 0777);
    if (end == std::string::npos) break;
  }
  return folder_exists(folder) && access(path.c_str(), X_OK) == 0 ? 0 : 3;
}

Status change_folder(std::string_view folder) {
  const auto path = host_path(folder);
  return !path.empty() && chdir(path.c_str()) == 0 ? 0 : 1;
}

Status find_current_folder(char& drive, std::string& folder) {
  drive = ' ';
  folder.clear();
  char* current = getcwd(nullptr, 0);
  if (!current) return 1;
  folder = system_path(current);
  std::free(current);
  drive = folder[0] == '/' ? 'C' : folder[0];
  if (folder.back() != '\\') folder += '\\';
  return 0;
}

Int current_drive() {
  char drive;
  std::string folder;
  return find_current_folder(drive, folder) == 0 ? base::upper_case_letter(drive) - 'A' : -1;
}

bool folder_is_writable(std::string_view name) {
  return access(host_path(name).c_str(), W_OK | X_OK) == 0;
}

std::string make_temporary_folder() {
  std::error_code unknown;
  std::string folder = (std::filesystem::temp_directory_path(unknown) / "qhpoll_XXXXXX").string();
  return mkdtemp(folder.data()) ? folder : "";
}

bool folder_exists(std::string_view name) {
  struct stat about;
  const auto path = host_path(name);
  return !path.empty() && stat(path.c_str(), &about) == 0 && S_ISDIR(about.st_mode);
}

}  // namespace platform
