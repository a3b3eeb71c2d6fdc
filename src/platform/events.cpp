#include "platform/events.h"

#include <poll.h>
#include <signal.h>

#include <algorithm>
#include <chrono>
#include <deque>
#include <map>
#include <set>
#include <string>

#include "platform/desktop.h"
#include "platform/kit_state.h"
#include "platform/peer_queue.h"

namespace platform {

namespace {

using Clock = std::chrono::steady_clock;

/// A message, or something that a program does in a person's place when its turn comes.
struct Event {
  Message message;
  bool on_selected_dialog = false;
  bool fills_field = false;
  std::string text = {};
};

struct Timer {
  Clock::time_point due;
  std::chrono::milliseconds interval;
  bool repeats;
};

std::deque<Event> queue;
std::map<Int, Timer> timers;
std::set<MessageKind> switched_off = {MessageKind::timer, MessageKind::field_left};

void fill(FieldState& field, const std::string& text) {
  if (field.description->kind == FieldKind::menu) {
    field.choice = std::atoi(text.c_str());
  } else {
    field.text = text;
    settle_field(field);
  }
  if (kit().visible) desktop::refresh_field(*kit().dialog(), field);
}

volatile sig_atomic_t end_requested = 0;

/// Keeps the windows alive for this time, or until something arrives.
void pause_for(Int milliseconds) {
  if (kit().visible) {
    desktop::handle_events(milliseconds);
  } else if (milliseconds > 0) {
    pollfd peers = {peer_socket(), POLLIN, 0};  // a handle of -1 is passed over
    poll(&peers, 1, milliseconds);
  }
}

/// The next message that somebody wants, or one of kind `none`.
Message take_message() {
  take_in_peer_data();
  if (end_requested) {
    end_requested = 0;
    return {.kind = MessageKind::close};
  }
  while (!queue.empty()) {
    Event event = std::move(queue.front());
    queue.pop_front();
    if (event.on_selected_dialog) event.message.window = kit().selected_dialog;
    if (event.fills_field) {
      const auto field = kit().field(event.message.value);
      if (!field || !field->enabled) continue;
      fill(*field, event.text);
      if (field->description->kind == FieldKind::check_box || field->description->kind == FieldKind::menu) {
        event.message.field_entered = event.message.value;
      }
    }
    if (!switched_off.contains(event.message.kind)) return event.message;
  }
  return {};
}

/// Rounded up; 0 when it is over.
Int milliseconds_until(Clock::time_point time) {
  const auto left = std::chrono::ceil<std::chrono::milliseconds>(time - Clock::now()).count();
  return Int(std::clamp<long long>(left, 0, 1 << 30));
}

/// The timer that is due longest, or the end of the list.
auto next_timer() {
  return std::min_element(timers.begin(), timers.end(),
                          [](const auto& a, const auto& b) { return a.second.due < b.second.due; });
}

Message take_timer() {
  const auto next = next_timer();
  const auto now = Clock::now();
  if (next == timers.end() || next->second.due > now) return {};
  const Message message{.kind = MessageKind::timer, .value = next->first};
  auto& timer = next->second;
  if (timer.repeats) {
    // Ticks that were missed meanwhile count as this one.
    timer.due += ((now - timer.due) / timer.interval + 1) * timer.interval;
  } else {
    timers.erase(next);
  }
  return switched_off.contains(MessageKind::timer) ? Message{} : message;
}

/// Whether something is shown that only a person could end.
bool waits_for_a_person(Int& window) {
  for (const auto& [number, dialog] : kit().dialogs) {
    window = number;
    if (dialog.shown && dialog.kind == ShowKind::own_loop) return true;
  }
  for (Int handle = 1; handle <= most_child_windows; ++handle) {
    window = handle;
    if (kit().windows[handle].open && !kit().windows[handle].viewed_file.empty()) return true;
  }
  window = 0;
  return false;
}

/// What is answered in place of a person who is not there. Some loops end on a button only, others on a close request
/// only, so both come in turn.
Message cancel(Int window) {
  static bool by_button = false;
  by_button = !by_button;
  if (by_button && window != 0) return {.kind = MessageKind::button, .window = window, .value = 2};
  return {.kind = MessageKind::close, .window = window};
}

}  // namespace

Message wait_for_message() {
  for (;;) {
    pause_for(0);
    if (const auto message = take_message(); message.kind != MessageKind::none) return message;

    Int window;
    if (!kit().visible && waits_for_a_person(window)) return cancel(window);
    if (const auto tick = take_timer(); tick.kind != MessageKind::none) return tick;

    const auto next = next_timer();
    const bool ticks = next != timers.end() && !switched_off.contains(MessageKind::timer);
    if (!kit().visible && !ticks && peer_socket() < 0) return cancel(0);
    // Not longer than a second at once: an end request may have come just before.
    pause_for(ticks ? std::min(milliseconds_until(next->second.due), 1000) : 1000);
  }
}

Message peek_message() {
  pause_for(0);
  return take_message();
}

void enable_message(MessageKind kind, bool on) {
  if (on) {
    switched_off.erase(kind);
  } else {
    switched_off.insert(kind);
  }
}

void start_timer(Int milliseconds, Int number, bool repeat) {
  timers.erase(number);
  if (milliseconds < 1) return;
  const std::chrono::milliseconds interval(milliseconds);
  timers[number] = {Clock::now() + interval, interval, repeat};
}

void wait_milliseconds(Int milliseconds) {
  const auto end = Clock::now() + std::chrono::milliseconds(milliseconds);
  pause_for(0);
  for (Int left = milliseconds_until(end); left > 0; left = milliseconds_until(end)) {
    if (kit().visible) {
      desktop::handle_events(left);
    } else {
      poll(nullptr, 0, left);
    }
  }
}

bool end_was_requested() {
  return end_requested != 0 || std::ranges::any_of(queue, [](const Event& event) {
           return event.message.kind == MessageKind::close && event.message.window == 0;
         });
}

void drop_messages_of(Int dialog) {
  std::erase_if(queue, [dialog](const Event& event) { return event.message.window == dialog; });
}

void take_end_requests() {
  struct sigaction action = {};
  action.sa_handler = [](int) { end_requested = 1; };
  for (const int request : {SIGTERM, SIGINT, SIGHUP}) sigaction(request, &action, nullptr);
}

void clear_events() {
  queue.clear();
  timers.clear();
}

void press_button(Int field) {
  queue.push_back({.message = {.kind = MessageKind::button, .value = field}, .on_selected_dialog = true});
}

void choose_command(Int command) {
  post_message({.kind = MessageKind::menu, .value = command});
}

void fill_field(Int field, std::string_view text) {
  queue.push_back({.message = {.kind = MessageKind::field_left, .value = field},
                   .on_selected_dialog = true,
                   .fills_field = true,
                   .text = std::string(text)});
}

void post_message(const Message& message) {
  // One redraw is as good as many.
  const bool redraws = message.kind == MessageKind::exposed || message.kind == MessageKind::resized;
  const auto is_same = [&](const Event& event) {
    return event.message.kind == message.kind && event.message.window == message.window;
  };
  if (redraws && std::any_of(queue.begin(), queue.end(), is_same)) return;
  queue.push_back({.message = message});
}

}  // namespace platform
