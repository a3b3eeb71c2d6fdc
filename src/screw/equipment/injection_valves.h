#pragma once
#include <span>

#include "base/types.h"
#include "records/stage.h"
#include "records/stage_data.h"

// Screw compressors whose oil is cooled by injected liquid refrigerant need no oil cooler but an injection valve. Its
// name takes the place of the stage's oil cooler; the log and the candidate file
// (exchanger/selection/selection_files.h) show the choice.

namespace screw {

/// Chooses the valve of the stage for the plant's refrigerant. In a resumable run one candidate a call:
/// `unit_run_flags.oil_cooler_done` tells when it is over. The oil cooler's messages say why there is no valve.
void select_injection_cooling(Int medium, records::Stage stage);
constexpr auto QH1243 = select_injection_cooling;

/// Valves that the stage has: one for each compressor, or one that all of them share.
Real count_injection_valves(const records::StageRecord& stage);

// The selections behind it, by stage and type code.

/// All types but those below.
void select_high_stage_valve(Int medium);
constexpr auto QH0962 = select_high_stage_valve;
void select_low_stage_valve(Int medium);
constexpr auto QH1218 = select_low_stage_valve;

/// Type code 9.
void select_large_kra_high_stage_valve(Int medium);
constexpr auto QH1391 = select_large_kra_high_stage_valve;
void select_large_kra_low_stage_valve(Int medium);
constexpr auto QH1392 = select_large_kra_low_stage_valve;

/// Type codes 21 to 24: a level valve that belongs to the compressor.
void select_level_valve(Int medium, records::Stage stage);
constexpr auto QH1528 = select_level_valve;

/// Which type codes share a list of valves in `select_high_stage_valve`.
struct ValveGroups {
  struct Row {
    Int type_code, group;
  };
  std::span<const Row> rows;
  Int other_types;  // group of all types without a row, 0 = no valve for them
};
/// Programs that offer fewer compressors hand in their own.
extern ValveGroups injection_valve_groups;

/// Drops a selection that a resumable run has left unfinished.
void forget_valve_selection();

}  // namespace screw
