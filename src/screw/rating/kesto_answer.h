#pragma once
#include "records/component_definitions.h"
#include "records/stage_data.h"

// What the second brand's program leaves: an answer, or an error file.

namespace screw {

/// °C, of all compressors of the program.
constexpr Real lowest_kesto_suction = -60;

enum class KestoAnswer {
  rated,
  alive,       // it answers the alive query and rates nothing
  missing,     // no file
  incomplete,  // cut off, or without a capacity
  refused,     // no power, or marked as an error
};

/// Reads the answer into the two records, the stage's messages and its part of `unit_results`. The ratings of a list
/// of models go to `kesto_selections`, and `compressor` is then the last of them. Needs the swept volume flow in
/// `cycle` and the states in `cycle_state`. A load below the smallest possible one is raised.
KestoAnswer read_kesto_answer(records::Stage which, records::CompressorDefinition& compressor,
                              records::StageRecord& stage, records::StageCycleRecord& cycle);
constexpr auto QH0144 = read_kesto_answer;

/// Writes an error file that says that the program did not start. A program that gets through removes or replaces it.
void reset_kesto_error_file();
constexpr auto QH0858 = reset_kesto_error_file;

/// Whether the error file is the program's own. Its text is then in `unit_results.outside_texts`.
bool read_kesto_error(records::Stage which);

}  // namespace screw
