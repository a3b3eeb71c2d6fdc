#pragma once
#include "reffluid/common/fluid_state.h"

namespace reffluid {

struct FluidConstants {
  double molar_mass = 0, t_triple = 0, t_nbp = 0, t_crit = 0, p_crit = 0, d_crit = 0, z_crit = 0, acentric = 0,
         dipole = 0, gas_constant = 0;
};
/// Constants of a component (or of the reference fluid in slot 0 or -k); all but the gas constant 0 beyond the loaded
/// ones.
FluidConstants fluid_constants(int slot);
constexpr auto INFO = fluid_constants;

struct FluidNames {
  Text<12> short_name;
  Text<80> full_name;
  CasNumber cas_no;
};
/// "not defined" beyond the loaded components.
FluidNames fluid_names(int slot);
constexpr auto NAME = fluid_names;

/// Molar mass of the mixture.
double mixture_molar_mass(const Composition& x);
constexpr auto WMOL = mixture_molar_mass;

/// Convert between mole and mass fractions; they return the mixture's molar mass. All 0 for an empty composition.
double convert_to_mass_fractions(const Composition& mole_fractions, Composition& mass_fractions);
constexpr auto XMASS = convert_to_mass_fractions;
double convert_to_mole_fractions(const Composition& mass_fractions, Composition& mole_fractions);
constexpr auto XMOLE = convert_to_mole_fractions;

struct ConvertedQuality {
  double quality = 0;
  Composition liquid{}, vapour{};
  double liquid_molar_mass = 0, vapour_molar_mass = 0;
};
/// Molar to mass vapour quality with both phase compositions, and back. Error -19: quality outside 0 to 1, unchanged.
ConvertedQuality mass_quality(double quality, const Composition& liquid, const Composition& vapour,
                              ErrorReport& report);
constexpr auto QMASS = mass_quality;
ConvertedQuality molar_quality(double quality, const Composition& liquid, const Composition& vapour,
                               ErrorReport& report);
constexpr auto QMOLE = molar_quality;

/// The hook that every routine hands its messages to. It does nothing: callers get number and text back.
inline void offer_message(const ErrorReport&) {}
constexpr auto ERRMSG = offer_message;

}  // namespace reffluid
