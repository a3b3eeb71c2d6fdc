#pragma once
#include <vector>

#include "hxcore/march/side_duty.h"

namespace hxcore {

/// The plate as the march walks it.
struct Zones {
  std::vector<ZoneData> list;
  int elements;
  double plate_area;  // m² of one plate
  double area;        // m² of the pack
  double length;      // m
};

/// The geometries of the cards with complete Reynolds ranges, for the two sides at their present flows.
Zones SetupZone(const Cards& cards, const BySide<SideDuty>& duties);

/// 0 to 1: what is left of the heat flux when the two outer channels, which have one wall only, are counted in.
/// `conductance` is that of one plate, W/K.
double ChannelCountCorrection(const BySide<SideDuty>& duties, int modules, double conductance);

}  // namespace hxcore
