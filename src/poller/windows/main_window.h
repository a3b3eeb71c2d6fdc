#pragma once
#include <string_view>

#include "base/types.h"

// The program's main window, opened under its title at the place that it had in the last run.

namespace poller {

/// Number of this edition of the program.
constexpr std::string_view program_edition = "1.40";

enum class ShowMode : Int { by_dialog = 2, without_frame = 3, hidden = 4 };

/// Sets up windows and, for a start mode below 3, the data folder, and opens the main window. `by_dialog` gives it the
/// size of `dialog`; `hidden` keeps all windows in memory, also where a display is there.
void open_main_window(Int start_mode, Int title_variant, ShowMode show_mode, Int menu, Int dialog);
constexpr auto QH1507 = open_main_window;

/// Title of the main window: program name and edition, and up to variant 1 the product's name in front.
Text<80> compose_window_title(Int variant);
constexpr auto QH0757 = compose_window_title;

}  // namespace poller
