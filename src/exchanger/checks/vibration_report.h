#pragma once
#include "exchanger/checks/tube_vibration.h"
#include "exchanger/common/apparatus.h"

namespace exchanger {

/// Writes the analysis of a bundle to "vibra1.tmp" and its data to "vibra2.tmp" in the current folder, for whoever
/// looks into a vibration warning. A file that cannot be written is left out.
void write_vibration_report(const Apparatus& apparatus, Real mass, const SpanAnalysis& analysis);

}  // namespace exchanger
