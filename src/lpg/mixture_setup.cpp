/*
 * Turns the mixture of the current medium slot into the one work model, LPG_MODEL_WORK, that the
 * equation of state reads. check_mixture normalises what was entered and stores the percentages
 * and the molar mass; load_mixture copies the component data into the model and marks the slot as
 * loaded. All slots share that model, so loading one takes the mark from the slot loaded before.
 * mole_fractions and mass_fractions use the molar masses of the model and therefore need a load
 * first.
 */
#include "lpg/mixture_setup.h"

#include <algorithm>
#include <cmath>

#include "base/temperature.h"
#include "records/find_slot.h"

namespace lpg {
namespace {

constexpr double smallest_fraction = 1e-10;  // the saturation routines divide by every fraction
constexpr double bar_per_atmosphere = 1.01325;

records::MediumSlot* current_slot() {
  return records::find_slot(records::medium_slots.current_slot);
}

/// The components of a slot of the reference equations are numbers of fluid files, no entries of the data base.
bool belongs_to_other_model(const records::MediumSlot& slot) {
  // A limit of 0, not set yet, is accepted like the full 15; only 1 to 14 mark a slot of the other
  // model.
  return slot.max_components > 0 && slot.max_components < most_components;
}

/// Interaction of the components with the entry numbers `a` and `b`.
double interaction(int a, int b) {
  // The conditions below expect the smaller number first: 10 and 3 become 3 and 10, which gives
  // 0.13.
  if (a > b) std::swap(a, b);
  const auto hydrocarbon = [](int entry) { return entry >= 8 && entry <= 25; };
  if (a == 2 && hydrocarbon(b)) return 0.06;
  if (a == 3 && hydrocarbon(b)) return 0.13;
  if (a == 4 && hydrocarbon(b)) return 0.08;
  if (a == 3 && b == 4) return 0.10;
  if (a == 33 && b == 35) return -0.015;
  return 0;
}

/// Fills the model from the data base, for the cubic equation of Soave.
void fill_model(const records::MediumSlot& slot) {
  constexpr double omega_a = 0.42748023, omega_b = 0.08664035;
  auto& model = LPG_MODEL_WORK;
  model = {};
  model.count = slot.component_count;
  int pair = 0;
  for (int i = 0; i < model.count; ++i) {
    const Component& data = LPG_COMPONENTS[slot.component[i] - 1];
    // The data base holds the critical pressure in bar, the model in atm.
    const double temperature = data.critical_temperature, pressure = data.critical_pressure / bar_per_atmosphere;
    const double omega = data.acentric_factor;
    model.covolume[i] = omega_b * temperature / pressure;
    // Kept as a square root so that the product of two components' values is the geometric mean of
    // their attractions. The gas constant is left out of this and of the covolume.
    model.root_attraction[i] = std::sqrt(omega_a) * temperature / std::sqrt(pressure);
    model.slope[i] = 0.48 + 1.574 * omega - 0.176 * omega * omega;
    model.inverse_root_temperature[i] = 1 / std::sqrt(temperature);
    model.critical_temperature[i] = temperature;
    model.critical_pressure[i] = pressure;
    model.acentric_factor[i] = omega;
    model.molar_mass[i] = data.molar_mass;
    model.conductivity[i] = data.conductivity;
    model.enthalpy[i] = data.enthalpy;
    model.entropy[i] = data.entropy;
    std::copy_n(data.heat_capacity, 4, model.heat_capacity[i].begin());
    // Upper triangle row by row with the diagonal: three components fill places 0 to 5 with the
    // pairs 00, 01, 02, 11, 12, 22. Readers must count the pairs in the same order.
    for (int j = i; j < model.count; ++j) model.interaction[pair++] = interaction(slot.component[i], slot.component[j]);
  }
}

bool component_known(Int entry) {
  return entry >= 1 && entry <= Int(LPG_COMPONENTS.size());
}

}  // namespace

Status check_mixture() {
  auto* slot = current_slot();
  // The count bounds every loop below, so it is checked before anything is read through it.
  if (slot == nullptr || slot->component_count < 1 || slot->component_count > most_components) return 1;
  const int count = slot->component_count;
  if (belongs_to_other_model(*slot) || !std::all_of(slot->component, slot->component + count, component_known))
    return 2;
  if (slot->composition_kind != by_mole && slot->composition_kind != by_mass) return 3;
  double sum = 0;
  for (int i = 0; i < count; ++i) sum += slot->composition[i];
  // Written as a negation so that a NaN among the fractions is refused too.
  if (!(sum > 0)) return 4;

  const bool weighed = slot->composition_kind == by_mass;
  double moles = 0, mass = 0;  // of one unit of the composition's kind
  for (int i = 0; i < count; ++i) {
    // Normalises the slot's own composition in place, so the entered amounts may have any positive
    // sum.
    const double fraction = slot->composition[i] /= sum;
    const double molar_mass = LPG_COMPONENTS[slot->component[i] - 1].molar_mass;
    moles += weighed ? fraction / molar_mass : fraction;
    mass += weighed ? fraction : fraction * molar_mass;
  }
  // Needs the totals of the loop above. Equal masses of components with 40 and 60 g/mol give
  // 0.0125 + 0.00833 = 0.02083 mol per gram: 60 and 40 mole percent, and a molar mass of 48.
  for (int i = 0; i < count; ++i) {
    const double fraction = slot->composition[i];
    const double molar_mass = LPG_COMPONENTS[slot->component[i] - 1].molar_mass;
    slot->mole_percent[i] = Real(100 * (weighed ? fraction / molar_mass : fraction) / moles);
    slot->mass_percent[i] = Real(100 * (weighed ? fraction : fraction * molar_mass) / mass);
  }
  slot->molar_mass = Real(mass / moles);
  slot->max_components = most_components;
  slot->table_size = Int(LPG_COMPONENTS.size());
  return 0;
}

Status load_mixture(SetupOption option) {
  auto* slot = current_slot();
  if (slot == nullptr) return 1;
  // Stands before the test for the other model, because this option is what makes such a slot
  // usable again.
  if (option == SetupOption::limits_only) {
    slot->max_components = most_components;
    slot->table_size = Int(LPG_COMPONENTS.size());
    return 0;
  }
  auto& slots = records::medium_slots;
  if (belongs_to_other_model(*slot)) return 2;
  // Only the numbers and the mark are compared, not the components. Whoever changes the components
  // of a loaded slot must clear model_loaded, or the old model stays in use.
  if (slots.current_slot == slots.loaded_slot && slot->model_loaded) return 0;
  if (slot->component_count < 1 || slot->component_count > most_components) return 2;
  if (!std::all_of(slot->component, slot->component + slot->component_count, component_known)) return 3;

  // Must come before loaded_slot is overwritten, which still names the slot whose data fill_model
  // is about to replace.
  if (auto* displaced = records::find_slot(slots.loaded_slot)) displaced->model_loaded = false;
  slots.loaded_slot = slots.current_slot;
  fill_model(*slot);
  Fractions x;
  // Only possible after fill_model, since a composition by mass is converted with the model's
  // molar masses.
  if (!mole_fractions(slot_feed(), x)) return 3;
  // Means of the components' critical values weighted by mole fraction, an estimate and not the
  // true critical point of the mixture. find_slot_state uses the pressure to decide whether a
  // missing phase is an error.
  double temperature = 0, pressure = 0;
  for (int i = 0; i < LPG_MODEL_WORK.count; ++i) {
    temperature += x[i] * LPG_MODEL_WORK.critical_temperature[i];
    pressure += x[i] * LPG_MODEL_WORK.critical_pressure[i];
  }
  slot->critical_temperature = Real(temperature - base::zero_celsius);
  slot->critical_pressure = Real(pressure * 101325);
  // Set last, so that a mixture whose composition was refused doesn't take the early return next
  // time.
  slot->model_loaded = true;
  return 0;
}

Feed slot_feed() {
  const auto* slot = current_slot();
  // The empty feed returned here is refused by mole_fractions, whose model has at least one
  // component.
  if (slot == nullptr || slot->component_count < 1 || slot->component_count > most_components) return {};
  return {slot->composition_kind, std::span(slot->composition, std::size_t(slot->component_count))};
}

bool mole_fractions(const Feed& feed, Fractions& x) {
  const auto& model = LPG_MODEL_WORK;
  x = {};
  if ((feed.kind != by_mole && feed.kind != by_mass) || model.count < 1 ||
      feed.composition.size() < std::size_t(model.count))
    return false;
  double sum = 0;
  for (int i = 0; i < model.count; ++i) {
    // Refuses negative values and NaN; an infinite one is caught by the test of the sum.
    if (!(feed.composition[i] >= 0)) return false;
    x[i] = feed.kind == by_mass ? feed.composition[i] / model.molar_mass[i] : feed.composition[i];
    sum += x[i];
  }
  if (!(sum > 0) || !std::isfinite(sum)) return false;
  // The floor is applied after the division, so the sum may exceed 1 by up to 1e-10 for each
  // component. It also keeps the logarithms in test_stability finite for a component entered as 0.
  for (int i = 0; i < model.count; ++i) x[i] = std::max(x[i] / sum, smallest_fraction);
  return true;
}

Fractions mass_fractions(const Fractions& x) {
  const auto& model = LPG_MODEL_WORK;
  Fractions w{};
  double mass = 0;
  // Each product is kept in w while it is added up, so the second loop only has to divide.
  for (int i = 0; i < model.count; ++i) mass += w[i] = x[i] * model.molar_mass[i];
  for (int i = 0; i < model.count; ++i) w[i] /= mass;
  return w;
}

}  // namespace lpg
