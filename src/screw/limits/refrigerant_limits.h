#pragma once
#include "screw/limits/limits_by_family.h"

// The envelope that a refrigerant gives most of the screw compressors, whatever their size.

namespace screw {

/// Temperatures in °C. A line that is missing sets no limit.
struct RefrigerantLimits {
  Int medium;
  records::TemperatureLimits limits;
  records::Line upper, lower;  // of the pressure ratio
  Real booster_below;          // condensing below this, a compressor can only be a low stage
  // A single-stage unit with oil cooled by injected liquid needs this condensing temperature, with economizer the
  // second one, and gets no hotter than the third.
  records::Line injection, injection_economizer;
  Real injection_tc_max;
  Real female_drive_tc_max[2];  // of the sizes 110 and 128, and of larger ones, where the female rotor is driven

  bool allows_injection() const { return bool(injection); }
};

/// None for a refrigerant without limits.
const RefrigerantLimits* find_refrigerant_limits(Int medium);

/// Where the oil of a single-stage unit can be cooled by injected liquid: from the line (at least `lowest`, °C
/// condensing) up to `highest`. False when there is no room between them.
bool test_injection_window(LimitCheck& check, const records::Line& line, Real lowest, Real highest);

/// Oil cooling by injection: not with every refrigerant, and in a single-stage unit only between two temperatures.
/// False when the compressor can't run like this at all.
bool test_injection(LimitCheck& check, const RefrigerantLimits& row);
bool test_injection_economizer(LimitCheck& check, const RefrigerantLimits& row);

/// Whether the point lies above the upper line, or its pressure difference above 20 bar; raises what it must.
bool test_upper_line(LimitCheck& check, const RefrigerantLimits& row);

/// What a family's diagram shows.
struct EnvelopeShape {
  records::TemperatureLimits limits;
  records::Line lower;
  Real female_drive_max = 999;  // °C condensing
  Real difference_max = 20;     // bar
  bool booster_line = false;    // where the low stages begin
};

/// Corners 2 and 3: between them the pressure difference bounds the upper line and the highest condensing temperature.
struct DifferenceEdge {
  records::TemperaturePair low, high;
};
DifferenceEdge find_difference_edge(Int medium, const RefrigerantLimits& row, const EnvelopeShape& shape);

/// Lines 1 to 4: female drive, booster, injection, injection with economizer. Flags those that the point lies beyond.
void draw_refrigerant_lines(LimitCheck& check, const RefrigerantLimits& row, const EnvelopeShape& shape,
                            const DifferenceEdge& edge);

}  // namespace screw
