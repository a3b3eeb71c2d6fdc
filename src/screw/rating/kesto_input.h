#pragma once
#include <span>
#include <string>
#include <string_view>

#include "records/component_definitions.h"
#include "records/stage_data.h"

// The input file of the second brand's program. It gets its name only when it is whole.

namespace screw {

enum class KestoCommand { alive_query, stop };

/// Status 1: the file could not be written.
Status write_kesto_command(KestoCommand command);

/// Asks for a rating of the stage with the plant's refrigerant; with `models` ("193 S") for one of each of them in the
/// compressor's family. The two losses at the side port of `stage` are in Pa. Status as above.
Status write_kesto_input(records::Stage which, const records::CompressorDefinition& compressor,
                         const records::StageRecord& stage, std::span<const std::string> models);
constexpr auto QH0143 = write_kesto_input;

}  // namespace screw
