#include "poller/server/server_settings.h"

#include <algorithm>
#include <optional>
#include <string>

#include "base/field_reader.h"
#include "base/formatter.h"
#include "base/text.h"
#include "platform/files.h"
#include "platform/registry.h"
#include "records/poller_state.h"

namespace poller {

namespace {

using records::poller_state;

constexpr const char* key = "software\\VELD Vurozuderevev\\Calvera\\Poller";
constexpr const char* full_key = "HKEY_LOCAL_MACHINE\\software\\VELD Vurozuderevev\\Calvera\\Poller";
constexpr Int most_pollers = 9;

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
  if (platform::KEYGET(key, name, value) != 0) return false;
  base::CLEAR_ZERO(std::string(value), value);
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
  return platform::KEYPUT(key, "Poller_nos", numbers.text()) == 0 ? 0 : 4;
}

Status take_number(NumberList numbers) {
  if (!numbers.readable()) return 2;
  const Int free_slot = numbers.find(0);
  if (free_slot < 0) return 3;
  Int number = 1;
  while (numbers.find(number) >= 0) ++number;  // a slot is free, so one of the nine is too
  numbers.put(free_slot, number);
  poller_state.poller_number = number;
  return save_numbers(numbers);
}

/// The settings of a machine on which no server ran yet.
Status create_settings(bool key_was_missing) {
  NumberList numbers;
  numbers.put(0, 1);
  poller_state.poller_number = 1;
  poller_state.poll_time = 1.0f;
  platform::KEYPUT(key, "Workdir", poller_state.work_dir);
  platform::KEYPUT(key, "Bupdir", poller_state.backup_dir);
  save_numbers(numbers);
  return key_was_missing ? 5 : 1;
}

Status read_settings(bool takes_number) {
  const bool key_was_missing = !read_folder("Workdir", poller_state.work_dir);
  if (key_was_missing) {
    platform::IOsRegistryPut(full_key, "Workdir", poller_state.work_dir);
    platform::KEYPUT(key, "Bupdir", poller_state.backup_dir);
  }
  read_folder("Bupdir", poller_state.backup_dir);
  std::string value;
  if (!read_value("Poller_nos", value)) return create_settings(key_was_missing);
  if (takes_number) {
    if (const Status status = take_number(NumberList(value)); status != 0) return status;
  }
  poller_state.keep_temp = read_value("Keep_temp", value) && value.starts_with('1');
  poller_state.keep_selec = read_value("Keep_selec", value) && value.starts_with('1');
  const bool has_time = read_value("poll_time", value);
  const auto seconds = base::read_fixed_field<Real>(std::string_view(value).substr(0, 20));
  if (!has_time) poller_state.poll_time = 1.0f;
  if (has_time && seconds) poller_state.poll_time = *seconds;
  return 0;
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
      {"poll_time", base::format_value(poller_state.poll_time, "F20.1")},
  };
  const auto saved = [](const auto& v) { return platform::KEYPUT(key, v.name, v.value) == 0; };
  return std::all_of(std::begin(values), std::end(values), saved) ? 0 : 4;
}

Status register_or_free_number(bool frees) {
  const Int number = poller_state.poller_number;
  if (number < 1 || number > most_pollers) return 4;
  std::string value;
  read_value("Poller_nos", value);
  NumberList numbers(value);
  if (!numbers.readable()) return 4;
  if (frees) {
    for (Int slot = numbers.find(number); slot >= 0; slot = numbers.find(number)) numbers.put(slot, 0);
  } else if (numbers.find(number) < 0) {
    Int slot = 0;
    while (slot < most_pollers && numbers.field(slot) != "00") ++slot;
    if (slot < most_pollers) numbers.put(slot, number);
  }
  return save_numbers(numbers);
}

Status rebuild_numbers() {
  constexpr int most_files = 100;
  constexpr Real longest_silence = 120;  // s; a living server writes its file every 30 s
  NumberList numbers;
  platform::FoundFile file;
  const auto pattern = poller_state.work_dir.str() + "Poller_alive.*";
  Status status = platform::SEARCH(1, pattern, file);
  for (int i = 0; i < most_files && status != 4; ++i, status = platform::SEARCH(2, pattern, file)) {
    if (status != 0) continue;
    const auto number = base::read_fixed_field<Int>(file.name.substr(file.name.rfind('.') + 1, 3)).value_or(0);
    const Real silence = platform::file_age(file.name);
    const bool lives = silence >= 0 && silence <= longest_silence;
    if (lives && number >= 1 && number <= most_pollers) numbers.put(number - 1, number);
  }
  return save_numbers(numbers);
}

}  // namespace

Status QH1709(SettingsOperation operation) {
  // Servers that start together must not choose the same number.
  const platform::RegistryLock lock;
  switch (operation) {
    case SettingsOperation::read_and_take_number:
      return read_settings(true);
    case SettingsOperation::save:
      return save_settings();
    case SettingsOperation::register_number:
      return register_or_free_number(false);
    case SettingsOperation::free_number:
      return register_or_free_number(true);
    case SettingsOperation::rebuild_numbers:
      return rebuild_numbers();
    case SettingsOperation::read:
      return read_settings(false);
  }
  return 0;
}

Text<256> alive_file_name(Int poller_number) {
  return poller_state.work_dir.str() + "Poller_alive." + base::format_value(poller_number, "I3.3");
}

}  // namespace poller
