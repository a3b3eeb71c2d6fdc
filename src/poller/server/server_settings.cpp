#include "poller/server/server_settings.h"

#include <algorithm>
#include <map>
#include <optional>
#include <string>

#include "base/field_reader.h"
#include "base/formatter.h"
#include "base/text.h"
#include "platform/folders.h"
#include "platform/registry.h"
#include "platform/shared_folder.h"
#include "records/poller_state.h"

namespace poller {

namespace {

using records::poller_state;

constexpr const char* key = "software\\VELD Vurozuderevev\\Calvera\\Poller";
constexpr const char* full_key = "HKEY_LOCAL_MACHINE\\software\\VELD Vurozuderevev\\Calvera\\Poller";
constexpr Int most_pollers = 9;

/// The locked folders of this server's numbers: two while the settings dialog may still take a new one back.
std::map<Int, platform::HeldFile> held_numbers;

/// Whether a living server goes by this number.
bool is_in_use(Int number) {
  if (held_numbers.contains(number)) return number == poller_state.poller_number;
  const auto folder = platform::open_folder(own_folder(number));
  return folder && folder.lock() == false;
}

/// The numbers in use, nine fields of two digits such as "01_03_00_…". The place of a number tells nothing.
class NumberList {
 public:
  NumberList() : text_("00_00_00_00_00_00_00_00_00") {}
  explicit NumberList(std::string text) : text_(std::move(text)) { text_.resize(26, ' '); }

  /// Nothing when the field holds no number; a blank one reads as 0.
  std::optional<Int> number(Int slot) const { return base::read_fixed_field<Int>(field(slot)); }
  std::string field(Int slot) const { return text_.substr(std::size_t(slot) * 3, 2); }
  void put(Int slot, Int number) { text_.replace(std::size_t(slot) * 3, 2, base::format_value(number, "I2.2")); }

  bool readable() const {
    for (Int slot = 0; slot < most_pollers; ++slot) {
      if (!number(slot)) return false;
    }
    return true;
  }
  void free(Int number) {
    for (Int slot = find(number); number != 0 && slot >= 0; slot = find(number)) put(slot, 0);
  }
  /// The first slot that holds `wanted`, or -1.
  Int find(Int wanted) const {
    for (Int slot = 0; slot < most_pollers; ++slot) {
      if (number(slot) == wanted) return slot;
    }
    return -1;
  }
  const std::string& text() const { return text_; }

 private:
  std::string text_;
};

bool read_value(std::string_view name, std::string& value) {
  if (platform::read_registry(key, name, value) != 0) return false;
  base::copy_printable(std::string(value), value);
  return true;
}

/// False when there is no such folder. A missing separator at its end is added: a file's name follows.
bool read_folder(std::string_view name, Text<256>& folder) {
  std::string value;
  if (!read_value(name, value)) return false;
  value = without_padding(value);
  if (value.empty()) return false;
  if (!value.ends_with('\\') && !value.ends_with('/')) value += '\\';
  folder = value;
  return true;
}

Status save_numbers(const NumberList& numbers) {
  return platform::write_registry(key, "Poller_nos", numbers.text()) == 0 ? 0 : 4;
}

/// Whether the server with this number has died. Where there are no locks, nobody knows.
bool has_died(Int number) {
  if (held_numbers.contains(number)) return false;
  const auto folder = platform::open_folder(own_folder(number));
  return folder && folder.lock() == true;
}

Status take_number(NumberList numbers) {
  if (!numbers.readable()) return 2;
  for (Int number = 1; number <= most_pollers; ++number) {
    if (numbers.find(number) >= 0 && has_died(number)) numbers.free(number);
  }
  const Int free_slot = numbers.find(0);
  if (free_slot < 0) return 3;
  Int number = 1;
  while (number <= most_pollers && (numbers.find(number) >= 0 || !hold_number(number))) ++number;
  if (number > most_pollers) return 3;
  numbers.put(free_slot, number);
  poller_state.poller_number = number;
  return save_numbers(numbers);
}

/// The number comes last: all other settings count even where the list of numbers is missing or can't be written.
Status read_settings(bool takes_number) {
  std::string value;
  auto& state = poller_state;
  state.keep_temp = read_value("Keep_temp", value) && value.starts_with('1');
  state.keep_selec = read_value("Keep_selec", value) && value.starts_with('1');
  if (read_value("poll_time", value)) {
    state.poll_time = base::read_fixed_field<Real>(std::string_view(value).substr(0, 20)).value_or(state.poll_time);
  } else {
    state.poll_time = 1.0f;
  }
  const bool has_work_folder = read_folder("Workdir", state.work_dir);
  if (!has_work_folder) platform::IOsRegistryPut(full_key, "Workdir", state.work_dir);
  if (!read_folder("Bupdir", state.backup_dir)) platform::write_registry(key, "Bupdir", state.backup_dir);

  const bool has_numbers = read_value("Poller_nos", value);
  const NumberList numbers = has_numbers ? NumberList(value) : NumberList();
  Status status = 0;
  if (takes_number) {
    status = take_number(numbers);
  } else if (!has_numbers) {
    status = save_numbers(numbers);
  }
  if (status != 0 || has_numbers) return status;
  return has_work_folder ? 1 : 5;
}

Status save_settings() {
  const struct {
    const char* name;
    std::string value;
  } values[] = {
      {"Workdir", poller_state.work_dir.str()},
      {"Bupdir", poller_state.backup_dir.str()},
      {"Keep_temp", poller_state.keep_temp ? "1" : "0"},
      {"Keep_selec", poller_state.keep_selec ? "1" : "0"},
      {"poll_time", spelled_poll_time()},
  };
  const auto saved = [](const auto& v) { return platform::write_registry(key, v.name, v.value) == 0; };
  return std::all_of(std::begin(values), std::end(values), saved) ? 0 : 4;
}

Status register_number() {
  const Int number = poller_state.poller_number;
  if (number < 1 || number > most_pollers || !hold_number(number)) return 4;
  std::string value;
  read_value("Poller_nos", value);
  NumberList numbers(value);
  if (!numbers.readable()) return 4;
  if (numbers.find(number) < 0) {
    Int slot = 0;
    while (slot < most_pollers && numbers.field(slot) != "00") ++slot;
    if (slot < most_pollers) numbers.put(slot, number);
  }
  return save_numbers(numbers);
}

Status free_numbers() {
  held_numbers.try_emplace(poller_state.poller_number);
  const auto own = std::exchange(held_numbers, {});
  std::string value;
  read_value("Poller_nos", value);
  NumberList numbers(value);
  if (!numbers.readable()) return 4;
  for (const auto& [number, folder] : own) numbers.free(number);
  return save_numbers(numbers);
}

Status rebuild_numbers() {
  NumberList numbers;
  for (Int number = 1; number <= most_pollers; ++number) {
    if (is_in_use(number)) numbers.put(number - 1, number);
  }
  return save_numbers(numbers);
}

}  // namespace

Status manage_server_settings(SettingsOperation operation) {
  // Servers that start together must not choose the same number.
  const platform::RegistryLock lock;
  switch (operation) {
    case SettingsOperation::read_and_take_number:
      return read_settings(true);
    case SettingsOperation::save:
      return save_settings();
    case SettingsOperation::register_number:
      return register_number();
    case SettingsOperation::free_number:
      return free_numbers();
    case SettingsOperation::rebuild_numbers:
      return rebuild_numbers();
    case SettingsOperation::read:
      return read_settings(false);
  }
  return 0;
}

std::string spelled_poll_time() {
  std::string value;
  const Real seconds = poller_state.poll_time;
  const auto is_right = [&] { return base::read_fixed_field<Real>(value) == seconds; };
  if (read_value("poll_time", value) && is_right()) return value;
  value = base::format_value(seconds, "F20.1");
  return is_right() ? value : base::format_value(seconds, "F20.4");  // 0.04 must not become 0
}

bool hold_number(Int number) {
  const platform::RegistryLock lock;
  if (held_numbers.contains(number)) return true;
  platform::make_folder(own_folder(number));
  auto folder = platform::open_folder(own_folder(number));
  if (folder && folder.lock() == false) return false;
  held_numbers[number] = std::move(folder);
  return true;
}

std::string own_folder(Int number) {
  return "C:\\WORK\\POLLER_" + base::format_value(number, "I3.3") + "\\";
}

bool enter_own_folder(Int number) {
  // By its name it could be one that another server has made since, in place of ours.
  return hold_number(number) && held_numbers[number].enter();
}

}  // namespace poller
