#pragma once
#include <cstddef>
#include <type_traits>

#include "base/types.h"
#include "records/stage.h"

// Options and port states of a screw package.

namespace records {

/// screw_package_options.port_state_points
struct PackagePortPoints {
  Real economizer[7] = {};  // −999.9 = does not apply
  Real side_load[7] = {};   // −999.9 = does not apply
};
static_assert(std::is_trivially_copyable_v<PackagePortPoints>);
static_assert(sizeof(PackagePortPoints) == 56);
static_assert(offsetof(PackagePortPoints, side_load) == 28);

/// screw_package_options.minimum_load
struct MinimumLoadResults {
  Real load = 0;         // %
  Real mass_flow = 0;    // kg/s
  Real shaft_power = 0;  // kW
  Real capacity = 0;     // kW
  Real cop = 0;
};
static_assert(std::is_trivially_copyable_v<MinimumLoadResults>);
static_assert(sizeof(MinimumLoadResults) == 20);
static_assert(offsetof(MinimumLoadResults, shaft_power) == 8);
static_assert(offsetof(MinimumLoadResults, cop) == 16);

/// screw_package_options
struct ScrewPackageOptions {
  PerStage<PackagePortPoints> port_state_points;
  PerStage<Double[17]> cycle_state_points;
  MinimumLoadResults minimum_load;
};
static_assert(std::is_trivially_copyable_v<ScrewPackageOptions>);

extern ScrewPackageOptions screw_package_options;

}  // namespace records
