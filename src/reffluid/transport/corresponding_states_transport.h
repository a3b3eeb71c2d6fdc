#pragma once
#include "reffluid/common/fluid_file.h"

namespace reffluid {

/// Whether a viscosity or conductivity model is this method.
inline bool by_corresponding_states(const ModelCode& model) {
  return model.bytes[0] == 'E' && model.bytes[1] == 'C';
}

ReferenceSectionSetUp set_up_ecs_transport;
constexpr auto SETTRN = set_up_ecs_transport;

/// Viscosity (µPa·s) and thermal conductivity (W/(m K)) of the loaded system from those of the reference fluid in slot
/// 0. Warnings -35 to -37, -45 to -47, -55 to -57: the reference fluid's range is left, the properties concerned are
/// `not_calculated`. Without a reference fluid both are, with error 59.
void find_ecs_transport(double t, double d, const Composition& x, double& viscosity, double& conductivity,
                        ErrorReport& report);
constexpr auto TRNECS = find_ecs_transport;

/// Thermal conductivity of a component's dilute gas and the part of it that the flight of the molecules carries, both
/// in W/(m K), and its relative rise with the density in L/mol.
struct ConductivityVirial {
  double dilute = 0, translational = 0, coefficient = 0;
};
ConductivityVirial conductivity_virial(int slot, double t, ErrorReport& report);
constexpr auto TCKVIR = conductivity_virial;

}  // namespace reffluid
