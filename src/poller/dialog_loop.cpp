/*
 * Waits for messages on behalf of an open dialog, deals with redrawing itself, and turns a request
 * to end the program into a plain close.
 */
#include "poller/dialog_loop.h"

#include "poller/logo.h"
#include "poller/status_window.h"
#include "poller/window_geometry.h"

namespace poller {

namespace {

bool ends_program(const platform::Message& message) {
  if (message.kind == platform::MessageKind::close) return message.window == 0;
  return message.kind == platform::MessageKind::button && message.window == status_dialog &&
         message.value == status_field::stop_button;
}

}  // namespace

platform::Message wait_in_dialog() {
  for (;;) {
    const auto message = platform::wait_for_message();
    if (ends_program(message)) {
      // Put back in the queue so that the next wait, after this dialog has gone, meets the request
      // again; nested dialogs thus close one after the other.
      platform::post_message(message);
      return {.kind = platform::MessageKind::close};
    }
    const bool redraws =
        message.kind == platform::MessageKind::exposed || message.kind == platform::MessageKind::resized;
    if (!redraws) return message;
    remember_window(WindowChoice::slot, 0);
    draw_logo();
  }
}

}  // namespace poller
