#pragma once
#include <cstddef>
#include <type_traits>

#include "base/types.h"
#include "records/stage.h"

// What a selection asks for, and what an order takes over from the unit.

namespace records {

/// unit_order_link.compressor_request
struct CompressorSelectionRequest {
  static constexpr Int at_50_hz = 1, at_60_hz = 2, direct_drive = 1, belt_drive = 2;
  static constexpr Int for_cooling = 1, for_heating = 2;

  Logical single_recip;
  Logical compound_recip;
  Logical screw;
  Logical variable_speed;
  Logical low_stage;   // select for the low stage
  Int max_number = 2;  // compressors in parallel, 1–99
  Int capacity_basis = for_cooling;
  Int frequency_code = at_50_hz;
  Int drive_code = direct_drive;
  Real cooling_capacity = 500.0f;  // kW
  Real heating_capacity = 0;       // kW
  Real lower_limit = 90.0f;        // %
  Real upper_limit = 110.0f;       // %
  Int line_count = 0;              // lines in the selection list
};
static_assert(std::is_trivially_copyable_v<CompressorSelectionRequest>);

/// unit_order_link.chiller_request.side[2]: evaporator, condenser
struct ChillerWaterSide {
  Text<16> name;                  // medium name
  Int medium = 0;                 // 200 = water
  Real capacity = 0;              // kW; evaporator: the required capacity of the chiller
  Real inlet_temperature = 0;     // °C
  Real outlet_temperature = 0;    // °C
  Real freezing_temperature = 0;  // °C
  Real concentration = 0;         // %
  Int definition_selector = 0;    // 1 freezing temperature, 2 concentration is given
};
static_assert(std::is_trivially_copyable_v<ChillerWaterSide>);

/// Places in `ChillerRequest::side` and `exchanger_request`.
constexpr int evaporator_side = 0, condenser_side = 1;

/// unit_order_link.chiller_request
struct ChillerRequest {
  static constexpr Int any_kind = 1, reciprocating = 2, screw = 3;

  Text<8> unit_family;  // GLC, GLACORIN, MEQT
  Int compressor_kind = 0;
  Int max_number = 0;       // units to try
  Real lower_limit = 0;     // %
  Real upper_limit = 0;     // %
  Real line_frequency = 0;  // Hz
  Int refrigerant_code = 0;
  Text<16> refrigerant_name;
  ChillerWaterSide side[2];
  Int result_count = 0;  // lines of the answer list, error lines included
  Text<24> title[100];   // project titles of the candidates
  Text<24> name[100];    // chiller names, same order
};
static_assert(std::is_trivially_copyable_v<ChillerRequest>);

/// unit_order_link.exchanger_request[2] (evaporator, condenser)
struct ExchangerSelectionRequest {
  Text<40> type_code;          // first 4 compared
  Int max_number = 0;          // exchangers in parallel
  Real lower_temperature = 0;  // °C, window
  Real upper_temperature = 0;  // °C
  Real max_length = 0;         // m, of `definition.tube_length`
  Real min_length = 0;         // m
  Real max_diameter = 0;       // m, of `definition.shell_diameter`
  Real min_diameter = 0;       // m
  Real max_pressure_loss = 0;
  Real min_pressure_loss = 0;
  Real saturation_temperature = 0;  // °C, design
  Int medium = 0;                   // secondary
  Real capacity = 0;                // kW
  Real inlet_temperature = 0;       // °C
  Real outlet_temperature = 0;      // °C
  Real flow = 0;
  Int flow_kind = 0;
  Int rating_unknown = 0;  // 1–4
  Real fouling = 0;        // m² K/W
  Int definition_selector = 0;
  Real concentration = 0;          // %
  Real reference_temperature = 0;  // °C
  Text<16> refrigerant_name;
  Int refrigerant_code = 0;
  Logical defined;
};
static_assert(std::is_trivially_copyable_v<ExchangerSelectionRequest>);

/// unit_order_link.ice_machine
struct IceMachineRecord {
  Real number = 0;
  Real water_inlet_temperature = 0;  // °C
  Real ice_thickness = 0;            // mm
  Real capacity = 0;                 // kW
  Real evaporating_temperature = 0;  // °C
  Real ice_production = 0;           // unit of the job element
  Int degree_of_freedom = 0;         // 1 capacity, 2 evaporating temperature, 3 ice production given
  Real total_thickness = 0;          // mm
  Real drum_speed = 0;               // rpm
  Int reserved_10[5] = {};
};
static_assert(std::is_trivially_copyable_v<IceMachineRecord>);
static_assert(sizeof(IceMachineRecord) == 56);
static_assert(offsetof(IceMachineRecord, ice_production) == 20);
static_assert(offsetof(IceMachineRecord, reserved_10) == 36);

/// unit_order_link.selections: what a job chooses for a unit, row by row.
struct OrderGrids {
  Int accessories[25] = {};  // 1 = selected
  Int parts[25] = {};        // quantity
};

/// unit_order_link
struct UnitOrderLink {
  Int compressor_number = 1;  // 1–9
  CompressorSelectionRequest compressor_request;
  ChillerRequest chiller_request;
  ExchangerSelectionRequest exchanger_request[2];
  Int exchanger_result_count = 0;
  IceMachineRecord ice_machine;
  PerStage<Int> compressors_per_unit;  // rounded number of compressors
  PerStage<Int> stage_selection_word;  // 1–9
  Int reserved_links[10] = {};
  PerStage<OrderGrids> selections;
  Int document_row_count[3] = {};         // rows of `order_input.document_texts` in use
  Int item_word[3] = {};                  // written as 0
  Int marketing[6] = {};                  // market_segment, plant_application, mode_of_operation, 3 reserved
  PerStage<Int[100]> document_selection;  // 1 = selected
};
static_assert(std::is_trivially_copyable_v<UnitOrderLink>);

extern UnitOrderLink unit_order_link;

}  // namespace records
