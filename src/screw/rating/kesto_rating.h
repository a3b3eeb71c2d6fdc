#pragma once
#include <span>
#include <string>

#include "records/messages.h"
#include "screw/rating/stage_rating.h"

// A stage is rated by the second brand's program.

namespace screw {

/// Rates one compressor of the stage, whose states stand in `cycle_state`; with `models` ("193 S") each of them, into
/// `kesto_selections`. A converter at part load gets the speed that gives this share of the capacity. A refrigerant
/// that the program lacks is rated through the stage's `reference`. Answers 0 or a status of `second_brand`; the
/// program's own reason stands in `unit_results.outside_texts`.
Status rate_kesto_stage(records::Stage which, const records::CompressorDefinition& compressor,
                        records::StageRecord& stage, records::StageCycleRecord& cycle,
                        const records::StageAuxRecord& reference, std::span<const std::string> models);
constexpr auto QH0142 = rate_kesto_stage;

/// Rates `models` of the compressor's family in one run, up to the first that is none of the program's. Answers how
/// many entries of `kesto_selections` that has filled.
Int rate_kesto_models(records::Stage which, const records::CompressorDefinition& compressor,
                      records::StageRecord& stage, const records::StageAuxRecord& reference,
                      std::span<const std::string> models);
constexpr auto QH0773 = rate_kesto_models;

/// Swept volume flow in m³/s of all compressors of the stage at its speed and load; 0 for an unknown model. A model of
/// the families KLR and KLM gets its name in the family NRV.
Real find_kesto_swept_volume(records::CompressorDefinition& compressor, const records::StageRecord& stage);
constexpr auto QH0486 = find_kesto_swept_volume;

/// Sets the highest speed of a model of the family NRV. False, and speed 0, for any other.
bool set_kesto_maximum_speed(const records::CompressorDefinition& compressor, records::StageRecord& stage);
constexpr auto QH0185 = set_kesto_maximum_speed;

/// Tells the user when a side load of `wanted` kW comes back as nothing, or as less.
void report_kesto_side_load(records::Messages messages, Real wanted, Real got);

/// In 1/s. Some rotors would stand more, but no package is built for it.
constexpr Real kesto_maximum_speed = 60;

}  // namespace screw
