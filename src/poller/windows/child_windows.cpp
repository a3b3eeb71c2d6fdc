/*
 * Opens, reuses and closes child windows by slot, while the platform knows them by handle.
 * `window_table` links the two in both directions and holds the kept places. A new window takes
 * its place from its kind first, then from what is kept for the slot; an open one is only selected
 * and given its title. Both ways end in clearing it and remembering the slot. Closing remembers a
 * window before it goes, and closing all of them also writes the places to the file.
 */
#include "poller/windows/child_windows.h"

#include <algorithm>

#include "platform/drawing.h"
#include "platform/windows.h"
#include "poller/windows/window_geometry.h"

namespace poller {

namespace {

using platform::WindowDescription;

// Outlives the call: what neither the kind nor the kept place sets is taken over from the window
// opened before.
WindowDescription last_description;

/// Where a window of this kind opens when nothing is kept for its slot. Other kinds open like the last one.
void place_by_kind(ChildWindowKind kind, WindowDescription& description) {
  constexpr Int with_frame = platform::system_menu + platform::minimise_box + platform::maximise_box;
  if (kind == ChildWindowKind::inside) {
    description.options = platform::inside_main_window + platform::system_menu;
    description.width = description.height = 5000;
    description.x = description.y = 2500;
    return;
  }
  if (kind < ChildWindowKind::independent || kind > ChildWindowKind::square) return;
  const auto& table = window_table;
  description.options = kind == ChildWindowKind::independent ? with_frame : with_frame + platform::owned_by_main_window;
  description.width = table.area_width / 2;
  description.height = kind == ChildWindowKind::square ? description.width : table.area_height / 2;
  // Centres it: an area 1600 wide from 0 gives width 800 and x 400, with 400 left on the right.
  description.x = table.area_left + description.width / 2;
  description.y = table.area_top + description.height / 2;
}

// Each value counts by itself: a size below 1 or a negative position means nothing is kept, and
// the one set by kind stays. For a square the width decides, so a kept 600 by 400 opens as 600 by
// 600.
void restore_place(const WindowPlace& kept, bool square, WindowDescription& description) {
  if (kept.width >= 1) description.width = kept.width;
  if (kept.height >= 1) description.height = kept.height;
  if (square) description.height = description.width;
  if (kept.x >= 0) description.x = kept.x;
  if (kept.y >= 0) description.y = kept.y;
}

// With units from 0 to 1 the rectangle covers the area whatever its size. These units, the colour
// and the solid fill stay set afterwards.
void clear_window(Int colour) {
  platform::IGrColourN(colour);
  platform::select_fill(platform::Fill::solid);
  platform::IGrUnits(0, 0, 1, 1);
  platform::IGrRectangle(0, 0, 1, 1);
}

}  // namespace

Int open_child_window(Int slot, ChildWindowKind kind, std::string_view title, Int menu, Int colour) {
  if (slot < 1 || slot > window_slots) return 0;
  const bool square = kind == ChildWindowKind::square;
  // A closed slot holds -1, which counts as no window here.
  Int handle = std::max(window_table.handle_of_slot[slot], 0);
  if (handle > 0 && square && last_description.width != last_description.height) {
    platform::WindowCloseChild(handle);
    handle = 0;
  }
  if (handle > 0) {
    platform::select_window(handle);
    platform::WindowTitle(title);
  } else {
    auto& description = last_description;
    place_by_kind(kind, description);
    description.title = title;
    description.menu = std::max(menu, 0);
    restore_place(window_table.place[slot], square, description);
    handle = platform::WindowOpenChild(description);
    if (handle == 0) return 0;
    // Read from the options, not the kind, since an unknown kind takes over the last options.
    window_table.inside_main_window[slot] = (description.options & platform::inside_main_window) != 0;
  }
  clear_window(colour);
  window_table.handle_of_slot[slot] = handle;
  window_table.slot_of_handle[handle] = slot;
  remember_window(WindowChoice::slot, slot);
  return handle;
}

void close_windows(Int handle) {
  auto& table = window_table;
  if (handle >= 1 && handle <= window_slots) {
    const Int slot = table.slot_of_handle[handle];
    if (slot >= 1) {
      // Done while the window is open and its slot still has the handle.
      remember_window(WindowChoice::slot, slot);
      table.handle_of_slot[slot] = -1;
    }
    platform::WindowCloseChild(handle);
    table.slot_of_handle[handle] = -1;
    return;
  }
  for (Int open = 1; open <= window_slots; ++open) {
    // Goes one level deep: `open` is within 1 to 20, so the call takes the branch above.
    if (table.slot_of_handle[open] > 0) close_windows(open);
  }
  remember_window(WindowChoice::slot, 0);
  // Comes after every open slot and slot 0 are remembered, so that the file has them all.
  exchange_window_file(WindowFileOperation::write);
  platform::select_window(0);
  platform::close_main_window();
}

}  // namespace poller
