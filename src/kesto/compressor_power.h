#pragma once
#include "kesto/compressor_record.h"

// The shaft power of a screw: that of its suction gas, and that of the gas from its side port.

namespace kesto {

/// How the side gas bears on the compression of the suction gas.
enum class SuctionGasModel {
  none,
  undisturbed,
  from_mixture,    // up to the side port, and from the mixture to the higher of both discharge pressures
  raised_entropy,  // up to the side port, and from there with the entropy that mixing has added
};

enum class SideGasModel {
  none,
  from_mixture,
  throttled,  // from its own state, throttled to the pressure of the mixture
};

/// hp
struct GasPowers {
  double suction = 0, side = 0;
};

/// For `suction_flow` in lbm/min and the compressor's side flow. A state that is not found shows a box.
GasPowers CalcCompPower(const CompressorRatingRecord& compressor, double suction_flow, SuctionGasModel suction_model,
                        SideGasModel side_model);

}  // namespace kesto
