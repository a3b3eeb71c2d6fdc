#pragma once
#include "records/stage.h"

namespace exchanger {

/// Designs the plate oil cooler of a stage for the condenser's water, or rates the one that is to be kept.
/// Its outcome stands in the stage's entry, duty and messages; without a cooler type and model are blank.
void select_plate_oil_cooler(records::Stage stage);
constexpr auto QH1125 = select_plate_oil_cooler;

}  // namespace exchanger
