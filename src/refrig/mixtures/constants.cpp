/*
 * Answers for the critical point, isentropic exponent, molar mass and surface tension of a medium
 * code. A code is served either from the built-in table or from the current medium slot, so
 * results for slot codes change with the slot. Surface tension picks among a density rule, the
 * reference equations and the blend fits. Those fits in turn call back here for the critical
 * temperature that bounds their range, so the two files depend on each other.
 */
#include "refrig/mixtures/constants.h"

#include <algorithm>
#include <cmath>
#include <iterator>

#include "base/temperature.h"
#include "lpg/component_data.h"
#include "records/medium_codes.h"
#include "reffluid/transport/surface_tension.h"
#include "refrig/common/family_patterns.h"
#include "refrig/common/fluid_slots.h"
#include "refrig/common/reference_fluid_setup.h"
#include "refrig/mixtures/blend_fits.h"
#include "refrig/mixtures/reference_fluid_bridge.h"

namespace refrig {
namespace {

namespace medium = records::medium;

// One row per code, found by position alone: a row inserted or removed shifts all the codes after
// it.
struct Constants {
  Real critical_pressure;     // bar
  Real critical_temperature;  // °C
  Real surface_tension;       // constant of (constant · density)⁴, 0 where a fit answers
  Real isentropic_exponent;
  Real molar_mass;  // g/mol, 0 unknown
};

// clang-format off
constexpr Constants constants[] = {
    // pc       tc       sigma  kappa  M
    { 44.6f,  198,      1.41f, 1.12f, 137.368f},  // 1 R11
    { 41.6f,  112,      1.36f, 1.12f, 120.913f},  // 2 R12
    { 38.7f,   28.83f,  1.3f,  1.16f, 104.459f},  // 3 R13
    { 37.4f,  -45.65f,  1.22f, 1.16f,  88.01f},   // 4 R14
    { 51.8f,  178.5f,   1.52f, 1.18f,   0},       // 5 R21
    { 49.9f,   96.01f,  1.48f, 1.18f,  86.468f},  // 6 R22
    { 48.7f,   25.91f,  1.41f, 1.23f,  70.014f},  // 7 R23
    { 34.8f,  214.11f,  1.33f, 1.08f, 187.375f},  // 8 R113
    { 32.7f,  145.7f,   1.29f, 1.05f, 170.93f},   // 9 R114
    { 43.4f,  105.5f,   1.57f, 1.15f,  99.303f},  // 10 R500
    { 40.75f,  82.16f,  1.44f, 1.12f, 111.628f},  // 11 R502
    { 27.77f, 115.23f,  0,     2,     200.04f},   // 12 C318
    { 39.6f,   67.1f,   1.01f, 1.14f, 148.91f},   // 13 R13B1
    { 40.55f,  99,      1.44f, 1.1f,  102.032f},  // 14 R134a
    { 37.35f,  72.14f,  0,     1.11f,  97.604f},  // 15 R404A
    { 46.34f,  86.05f,  0,     1.14f,  86.204f},  // 16 R407C
    { 37.15f,  70.75f,  0,     1.11f,  98.859f},  // 17 R507
    { 47.7f,   70.17f,  0,     1.18f,  72.586f},  // 18 R410A
    { 42.48f,  96.7f,   0,     1.13f,  44.097f},  // 19 R290
    { 73.84f,  31.06f,  0,     1.3f,   44.01f},   // 20 R744
    {113.33f, 132.25f,  3.75f, 1.31f,  17.03f},   // 21 R717
};
// clang-format on

constexpr Real no_exponent = 10;
using records::medium::air;

/// Exponents of fluids that are otherwise known from their slot.
struct SlotFluidExponent {
  Int medium;
  Real value;
};
// Searched by code, so the order is free and gaps are allowed; a code that is absent ends up with
// no_exponent.
constexpr SlotFluidExponent slot_fluid_exponents[] = {
    {31, 1.13f}, {32, 1.07f}, {33, 1.08f}, {34, 1.3f},  {35, 1.16f}, {51, 1.11f}, {52, 1.11f}, {53, 1.18f},
    {54, 1.14f}, {55, 1.18f}, {61, 1.11f}, {62, 1.11f}, {63, 1.18f}, {64, 1.13f}, {65, 1.11f}, {66, 1.14f},
    {67, 1.18f}, {68, 1.13f}, {69, 1.07f}, {70, 1.08f}, {71, 1.3f},  {72, 1.16f}, {air, 1.4f},
};

/// The tabulated constants of a code; codes 22 to 29 carry no fluid.
const Constants* find_constants(Int medium) {
  // Code 14 reads constants[13], R134a. The table ends at 21, so code 22 gives nullptr, as do 0
  // and negative codes.
  return medium >= 1 && medium <= std::ssize(constants) ? &constants[medium - 1] : nullptr;
}

bool lies_in_slot(Int medium) {
  // The upper bound keeps codes past the last refrigerant from being answered with the slot's
  // values.
  return medium::uses_slot(medium) && medium <= medium::last_refrigerant;
}

Real tension_by_density(double constant, Real volume) {
  // With the constant 1.44 of R134a and 0.0008 m³/kg the quotient is 1800, its fourth power about
  // 1.05e13 and the result about 0.0105 N/m. A volume that is zero, negative or not a number gives
  // 0.
  return volume > 0 ? Real(std::pow(constant / volume, 4) * 1e-15) : 0;
}

/// Surface-tension constant of the slot's hydrocarbon mixture.
double hydrocarbon_constant() {
  const records::MediumSlot& slot = current_slot();
  // Average weighted by mole fraction: 60 and 40 mole percent give 0.6 and 0.4 of the two
  // constants. The loop is capped at the array size whatever count the slot holds, and a component
  // number without a table entry adds nothing, the other shares staying as they are.
  double sum = 0;
  for (int i = 0; i < std::min<int>(slot.component_count, std::size(slot.component)); ++i) {
    const Int entry = slot.component[i];
    if (entry >= 1 && entry <= std::ssize(lpg::LPG_COMPONENTS))
      sum += slot.mole_percent[i] / 100.0 * lpg::LPG_COMPONENTS[std::size_t(entry - 1)].surface_tension;
  }
  return sum;
}

Real reference_surface_tension(Real celsius, Real volume) {
  const double molar_mass = current_slot().molar_mass;
  // The fluid must be loaded before the composition is handed to the equations; the other tests
  // guard the division and the conversion to kelvin.
  if (load_reference_fluid() != 0 || !(volume > 0) || !(celsius > absolute_zero)) return 0;
  // Converts m³/kg to mol/L: 0.001 m³/kg at 50 g/mol gives 20 mol/L.
  double density = 1 / (volume * molar_mass);
  reffluid::ErrorReport report;
  const double tension =
      reffluid::find_surface_tension(celsius + base::zero_celsius, density, reference_composition(), report);
  return reference_failed("QH0970", report) ? 0 : Real(tension);
}

}  // namespace

Real critical_pressure(Int medium) {
  if (lies_in_slot(medium)) return current_slot().critical_pressure;
  const Constants* found = find_constants(medium);
  // From bar to Pa: 37.35 bar becomes 3735000 Pa.
  return found ? found->critical_pressure * 100000 : 0;
}

Real critical_temperature(Int medium) {
  if (lies_in_slot(medium)) return current_slot().critical_temperature;
  // Separates two cases: a code that is no plant refrigerant gives -999, while a refrigerant code
  // without a table row gives 0 further down.
  if (!medium::is_plant_refrigerant(medium)) return -999;
  const Constants* found = find_constants(medium);
  return found ? found->critical_temperature : 0;
}

Real tabulated_isentropic_exponent(Int medium) {
  if (const Constants* found = find_constants(medium)) return found->isentropic_exponent;
  for (const SlotFluidExponent& one : slot_fluid_exponents)
    if (one.medium == medium) return one.value;
  return no_exponent;
}

void find_molar_mass(Int medium, Real& molar_mass, Status& status) {
  const Constants* found = find_constants(medium);
  // A tabulated 0, as for R21, means unknown and leads to status 1 just like a missing row.
  molar_mass = lies_in_slot(medium) ? current_slot().molar_mass : found ? found->molar_mass : 0;
  status = molar_mass > 0 ? 0 : 1;
}

Real surface_tension(Int medium, Real celsius, Real volume) {
  // Has to come before the uses_slot test, which leads to the hydrocarbon rule.
  if (medium >= medium::reference_mixture)
    return medium <= medium::last_refrigerant ? reference_surface_tension(celsius, volume) : 0;
  if (medium::uses_slot(medium)) return tension_by_density(hydrocarbon_constant(), volume);
  const Constants* found = find_constants(medium);
  if (!found) return 0;
  // A constant of 0 passes the code on to the blend fits, which use the temperature and ignore the
  // volume. C318 also has 0 but no blend fit, so its result is 0.
  if (found->surface_tension > 0) return tension_by_density(found->surface_tension, volume);
  Status status = 0;
  const Real tension = blend_surface_tension(medium, celsius, status);
  return status ? 0 : tension;
}

}  // namespace refrig
