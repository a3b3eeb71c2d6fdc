#pragma once
#include "kesto/package_tables.h"

namespace kesto {

/// Rates a compressor from its suction state, discharge pressure, speed, load, oil streams, injected liquid and wanted
/// side flow. Every failure has shown a box: `efficiency_failed`, `unknown_oil_flow_type`, `compressor_not_settled`,
/// `discharge_state_not_found`, or the status of a state. A row that is missing in the tables only shows its box.
Status ScrewCompRate_Ref(const PackageTables& tables, CompressorRatingRecord& compressor);
constexpr auto rate_compressor = ScrewCompRate_Ref;

/// psia in the thread at a liquid injection port, with the isentropic exponent `k`; 0 for a port that is none.
double port_pressure(const CompressorRatingRecord& compressor, InjectionPort port, double k);

}  // namespace kesto
