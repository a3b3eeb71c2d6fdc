#pragma once

namespace poller {

/// Shows what the program is for, its command-line options and its version, until the box is closed.
void QH1711();
constexpr auto show_about_box = QH1711;

}  // namespace poller
