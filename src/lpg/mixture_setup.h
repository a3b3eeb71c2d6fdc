#pragma once
#include <span>

#include "lpg/component_data.h"

// The mixture of the current medium slot, codes 30 to 59.

namespace lpg {

/// Checks the mixture of the current slot and completes its fractions and molar mass.
/// Status 1 number of components, 2 entry number (also a slot that still holds a fluid of the reference equations:
/// whoever fills it anew sets its limits with `load_mixture`), 3 kind of composition, 4 sum not positive.
Status check_mixture();
constexpr auto QH1012 = check_mixture;

enum class SetupOption : Int { limits_only = 1, load = 2 };

/// Sets the slot's limits (15 components of 35), or loads its mixture unless it is loaded already.
/// Status 1 no such slot, 2 number of components, 3 entry number or composition.
Status load_mixture(SetupOption option);
constexpr auto QH0538 = load_mixture;

/// What `MediumSlot::composition_kind` holds.
enum CompositionKind : Int { by_mole = 1, by_mass = 2 };

/// A composition as records hold it.
struct Feed {
  Int kind = by_mole;
  std::span<const double> composition;  // one value for each component of the loaded mixture
};

/// Composition of the current slot.
Feed slot_feed();

/// Mole fractions of `feed`, none below 1e-10. False: kind, number of components or sum is wrong.
bool mole_fractions(const Feed& feed, Fractions& x);

/// Mass fractions of the mole fractions `x`.
Fractions mass_fractions(const Fractions& x);

}  // namespace lpg
