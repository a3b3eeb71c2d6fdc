#pragma once

namespace poller {

/// Shows what the program is for, its command-line options and its version, until the box is closed.
void show_about_box();
constexpr auto QH1711 = show_about_box;

}  // namespace poller
