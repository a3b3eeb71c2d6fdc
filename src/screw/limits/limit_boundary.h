#pragma once
#include "screw/limits/limits_by_family.h"

namespace screw {

/// A limit of the condensing temperature that changes its course with the evaporating temperature: level, until one
/// line after the other takes over. All in °C.
struct Boundary {
  Real level;
  struct Piece {
    Real from;  // evaporating
    records::Line line;
  } pieces[5] = {};

  /// Of an upper limit: a piece counts for temperatures below its own.
  Real upper_at(Real te) const {
    Real tc = level;
    for (const Piece& piece : pieces) {
      if (piece.line && te < piece.from) tc = piece.line.tc_at(te);
    }
    return tc;
  }
  /// Of a lower limit: a piece counts for temperatures above its own.
  Real lower_at(Real te) const {
    Real tc = level;
    for (const Piece& piece : pieces) {
      if (piece.line && te > piece.from) tc = piece.line.tc_at(te);
    }
    return tc;
  }
};

/// Tests the point against limits that it has itself: those at its evaporating temperature.
inline void test_boundaries(LimitCheck& check, const records::TemperatureLimits& at_point) {
  if (at_point.tc_min > at_point.tc_max) {
    check.report(Limit::outside_line, {check.point.te, at_point.tc_max});
  } else {
    check.test_saturation(at_point);
  }
}

}  // namespace screw
