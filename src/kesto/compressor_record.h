#pragma once
#include <array>
#include <string_view>

#include "kesto/package_codes.h"
#include "kesto/package_oils.h"
#include "kestofluids/ruroduru_states.h"

// One oil-injected screw compressor while it is rated. Units: °F, psia, psi, lbm/min, ft³/min, Btu/lbm, hp, rpm; oil in
// US gallons. The names are views of the tables' texts, without padding.

namespace kesto {

using State = kestofluids::RurodUruState;

/// The volume ratio that the gas has reached when a thread passes each port.
struct PortRatios {
  double port_1 = 0, oil = 0, port_2 = 0, port_4 = 0, port_8 = 0;
  constexpr double side() const { return port_2; }
};

struct CompressorLimits {
  double lowest_speed = 0, highest_speed = 0;
  double highest_discharge_pressure = 0;
  double lowest_suction_temperature = 0, highest_suction_temperature = 0;
  double highest_discharge_temperature = 0, highest_temperature_differential = 0;
  double highest_bearing_oil_temperature = 0;
};

/// The places of the bearings. The three `axial` ones stand for the thrust set that carries the load.
namespace bearing {
// clang-format off
enum : std::size_t {
  male_inlet, male_outlet, female_inlet, female_outlet,
  male_axial, male_thrust, male_counter_thrust,
  female_axial, female_thrust, female_counter_thrust,
  drive_inlet, drive_outlet, drive_axial, drive_thrust, drive_counter_thrust,
  count
};
// clang-format on
}  // namespace bearing

struct BearingSet {
  std::string_view name{};
  Int count = 1;
};

struct CompressorGeometry {
  std::string_view name{};
  Int family = 0, model = 0;
  Int model_number = 0;  // decides the efficiency data and the oil passages
  CompressorKind kind = CompressorKind::continuous;
  VolumeRatioControl control = VolumeRatioControl::fixed;
  double fixed_volume_ratio = 0, volume_ratio_variant = 0;
  std::string_view gear{};
  double rotor_diameter = 0;  // mm, of the male rotor
  double swept_volume = 0;    // ft³ per revolution of the male rotor
  Int male_lobes = 0, female_lobes = 0;
  double discharge_port_area = 0;  // in²; below 0: not known
  PortRatios ports{};
  double side_line_diameter = 0, side_line_length = 0;  // inch
  double minimum_load = 0;                              // fraction
  CompressorLimits limits{};
  std::array<BearingSet, bearing::count> bearings{};
  bool has_drive_bearings = false;
};

/// Of the main oil injection; inch.
struct Orifice {
  double line_bore = 0;
  double nominal_bore = 0;  // scales the flow of the model size's own orifice
  double bore = 0;
  std::string_view designation{};
};

struct GearRecord {
  std::string_view name{};
  std::array<double, 2> values{};
  Int driving_teeth = 0, driven_teeth = 0;
  std::array<double, 5> further_values{};
  double mean_value = 0;
  double ratio = 1;  // male rotor speed over drive speed
};

/// Three quantities at each of ten positions of both shaft ends.
struct ShaftGeometry {
  using End = std::array<std::array<double, 10>, 3>;
  End inlet{}, outlet{};
};

/// No routine computes the loads and lives: they stay 0.
struct BearingSlot {
  std::string_view name{};
  Int count = 0;
  double load = 0, life = 0;
  double speed = 0;
  std::array<double, 11> data{};
};

struct OilStream {
  double temperature = 0, supply_pressure = 0;
  double volume_flow = 0;  // gpm
  double mass_flow = 0;
  OilProperties properties;  // at its temperature
};

/// An efficiency is the value of the data times its corrections.
struct Efficiency {
  double value = 0;
  double data = 0, tip_speed = 1;
  double at_speed = 0;  // the product of these two, within 5 to 100 %
  double part_load = 1, liquid_injection = 1, volume_ratio = 1;
};

struct CompressorRatingRecord {
  // What is rated.
  Int family = 0, model = 0;
  Int refrigerant = 0, oil = 0;
  Arrangement arrangement = Arrangement::second;
  OilCooling oil_cooling = OilCooling::thermosyphon;
  OilFlowType oil_flow_type = OilFlowType::given;
  double load = 0;  // %; comes back as the load that the compressor can hold
  double drive_speed = 0;
  bool volume_ratio_given = false;
  double given_volume_ratio = 0;

  // From the tables.
  CompressorGeometry geometry;
  Orifice orifice;
  GearRecord gear;
  ShaftGeometry shaft;
  std::array<BearingSlot, bearing::count> bearings{};

  // Gas. Suction state, discharge pressure and side flange state are given.
  State suction, discharge, internal_discharge, isentropic_discharge;
  double suction_flow = 0, total_flow = 0;  // total: with side flow and injected liquid
  double suction_volume_flow = 0, discharge_volume_flow = 0;
  double pressure_ratio = 0, isentropic_exponent = 0;
  double volume_ratio = 0, required_volume_ratio = 0, data_volume_ratio = 0;
  Efficiency volumetric, adiabatic;
  bool substitute_data_announced = false;  // the box about another refrigerant's efficiencies comes once

  // Side port.
  State side_flange, side_internal;  // in front of the side line and behind it
  State side_no_flow, side_mix;      // in the thread, without and with the side gas
  double side_flow = 0;              // what is wanted; comes back as what is taken
  double most_side_flow = 0;
  double side_share = 0;  // % of that
  double side_line_drop = 0;

  // Drive.
  double power = 0, suction_gas_power = 0, side_gas_power = 0;
  double torque = 0;  // ft lbf
  double male_speed = 0, female_speed = 0;
  double tip_speed = 0;  // ft/s

  // Oil. The suction oil is given by its mass, and takes the place of gas.
  OilStream main_oil, bearing_oil, suction_oil;
  double oil_volume_flow = 0, oil_mass_flow = 0;  // of all three
  State oil_port_no_flow;
  double orifice_pressure_difference = 0;

  // Liquid injection.
  State liquid;
  InjectionPort injection_port = InjectionPort::none;
  double injection_flow = 0;
  double injection_port_pressure = 0, injection_pressure_difference = 0;

  /// ft³/min at full load.
  double swept_flow() const { return geometry.swept_volume * male_speed; }
};

}  // namespace kesto
