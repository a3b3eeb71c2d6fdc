/*
 * Answers questions about the loaded fluids from the shared fluid_state and converts compositions
 * and vapour qualities between moles and mass. The quality functions convert both phases first,
 * then weight the quality with the two molar masses that this yields. Component i sits in slot i
 * of fluid_state but at index i - 1 of a composition. Fluids must be loaded beforehand, since
 * ncomp bounds the loops.
 */
#include "reffluid/common/fluid_information.h"

namespace reffluid {
namespace {

// With two components, slots -2 to 2 pass.
bool loaded(int slot) {
  return slot >= -fluid_state.ncomp && slot <= fluid_state.ncomp;
}

/// The shares that `amounts` have in their sum.
Composition normalised(const Composition& amounts, double sum) {
  // Starts at 0 throughout, so a zero sum and the places beyond ncomp give 0.
  Composition fractions{};
  for (int i = 0; i < fluid_state.ncomp && sum != 0; ++i) fractions[std::size_t(i)] = amounts[std::size_t(i)] / sum;
  return fractions;
}

void report_quality(double quality, std::string_view routine, ErrorReport& report) {
  report.clear();
  // Rounding of up to 1e-8 past either end is let through, without clamping.
  if (quality >= -1e-8 && quality <= 1.00000001) return;
  report.set(-19, "[" + std::string(routine) + " warning 19] input quality out of range");
}

}  // namespace

FluidConstants fluid_constants(int slot) {
  FluidConstants constants;
  constants.gas_constant = fluid_state.gas_constant;
  if (!loaded(slot)) return constants;
  const Fluid& f = fluid_state.fluid[slot];
  return {f.molar_mass, f.t_triple, f.t_nbp,    f.t_crit, f.p_crit,
          f.d_crit,     f.z_crit,   f.acentric, f.dipole, fluid_state.gas_constant};
}

FluidNames fluid_names(int slot) {
  if (!loaded(slot)) return {"not defined", "not defined", "not defined"};
  const Fluid& fluid = fluid_state.fluid[slot];
  return {fluid.short_name, fluid.full_name, fluid.cas_no};
}

double mixture_molar_mass(const Composition& x) {
  // For a pure fluid x isn't read.
  if (fluid_state.ncomp == 1) return fluid_state.fluid[1].molar_mass;
  double sum = 0;
  for (int i = 1; i <= fluid_state.ncomp; ++i) sum += x[std::size_t(i - 1)] * fluid_state.fluid[i].molar_mass;
  return sum;
}

double convert_to_mass_fractions(const Composition& mole_fractions, Composition& mass_fractions) {
  const double molar_mass = mixture_molar_mass(mole_fractions);
  Composition masses{};
  for (int i = 1; i <= fluid_state.ncomp; ++i) {
    masses[std::size_t(i - 1)] = mole_fractions[std::size_t(i - 1)] * fluid_state.fluid[i].molar_mass;
  }
  // The molar mass doubles as the sum of the masses: half and half of 100 and 150 g/mol give 50 +
  // 75 = 125, hence 0.4 and 0.6.
  mass_fractions = normalised(masses, molar_mass);
  return molar_mass;
}

double convert_to_mole_fractions(const Composition& mass_fractions, Composition& mole_fractions) {
  Composition moles{};
  double sum = 0;
  for (int i = 1; i <= fluid_state.ncomp; ++i) {
    const double molar_mass = fluid_state.fluid[i].molar_mass;
    // A component with molar mass 0 counts as 0 moles, which avoids dividing by zero.
    if (molar_mass > 0) sum += moles[std::size_t(i - 1)] = mass_fractions[std::size_t(i - 1)] / molar_mass;
  }
  mole_fractions = normalised(moles, sum);
  return mixture_molar_mass(mole_fractions);
}

ConvertedQuality mass_quality(double quality, const Composition& liquid, const Composition& vapour,
                              ErrorReport& report) {
  ConvertedQuality of;
  of.liquid_molar_mass = convert_to_mass_fractions(liquid, of.liquid);
  of.vapour_molar_mass = convert_to_mass_fractions(vapour, of.vapour);
  report_quality(quality, "QMASS", report);
  const double vapour_mass = quality * of.vapour_molar_mass;
  const double mass = (1 - quality) * of.liquid_molar_mass + vapour_mass;
  // Quality 0.5 with liquid of 100 and vapour of 50 g/mol gives 25 / (50 + 25) = 1/3. After a
  // warning, or with zero mass, the input comes back as it was.
  of.quality = report.number == 0 && mass != 0 ? vapour_mass / mass : quality;
  return of;
}

ConvertedQuality molar_quality(double quality, const Composition& liquid, const Composition& vapour,
                               ErrorReport& report) {
  ConvertedQuality of;
  of.liquid_molar_mass = convert_to_mole_fractions(liquid, of.liquid);
  of.vapour_molar_mass = convert_to_mole_fractions(vapour, of.vapour);
  report_quality(quality, "QMOLE", report);
  // Both sides of moles = mass/M, times M_liquid M_vapour.
  const double vapour_moles = quality * of.liquid_molar_mass;
  const double moles = (1 - quality) * of.vapour_molar_mass + vapour_moles;
  // The example of mass_quality in reverse: 1/3 gives 33.3 / (33.3 + 33.3) = 0.5.
  of.quality = report.number == 0 && moles != 0 ? vapour_moles / moles : quality;
  return of;
}

}  // namespace reffluid
