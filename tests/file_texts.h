#pragma once
#include <filesystem>
#include <fstream>
#include <string>
#include <string_view>
#include <vector>

#include "base/whole_file.h"

// Files as tests make them and look into them, by their paths on this machine.

/// Empty when there is no such file.
inline std::string text_of(const std::filesystem::path& file) {
  return base::read_whole_file(file).value_or("");
}

inline std::vector<std::string> lines_of(const std::filesystem::path& file) {
  std::vector<std::string> lines;
  std::ifstream stream(file);
  for (std::string line; std::getline(stream, line);) lines.push_back(line);
  return lines;
}

inline void write_file(const std::filesystem::path& file, std::string_view text) {
  std::ofstream(file, std::ios::binary) << text;
}

/// `text` with its first `old` replaced. It throws when there is none, so a test can't miss what it means to change.
inline std::string replaced(std::string text, const std::string& old, const std::string& by) {
  return text.replace(text.find(old), old.size(), by);
}
