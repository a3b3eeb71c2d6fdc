#pragma once
#include <array>
#include <cstddef>
#include <type_traits>

#include "base/types.h"
#include "records/duty_codes.h"
#include "records/stage.h"

// Duties of the two-phase exchangers.

namespace records {

/// A member of `unit_equipment`
struct TwoPhaseDuty {
  Real number = 0;                 // units in parallel
  Int medium = 0;                  // secondary medium code; 999 data given
  Real liquid_temperature = 0;     // °C, refrigerant liquid (evaporator: ahead of the valve; condenser: leaving)
  Real subcooling = 0;             // K, condenser
  Real superheat = 0;              // K, made in the evaporator
  Real reference_temperature = 0;  // °C, freezing or saturation of the secondary medium
  Real companion_value = 0;        // concentration % or pressure Pa
  Real fouling = 0;                // m² K/W, secondary
  Real capacity = 0;               // kW
  Int flow_kind = 0;
  Real flow = 0;                            // secondary; < 0 from the design velocity
  Real inlet_temperature = 0;               // °C, secondary; 0 to be found, 1e-10 = 0 °C
  Real outlet_temperature = 0;              // °C, secondary
  Real heat_capacity = 0;                   // kJ/(kg K)
  Real density = 0;                         // kg/m³
  Real conductivity = 0;                    // W/(m K)
  Real viscosity = 0;                       // Pa s
  Real saturation_temperature = 0;          // °C, evaporating or condensing
  Real work_19[2] = {};                     // working values
  Real mean_temperature = 0;                // °C, secondary
  Real shell_coefficient = 0;               // W/(m² K)
  Real tube_coefficient = 0;                // W/(m² K)
  Real overall_k = 0;                       // W/(m² K)
  Real velocity = 0;                        // m/s, secondary
  Real pressure_drop = 0;                   // secondary, m
  Real refrigerant_temperature_change = 0;  // K, pressure loss of the refrigerant
  Real work_28 = 0;
  Real mean_temperature_difference = 0;  // K
  Real reynolds = 0;
  Real wall_temperature = 0;  // °C
  Real work_32 = 0;
  Int rating_unknown = 0;                // see `unknown`
  Int definition_selector = 0;           // see `defined_by`
  Real nozzle_velocity[4] = {};          // m/s
  Real geometry_value = 0;               // of the plate route or the geometry set-up
  Real circulation_ratio = 0;            // refrigerant flow through the tubes / evaporated flow
  Real oil_content_after_separator = 0;  // ppm, at least 5.0
  Real oil_content_in_evaporator = 0;    // %
  Real work_43 = 0;
  Real refrigerant_flow = 0;        // kg/s
  Real oil_rectifier_capacity = 0;  // kW (`select_oil_rectifier`)
  Real separator_loss = 0;          // K
  Real separator_velocity = 0;      // m/s
  Real separator_ratio = 0;         // –
  Real plate_result = 0;            // plate routes
  Real receiver_volume[2] = {};     // m³ at 10 % and 80 % filling; condenser only
  Int liquid_separator_count = 0;
  Int expansion_valve_type = 0;
};
static_assert(std::is_trivially_copyable_v<TwoPhaseDuty>);
static_assert(sizeof(TwoPhaseDuty) == 212);
static_assert(offsetof(TwoPhaseDuty, pressure_drop) == 100);
static_assert(offsetof(TwoPhaseDuty, expansion_valve_type) == 208);

/// unit_equipment
struct UnitEquipment {
  TwoPhaseDuty evaporator, condenser;
  PerStage<TwoPhaseDuty> economizer;
  PerStage<TwoPhaseDuty> oil_cooler;  // of those that refrigerant cools

  auto all() {
    return std::array{&evaporator, &condenser, &economizer.high, &economizer.low, &oil_cooler.high, &oil_cooler.low};
  }
};
static_assert(std::is_trivially_copyable_v<UnitEquipment>);
static_assert(sizeof(UnitEquipment) == 6 * sizeof(TwoPhaseDuty));

extern UnitEquipment unit_equipment;

}  // namespace records
