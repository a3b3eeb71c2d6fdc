#pragma once
#include "base/types.h"
#include "records/component_definitions.h"
#include "records/message_register.h"

// The parts of the unit's set-up.

namespace unit {

using records::has_compressor;
bool is_screw(int stage);
/// Whether the compressors of the stage are computed and equipped one by one.
bool is_repeated(int stage);
/// Message slot of the stage.
constexpr Int stage_slot(int stage) {
  return stage == 0 ? records::message_slot::high_stage : records::message_slot::low_stage;
}

/// Clears what an earlier computation has found for the stage.
void clear_stage_results(int stage);

/// Checks one stage against its compressor and completes motor, speed and part-load data.
void set_up_stage(int stage);

/// Checks the water side of the stage's oil cooler.
void set_up_oil_cooler_water(int stage);

/// Oil data of the user's own.
void set_up_oil_data(int stage);

/// Does the three for each compressor of a stage that is defined compressor by compressor.
void set_up_stored_compressors(int stage);

/// Checks evaporator, ice machine, condenser, subcooler, desuperheater and superheaters, and loads their geometry.
void set_up_exchangers();

/// Interstage cooling: its kind, its cooler and the exchanger of a cascade.
void set_up_interstage_cooling();

}  // namespace unit
