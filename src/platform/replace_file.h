#pragma once
#include <string>
#include <string_view>

#include "base/types.h"

// Writing what must not be lost: beside the old file first, then in its place. Used inside this folder only; all names
// are paths of this machine.

namespace platform {

/// A name beside `path` that no search of the system finds.
std::string name_beside(const std::string& path);

/// Writes all bytes. False when the disk refused some of them.
bool write_whole(int file, std::string_view bytes);

/// Replaces `path` as a whole or leaves it as it was. 0 replaced, 1 not.
Status replace_file(const std::string& path, std::string_view content);

/// Copies `source` beside `target`, with its time and rights. The name of the copy, or blank when it failed.
std::string copy_beside(const std::string& source, const std::string& target);

/// A file that outgrows the process's limit gives a write error from now on instead of ending the process.
void report_size_limit();

}  // namespace platform
