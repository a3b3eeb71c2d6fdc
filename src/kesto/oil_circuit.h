#pragma once
#include "kesto/package_tables.h"

// The compressor of a package together with the circuit that feeds it with oil. Without a standard package each routine
// rates it once.

namespace kesto {

/// Rates the compressor at the package's flange states, valve drops and injection flow. A standard package may ask for
/// the oil valve to be set to its target temperature, or for the pump's pressure at which its oil is used up. Every
/// failure has shown a box: `failed`, `loop_control_undefined`, or that of the compressor.
Status ScrewPackageRate_Ref(const PackageTables& tables, PackageRecord& package);
constexpr auto rate_with_oil_circuit = ScrewPackageRate_Ref;

/// The same at the package's oil supply pressure, until the oil valve passes what the main injection takes.
Status RateMainInjectionFlow(const PackageTables& tables, PackageRecord& package);

/// The highest port that the liquid can enter, as far as the package's choice allows. `failed`, after a box, and no
/// port when there is none.
Status SetLiquidInjectionPort(PackageRecord& package);

}  // namespace kesto
