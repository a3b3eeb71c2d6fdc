#pragma once
#include "base/types.h"
#include "records/stage.h"

// Oil separators of screw compressors. The results go to the stage's entry in `oil_equipment_results` and to its
// messages.

namespace screw {

enum class SeparatorMode : Int { select = 1, check = 2 };

/// Separator of the second brand's models: one for each model, judged by the speed of the gas in it.
void QH0786(SeparatorMode mode, records::Stage stage);
constexpr auto size_oil_separator = QH0786;

/// Separator from the catalogue for all other screws: the smallest that takes the gas and the oil, or whether the
/// stored one still does.
void QH1130(SeparatorMode mode, records::Stage stage);
constexpr auto select_catalogue_separator = QH1130;

/// Discharge gas of all compressors of a stage.
struct DischargeGas {
  Real temperature = 0;  // °C
  Real pressure = 0;     // Pa
  Real mass_flow = 0;    // kg/s
  Real volume_flow = 0;  // m³/s
};

/// Oil that leaves the separator of the stage as vapour and as droplets; `area` is the flow area of all
/// its separators in m². Status 1: oil or refrigerant unknown, 2: no flow area or no vapour pressure.
Status QH0388(records::Stage stage, Int oil, const DischargeGas& gas, Real area);
constexpr auto find_oil_carry_over = QH0388;

/// Stores the oil content of the stage's separators.
void QH0450(records::Stage stage);
constexpr auto store_separator_oil_value = QH0450;

/// Chooses the nominal diameter of the separator's connection, unless one is named already.
void QH0561(records::Stage stage);
constexpr auto choose_separator_connection = QH0561;

}  // namespace screw
