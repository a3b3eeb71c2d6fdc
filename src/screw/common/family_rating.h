#pragma once
#include "base/types.h"
#include "records/screw_package_options.h"
#include "records/stage.h"
#include "records/stage_data.h"

// What the rating of a screw stage asks of a compressor family, and what the family answers.

namespace screw {

/// Where the heat of the injected oil goes.
enum class OilCooling : Int {
  injection = 1,            // into liquid refrigerant that is injected into the compressor
  low_stage_injection = 2,  // the same on a low stage
  water = 3,                // into an oil cooler with water or brine
  refrigerant = 4,          // into an oil cooler with boiling refrigerant
};

/// Answers of all family ratings. The dispatcher raises the message that belongs to each.
namespace rated {
constexpr Status good = 0;
constexpr Status unknown_compressor = 1;   // family, model, drive letter or port
constexpr Status unknown_refrigerant = 2;  // no properties
constexpr Status no_compression = 3;       // discharge pressure not above suction pressure
constexpr Status wrong_refrigerant = 4;    // the family has no efficiencies for it
constexpr Status wrong_speed = 5;
constexpr Status property_failure = 6;
constexpr Status outside_validity = 7;    // of the refrigerant's properties
constexpr Status no_efficiencies = 8;     // not at this operating point
constexpr Status no_reference = 9;        // reference compressor without data
constexpr Status no_speed_found = 10;     // for the load
constexpr Status no_part_load = 13;       // rated, but not at this load
constexpr Status injection_refused = 14;  // oil cooling by injection, not possible with the refrigerant
}  // namespace rated

constexpr Int free_volume_ratio = 999;  // port number of a compressor that is set to any volume ratio

/// One compressor at one of its ports. Whoever asks has filled `records::cycle_state` with the states of the operating
/// point between the flanges; a family leaves it as it is. Temperatures in °C, temperature differences in K.
struct FamilyRating {
  // The compressor
  Int type_code = 0;
  Text<4> family_code;
  Text<3> model_number;
  Text<1> length_letter, drive_letter;
  bool has_part_load = true;  // else it runs at full load only
  records::Stage stage = records::Stage::high;
  Int port_number = 1;
  Real volume_ratio = 0;  // comes back within the range of the model

  // Its operating point. In a transfer computation `te` and `tc` are pressures in Pa for the refrigerants from code 30.
  Int medium = 0;
  Real te = 0, tc = 0;  // at evaporator and condenser
  Real suction_line_loss = 0, discharge_line_loss = 0;
  Real suction_temperature = 0;  // gas
  Real liquid_subcooling = 0;
  Real speed = 0;          // 1/s; comes back when it follows from the load
  Real maximum_speed = 0;  // 1/s; comes back when the family knows it
  Real load = 100;         // %; comes back as the machine can run it
  Int economizer_mode = records::economizer::none;

  // Its oil. What is 0 comes back with the value of the family; with `oil_number` 0 flow and temperature always do.
  OilCooling oil_cooling = OilCooling::refrigerant;
  Int oil_number = 0;
  Real oil_flow = 0;               // m³/s
  Real oil_inlet_temperature = 0;  // °C
  Real oil_heat_capacity = 0;      // kJ/(kg K)
  Real oil_density = 0;            // kg/m³

  // 0: the family's own curves. 1, 2: those for another refrigerant between the same pressures, corrected by two
  // factors; `reference_refrigerant` is its medium code, or those of up to three as a·10000 + b·100 + c.
  Int reference_level = 0;
  Int reference_refrigerant = 0;
  Real volumetric_correction = 1, power_correction = 1;

  // The answer
  Real volumetric_efficiency = 0, isentropic_efficiency = 0;  // at the load
  Real swept_volume_flow = 0;                                 // m³/s
  Real mass_flow = 0;                                         // kg/s
  Real cooling_capacity = 0;                                  // kW
  Real shaft_power = 0;                                       // kW
  records::MinimumLoadResults minimum_load;                   // load, mass flow and power; the rest follows from them

  Real suction_saturation() const { return te - suction_line_loss; }
  Real discharge_saturation() const { return tc + discharge_line_loss; }
};

}  // namespace screw
