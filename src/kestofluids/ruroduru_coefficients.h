#pragma once
#include <array>
#include <vector>

#include "kestofluids/refrigerant_index.h"

namespace kestofluids {

/// A to H of ln(p/Pa) = A + B/T + C ln T + D T + E T² + F T³ + G (H - T)/T ln(H - T).
using PressureCurve = std::array<Real, 8>;

/// What a refrigerant's data file holds, in SI by mass. A group leaves the fields alone that its equations don't use.
struct RurodUruCoefficients {
  Real R = 0;  // gas constant

  // Martin-Hou: co-volume, the terms of the powers 1 to 6 (the first is not used), and the two exponents.
  Real b = 0;
  std::array<Real, 6> A{}, B{}, C{};
  Real k = 0, alpha = 0;

  struct BenedictWebbRubin {
    Real B0 = 0, A0 = 0, C0 = 0, b = 0, a = 0, alpha = 0, c = 0;
  } BWR;
  Real gamma = 0;

  PressureCurve VP{}, VPdew{}, VPbub{};
  std::array<Real, 7> spare{};

  std::array<Real, 10> CV0{};  // ideal gas: cv = c0/T + c1 + c2 T + … + c8 T⁷ + c9/T²
  Real cv_a = 0, cv_b = 0;     // its straight line a + b T, for start values
  std::array<Real, 8> DL{};    // density of the saturated liquid

  Real h0 = 0, h1 = 0, h2 = 0;   // enthalpy offsets of the equation, the ideal-gas start and the van der Waals start
  Real s0 = 0, s1 = 0, cvs = 0;  // entropy offsets of the equation and of the start, and the start's constant cv
  Real Pc = 0, Tc = 0, vc = 0, M = 0;
  Real sigma0 = 0, sigma_n = 0, sigma_c1 = 0;  // surface tension
  Real polarity = 0;
};

/// The refrigerant that the routines compute with: the last one that was loaded with success.
struct LoadedRefrigerant : RurodUruCoefficients {
  Int index = 0;
  Group group = Group::standard;
};
extern LoadedRefrigerant loaded;

/// Values that begin on a new line of a data file, behind a comment line when there is a `heading`.
struct FileSection {
  const char* heading;
  std::vector<Real*> values;
};
/// A data file is one comment line and then these sections, which point into `c`.
std::vector<FileSection> file_layout(Group group, RurodUruCoefficients& c);

}  // namespace kestofluids
