#pragma once
#include "base/types.h"
#include "records/stage.h"

namespace drives {

/// Sound levels of the compressors and motors of a stage, into `exchanger_data.sound`. What is
/// missing becomes a note of the stage. Status 1: no compressor, no power or part load, nothing computed.
Status compute_sound_levels(records::Stage stage);
constexpr auto QH1129 = compute_sound_levels;

}  // namespace drives
