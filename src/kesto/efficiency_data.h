#pragma once
#include <cstddef>
#include <span>

#include "kesto/package_codes.h"

// The tabulated efficiencies of the second brand's screws. There are data for two refrigerants.

namespace kesto {

/// Of an efficiency, or of what corrects it.
struct EfficiencyPair {
  double volumetric = 1, adiabatic = 1;

  friend constexpr EfficiencyPair operator*(EfficiencyPair a, EfficiencyPair b) {
    return {a.volumetric * b.volumetric, a.adiabatic * b.adiabatic};
  }
};

struct EfficiencyDataRecord {
  /// At one discharge pressure, by rising pressure ratio; efficiencies in percent.
  struct Column {
    double ratios[16], volumetric[16], adiabatic[16];
  };
  double reference_speed;  // rpm of the male rotor
  std::size_t pressure_count, ratio_count;
  double pressures[7];  // psia, rising
  Column columns[7];
};

enum class DataRefrigerant { r717, r22 };

/// The record of a compressor at a male rotor speed in rpm. Null, after a box, when there is none.
const EfficiencyDataRecord* ReadEffData(DataRefrigerant refrigerant, Int model_number, CompressorKind kind,
                                        double speed);

/// In percent; straight on beyond the grid.
EfficiencyPair InterpEffGrid(const EfficiencyDataRecord& record, double discharge_pressure, double pressure_ratio);

/// The two neighbouring places of a rising axis to interpolate `x` between; the first or last two outside it.
struct Bracket {
  std::size_t low, high;
};
Bracket BracketAxis(std::span<const double> axis, double x);

/// On the line through `a` at `xa` and `b` at `xb`; 0 when these are one point.
EfficiencyPair InterpPair(double xa, double xb, double x, EfficiencyPair a, EfficiencyPair b);

}  // namespace kesto
