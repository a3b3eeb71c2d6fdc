/*
 * Two steps bring line losses into the stage records in K. `convert_line_losses` replaces
 * pressures and drops that were given, and leaves alone the loss of a line marked as computed.
 * `find_line_loss` supplies that loss from the line's geometry and the current cycle values; since
 * a new loss shifts the saturation temperature at a suction line, it reports whether the result
 * still moves, so that it can be called again.
 */
#include "unit/cycle/line_losses.h"

#include <algorithm>
#include <cmath>

#include "lines/line_losses.h"
#include "records/component_definitions.h"
#include "records/line_definitions.h"
#include "records/medium_codes.h"
#include "records/messages.h"
#include "records/refrigerant_selection.h"
#include "records/stage_data.h"
#include "records/stage_view.h"
#include "records/unit_results.h"
#include "refrig/properties/plant_pressures.h"

namespace unit {

namespace {

namespace message = records::message;
using records::has_compressor;
using records::Stage;

constexpr Real usual_condensing_pressure = 1.0e6f, usual_evaporating_pressure = 1.0e5f;  // Pa

using namespace records::line;

// Zero, negative values and anything above 100 bar count as not given.
Real pressure_or(Real value, Real usual) {
  return value > 0 && value <= 1.0e7f ? value : usual;
}
Real drop_or_none(Real value) {
  return value >= 0 && value <= 5.0e5f ? value : 0.0f;
}
Real within_or(Real value, Real low, Real high, Real usual) {
  return value >= low && value <= high ? value : usual;
}

}  // namespace

void convert_line_losses(Status& status) {
  status = 0;
  const auto& switches = records::unit_results.switches;
  if (!switches.pressure_mode) return;
  auto& to_condenser = records::stage_data.stage[records::highest_stage()];
  auto& from_evaporator = records::stage_data.stage[records::lowest_stage()];
  // Where an exchanger decides the temperature, only the pressure drop is converted, at a usual pressure.
  const auto& entries = records::component_definitions.exchanger;
  const bool has_evaporator = !entries.evaporator.type_code.blank() || !entries.ice_machine.type_code.blank();
  const bool has_condenser = !entries.condenser.type_code.blank();
  // A computed line has no given drop: it enters the conversion as 0 and its stored loss is not
  // overwritten below.
  const bool suction_given = !is_computed(has_compressor(Stage::low) ? low_suction : high_suction);
  const bool discharge_given = !is_computed(high_discharge);

  // In pressure mode this field still holds Pa, despite its name, until it is overwritten below.
  const Real condensing_pressure = has_condenser
                                       ? usual_condensing_pressure
                                       : pressure_or(to_condenser.condensing_temperature, usual_condensing_pressure);
  const Real evaporating_pressure =
      has_evaporator ? usual_evaporating_pressure
                     : pressure_or(from_evaporator.evaporating_temperature, usual_evaporating_pressure);
  const Real discharge_drop = discharge_given ? drop_or_none(to_condenser.discharge_line_loss) : 0.0f;
  const Real suction_drop = suction_given ? drop_or_none(from_evaporator.suction_line_loss) : 0.0f;

  const Int medium = records::refrigerant_selection.code;
  // These starting values stand when the conversion is skipped: the pressures go back in Pa and
  // the given losses become 0.
  Real evaporating = evaporating_pressure, condensing = condensing_pressure, suction_loss = 0, discharge_loss = 0;
  // A transfer computation works with the pressures themselves.
  if (!records::medium::uses_slot(medium) || !switches.cycle_transfer) {
    refrig::convert_line_pressure_drops(medium, evaporating_pressure, condensing_pressure, suction_drop, discharge_drop,
                                        evaporating, condensing, suction_loss, discharge_loss, status);
    // Leaves before any stage field is written, so after a failure the records still hold the
    // pressures.
    if (status != 0) {
      status = 1;
      records::unit_messages.raise(message::unit::conversion_failed);
      return;
    }
    evaporating = within_or(evaporating, -300, 200, evaporating);
    // An unusable condensing temperature becomes 29.9, and below a loss outside 0 to 100 K becomes
    // none, so later steps start from plausible values.
    condensing = within_or(condensing, -200, 200, 29.9f);
    suction_loss = within_or(suction_loss, 0, 100, 0);
    discharge_loss = within_or(discharge_loss, 0, 100, 0);
  }
  // Only what was read as given is written back; a temperature set by an exchanger was merely
  // stood in for by a usual pressure and must not be replaced.
  if (!has_condenser) to_condenser.condensing_temperature = condensing;
  if (discharge_given) to_condenser.discharge_line_loss = discharge_loss;
  if (suction_given) from_evaporator.suction_line_loss = suction_loss;
  if (!has_evaporator) from_evaporator.evaporating_temperature = evaporating;
  // Between two stages nobody gives a pressure; their balance starts in the middle.
  if (has_compressor(Stage::high) && has_compressor(Stage::low) && !to_condenser.balance_by_load) {
    // For example, -10 and 40 give 15. Both outer values must already be converted here.
    to_condenser.evaporating_temperature =
        0.5f * (from_evaporator.evaporating_temperature + to_condenser.condensing_temperature);
  }
}

// Works from the stage's present temperatures and losses, so the cycle must have been computed
// before the call.
LineChange find_line_loss(Line line, Stage which, Real& last) {
  auto& stage = records::stage_data.stage[which];
  const auto& cycle = records::stage_data.cycle;
  const bool discharge = line == Line::discharge;
  lines::LineFlow flow{.medium = records::refrigerant_selection.code,
                       .cooling_capacity = stage.cooling_capacity,
                       .evaporating_temperature = stage.evaporating_temperature,
                       .condensing_temperature = stage.condensing_temperature,
                       .suction_superheat = stage.suction_superheat,
                       .suction_line_superheat = stage.suction_line_superheat,
                       .liquid_subcooling = records::rated_subcooling(which)};
  if (discharge) {
    flow.inlet_temperature = cycle[which].discharge_temperature;
    flow.saturation_temperature = stage.condensing_temperature;
  } else {
    // Compound suction takes its gas temperature from the low stage's cycle, while the saturation
    // temperature and the loss belong to `which`.
    const Stage sucking = line == Line::compound_suction ? Stage::low : which;
    flow.saturation_temperature = stage.evaporating_temperature - stage.suction_line_loss;
    // Keeps the gas at least 0.1 K above saturation, even if the cycle's suction temperature lags
    // behind a changed loss.
    flow.inlet_temperature = std::max(cycle[sucking].suction_temperature, flow.saturation_temperature + 0.1f);
  }
  flow.discharge_line = discharge;
  const int place = discharge ? high_discharge : which == Stage::high ? high_suction : low_suction;
  auto& result = records::line_definitions.result[place];
  Status status = 0;
  lines::find_line_losses(records::line_definitions.definition[place], flow, result, status);
  if (status != 0) {
    // `last` and the stage's loss stay unchanged on failure, so they still agree at the next call.
    records::stage_messages.raise(discharge ? message::stage::discharge_line_failed
                                            : message::stage::suction_line_failed);
    return LineChange::failed;
  }
  // Only this line's share is exchanged: a stage loss of 3.0 K with `last` 2.0 and a new loss of
  // 2.5 becomes 3.5 K. `last` must therefore be exactly what the record already contains of this
  // line.
  const Real loss = result.total_temperature_drop;
  // The stage's loss also holds what exchangers in the line take.
  (discharge ? stage.discharge_line_loss : stage.suction_line_loss) += loss - last;
  // Relative to the new loss: from 2.0 to 2.5 K is 0.2 and has moved, from 2.5 to 2.6 K is about
  // 0.04 and has settled. The lower bound avoids a division by zero when the line loses nothing.
  const Real change = std::fabs(loss - last) / std::max(loss, 1.0e-5f);
  last = loss;
  return change <= 0.05f ? LineChange::settled : LineChange::moved;
}

}  // namespace unit
