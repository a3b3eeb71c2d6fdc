/*
 * Tries the models of a type one after the other in the shared records of a position and keeps the
 * first that is accepted. The constructor lists the candidates and takes a snapshot of the
 * records; each try goes back to that snapshot, loads a model, lets the derived class rate it and
 * logs the verdict. A resumable run makes one try per call and goes through the whole list, while
 * any other run loops until a model is taken. At the end either the chosen state or the snapshot
 * is put back.
 */
#include "exchanger/selection/candidate_selection.h"

#include <algorithm>
#include <span>

#include "base/text_sort.h"
#include "exchanger/catalogue/model_lists.h"
#include "exchanger/catalogue/model_loading.h"
#include "exchanger/selection/selection_files.h"
#include "records/cycle_state.h"
#include "records/message_texts.h"
#include "records/messages.h"
#include "records/progress.h"

namespace exchanger {

namespace {

using records::Message;
using records::Messages;
using records::unit_run_flags;

constexpr std::size_t most_free_candidates = 10, most_candidates = 2000;
constexpr std::string_view exceptions_verdict = "exceptions found - rejected";

bool fits(const Text<6>& pattern, const Text<6>& model) {
  return std::ranges::equal(pattern.bytes, model.bytes,
                            [](char wanted, char is) { return wanted == '?' || wanted == is; });
}

std::vector<Text<6>> find_candidates(std::string_view type_code, const ModelPatterns& patterns) {
  const auto type = find_type(type_code);
  if (!type) return {};
  std::vector<Text<6>> candidates;
  if (patterns.empty()) {
    candidates = type->models;
    // Cut before the order is reversed, so the first ten models of the type stay, not the last
    // ten.
    candidates.resize(std::min(candidates.size(), most_free_candidates));
  }
  // A model that fits two patterns is listed twice, and thus tried twice.
  for (const auto& pattern : patterns)
    std::ranges::copy_if(type->models, std::back_inserter(candidates),
                         [&pattern](const Text<6>& model) { return fits(pattern, model); });
  candidates.resize(std::min(candidates.size(), most_candidates));
  // The series list the coolers of one shell by falling number of passes. The last one loses the least pressure.
  if (!candidates.empty()) base::reverse_within_types(candidates);
  return candidates;
}

Logical& done_switch(Position position) {
  switch (position) {
    case Position::high_oil_cooler:
      return unit_run_flags.oil_cooler_done.high;
    case Position::low_oil_cooler:
      return unit_run_flags.oil_cooler_done.low;
    case Position::low_economizer:
      return unit_run_flags.economizer_done.low;
    default:
      return unit_run_flags.economizer_done.high;
  }
}

records::MessageSlot& messages(Int slot) {
  return records::slot_record(slot);
}

/// The number in the characters `first` and the next one of a model; -1 when there is none.
Int size_digits(const Text<6>& model, int first) {
  const auto digits = model.characters(first, first + 1);
  const bool number = std::ranges::all_of(digits, [](char c) { return c >= '0' && c <= '9'; });
  return number ? (digits[0] - '0') * 10 + digits[1] - '0' : -1;
}

}  // namespace

bool fits_size(const Text<6>& model, const SizeLimits& limits) {
  // "2530" means a shell of 250 mm and a length of 3000 mm. Without digits the sizes are -10 and
  // -100, which the lower limits of at least 0 turn away.
  const Int shell = 10 * size_digits(model, 1), length = 100 * size_digits(model, 3);
  return shell >= std::max(limits.smallest_shell, 0) && shell <= limits.largest_shell &&
         length >= std::max(limits.smallest_length, 0) && length <= limits.largest_length;
}

// `state()` reads `row_`, `position_` and `rating_slot_`, so these must stay declared before
// `start_`. The position must be one that `find_position` knows.
CandidateSelection::CandidateSelection(Position position, Int rating_slot, bool fixed, const ModelPatterns& patterns)
    : position_(position),
      rating_slot_(rating_slot),
      fixed_(fixed),
      candidates_(find_candidates(find_position(position)->entry->type_code, patterns)),
      row_(find_position(position)),
      start_(state()) {}

CandidateSelection::State CandidateSelection::state() const {
  const int place = result_index(position_);
  State state;
  state.entry = entry();
  if (row().two_phase_duty) state.two_phase_duty = *row().two_phase_duty;
  if (row().single_phase_duty) state.single_phase_duty = *row().single_phase_duty;
  state.result = records::oil_equipment_results.position[place];
  state.geometry = records::exchanger_results.geometry[place];
  state.rating_messages = messages(rating_slot_);
  state.own_messages = messages(row().message_slot);
  return state;
}

// The geometry is in the snapshot but isn't put back here; `end_of_list()` does that itself after
// loading the chosen model.
void CandidateSelection::restore(const State& state) {
  const int place = result_index(position_);
  entry() = state.entry;
  if (row().two_phase_duty) *row().two_phase_duty = state.two_phase_duty;
  if (row().single_phase_duty) *row().single_phase_duty = state.single_phase_duty;
  records::oil_equipment_results.position[place] = state.result;
  messages(rating_slot_) = state.rating_messages;
  messages(row().message_slot) = state.own_messages;
}

Status CandidateSelection::run() {
  // Further calls after the end change nothing and return 0, even if the selection had failed.
  if (ended_) return 0;
  // Must come before the try, because `end()` clears the flag again.
  unit_run_flags.pending = unit_run_flags.resumable_run;
  if (!started_) {
    started_ = true;
    if (const Status status = check_duty(); status != 0) return end(status);
  }
  Status status;
  do {
    status = try_next();
  } while (!ended_ && !unit_run_flags.resumable_run);
  return status;
}

Status CandidateSelection::try_next() {
  if (!advance()) return end_of_list();
  restore(start_);  // no candidate profits or suffers from the one before
  // A model that can't be loaded ends the whole selection instead of being passed over.
  if (load(candidates_[std::size_t(index_)]) != 0) return end(selection_status::no_geometry);

  verdict_.clear();
  rejected_ = false;
  if (has_right_size()) {
    Messages{rating_slot_}.clear_all();
    // `judge_refrigerant_states()` looks for any value other than 0, so leftovers of an earlier
    // rating would count against this model.
    std::ranges::fill(std::span(*records::cycle_state.member_status, 7 * 8), 0);
    rate();
  } else {
    reject("not selectable or physically too big");
  }
  if (!rejected_ && !fixed_) verdict_ = praise(!chosen_);
  if (!verdict_.empty()) log(verdict_);
  if (fixed_) {
    if (!verdict_.empty())
      records::edit_free_texts(records::FreeTextOperation::add, rating_slot_, log_head() + verdict_);
    log("exchanger fixed !");
  }

  // A single candidate is taken with all its faults; the user hears of them.
  const bool single = candidates_.size() == 1;
  if (rejected_ && single && tells_user_of_single_candidate() && verdict_ != exceptions_verdict)
    records::edit_free_texts(records::FreeTextOperation::add, row().message_slot, verdict_);
  const bool taken = !rejected_ || single;
  const State now = state();
  // `last_record_` starts at 1, so the first candidate goes into record 2.
  write_candidate(++last_record_, now);
  // In a resumable run later models may be accepted too, but the first one stays chosen.
  if (taken && !chosen_) {
    chosen_ = now;
    keep();
  }
  if (!unit_run_flags.resumable_run) records::show_progress(rejected_ ? "-" : "+");
  // A resumable run returns 0 here and finishes in a later call, once `advance()` finds nothing
  // more.
  return taken && !unit_run_flags.resumable_run ? end_of_list() : 0;
}

Status CandidateSelection::load(const Text<6>& model) {
  entry().model = model;
  Text<20> class_code;
  LoadFailure detail;
  Status status;
  load_model(position_, entry().type_code, model, class_code, detail, status);
  if (status == 0) records::put_class_code(entry(), class_code);
  return status;
}

// With a fixed model the verdict is kept for the message, but the model still counts as accepted.
void CandidateSelection::reject(const std::string& verdict) {
  verdict_ = verdict;
  rejected_ = !fixed_;
}

void CandidateSelection::judge_refrigerant_states() {
  const std::span status(*records::cycle_state.member_status, 7 * 8);
  if (std::ranges::any_of(status, [](Int member) { return member != 0; }))
    reject("refrigerant computation error - rejected");
  std::ranges::fill(status, 0);
}

void CandidateSelection::judge_messages(std::initializer_list<Message> telling_warnings) {
  Logical errors, warnings, notes;
  const Status search = records::find_messages(rating_slot_, 0, errors, warnings, notes);
  // Notes alone don't reject a model; a failed search does, even without errors or warnings.
  if (search == 0 && !errors && !warnings) return;
  const auto told =
      std::ranges::find_if(telling_warnings, [this](Message warning) { return Messages{rating_slot_}.has(warning); });
  // The order of `telling_warnings` decides which text is shown. Errors with none of these
  // warnings get the general verdict.
  if (told == telling_warnings.end()) return reject(std::string(exceptions_verdict));
  Text<56> text;
  records::find_message_text(rating_slot_, Int(told->kind), told->number, text);
  reject(text.str());
}

Status CandidateSelection::end_of_list() {
  if (!chosen_) return end(selection_status::none_found);
  restore(*chosen_);
  // Has to follow `restore()`, which puts the chosen model's name into the entry. The geometry is
  // copied last so that it is the rated one, not the freshly loaded one.
  load(entry().model);  // the last candidate's geometry makes way
  records::exchanger_results.geometry[result_index(position_)] = chosen_->geometry;
  finish();
  return end(0);
}

Status CandidateSelection::end(Status status) {
  if (status != 0) {
    // The snapshot brings back the duty and messages as they were; the model is blanked after it,
    // or the old name would return.
    restore(start_);
    entry().model = "";
    log(status == selection_status::no_geometry       ? "none selected - geometry error"
        : status == selection_status::nothing_to_find ? "none selected - degree of freedom error"
                                                      : "none selected - no exchanger found");
  }
  write_last_record(last_record_);
  done_switch(position_) = true;
  // With the flag down, `run_selection` starts a new selection next time instead of going on with
  // this one.
  unit_run_flags.pending = false;
  ended_ = true;
  return status;
}

std::string CandidateSelection::log_head() const {
  return std::string(entry().type_code.padded()) + "-" + std::string(entry().model.padded()) + separator();
}
void CandidateSelection::log(std::string_view verdict) const {
  log_candidate(log_head(), verdict);
}

}  // namespace exchanger
