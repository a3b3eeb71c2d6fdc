#pragma once
#include <string_view>

#include "kesto/compressor_record.h"
#include "kestofluids/ruroduru_properties.h"

// Refrigerant states as the package rating asks for them. A failure shows one box, whatever the message switch says.

namespace kesto {

using kestofluids::Given;

/// The box of a state that is not found. The status follows the text.
struct Complaint {
  std::string_view title, text;
};

/// Completes `state`. After a failure it holds what was given.
Status find_state(Int refrigerant, Given given, State& state, const Complaint& complaint);

/// Several states of which each needs those before it: after the first failure no more are looked for.
class StateSequence {
 public:
  StateSequence(Int refrigerant, std::string_view title) : refrigerant_(refrigerant), title_(title) {}

  /// `name` tells the user which state has failed. Saturation at or above the critical point is `failed`.
  State find(std::string_view name, Given given, State state);
  Status status() const { return status_; }

 private:
  Int refrigerant_;
  std::string_view title_;
  Status status_ = 0;
};

/// The state at the pressure and entropy of `state`. Where the isentrope of a heavy molecule ends wet, only its
/// temperature and enthalpy are found.
Status find_isentropic_state(Int refrigerant, State& state, const Complaint& complaint);

/// Of gas that may lie on its dew line.
Status find_gas_properties(Int refrigerant, const State& gas, kestofluids::VapourProperties& properties);

}  // namespace kesto
