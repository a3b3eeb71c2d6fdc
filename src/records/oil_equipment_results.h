#pragma once
#include <cstddef>
#include <type_traits>

#include "base/types.h"
#include "records/stage.h"

// Results of oil coolers, separators and the other exchanger positions.

namespace records {

/// oil_equipment_results.position[11]
struct PositionResult {
  Real flow_per_capacity = 0;  // input of rating unknown 5
  Real reserved_2 = 0;
  Real flow = 0;  // secondary flow of unknown 5
  Real reserved_4[6] = {};
  Real pressure_head[2] = {};  // m, side 1 and 2
  Real pressure_drop[2] = {};  // kPa; two-phase engine: the first in Pa
  Real state_value = 0;
  Text<12> model_text;  // chosen plate or oil cooler model
  Int reserved_18[12] = {};
};
static_assert(std::is_trivially_copyable_v<PositionResult>);
static_assert(sizeof(PositionResult) == 116);
static_assert(offsetof(PositionResult, pressure_head) == 36);
static_assert(offsetof(PositionResult, reserved_18) == 68);

/// oil_equipment_results.separator
struct OilSeparatorResult {
  Int oversize = 0;
  Real maximum_gas_flow = 0;     // m³/s
  Real load = -1.0f;             // %
  Real carry_over[3] = {};       // ppm: vapour, liquid, total
  Real carry_over_rate[3] = {};  // same order
  Real reserved_36 = 0;
  Real vessel_count = 0;
  Int number_of_separators = 0;
  Real gas_velocity = 0;    // m/s
  Real velocity_limit = 0;  // m/s
  Real catalogue_value[2] = {};
  Int reserved_64[3] = {};
  Text<16> designation;
  Text<8> remark;
  Text<20> nozzle_text;
};
static_assert(std::is_trivially_copyable_v<OilSeparatorResult>);
static_assert(sizeof(OilSeparatorResult) == 120);
static_assert(offsetof(OilSeparatorResult, number_of_separators) == 44);
static_assert(offsetof(OilSeparatorResult, nozzle_text) == 100);

/// oil_equipment_results.candidates
struct SeparatorCandidates {
  Real capacity[10] = {};  // m³/h
  Text<16> designation[10];
};
static_assert(std::is_trivially_copyable_v<SeparatorCandidates>);
static_assert(sizeof(SeparatorCandidates) == 200);
static_assert(offsetof(SeparatorCandidates, designation) == 40);

/// oil_equipment_results
struct OilEquipmentResults {
  PositionResult position[11];
  PerStage<OilSeparatorResult> separator;
  PerStage<SeparatorCandidates> candidates;
  PerStage<Logical> separator_fits;
  PerStage<Real> separator_oil_value;
};
static_assert(std::is_trivially_copyable_v<OilEquipmentResults>);

extern OilEquipmentResults oil_equipment_results;

}  // namespace records
