#pragma once
#include "base/types.h"
#include "platform/dialogs.h"

// Sizes and places of the program's windows. They are kept in a file of the data folder from one run to the next.

namespace poller {

/// Pixels; of a window inside the main window units, 0 to 9999 across it. -1 in x or y: no place is kept, less than 1
/// in width or height: no size.
struct WindowPlace {
  Int width = -1, height = -1, x = -1, y = -1;
};

constexpr Int window_slots = 20;

/// The windows and what the screen offers them. Slots and handles count from 1; -1 = none.
struct WindowTable {
  WindowPlace place[window_slots + 1];  // 0 = main window
  bool inside_main_window[window_slots + 1] = {};
  Int handle_of_slot[window_slots + 1];
  Int slot_of_handle[window_slots + 1];
  Int current_slot = 0;
  Int screen_width = 0, screen_height = 0;  // pixels of all screens side by side
  Int area_left = 0, area_top = 0;          // place of the main window's inner area on the screen
  Int area_width = 0, area_height = 0;
};
extern WindowTable window_table;

enum class WindowFileOperation : Int { read = 1, write = 2, create = 3 };

/// Reads or writes the places of all windows; `create` writes only when the file is missing. 0 done; 1 failed, and the
/// file, if there is one, is deleted.
Status exchange_window_file(WindowFileOperation operation);
constexpr auto QH1533 = exchange_window_file;

enum class WindowChoice : Int { slot = 1, handle = 2 };

/// Selects a window and notes its place and size. A number outside 1 to 20 means the main window; with it the area for
/// dialogs is noted too.
void remember_window(WindowChoice choice, Int number);
constexpr auto QH1347 = remember_window;

/// Notes the size of the screens.
void remember_screen();

/// Where a window of this size belongs in the main window's area, in pixels of the screen. Code 1 centre, 2 right, 3
/// left, 4 top, 5 bottom, 6 to 9 the corners top right, bottom right, top left, bottom left. From 11 on the same with
/// the size in units: it comes back in pixels, and x and y in 10000 parts of the area.
void place_window(Int code, Int& width, Int& height, Int& x, Int& y);
constexpr auto QH1367 = place_window;

/// Shows the selected dialog in the middle of the main window.
void show_centred(platform::ShowKind kind, Int field = -1);

}  // namespace poller
