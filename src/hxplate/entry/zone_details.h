#pragma once
#include <string>

#include "hxplate/plates/calculation_object.h"

// DETAILS.OUT: a dry evaporator or a condenser split into its zones, each with coefficients, area and mean difference.

namespace hxplate {

/// Above this quality a point counts as superheated.
inline constexpr float dry_quality = 0.99999f;

/// The refrigerant's film coefficients over those with which the zones together would need exactly the pack's area.
struct AlphaCorrections {
  float superheat = 1, two_phase = 1;
};

struct ZoneDetails {
  std::string text;
  AlphaCorrections corrections;
};

/// Of the current candidate. Only counter-current ratings of the own zone model are split; every text ends with the
/// wall's conductance. A zone without a profile segment has coefficients that are not a number.
ZoneDetails zone_details(const CalculationObject& calculation);

}  // namespace hxplate
