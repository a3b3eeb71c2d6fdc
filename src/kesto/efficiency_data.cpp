/*
 * Picks the efficiency table of a compressor and interpolates in it. The record number follows
 * from kind, model and speed, with a second block of records for R22. InterpEffGrid interpolates
 * over the pressure ratio within two neighbouring pressure columns, then between their results
 * over the pressure. BracketAxis and InterpPair do the work on each axis and also serve other
 * tables.
 */
#include "kesto/efficiency_data.h"

#include <algorithm>

#include "kesto/diagnostics.h"
#include "kesto/model_size.h"
#include "kesto_efficiencies.h"

namespace kesto {
namespace {

constexpr std::size_t records_per_refrigerant = 12;
// The R22 records are reached by adding the size of the first block, so the catalogue must hold
// two blocks of equal size and order.
static_assert(std::size(catalogue::efficiencies) == 2 * records_per_refrigerant);

constexpr double high_speed = 2500;  // rpm

struct RecordChoice {
  CompressorKind kind;
  Int model_number;
  std::size_t at_low_speed, at_high_speed;  // counted from 1
};

// clang-format off
constexpr RecordChoice record_choices[] = {
    {CompressorKind::continuous, model_size::d100,  1,  1},
    {CompressorKind::continuous, model_size::d120,  1,  1},
    {CompressorKind::continuous, model_size::d151,  3,  3},
    {CompressorKind::continuous, model_size::d163,  2,  3},
    {CompressorKind::continuous, model_size::d193,  4,  5},
    {CompressorKind::continuous, model_size::d233,  6,  6},
    {CompressorKind::continuous, model_size::d283,  7,  7},
    {CompressorKind::continuous, model_size::d355,  8,  8},
    {CompressorKind::stepped,    model_size::d193,  9, 10},
    {CompressorKind::stepped,    model_size::d233, 11, 11},
    {CompressorKind::stepped,    model_size::d283, 12, 12},
};
// clang-format on

/// Counted from 1; 0: none.
std::size_t SelectEffRecord(DataRefrigerant refrigerant, Int model_number, CompressorKind kind, double speed) {
  // A stepped d193 at 3000 rpm with R22 data gets 12 + 10 = 22, which ReadEffData turns into index
  // 21. Exactly 2500 rpm counts as high speed.
  const std::size_t before = refrigerant == DataRefrigerant::r22 ? records_per_refrigerant : 0;
  for (const RecordChoice& choice : record_choices)
    if (choice.kind == kind && choice.model_number == model_number)
      return before + (speed < high_speed ? choice.at_low_speed : choice.at_high_speed);
  return 0;
}

}  // namespace

const EfficiencyDataRecord* ReadEffData(DataRefrigerant refrigerant, Int model_number, CompressorKind kind,
                                        double speed) {
  if (const std::size_t number = SelectEffRecord(refrigerant, model_number, kind, speed))
    return &catalogue::efficiencies[number - 1];
  show_message("Error in ReadEffData function", "Compressor efficiency information is not available.");
  return nullptr;
}

Bracket BracketAxis(std::span<const double> axis, double x) {
  // The axis needs at least one place, as the size less one would wrap around for an empty one.
  // With a single place both ends of the bracket are 0.
  const std::size_t last = axis.size() - 1;
  // Stops at the last interval, so that a larger `x` is extrapolated from it. On the axis 1, 2.5,
  // 3, 6, 10, 19 a value of 4 gives places 2 and 3, and 25 gives 4 and 5. A value equal to an
  // inner place stays in the interval below it.
  std::size_t low = 0;
  while (low + 1 < last && x > axis[low + 1]) ++low;
  return {low, std::min(low + 1, last)};
}

EfficiencyPair InterpPair(double xa, double xb, double x, EfficiencyPair a, EfficiencyPair b) {
  // Keeps the division below from having a zero denominator.
  if (xa == xb) return {0, 0};
  const double share = (x - xa) / (xb - xa);
  return {a.volumetric + share * (b.volumetric - a.volumetric), a.adiabatic + share * (b.adiabatic - a.adiabatic)};
}

EfficiencyPair InterpEffGrid(const EfficiencyDataRecord& record, double discharge_pressure, double pressure_ratio) {
  const auto at_ratio = [&](const EfficiencyDataRecord::Column& column) {
    // Every column has ratios of its own, so the bracket is searched anew for each; only the first
    // `ratio_count` entries are used.
    const auto [low, high] = BracketAxis({column.ratios, record.ratio_count}, pressure_ratio);
    return InterpPair(column.ratios[low], column.ratios[high], pressure_ratio,
                      {column.volumetric[low], column.adiabatic[low]},
                      {column.volumetric[high], column.adiabatic[high]});
  };
  const auto [low, high] = BracketAxis({record.pressures, record.pressure_count}, discharge_pressure);
  return InterpPair(record.pressures[low], record.pressures[high], discharge_pressure, at_ratio(record.columns[low]),
                    at_ratio(record.columns[high]));
}

}  // namespace kesto
