/*
 * Takes waiting messages between two steps of a running request and tells it whether to go on. A
 * message that ends the program is remembered and posted as a close when the object is destroyed,
 * since reading took it off the queue.
 */
#include "requests/request_messages.h"

#include "records/progress.h"

namespace requests {

namespace {

constexpr Int break_button = 3;  // ends the request only

/// Whether the message ends the program, and so the request that it runs.
bool ends_program(const platform::Message& message) {
  constexpr Int cancel_button = 2, stop_button = 1001;  // of the status window
  return message.kind == platform::MessageKind::close ||
         (message.kind == platform::MessageKind::button &&
          (message.value == cancel_button || message.value == stop_button));
}

}  // namespace

RequestMessages::~RequestMessages() {
  if (close_requested_) platform::post_message({.kind = platform::MessageKind::close});
}

bool RequestMessages::stop_requested() {
  while (true) {
    const auto message = platform::peek_message();
    // The flag stays set, so later calls return true again whatever message they take.
    close_requested_ = close_requested_ || ends_program(message);
    if (close_requested_) return true;
    switch (message.kind) {
      case platform::MessageKind::none:
        return false;
      case platform::MessageKind::button:
        // Leaves `close_requested_` unset, so the program goes on after the request.
        if (message.value == break_button) return true;
        break;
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
  // Text beyond 64 characters is cut off.
  platform::WDialogPutString(field, text.substr(0, 64));
}

}  // namespace requests
