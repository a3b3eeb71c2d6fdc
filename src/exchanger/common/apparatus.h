#pragma once
#include "auxfluids/brines.h"
#include "base/types.h"
#include "exchanger/common/positions.h"
#include "records/exchanger_results.h"

// What all routines for shell-and-tube exchangers work on.

namespace exchanger {

/// The records that describe one exchanger. The engines rate a copy of them.
struct Apparatus {
  records::ExchangerDefinitionRecord definition;
  records::TubeRecord tube;
  records::ExchangerGeometry geometry;
};

/// A copy of the records of `position`, which must have a place in `exchanger_results`.
inline Apparatus apparatus_of(Position position) {
  const int place = result_index(position);
  const auto& loaded = records::exchanger_results;
  return {loaded.definition[place], loaded.tube[place], loaded.geometry[place]};
}

/// Density kg/m³, heat capacity kJ/(kg K), viscosity Pa s and conductivity W/(m K) of a liquid or a gas.
using FluidProperties = auxfluids::LiquidProperties;

/// The fluid where it touches the tube wall.
struct WallProperties {
  Real density = 0;    // kg/m³
  Real viscosity = 0;  // Pa s
};

/// What happens around the tubes, and how it is computed (`kind` of a definition record).
namespace shell_model {
constexpr Int condensing = 1, enhanced_condensing = 8;
constexpr Int flooded = 2, flooded_blend = 4;
constexpr Int baffled = 3, vdi_method = 6, bell_delaware = 9;  // one phase across baffles
constexpr Int plate_fin = 5;
constexpr Int natural_convection = 7;
constexpr Int special = 10;
}  // namespace shell_model

/// The same in the tubes (`construction_code`).
namespace tube_model {
constexpr Int condensing = 1, fast_condensing = 9;
constexpr Int boiling = 2, circulating = 4, rising = 8;
constexpr Int expansion = 7, measured_expansion = 5;  // dry
constexpr Int single_phase = 3, other_single_phase = 31, measured_liquid = 6;
}  // namespace tube_model

// The places in the arrays of the records.

/// `ExchangerGeometry::pitch`, by the flow around the tubes.
namespace pitch {
enum : int { across, along };
}
/// `ExchangerGeometry::nozzle_area`.
namespace nozzle_area_of {
enum : int { tube_inlet, tube_outlet, shell_inlet, shell_outlet };
}
/// `nozzle_velocity` of a geometry and of a duty.
namespace velocity_in {
enum : int { shell_inlet, shell_outlet, tube_inlet, tube_outlet };
}
/// `row_count` and `row_distance` of a definition: the outermost rows of the bundle, between the windows and in them.
namespace tube_row {
enum : int { under_nozzle, inner, window };
}

/// Outer kinds of tube (`TubeRecord::layout_code`) that have correlations of their own.
namespace outer_kind {
constexpr Int low_fins = 1, plain = 2, special = 10, enhanced_condensing = 11;
}

/// Inner kinds of tube (`TubeRecord::tube_type`).
namespace inner_kind {
constexpr Int finned = 1, plain = 2;
constexpr Int special_fins = 3;  // with correlations of their own
constexpr Int ribbed = 4;
constexpr Int smooth_turns = 5;  // plain, with half the loss between the passes
constexpr Int rough = 6;
constexpr Int plain_boiling = 7;  // plain, for boiling only
constexpr Int enhanced_ribbed = 8, enhanced = 9;
constexpr Int first_measured = 10, second_measured = 11;  // enhanced, with laws for heat and friction of their own
}  // namespace inner_kind

/// `ExchangerGeometry::layout`.
namespace tube_pattern {
constexpr Int staggered = 1, in_line = 2;
}

}  // namespace exchanger
