#pragma once
#include "base/types.h"

// The emblem and the letters below it, drawn over the whole selected window.

namespace poller {

/// Draws the logo as `poller_state` asks for it (logo_mode, logo_blinks, logo_sound, logo_draw).
void draw_logo();
constexpr auto QH1242 = draw_logo;

/// Mode 2: second colours, without blinking; 3: a taller emblem without letters. `blinks` of 999 and more go on until a
/// message waits, which also ends fewer ones. `sound` 0 is chosen by the clock, 1 to 4 that one. `draw` 2 only blinks.
void draw_blinking_logo(Int mode, Int blinks, Int sound, Int draw);
constexpr auto QH1192 = draw_blinking_logo;

/// Draws the letters in the units of the caller: 37 wide and 9 high from 0, 0.
void draw_logo_letters(Int letter_colour, Int inner_colour);
constexpr auto QH1193 = draw_logo_letters;

}  // namespace poller
