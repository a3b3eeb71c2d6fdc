#pragma once
#include <span>
#include <string_view>

#include "base/types.h"

// The main window, its child windows and the screen. With a display they are real; without one, or when the program is
// hidden, the same windows exist in memory only, nothing waits for a person, and callers notice no difference.

namespace platform {

/// Sets up the kit. `hidden` keeps everything in memory even when a display is there. May be called again: before the
/// first window opens the last call counts.
void initialise_windows(bool hidden);

/// Whether a person can see the windows.
bool windows_are_visible();

/// Options of a window: the sum of these.
enum WindowOption : Int {
  system_menu = 1,
  minimise_box = 2,
  maximise_box = 4,
  inside_main_window = 16,  // place and size in units, 0 to 9999 across the main window
  not_shown = 128,
  owned_by_main_window = 256,
};

struct WindowDescription {
  Int options = 0;
  Int x = -1, y = -1;         // pixels; below 0 the kit chooses
  Int width = 0, height = 0;  // pixels inside the frame; 0 or less: the kit chooses
  Int menu = 0;               // number given to register_menu, 0 = none
  Text<80> title = {};
};

/// One command of a menu bar. A blank `popup` puts it on the bar itself. `&` stands in front of the key letter.
struct MenuItem {
  Int command;
  const char* text;
  const char* popup = "";
};

/// Makes a menu known under its number. The items must live as long as the program.
void register_menu(Int number, std::span<const MenuItem> items);

/// Opens the main window, handle 0.
void WindowOpen(const WindowDescription& description);

/// Opens a child window and selects it. Answers its handle, 1 to 20, or 0 when all are in use.
Int WindowOpenChild(const WindowDescription& description);
void WindowCloseChild(Int handle);

/// Names the selected window.
void WindowTitle(std::string_view title);

/// Drawing, titles and information go to this window from now on; a handle without a window selects the main window.
void select_window(Int handle);

/// Closes the main window and everything in it.
void close_main_window();

enum class WindowInformation { width = 1, height = 2, x = 5, y = 6, client_x = 7, client_y = 8 };
/// Pixels; x and y of a window inside the main window are in units. What is read here and given to a new window
/// reproduces this one.
Int window_information(WindowInformation item);

enum class ScreenInformation { width = 1, height = 2 };
/// Pixels of one screen; 1920 x 1080 without a display.
Int screen_information(ScreenInformation item);

enum class Axis { width, height };
/// Units (0 to 9999 across the selected window) in pixels.
Int units_to_pixels(Int units, Axis axis);

/// Shows a text file, read-only, in the selected child window. 0 shown, 1 it cannot be read.
Status WEditFile(std::string_view file);

}  // namespace platform
