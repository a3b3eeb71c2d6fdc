/*
 * Works off the waiting platform messages when asked, tells whether the request has to stop, and
 * writes text into a dialog field. A wish to close is only noted in `close_requested_`; the
 * destructor posts it again, so that it reaches whoever reads messages after the request.
 */
#include "unit/request_messages.h"

#include "records/progress.h"

namespace unit {

namespace {
constexpr Int abort_button = 3;          // ends the request
constexpr Int end_server_button = 1001;  // of the status window: ends the program too
}  // namespace

RequestMessages::~RequestMessages() {
  if (close_requested_) platform::post_message({.kind = platform::MessageKind::close});
}

bool RequestMessages::stop_requested() {
  while (true) {
    const auto message = platform::peek_message();
    switch (message.kind) {
      case platform::MessageKind::none:
        return false;
      case platform::MessageKind::button:
        // `|=` keeps an earlier wish to close. Button 1001 stops and closes, button 3 only stops.
        close_requested_ |= message.value == end_server_button;
        if (close_requested_ || message.value == abort_button) return true;
        break;
      case platform::MessageKind::close:
        close_requested_ = true;
        return true;
      case platform::MessageKind::exposed:
      case platform::MessageKind::resized:
        if (records::redraw_windows) records::redraw_windows();
        break;
      default:
        break;
    }
  }
}

void ActionField::show(std::string_view text) const {
  if (dialog == 0) return;
  platform::WDialogSelect(dialog);
  platform::WDialogPutString(field, text.substr(0, 64));
}

}  // namespace unit
