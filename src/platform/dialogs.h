#pragma once
#include <span>
#include <string>
#include <string_view>

#include "base/types.h"

// Dialogs: described as data by their owners, addressed by numbers. All field calls act on the selected dialog; a
// number that it does not have is ignored when written and reads as blank or 0, so a missing dialog changes nothing.

namespace platform {

enum class FieldKind {
  label,
  centred_label,
  group,  // a frame with a title
  text,
  integer,
  real,
  check_box,
  button,
  default_button,
  menu,  // a list with one chosen entry
  progress_bar,
  grid,
};

/// Red, green, blue from 0 to 255; 256 = the kit's own.
struct Colour {
  short red = 256, green = 256, blue = 256;
};

struct FieldStyle {
  bool read_only = false;
  bool centred = false;
  Colour text = {};
  Colour background = {};
  const char* format = "";       // of a real field, such as "(f5.1)"
  Real lowest = 0, highest = 0;  // of a number that is typed in; both 0 = any
  short font_points = 8;
  bool bold = false;
  bool serif = false;
};

/// One control. Place and size are dialog units: a quarter of a letter's width, an eighth of its height.
struct FieldDescription {
  Int number;
  FieldKind kind;
  short x, y, width, height;
  const char* text = "";
  FieldStyle style = {};
};

/// A dialog without a caption lies inside the main window, the others are windows of their own.
struct DialogDescription {
  Int number;
  short width, height;  // dialog units
  const char* caption;
  std::span<const FieldDescription> fields;
};

/// Makes a dialog known. The description must live as long as the program.
void register_dialog(const DialogDescription& dialog);

/// Loads a dialog with the start values of its fields and selects it. 0 loaded, 1 nobody registered it: then no dialog
/// is selected.
Status WDialogLoad(Int dialog);
void WDialogSelect(Int dialog);
/// Closes the selected dialog.
void WDialogUnload();

enum class ShowKind {
  modal = 1,     // returns when a button is pressed; at once where no person can
  modeless = 2,  // returns at once
  own_loop = 3,  // returns at once; the caller waits for its messages until it is answered
};
/// Shows the selected dialog at screen position x, y (pixels) with the focus on `field` (-1: the first).
void WDialogShow(Int x, Int y, Int field, ShowKind kind);
void WDialogTitle(std::string_view title);
void WDialogSetField(Int field);

enum class DialogInformation { width = 8, height = 9 };
/// Size of the selected dialog in pixels, 0 without one.
Int dialog_information(DialogInformation item);

void WDialogPutString(Int field, std::string_view text);
std::string WDialogGetString(Int field);
void put_integer_field(Int field, Int value);
Int get_integer_field(Int field);
/// A blank format takes that of the field.
void put_real_field(Int field, Real value, std::string_view format = "");
Real get_real_field(Int field);
void WDialogPutCheckBox(Int field, bool on);
bool WDialogGetCheckBox(Int field);
/// State 0 disabled, 1 enabled. A disabled field keeps its text.
void WDialogFieldState(Int field, Int state);
Int get_field_state(Int field);
void WDialogClearField(Int field);

void WDialogRangeProgressBar(Int field, Int lowest, Int highest);
void WDialogPutProgressBar(Int field, Int value);
Int get_progress_bar(Int field);

/// Fills a menu field; `chosen` counts from 1, 0 = none.
void WDialogPutMenu(Int field, std::span<const std::string> entries, Int chosen);
Int get_menu_choice(Int field);

void WGridLabelColumn(Int field, Int column, std::string_view label);
void WGridPutCellString(Int field, Int column, Int row, std::string_view text);

enum class BoxIcon { plain, warning, error };
/// A message box with an OK button. Where no person can answer, it goes to `message_box_log` and is answered at once.
void WMessageBox(std::string_view text, std::string_view title, BoxIcon icon = BoxIcon::plain);

/// Receives the boxes that nobody sees, title and text. At the start it writes to standard error.
extern void (*message_box_log)(std::string_view title, std::string_view text);

/// Lets the user choose a file; `filter` is "words|*.XML|", `proposed` a first name. Blank when cancelled or where no
/// person can answer.
std::string choose_file(std::string_view title, std::string_view filter, std::string_view proposed, bool for_saving);

}  // namespace platform
