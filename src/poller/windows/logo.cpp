/*
 * Paints the logo in layers, each covering part of the one before, so the order of drawing
 * matters: background, rounded squares, figure, then letters. Coordinates are fixed and the units
 * are changed between the layers, which places and stretches them; a step that relies on certain
 * units sets them first. The blinking comes last and paints only the eyelid over the finished
 * figure. It holds up the caller until its count is done or a message waits.
 */
#include "poller/windows/logo.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <numbers>
#include <span>

#include "base/date_time.h"
#include "platform/drawing.h"
#include "platform/events.h"
#include "poller/windows/logo_shapes.h"
#include "records/poller_state.h"

namespace poller {

namespace {

using platform::Fill;
using platform::IGrColourN;
using platform::IGrUnits;
using platform::Point;

/// Palette numbers of one style.
struct Colours {
  // `background` also colours the letters; `third` fills the innermost square and draws the
  // figure's lines.
  Int background, first, second, third, inner_letters;
};
constexpr Colours first_style = {0, 165, 0, 143, 175};
constexpr Colours second_style = {170, 175, 155, 175, 165};

void use_whole_area() {
  IGrUnits(5, 7, 30, 28);
}

void draw_shape(std::span<const Point> shape, Real right = 0, Real up = 0) {
  // Sized by `body`, so a shape passed here may have at most as many points as that one.
  Point moved[std::size(logo_shapes::body)];
  std::transform(shape.begin(), shape.end(), moved, [&](Point p) { return Point{p.x + right, p.y + up}; });
  platform::draw_polygon({moved, shape.size()});
}

/// A square with its corners rounded off: it reaches `radius` beyond `low` and `high` on every side.
void draw_rounded_square(Real low, Real high, Real radius) {
  constexpr int steps = 10;  // a corner's points, 10 degrees apart
  const Point corners[] = {{low, low}, {high, low}, {high, high}, {low, high}};
  Point outline[4 * steps];
  for (int i = 0; i < 4 * steps; ++i) {
    const int corner = i / steps;
    // Corner 0 turns from 180 to 270 degrees: with 10, 25 and radius 2.5 it runs from (7.5, 10) to
    // (10, 7.5). The next one starts at 270, so the polygon joins them by a straight side.
    const double angle = (180 + 90 * corner + 10 * (i % steps)) * std::numbers::pi / 180;
    outline[i] = {Real(corners[corner].x + radius * std::cos(angle)),
                  Real(corners[corner].y + radius * std::sin(angle))};
  }
  platform::draw_polygon(outline);
}

void draw_figure(const Colours& colours) {
  // These units span 16.98 in height where the whole area has 21, so the figure comes out about
  // 1.24 times as tall.
  IGrUnits(5, 9.2f, 30, 26.18f);
  IGrColourN(colours.second);
  draw_shape(logo_shapes::ice_behind);
  draw_shape(logo_shapes::ice_in_front);
  draw_shape(logo_shapes::body);
  platform::select_fill(Fill::outline);
  IGrColourN(colours.third);
  // The body a second time, now as a contour over its own filling.
  draw_shape(logo_shapes::body);
  platform::draw_line(logo_shapes::fore_leg);
  platform::draw_line(logo_shapes::belly);
  platform::draw_line(logo_shapes::hind_leg);

  platform::select_fill(Fill::solid);
  constexpr Point eye = {21.72085f, 22.0672f};
  IGrColourN(colours.first);
  platform::draw_ellipse(eye, 0.14378f, 0.06f / 0.14378f);
  IGrColourN(0);
  platform::draw_circle(eye, 0.03f);
  IGrColourN(223);
  platform::draw_circle({23.45f, 21.75f}, 0.15f);

  IGrColourN(colours.third);
  // The first point of each of these shapes must stay its toe: the claws are set to the left of
  // it.
  for (const Real toe : {logo_shapes::body[0].x, logo_shapes::fore_leg[0].x, logo_shapes::hind_leg[0].x}) {
    for (const int claw : {1, 2}) {
      const Real x = toe - Real(claw) * 0.24763f;
      const Point triangle[] = {{x, 12.5f}, {x - 0.09375f, 12.65f}, {x - 0.1f, 12.5f}};
      platform::draw_polygon(triangle);
    }
  }
}

void draw_emblem(const Colours& colours, bool tall) {
  platform::select_fill(Fill::solid);
  use_whole_area();
  IGrColourN(colours.background);
  platform::IGrRectangle(5, 7, 30, 28);
  // Stretches the outer square alone. It reaches from 7.5 to 27.5, beyond both ends of 8 to 27, so
  // its rim runs off the top and bottom.
  if (tall) IGrUnits(5, 8, 30, 27);
  IGrColourN(colours.first);
  draw_rounded_square(10, 25, 2.5f);
  use_whole_area();
  IGrColourN(colours.second);
  draw_rounded_square(11, 24, 0.5f);
  IGrColourN(colours.third);
  draw_rounded_square(11.2f, 23.8f, 0.4f);
  draw_figure(colours);
}

struct Sound {
  const char* file;
  Int pause;  // ms
};
// Sound n is entry n - 1; the choices by the clock use the same numbers.
constexpr Sound sounds[] = {{"bear1.wav", 6000}, {"bear2.wav", 3000}, {"bear3.wav", 5000}, {"sheep.wav", 1500}};

/// The sound of this moment: that of the last of these seconds of the minute that is over. 0 = none.
Int sound_of_the_clock() {
  struct Choice {
    Int second, sound;
  };
  constexpr Choice choices[] = {{5, 1},  {10, 2}, {15, 3}, {23, 4}, {25, 1}, {30, 2},
                                {35, 3}, {40, 1}, {45, 2}, {50, 3}, {55, 1}};
  const Int second = Int(base::seconds_of_day()) % 60;
  Int sound = 0;
  for (const auto& choice : choices) {
    // The last match wins, so the seconds must ascend. Second 12 gives sound 2, from 10; seconds 0
    // to 5 give none.
    if (choice.second < second) sound = choice.sound;
  }
  return sound;
}

/// Whether somebody did something. The message stays for the caller.
bool message_waits() {
  const auto message = platform::peek_message();
  if (message.kind == platform::MessageKind::none) return false;
  platform::post_message(message);
  return true;
}

/// The eyelid at rest, moved up to the eye.
constexpr Real lid_rise = 0.56f;

void draw_open_lid() {
  draw_shape(logo_shapes::lid, 0, lid_rise);
  draw_shape(logo_shapes::lid_corner, 0, lid_rise);
}

void draw_closed_lid() {
  Point lid[std::size(logo_shapes::lid)];
  std::copy(std::begin(logo_shapes::lid), std::end(logo_shapes::lid), lid);
  const Real low = lid[0].y, high = lid[3].y;
  // Lowers each point by its share of the height: the highest by 0.25, one halfway up by 0.125,
  // one level with point 0 not at all.
  for (const int point : {1, 2, 3}) lid[point].y -= 0.25f * (lid[point].y - low) / (high - low);
  draw_shape(lid, 0, lid_rise);
}

void blink(const Colours& colours, Int blinks, Int chosen_sound) {
  constexpr Int endless = 999;
  platform::select_fill(Fill::solid);
  // The lid is placed in these units, not in those of the figure, where the eye's height of 22.07
  // corresponds to about 22.91 here.
  use_whole_area();
  // Two blinks make three frames: the extra last one has no wait or sound and leaves the lid
  // painted in its resting colours.
  for (Int frame = 1; frame <= blinks + 1; ++frame) {
    const Int sound = chosen_sound >= 1 ? chosen_sound : sound_of_the_clock();
    const bool last = frame == blinks + 1;
    // Looked for once a frame, so a message can wait about 7 s: one second and the longest pause.
    if (message_waits()) return;
    if (!last) platform::wait_milliseconds(1000);
    IGrColourN(colours.third);
    draw_open_lid();
    IGrColourN(colours.second);
    draw_closed_lid();
    // A chosen number beyond the table plays nothing, and the clock isn't asked either.
    if (!last && sound >= 1 && sound <= Int(std::size(sounds))) {
      const auto& played = sounds[sound - 1];
      platform::WPlaySound(records::poller_state.data_path.str() + played.file, 0);
      platform::wait_milliseconds(played.pause);
    }
    IGrColourN(colours.third);
    draw_closed_lid();
    IGrColourN(colours.second);
    draw_open_lid();
    // The loop's increment makes this 1, so the count starts again and only a waiting message ends
    // it.
    if (last && blinks >= endless) frame = 0;
  }
}

}  // namespace

void draw_logo() {
  const auto& state = records::poller_state;
  draw_blinking_logo(state.logo_mode, state.logo_blinks, state.logo_sound, state.logo_draw);
}

void draw_blinking_logo(Int mode, Int blinks, Int sound, Int draw) {
  const auto& colours = mode == 2 ? second_style : first_style;
  const bool tall = mode == 3;
  if (draw != 2) {
    draw_emblem(colours, tall);
    // Puts the letters into the lower rim of the outer square: their 0 to 9 takes about 5 to 14 %
    // of the window's height, the rim 2 to 17 %.
    IGrUnits(-24, -5.5f, 61, tall ? 88 : 100);
    if (!tall) draw_logo_letters(colours.background, colours.inner_letters);
  }
  // Mode 2 passes 0, which leaves just the last frame: the lid is painted once, without wait or
  // sound.
  if (blinks >= 1) blink(colours, mode == 2 ? 0 : blinks, sound);
}

void draw_logo_letters(Int letter_colour, Int inner_colour) {
  const auto draw_r = [&](Real right) {
    IGrColourN(letter_colour);
    draw_shape(logo_shapes::letter_r, right);
    IGrColourN(inner_colour);
    draw_shape(logo_shapes::bowl_of_r, right);
    draw_shape(logo_shapes::legs_of_r, right);
  };
  platform::select_fill(Fill::solid);
  IGrColourN(letter_colour);
  draw_shape(logo_shapes::letter_f);
  draw_r(0);
  // `draw_r` leaves the inner colour set.
  IGrColourN(letter_colour);
  draw_shape(logo_shapes::letter_i);
  draw_shape(logo_shapes::letter_g);
  // The third argument is height over width: 4.5 up and down from 4.5 fills 0 to 9. The smaller
  // ellipse below leaves a ring 1 thick at the sides, top and bottom.
  platform::draw_ellipse({28.5f, 4.5f}, 2.5f, 4.5f / 2.5f);
  IGrColourN(inner_colour);
  platform::draw_ellipse({28.5f, 4.5f}, 1.5f, 3.5f / 1.5f);
  draw_r(logo_shapes::last_r);
}

}  // namespace poller
