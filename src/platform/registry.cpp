#include "platform/registry.h"

#include <errno.h>
#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <vector>

#include "base/trim.h"
#include "platform/any_case.h"
#include "platform/paths.h"
#include "platform/replace_file.h"

// The registry file:
//
//   [HKEY_LOCAL_MACHINE\software\VELD Vurozuderevev\Calvera\Poller]
//   Workdir = "C:\WORK\POLLER\"
//   = "the unnamed value"
//
// A value is what stands between the first and the last quotation mark. Control characters and % are written as %0A.
// Lines that are neither a key nor a value stay, but for the blanks at their ends. An editor may have put a byte-order
// mark in front of the first one.

namespace platform {

namespace {

constexpr std::string_view machine = "HKEY_LOCAL_MACHINE\\";
constexpr std::size_t longest_value = 255;
constexpr std::string_view blanks = " \t\r", byte_order_mark = "\xEF\xBB\xBF";

using Lines = std::vector<std::string>;

std::string registry_path() {
  return root_folder() + "/registry.txt";
}

std::string clean_key(std::string_view key) {
  key = without_padding(key);
  while (key.ends_with('\\')) key.remove_suffix(1);
  return std::string(key);
}

std::string clean_value_name(std::string_view name) {
  name = without_padding(name);
  return same_name(name, "default") ? "" : std::string(name);
}

/// The lines of the registry file; none before the first value was written. False when they are there and can't be
/// read: whoever wrote the file anew then would lose them.
bool read_lines(Lines& lines) {
  std::ifstream file(registry_path());
  std::error_code unknown;
  if (!file.is_open()) return !std::filesystem::exists(std::filesystem::symlink_status(registry_path(), unknown));
  for (std::string line; std::getline(file, line);) {
    if (lines.empty() && line.starts_with(byte_order_mark)) line.erase(0, byte_order_mark.size());
    lines.emplace_back(base::trimmed(line, blanks));
  }
  return !file.bad();
}

Status write_lines(const Lines& lines) {
  std::string content;
  for (const auto& line : lines) content += line + "\n";
  return replace_file(registry_path(), content) == 0 ? 0 : 2;
}

std::string encoded(std::string_view value) {
  constexpr const char* digits = "0123456789ABCDEF";
  std::string text;
  for (const unsigned char c : value) {
    if (c >= 32 && c != '%') {
      text += char(c);
    } else {
      text += {'%', digits[c >> 4], digits[c & 15]};
    }
  }
  return text;
}

std::string decoded(std::string_view text) {
  const auto digit = [&](std::size_t at) {
    return at < text.size() ? std::string_view("0123456789ABCDEF").find(text[at]) : std::string_view::npos;
  };
  std::string value;
  for (std::size_t i = 0; i < text.size(); ++i) {
    const auto high = digit(i + 1), low = digit(i + 2);
    if (text[i] == '%' && high != std::string_view::npos && low != std::string_view::npos) {
      value += char(high * 16 + low);
      i += 2;
    } else {
      value += text[i];  // somebody's own hand may write a lone %
    }
  }
  return value;
}

/// Index of the key's line, or -1.
int find_key(const Lines& lines, std::string_view key) {
  for (std::size_t i = 0; i < lines.size(); ++i) {
    const std::string_view line = lines[i];
    if (line.starts_with('[') && line.ends_with(']') && same_name(line.substr(1, line.size() - 2), key)) return int(i);
  }
  return -1;
}

/// A key also exists without a line of its own when a key below it has one.
bool has_sub_key(const Lines& lines, const std::string& key) {
  const std::string start = "[" + key + "\\";
  for (const std::string_view line : lines) {
    if (same_name(line.substr(0, start.size()), start)) return true;
  }
  return false;
}

/// Index of the new line.
int add_key(Lines& lines, const std::string& key) {
  if (!lines.empty()) lines.push_back("");
  lines.push_back("[" + key + "]");
  return int(lines.size()) - 1;
}

/// Index of the value's line behind the line of its key; when there is none, `next` is where it belongs.
int find_value(const Lines& lines, int key_line, std::string_view name, int& next) {
  next = key_line + 1;
  for (int i = key_line + 1; i < int(lines.size()) && !lines[i].starts_with('['); ++i) {
    const auto equals = lines[i].find('=');
    if (equals == std::string::npos) continue;
    next = i + 1;
    if (same_name(base::trimmed(std::string_view(lines[i]).substr(0, equals), blanks), name)) return i;
  }
  return -1;
}

void put_value(Lines& lines, int key_line, const std::string& name, std::string_view value) {
  const auto line = name + (name.empty() ? "= \"" : " = \"") + encoded(without_padding(value)) + "\"";
  int next;
  if (const int at = find_value(lines, key_line, name, next); at >= 0) {
    lines[at] = line;
  } else {
    lines.insert(lines.begin() + next, line);
  }
}

/// A name with these characters could not be found again.
bool can_be_named(std::string_view key, std::string_view name) {
  const auto has_control = [](std::string_view text) {
    for (const unsigned char c : text) {
      if (c < 32) return true;
    }
    return false;
  };
  return !has_control(key) && !has_control(name) && name.find('=') == std::string_view::npos && !name.starts_with('[');
}

// The lock of this process: taken once, however many RegistryLocks live.
int lock_depth = 0;
int lock_file = -1;

}  // namespace

RegistryLock::RegistryLock() {
  if (lock_depth++ > 0) return;
  const auto root = root_folder();
  std::error_code ignored;
  std::filesystem::create_directories(root, ignored);
  const auto path = root + "/registry.lock";
  lock_file = open(path.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0666);
  if (lock_file < 0) lock_file = open(path.c_str(), O_RDONLY | O_CLOEXEC);  // another user's
  while (lock_file >= 0 && flock(lock_file, LOCK_EX) != 0 && errno == EINTR) {
  }
}

RegistryLock::~RegistryLock() {
  if (--lock_depth > 0 || lock_file < 0) return;
  close(lock_file);
  lock_file = -1;
}

Status read_registry(std::string_view key, std::string_view name, std::string& value) {
  value.clear();
  const RegistryLock lock;
  Lines lines;
  if (!read_lines(lines)) return 1;
  const auto path = std::string(machine) + clean_key(key);
  const int key_line = find_key(lines, path);
  if (key_line < 0) return has_sub_key(lines, path) ? 2 : 1;
  int next;
  const int at = find_value(lines, key_line, clean_value_name(name), next);
  if (at < 0) return 2;
  const std::string_view line = lines[at];
  const auto first = line.find('"', line.find('=')), last = line.rfind('"');
  if (first == std::string_view::npos || first == last) return 2;
  value = decoded(line.substr(first + 1, last - first - 1)).substr(0, longest_value);
  return 0;
}

Status write_registry(std::string_view key, std::string_view name, std::string_view value) {
  const RegistryLock lock;
  Lines lines;
  if (!read_lines(lines)) return 1;
  const auto path = std::string(machine) + clean_key(key);
  int key_line = find_key(lines, path);
  if (key_line < 0 && !has_sub_key(lines, path)) return 1;
  if (key_line < 0) key_line = add_key(lines, path);
  const auto value_name = clean_value_name(name);
  if (!can_be_named(key, value_name)) return 2;
  put_value(lines, key_line, value_name, value);
  return write_lines(lines);
}

Status IOsRegistryPut(std::string_view key, std::string_view name, std::string_view value) {
  const auto path = clean_key(key);
  const auto value_name = clean_value_name(name);
  if (!can_be_named(path, value_name) || path.empty()) return 2;
  const RegistryLock lock;
  Lines lines;
  if (!read_lines(lines)) return 2;
  int key_line = find_key(lines, path);
  if (key_line < 0) key_line = add_key(lines, path);
  put_value(lines, key_line, value_name, value);
  return write_lines(lines);
}

}  // namespace platform
