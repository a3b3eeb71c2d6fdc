#pragma once
#include <span>
#include <string_view>

#include "base/types.h"

// Drawing into the selected window. A window keeps its drawing and shows it again whenever it must.

namespace platform {

struct Point {
  Real x, y;
};

/// The edges of the whole drawing area in the caller's own units, y upwards. Holds until the next call.
void IGrUnits(Real left, Real bottom, Real right, Real top);

/// Colour of what follows, 0 to 255: 16 hues of 16 shades each, from dark to light.
void IGrColourN(Int colour);

enum class Fill { outline = 0, solid = 4 };
void select_fill(Fill fill);

/// A closed outline through all points.
void draw_polygon(std::span<const Point> points);
/// The line through all points, not closed.
void draw_line(std::span<const Point> points);
/// `radius` along x; the height is `radius` times `height_ratio`.
void draw_ellipse(Point centre, Real radius, Real height_ratio);
void draw_circle(Point centre, Real radius);
void IGrRectangle(Real left, Real bottom, Real right, Real top);

/// This machine has no sound service: the call has no effect.
void WPlaySound(std::string_view file, Int flags);

}  // namespace platform
