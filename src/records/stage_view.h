#pragma once
#include "records/component_definitions.h"
#include "records/exchanger_data.h"
#include "records/messages.h"
#include "records/refrigerant_selection.h"
#include "records/stage_data.h"
#include "records/unit_definition.h"
#include "records/unit_results.h"

namespace records {

/// The records of one stage and its current compressor.
struct StageView {
  Stage which;
  CompressorDefinition& compressor = component_definitions.compressor[which];
  StageRecord& record = stage_data.stage[which];
  StageCycleRecord& cycle = stage_data.cycle[which];
  StageMotorRecord& motor = exchanger_data.motor[which];
  PartLoadBlock& part_load = unit_results.part_load[which];

  bool is_low() const { return which == Stage::low; }
  bool present() const { return has_compressor(which); }
  bool is_screw() const { return present() && compressor.is_screw(); }
  bool is_compound() const { return compressor.is_compound(); }
  bool variable_speed() const { return compressor.has_converter(); }
  /// The stage has compressors that were defined one by one.
  bool several() const { return component_definitions.repeat_switch[which]; }
  Messages messages() const { return {stage_slot(which)}; }
};

/// Whether a load in % is less than the full one. A converter, and a slide valve that moves the port, follow even the
/// last tenth: their ratings have a border of 99.99.
constexpr bool is_part_load(Real load) {
  return load < 99.9f;
}

/// The low stage of a cascade is a circuit of its own.
inline bool has_own_circuit(Stage stage) {
  return stage == Stage::low && unit_definition.head.is_cascade();
}

/// Medium code of the refrigerant that the stage compresses.
inline Int refrigerant_of(Stage stage) {
  return has_own_circuit(stage) ? unit_definition.head.low_stage_refrigerant_code : refrigerant_selection.code;
}

/// K, once the stage is rated: the record of a low stage then holds how much warmer than saturation its liquid is.
inline Real rated_subcooling(Stage stage, const StageRecord& record) {
  return stage == Stage::low ? 0 - record.liquid_subcooling : record.liquid_subcooling;
}
inline Real rated_subcooling(Stage stage) {
  return rated_subcooling(stage, stage_data.stage[stage]);
}

}  // namespace records
