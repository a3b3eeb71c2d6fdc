#pragma once
#include <initializer_list>

#include "models/stage_states.h"
#include "piston/rating/stage_rating.h"

// Steps that the ratings of all reciprocating compressors share.

namespace piston {

using models::StageError;

constexpr Status unknown_compressor = 1;
constexpr Status not_computed = 2;

/// Raises the error of an unknown compressor and answers `unknown_compressor`.
Status refuse_compressor();

/// Raises an error and answers `not_computed`.
Status fail_point(StageError error, std::initializer_list<Real> values = {});

/// Saturation temperatures of an operating point in °C.
struct PointTemperatures {
  Real te = 0;             // evaporating, without the line drop of the stage
  Real te_compressor = 0;  // also without the loss of the suction line
  Real tc_compressor = 0;  // with the loss of the discharge line
  Real liquid = 0;
};

/// The temperatures of a stage; the suction gas temperature goes into the cycle record.
PointTemperatures point_temperatures(Real line_drop, const records::StageRecord& stage,
                                     records::StageCycleRecord& cycle);

/// Computes the refrigerant states and writes them into both records. Fails on temperatures that are no cycle.
Status find_cycle_states(const PointTemperatures& at, records::StageRecord& stage, records::StageCycleRecord& cycle);

/// The discharge gas is cooler than that of an adiabatic machine, because the cylinder heads give off heat. `raw` is
/// the adiabatic temperature in °C, `cooling_pressure` the pressure (Pa) of the gas that cools the heads.
double cooled_discharge(double raw, Real te_compressor, Real cooling_pressure);

/// Writes the discharge state at `celsius`, the heat to the condenser and the cycle points of the stage, when mass flow
/// and isentropic efficiency are known.
Status store_discharge(StagePart part, Real celsius, records::StageRecord& stage, records::StageCycleRecord& cycle);

/// Flow, capacity, power and discharge state of a machine that always runs with all cylinders. `swept_volume` in m³/s;
/// the efficiencies go into the cycle record.
Status rate_all_cylinders(StagePart part, const PointTemperatures& at, double swept_volume, double volumetric,
                          double isentropic, records::StageRecord& stage, records::StageCycleRecord& cycle);

}  // namespace piston
