#pragma once
#include <initializer_list>
#include <optional>
#include <string>
#include <vector>

#include "base/types.h"
#include "exchanger/common/positions.h"
#include "records/exchanger_results.h"
#include "records/messages.h"
#include "records/oil_equipment_results.h"
#include "records/unit_run_flags.h"

// What the selections of economizers and oil coolers have in common: models are loaded and rated one after the other in
// the records of their position, until one does. Each leaves a line in the log and a record in the candidate file
// (selection_files.h).

namespace exchanger {

/// Models to try: sizes with "?" for any character. Without any the first ten models of the type are tried.
using ModelPatterns = std::vector<Text<6>>;

/// Shell diameters and tube lengths that are allowed, mm.
struct SizeLimits {
  Int largest_shell = 9999, largest_length = 9999;
  Int smallest_shell = 0, smallest_length = 0;
};

/// Why a selection ended without an exchanger.
namespace selection_status {
constexpr Status no_geometry = 1;
constexpr Status none_found = 3;
constexpr Status nothing_to_find = 4;  // the duty leaves no quantity open
}  // namespace selection_status

class CandidateSelection {
 public:
  virtual ~CandidateSelection() = default;

  /// Tries one candidate in a resumable run, so that the log tells of all; else until one is accepted. When it has
  /// ended, the done switch of the position is set, and the chosen exchanger stands in the position's entry and duty;
  /// without one the model is blank and the duty as it was.
  Status run();

 protected:
  /// `fixed`: the given model is rated and kept, whatever comes out.
  CandidateSelection(Position position, Int rating_slot, bool fixed, const ModelPatterns& patterns);

  // What one kind of selection does its own way

  /// Whether the duty can be rated at all: 0 or a `selection_status`.
  virtual Status check_duty() { return 0; }
  /// Goes on to the next candidate, or to another rating of the same one.
  virtual bool advance() { return ++index_ < int(candidates_.size()); }
  virtual bool has_right_size() const { return true; }
  /// Rates the loaded model and rejects it if need be.
  virtual void rate() = 0;
  /// What the log says of an accepted model; the first one is chosen.
  virtual std::string praise(bool first) const = 0;
  /// Behind type and model in the log.
  virtual std::string separator() const { return " : "; }
  virtual bool tells_user_of_single_candidate() const { return true; }
  /// The current candidate is the chosen one.
  virtual void keep() {}
  /// The chosen candidate is back in the records.
  virtual void finish() {}

  void reject(const std::string& verdict);
  /// Rejects a model whose rating raised errors or warnings, with the text of the first of `telling_warnings` that is
  /// set.
  void judge_messages(std::initializer_list<records::Message> telling_warnings);
  /// Rejects a model when a refrigerant state failed without failing the rating.
  void judge_refrigerant_states();

  const PositionRow& row() const { return *row_; }
  records::ExchangerEntry& entry() const { return *row_->entry; }

  const Position position_;
  const Int rating_slot_;
  const bool fixed_;
  std::vector<Text<6>> candidates_;
  int index_ = -1;  // of the current candidate
  bool rejected_ = false;

 private:
  /// All that the rating of a candidate changes.
  struct State {
    records::ExchangerEntry entry;
    records::TwoPhaseDuty two_phase_duty;
    records::SinglePhaseDuty single_phase_duty;
    records::PositionResult result;
    records::ExchangerGeometry geometry;
    records::MessageSlot rating_messages, own_messages;
  };
  State state() const;
  void restore(const State& state);

  Status try_next();
  Status load(const Text<6>& model);
  Status end_of_list();
  Status end(Status status);
  void log(std::string_view verdict) const;
  std::string log_head() const;

  const PositionRow* const row_;
  const State start_;
  std::optional<State> chosen_;
  std::string verdict_;
  Int last_record_ = 1;
  bool started_ = false, ended_ = false;
};

/// Whether a model has an allowed size. Its name begins with the diameter in cm and the length in dm.
bool fits_size(const Text<6>& model, const SizeLimits& limits);

/// Starts a selection, or goes on with the one that a resumable run has left; `unit_run_flags.pending` tells which.
template <class Selection, class Request>
Status run_selection(std::optional<Selection>& selection, const Request& request) {
  auto& flags = records::unit_run_flags;
  const bool goes_on = flags.resumable_run && flags.pending && selection && selection->is_for(request);
  if (!goes_on) selection.emplace(request);
  return selection->run();
}

}  // namespace exchanger
