/*
 * Builds FLTK widgets for the fields of a dialog and keeps them in step with the kit's state, in
 * both directions. A view creates, styles and fills its widgets once, and later changes of the
 * state reach them through `refresh`. The other way, callbacks write what the person typed or
 * chose into the state and, except for plain typing, post a message for the program. The table
 * `links` joins the two sides: it leads from a widget to numbers and not to pointers, so a late
 * callback for an unloaded dialog finds no state to write to.
 */
#include "platform/desktop_dialog.h"

#include <FL/Fl.H>
#include <FL/Fl_Box.H>
#include <FL/Fl_Button.H>
#include <FL/Fl_Check_Button.H>
#include <FL/Fl_Choice.H>
#include <FL/Fl_Input.H>
#include <FL/Fl_Progress.H>
#include <FL/Fl_Table.H>
#include <FL/fl_draw.H>

#include <algorithm>

#include "platform/desktop.h"

namespace platform::desktop {

namespace {

/// Which field of which dialog a widget shows.
struct FieldLink {
  Int dialog = 0, field = 0;
};
// Never destroyed: views that are still open when the process ends take their widgets out of it.
auto& links = *new std::map<const Fl_Widget*, FieldLink>;
// The field that had the focus when `notice_left_field` last looked. Held as numbers, it may
// outlast its dialog; `state_of` then gives null.
FieldLink last_focus;

FieldLink link_of(const Fl_Widget* widget) {
  // A widget that is not in the table, or null when nothing has the focus, gives 0 for both
  // numbers.
  const auto found = links.find(widget);
  return found == links.end() ? FieldLink{} : found->second;
}

FieldState* state_of(const FieldLink& link) {
  const auto dialog = kit().dialogs.find(link.dialog);
  return dialog == kit().dialogs.end() ? nullptr : dialog->second.find(link.field);
}

void post_change(const FieldLink& link) {
  // The same number as field left and field entered tells that the value changed in place.
  // `notice_left_field` never posts such a pair.
  post_message({MessageKind::field_left, link.dialog, link.field, link.field});
}

void on_button(Fl_Widget* widget, void*) {
  // Comes first, so that the message about the field just left is posted before that of the
  // button.
  notice_left_field();
  const auto link = link_of(widget);
  post_message({.kind = MessageKind::button, .window = link.dialog, .value = link.field});
}

void on_check_box(Fl_Widget* widget, void*) {
  notice_left_field();
  const auto link = link_of(widget);
  // The state is written before the message is posted, so whoever handles the message reads the
  // new value.
  if (const auto field = state_of(link)) field->text = static_cast<Fl_Check_Button*>(widget)->value() ? "1" : "0";
  post_change(link);
}

void on_menu(Fl_Widget* widget, void*) {
  notice_left_field();
  const auto link = link_of(widget);
  // FLTK counts entries from 0 and gives -1 for none; the state counts from 1 and has 0 for none.
  if (const auto field = state_of(link)) field->choice = static_cast<Fl_Choice*>(widget)->value() + 1;
  post_change(link);
}

void on_typing(Fl_Widget* widget, void*) {
  // Keeps the raw text at each keystroke and posts nothing. A half-typed number may be out of
  // range, so checking waits until the field is left.
  if (const auto field = state_of(link_of(widget))) field->text = static_cast<Fl_Input*>(widget)->value();
}

/// Closing a dialog by its frame, or with Escape, is its cancel command.
void on_close(Fl_Widget*, void* dialog) {
  // The dialog's number itself travels in the pointer, so nothing has to be kept alive for it.
  // This callback replaces FLTK's own, which would hide the window; the dialog stays open until
  // the program closes it.
  post_message({.kind = MessageKind::button, .window = Int(reinterpret_cast<fl_intptr_t>(dialog)), .value = 2});
}

/// Takes Return while it has the focus. Otherwise the dialog's default button would get it, whatever else was chosen.
class Button : public Fl_Button {
 public:
  Button(int x, int y, int w, int h, const char* text, bool is_default)
      : Fl_Button(x, y, w, h, text), is_default_(is_default) {}

  int handle(int event) override {
    const bool is_return = Fl::event_key() == FL_Enter || Fl::event_key() == FL_KP_Enter;
    // FLTK sends FL_KEYBOARD to the widget with the focus, and offers the key as FL_SHORTCUT when
    // it was not used. So the default button gets Return only if the focused widget left it.
    // Returning 1 ends the search for a taker.
    if (is_return && ((event == FL_KEYBOARD && Fl::focus() == this) || (event == FL_SHORTCUT && is_default_))) {
      take_focus();  // as with a click: a field that was being filled in is left, and counts
      do_callback();
      return 1;
    }
    return Fl_Button::handle(event);
  }

 private:
  const bool is_default_;
};

class GridView : public Fl_Table {
 public:
  GridView(int x, int y, int w, int h) : Fl_Table(x, y, w, h) {
    col_header(1);
    // A table is a group and collects new widgets from its constructor on. Without this, the
    // fields made next would become its children.
    end();
  }

  void fill(const FieldState& field) {
    // A copy, so drawing does not depend on the dialog's state still being there. The size follows
    // from the highest places used: a single cell at row 3, column 2 gives 3 rows and 2 columns,
    // and no cells give an empty table.
    cells_ = field.cells;
    Int last_row = 0, last_column = 0;
    for (const auto& [place, text] : cells_) {
      last_row = std::max(last_row, place.first);
      last_column = std::max(last_column, place.second);
    }
    rows(last_row);
    cols(last_column);
    redraw();
  }

 protected:
  void draw_cell(TableContext context, int row, int column, int x, int y, int w, int h) override {
    if (context != CONTEXT_CELL && context != CONTEXT_COL_HEADER) return;
    const bool heading = context == CONTEXT_COL_HEADER;
    // The table counts from 0 and the cells from 1, with row 0 for the headings. The table's cell
    // 0, 0 is thus found at 1, 1, and the heading above it at 0, 1.
    const auto cell = cells_.find({heading ? 0 : row + 1, column + 1});
    fl_push_clip(x, y, w, h);
    fl_draw_box(heading ? FL_THIN_UP_BOX : FL_BORDER_BOX, x, y, w, h, heading ? FL_BACKGROUND_COLOR : FL_WHITE);
    fl_color(FL_FOREGROUND_COLOR);
    fl_font(FL_HELVETICA, label_size);
    // The last argument turns off FLTK's symbols, so an `@` is drawn as it is and needs no
    // `plain_label`.
    if (cell != cells_.end()) fl_draw(cell->second.c_str(), x, y, w, h, FL_ALIGN_CENTER, nullptr, 0);
    fl_pop_clip();
  }

 private:
  std::map<std::pair<Int, Int>, std::string> cells_;
};

Fl_Color colour_of(const Colour& colour, Fl_Color otherwise) {
  // A red above 255 marks a colour that was not set.
  if (colour.red > 255) return otherwise;
  return fl_rgb_color(uchar(colour.red), uchar(colour.green), uchar(colour.blue));
}

/// A frame with its title on the upper line.
Fl_Widget* make_group(const char* title, int x, int y, int w, int h) {
  const auto frame = new Fl_Box(FL_ENGRAVED_FRAME, x, y, w, h, "");
  if (!*title) return frame;
  fl_font(FL_HELVETICA, label_size);
  // FLTK keeps the pointer to this title, not a copy, so the text must live as long as the widget.
  // The width is measured in the font set just before.
  const auto label = new Fl_Box(FL_FLAT_BOX, x + 8, y - 7, int(fl_width(title)) + 8, 14, title);
  label->labelsize(label_size);
  return frame;
}

Fl_Widget* make_widget(const FieldDescription& field, int x, int y, int w, int h) {
  switch (field.kind) {
    case FieldKind::group:
      return make_group(field.text, x, y, w, h);
    case FieldKind::label:
    case FieldKind::centred_label:
      return new Fl_Box(FL_FLAT_BOX, x, y, w, h, "");
    case FieldKind::text:
    case FieldKind::integer:
    case FieldKind::real: {
      // A box and not an input: nothing can be typed, and `refresh` shows its text as a label.
      if (field.style.read_only) return new Fl_Box(FL_THIN_DOWN_BOX, x, y, w, h, "");
      const auto input = new Fl_Input(x, y, w, h);
      input->when(FL_WHEN_CHANGED);
      input->callback(on_typing);
      return input;
    }
    case FieldKind::check_box: {
      const auto box = new Fl_Check_Button(x, y, w, h, field.text);
      box->callback(on_check_box);
      return box;
    }
    case FieldKind::button:
    case FieldKind::default_button: {
      const auto button = new Button(x, y, w, h, field.text, field.kind == FieldKind::default_button);
      button->callback(on_button);
      return button;
    }
    case FieldKind::menu: {
      const auto menu = new Fl_Choice(x, y, w, h);
      menu->callback(on_menu);
      return menu;
    }
    case FieldKind::progress_bar: {
      const auto bar = new Fl_Progress(x, y, w, h);
      bar->selection_color(fl_rgb_color(0, 90, 180));
      return bar;
    }
    case FieldKind::grid:
      return new GridView(x, y, w, h);
  }
  return new Fl_Box(x, y, w, h);
}

/// Pixels at 96 to the inch.
int letter_size(const FieldStyle& style) {
  // 8 points give 32 / 3 = 10, and 1 more makes 11, the same as `label_size`.
  return style.font_points * 4 / 3 + 1;
}

void style_widget(Fl_Widget& widget, const FieldDescription& field) {
  const auto& style = field.style;
  const bool label = field.kind == FieldKind::label || field.kind == FieldKind::centred_label;
  const int size = letter_size(style);
  Fl_Font font = style.serif ? FL_TIMES : FL_HELVETICA;
  if (style.bold) font += FL_BOLD;
  widget.labelsize(size);
  widget.labelfont(font);
  widget.labelcolor(colour_of(style.text, FL_FOREGROUND_COLOR));
  if (label || style.read_only) {
    const bool centred = style.centred || field.kind == FieldKind::centred_label;
    widget.align((centred ? FL_ALIGN_CENTER : FL_ALIGN_LEFT) | FL_ALIGN_INSIDE | FL_ALIGN_CLIP);
    widget.color(colour_of(style.background, FL_BACKGROUND_COLOR));
  } else if (const auto input = dynamic_cast<Fl_Input*>(&widget)) {
    input->textsize(size);
    input->color(colour_of(style.background, FL_BACKGROUND2_COLOR));
  } else if (const auto menu = dynamic_cast<Fl_Choice*>(&widget)) {
    menu->textsize(size);
  }
}

/// Dialogs are laid out for a narrow font. In a wider one a label gets smaller letters instead of losing its end.
void fit_label(Fl_Widget& widget, const FieldStyle& style) {
  constexpr int smallest = 8;  // pixels; what is too long even then is cut
  const auto fits = [&] {
    int width = 0, height = 0;
    widget.measure_label(width, height);
    return width + 6 <= widget.w();
  };
  // Starts from the full size each time, so that a shorter text gets its large letters back. A
  // font of 8 points is tried at 11, 10, 9 and 8 pixels.
  widget.labelsize(letter_size(style));
  while (!fits() && widget.labelsize() > smallest) widget.labelsize(widget.labelsize() - 1);
  // Clipping would take the underscores too.
  widget.align(fits() ? widget.align() & ~FL_ALIGN_CLIP : widget.align() | FL_ALIGN_CLIP);
}

void fill_menu(Fl_Choice& menu, const FieldState& field) {
  menu.clear();
  for (const auto& entry : field.entries) {
    // Added one by one and then named: a `/` in an entry would make it a submenu.
    const int index = menu.add("?", 0, nullptr);
    menu.replace(index, entry.c_str());
  }
  // Choice 0 becomes -1, which leaves the menu without a chosen entry.
  menu.value(field.choice - 1);
}

}  // namespace

std::string plain_label(std::string_view text) {
  std::string label;
  // `a@b` becomes `a@@b`, which FLTK shows with a single `@`.
  for (const char c : text) label.append(c == '@' ? 2 : 1, c);
  return label;
}

void notice_left_field() {
  const auto focus = link_of(Fl::focus());
  // A focus outside the known fields is ignored: the last field counts as left only when another
  // one is entered.
  if (focus.field == 0 || (focus.dialog == last_focus.dialog && focus.field == last_focus.field)) return;
  const auto left = last_focus;
  // Moved on before the checks below, so the next call compares with the new field even when the
  // old one no longer exists.
  last_focus = focus;
  const auto field = state_of(left);
  if (!field) return;
  settle_field(*field);
  refresh_field(kit().dialogs.at(left.dialog), *field);
  // Going from field 3 to field 5 of one dialog posts 3 and 5; going to a field of another dialog
  // posts 3 and 0, as a field number means something only within its own dialog.
  const Int entered = focus.dialog == left.dialog ? focus.field : 0;
  post_message({MessageKind::field_left, left.dialog, left.field, entered});
}

DialogView::DialogView(const DialogState& dialog, Fl_Window* main, int x, int y) {
  const int width = pixels_across(dialog.description->width), height = pixels_down(dialog.description->height);
  if (main) {
    main->begin();
    group_ = new Fl_Group(x, y, width, height);
    group_->box(FL_FLAT_BOX);
  } else {
    const auto window = new Fl_Double_Window(x, y, width, height);
    window->callback(on_close, reinterpret_cast<void*>(fl_intptr_t(dialog.number())));
    // Must come before the window is shown; FLTK takes no change of this afterwards.
    if (dialog.kind == ShowKind::modal) window->set_modal();
    group_ = window;
    // Widgets are placed relative to their window. A group inside the main window keeps its
    // offset, but in a window of its own the fields start at 0.
    x = y = 0;
  }
  // Frames first: they lie behind what they enclose.
  for (const bool frames : {true, false}) {
    for (const auto& field : dialog.fields) {
      if ((field.description->kind == FieldKind::group) == frames) add_field(dialog.number(), field, x, y);
    }
  }
  group_->end();
  if (main) {
    main->end();
    main->redraw();
  } else {
    retitle(dialog.title);
    group_->show();
  }
}

DialogView::~DialogView() {
  // The widgets live on until FLTK deletes them, so their links go now; a late event then finds no
  // field.
  for (const auto& [number, widget] : widgets_) links.erase(widget);
  if (const auto parent = group_->parent()) {
    parent->redraw();
  } else {
    group_->hide();
  }
  // Not at once: one of its own widgets may be the one that reports.
  Fl::delete_widget(group_);
}

void DialogView::add_field(Int dialog, const FieldState& field, int x, int y) {
  const auto& about = *field.description;
  const auto widget = make_widget(about, x + pixels_across(about.x), y + pixels_down(about.y),
                                  pixels_across(about.width), pixels_down(about.height));
  // Before `refresh`, because fitting the label starts from the alignment set here. `refresh` also
  // needs the entry in `widgets_`, or it would return without filling the widget.
  style_widget(*widget, about);
  widgets_[about.number] = widget;
  links[widget] = {dialog, about.number};
  refresh(field);
}

void DialogView::refresh(const FieldState& field) {
  const auto found = widgets_.find(field.description->number);
  if (found == widgets_.end()) return;
  Fl_Widget* widget = found->second;
  if (field.enabled) {
    widget->activate();
  } else {
    widget->deactivate();
  }
  if (const auto input = dynamic_cast<Fl_Input*>(widget)) {
    // Setting a value moves the cursor, so it is left alone when the text is already there, as it
    // is after typing.
    if (field.text != input->value()) input->value(field.text.c_str());
  } else if (const auto box = dynamic_cast<Fl_Check_Button*>(widget)) {
    box->value(field.text == "1");
  } else if (const auto menu = dynamic_cast<Fl_Choice*>(widget)) {
    fill_menu(*menu, field);
  } else if (const auto bar = dynamic_cast<Fl_Progress*>(widget)) {
    bar->minimum(float(field.lowest));
    bar->maximum(float(field.highest));
    // The inner maximum keeps the bounds in order, as `std::clamp` demands: with lowest 5 and
    // highest 0 the bar is held at 5.
    bar->value(float(std::clamp(field.position, field.lowest, std::max(field.lowest, field.highest))));
  } else if (const auto grid = dynamic_cast<GridView*>(widget)) {
    grid->fill(field);
  } else if (field.description->kind != FieldKind::group) {
    widget->copy_label(plain_label(field.text).c_str());
    fit_label(*widget, field.description->style);
    // The underscores of a font may lie below the label's own box.
    constexpr int below = 5;  // pixels
    if (const auto window = widget->window())
      window->damage(FL_DAMAGE_ALL, widget->x(), widget->y(), widget->w(), widget->h() + below);
  }
  widget->redraw();
}

void DialogView::retitle(const std::string& title) {
  // A dialog inside the main window is a plain group, so this gives null and the title is not
  // shown.
  if (const auto window = group_->as_window()) window->copy_label(title.c_str());
}

void DialogView::focus(Int field) {
  if (const auto found = widgets_.find(field); found != widgets_.end()) found->second->take_focus();
}

}  // namespace platform::desktop
