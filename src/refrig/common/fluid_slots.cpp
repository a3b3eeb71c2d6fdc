/*
 * Turns a medium code into a filled slot: it looks up the code's components, writes them into the
 * current slot and has the matching model loaded. Two tables feed this, one naming components by
 * the key in a fluid file, the other by entry number in the hydrocarbon data base. The slot number
 * and the number of the loaded slot are shared global state, so the caller must select the slot
 * before the call. Mixtures composed by the user skip the lookup and go straight to loading.
 */
#include "refrig/common/fluid_slots.h"

#include <algorithm>
#include <iterator>

#include "lpg/component_data.h"
#include "lpg/mixture_setup.h"
#include "records/find_slot.h"
#include "records/medium_codes.h"
#include "reffluid/common/fluid_state.h"
#include "refrig/common/fluid_designations.h"
#include "refrig/common/reference_fluid_setup.h"

namespace refrig {
namespace {

namespace medium = records::medium;
using records::MediumSlot;

enum : Status { done = 0, bad_code = 1, failed = 2 };

// A twin finds the same row as the main code: 15 and 61 both give R404A. `medium` must not be 0,
// which in `twin` means none.
template <class Component, int N>
const Designation<Component>* find_designation(const Designation<Component> (&table)[N], Int medium) {
  const auto found = std::find_if(std::begin(table), std::end(table),
                                  [medium](const auto& one) { return one.medium == medium || one.twin == medium; });
  return found == std::end(table) ? nullptr : found;
}

// Clears every place, not just those in use, so that a pure fluid set up after a blend of three
// keeps nothing of the other two.
void clear_components(MediumSlot& slot) {
  slot.component_count = 0;
  std::fill(std::begin(slot.component), std::end(slot.component), 0);
  std::fill(std::begin(slot.composition), std::end(slot.composition), 0);
  std::fill(std::begin(slot.mole_percent), std::end(slot.mole_percent), 0.0f);
  std::fill(std::begin(slot.mass_percent), std::end(slot.mass_percent), 0.0f);
  std::fill(std::begin(slot.formula), std::end(slot.formula), "");
  std::fill(std::begin(slot.component_name), std::end(slot.component_name), "");
}

// Appends at the current count, so the slot must have been cleared first. The fraction keeps its
// single-precision value, which `slot_holds` compares exactly.
void add_component(MediumSlot& slot, Int number, double fraction, std::string_view formula, std::string_view name) {
  const Int place = slot.component_count++;
  slot.component[place] = number;
  slot.composition[place] = fraction;
  slot.formula[place] = formula;
  slot.component_name[place] = name;
}

Status take_reference_components(MediumSlot& slot, Int medium) {
  slot.max_components = reffluid::max_components;
  // Holds only until `list_fluid_files` succeeds, which stores the number of files it found in the
  // current slot.
  slot.table_size = 100;
  const auto* designation = find_designation(reference_designations, medium);
  std::span<const FluidFileEntry> files;
  // Refusing before the slot is cleared leaves its old components in place.
  if (!designation || list_fluid_files(files) != 0) return failed;
  clear_components(slot);
  for (int i = 0; i < designation->count(); ++i) {
    const auto& [key, fraction] = designation->component[i];
    const auto file = std::find_if(files.begin(), files.end(), [key = key](const auto& one) { return one.key == key; });
    if (file == files.end()) return failed;
    // Component numbers count from 1, so the first file gets 1; `files_of` subtracts it again.
    add_component(slot, Int(file - files.begin() + 1), fraction, file->key, file->name);
  }
  slot.glide = designation->glide;
  return done;
}

Status take_hydrocarbon_components(MediumSlot& slot, Int medium) {
  slot.max_components = lpg::most_components;
  slot.table_size = Int(lpg::LPG_COMPONENTS.size());
  const auto* designation = find_designation(hydrocarbon_designations, medium);
  if (!designation) return failed;
  clear_components(slot);
  for (int i = 0; i < designation->count(); ++i) {
    const auto& [entry, fraction] = designation->component[i];
    const lpg::Component& data = lpg::LPG_COMPONENTS[std::size_t(entry - 1)];
    add_component(slot, entry, fraction, data.formula, data.name);
  }
  slot.glide = designation->glide;
  return done;
}

/// Codes below 30 have formulas of their own and need their components only.
Status make_model_ready(Int medium) {
  if (!medium::uses_slot(medium)) return done;
  if (medium >= medium::reference_mixture) return load_reference_fluid();
  const Status status = lpg::check_mixture();
  return status ? status : lpg::load_mixture(lpg::SetupOption::load);
}

}  // namespace

// The fallback is one shared object that is emptied again on each such call, so nothing written to
// it lasts.
MediumSlot& current_slot() {
  if (MediumSlot* slot = records::find_slot(records::medium_slots.current_slot)) return *slot;
  static MediumSlot none;
  return none = {};
}

// Only the reference table is searched, so a hydrocarbon code such as 31 gives false. Components
// must match in table order, and fractions by mole never count as a match.
bool slot_holds(Int medium) {
  const MediumSlot& slot = current_slot();
  const auto* designation = find_designation(reference_designations, medium);
  if (!designation || !slot.slot_ready || slot.composition_kind != lpg::by_mass ||
      slot.component_count != designation->count())
    return false;
  for (int i = 0; i < designation->count(); ++i) {
    const auto& [key, fraction] = designation->component[i];
    if (slot.formula[i] != key || slot.composition[i] != fraction) return false;
  }
  return true;
}

void set_up_fluid(Int medium, Status& status) {
  MediumSlot& slot = current_slot();
  slot.glide = false;
  status = !medium::is_plant_refrigerant(medium) ? bad_code : done;
  if (status) return;

  const bool composed_by_user = medium == medium::lpg_mixture || medium == medium::reference_mixture;
  if (!composed_by_user) {
    slot.composition_kind = lpg::by_mass;
    status =
        medium::is_lpg(medium) ? take_hydrocarbon_components(slot, medium) : take_reference_components(slot, medium);
  }
  // The models must not take the new fluid for the one that they hold.
  records::medium_slots.loaded_slot = -1;
  if (!status && make_model_ready(medium) != 0) status = failed;
  if (status) return;
  // The user's mixtures have no table row to say whether they glide, so two or more components
  // count as gliding. R410A from the table has two and does not.
  if (composed_by_user) slot.glide = slot.component_count >= 2;
  slot.slot_ready = true;
}

}  // namespace refrig
