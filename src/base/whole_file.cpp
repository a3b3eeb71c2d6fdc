#include "base/whole_file.h"

#include <filesystem>
#include <fstream>

namespace base {

std::optional<std::string> read_whole_file(const std::string& path) {
  std::error_code error;
  if (!std::filesystem::is_regular_file(path, error)) return std::nullopt;
  std::ifstream file(path, std::ios::binary);
  const auto size = std::filesystem::file_size(path, error);
  if (!file || error) return std::nullopt;
  std::string bytes(size, '\0');
  file.read(bytes.data(), std::streamsize(size));
  bytes.resize(std::size_t(file.gcount()));
  return bytes;
}

}  // namespace base
