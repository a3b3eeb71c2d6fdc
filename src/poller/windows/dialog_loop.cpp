/*
 * Waits for messages on behalf of an open dialog: it answers redraws itself, writes the alive file
 * when its timer fires, and hands other messages to the dialog, with those that end the program
 * turned into a plain `close`.
 */
#include "poller/windows/dialog_loop.h"

#include "poller/server/alive_file.h"
#include "poller/windows/logo.h"
#include "poller/windows/status_window.h"
#include "poller/windows/window_geometry.h"

namespace poller {

namespace {

bool ends_program(const platform::Message& message) {
  // Closing a child window doesn't end the program; only window 0 counts.
  if (message.kind == platform::MessageKind::close) return message.window == 0;
  return message.kind == platform::MessageKind::button && message.window == status_dialog &&
         message.value == status_field::stop_button;
}

}  // namespace

platform::Message wait_in_dialog() {
  for (;;) {
    const auto message = platform::wait_for_message();
    if (ends_program(message)) {
      platform::post_message(message);
      // Returns at once, as another wait here could fetch the message just put back.
      return {.kind = platform::MessageKind::close};
    }
    // A server that says nothing for two minutes loses its number to the next one.
    if (message.kind == platform::MessageKind::timer && message.value == alive_timer) write_alive_file();
    const bool redraws =
        message.kind == platform::MessageKind::exposed || message.kind == platform::MessageKind::resized;
    if (!redraws) return message;
    remember_window(WindowChoice::slot, 0);
    draw_logo();
  }
}

}  // namespace poller
