#include "base/whole_file.h"

#include <filesystem>
#include <fstream>

namespace base {

std::optional<std::string> read_whole_file(const std::string& path) {
  std::error_code error;
  if (!std::filesystem::is_regular_file(path, error)) return std::nullopt;
  std::ifstream file(path, std::ios::binary | std::ios::ate);
  const std::streamoff size = file.tellg();  // by its name another file may be found by now
  if (!file || size < 0) return std::nullopt;
  std::string bytes(std::size_t(size), '\0');
  file.seekg(0);
  file.read(bytes.data(), size);
  bytes.resize(std::size_t(file.gcount()));
  return bytes;
}

}  // namespace base
