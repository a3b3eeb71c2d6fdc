#pragma once
#include "reffluid/common/fluid_file.h"

namespace reffluid {

/// Models 4 to 6 are reserved: their set-up answers error 39. Model 2 is read with the conductivity section "TC2".
SectionSetUp SETTK1, SETTK3, SETTK4, SETTK5, SETTK6;

// What the vicinity of the critical point adds to the thermal conductivity, W/(m K), at K and mol/L.
double TCX1CR(int slot, double t, double d);
double TCX2CR(int slot, double t, double d);
double TCX3CR(int slot, double t, double d);
/// Ammonia, with its constants built in.
double TCCNH3(int slot, double t, double d);

}  // namespace reffluid
