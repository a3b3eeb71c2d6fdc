#pragma once
#include <initializer_list>

#include "lpg/mixture_setup.h"
#include "records/medium_slots.h"

// Entry numbers of the components.
enum Entry : Int { ethane = 9, ethylene = 10, propane = 12, propylene = 13, butane = 14, isobutane = 15, decane = 23 };

struct Part {
  Int entry;
  double fraction;
};

/// Puts a mixture into medium slot 1; kind 1 mole fractions, 2 mass fractions.
inline void use_mixture(std::initializer_list<Part> parts, Int kind = 1) {
  records::medium_slots = {};
  auto& slot = records::medium_slots.slot[0];
  slot.composition_kind = kind;
  for (const Part& part : parts) {
    slot.component[slot.component_count] = part.entry;
    slot.composition[slot.component_count++] = part.fraction;
  }
}

/// The same, loaded; its mole fractions.
inline lpg::Fractions load(std::initializer_list<Part> parts, Int kind = 1) {
  use_mixture(parts, kind);
  lpg::load_mixture(lpg::SetupOption::load);
  lpg::Fractions x;
  lpg::mole_fractions(lpg::slot_feed(), x);
  return x;
}
