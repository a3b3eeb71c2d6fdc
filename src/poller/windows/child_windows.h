#pragma once
#include <string_view>

#include "base/types.h"

// Windows for drawings and texts beside the main window, in 20 slots that keep their places.

namespace poller {

enum class ChildWindowKind : Int {
  inside = 1,       // in the middle of the main window
  independent = 2,  // a window of its own
  owned = 3,        // stays in front of the main window
  square = 4,       // as `owned`, as high as it is wide
};

/// Opens the window of a slot, or selects it again, clears it to a palette colour and answers its handle. 0: no such
/// slot, or no window is left.
Int open_child_window(Int slot, ChildWindowKind kind, std::string_view title, Int menu, Int colour);
constexpr auto QH1535 = open_child_window;

/// Closes the child window with this handle. Any number outside 1 to 20 closes all windows, the main window last, and
/// keeps their places in the set-up file.
void close_windows(Int handle);
constexpr auto QH1536 = close_windows;

}  // namespace poller
