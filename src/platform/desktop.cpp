#include "platform/desktop.h"

#include <FL/Fl.H>
#include <FL/Fl_Double_Window.H>
#include <FL/Fl_File_Chooser.H>
#include <FL/Fl_Menu_Bar.H>
#include <FL/Fl_Text_Display.H>
#include <FL/fl_ask.H>
#include <FL/fl_draw.H>
#include <FL/x.H>
#include <signal.h>

#include <algorithm>
#include <cctype>
#include <cmath>
#include <filesystem>
#include <memory>
#include <utility>

#include "platform/desktop_dialog.h"
#include "platform/peer_queue.h"

namespace platform::desktop {

namespace {

/// Draws what the window keeps.
class Canvas : public Fl_Widget {
 public:
  Canvas(int handle, int x, int y, int w, int h) : Fl_Widget(x, y, w, h), handle_(handle) {}

 protected:
  void draw() override {
    fl_push_clip(x(), y(), w(), h());
    fl_rectf(x(), y(), w(), h(), FL_BACKGROUND_COLOR);
    for (const auto& shape : kit().windows[handle_].drawing) draw_shape(shape);
    fl_pop_clip();
  }

 private:
  void draw_shape(const Shape& shape) const {
    unsigned char rgb[3];
    find_palette_colour(shape.colour, rgb);
    fl_color(rgb[0], rgb[1], rgb[2]);
    if (shape.filled) {
      fl_begin_complex_polygon();
    } else {
      fl_begin_line();
    }
    for (const auto& point : shape.points) fl_vertex(x() + point.x * w(), y() + (1 - point.y) * h());
    if (shape.filled) {
      fl_end_complex_polygon();
    } else {
      fl_end_line();
    }
  }

  int handle_;
};

void on_menu_command(Fl_Widget*, void* command) {
  post_message({.kind = MessageKind::menu, .value = Int(reinterpret_cast<fl_intptr_t>(command))});
}

void on_close(Fl_Widget*, void* handle) {
  if (!handle && Fl::event() == FL_SHORTCUT && Fl::event_key() == FL_Escape) {
    // In a main window it would end the program by accident, unless its dialog has a button to cancel.
    constexpr Int cancel_button = 2;
    for (auto& [number, dialog] : kit().dialogs) {
      if (dialog.shown && dialog.inside_main_window() && dialog.find(cancel_button))
        post_message({.kind = MessageKind::button, .window = number, .value = cancel_button});
    }
    return;
  }
  post_message({.kind = MessageKind::close, .window = Int(reinterpret_cast<fl_intptr_t>(handle))});
}

/// The main window or a child window: a menu bar if it has one, and below it the drawing or a text file.
class Frame : public Fl_Double_Window {
 public:
  Frame(int handle, int x, int y, int w, int h, std::span<const MenuItem> menu)
      : Fl_Double_Window(std::max(x, 0), std::max(y, 0), w, h + (menu.empty() ? 0 : menu_bar_height)), handle_(handle) {
    if (x < 0 || y < 0) force_position(0);
    if (!menu.empty()) add_menu(menu);
    canvas_ = new Canvas(handle, 0, top(), w, h);
    end();
    size_range(100, 60);
    resizable(nullptr);  // dialogs inside keep their size
    callback(on_close, reinterpret_cast<void*>(fl_intptr_t(handle)));
  }

  ~Frame() override {
    if (viewer_) viewer_->buffer(nullptr);  // it would outlive its text
  }

  /// Whether it has been on the screen.
  bool drawn() const { return drawn_; }
  int top() const { return menu_ ? menu_bar_height : 0; }

  void resize(int new_x, int new_y, int new_w, int new_h) override {
    const bool other_size = new_w != w() || new_h != h();
    Fl_Double_Window::resize(new_x, new_y, new_w, new_h);
    if (!other_size) return;
    if (menu_) menu_->size(new_w, menu_bar_height);
    canvas_->size(new_w, new_h - top());
    if (viewer_) viewer_->size(new_w, new_h - top());
    redraw();
    post_message({.kind = MessageKind::resized, .window = handle_});
  }

  void refresh(const WindowState& window) {
    copy_label(window.description.title.str().c_str());
    if (!window.viewed_file.empty() && window.viewed_file != shown_file_) view_file(window.viewed_file);
    redraw();  // all of it: dialogs lie on the drawing
  }

 protected:
  void draw() override {
    Fl_Double_Window::draw();
    drawn_ = true;
  }

 private:
  void add_menu(std::span<const MenuItem> items) {
    menu_ = new Fl_Menu_Bar(0, 0, w(), menu_bar_height);
    menu_->textsize(12);
    for (const auto& item : items) {
      const std::string popup = item.popup;
      const auto path = popup.empty() ? std::string(item.text) : popup + "/" + item.text;
      // The library itself answers Alt with the underlined letter of a popup only.
      const auto underlined = path.find('&') + 1;
      const int key = popup.empty() && underlined > 0 ? FL_ALT + std::tolower(path[underlined]) : 0;
      menu_->add(path.c_str(), key, on_menu_command, reinterpret_cast<void*>(fl_intptr_t(item.command)));
    }
  }

  void view_file(const std::string& file) {
    shown_file_ = file;
    if (!viewer_) {
      begin();
      viewer_ = new Fl_Text_Display(0, top(), w(), h() - top());
      end();
      viewer_->textfont(FL_COURIER);
      viewer_->textsize(12);
      viewer_->buffer(text_);
    }
    text_.loadfile(file.c_str());
  }

  int handle_;
  bool drawn_ = false;
  Fl_Menu_Bar* menu_ = nullptr;
  Canvas* canvas_ = nullptr;
  Fl_Text_Display* viewer_ = nullptr;
  Fl_Text_Buffer text_;
  std::string shown_file_;
};

Frame* frames[most_child_windows + 1];
// Never destroyed: the display may be gone when the process ends.
auto& dialogs = *new std::map<Int, std::unique_ptr<DialogView>>;
bool handling = false;  // events are being handled: what changes now is drawn afterwards

/// Shows a change at once, also in the middle of a long computation.
void show_changes() {
  if (!handling) handle_events(0);
}

bool display_is_lost = false;  // for good: the library can't open another one

/// The library would end the process, in the middle of a job.
void outlive_display(Display* display) {
  signal(SIGPIPE, SIG_IGN);  // from drawing on it
  XSetIOErrorHandler([](Display*) { return 0; });
  const auto go_on = [](Display*, void*) {
    if (std::exchange(display_is_lost, true)) return;
    kit().visible = false;
    post_message({.kind = MessageKind::close});
  };
  XSetIOErrorExitHandler(display, go_on, nullptr);
}

/// An open menu has a loop of its own, in which no job is taken. It is closed when the program is to end, or when
/// nobody has chosen anything for a while.
void watch_menu(void*) {
  constexpr double interval = 0.2, longest_choice = 10;  // s
  static double open_for = 0;
  open_for = Fl::grab() ? open_for + interval : 0;
  if (Fl::grab() && (end_was_requested() || open_for > longest_choice)) {
    Fl::e_keysym = FL_Escape;
    Fl::grab()->handle(FL_KEYBOARD);
  }
  Fl::repeat_timeout(interval, watch_menu);
}

Int in_pixels(Int units, int whole) {
  return Int((whole - 1) * static_cast<long long>(units) / 9999);
}

}  // namespace

bool connect() {
  static bool connected = false;
  if (connected) return !display_is_lost;
  // The library would end the process itself if it found no display.
  Display* display = XOpenDisplay(nullptr);
  if (!display) return false;
  fl_open_display(display);
  outlive_display(display);
  Fl::add_timeout(0, watch_menu);
  Fl::set_font(FL_HELVETICA, " Helvetica");
  Fl::set_font(FL_HELVETICA_BOLD, "BHelvetica");
  Fl::set_font(FL_TIMES, " Times");
  Fl::set_font(FL_TIMES_BOLD, "BTimes");
  fl_message_hotspot(0);
  fl_font(FL_HELVETICA, label_size);
  const std::string letters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz";
  kit().letter_width = Int(std::ceil(fl_width(letters.c_str()) / double(letters.size())));
  connected = true;
  return true;
}

void find_screen_size(Int& width, Int& height) {
  width = Fl::w();
  height = Fl::h();
}

void open_window(Int handle) {
  const auto& window = kit().windows[handle];
  const auto& placed = window.description;
  Fl_Group::current(nullptr);
  Frame* const main = frames[0];
  if ((placed.options & inside_main_window) && main) {
    const int width = main->w(), height = main->h() - main->top();
    main->begin();
    frames[handle] = new Frame(handle, in_pixels(placed.x, width), main->top() + in_pixels(placed.y, height),
                               in_pixels(placed.width, width), in_pixels(placed.height, height), {});
    main->end();
  } else {
    frames[handle] = new Frame(handle, placed.x, placed.y, placed.width, placed.height, find_menu(placed.menu));
    if (placed.options & owned_by_main_window) frames[handle]->set_non_modal();
  }
  frames[handle]->refresh(window);
  frames[handle]->show();
  // Only when it is there does it know its place.
  for (int i = 0; i < 100 && !frames[handle]->drawn(); ++i) handle_events(10);
  post_message({.kind = MessageKind::exposed, .window = handle});
  show_changes();
}

void close_window(Int handle) {
  if (!frames[handle]) return;
  if (handle == 0) {
    for (auto dialog = dialogs.begin(); dialog != dialogs.end();) {
      const bool inside = kit().dialogs.at(dialog->first).inside_main_window();
      dialog = inside ? dialogs.erase(dialog) : std::next(dialog);
    }
  }
  frames[handle]->hide();
  Fl::delete_widget(frames[handle]);
  frames[handle] = nullptr;
  show_changes();
}

void refresh_window(Int handle) {
  if (!frames[handle]) return;
  frames[handle]->refresh(kit().windows[handle]);
  // A drawing of many shapes is shown when it is complete.
}

void read_geometry(Int handle) {
  auto& placed = kit().windows[handle].description;
  const auto frame = frames[handle];
  if (!frame || (placed.options & inside_main_window)) return;
  placed.x = frame->x();
  placed.y = frame->y();
  placed.width = frame->w();
  placed.height = frame->h() - frame->top();
}

void show_dialog(DialogState& dialog) {
  Fl_Group::current(nullptr);
  auto& view = dialogs[dialog.number()];
  Frame* const main = dialog.inside_main_window() ? frames[0] : nullptr;
  int x = dialog.x, y = dialog.y;
  if (main) {
    // Given on the screen, needed in the window; it may lie no further than inside.
    x = std::clamp(x - main->x(), 0, std::max(0, main->w() - pixels_across(dialog.description->width)));
    y = std::clamp(y - main->y(), 0, std::max(0, main->h() - main->top() - pixels_down(dialog.description->height))) +
        main->top();
  }
  view.reset();
  view = std::make_unique<DialogView>(dialog, main, x, y);
  show_changes();
}

void close_dialog(Int dialog) {
  dialogs.erase(dialog);
  show_changes();
}

void refresh_title(const DialogState& dialog) {
  if (const auto view = dialogs.find(dialog.number()); view != dialogs.end()) view->second->retitle(dialog.title);
}

void refresh_field(const DialogState& dialog, const FieldState& field) {
  const auto view = dialogs.find(dialog.number());
  if (view == dialogs.end()) return;
  view->second->refresh(field);
  show_changes();
}

void focus_field(const DialogState& dialog, Int field) {
  if (const auto view = dialogs.find(dialog.number()); view != dialogs.end()) view->second->focus(field);
}

void handle_events(Int milliseconds) {
  if (handling) return;
  handling = true;
  static int watched = -1;
  if (watched != peer_socket()) {
    if (watched >= 0) Fl::remove_fd(watched);
    watched = peer_socket();
    if (watched >= 0) Fl::add_fd(watched, [](int, void*) { take_in_peer_data(); });
  }
  Fl::wait(milliseconds / 1000.0);
  notice_left_field();
  handling = false;
}

/// Ends the library's own dialogs, which have a loop of their own, when the program is asked to end.
class EndWatch {
 public:
  EndWatch() { Fl::add_timeout(interval, look); }
  ~EndWatch() { Fl::remove_timeout(look); }
  EndWatch(const EndWatch&) = delete;
  EndWatch& operator=(const EndWatch&) = delete;

 private:
  static constexpr double interval = 0.2;  // s
  static void look(void*) {
    if ((end_was_requested() || !kit().visible) && Fl::modal()) Fl::modal()->hide();
    Fl::repeat_timeout(interval, look);
  }
};

void show_message_box(std::string_view text, std::string_view title, BoxIcon icon) {
  if (end_was_requested()) return;
  const EndWatch watch;
  fl_close = fl_ok;
  fl_message_title(std::string(title).c_str());
  const auto label = plain_label(text);
  if (icon == BoxIcon::plain) {
    fl_message("%s", label.c_str());
  } else {
    fl_alert("%s", label.c_str());
  }
}

/// The chooser forgets the slash that leads out of its folder. It also completes a typed name and leaves the cursor
/// inside, so that the next letter lands there.
void mend_typed_path() {
  static std::string last;
  static bool was_at_end = false;
  const auto input = dynamic_cast<Fl_Input_*>(Fl::focus());
  if (!input) return;
  if (input->size() == 0 && *Fl::event_text() == '/') input->value("/");
  if (input->value() != last) {
    if (was_at_end && input->position() == input->mark()) input->position(input->size());
    last = input->value();
  }
  was_at_end = std::max(input->position(), input->mark()) == input->size();
}

/// Mends after each key: on a busy machine several of them wait to be handled at once.
class TypingWatch {
 public:
  TypingWatch() { Fl::event_dispatch(handle); }
  ~TypingWatch() { Fl::event_dispatch(nullptr); }
  TypingWatch(const TypingWatch&) = delete;
  TypingWatch& operator=(const TypingWatch&) = delete;

 private:
  static int handle(int event, Fl_Window* window) {
    const int handled = Fl::handle_(event, window);
    mend_typed_path();
    return handled;
  }
};

std::string choose_file(std::string_view title, std::string_view filter, const std::string& proposed, bool for_saving) {
  // "words|*.XML|" in any case of the letters.
  const auto start = filter.find('|') + 1;
  std::string pattern = std::string(filter.substr(0, start == 0 ? 0 : start - 1)) + " (";
  for (const char c : filter.substr(start, filter.find('|', start) - start)) {
    const bool letter = std::isalpha(static_cast<unsigned char>(c));
    pattern += letter ? std::string{'[', char(std::toupper(c)), char(std::tolower(c)), ']'} : std::string(1, c);
  }
  pattern += ')';
  const std::string caption(title);  // the chooser keeps its address
  Fl_File_Chooser chooser(proposed.c_str(), pattern.c_str(),
                          for_saving ? Fl_File_Chooser::CREATE : Fl_File_Chooser::SINGLE, caption.c_str());
  chooser.preview(0);
  const EndWatch watch;
  const TypingWatch typing;
  for (;;) {
    chooser.show();
    while (chooser.shown() && kit().visible) Fl::wait();
    const std::string chosen = kit().visible && chooser.count() > 0 && chooser.value() ? chooser.value() : "";
    if (!for_saving || !std::filesystem::exists(chosen)) return chosen;
    const std::string name = plain_label(chosen);
    if (fl_choice("%s\nThere is such a file. Replace it?", "Cancel", "Replace", nullptr, name.c_str()) == 1)
      return chosen;
    if (end_was_requested() || !kit().visible) return "";
  }
}

}  // namespace platform::desktop
