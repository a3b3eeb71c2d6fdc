#pragma once
#include <string>
#include <string_view>

#include "base/types.h"

// Finding, writing, deleting, copying and renaming files. Names are the system's own (see paths.h); their trailing
// blanks don't count. Every failure comes back as a status, nothing is shown.

namespace platform {

/// Attribute word of a file: the sum of these.
enum FileAttribute : Int { read_only = 1, hidden = 2, system_file = 4, folder = 16, archive = 32 };

struct FoundFile {
  std::string name;  // with its folder in front
  Int attributes = 0;
  Int size = 0;   // bytes
  Text<10> date;  // last change, yyyy/mm/dd
  Text<8> time;   // hh.mm.ss
};

/// Finds the first (mode 1) or next (mode 2) file or folder whose name fits `pattern` with its `*` and `?`, by name in
/// rising order. The process has one search: `delete_files`, `file_size`, `find_file_time` and every first search end
/// the one before. 0 found, 1 bad mode or blank pattern, 2 no current folder, 3 folder cannot be searched, 4 no
/// (further) match. The name is blank unless found.
Status search_files(Int mode, std::string_view pattern, FoundFile& found);
constexpr auto SEARCH = search_files;

/// Deletes every file that fits `pattern`, read-only ones too, and leaves folders. 0 also when nothing fits, 1 when the
/// search failed.
Status delete_files(std::string_view pattern);
constexpr auto FILEDEL = delete_files;

/// Copies a file over `target`. `*.*` in the target stands for the source's own name; `copied_to`, when given, receives
/// the full target. 0 copied, 1 the source names no file, 2 the copy failed and the old target is still there.
Status copy_file(std::string_view source, std::string_view target, std::string* copied_to = nullptr);
constexpr auto FCOPY = copy_file;

/// Moves or renames a file and never overwrites: of several processes that claim one file, one gets 0. 1 = failed, also
/// when the new name exists.
Status rename_file(std::string_view old_name, std::string_view new_name);
constexpr auto RENAME = rename_file;

/// Size in bytes of the first file that fits, or -999.
Int file_size(std::string_view pattern);
constexpr auto FSIZE = file_size;

/// Date (yyyy/mm/dd) and time (hh.mm.ss) of the last change of the first file that fits; blank when none does.
void find_file_time(std::string_view pattern, Text<10>& date, Text<8>& time);
constexpr auto FTIME = find_file_time;

/// Gives a file these attributes. Only read-only has an effect on this machine. 0 set, 3 failed.
Status set_file_attributes(Int attributes, std::string_view name);
constexpr auto FATRIB = set_file_attributes;

/// Operation 1 splits `byte` into its bits, flag 0 the lowest; any other operation packs the flags into it.
void convert_bits(Int operation, char& byte, Int (&flags)[8]);
constexpr auto BYTEBIT = convert_bits;

/// Whether a file (no folder) of this name exists. Does not touch a running search.
bool file_exists(std::string_view name);

/// Writes a whole file, over an older one: a question to another program, or an answer of its. 0 written, 1 not. One
/// that found no room counts as lost on a full disk (disk_room.h).
Status write_whole_file(std::string_view name, std::string_view text);

/// Deletes this one file; `*` and `?` stand for themselves. 0 also when it does not exist, 1 when it is still there.
Status delete_file(std::string_view name);

}  // namespace platform
