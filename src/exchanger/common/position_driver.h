#pragma once
#include "base/types.h"
#include "exchanger/common/positions.h"
#include "records/component_definitions.h"
#include "records/stage_data.h"

// What the drivers of all exchanger positions share. The plant calculation balances compressors and exchangers by
// successive substitution: a driver rates its exchanger for the conditions that the plant has reached and answers
// whether they stand.

namespace exchanger {

/// What a driver answers the plant calculation.
enum class DriverAnswer : Int {
  accepted = 0,
  failed = 1,
  repeat = 2,     // the operating point has moved: go on at the step that `unit_run_flags.resume_point` names
  come_back = 9,  // the same in a resumable run: leave, the next call of the plant calculation goes on there
};

/// The steps of the plant calculation, as `unit_run_flags.resume_point` stores them.
enum class PlantStep : Int {
  unit_pass = 1,
  high_stage = 2,
  high_stage_lines = 3,
  compound = 4,
  compound_lines = 5,
  high_superheater = 6,
  low_stage = 7,
  low_superheater = 8,
  evaporator = 9,
  ice_machine = 10,
  desuperheater = 11,
  condenser = 12,
  subcooler = 13,
  deferred_evaporator = 14,
  deferred_condenser = 15,
  deferred_subcooler = 16,
  // A run never leaves in front of these.
  stage_balance = 17,
  operating_limits = 18,
  completion = 19,
  end = 20,
};

/// What `records::trace_iteration` shows of the drivers.
namespace trace_code {
constexpr Int retries = 4, evaporating_temperature = 14, condensing_temperature = 15, change = 30;
}

/// Whether the guarded step has to leave first. A resumable run computes one step a call, so that the windows of the
/// server stay alive; any other run shows `letter` and goes on.
bool leave_before(PlantStep step, char letter);

/// The answer that makes the plant go on at `step`.
DriverAnswer repeat_from(PlantStep step);

/// Units in parallel, at least one.
constexpr Real units_of(Real number) {
  return number > 0 ? number : 1.0f;
}

using records::has_compressor;
/// Whether the unit has no compressor at all: its exchangers then work for given duties.
bool without_compressor();
/// Whether the unit's compressor has both stages in one machine.
bool is_compound_machine();

enum class TwoPhaseRoute { special, cascade, plate, plate_and_shell, separator, evaporative, shell_and_tube, none };

/// The routine that rates the evaporator, or the condenser, of this class.
TwoPhaseRoute evaporator_route(const records::ExchangerEntry& entry);
TwoPhaseRoute condenser_route(const records::ExchangerEntry& entry);

/// Clears the quantity of `side` (0 or 1) that the rating has to find.
void clear_unknown(int side, records::SinglePhaseDuty& duty);

/// Clears the quantity that the rating has to find. Unknown 5, a flow that goes with the capacity, becomes a flow with
/// an unknown temperature; the caller puts `rating_unknown` back when it is done.
void clear_unknown(Position position, records::TwoPhaseDuty& duty);

}  // namespace exchanger
