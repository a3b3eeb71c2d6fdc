#pragma once
#include <array>
#include <cstddef>
#include <type_traits>

#include "base/types.h"

// The unit as ordered: its head data and its cascade exchangers.

namespace records {

/// What stands between the stages. A booster discharges straight into the high stage.
enum class Interstage : char { none = ' ', open = 'O', closed = 'C', cascade = 'A', booster = 'I' };

/// unit_definition.head
struct UnitDefinitionHead {
  Logical marine_option;
  Interstage interstage_kind = Interstage::open;
  Text<3> pad;
  Real interstage_cooler_count = 0;
  Real interstage_approach = 0;  // K
  Logical cascade_switch;        // true for `Interstage::cascade`
  Real cascade_difference = 0;   // K
  Int cascade_mode = 0;          // 1 fixed temperatures
  Int cascade_fixed_side = 0;
  Int low_stage_refrigerant_code = 0;  // cascade unit: medium of the low stage
  Logical multiple_vessel;
  Int reserved_11[6] = {};

  bool is_cascade() const { return interstage_kind == Interstage::cascade; }
};
static_assert(std::is_trivially_copyable_v<UnitDefinitionHead>);
static_assert(sizeof(UnitDefinitionHead) == 64);
static_assert(offsetof(UnitDefinitionHead, cascade_difference) == 20);
static_assert(offsetof(UnitDefinitionHead, reserved_11) == 40);

/// A member of `unit_definition.cascade`
struct CascadeDuty {
  Real number = 0;                   // units in parallel
  Int cold_medium = 0;               // evaporating side
  Int hot_medium = 0;                // condensing side
  Real liquid_temperature = 0;       // °C, liquid into the evaporating side
  Real subcooling = 0;               // K, condensing side
  Real superheat = 0;                // K, evaporating side
  Real cold_fouling = 0;             // m² K/W
  Real hot_fouling = 0;              // m² K/W, tube side
  Real capacity = 0;                 // kW
  Real cold_flow = 0;                // kg/s
  Real hot_flow = 0;                 // kg/s
  Real evaporating_temperature = 0;  // °C
  Real condensing_temperature = 0;   // °C
  Real overall_k = 0;                // W/(m² K)
  Real film_coefficient[2] = {};     // W/(m² K): cold, hot
  Real work_17[7] = {};
  Real pressure_drop = 0;                // m, condensing side
  Real mean_temperature_difference = 0;  // K
  Real nozzle_velocity[4] = {};          // m/s: cold in, cold out, hot in, hot out
  Int separator_switch = 0;
  Real oil_content_after_separator = 0;  // ppm, at least 5.0
  Real oil_content_in_evaporator = 0;    // %
  Real oil_rectifier_capacity = 0;       // kW
  Real separator_loss = 0;               // K, at least 0.3
  Real separator_result[2] = {};         // velocity, ratio
  Real tube_velocity = 0;                // m/s
  Real work_38[3] = {};
  Real hot_gas_temperature = 0;  // °C, into the condensing side
  Real work_42 = 0;
  Int rectifier_present = 0;       // 1 = load computed
  Text<10> rectifier_designation;  // name 4 + type 6
  Text<2> pad;
};
static_assert(std::is_trivially_copyable_v<CascadeDuty>);
static_assert(sizeof(CascadeDuty) == 184);
static_assert(offsetof(CascadeDuty, pressure_drop) == 92);
static_assert(offsetof(CascadeDuty, rectifier_designation) == 172);

/// unit_definition.cascade
struct CascadeDuties {
  CascadeDuty evaporator, condenser, interstage;

  auto all() { return std::array{&evaporator, &condenser, &interstage}; }
};
static_assert(sizeof(CascadeDuties) == 3 * sizeof(CascadeDuty));

/// unit_definition
struct UnitDefinition {
  UnitDefinitionHead head;
  CascadeDuties cascade;
  Text<24> selection_title;
  Logical start_pressurizing;
};
static_assert(std::is_trivially_copyable_v<UnitDefinition>);

extern UnitDefinition unit_definition;

}  // namespace records
