#pragma once
#include "kesto/package_records.h"

// The rating of a single-stage system around one screw compressor package, as hosts ask for it. Units: °F, psia, psi,
// lbm/min, tons of refrigeration, kBtu/h, hp, rpm.

namespace kesto {

struct PackageRatingInput {
  Int refrigerant = 0;  // RurodUru's index
  Int oil = 0;
  Int family = 0, model = 0;
  Real load = 0;  // %
  Real drive_speed = 0;
  Logical volume_ratio_given;
  Real volume_ratio = 0;
  OilCooling oil_cooling = OilCooling::thermosyphon;
  PumpOption pump_option = PumpOption::none;  // one without a name: that of the last rating
  Real bearing_oil_temperature = 0, main_oil_temperature = 0;
  Real evaporating_temperature = 0, superheat = 0;
  Real condensing_temperature = 0, subcooling = 0;
  Real suction_line_drop = 0, suction_line_superheat = 0;
  Real discharge_line_drop = 0, discharge_line_cooling = 0;
  PortChoice port_choice = PortChoice::automatic;
  InjectionDifferential injection_differential = InjectionDifferential::psi_60;
  InjectionPort injection_port = InjectionPort::none;  // read when the choice is `given`
  Real injection_target = 0;                           // the discharge temperature that liquid injection holds
  Logical economizer;
  EconomizerKind economizer_kind = EconomizerKind::flash;
  Real economizer_leaving_difference = 0, economizer_superheat = 0;
  Real economizer_line_superheat = 0, economizer_line_drop = 0;
  Logical economizer_pressure_fixed;
  Real economizer_pressure = 0;
  Logical side_load;
  Real side_capacity = 0, side_temperature = 0, side_superheat = 0;
  Real side_line_superheat = 0, side_line_drop = 0;
};
static_assert(sizeof(PackageRatingInput) == 38 * 4);

struct PackageRatingOutput {
  Text<16> page_name;  // without its folder, closed by a NUL
  Real capacity = 0, side_capacity = 0;
  Real power = 0;
  Real condenser_heat = 0;
  Real suction_flow = 0, total_flow = 0, injection_flow = 0;
  Real suction_temperature = 0, suction_pressure = 0;
  Real discharge_pressure = 0, pressure_ratio = 0;
  Real discharge_temperature = 0, discharge_saturation_temperature = 0;
  Real discharge_volume = 0;  // ft³/lbm
  Real oil_density = 0;       // lbm/ft³ at the discharge temperature
  Real oil_flow = 0;          // gpm
  Real liquid_pressure = 0, injection_port_pressure = 0;
  InjectionPort injection_port = InjectionPort::none;
  Real bearing_oil_load = 0, main_oil_load = 0, oil_cooling_load = 0;
  Real liquid_temperature = 0;  // in front of the main expansion valve
  Real economizer_temperature = 0;
  Real side_line_drop = 0;
  Real flash_gas = 0;
  Real economizer_capacity_gain = 0, economizer_power_share = 0;  // %
  Real minimum_load = 0;                                          // fraction
};
static_assert(sizeof(PackageRatingOutput) == 132);

/// Rates, and leaves a page of errors and warnings in the temporary folder. A failure shows a box, answers a status of
/// `rating_status` or of the property library, and leaves `output` as it was.
Status rate_package_with_page(const PackageRatingInput& input, PackageRatingOutput& output);
constexpr auto RATINGLINK_DRAV1 = rate_package_with_page;

/// The same without a page: the page name is blank.
Status rate_package(const PackageRatingInput& input, PackageRatingOutput& output);

/// The same for a plant that has to run with the liquid that there is: where no port leaves the injection valve its
/// pressure difference, the port is chosen without one, and `low_feed_pressure` tells whether any liquid goes that way.
Status rate_package_with_any_feed(PackageRatingInput input, PackageRatingOutput& output, bool& low_feed_pressure);

/// All that the last rating of either kind has found; after a failure, as far as it got.
const SystemRatingRecord& last_rating();

}  // namespace kesto
