/*
 * Flattens the records of a rated stage into the single value that limit checks read. Most fields
 * are copied as they are; the flange temperatures, the power per compressor and the reference
 * refrigerant are derived here. Besides its arguments it reads the global refrigerant selection
 * and the auxiliary stage records, so both must be filled before the call.
 */
#include "models/operating_point.h"

#include "models/model_code.h"
#include "records/refrigerant_selection.h"
#include "records/stage_aux_records.h"

namespace models {

using records::Stage;

// The caller must pass the stage that the records belong to, because `which` also picks the
// auxiliary record.
OperatingPoint operating_point(const records::CompressorDefinition& compressor, const records::StageRecord& stage,
                               const records::StageCycleRecord& cycle, const records::StageMotorRecord& motor,
                               Arrangement arrangement, Stage which) {
  // Line losses widen the span: evaporating at -10 °C with 1 K of loss gives a `te` of -11. A
  // count of compressors that is not positive divides the power by 1, so 300 kW stays 300.
  return {
      .family_code = compressor.family_code,
      .model_number = compressor.model_number,
      .length_letter = compressor.length_letter,
      .drive_letter = compressor.drive_letter,
      .model_code = stored_model_code(compressor),
      .type_code = stage.compressor_type_code,
      .medium = records::refrigerant_selection.code,
      .which = which,

      .te = stage.evaporating_temperature - stage.suction_line_loss,
      .tc = stage.condensing_temperature + stage.discharge_line_loss,
      .condensing_temperature = stage.condensing_temperature,
      .suction_temperature = cycle.suction_temperature,
      .suction_superheat = stage.suction_superheat,
      .suction_pressure = cycle.suction_pressure,
      .discharge_pressure = cycle.discharge_pressure,
      .discharge_temperature = cycle.discharge_temperature,
      .discharge_temperature_min_load = cycle.discharge_temperature_min_load,
      .load = stage.load,
      .speed = stage.shaft_speed,
      .shaft_power = stage.shaft_power / (stage.number_of_compressors > 0 ? stage.number_of_compressors : 1.0f),

      .arrangement = arrangement,
      .economizer_mode = stage.economizer_mode,
      .port_number = stage.port_number,
      .volume_ratio = stage.fixed_volume_ratio,
      .oil_cooling_mode = stage.oil_cooling_mode,
      .oil_cooler_selection = stage.oil_cooler_selection,
      .reference_refrigerant =
          stage.efficiency_reference_level > 0 ? records::stage_aux_records[which].refrigerant_code : 0,
      .maximum_speed = stage.maximum_speed,

      .transmission = motor.drive_letter,
      .mains_frequency = motor.line_frequency,
  };
}

}  // namespace models
