#pragma once
#include <string_view>

#include "base/types.h"

// The one queue of everything that happens: buttons, menu commands, fields left, timers. The same loop serves a program
// with windows and a hidden one.

namespace platform {

enum class MessageKind : Int {
  none = -1,
  menu = 2,
  button = 3,
  exposed = 7,
  resized = 8,
  close = 9,
  field_left = 10,
  timer = 13,
  peer_data = 20,  // another program sent something, see peers.h
};

struct Message {
  MessageKind kind = MessageKind::none;
  Int window = 0;         // number of the dialog, handle of the child window, or 0 for the main window
  Int value = 0;          // menu command, button, timer number, kind of peer data, or the field left; button 2 = cancel
  Int field_entered = 0;  // the field entered when another was left; a click on a check box names it in both
};

/// Waits for the next message. Where no person can answer (no display) a dialog or viewer that is shown for an answer
/// is cancelled: button 2, then a close request. A close request also comes when no timer runs and nothing can ever
/// arrive.
Message wait_for_message();

/// The next message that waits already, or one of kind `none`. Never waits; keeps the windows alive.
Message peek_message();

/// Switches a kind of message on or off. At the start all are on but `timer` and `field_left`.
void enable_message(MessageKind kind, bool on);

/// A timer message after `milliseconds`, again and again when `repeat`. The same number starts anew; less than 1 ms
/// cancels it. Ticks that fall into a long step arrive as one.
void start_timer(Int milliseconds, Int number, bool repeat = true);

/// Waits while the windows stay alive; messages stay in the queue.
void wait_milliseconds(Int milliseconds);

/// From now on a request of the machine to end the program (SIGTERM, SIGINT, SIGHUP) arrives as a close request for the
/// main window, so that the program ends in its own order.
void take_end_requests();

/// Drops all messages and timers.
void clear_events();

// What a person would do, for programs that drive a window themselves and for tests. Each waits for its turn in the
// queue and then acts on the dialog selected at that time.

void press_button(Int field);
void choose_command(Int command);
/// Types `text` into a field (check box: "1" or "0", menu: the position) and leaves it.
void fill_field(Int field, std::string_view text);
void post_message(const Message& message);

}  // namespace platform
