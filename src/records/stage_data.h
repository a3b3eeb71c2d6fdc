#pragma once
#include <array>
#include <cstddef>
#include <type_traits>

#include "base/types.h"
#include "records/duty_codes.h"
#include "records/stage.h"

// The two compressor stages: input, cycle state and the single-phase exchangers that belong to them.

namespace records {

/// How the oil of a screw is cooled: by injected liquid, or in a cooler with water or with boiling refrigerant.
namespace oil_cooling {
constexpr Int injection = 1, water = 2, refrigerant = 3;
}

/// An open economizer is a vessel, a closed one an exchanger.
namespace economizer {
constexpr Int none = 0, open = 1, closed = 2;
}

/// What is to be done about a stage's oil cooler, economizer or oil separator.
namespace selection {
constexpr Int none = 0;
constexpr Int select = 1;          // among the standard models of the compressor
constexpr Int also_select = 2;     // among the others too
constexpr Int from_condenser = 3;  // a plate oil cooler that the condenser feeds
constexpr Int keep = 4;            // the model is given
}  // namespace selection

/// stage_data.stage
struct StageRecord {
  Real number_of_compressors = 1.0f;      // compressors in parallel in the stage
  Real fixed_volume_ratio = 0;            // screw volume ratio, 0 = not given
  Int port_number = 0;                    // 0 best port, 1–5 that port, 999 that of `fixed_volume_ratio`
  Logical port_fixed;                     // the volume ratio is given
  Real shaft_speed = 20.0f;               // 1/s
  Real maximum_speed = 100.0f;            // 1/s, highest speed of a variable-speed drive
  Logical motor_defined;                  // the job gives the stage's motor
  Real evaporating_temperature = -10.0f;  // °C; Pa in pressure mode
  Real evaporating_bubble = -10.0f;       // °C, bubble side at the evaporating pressure
  Real evaporating_dew = -10.0f;          // °C, dew side
  Real suction_superheat = 8.0f;    // K, evaporator + suction line; transfer computation: suction gas temperature °C
  Real suction_line_superheat = 0;  // K, share picked up outside the evaporator
  Real condensing_temperature = 35.0f;              // °C; Pa in pressure mode
  Real condensing_bubble = 35.0f;                   // °C
  Real condensing_dew = 35.0f;                      // °C
  Real liquid_subcooling = 2.0f;                    // K; of a rated low stage see `rated_subcooling`
  Real suction_line_loss = 0.5f;                    // K
  Real discharge_line_loss = 0;                     // K
  Real load = 100.0f;                               // %
  Real minimum_load = 10.0f;                        // %
  Int compressor_type_code = 0;                     // 0 no compressor, 901 "MULT"
  Int oil_cooling_mode = oil_cooling::refrigerant;  // see `oil_cooling`
  Real oil_flow = 0;                                // m³/s
  Real oil_inlet_temperature = 0;                   // °C
  Real oil_concentration = 100.0f;                  // %
  Real oil_density = 0;                             // kg/m³
  Real oil_heat_capacity = 0;                       // kJ/(kg K)
  Real oil_viscosity = 0;                           // m²/s kinematic; oil number 999: Pa s dynamic
  Real oil_conductivity = 0;                        // W/(m K)
  Int oil_number = 351;                             // medium code of the oil 301–399; 999 data given
  Int oil_cooler_selection = selection::none;       // see `selection`
  Int injection_pressure_low = 0;                   // 1 = injection valve pressure too low
  Real cooling_capacity = 0;                        // kW
  Real cooling_capacity_min_load = 0;               // kW; reciprocating: minimum load as a fraction
  Real condenser_duty = 0;                          // kW
  Real external_interstage_load = 0;                // kW, load the intermediate level carries
  Real shaft_power = 0;                             // kW
  Real shaft_power_min_load = 0;                    // kW
  Real cop = 0;                                     // –
  Real cop_min_load = 0;                            // –
  Real oil_cooler_capacity = 0;                     // kW
  Real oil_cooler_capacity_min_load = 0;            // kW
  Int cover_cooling_mode = 0;                       // reciprocating: head cooling 0–3
  Int recip_oil_cooling_mode = 0;                   // reciprocating: crankcase oil cooling 0–5
  Real limit_value_1 = 0;                      // limit behind the envelope code; after the oil check its message value
  Real limit_value_2 = 0;                      // °C, TC limit; after the oil check the viscosity in cSt
  Real speed_limit_value = 0;                  // limit behind the speed code
  Int envelope_region = 0;                     // reciprocating: region of the envelope
  Int belt_number = 0;                         // reciprocating with belt drive
  Int economizer_mode = economizer::none;      // see `economizer`
  Real economizer_approach = 0;                // K
  Real economizer_temperature = 0;             // °C; ≤ −200 = not given
  Real economizer_liquid_temperature = 0;      // °C behind the economizer
  Real economizer_port_loss = 1.0f;            // K
  Real economizer_port_flow = 0;               // kg/s
  Real economizer_port_flow_min_load = 0;      // kg/s
  Real economizer_cop_factor = 0;              // 1.0 without economizer
  Real economizer_capacity = 0;                // kW
  Int economizer_selection = selection::none;  // see `selection`
  Real side_load_capacity = 0;                 // kW
  Real side_load_temperature = 0;              // °C
  Real side_load_superheat = 5.0f;             // K
  Real side_load_subcooling = 2.0f;            // K
  Real side_load_line_loss = 1.0f;             // K
  Real side_load_flow = 0;                     // kg/s
  Real side_load_cop = 0;                      // –
  Int efficiency_reference_level = 0;          // 0 own curves, 1 internal, 2 external reference compressor
  Real volumetric_correction = 1.0f;           // factor
  Real isentropic_correction = 1.0f;           // factor
  Logical extended_unload;                     // single-cylinder unloading
  Real oil_separator_number = 0;               // separators in parallel
  Int oil_separator_selection = selection::select;  // see `selection`
  Real equalization_temperature = 20.0f;            // °C
  Int equalization_type = 1;                        // 2 = computed
  Logical common_economizer;                        // one economizer for all compressors of the stage
  Logical common_oil_cooler;                        // one oil cooler for all
  Logical common_oil_separator;                     // one separator for all
  Logical oil_coolers_in_series;                    // the oil cooler selection wrote a series list
  Real series_cooler_count = 0;                     // coolers in series, < 1 counts as 1
  Logical balance_by_load;                          // high stage: intermediate level fixed, loads balance
  Real fixed_intermediate_temperature = 0;          // °C, high stage
  Logical fixed_temperature_side;  // high stage: false = its evaporating, true = low stage's condensing temperature is
                                   // fixed
  Logical special_oil_data;  // the oil data above are given by the user; a job's `oil_inlet_temperature` other than 50
                             // sets it
  Logical user_oil_flow;     // `oil_flow` is given by the user
  Int active_cylinders = 0;  // reciprocating
  Real moment_of_inertia = 0;  // kg m², of the compressor
  Logical interstage_cooler_select = true;
  Int reserved_88 = 0;
};
static_assert(std::is_trivially_copyable_v<StageRecord>);
static_assert(sizeof(StageRecord) == 352);
static_assert(offsetof(StageRecord, limit_value_1) == 176);
static_assert(offsetof(StageRecord, reserved_88) == 348);

/// stage_data.cycle
struct StageCycleRecord {
  Real suction_temperature = 0;  // suction gas
  Real suction_pressure = 0;
  Real suction_enthalpy = 0;
  Real suction_volume = 0;
  Real discharge_temperature = 0;
  Real discharge_pressure = 0;
  Real discharge_enthalpy = 0;
  Real discharge_volume = 0;
  Real isentropic_enthalpy = 0;  // isentropic discharge
  Real adiabatic_enthalpy = 0;   // reciprocating: before the heads cool the gas; screws: as `discharge_enthalpy`
  Real discharge_temperature_min_load = 0;  // °C
  Real reserved_12 = 0;
  Real liquid_enthalpy = 0;  // subcooled liquid
  Real liquid_volume = 0;    // subcooled liquid
  Real pressure_ratio = 0;
  Real overall_ratio = 0;  // pressure ratio over both stages
  Real mass_flow = 0;      // suction
  Real mass_flow_min_load = 0;
  Real interstage_flow = 0;
  Real total_flow = 0;            // suction + economizer port
  Real refrigerating_effect = 0;  // kJ/kg
  Real interstage_loss = 0;       // K
  Real volumetric_efficiency = 0;
  Real isentropic_efficiency = 0;
  Real injection_port_pressure = 0;  // 0 unless oil is cooled by injection
  Real swept_volume_flow = 0;        // m³/s, all compressors
  Real cover_cooling_flow = 0;       // m³/s (`find_cooling_water`)
  Real cover_cooling_loss = 0;       // as the maker gives it (`find_cooling_water`)
  Real torque = 0;                   // Nm
  Real economizer_pressure = 0;      // 0 without economizer
};
static_assert(std::is_trivially_copyable_v<StageCycleRecord>);
static_assert(sizeof(StageCycleRecord) == 120);
static_assert(offsetof(StageCycleRecord, overall_ratio) == 60);
static_assert(offsetof(StageCycleRecord, economizer_pressure) == 116);

/// A member of `stage_data.duty`
struct SinglePhaseDuty {
  Real number = 0;                       // units in parallel
  Int tube_side = 0;                     // 1 side 1 in the tubes, 2 side 2
  Real capacity = 0;                     // kW
  Real overall_k = 0;                    // W/(m² K)
  Real mean_temperature_difference = 0;  // K
  Real nozzle_velocity[4] = {};          // m/s
  Int water_kind = 0;                    // oil coolers: 1–3
  Int pass_count = 0;                    // passes of the engine, 0 = fresh start
  Int link_mode = water_link::own;       // see `water_link`
  Real link_percentage = 0;              // % of the condenser's flow
  Int medium[2] = {};                    // medium code
  Real reference_temperature[2] = {};    // °C, freezing or saturation; oil: refrigerant saturation temperature
  Real companion_value[2] = {};          // concentration %, oil share % or pressure Pa
  Real fouling[2] = {};                  // m² K/W
  Int flow_kind[2] = {};
  Real flow[2] = {};                // 0 to be found, < 0 from the design velocity
  Real inlet_temperature[2] = {};   // °C
  Real outlet_temperature[2] = {};  // °C
  Real heat_capacity[2] = {};       // kJ/(kg K)
  Real density[2] = {};             // kg/m³
  Real conductivity[2] = {};        // W/(m K)
  Real viscosity[2] = {};           // Pa s
  Real mean_temperature[2] = {};    // °C
  Real film_coefficient[2] = {};    // W/(m² K)
  Real velocity[2] = {};            // m/s
  Real pressure_drop[2] = {};       // refrigerant K, air Pa, else m; all Pa when `pressure_unit_switch` = 1
  Real reynolds[2] = {};
  Int rating_unknown[2] = {};       // see `unknown`
  Int definition_selector[2] = {};  // see `defined_by`
  Int reserved_52[3] = {};
  Real lowest_temperature[2] = {};   // °C
  Real largest_difference[2] = {};   // K
  Real highest_temperature[2] = {};  // °C; see `rated_pressure_drop`
  Int reserved_61[2] = {};

  /// A rating leaves the side's pressure drop (refrigerant K, else m) in the place of `highest_temperature`.
  Real& rated_pressure_drop(int side) { return highest_temperature[side]; }
  Real rated_pressure_drop(int side) const { return highest_temperature[side]; }

  /// An injection valve has no oil side: the number of its port stands in the place of that side's flow.
  Real& injection_port() { return flow[0]; }
  Real injection_port() const { return flow[0]; }
};
static_assert(std::is_trivially_copyable_v<SinglePhaseDuty>);
static_assert(sizeof(SinglePhaseDuty) == 248);
static_assert(offsetof(SinglePhaseDuty, outlet_temperature) == 108);
static_assert(offsetof(SinglePhaseDuty, reserved_61) == 240);

/// stage_data.duty
struct SinglePhaseDuties {
  SinglePhaseDuty subcooler, desuperheater;
  PerStage<SinglePhaseDuty> superheater, oil_cooler;

  auto all() {
    return std::array{&subcooler,       &desuperheater,   &superheater.high,
                      &superheater.low, &oil_cooler.high, &oil_cooler.low};
  }
};
static_assert(sizeof(SinglePhaseDuties) == 6 * sizeof(SinglePhaseDuty));

/// stage_data
struct StageData {
  PerStage<StageRecord> stage;
  PerStage<StageCycleRecord> cycle;
  SinglePhaseDuties duty;
};
static_assert(std::is_trivially_copyable_v<StageData>);

extern StageData stage_data;

}  // namespace records
