#pragma once
#include <cstddef>
#include <type_traits>

#include "base/types.h"
#include "records/component_definitions.h"
#include "records/exchanger_data.h"
#include "records/stage.h"
#include "records/stage_data.h"
#include "records/unit_definition.h"
#include "records/unit_equipment.h"
#include "records/unit_order_link.h"
#include "records/unit_results.h"

// The request that is being read from a job file.

namespace records {

/// What a job asks for, as `job_request.computation_mode` holds it.
namespace job_mode {
constexpr Int none = -1;
constexpr Int compressor_selection = 1;
constexpr Int evaporator_selection = 2;
constexpr Int condenser_selection = 3;
constexpr Int chiller_selection = 4;
constexpr Int unit_computation = 5;
constexpr Int kill = -999;
}  // namespace job_mode

/// job_request.element
struct JobElement {
  Int number = 0;  // tag number
  Text<48> tag;
  Text<48> value;
  Logical closing;
  Text<256> line;
};
static_assert(std::is_trivially_copyable_v<JobElement>);

/// job_request
struct JobRequest {
  static constexpr int hot_side = 0, cold_side = 1;  // as the duty records count them

  Int computation_mode = job_mode::none;
  Logical open_section[33];  // section elements 51–83
  JobElement element;
  Text<256> log_line;                 // what the log has to say of the last element
  Stage current_stage = Stage::high;  // that the last `stage` named; high at the start of each request
  Int side = hot_side;
  Logical cascade_section;  // `cascade_exchanger` is open
  PerStage<Logical> stage_seen;
  PerStage<Logical> stage_motor_given;  // its `motor_capacity` is above 0
  Logical evaporating_given;
  Logical condensing_given;
  Logical motor_given;
  Text<24> project_title;  // copied into `project_data` at the end of the request
  Real capacity = 0;       // kW, 0 at the start of each request
  Logical stage_named;     // `stage` was read in the open `compressor` section
  Logical component_seen;  // the section of a compressor or exchanger was opened
  Logical has_order_data;
  StageRecord default_stage;  // the high stage as `reset_request` left it
  StageRecord stage;  // work records from here on; loaded from the current stage when `compressor` opens and when a
                      // `stage` element changes the stage
  CompressorDefinition compressor;
  StageMotorRecord motor;
  ElectricalRecord electrical;
  StageSoundRecord sound;
  PartLoadBlock part_load;
  SinglePhaseDuty oil_cooler_side;
  TwoPhaseDuty duty;
  ExchangerRecord exchanger_record;
  CascadeDuty cascade;
  ExchangerEntry entry;
  SinglePhaseDuty auxiliary;
  ExchangerSelectionRequest exchanger_request;
  ChillerWaterSide chiller_side;
};
static_assert(std::is_trivially_copyable_v<JobRequest>);

extern JobRequest job_request;

}  // namespace records
