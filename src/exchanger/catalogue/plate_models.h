#pragma once
#include <string_view>

#include "base/types.h"
#include "exchanger/common/positions.h"
#include "records/exchanger_data.h"

// Texts and models of plate exchangers.

namespace exchanger {

/// Plates and channel types of a plate exchanger, hot side first: "120-HG/HW"; blank without plates.
Text<12> find_plate_text(const records::ExchangerRecord& record);
constexpr auto QH0023 = find_plate_text;

/// Replaces a blank model or one with "?" by the family text of the type ("SW####", "GX####"): the plates are then
/// chosen from the duty.
void choose_plate_family(std::string_view type_code, Text<6>& model);
constexpr auto QH0596 = choose_plate_family;

enum class PlateDesign : Int {
  forget = 1,  // drop the result of the last design
  take = 2,    // take its model, passes and channels over
};

/// Handles the design result of the evaporator (kind 1) or condenser (kind 2). `take` writes the chosen plates into
/// `model`, into the position's entry and its exchanger record, which is then a given exchanger ("B").
/// Status 1: there is no result, nothing changed.
void choose_plate_model(PlateDesign operation, Int kind, Text<6>& model, Status& status);
constexpr auto QH0654 = choose_plate_model;

/// What a plate design found, kept until `choose_plate_model` takes or drops it.
struct PlateDesignResult {
  bool found = false;
  Text<6> model;
  Int plates = 0;
  Int passes[2] = {};
  Int channels[2] = {};
  Text<2> channel_type[2];
};

/// The plate route leaves its design here. Positions other than evaporator and condenser keep none.
void keep_plate_design(Position position, const PlateDesignResult& result);

/// Every evaporator type is accepted; status 0.
void check_evaporator_route(std::string_view type_code, std::string_view model, Status& status);
constexpr auto QH1558 = check_evaporator_route;

/// Drops the designs that were kept.
void forget_plate_designs();

}  // namespace exchanger
