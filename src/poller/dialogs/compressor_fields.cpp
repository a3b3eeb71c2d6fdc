/*
 * Fills the menus for picking a compressor and carries the pick back into a CompressorChoice.
 * Lists come from the decoder, which is asked with the refrigerant selected at that moment, so
 * that selection must be set before the menus are filled. A menu entry such as "104 S" is both
 * what a person sees and what is taken apart again into number and size letter. The older models
 * have a dialog of their own, which changes the same choice.
 */
#include "poller/dialogs/compressor_fields.h"

#include <algorithm>

#include "models/decoder.h"
#include "models/model_code.h"
#include "models/type_codes.h"
#include "platform/dialogs.h"
#include "poller/windows/dialog_loop.h"
#include "poller/windows/window_geometry.h"
#include "records/component_definitions.h"
#include "records/refrigerant_selection.h"

namespace poller {

namespace {

namespace drive = records::drive;
using records::DriveClass;
using records::Stage;

constexpr std::string_view screw_models[] = {
    "109 M", "109 L", "120 S", "120 M", "120 L", "120 E", "128 H", "133 T", "133 M", "133 N", "133 L",
    "151 S", "151 M", "151 L", "151 E", "159 M", "159 L", "163 H", "193 S", "193 L", "233 S", "233 L",
    "233 E", "283 S", "283 L", "283 E", "283 X", "355 S", "355 L", "355 E", "355 X",
};

// Menu positions count from 1, so 0 is free to mean that the entry is not there.
Int position_of(const std::vector<std::string>& entries, std::string_view entry) {
  const auto found = std::find(entries.begin(), entries.end(), entry);
  return found == entries.end() ? 0 : Int(found - entries.begin()) + 1;
}

/// The menu entry of a model: "104 S".
std::string model_entry(const CompressorChoice& choice) {
  // The number is padded to three characters so that the size letter stands at index 4, where
  // take_model_entry looks for it. Without a size letter the blanks at the end are cut off: "26"
  // stays "26".
  const std::string entry = std::string(choice.model_number.padded()) + " " + choice.size_letter.str();
  return std::string(without_padding(entry));
}

// The letter in the choice is brought into line with the menu: one that the model is not offered
// with gives way to the first in the list. With M and F listed, a choice of R becomes M. A model
// without drives gets a disabled menu with one blank entry, and its letter becomes blank.
void fill_drive_menu(CompressorChoice& choice) {
  auto letters = list_drives(choice);
  platform::WDialogFieldState(compressor_field::drive, letters.empty() ? 0 : 1);
  if (letters.empty()) letters = {""};
  const Int chosen = std::max(position_of(letters, choice.drive_letter), 1);
  choice.drive_letter = letters[std::size_t(chosen - 1)];
  platform::WDialogPutMenu(compressor_field::drive, letters, chosen);
}

}  // namespace

std::vector<std::string> list_drives(const CompressorChoice& choice) {
  const auto model = models::find_model(choice.family_code, choice.model_number, choice.size_letter);
  // Drives are listed for screws alone; an unknown model or another kind gives an empty list.
  if (!model || models::compressor_kind(model->type_code) != records::CompressorKind::screw) return {};
  const auto code = models::model_code({}, model->type_code, choice.model_number, choice.size_letter, "", "",
                                       records::refrigerant_selection.code);
  // The drive class is read from the marks of a model code made for this model and the selected
  // refrigerant, so the letters can change with the refrigerant.
  const DriveClass drive_class = models::model_marks(code).drive_class;
  if (drive_class == DriveClass::plain) return {};
  if (drive_class == DriveClass::male) return {std::string(drive::male)};
  if (drive_class == DriveClass::female) return {std::string(drive::female)};
  std::vector<std::string> letters = {std::string(drive::male), std::string(drive::female)};
  if (allows_converter(drive_class)) letters.emplace_back(drive::converter);
  return letters;
}

void take_model_entry(std::string_view entry, CompressorChoice& choice) {
  choice.model_number = entry.substr(0, 3);
  // An entry of four characters or fewer has no size letter: "104 S" gives S, "26" gives a blank.
  choice.size_letter = entry.size() > 4 ? entry.substr(4, 1) : "";
}

std::vector<std::string> list_compressors(std::string_view family_code, std::string_view model_number, Stage stage) {
  models::CompressorQuery query;
  query.family_code = family_code;
  query.model_number = model_number;
  query.refrigerant = records::refrigerant_selection.designation;
  query.stage = stage;
  models::decode_compressor(query);
  std::vector<std::string> entries;
  // The list has a fixed form in which the first blank entry marks the end.
  for (const auto& entry : query.list) {
    if (entry.blank()) break;
    entries.push_back(entry.str());
  }
  return entries;
}

Status fill_compressor_fields(Stage stage, CompressorChoice& choice, Int& position) {
  constexpr records::PerStage<Int> old_markers = {1832, 1837};
  platform::WDialogSelect(efficiency_dialog);
  const bool old_model = records::component_definitions.compressor[stage].is_old_model();
  platform::WDialogPutString(old_markers[stage], old_model ? "(OLD)" : "");

  Int found = 0, refused = 0;
  models::find_old_model(choice.family_code, choice.model_number, choice.size_letter, stage, found, refused);
  // A family shows either its old models or its current ones. The old ones are listed when the
  // chosen model is found among them, or when the number itself is the word OLD.
  const bool lists_old = found != 0 || choice.model_number == "OLD";
  auto entries = list_compressors(choice.family_code, lists_old ? "OLD" : "ALL", stage);
  if (choice.family_code == "NRV") entries = arrange_screw_models(entries);
  // The search runs on the arranged list, since the position must fit the order in the menu. A
  // model that is not listed, or a position beyond the end, falls back to the first entry, and the
  // caller gets the corrected position.
  if (position < 1) position = position_of(entries, model_entry(choice));
  if (position < 1 || position > Int(entries.size())) position = 1;
  platform::WDialogPutMenu(compressor_field::model, entries, position);
  // Nothing can be read from an empty list; the choice and the drive menu stay as they are.
  if (entries.empty()) return 5;
  take_model_entry(entries[std::size_t(position - 1)], choice);
  fill_drive_menu(choice);
  return 0;
}

// Goes through the fixed order first and picks what is present, then adds the rest in the order
// received. Given "999 Z", "120 S" and "109 M", it answers "109 M", "120 S", "999 Z".
std::vector<std::string> arrange_screw_models(const std::vector<std::string>& models) {
  const auto has = [](const auto& list, std::string_view model) {
    return std::find(std::begin(list), std::end(list), model) != std::end(list);
  };
  std::vector<std::string> ordered;
  for (const auto model : screw_models) {
    if (has(models, model)) ordered.emplace_back(model);
  }
  for (const auto& model : models) {
    if (!has(screw_models, model)) ordered.push_back(model);
  }
  return ordered;
}

void choose_old_model(Stage stage, CompressorChoice& choice) {
  constexpr Int family_menu = 1002, model_menu = 1003, cancel = 2;
  if (platform::WDialogLoad(old_model_dialog) != 0) return;
  // The choice is changed while the dialog is open, so Cancel needs this copy to go back to.
  const auto before = choice;
  const auto families = list_compressors("OLD", "", stage);
  std::vector<std::string> old_models;
  platform::WDialogPutMenu(model_menu, old_models, 0);
  platform::WDialogPutMenu(family_menu, families, 0);
  show_centred(platform::ShowKind::own_loop);
  for (bool open = true; open;) {
    const auto message = wait_in_dialog();
    const bool pressed = message.kind == platform::MessageKind::button;
    const Int chosen = platform::get_menu_choice(message.value);
    if (message.kind == platform::MessageKind::field_left && chosen > 0) {
      if (message.value == family_menu) {
        choice.family_code = families[std::size_t(chosen - 1)];
        // A new family replaces the list of models and takes its first one at once, so family and
        // number belong together even if the model menu is never touched. The list is kept because
        // the menu answers only with a position in it.
        old_models = list_compressors(choice.family_code, "OLD", stage);
        platform::WDialogPutMenu(model_menu, old_models, 1);
        if (!old_models.empty()) take_model_entry(old_models[0], choice);
      } else if (message.value == model_menu) {
        take_model_entry(old_models[std::size_t(chosen - 1)], choice);
      }
    }
    // Cancel alone restores the copy; a close or OK keeps what was picked last.
    if (pressed && message.value == cancel) choice = before;
    open = message.kind != platform::MessageKind::close && !(pressed && message.value <= cancel);
  }
  platform::WDialogSelect(old_model_dialog);
  platform::WDialogUnload();
}

}  // namespace poller
