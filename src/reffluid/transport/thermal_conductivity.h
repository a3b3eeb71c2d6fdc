#pragma once
#include "reffluid/common/fluid_file.h"

namespace reffluid {

/// Models 3 to 6 are reserved: their set-up answers error 39.
SectionSetUp SETTC1, SETTC2, SETTC3, SETTC4, SETTC5, SETTC6;

/// Conductivity of the dilute gas in W/(m K).
double TCX1DG(int slot, double t);
double TCX2DG(int slot, double t);
/// What the density (mol/L) adds, without the critical enhancement.
double TCX1BK(int slot, double t, double d);
double TCX2BK(int slot, double t, double d);

}  // namespace reffluid
