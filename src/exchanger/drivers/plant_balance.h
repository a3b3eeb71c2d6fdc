#pragma once
#include <cmath>

#include "base/root_finder.h"
#include "records/messages.h"

// When evaporator and condenser give up looking for the temperature that they share with the compressor.

namespace exchanger {

/// The rating of the exchanger in this message slot failed for a reason that no smaller duty cures.
inline bool has_input_error(Int slot) {
  namespace error = records::message::evaporator;
  const records::Messages messages{slot};
  return messages.has(error::medium_data) || messages.has(error::medium_properties) || messages.has(error::input) ||
         messages.has(error::weak_brine);
}

/// A small jump of the exchanger's answer is a change of correlation, and counts as agreement. A large one is the
/// border of the duties that it can take at all: then the unit gets an error.
inline bool has_no_balance(const base::Agreement& search, Real assumed, Real answered) {
  constexpr Real largest_jump = 2;  // K
  const bool fails = search.is_at_jump() && std::fabs(answered - assumed) > largest_jump;
  records::unit_messages.raise_if(fails, records::message::unit::too_many_unit_passes);
  return fails;
}

}  // namespace exchanger
