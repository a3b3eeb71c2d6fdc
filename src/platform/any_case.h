#pragma once
#include <string>
#include <string_view>

// How names of files are compared and which names the system can write at all. Used inside this folder only.

namespace platform {

/// Whether two names of files are the same whatever their case.
bool same_name(std::string_view a, std::string_view b);

/// Whether a file of this name could exist on a drive. Others are invisible to searches: a `*` in the name of a
/// client's file would otherwise delete its neighbours.
bool name_is_writable(std::string_view name);

/// The name in the folder `host` that equals `name` whatever its case, the exact one first; `name` itself when there is
/// none.
std::string name_in_folder(const std::string& host, std::string_view name);

}  // namespace platform
