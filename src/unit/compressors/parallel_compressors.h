#pragma once
#include "base/types.h"
#include "records/stage_data.h"

namespace unit {

/// Stage fields that a rating may change; every rating starts from what the job gave.
struct RatingInputs {
  Int port_number = 0;
  Real fixed_volume_ratio = 0;
  Logical port_fixed;
  Real oil_flow = 0, oil_inlet_temperature = 0, oil_density = 0, oil_heat_capacity = 0;
  Real side_load_capacity = 0;  // kW, of the whole stage

  void take_from(const records::StageRecord& stage);
  void put_into(records::StageRecord& stage) const;
};

enum class StageRole : Int { only_stage = 1, high_of_two = 2, low_of_two = 3 };

/// Rates a stage that may hold up to nine compressors. Below full load the stage's capacity is shared among them: the
/// last ones of the start order are switched off, the others regulate. The stage records take the sums and means, the
/// compressor store the results of each compressor, `unit_results.plant.stage` the totals.
/// `line_drop` (K) lowers the evaporating temperature; `subcooling` (K) of the liquid comes back as the rating left it.
/// Status 1: a rating failed or the start order names a compressor that does not exist.
void rate_parallel_compressors(StageRole role, Real line_drop, Real& subcooling, Status& status);
constexpr auto QH0930 = rate_parallel_compressors;

/// Whether `number` equal compressors share a part load one by one. A fraction, or more than can be stored, run alike.
bool can_run_one_by_one(Real number);

/// Whether equal compressors of the stage share a part load. The compressor store then has the stage and cycle records
/// of each.
bool shares_load(records::Stage stage);

/// The compressors of a stage run for a share of the time, each as it has just been rated.
void run_stage_for(records::Stage stage, Real share);

/// As the answer shows it: a side load counts as capacity. 0 for a compressor that stands.
Real coefficient_of_performance(const records::StageRecord& stage);

}  // namespace unit
