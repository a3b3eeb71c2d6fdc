#pragma once
#include <string_view>
#include <vector>

#include "kesto/package_records.h"

// What speaks against running a package as it was rated.

namespace kesto {

enum class Finding {
  // System
  oil_compatibility_unknown,
  oil_unusual,
  oil_incompatible,
  // Package
  above_package_pressure,
  near_package_pressure,
  // Compressor
  too_fast,
  too_slow,
  low_suction_flow,
  discharge_too_hot,
  suction_too_cold,
  suction_too_hot,
  discharge_pressure_too_high,
  temperature_differential_too_high,
  bearing_oil_too_hot,
  too_little_oil,
  too_much_oil,
  needs_viton,
  ports_not_checked,
  ports_too_small,
  // Controller, with its default settings
  temperature_cutout,
  temperature_alarm,
  pressure_cutout,
  pressure_alarm,
};

/// In the order above.
std::vector<Finding> check_rating(const SystemRatingRecord& system);

/// "System", "Package", "Compressor" or "Micro".
std::string_view section_of(Finding finding);
std::string_view text_of(Finding finding);

enum class Compatibility : Int { compatible = 0, unknown = 1, unusual = 2, incompatible = 3 };
Compatibility OilRefrigerantCompatibility(Int oil, Int refrigerant);

}  // namespace kesto
