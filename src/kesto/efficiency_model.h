#pragma once
#include "kesto/efficiency_data.h"

// The efficiencies of a screw at full load with the volume ratio of its data, on any refrigerant and at any speed.

namespace kesto {

struct EfficiencyQuestion {
  Int refrigerant = 0;
  Int model_number = 0;
  double rotor_diameter = 0;  // mm
  CompressorKind kind = CompressorKind::continuous;
  double male_speed = 0;          // rpm
  double discharge_pressure = 0;  // psia
  double pressure_ratio = 0;
  bool announce_substitute = true;  // a box when the refrigerant is rated with the data of another
};

struct ScrewEfficiencies {
  EfficiencyPair data;       // at the speed of the data
  EfficiencyPair tip_speed;  // the factors for the speed asked
  EfficiencyPair at_speed;   // their product; a box when it has to be brought within 0.05 to 1
};

/// `no_efficiency_data`, after a box, for a compressor without data.
Status screw_efficiencies(const EfficiencyQuestion& question, ScrewEfficiencies& efficiencies);
constexpr auto SCREWCOMPEFF = screw_efficiencies;

}  // namespace kesto
