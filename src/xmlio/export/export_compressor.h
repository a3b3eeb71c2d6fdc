#pragma once
#include "records/stage.h"
#include "records/stage_data.h"

namespace xmlio {

/// Writes the `compressor` section of the stage's current compressor; nothing when it has none.
void export_compressor(records::Stage stage);
constexpr auto QH0028 = export_compressor;

/// Writes `stage` as its letter.
void put_stage(records::Stage stage);

/// Writes the temperatures, line losses, superheats and subcooling at which a stage works.
void put_conditions(const records::StageRecord& stage);

/// Writes the load on the economizer port; without one only its capacity.
void put_side_load(const records::StageRecord& stage);

}  // namespace xmlio
