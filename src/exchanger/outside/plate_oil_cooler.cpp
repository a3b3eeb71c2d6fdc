/*
 * Designs or rates the plate exchanger that cools a stage's oil with the condenser's water. The
 * entry is opened anew or kept, both sides of the single-phase duty are filled from the stage,
 * cycle and condenser records, and `rate_plate_exchanger` is then called by position. Quantities
 * are per cooler during that call and for all coolers afterwards. On failure type and model are
 * blanked and messages raised.
 */
#include "exchanger/outside/plate_oil_cooler.h"

#include <algorithm>

#include "exchanger/catalogue/model_lists.h"
#include "exchanger/catalogue/plate_models.h"
#include "exchanger/catalogue/type_tables.h"
#include "exchanger/common/position_driver.h"
#include "exchanger/outside/plate_route.h"
#include "records/medium_codes.h"
#include "records/medium_names.h"
#include "records/messages.h"
#include "records/unit_run_flags.h"

namespace exchanger {
namespace {

using records::Stage;

namespace message = records::message;
namespace unknown = records::unknown;

constexpr int oil = 0, water = 1;
constexpr Real oil_fouling = 0.0002f;  // m² K/W

/// The model is the design's to choose.
void open_entry(const PositionRow& row) {
  *row.entry = {};
  row.entry->type_code = types::liquid_plate_exchanger;
  if (const auto type = find_type(types::liquid_plate_exchanger)) records::put_class_code(*row.entry, type->class_code);
  choose_plate_family(row.entry->type_code, row.entry->model);
}

/// Of each cooler, at the load that needs more. The oil's properties are there from the compressor's rating.
void fill_oil_side(const records::StageRecord& stage, const records::StageCycleRecord& cycle,
                   records::SinglePhaseDuty& duty) {
  // Capacity and inlet temperature must come from the same load: with 40 kW at full and 55 kW at
  // minimum load, 55 kW goes with the discharge temperature at minimum load. Equal capacities
  // count as full load.
  const bool full_load_counts = stage.oil_cooler_capacity >= stage.oil_cooler_capacity_min_load;
  const Real coolers = units_of(duty.number);
  duty.capacity = std::max(stage.oil_cooler_capacity, stage.oil_cooler_capacity_min_load) / coolers;
  duty.medium[oil] = records::medium::stated;
  duty.fouling[oil] = oil_fouling;
  duty.rating_unknown[oil] = unknown::outlet;
  duty.inlet_temperature[oil] = full_load_counts ? cycle.discharge_temperature : cycle.discharge_temperature_min_load;
  duty.flow_kind[oil] = records::flow_kind::volume;
  // The flow is multiplied by the number of compressors, where less than 1 counts as one. Three
  // compressors on two coolers give each cooler 1.5 times `oil_flow`.
  duty.flow[oil] = stage.oil_flow * std::max(stage.number_of_compressors, 1.0f) / coolers;
}

/// The cooler lies in parallel with the condenser and takes as much of its water as warms up alike.
void fill_water_side(records::SinglePhaseDuty& duty) {
  const auto& condenser = records::unit_equipment.condenser;
  duty.medium[water] = condenser.medium;
  duty.reference_temperature[water] = condenser.reference_temperature;
  duty.companion_value[water] = condenser.companion_value;
  duty.fouling[water] = condenser.fouling;
  duty.inlet_temperature[water] = condenser.inlet_temperature;
  duty.outlet_temperature[water] = condenser.outlet_temperature;
  // Both temperatures are fixed here, so the flow follows from the capacity; the 0 below removes
  // what an earlier duty left.
  duty.rating_unknown[water] = unknown::flow;
  duty.flow_kind[water] = records::flow_kind::volume;
  duty.flow[water] = 0;
}

bool rate_cooler(const PositionRow& row, const records::StageRecord& stage, const records::StageCycleRecord& cycle) {
  records::SinglePhaseDuty& duty = *row.single_phase_duty;
  fill_oil_side(stage, cycle, duty);
  fill_water_side(duty);
  row.entry->medium_name_1 = records::medium_name(stage.oil_number);
  row.entry->medium_name_2 = records::medium_name(duty.medium[water]);
  Status status = 0;
  rate_plate_exchanger(row.position, status);
  // Also done after a failed rating: the oil's number replaces the code for stated properties, and
  // capacity and flows go back from one cooler to all, for two coolers from 50 to 100 kW.
  duty.medium[oil] = stage.oil_number;
  duty.capacity *= units_of(duty.number);
  for (Real& flow : duty.flow) flow *= units_of(duty.number);
  return status == 0;
}

}  // namespace

void select_plate_oil_cooler(Stage which) {
  const records::StageRecord& stage = records::stage_data.stage[which];
  const PositionRow& row = *find_position(oil_cooler_position(which));
  const records::Messages messages{row.message_slot};
  // Set before the outcome is known, so a failed selection counts as done too.
  records::unit_run_flags.oil_cooler_done[which] = true;

  if (stage.oil_cooler_selection != records::selection::keep) {
    open_entry(row);
  } else if (row.entry->type_code != types::liquid_plate_exchanger || row.entry->model.blank()) {
    open_entry(row);  // the answer shows the warning with its exchanger
    row.entry->model = "";
    return messages.raise(message::oil_cooler::none_preselected);
  }
  if (rate_cooler(row, stage, records::stage_data.cycle[which])) return;
  row.entry->type_code = "";
  row.entry->model = "";
  messages.raise(message::oil_cooler::none_selected);
  messages.raise(message::oil_cooler::compute_as_subcooler);
}

}  // namespace exchanger
