#pragma once
#include <cstring>
#include <optional>
#include <string>
#include <string_view>

namespace hxplate {

/// All bytes of a file; none when there is no such file or it cannot be read.
std::optional<std::string> read_file(std::string_view path);

/// The bytes of the data file `name`. `place` is the folder with its closing separator, or "Name:" and the whole path
/// of another file.
std::optional<std::string> read_data_file(std::string_view place, std::string_view name);

/// Reads the fields of a packed record. The caller sees to it that they lie inside.
struct PackedRecord {
  std::string_view bytes;

  template <class Value>
  Value at(std::size_t offset) const {
    Value value;
    std::memcpy(&value, bytes.data() + offset, sizeof value);
    return value;
  }
  int integer(std::size_t offset) const { return at<short>(offset); }
  float real(std::size_t offset) const { return at<float>(offset); }

  /// Up to its first NUL, without trailing blanks.
  std::string_view text(std::size_t offset, std::size_t width) const;
};

}  // namespace hxplate
