/*
 * Keeps the state of the main window, handle 0, and of its child windows in kit(), with or without
 * a display, and passes opening, closing and refreshing to the desktop only for windows that are
 * shown. initialise_windows settles whether there is a display and must run before the first
 * window opens. WindowOpen and WindowOpenChild fill a slot and select it; the title, geometry and
 * file functions then act on the selected window. Sizes inside the main window are stored in units
 * and turned into pixels when asked for.
 */
#include "platform/windows.h"

#include <stdio.h>
#include <unistd.h>

#include <algorithm>

#include "platform/desktop.h"
#include "platform/events.h"
#include "platform/kit_state.h"
#include "platform/paths.h"
#include "platform/programs.h"

namespace platform {

namespace {

// Without a display, and for a window that leaves its size to the kit.
constexpr Int usual_screen[2] = {1920, 1080};
constexpr Int usual_window[2] = {640, 480};
// Units count from 0 to this number across the main window, whatever its size in pixels.
constexpr Int last_unit = 9999;

// A static inside the function exists from the first call on, so menus may be registered even
// while other globals are still being set up.
std::map<Int, std::span<const MenuItem>>& menus() {
  static std::map<Int, std::span<const MenuItem>> known;
  return known;
}

bool is_shown(const WindowState& window) {
  return kit().visible && !(window.description.options & not_shown);
}

void open_window(Int handle, const WindowDescription& description) {
  auto& window = kit().windows[handle];
  // The whole slot is replaced, so that no drawing or viewed file of an earlier window with this
  // handle stays.
  window = {.open = true, .description = description, .drawing = {}, .viewed_file = {}};
  auto& placed = window.description;
  const bool in_units = placed.options & inside_main_window;
  // `placed` refers to the stored description, so the defaults are kept. In units the default is
  // 9999 / 2 = 4999, about half the main window.
  if (placed.width <= 0) placed.width = in_units ? last_unit / 2 : usual_window[0];
  if (placed.height <= 0) placed.height = in_units ? last_unit / 2 : usual_window[1];
  kit().selected_window = handle;
  if (is_shown(window)) {
    desktop::open_window(handle);
  } else {
    // A window that is not shown gets 0 for a negative position; for a shown one the desktop
    // receives it unchanged.
    placed.x = std::max(placed.x, 0);
    placed.y = std::max(placed.y, 0);
  }
}

void close_window(Int handle) {
  auto& window = kit().windows[handle];
  if (!window.open) return;
  // Must come before the slot is emptied, since is_shown reads the window's options.
  if (is_shown(window)) desktop::close_window(handle);
  window = {};
  // The selection falls back to the main window, so it does not stay on a closed child.
  if (kit().selected_window == handle) kit().selected_window = 0;
}

Int pixels_of(Int units, Int whole) {
  // The last unit falls on the last pixel: with 640 pixels, 9999 gives 639 and 4999 gives 319. The
  // product is formed in long long and the fraction is cut off.
  return Int((whole - 1) * static_cast<long long>(units) / last_unit);
}

/// Size inside the frame in pixels.
Int size_of(const WindowState& window, Axis axis) {
  const auto& placed = window.description;
  const Int size = axis == Axis::width ? placed.width : placed.height;
  if (!(placed.options & inside_main_window)) return size;
  // Takes the main window's size in pixels as the whole. Window 0 must therefore not have
  // inside_main_window itself, or this call would not end.
  return pixels_of(size, size_of(kit().windows[0], axis));
}

}  // namespace

KitState& kit() {
  static KitState state;
  return state;
}

std::span<const MenuItem> find_menu(Int number) {
  const auto found = menus().find(number);
  return found == menus().end() ? std::span<const MenuItem>() : found->second;
}

void initialise_windows(bool hidden) {
  while_waiting = wait_milliseconds;  // the windows stay alive while another program works
  const auto is_open = [](const WindowState& window) { return window.open; };
  // With a window open, `visible` must stay as it is: close_window relies on it to know whether
  // the desktop has the window too.
  if (std::any_of(std::begin(kit().windows), std::end(kit().windows), is_open)) return;
  // When hidden, no connection is tried at all.
  kit().visible = !hidden && desktop::connect();
}

bool windows_are_visible() {
  return kit().visible;
}

void register_menu(Int number, std::span<const MenuItem> items) {
  // Only the span is stored, so the items must live as long as the menu is used. A second call
  // with the same number replaces the first.
  menus()[number] = items;
}

void WindowOpen(const WindowDescription& description) {
  // Takes the children inside the old main window with it; other children stay open.
  close_main_window();
  open_window(0, description);
}

Int WindowOpenChild(const WindowDescription& description) {
  // The lowest free handle is given out, so one that was closed is used again. 0 means that all
  // are taken.
  for (Int handle = 1; handle <= most_child_windows; ++handle) {
    if (kit().windows[handle].open) continue;
    open_window(handle, description);
    return handle;
  }
  return 0;
}

void WindowCloseChild(Int handle) {
  // Handle 0 is left out: the main window closes through close_main_window, which also sees to its
  // children.
  if (handle >= 1 && handle <= most_child_windows) close_window(handle);
}

void WindowTitle(std::string_view title) {
  kit().window().description.title = title;
  if (is_shown(kit().window())) desktop::refresh_window(kit().selected_window);
}

void select_window(Int handle) {
  const bool exists = handle >= 0 && handle <= most_child_windows && kit().windows[handle].open;
  // An unknown or closed handle selects the main window.
  kit().selected_window = exists ? handle : 0;
}

void close_main_window() {
  // Children go first, as their sizes are worked out from window 0.
  for (Int handle = 1; handle <= most_child_windows; ++handle) {
    if (kit().windows[handle].description.options & inside_main_window) close_window(handle);
  }
  close_window(0);
}

Int window_information(WindowInformation item) {
  const auto& window = kit().window();
  if (!window.open) return 0;
  // `window` refers into kit(), so whatever read_geometry changes there is seen by the switch
  // below.
  if (is_shown(window)) desktop::read_geometry(kit().selected_window);
  switch (item) {
    case WindowInformation::width:
      return size_of(window, Axis::width);
    case WindowInformation::height:
      return size_of(window, Axis::height);
    case WindowInformation::x:
    case WindowInformation::client_x:
      return window.description.x;
    case WindowInformation::y:
      return window.description.y;
    case WindowInformation::client_y:
      // The inner area starts below the menu bar. A menu number that was never registered, or has
      // no items, adds nothing.
      return window.description.y + (find_menu(window.description.menu).empty() ? 0 : menu_bar_height);
  }
  return 0;
}

Int screen_information(ScreenInformation item) {
  // These sizes are the answer when there is no display.
  Int size[2] = {usual_screen[0], usual_screen[1]};
  if (kit().visible) desktop::find_screen_size(size[0], size[1]);
  return size[item == ScreenInformation::width ? 0 : 1];
}

Int units_to_pixels(Int units, Axis axis) {
  if (is_shown(kit().window())) desktop::read_geometry(kit().selected_window);
  // Here the whole is the selected window, not the main one; for a child measured in units,
  // size_of first finds its own pixels.
  return pixels_of(units, size_of(kit().window(), axis));
}

Status WEditFile(std::string_view file) {
  const auto path = host_path(file);
  // Checked before anything is stored, so a file that can't be read leaves the one viewed so far.
  if (path.empty() || access(path.c_str(), R_OK) != 0) return 1;
  kit().window().viewed_file = path;
  if (is_shown(kit().window())) desktop::refresh_window(kit().selected_window);
  return 0;
}

}  // namespace platform
