#pragma once
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "platform/dialogs.h"
#include "platform/drawing.h"
#include "platform/events.h"
#include "platform/windows.h"

// The windows and dialogs as they are, whether somebody sees them or not. Used inside this folder only: the operations
// change this state, and the desktop shows it.

namespace platform {

struct FieldState {
  const FieldDescription* description = nullptr;
  std::string text;       // of a check box "1" or "0"
  std::string last_text;  // of a number: what stood there before somebody typed
  bool enabled = true;
  std::vector<std::string> entries;                  // of a menu field
  Int choice = 0;                                    // chosen entry, from 1
  Int lowest = 0, highest = 100, position = 0;       // of a progress bar
  std::map<std::pair<Int, Int>, std::string> cells;  // of a grid, by row and column; row 0 holds the labels
};

struct DialogState {
  const DialogDescription* description = nullptr;
  std::string title;
  std::vector<FieldState> fields;
  bool shown = false;
  ShowKind kind = ShowKind::modeless;
  Int x = 0, y = 0;  // screen, pixels

  Int number() const { return description->number; }
  bool inside_main_window() const { return !description->caption || !*description->caption; }
  FieldState* find(Int field);
};

/// A line or area in fractions of the window, y upwards.
struct Shape {
  std::vector<Point> points;
  Int colour = 0;
  bool filled = false;
};

struct WindowState {
  bool open = false;
  WindowDescription description;
  std::vector<Shape> drawing;
  std::string viewed_file;  // path on this machine
};

constexpr Int most_child_windows = 20;

struct KitState {
  bool visible = false;                      // a display is connected
  Int letter_width = 7, letter_height = 13;  // pixels of the dialogs' font, which their units are made of
  WindowState windows[most_child_windows + 1];
  Int selected_window = 0;
  std::map<Int, DialogState> dialogs;  // the loaded ones
  Int selected_dialog = 0;

  WindowState& window() { return windows[selected_window]; }
  DialogState* dialog();
  /// The field of the selected dialog, or nothing.
  FieldState* field(Int number);
};

KitState& kit();

/// Whether the program has been asked to end and the message that tells so still waits.
bool end_was_requested();

/// What was done in a dialog that is gone must not be taken for something in another one.
void drop_messages_of(Int dialog);

std::span<const MenuItem> find_menu(Int number);

/// Puts a typed number into the range and form of its field. What is no number gives way to the one before.
void settle_field(FieldState& field);

/// Dialog units in pixels.
inline Int pixels_across(Int units) {
  return units * kit().letter_width / 4;
}
inline Int pixels_down(Int units) {
  return units * kit().letter_height / 8;
}

/// Height of a menu bar. It lies above the drawing area and does not count in a window's height.
constexpr Int menu_bar_height = 25;

/// Red, green and blue of a colour number.
void find_palette_colour(Int colour, unsigned char (&rgb)[3]);

}  // namespace platform
