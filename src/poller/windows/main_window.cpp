/*
 * Opens the main window at its kept place and composes its title. The window file is read into
 * window_table first, because position and size come from there, and the screen is measured before
 * the kept place is checked against it. Once the window is open, its actual place is noted back in
 * the table.
 */
#include "poller/windows/main_window.h"

#include <algorithm>
#include <string>

#include "platform/dialogs.h"
#include "platform/windows.h"
#include "poller/windows/window_geometry.h"
#include "records/data_folder.h"
#include "records/poller_state.h"

namespace poller {

namespace {

constexpr Int usual_options = platform::system_menu + platform::minimise_box + platform::maximise_box;
constexpr Int least_visible = 100;  // pixels of a window that must lie on the screen

Int options_of(ShowMode mode) {
  if (mode == ShowMode::hidden) return usual_options + platform::not_shown;
  return mode == ShowMode::without_frame ? usual_options + 32 : usual_options;
}

/// Makes the window as large as a dialog.
void take_size(Int dialog, platform::WindowDescription& window) {
  // A dialog that can't be loaded leaves the size from the table as it is. It is loaded just to be
  // measured, so it goes again at once.
  if (platform::WDialogLoad(dialog) != 0) return;
  window.width = platform::dialog_information(platform::DialogInformation::width);
  window.height = platform::dialog_information(platform::DialogInformation::height);
  platform::WDialogUnload();
}

}  // namespace

void open_main_window(Int start_mode, Int title_variant, ShowMode show_mode, Int menu, Int dialog) {
  if (start_mode < 3) records::settle_data_folder();
  const bool file_read = exchange_window_file(WindowFileOperation::read) == 0;
  platform::initialise_windows(show_mode == ShowMode::hidden);

  platform::select_window(0);
  remember_screen();
  const auto& kept = window_table.place[0];
  platform::WindowDescription window;
  window.options = options_of(show_mode);
  window.menu = menu;
  window.title = compose_window_title(title_variant);
  // On a screen 1920 wide a kept x of 1820 stays, while 1821 becomes -1, no place.
  window.x = kept.x > window_table.screen_width - least_visible ? -1 : kept.x;
  window.y = kept.y > window_table.screen_height - least_visible ? -1 : kept.y;
  window.width = std::min(kept.width, window_table.screen_width);
  window.height = std::min(kept.height, window_table.screen_height);
  if (show_mode == ShowMode::by_dialog) take_size(dialog, window);
  platform::WindowOpen(window);

  // Has to come before the create below, which writes what the table holds. A failed read has left
  // no file behind.
  remember_window(WindowChoice::handle, 0);
  if (!file_read) exchange_window_file(WindowFileOperation::create);
}

Text<80> compose_window_title(Int variant) {
  const std::string product = variant <= 1 ? "Norvale Calvera Program " : "";
  return product + records::poller_state.program_name.str() + " - version " + std::string(program_edition);
}

}  // namespace poller
