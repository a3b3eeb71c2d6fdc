#pragma once
#include "base/types.h"
#include "records/stage.h"

// Oil separators of screw compressors. The results go to the stage's entry in `oil_equipment_results` and to its
// messages.

namespace screw {

enum class SeparatorMode : Int { select = 1, check = 2 };

/// Separator of the second brand's models: one for each model, judged by the speed of the gas in it.
void size_oil_separator(SeparatorMode mode, records::Stage stage);
constexpr auto QH0786 = size_oil_separator;

/// Separator from the catalogue for all other screws: the smallest that takes the gas and the oil, or whether the
/// stored one still does.
void select_catalogue_separator(SeparatorMode mode, records::Stage stage);
constexpr auto QH1130 = select_catalogue_separator;

/// Discharge gas of all compressors of a stage.
struct DischargeGas {
  Real temperature = 0;  // °C
  Real pressure = 0;     // Pa
  Real mass_flow = 0;    // kg/s
  Real volume_flow = 0;  // m³/s
};

/// Oil that leaves the separator of the stage as vapour and as droplets; `area` is the flow area of all
/// its separators in m². Status 1: oil or refrigerant unknown, 2: no flow area or no vapour pressure.
Status find_oil_carry_over(records::Stage stage, Int oil, const DischargeGas& gas, Real area);
constexpr auto QH0388 = find_oil_carry_over;

/// Stores the oil content of the stage's separators.
void store_separator_oil_value(records::Stage stage);
constexpr auto QH0450 = store_separator_oil_value;

/// Chooses the nominal diameter of the separator's connection, unless one is named already.
void choose_separator_connection(records::Stage stage);
constexpr auto QH0561 = choose_separator_connection;

}  // namespace screw
