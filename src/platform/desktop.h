#pragma once
#include <string>
#include <string_view>

#include "platform/kit_state.h"

// What a person sees of the kit's state, and what the person does. The only place that knows the window library.
// Nothing here is called unless `connect` succeeded.

namespace platform::desktop {

/// Connects to the display. False when there is none. When it goes away later, as at a log-out, the kit is no longer
/// visible and the main window gets a close request.
bool connect();

/// Pixels of the screen.
void find_screen_size(Int& width, Int& height);

void open_window(Int handle);
void close_window(Int handle);
/// Shows a changed title, drawing or file.
void refresh_window(Int handle);
/// Reads place and size back from the screen.
void read_geometry(Int handle);

void show_dialog(DialogState& dialog);
void close_dialog(Int dialog);
void refresh_title(const DialogState& dialog);
void refresh_field(const DialogState& dialog, const FieldState& field);
void focus_field(const DialogState& dialog, Int field);

/// Draws what has changed and takes what the person did, for at most this time; returns early when something happened.
void handle_events(Int milliseconds);

void show_message_box(std::string_view text, std::string_view title, BoxIcon icon);
std::string choose_file(std::string_view title, std::string_view filter, const std::string& proposed, bool for_saving);

}  // namespace platform::desktop
