/*
 * Loads whole files into memory and cuts text fields out of packed records.
 */
#include "hxplate/types/packed_file.h"

#include "base/types.h"
#include "base/whole_file.h"
#include "platform/paths.h"

namespace hxplate {

std::optional<std::string> read_file(std::string_view path) {
  return base::read_whole_file(platform::host_path(path));
}

std::optional<std::string> read_data_file(std::string_view place, std::string_view name) {
  constexpr std::string_view own_name = "Name:";
  // After "Name:" the rest of place is the complete path, and name is ignored.
  return place.starts_with(own_name) ? read_file(place.substr(own_name.size()))
                                     : read_file(std::string(place).append(name));
}

std::string_view PackedRecord::text(std::size_t offset, std::size_t width) const {
  const std::string_view field = bytes.substr(offset, width);
  // Without a NUL, find gives npos and the full width is kept.
  return without_padding(field.substr(0, field.find('\0')));
}

}  // namespace hxplate
