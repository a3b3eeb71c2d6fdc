#pragma once
#include "base/types.h"
#include "records/stage.h"

namespace screw {

enum class OilValidity : Int {
  given_oil = 1,  // only whether the oil suits the refrigerant
  stage_oil = 2,  // the stage's oil at its operating point
};

/// Whether an oil suits the refrigerant and the screw stage; warnings and notes of the stage say what does
/// not. Status -1: it does, 0: it does not, or nothing was checked.
void check_oil_validity(OilValidity mode, Int oil, records::Stage stage, Status& status);
constexpr auto QH1252 = check_oil_validity;

}  // namespace screw
