#pragma once
#include <memory>

#include "base/types.h"

namespace requests {

/// Finds the compressors that give the capacity of `unit_order_link.compressor_request` for the stage that it names,
/// and writes them into the selection files. Ends early when the user stops it.
/// Status 0 finished, 1 stopped, 2 the list could not be written.
Status select_compressors();
constexpr auto QH1778 = select_compressors;

class CompressorSelection;

enum class SelectionStep { more, finished, failed };

/// Rates the next candidate at one of its speeds.
SelectionStep take_selection_step(CompressorSelection& selection);
constexpr auto QH1773 = take_selection_step;

/// The compressors that are still to be tried, and the lists of those that were.
class CompressorSelection {
 public:
  CompressorSelection();
  ~CompressorSelection();
  SelectionStep take_step();

 private:
  struct State;
  std::unique_ptr<State> state_;
};

}  // namespace requests
