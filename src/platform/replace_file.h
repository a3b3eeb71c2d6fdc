#pragma once
#include <string>
#include <string_view>

#include "base/types.h"

// Opening files where others write too, and writing what must not be lost: beside the old file first, then in its
// place. Used inside this folder only; all names are paths of this machine.

namespace platform {

/// Where a link of another user is followed. It could lead to any file of this user.
enum class ForeignLinks {
  in_closed_folder,  // only the folder's owner may write there: /tmp is protected like this by the machine itself
  in_own_folder,     // and he is this user or the administrator
};

/// As `open`, but a link that another user has laid elsewhere is refused. Whatever may make a file, or extend it,
/// follows those `in_own_folder` only.
int open_trusted(const std::string& path, int flags, unsigned rights = 0,
                 ForeignLinks links = ForeignLinks::in_closed_folder);

/// A name beside `path` that no search of the system finds.
std::string name_beside(const std::string& path);

/// Writes all bytes. False when the disk refused some of them.
bool write_whole(int file, std::string_view bytes);

/// Replaces `path` as a whole or leaves it as it was. 0 replaced, 1 not.
Status replace_file(const std::string& path, std::string_view content);

/// Copies `source` beside `target`, with its time and rights. The name of the copy, or blank when it failed.
std::string copy_beside(const std::string& source, const std::string& target);

/// Renames without ever replacing a file, in one step that only one of several processes can win. Relative names start
/// at the open folder `folder`, or at the current one for AT_FDCWD.
bool rename_if_free(int folder, const std::string& old_name, const std::string& new_name);

/// The second half of a move whose file stands under both names by now. Of several processes, the one that can remove
/// the old name has moved it; the others leave nothing behind.
bool remove_old_name(int folder, const std::string& old_name, const std::string& new_name);

/// A file that outgrows the process's limit gives a write error from now on instead of ending the process.
void report_size_limit();

}  // namespace platform
