#pragma once
#include "base/types.h"

// Media, pressures and line losses of a whole plant.

namespace refrig {

/// Sets medium slot 1 up for the plant refrigerant and slots 3 to 6 for the secondary media that are refrigerants.
/// Slot 1 is current afterwards. Status 1: a set-up failed.
void set_up_plant_media(Status& status);
constexpr auto QH1068 = set_up_plant_media;

/// Saturation temperatures in °C at both pressures and the temperature drops in K that belong to the pressure drops
/// (all in Pa): dew line on the low side, bubble line on the high side. Status 1: no model for this code, 2: a failure.
void convert_line_pressure_drops(Int medium, Real low_pressure, Real high_pressure, Real low_pressure_drop,
                                 Real high_pressure_drop, Real& low_saturation, Real& high_saturation, Real& low_drop,
                                 Real& high_drop, Status& status);
constexpr auto QH1494 = convert_line_pressure_drops;

/// Splits `composite` (c, b·100 + c or a·10000 + b·100 + c) into three medium codes; in mode 1 that is all. Otherwise
/// also the evaporating and condensing pressures in Pa of `medium` with the line losses (K), their ratio, and the
/// saturation temperatures in °C of the three media at them.
/// Status 1: saturation pressure failed, 2: a saturation temperature failed, 3: no model for `medium`, 4: no model for
/// one of the three codes.
void find_compressor_pressures(Int mode, Int medium, Int composite, Real te, Real tc, Real suction_line_drop,
                               Real discharge_line_rise, Int (&codes)[3], Real (&low_saturation)[3],
                               Real (&high_saturation)[3], Real& evaporating_pressure, Real& condensing_pressure,
                               Real& pressure_ratio, Status& status);
constexpr auto QH1379 = find_compressor_pressures;

/// Writes the pressure change that belongs to `factor` kelvin at `celsius` for the plant refrigerant, with its unit and
/// without blanks ("0.12bar"). On failure `text` stays as it is.
void write_pressure_change(Real celsius, Real factor, Text<20>& text);
constexpr auto QH0485 = write_pressure_change;

}  // namespace refrig
