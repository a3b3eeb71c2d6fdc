#include "poller/dialogs/text_viewer.h"

#include <algorithm>

#include "platform/windows.h"
#include "poller/windows/child_windows.h"
#include "poller/windows/dialog_loop.h"
#include "poller/windows/window_geometry.h"

namespace poller {

void show_text_file(std::string_view title, std::string_view file) {
  constexpr Int slot = 19, background = 170;
  // Wide enough for the lines of a log, until somebody gives it another size; its frame must stay on the screen.
  auto& place = window_table.place[slot];
  if (place.width < 1) place = {820, 480, -1, -1};
  constexpr Int frame = 40;  // pixels
  place.width = std::min(place.width, platform::screen_information(platform::ScreenInformation::width) - frame);
  place.height = std::min(place.height, platform::screen_information(platform::ScreenInformation::height) - frame);
  const Int handle = open_child_window(slot, ChildWindowKind::owned, title, 0, background);
  if (handle == 0) return;
  if (platform::WEditFile(file) == 0) {
    while (wait_in_dialog().kind != platform::MessageKind::close) {
    }
  }
  close_windows(handle);
}

}  // namespace poller
