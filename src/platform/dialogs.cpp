/*
 * Keeps the state of loaded dialogs and serves the program's calls on them, with or without a
 * screen. A description has to be registered before its dialog can be loaded; loading builds a
 * state from it and selects it, and the calls that follow work on the selected dialog. Without
 * one, or without the field asked for, they do nothing or give 0, false or an empty text. A change
 * goes into the state first and reaches the screen only while the kit is visible and the dialog
 * shown. The screen side in turn calls `settle_field` when a person leaves a field.
 */
#include "platform/dialogs.h"

#include <stdio.h>

#include <algorithm>
#include <charconv>
#include <cmath>
#include <limits>
#include <optional>

#include "base/field_reader.h"
#include "base/formatter.h"
#include "base/trim.h"
#include "platform/desktop.h"
#include "platform/kit_state.h"
#include "platform/paths.h"

namespace platform {

namespace {

std::map<Int, const DialogDescription*>& descriptions() {
  // Built at the first call, so dialogs can be registered while other static objects are still
  // being set up.
  static std::map<Int, const DialogDescription*> known;
  return known;
}

std::string trimmed(std::string_view text) {
  // Cuts at the first null character; when there is none, `find` gives `npos` and the whole text
  // is taken.
  return std::string(base::trimmed(text.substr(0, text.find('\0'))));
}

/// The number that a person has typed; 0 for none.
template <class Number>
Number typed_number(const FieldState& field) {
  return base::read_free_value<Number>(field.text).value_or(0);
}

void refresh(const FieldState& field) {
  const auto dialog = kit().dialog();
  // `dialog` is not tested for null: the field passed in was found through the selected dialog, so
  // there is one.
  if (kit().visible && dialog->shown) desktop::refresh_field(*dialog, field);
}

void put_text(Int number, std::string text) {
  const auto field = kit().field(number);
  if (!field || field->text == text) return;
  // What the program puts counts as accepted, even outside the field's range. `settle_field` falls
  // back on it when a person types something unusable.
  field->text = field->last_text = std::move(text);
  refresh(*field);
}

void write_to_standard_error(std::string_view title, std::string_view text) {
  // The lengths are passed along because a `string_view` need not end in a null character.
  fprintf(stderr, "%.*s: %.*s\n", int(title.size()), title.data(), int(text.size()), text.data());
}

}  // namespace

// Can be pointed at another function. It takes the title first, the reverse of `WMessageBox`.
void (*message_box_log)(std::string_view, std::string_view) = write_to_standard_error;

FieldState* DialogState::find(Int field) {
  const auto found =
      std::find_if(fields.begin(), fields.end(), [&](const auto& f) { return f.description->number == field; });
  return found == fields.end() ? nullptr : &*found;
}

DialogState* KitState::dialog() {
  const auto found = dialogs.find(selected_dialog);
  return found == dialogs.end() ? nullptr : &found->second;
}

FieldState* KitState::field(Int number) {
  const auto selected = dialog();
  return selected ? selected->find(number) : nullptr;
}

/// The typed number in the range and form of its field; nothing when not all of the text is one number of its kind.
std::optional<std::string> allowed_number(const FieldState& field) {
  const auto& style = field.description->style;
  const std::string_view text = base::trimmed(field.text), format = style.format;
  double typed;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), typed);
  // The whole text must be used up, so `12a` is refused, and so are an empty text, infinity and a
  // number too large for a double.
  if (error != std::errc() || end != text.data() + text.size() || !std::isfinite(typed)) return std::nullopt;
  const Real allowed = Real(std::clamp<double>(typed, style.lowest, style.highest));
  if (field.description->kind == FieldKind::integer) {
    // Tests the number as typed, not as clamped: in a range of 0 to 10, `12` becomes 10 but `12.5`
    // is refused.
    if (typed != std::floor(typed)) return std::nullopt;
    return trimmed(base::format_value(Int(allowed), "I11"));
  }
  // A number within range in a field without a format keeps the person's own spelling, so `3.50`
  // is not rewritten. One that was clamped has to be written anew.
  if (format.empty() && allowed == Real(typed)) return std::string(text);
  return trimmed(base::format_line(format.empty() ? "(G13.5)" : format, {allowed}));
}

void settle_field(FieldState& field) {
  const auto& style = field.description->style;
  const auto kind = field.description->kind;
  // Equal limits mean that the field has no range; its text then stays as typed.
  if (style.lowest == style.highest || (kind != FieldKind::integer && kind != FieldKind::real)) return;
  // With 5 accepted last, typing `abc` brings back 5. Text that has not changed since is not
  // checked again.
  if (field.text != field.last_text) field.last_text = allowed_number(field).value_or(field.last_text);
  field.text = field.last_text;
}

void register_dialog(const DialogDescription& dialog) {
  // Only the address is kept, and the fields of a loaded dialog point into the description too, so
  // it must outlive both.
  descriptions()[dialog.number] = &dialog;
}

Status WDialogLoad(Int dialog) {
  WDialogSelect(dialog);
  // A dialog loaded before under this number is closed and dropped, so loading again starts from
  // the description's texts. If the number is unknown, 1 is returned and no dialog is selected.
  WDialogUnload();
  const auto known = descriptions().find(dialog);
  if (known == descriptions().end()) return 1;
  DialogState state{.description = known->second, .title = known->second->caption, .fields = {}};
  for (const auto& field : known->second->fields) {
    state.fields.push_back(
        {.description = &field, .text = field.text, .last_text = field.text, .entries = {}, .cells = {}});
  }
  kit().dialogs[dialog] = std::move(state);
  kit().selected_dialog = dialog;
  return 0;
}

void WDialogSelect(Int dialog) {
  // Selecting a dialog that is not loaded leaves none selected, rather than the one before.
  kit().selected_dialog = kit().dialogs.contains(dialog) ? dialog : 0;
}

void WDialogUnload() {
  const auto dialog = kit().dialog();
  if (!dialog) return;
  if (kit().visible && dialog->shown) desktop::close_dialog(dialog->number());
  // After the view is closed and before the state goes: messages still waiting would otherwise
  // reach a dialog loaded later under the same number.
  drop_messages_of(dialog->number());
  kit().dialogs.erase(kit().selected_dialog);
  kit().selected_dialog = 0;
}

void WDialogShow(Int x, Int y, Int field, ShowKind kind) {
  const auto dialog = kit().dialog();
  if (!dialog) return;
  dialog->x = x;
  dialog->y = y;
  dialog->kind = kind;
  dialog->shown = true;
  // Without a screen even a modal dialog returns at once, since nobody could answer it. Place and
  // kind are recorded all the same.
  if (!kit().visible) return;
  desktop::show_dialog(*dialog);
  if (field > 0) desktop::focus_field(*dialog, field);
  if (kind != ShowKind::modal) return;
  // What else arrives meanwhile is for nobody, but for the end of the program.
  for (const Int number = dialog->number();;) {
    const auto message = wait_for_message();
    const bool answered = message.kind == MessageKind::button || message.kind == MessageKind::close;
    if (answered && message.window == number) return;
    // Put back into the queue, so that the program's own loop also learns that the main window is
    // to close.
    if (message.kind == MessageKind::close && message.window == 0) return post_message(message);
  }
}

void WDialogTitle(std::string_view title) {
  const auto dialog = kit().dialog();
  if (!dialog) return;
  dialog->title = without_padding(title);
  if (kit().visible && dialog->shown) desktop::refresh_title(*dialog);
}

void WDialogSetField(Int field) {
  const auto dialog = kit().dialog();
  if (dialog && kit().visible && dialog->shown) desktop::focus_field(*dialog, field);
}

Int dialog_information(DialogInformation item) {
  const auto dialog = kit().dialog();
  if (!dialog) return 0;
  return item == DialogInformation::width ? pixels_across(dialog->description->width)
                                          : pixels_down(dialog->description->height);
}

void WDialogPutString(Int field, std::string_view text) {
  put_text(field, std::string(without_padding(text.substr(0, text.find('\0')))));
}

std::string WDialogGetString(Int field) {
  const auto found = kit().field(field);
  return found ? found->text : "";
}

void put_integer_field(Int field, Int value) {
  put_text(field, std::to_string(value));
}

Int get_integer_field(Int field) {
  constexpr double largest = std::numeric_limits<Int>::max();
  const auto found = kit().field(field);
  // Rounds halves away from zero, so `2.5` gives 3 and `-2.5` gives -3. Clamping comes while the
  // value is still a double, because converting one beyond the range of Int is undefined.
  return found ? Int(std::clamp(std::round(typed_number<Double>(*found)), -largest, largest)) : 0;
}

void put_real_field(Int field, Real value, std::string_view format) {
  const auto found = kit().field(field);
  if (!found) return;
  // The caller's format goes first, then the field's own, then a general one.
  if (format.empty()) format = found->description->style.format;
  if (format.empty()) format = "(G13.5)";
  put_text(field, trimmed(base::format_line(format, {value})));
}

Real get_real_field(Int field) {
  const auto found = kit().field(field);
  return found ? typed_number<Real>(*found) : 0;
}

void WDialogPutCheckBox(Int field, bool on) {
  put_text(field, on ? "1" : "0");
}

bool WDialogGetCheckBox(Int field) {
  return WDialogGetString(field) == "1";
}

void WDialogFieldState(Int field, Int state) {
  const auto found = kit().field(field);
  if (!found) return;
  found->enabled = state != 0;
  refresh(*found);
}

Int get_field_state(Int field) {
  const auto found = kit().field(field);
  return found && found->enabled ? 1 : 0;
}

void WDialogClearField(Int field) {
  const auto found = kit().field(field);
  if (!found) return;
  found->text.clear();
  found->entries.clear();
  found->choice = 0;
  // An emptied bar stands at its lowest value, which need not be 0. The range itself is kept.
  found->position = found->lowest;
  refresh(*found);
}

void WDialogRangeProgressBar(Int field, Int lowest, Int highest) {
  const auto found = kit().field(field);
  if (!found) return;
  found->lowest = lowest;
  found->highest = highest;
  refresh(*found);
}

void WDialogPutProgressBar(Int field, Int value) {
  const auto found = kit().field(field);
  if (!found) return;
  found->position = value;
  refresh(*found);
}

Int get_progress_bar(Int field) {
  const auto found = kit().field(field);
  return found ? found->position : 0;
}

void WDialogPutMenu(Int field, std::span<const std::string> entries, Int chosen) {
  const auto found = kit().field(field);
  if (!found) return;
  found->entries.assign(entries.begin(), entries.end());
  found->choice = chosen;
  refresh(*found);
}

Int get_menu_choice(Int field) {
  const auto found = kit().field(field);
  return found ? found->choice : 0;
}

void WGridLabelColumn(Int field, Int column, std::string_view label) {
  // Row 0 of the cells holds the headings; the rows of data start at 1.
  WGridPutCellString(field, column, 0, label);
}

void WGridPutCellString(Int field, Int column, Int row, std::string_view text) {
  const auto found = kit().field(field);
  if (!found) return;
  found->cells[{row, column}] = without_padding(text);
  refresh(*found);
}

void WMessageBox(std::string_view text, std::string_view title, BoxIcon icon) {
  if (kit().visible) {
    desktop::show_message_box(without_padding(text), without_padding(title), icon);
  } else {
    message_box_log(without_padding(title), without_padding(text));
  }
}

std::string choose_file(std::string_view title, std::string_view filter, std::string_view proposed, bool for_saving) {
  // An empty text stands for no file, both without a screen and when the person chose none.
  if (!kit().visible) return "";
  // The proposed path is turned into the host's form for the file chooser, and the answer is
  // turned back for the program.
  const auto chosen = desktop::choose_file(title, filter, host_path(proposed), for_saving);
  return chosen.empty() ? "" : system_path(chosen);
}

}  // namespace platform
