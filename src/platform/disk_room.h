#pragma once

// On a full disk files are cut off, and whoever reads them later takes a part for the whole. It is the same with files
// of the current folder that somebody deletes meanwhile: they count as lost on a full disk.

namespace platform {

/// Looks whether the disk of the current folder is full. Called where another program has been asked by a file.
void watch_disk_room();

/// To be told that something written did not reach its file.
void note_lost_write();

/// Whether since the last call the disk was seen full, a channel has lost what was written to it, or somebody has
/// deleted files. To see that, it leaves a small file in the current folder.
bool disk_was_full();

/// Whether somebody has deleted files since the last `disk_was_full`.
bool files_were_deleted();

}  // namespace platform
