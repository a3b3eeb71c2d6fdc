#include "platform/console.h"

#include <poll.h>
#include <termios.h>
#include <unistd.h>

#include <string>
#include <utility>

#include "platform/console_letters.h"

namespace platform {

namespace {

/// While it lives, keys arrive one by one and are not shown. Only the program in front may do that: another one would
/// be stopped by the machine.
class SingleKeys {
 public:
  SingleKeys() {
    if (!isatty(STDIN_FILENO) || tcgetpgrp(STDIN_FILENO) != getpgrp() || tcgetattr(STDIN_FILENO, &before_) != 0) return;
    termios single = before_;
    single.c_lflag &= ~tcflag_t(ICANON | ECHO);
    single.c_cc[VMIN] = 1;
    single.c_cc[VTIME] = 0;
    active_ = tcsetattr(STDIN_FILENO, TCSANOW, &single) == 0;
  }
  ~SingleKeys() {
    if (active_) tcsetattr(STDIN_FILENO, TCSANOW, &before_);
  }
  SingleKeys(const SingleKeys&) = delete;
  SingleKeys& operator=(const SingleKeys&) = delete;

  bool active() const { return active_; }

 private:
  termios before_ = {};
  bool active_ = false;
};

/// What a terminal sends behind the escape character, and the code that callers know the key by.
struct LongKey {
  std::string_view sequence;
  Int code;
};
constexpr LongKey long_keys[] = {
    {"OP", 59},   {"OQ", 60},   {"OR", 61},   {"OS", 62},    {"[15~", 63},  {"[17~", 64}, {"[18~", 65},
    {"[19~", 66}, {"[20~", 67}, {"[21~", 68}, {"[23~", 133}, {"[24~", 134}, {"[A", 72},   {"[B", 80},
    {"[C", 77},   {"[D", 75},   {"[H", 71},   {"[F", 79},    {"[2~", 82},   {"[3~", 83},  {"[5~", 73},
    {"[6~", 81},  {"[[A", 59},  {"[[B", 60},  {"[[C", 61},   {"[[D", 62},   {"[[E", 63},
};

bool key_waits(int milliseconds) {
  pollfd console = {STDIN_FILENO, POLLIN, 0};
  return poll(&console, 1, milliseconds) == 1 && (console.revents & POLLIN);
}

Int read_byte() {
  unsigned char byte;
  return read(STDIN_FILENO, &byte, 1) == 1 ? byte : -1;
}

/// The code of the key whose sequence follows an escape character; 0 when it is Escape itself.
Int read_long_key() {
  constexpr int pause = 20;  // ms; a terminal sends the whole sequence at once
  std::string sequence;
  while (sequence.size() < 5 && key_waits(pause)) {
    sequence += char(read_byte());
    for (const auto& key : long_keys) {
      if (key.sequence == sequence) return key.code;
    }
  }
  return 0;
}

bool has_screen() {
  return isatty(STDOUT_FILENO);
}

void send(std::string_view text) {
  while (!text.empty()) {
    const auto count = write(STDOUT_FILENO, text.data(), text.size());
    if (count <= 0) return;
    text.remove_prefix(std::size_t(count));
  }
}

void append_letter(char16_t letter, std::string& text) {
  if (letter >= 0x800) {
    text += {char(0xE0 | letter >> 12), char(0x80 | (letter >> 6 & 63)), char(0x80 | (letter & 63))};
  } else {
    text += {char(0xC0 | letter >> 6), char(0x80 | (letter & 63))};
  }
}

/// A terminal counts red first, the callers blue.
Int terminal_colour(Int colour) {
  return (colour & 1) << 2 | (colour & 2) | (colour & 4) >> 2;
}

}  // namespace

Status set_console_cursor(Int row, Int column) {
  if (!has_screen() || row < 0 || column < 0) return 1;
  send("\x1b[" + std::to_string(row + 1) + ";" + std::to_string(column + 1) + "H");
  return 0;
}

Status set_console_colours(Int colours) {
  if (!has_screen()) return 1;
  const Int letters = (colours & 8 ? 90 : 30) + terminal_colour(colours);
  const Int background = 40 + terminal_colour(colours >> 4);
  send("\x1b[" + std::to_string(letters) + ";" + std::to_string(background) + "m");
  return 0;
}

void write_console(std::string_view text) {
  if (!has_screen()) return;
  std::string shown;
  for (const unsigned char c : text) {
    if (c < 128) {
      shown += char(c);
    } else {
      append_letter(console_letters[c - 128], shown);
    }
  }
  send(shown);
}

Int read_console_key() {
  static Int second_code = 0;
  if (second_code != 0) return std::exchange(second_code, 0);
  const SingleKeys keys;
  if (!keys.active()) return -1;
  const Int code = read_byte();
  if (code != 27) return code == '\n' ? '\r' : code;
  second_code = read_long_key();
  return second_code == 0 ? 27 : 0;
}

bool console_key_waits() {
  const SingleKeys keys;
  return keys.active() && key_waits(0);
}

}  // namespace platform
