#pragma once
#include <algorithm>
#include <cmath>

#include "base/root_finder.h"
#include "exchanger/common/position_driver.h"
#include "records/messages.h"
#include "records/progress.h"

// When evaporator and condenser give up looking for the temperature that they share with the compressor.

namespace exchanger {

/// The rating of the exchanger in this message slot failed for a reason that no smaller duty cures.
inline bool has_input_error(Int slot, Int rating_unknown) {
  namespace error = records::message::evaporator;
  const records::Messages messages{slot};
  constexpr records::Message never_cured[] = {
      error::input,           error::medium_properties, error::medium_unknown,    error::channel_type_missing,
      error::program_not_run, error::no_report,         error::report_unreadable, error::temporary_file};
  if (std::ranges::any_of(never_cured, [&](records::Message error) { return messages.has(error); })) return true;
  // A medium that gets too cold or too warm stays within its limits with less heat, unless both of its ends are given.
  const bool end_is_open = rating_unknown == records::unknown::inlet || rating_unknown == records::unknown::outlet;
  return !end_is_open && (messages.has(error::medium_data) || messages.has(error::weak_brine));
}

/// K by which the compressor's temperature gives way when its exchanger can take only a part of the duty.
constexpr Real retry_temperature_step = 10;

enum class DutyTaken { all, part, none };

/// Calls `rate(reduction)`, which fills `duty` for that fraction of the plant's duty and answers a status: for all of
/// it and, if `may_reduce` and as long as that fails, for half as much again and again. A failure shows the whole duty.
template <class Rate>
DutyTaken rate_as_much_as_possible(Position position, bool may_reduce, bool trace, Rate rate) {
  constexpr int most_retries = 10;
  records::TwoPhaseDuty& duty = two_phase_duty_of(position);
  const records::TwoPhaseDuty asked = duty;
  for (int retry = 0;; ++retry) {
    const Real reduction = Real(1 << retry);
    const Status status = rate(reduction);
    duty.rating_unknown = asked.rating_unknown;
    if (status == 0) return retry == 0 ? DutyTaken::all : DutyTaken::part;
    if (!may_reduce || has_input_error(find_position(position)->message_slot, asked.rating_unknown) ||
        retry == most_retries) {
      duty.capacity *= reduction;
      return DutyTaken::none;
    }
    if (trace) records::trace_iteration(trace_code::retries, 0, retry + 1);
    duty = asked;
  }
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
