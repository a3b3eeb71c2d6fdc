#pragma once
#include <optional>
#include <string>

namespace base {

/// The bytes of the file at `path`, a path of this machine; nothing when it is no plain file or can't be opened. What
/// can't be read counts as a file that is cut off.
std::optional<std::string> read_whole_file(const std::string& path);

}  // namespace base
