#pragma once
#include <cstddef>
#include <type_traits>

#include "base/types.h"
#include "records/stage.h"

// Results of the whole unit.

namespace records {

/// unit_results.part_load
struct PartLoadBlock {
  Real load = 100.0f;  // %, kept in 1–100
  Logical steps_valid;
  Int start_order[9] = {1, 2, 3, 4, 5, 6, 7, 8, 9};  // order of starting the compressors
  Real minimum_load[9] = {40.0f, 40.0f, 40.0f, 40.0f, 40.0f, 40.0f, 40.0f, 40.0f, 40.0f};  // % per compressor
  Logical capacity_regulated[9];
  Real stage_minimum_load = 100.0f;  // %
  Logical fixed_load;                // keeps the stage from being computed compressor by compressor
  Int reserved_32[43] = {};
};
static_assert(std::is_trivially_copyable_v<PartLoadBlock>);
static_assert(sizeof(PartLoadBlock) == 296);
static_assert(offsetof(PartLoadBlock, capacity_regulated) == 80);
static_assert(offsetof(PartLoadBlock, reserved_32) == 124);

/// unit_results.rating_result
struct StageRatingResult {
  Int injection_port = 0;         // 1 or 2
  Real valve_pressure_drop = 0;   // Pa, main liquid-injection valve
  Real injection_flow = 0;        // kg/s
  Real side_load_saturation = 0;  // °C, the lowest at which the port takes the side load
  Int reserved_5[4] = {};
  Text<12> piping;  // "DUAL…" = two ports
  Int reserved_12[2] = {};
};
static_assert(std::is_trivially_copyable_v<StageRatingResult>);
static_assert(sizeof(StageRatingResult) == 52);
static_assert(offsetof(StageRatingResult, reserved_5) == 16);
static_assert(offsetof(StageRatingResult, reserved_12) == 44);

/// unit_results.electrical
struct ElectricalRecord {
  Logical keep_motor;  // keep the given motor; its price belongs to the order
  Int voltage = 0;     // V; < 200 becomes 400 or 440
  Real efficiency_value = 0;
  Int reserved_4[2] = {};
};
static_assert(std::is_trivially_copyable_v<ElectricalRecord>);
static_assert(sizeof(ElectricalRecord) == 20);
static_assert(offsetof(ElectricalRecord, efficiency_value) == 8);
static_assert(offsetof(ElectricalRecord, reserved_4) == 12);

/// unit_results.motor_result
struct MotorResult {
  Real efficiency = 0;  // %
  Real power_factor = 0;
  Real line_power = 0;     // kW
  Real rated_current = 0;  // A
  Real weight = 0;         // kg
  Int reserved_6[4] = {};
};
static_assert(std::is_trivially_copyable_v<MotorResult>);
static_assert(sizeof(MotorResult) == 36);
static_assert(offsetof(MotorResult, rated_current) == 12);
static_assert(offsetof(MotorResult, reserved_6) == 20);

/// unit_results.switches
struct ResultBlockA {
  Logical pressure_mode;   // evaporating and condensing "temperatures" are pressures in Pa, line losses pressure drops
  Logical no_compressor;   // plant without compressor rating
  Logical cycle_transfer;  // transfer computation
};
static_assert(std::is_trivially_copyable_v<ResultBlockA>);
static_assert(sizeof(ResultBlockA) == 12);
static_assert(offsetof(ResultBlockA, no_compressor) == 4);
static_assert(offsetof(ResultBlockA, cycle_transfer) == 8);

/// unit_results.error_block
struct ResultBlockB {
  Int refrigerant_error = 0;  // status of the last refrigerant check
  Int reserved_2[2] = {};
};
static_assert(std::is_trivially_copyable_v<ResultBlockB>);
static_assert(sizeof(ResultBlockB) == 12);
static_assert(offsetof(ResultBlockB, reserved_2) == 4);

/// unit_results.plant.stage
struct StagePlantResult {
  Real cooling_capacity = 0;       // kW, all compressors of the stage
  Real heating_capacity = 0;       // kW
  Real shaft_power = 0;            // kW
  Real economizer_flow = 0;        // kg/s
  Real economizer_value = 0;       // economizer temperature, °C
  Real economizer_capacity = 0;    // kW
  Real oil_cooler_capacity = 0;    // kW
  Real oil_flow = 0;               // m³/s
  Real discharge_temperature = 0;  // °C
};
static_assert(std::is_trivially_copyable_v<StagePlantResult>);

/// What kind of unit a plant is sold as.
namespace unit_kind {
constexpr Int screw = 1, reciprocating = 2, condensing = 6, ice_machine = 7, duvr = 10;
constexpr Int glc_76 = 3, glc_100 = 4, glc_150 = 5, glc_200 = 11, glc_300 = 12;
constexpr Int glacorin = 8, lp_glacorin = 13, meqt = 9;
}  // namespace unit_kind

/// unit_results.plant
struct PlantResults {
  Real cooling_capacity = 0;  // kW
  Real heating_capacity = 0;  // kW
  Real shaft_power = 0;       // kW
  Real line_power = 0;        // kW; −999 not available
  Real shaft_power_ratio = 0;
  Real line_power_ratio = 0;
  PerStage<StagePlantResult> stage;
  Text<20> unit_name;  // blank = no unit block in the answer
  Int unit_kind = 0;   // of `unit_kind`; negative = package data failed
  Real length = 0;     // m
  Real width = 0;      // m
  Real height = 0;     // m
  Real weight = 0;     // kg
  Int vibration_dampers = 0;
  Real charge[3] = {};       // kg: refrigerant, secondary refrigerant, cooling water
  Real priority_volume = 0;  // l; the answer divides by 1000
  Text<20> expansion_valve;
  Real expansion_valve_load = 0;  // %
  Text<60> quotation_no;
  Text<60> reference;
  Logical pipe_extension[2];  // evaporator, condenser
};
static_assert(std::is_trivially_copyable_v<PlantResults>);

/// unit_results
struct UnitResults {
  PerStage<PartLoadBlock> part_load;
  PerStage<StageRatingResult> rating_result;
  PerStage<ElectricalRecord> electrical;
  PerStage<MotorResult> motor_result;
  ResultBlockA switches;
  ResultBlockB error_block;
  PerStage<Logical> part_load_split;  // stage is computed compressor by compressor because of its load
  PerStage<Int[2]> limit_outcome;     // envelope code, speed code
  PerStage<Logical> second_brand_warnings;
  Logical high_discharge_pressure;
  Logical continuous_oil_pump;
  Logical user_mixture;  // an oil mixture of the user's own; no input names one yet
  Logical outside_text_switch;
  Text<128> outside_texts[10];
  Text<11> motor_maker_name;
  Text<32> project_texts[2];
  Int exchanger_status[25] = {};
  Text<12> plate_material_names[20];  // by material code
  PlantResults plant;
};
static_assert(std::is_trivially_copyable_v<UnitResults>);

extern UnitResults unit_results;

}  // namespace records
