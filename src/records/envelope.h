#pragma once
#include <string_view>

#include "records/operating_limits.h"

// Shapes of an operating envelope, and how they get into the diagram that `OperatingLimits` describes.

namespace records {

/// A line in °C: TC = slope·TE + intercept. Slope 0 and intercept 0: there is none.
struct Line {
  double slope = 0, intercept = 0;

  explicit constexpr operator bool() const { return slope != 0 || intercept != 0; }
  constexpr Real tc_at(double te) const { return Real(slope * te + intercept); }
  constexpr Real te_at(double tc) const { return Real((tc - intercept) / slope); }  // not for a level line
};

/// Not for points above each other.
constexpr Line line_through(const TemperaturePair& a, const TemperaturePair& b) {
  const double slope = (double(b.tc) - a.tc) / (double(b.te) - a.te);
  return {slope, a.tc - slope * a.te};
}

/// The temperatures in °C between which a compressor may run.
struct TemperatureLimits {
  Real te_min, te_max, tc_min, tc_max;
};

constexpr TemperaturePair unused_point = {-999, -999};

/// Empties the diagram.
void clear_envelope(OperatingLimits& envelope);

/// The axes and the rectangle of the diagram.
void draw_limits(OperatingLimits& envelope, const TemperatureLimits& limits, std::string_view designation);

/// Line `number` (1 to 20) of the diagram. Charts tell the lines apart by `kind`.
void draw_line(OperatingLimits& envelope, int number, int kind, const TemperaturePair& start,
               const TemperaturePair& end);

}  // namespace records
