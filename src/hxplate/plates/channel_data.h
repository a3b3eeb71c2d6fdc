#pragma once
#include <array>
#include <optional>
#include <string>

// One channel type of a plate ("H", "MW"): its geometry and its laws of heat transfer and friction. With G the flow per
// channel in kg/s and µ in mPa s, Re = widthValue × G / µ.

namespace hxplate {

/// factor × Re^exponent in up to four ranges that join without a step.
struct PowerLaw {
  static constexpr int ranges = 4;
  int first = 0;                      // the first range in use; those before it hold a factor of 0
  std::array<float, ranges> bound{};  // the Reynolds number at which a range begins
  std::array<float, ranges> exponent{}, factor{};

  int range(double reynolds) const;
  double in_range(int range, double reynolds) const;
  double operator()(double reynolds) const { return in_range(range(reynolds), reynolds); }
};

/// The Prandtl term of the Nusselt number: (A + 1) × Pr^(t × exp(o / (Pr + m))) − A.
struct PrandtlTerm {
  float t = 0, m = 0, o = 0, A = 0;
};

/// The exponent of the viscosity ratio between stream and wall: a / (Re + b)^c.
struct WallExponent {
  float a = 0, b = 0, c = 0;
};

/// What holds for one class of Prandtl numbers.
struct ChannelSet {
  float widthValue = 0;         // 2000 / plate width in m
  float hydraulicDiameter = 0;  // m, twice the gap
  float plateArea = 0;          // m², developed
  float areaRatio = 0;          // developed over projected area
  PowerLaw heat;                // Nusselt number without its Prandtl term
  PowerLaw friction;            // times G² / density it is the loss of the whole channel in Pa; exponents below 0
  PrandtlTerm prandtl;
  WallExponent heatWall, frictionWall;
  float channelPort = 0;            // m, diameter of the connections
  std::array<float, 2> neckArea{};  // m², inlet and outlet; 0: follows from the connection
  float restrictionFactor = 0;      // gain in heat transfer by an inlet distributor; 0: there is none
  float restrictionArea = 0;        // mm² per channel
  float finThickness = 0, finLength = 0, finAreaRatio = 0;  // mm, mm, fin over plate area
  float lengthShare = 0;  // by which one side's flow path is shortened and the other's lengthened

  /// Of one channel, m².
  double cross_section() const { return 1000.0 * hydraulicDiameter / widthValue; }
};

struct ChannelData : ChannelSet {
  std::string name;
  bool matchesAnyName = false;
  std::optional<ChannelSet> viscous;  // for Prandtl numbers above 30, when the plate has other laws there

  const ChannelSet& for_prandtl(double number) const { return number > 30 && viscous ? *viscous : *this; }
};

}  // namespace hxplate
