#pragma once
#include <algorithm>
#include <cstddef>
#include <type_traits>

#include "base/types.h"

// Definition, tubes and geometry of each loaded exchanger.

namespace records {

/// exchanger_results.definition[12]
struct ExchangerDefinitionRecord {
  Int kind = 0;  // shell-side model code
  Int baffle_spaces = 0;
  Real shell_diameter = 0;         // m
  Real inlet_nozzle_diameter = 0;  // m
  Int inlet_nozzle_count = 0;
  Real outlet_nozzle_diameter = 0;  // m
  Int outlet_nozzle_count = 0;
  Real inclination = 0;           // degrees
  Real baffle_edge_distance = 0;  // m
  Real central_spacing = 0;       // m
  Real end_spacing = 0;           // m
  Real baffle_thickness = 0;      // m
  Text<4> mark;
  Int nozzle_side = 0;
  Int separator_count = 0;           // built in
  Real separator_inlet_area = 0;     // m²
  Real separator_dimension[2] = {};  // m
  Real liquid_level = 0;             // m
  Real minimum_level = 0;            // m
  Real liquid_height = 0;            // m
  Real length_limit = 0;             // m
  Real baffle_clearance = 0;         // m, shell to baffle
  Real bundle_clearance = 0;         // m, bundle to shell
  Int sealing_strips = 0;            // pairs
  Real reserved_100[2] = {};
  Real end_zone_allowance = 0;  // m
  Real reserved_112 = 0;
  Real sixth_pass_tubes = 0;  // tubes in pass 6
  Int construction_code = 0;  // tube-side model
  Int passes = 0;
  Real tube_length = 0;          // m
  Real tube_inlet_diameter = 0;  // m
  Int reserved_136 = 0;
  Real liquid_nozzle_diameter = 0;  // m
  Int liquid_nozzle_count = 0;
  Real tube_sheet_thickness = 0;  // m
  Real pass_tubes[5] = {};        // tubes in passes 1 to 5
  Real free_entrance_area = 0;    // m²
  Real row_distance[3] = {};      // m
  Real row_count[3] = {};         // under the nozzle, two at the cut
  Int span_count = 0;
  Real fourth_row_count = 0;
  Real fourth_row_distance = 0;  // m
  Text<20> designation;          // class code
  Text<12> reserved_232;
  Text<4> code_4;
  Text<10> code_10[2];
  Text<40> type_text;
  Text<40> model_text;
  Text<40> text_40[2];
  Text<40> tube_key;  // first 4 = tube type code
  Text<112> reserved_468;
};
static_assert(std::is_trivially_copyable_v<ExchangerDefinitionRecord>);
static_assert(sizeof(ExchangerDefinitionRecord) == 580);
static_assert(offsetof(ExchangerDefinitionRecord, reserved_112) == 112);
static_assert(offsetof(ExchangerDefinitionRecord, reserved_468) == 468);

/// exchanger_results.tube[12]
struct TubeRecord {
  Int layout_code = 0;        // outer kind
  Real outer_diameter = 0;    // m, fin tip
  Real root_diameter = 0;     // m
  Real outer_surface = 0;     // m²/m
  Real fin_thickness = 0;     // m
  Real fin_conductivity = 0;  // W/(m K)
  Real fin_share = 0;
  Real fin_pitch = 0;               // m
  Real hole_clearance = 0;          // m
  Int tube_type = 0;                // 3 = finned inside
  Real inner_diameter = 0;          // m
  Real flow_section = 0;            // m²
  Real inner_fin_height = 0;        // m
  Real inner_fin_conductivity = 0;  // W/(m K)
  Real inner_fin_thickness = 0;     // m
  Real inner_fin_share = 0;
  Real rib_height = 0;          // m
  Real roughness = 0;           // m
  Real wall_thickness = 0;      // m
  Real wall_conductivity = 0;   // W/(m K)
  Real area_ratio = 0;          // outer / inner
  Real mass_per_metre = 0;      // kg/m
  Real moment_of_inertia = 0;   // m⁴
  Real elastic_modulus = 0;     // N/m²
  Real tube_velocity[2] = {};   // m/s, least and design
  Real shell_velocity[2] = {};  // m/s, least and design
  Int roughness_class = 0;
  Int reserved_116[10] = {};
  Text<4> code_4;
  Text<10> code_10[3];
  Text<40> name;
  Text<70> reserved_230;
};
static_assert(std::is_trivially_copyable_v<TubeRecord>);
static_assert(sizeof(TubeRecord) == 300);
static_assert(offsetof(TubeRecord, rib_height) == 64);
static_assert(offsetof(TubeRecord, reserved_230) == 230);

/// exchanger_results.geometry[12]
struct ExchangerGeometry {
  Real reserved_1 = 0;
  Real nozzle_velocity[4] = {};  // m/s: shell in, shell out, tube in, tube out
  Real mesh_area = 0;            // m²
  Real window_area = 0;          // m²
  Real cross_flow_area[2] = {};  // m²
  Real nozzle_area[4] = {};      // m²: tube in, tube out, shell in, shell out
  Real transfer_area = 0;        // m², outer
  Real tube_section = 0;         // m², one pass
  Real reserved_16 = 0;
  Real pitch[2] = {};    // m
  Real width_term = 0;   // m
  Real pass_length = 0;  // m
  Real reserved_21[11] = {};
  Real tip_rows = 0;  // rows between baffle tips
  Real window_count = 0;
  Real window_tubes = 0;
  Real compartment_rows = 0;
  Real reserved_36 = 0;
  Real row_count = 0;
  Int layout = 0;  // 2 diagonal
  Int reserved_39 = 0;
  Int tube_count = 0;
  Int reserved_41 = 0;
  Int centre_row_tubes = 0;
  Real orifice_diameter = 0;       // m
  Real feed_nozzle_diameter = 0;   // m
  Real valve_pressure_drop = 0;    // Pa
  Real nozzle_inlet_pressure = 0;  // Pa
  Real receiver_volume = 0;        // m³
  Real reserved_48[7] = {};
};
static_assert(std::is_trivially_copyable_v<ExchangerGeometry>);
static_assert(sizeof(ExchangerGeometry) == 216);
static_assert(offsetof(ExchangerGeometry, window_tubes) == 132);
static_assert(offsetof(ExchangerGeometry, reserved_48) == 188);

/// exchanger_results.layout[12]
struct TubeLayout {
  Int tube_count = 0;  // at most 8000
  Real x[8000] = {};   // m from the shell axis, across
  Real y[8000] = {};   // m from the shell axis, upward
};
static_assert(std::is_trivially_copyable_v<TubeLayout>);

/// exchanger_results
struct ExchangerResults {
  // By position − 1; the twelfth place serves exchangers without a position of their own.
  ExchangerDefinitionRecord definition[12];
  TubeRecord tube[12];
  ExchangerGeometry geometry[12];
  TubeLayout layout[12];

  Text<132> message_line;
  Text<6> ice_machine_list[112];
  Real envelope_te[16];      // °C, outline of the operating limits; −999.9 = unused
  Real envelope_tc[16];      // °C
  Logical package_standard;  // a standard combination was found
  Logical package_handled;
  Logical package_failed;
  Real thermosyphon_volume = 0;  // l
  Real lc_measure[2] = {};       // evaporator, condenser
  Real a_measure[2] = {};        // evaporator, condenser
  Real evaporator_flow = 0;

  ExchangerResults() {
    std::ranges::fill(envelope_te, -999.9f);
    std::ranges::fill(envelope_tc, -999.9f);
  }
};
static_assert(std::is_trivially_copyable_v<ExchangerResults>);

extern ExchangerResults exchanger_results;

}  // namespace records
