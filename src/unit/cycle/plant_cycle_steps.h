#pragma once
#include <optional>

#include "base/root_finder.h"
#include "base/types.h"
#include "exchanger/common/position_driver.h"
#include "exchanger/drivers/condenser.h"
#include "exchanger/drivers/desuperheater.h"
#include "exchanger/drivers/evaporator.h"
#include "exchanger/drivers/subcooler.h"
#include "exchanger/drivers/superheater.h"
#include "records/medium_slots.h"
#include "records/messages.h"
#include "records/refrigerant_selection.h"
#include "records/stage.h"
#include "records/stage_data.h"
#include "records/unit_results.h"
#include "unit/compressors/parallel_compressors.h"

// What the steps of the plant's cycle share.

namespace unit {

using exchanger::PlantStep;

inline records::StageRecord& high() {
  return records::stage_data.stage.high;
}
inline records::StageRecord& low() {
  return records::stage_data.stage.low;
}
inline Real& stage_load(records::Stage stage) {
  return records::unit_results.part_load[stage].load;
}

/// One stage as the job gave it, and what the exchangers and lines have added since.
struct StageCells {
  Real suction_loss = 0, discharge_loss = 0;                    // K, given
  Real computed_suction_loss = 0, computed_discharge_loss = 0;  // K, of lines that are computed from their geometry
  Real evaporator_superheat = 0, line_superheat = 0;            // K, given
  Real liquid_offset = 0;                                       // K, given: liquid of a booster above its condensing
  RatingInputs rating;
  RatingInputs stored_ratings[9];  // of compressors that were defined one by one
  exchanger::SuperheaterCall superheater;
  int superheater_passes = 0;
  int passes = 0;
};

/// The temperatures between which the compressors work, °C. Exchangers may decide them.
struct TrialPoint {
  Real evaporating = 0, condensing = 0;
};

/// A plant whose cycle is being computed. It lives from a fresh start to the end of the cycle, over many calls of a
/// resumable run.
struct PlantCells {
  int steps = 0, unit_passes = 0, line_passes = 0, balance_passes = 0;
  records::PerStage<StageCells> stage;
  bool condenser_takes_part = false;
  exchanger::EvaporatorCall evaporator;
  exchanger::CondenserCall condenser;
  exchanger::SubcoolerCall subcooler;
  exchanger::DesuperheaterCall desuperheater;
  base::Agreement ice_machine;  // on its evaporating temperature
  // On the evaporating temperature of the high stage: a kelvin more makes it take some 5 % more.
  base::RangeSearch intermediate{-0.05f};
  int part_load_passes = 0;           // of the high stage, where its load is lowered to the balance
  Real intermediate_temperature = 0;  // °C, at which the low stage condenses
  TrialPoint start;
  std::optional<TrialPoint> last_good;  // the last one at which the compressors could be computed
  int first_points = 0;                 // that have been tried to find one
  bool evaporator_waits = false;        // until the condenser has settled
  std::optional<Real> waited_at;        // °C, evaporating
  Real low_load_at_start = 100;         // %
  Real high_saturation[4] = {};         // °C, bubble and dew temperatures of the high stage's cycle
};

/// The calculation at one moment: each step answers which one follows.
struct PlantRun {
  PlantCells& cells;
  bool full_load;
  Status status = 0;
  bool left = false;  // the caller has to come back

  /// Ends the cycle with an error of the unit's message slot.
  PlantStep fail(Status why, records::Message unit_error, Real value = records::no_message_value);
};

/// While it lives, properties are those of the low stage's refrigerant, which a cascade unit has for itself. Medium
/// slot 1 holds it too: exchangers always look there.
class LowStageMedium {
 public:
  LowStageMedium();
  ~LowStageMedium();
  LowStageMedium(const LowStageMedium&) = delete;
  LowStageMedium& operator=(const LowStageMedium&) = delete;

 private:
  const bool own_refrigerant_;
  Int code_ = records::refrigerant_selection.code;
  Int current_slot_ = records::medium_slots.current_slot;
  records::MediumSlot plant_slot_ = records::medium_slots.slot[0];
};

/// `heat` kW more for the stage to give off. Compressors that differ show it in proportion to their own.
void add_to_rejected_heat(records::Stage stage, Real heat);

/// Before a new pass: what the last one did to reach a balance of both stages need not hold for this one.
void begin_balance(PlantCells& cells);
/// Whether the temperature between the stages is to be found.
bool finds_intermediate_temperature();
/// Holds the heat that the low stage rejects against what the high stage takes.
PlantStep balance_stages(PlantRun& run);

TrialPoint present_point();
/// The compressors have been computed, and balance, at the present temperatures.
void remember_good_point(PlantCells& cells);
/// Where they can't, the temperatures that exchangers decide go back halfway to the last good point. False when no step
/// is left.
bool step_back(PlantCells& cells);
/// A compressor can't be computed: goes on at another point, or fails when none is left.
PlantStep leave_trial_point(PlantRun& run);

/// Plates and plate-and-shell exchangers whose model the plate program has yet to choose are rated once the rest of the
/// cycle stands.
bool is_deferred(exchanger::Position position);

/// Rates one exchanger, or passes it over, and answers the next step.
PlantStep rate_superheater_step(PlantRun& run, records::Stage stage);
PlantStep rate_evaporator_step(PlantRun& run, bool deferred);
PlantStep rate_ice_machine_step(PlantRun& run);
PlantStep rate_desuperheater_step(PlantRun& run);
PlantStep rate_condenser_step(PlantRun& run, bool deferred);
PlantStep rate_subcooler_step(PlantRun& run, bool deferred);

/// On the way to the balance an exchanger may accept a point that it could not stand: it raises the error in its
/// message slot, and clears it when the next point is good. Where the plant stands, such an error fails the unit.
bool exchangers_can_stand(PlantRun& run);

/// Takes what the exchangers need to know of the job from their records.
void remember_exchanger_inputs(PlantCells& cells);

}  // namespace unit
