#pragma once
#include <FL/Fl_Double_Window.H>

#include <map>
#include <string>

#include "platform/kit_state.h"

// One dialog on the screen. Used by the desktop only.

namespace platform::desktop {

constexpr int label_size = 11;  // pixels of a font of 8 points

class DialogView {
 public:
  /// Builds the dialog inside `main` at x, y, or as a window of its own when `main` is null.
  DialogView(const DialogState& dialog, Fl_Window* main, int x, int y);
  ~DialogView();
  DialogView(const DialogView&) = delete;
  DialogView& operator=(const DialogView&) = delete;

  void refresh(const FieldState& field);
  void retitle(const std::string& title);
  void focus(Int field);

 private:
  void add_field(Int dialog, const FieldState& field, int x, int y);

  Fl_Group* group_;  // the dialog's own window, or its place in the main window
  std::map<Int, Fl_Widget*> widgets_;
};

/// Tells the event queue when the person has gone from one field to another.
void notice_left_field();

/// A label for the window library, which gives `@` a meaning of its own.
std::string plain_label(std::string_view text);

}  // namespace platform::desktop
