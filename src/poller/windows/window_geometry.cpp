/*
 * Keeps the places of the program's windows, carries them to and from a file, and works out where
 * a dialog belongs. All of it goes through window_table: remember_window selects a window and
 * stores what it measures there, exchange_window_file moves the places as one record, and
 * place_window reads the main window's area. place_window therefore has the main window measured
 * anew before it computes, which also leaves that window selected.
 */
#include "poller/windows/window_geometry.h"

#include <algorithm>
#include <string>

#include "base/formatter.h"
#include "platform/channels.h"
#include "platform/files.h"
#include "platform/process.h"
#include "platform/windows.h"
#include "records/poller_state.h"

namespace poller {

using platform::WindowInformation;

// Slots and handles start as -1, none, because 0 would mean the main window.
WindowTable window_table = [] {
  WindowTable table;
  std::fill(std::begin(table.handle_of_slot), std::end(table.handle_of_slot), -1);
  std::fill(std::begin(table.slot_of_handle), std::end(table.slot_of_handle), -1);
  return table;
}();

namespace {

constexpr Int file_channel = 99;
// 21 places of four 4-byte numbers make 336 bytes. Another slot or member would change the record,
// and files already written would no longer fit.
static_assert(sizeof window_table.place == 336, "the file's record");

bool has_file() {
  const Int number = records::poller_state.setup_file_number;
  return number >= 1 && number <= 999;
}

// Number 7 gives WIN32GUI_SETUP007.CON. A number outside 1 to 999 gives 000, so the name keeps its
// three digits.
std::string file_name() {
  const Int number = has_file() ? records::poller_state.setup_file_number : 0;
  return records::poller_state.data_path.str() + "WIN32GUI_SETUP" + base::format_value(number, "I3.3") + ".CON";
}

/// Screens side by side, from the environment.
Int display_count() {
  std::string number;
  const bool given = platform::read_environment("DISPLAYNUMBER", number) == 0;
  // Just the first character counts. An empty value, a 0 or a letter means one screen.
  return given && number[0] >= '1' && number[0] <= '9' ? number[0] - '0' : 1;
}

WindowPlace read_place() {
  return {platform::window_information(WindowInformation::width),
          platform::window_information(WindowInformation::height), platform::window_information(WindowInformation::x),
          platform::window_information(WindowInformation::y)};
}

void note_area() {
  window_table.area_width = platform::window_information(WindowInformation::width);
  window_table.area_height = platform::window_information(WindowInformation::height);
  window_table.area_left = platform::window_information(WindowInformation::client_x);
  window_table.area_top = platform::window_information(WindowInformation::client_y);
}

/// Where something of `size` begins in `whole`: -1 at its start, 0 in the middle, 1 at its end.
Int aligned(Int side, Int whole, Int size) {
  // For a size of 300 in a whole of 1000 the three sides give 0, 350 and 700.
  if (side < 0) return 0;
  return side == 0 ? (whole - size) / 2 : whole - size;
}

struct Sides {
  Int across, down;
};
// Indexed by code - 1. As y grows downwards on the screen, -1 in `down` is the top.
constexpr Sides sides_of_code[] = {{0, 0}, {1, 0}, {-1, 0}, {0, -1}, {0, 1}, {1, -1}, {1, 1}, {-1, -1}, {-1, 1}};

}  // namespace

Status exchange_window_file(WindowFileOperation operation) {
  const auto name = file_name();
  auto& places = window_table.place;
  auto opening = platform::Opening::existing;
  if (!platform::file_exists(name)) {
    if (operation != WindowFileOperation::create) {
      places[0] = {0, 0, -1, -1};
      return 1;
    }
    // Place 0 is spared, since the caller has just noted the main window there.
    std::fill(std::begin(places) + 1, std::end(places), WindowPlace());
    opening = platform::Opening::fresh;
  }
  Status status = platform::open_record_channel(file_channel, name, opening, sizeof places);
  if (status == 0) {
    const bool reads = operation == WindowFileOperation::read;
    status = reads ? platform::read_record(file_channel, 1, places) : platform::write_record(file_channel, 1, places);
    if (platform::close_channel(file_channel) != 0) status = 1;
  }
  if (status == 0) return 0;
  // A file that couldn't be fully read, written or closed is removed, so that the next run finds
  // none rather than a damaged one.
  platform::delete_file(name);
  return 1;
}

void remember_screen() {
  window_table.screen_width = platform::screen_information(platform::ScreenInformation::width) * display_count();
  window_table.screen_height = platform::screen_information(platform::ScreenInformation::height);
}

void remember_window(WindowChoice choice, Int number) {
  const bool child = number >= 1 && number <= window_slots;
  Int handle = 0;
  if (child) handle = choice == WindowChoice::slot ? window_table.handle_of_slot[number] : number;
  window_table.current_slot = 0;
  if (child) window_table.current_slot = choice == WindowChoice::slot ? number : window_table.slot_of_handle[number];
  platform::select_window(handle);
  remember_screen();
  if (!has_file() || handle < 1) note_area();
  // Without a valid setup number no places are noted, just the screen and the main window's area.
  if (!has_file()) return;

  auto place = read_place();
  const Int slot = window_table.current_slot;
  // Inside the main window the size is kept as a share of it: 500 of 1000 pixels become 4999. The
  // lower limit of 1 prevents a division by zero.
  if (slot >= 1 && window_table.inside_main_window[slot]) {
    const auto& main = window_table.place[0];
    place.width = Int(Double(place.width) / std::max(main.width, 1) * 9999);
    place.height = Int(Double(place.height) / std::max(main.height, 1) * 9999);
  }
  // A window known by its handle but without a slot has slot -1. It is left out here, or it would
  // overwrite the main window's place.
  if (handle < 1 || slot >= 1) window_table.place[std::max(slot, 0)] = place;
}

void place_window(Int code, Int& width, Int& height, Int& x, Int& y) {
  remember_window(WindowChoice::slot, 0);
  auto& table = window_table;
  width = std::max(width, 0);
  height = std::max(height, 0);
  // A main window on a second screen that the environment doesn't tell of.
  if (table.area_left + table.area_width > table.screen_width) table.screen_width *= 2;

  const bool in_units = code >= 10;
  if (in_units) {
    code -= 10;
    width = platform::units_to_pixels(width, platform::Axis::width);
    height = platform::units_to_pixels(height, platform::Axis::height);
  }
  // Codes that name no side, such as 0 or 10, keep this corner.
  x = y = 0;
  if (code >= 1 && code <= Int(std::size(sides_of_code))) {
    const auto& sides = sides_of_code[code - 1];
    // With units the result is relative to the area, so its offset on the screen is left out.
    x = (in_units ? 0 : table.area_left) + aligned(sides.across, table.area_width, width);
    y = (in_units ? 0 : table.area_top) + aligned(sides.down, table.area_height, height);
  }
  // On a screen 1920 wide, a window of 300 at 1700 moves to 1620. The limit of 0 is applied last,
  // so a window larger than the screen begins at its edge.
  x = std::max(0, std::min(x, table.screen_width - width));
  y = std::max(0, std::min(y, table.screen_height - height));
  if (!in_units) return;
  // An x of 350 in an area of 1000 becomes 3500.
  x = Int(Double(x) / std::max(table.area_width, 1) * 10000);
  y = Int(Double(y) / std::max(table.area_height, 1) * 10000);
}

// The dialog must be loaded and selected already, as its size is asked without a number. In an
// area that begins at 100 and is 1000 wide, a dialog of 300 goes to x 450.
void show_centred(platform::ShowKind kind, Int field) {
  Int width = platform::dialog_information(platform::DialogInformation::width);
  Int height = platform::dialog_information(platform::DialogInformation::height);
  Int x, y;
  place_window(1, width, height, x, y);
  platform::WDialogShow(x, y, field, kind);
}

}  // namespace poller
