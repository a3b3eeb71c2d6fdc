#pragma once

// On a full disk files are cut off, and whoever reads them later takes a part for the whole.

namespace platform {

/// Looks whether the disk of the current folder is full. Called where another program has been asked by a file.
void watch_disk_room();

/// To be told that something written did not reach its file.
void note_lost_write();

/// Whether since the last call the disk was seen full, or a channel has lost what was written to it.
bool disk_was_full();

}  // namespace platform
