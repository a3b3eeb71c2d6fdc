#pragma once
#include <array>
#include <string_view>

#include "kesto/compressor_record.h"

// The working records of a package rating: the system holds the package, the package holds the compressor. Units as in
// compressor_record.h; heat flows in kBtu/h, capacities in tons of refrigeration.

namespace kesto {

constexpr std::string_view no_valve = "None";

/// The constants of the valve equation.
struct ValveLaw {
  double cv = 0;          // gpm of water at 1 psi
  double expansion = 0;   // gas expansion coefficient
  double fixed_drop = 0;  // what it takes before it passes any flow
};

struct ValveRecord {
  std::string_view name = no_valve;
  ValveLaw law;
};

/// Two gas valves in a row.
struct ValveSet {
  ValveOption option = ValveOption::none;
  std::array<ValveRecord, 2> valves;
  ValveLaw combined;
  double drop = 0;
};

/// A valve of the oil circuit at work.
struct CircuitValve : ValveRecord {
  double drop = 0;
  double mass_flow = 0, volume_flow = 0;  // lbm/min, ft³/min
  double oil_temperature = 0;
  double inlet_pressure = 0, outlet_pressure = 0;
};

/// It leads the pump's surplus back to its inlet.
struct ReliefValve : CircuitValve {
  double setting = 0;  // psi
  bool open = false;
};

struct OilPump {
  PumpOption option = PumpOption::none;
  bool running = false;
  double rated_flow = 0;  // gpm
  double rise = 0, inlet_pressure = 0, outlet_pressure = 0;
  double oil_temperature = 0;
  double mass_flow = 0, volume_flow = 0;  // lbm/min, gpm
};

constexpr Int no_standard_package = -1;

struct PackageRecord {
  // What is rated. A standard package brings its own compressor.
  Int series = no_standard_package, index = no_standard_package;
  Int family = 0, model = 0;
  Arrangement arrangement = Arrangement::second;
  Int refrigerant = 0, oil = 0;
  double load = 0;  // %
  bool speed_given = true;
  double drive_speed = 0;
  Frequency frequency = Frequency::hz_60;
  Poles poles = Poles::two;

  // Gas, at the flanges of the package. Of the discharge state only the pressure is given.
  State suction, discharge, side_gas;
  double side_flow_sent = 0, side_flow_taken = 0;
  ValveSet suction_valves, discharge_valves;
  double discharge_extra_drop = 0;  // between the compressor and the discharge valves

  // Oil circuit.
  OilPump pump;
  ReliefValve relief_valve;
  CircuitValve oil_valve;  // in front of the main injection; its Cv is the one it works with
  double oil_valve_table_cv = 0;
  bool oil_circuit_iteration = false, regulated_oil_supply = true;
  double oil_circuit_target = 0;  // the discharge temperature that the oil valve is set to
  double oil_supply_pressure = 0;

  // Oil cooling. The temperatures come back no higher than the gas can make them.
  OilCooling oil_cooling = OilCooling::thermosyphon;
  double main_oil_temperature = 0, bearing_oil_temperature = 0;
  double uncooled_oil_temperature = 0;
  double main_oil_load = 0, bearing_oil_load = 0, oil_cooling_load = 0;

  // Liquid injection.
  State liquid;
  double injection_target = 0;  // the discharge temperature that it holds
  PortChoice port_choice = PortChoice::automatic;
  InjectionDifferential injection_differential = InjectionDifferential::psi_60;
  double injection_flow = 0, injection_load = 0;

  CompressorRatingRecord compressor;
};

/// An evaporator with its suction line.
struct Evaporator {
  double temperature = 0;  // of the saturated vapour
  double superheat = 0, line_superheat = 0, line_drop = 0;
  State dew, inlet, outlet;
  State line_end;  // at the package
  double flow = 0;
  double capacity = 0;
};

struct Condenser {
  double temperature = 0;  // of the saturated liquid
  double subcooling = 0;
  double line_cooling = 0, line_drop = 0;  // of the discharge line
  State inlet, dew, bubble;
  State liquid;  // as it leaves
  double flow = 0;
  double heat = 0;
};

struct Economizer {
  bool fitted = false;  // comes back false when it cannot work
  EconomizerKind kind = EconomizerKind::flash;
  double leaving_difference = 0;  // of the liquid above the saturation temperature
  double superheat = 0, line_superheat = 0, line_drop = 0;
  bool pressure_fixed = false;
  double fixed_pressure = 0;
  State inlet, bubble, dew, vapour;
  State line_end;  // at the side port
  State liquid;    // as it leaves: pressure and enthalpy only
  double flash_gas = 0;
};

struct SystemRatingRecord {
  Int refrigerant = 0;
  Evaporator evaporator;
  double liquid_temperature = 0;  // in front of its expansion valve
  Condenser condenser;
  Economizer economizer;
  Evaporator side_load;      // its capacity is given, and comes back as what the side port allows
  double side_port_use = 0;  // %
  PackageRecord package;
};

}  // namespace kesto
