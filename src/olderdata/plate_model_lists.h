#pragma once
#include "base/types.h"
#include "exchanger/common/positions.h"
#include "olderdata/exchanger_lookup.h"

// Plate and plate-and-shell exchangers stand in no file: their makers' programs have the geometry.

namespace olderdata {

/// Whether `type` and `model` name a plate exchanger (`Found::definition`, with its class code); else the types or the
/// models that there are. A series without its kind letter ("PHE") is completed, and `first_model` replaced. No record
/// is loaded. Status `no_position` for others than evaporator to high-stage economizer.
LookupAnswer list_plate_models(Text<4>& type, Text<6>& model, Kind kind, exchanger::Position position);
constexpr auto QH1058 = list_plate_models;

/// The same for plate-and-shell exchangers. The position's record takes the plate thickness of one that is found.
LookupAnswer list_plate_and_shell_models(Text<4>& type, Text<6>& model, Kind kind, exchanger::Position position);
constexpr auto QH0786 = list_plate_and_shell_models;

}  // namespace olderdata
