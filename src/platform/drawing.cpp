#include "platform/drawing.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "platform/desktop.h"
#include "platform/kit_state.h"

namespace platform {

namespace {

struct {
  Real left = 0, bottom = 0, right = 1, top = 1;
  Int colour = 0;
  Fill fill = Fill::solid;
} pen;

/// Whether an area hides everything that was drawn before.
bool covers_window(const Shape& shape) {
  if (!shape.filled || shape.points.size() > 5) return false;
  Real left = 1, right = 0, bottom = 1, top = 0;
  for (const auto& point : shape.points) {
    // A corner must lie in a corner of the window or outside.
    if ((point.x > 0 && point.x < 1) || (point.y > 0 && point.y < 1)) return false;
    left = std::min(left, point.x), right = std::max(right, point.x);
    bottom = std::min(bottom, point.y), top = std::max(top, point.y);
  }
  return shape.points.size() >= 4 && left <= 0 && right >= 1 && bottom <= 0 && top >= 1;
}

void draw(std::span<const Point> points, bool closed, bool filled) {
  if (points.empty() || pen.right == pen.left || pen.top == pen.bottom) return;
  Shape shape{.points = {}, .colour = pen.colour, .filled = filled};
  for (const auto& point : points) {
    shape.points.push_back(
        {(point.x - pen.left) / (pen.right - pen.left), (point.y - pen.bottom) / (pen.top - pen.bottom)});
  }
  if (closed && !filled) shape.points.push_back(shape.points.front());
  auto& window = kit().window();
  if (covers_window(shape)) window.drawing.clear();
  window.drawing.push_back(std::move(shape));
  if (kit().visible) desktop::refresh_window(kit().selected_window);
}

}  // namespace

void find_palette_colour(Int colour, unsigned char (&rgb)[3]) {
  const Int hue = colour / 16 % 16, shade = colour % 16;
  const double light = shade / 15.0;
  for (int i = 0; i < 3; ++i) {
    // Hue 0 is grey; the others go round the colour circle, a third of it between red, green and blue.
    const double turn = 2 * std::numbers::pi * ((hue - 1) / 15.0 - i / 3.0);
    const double tint = hue == 0 ? 0 : 0.5 * std::cos(turn) * (1 - std::abs(2 * light - 1));
    rgb[i] = static_cast<unsigned char>(std::lround(255 * std::clamp(light + tint, 0.0, 1.0)));
  }
}

void IGrUnits(Real left, Real bottom, Real right, Real top) {
  pen.left = left, pen.bottom = bottom, pen.right = right, pen.top = top;
}

void IGrColourN(Int colour) {
  pen.colour = std::clamp(colour, 0, 255);
}

void select_fill(Fill fill) {
  pen.fill = fill;
}

void draw_polygon(std::span<const Point> points) {
  draw(points, true, pen.fill == Fill::solid);
}

void draw_line(std::span<const Point> points) {
  draw(points, false, false);
}

void draw_ellipse(Point centre, Real radius, Real height_ratio) {
  constexpr int corners = 72;
  Point points[corners];
  for (int i = 0; i < corners; ++i) {
    const double angle = 2 * std::numbers::pi * i / corners;
    points[i] = {Real(centre.x + radius * std::cos(angle)), Real(centre.y + radius * height_ratio * std::sin(angle))};
  }
  draw_polygon(points);
}

void draw_circle(Point centre, Real radius) {
  draw_ellipse(centre, radius, 1);
}

void IGrRectangle(Real left, Real bottom, Real right, Real top) {
  const Point corners[] = {{left, bottom}, {right, bottom}, {right, top}, {left, top}};
  draw_polygon(corners);
}

void WPlaySound(std::string_view, Int) {}

}  // namespace platform
