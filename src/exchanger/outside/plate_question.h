#pragma once
#include <string>
#include <vector>

#include "exchanger/outside/plate_duty.h"
#include "exchanger/outside/plate_fluids.h"

// What the plate library is asked, and its input file.

namespace exchanger {

/// The library and the exchanger record count the sides alike.
constexpr int hot_side = 0, cold_side = 1;

struct PlatePackSide {
  std::string channel_type;  // empty: a design tries all
  Int passes = 1;
  Int channels = 0;  // per pass, of a given pack
  Int inlets = 1, outlets = 1;
  Real allowed_drop = 0;  // kPa; 0: the library's own limit
};

struct PlateQuestion {
  PlateDuty duty;
  /// Find the pack for the duty. Else the pack is given, and the answer is the refrigerant's temperature at which it
  /// has `margin` to spare; with two liquids the margin that it has.
  bool design = true;
  Real margin = 0;  // %
  bool flooded = false;
  Real quality = 0;  // of the refrigerant: leaving a flooded evaporator, entering a dry one
  PlatePackSide side[2];
  std::vector<std::string> models;  // a design answers with the smallest pack of these
  Int material = 0;
  Real thickness = 0.5f;  // mm

  /// The side on which the refrigerant boils or condenses; -1 with two liquids.
  int refrigerant_side() const;
  /// What flows on the other side, or sides.
  const PlateSide& liquid(int index) const { return duty.side[duty.sides() == 2 ? index : 0]; }
};

constexpr const char* plate_input_file = "HXRATE.INP";
constexpr const char* plate_property_files[] = {"HXHOT.PRP", "HXCOLD.PRP"};

/// The text of the input file. `fluids` are those of the hot and the cold side.
std::string plate_input_text(const PlateQuestion& question, const PlateFluid (&fluids)[2]);

}  // namespace exchanger
