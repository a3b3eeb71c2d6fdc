/*
 * Adds up the oil cooler heat of both stages and converts it into the liquid refrigerant that this
 * heat evaporates at the condensing temperature. One stage at part load ends the whole
 * computation. It leaves medium slot 1 selected and new values in `cycle_state`.
 */
#include "screw/oil/thermosyphon.h"

#include <algorithm>

#include "records/component_definitions.h"
#include "records/cycle_state.h"
#include "records/exchanger_results.h"
#include "records/medium_slots.h"
#include "records/refrigerant_selection.h"
#include "records/stage_data.h"
#include "records/stage_view.h"
#include "records/stored_compressors.h"
#include "refrig/mixtures/constants.h"
#include "refrig/properties/cycle_properties.h"

namespace screw {
namespace {

using records::Stage;

/// Adds the heat that the oil of one stage record brings to the refrigerant. False: it runs at part load.
bool add_heat(const records::CompressorDefinition& compressor, const records::StageRecord& stage, double& heat) {
  // A compressor without such a cooler adds nothing, but is no reason to stop.
  if (stage.oil_cooling_mode != records::oil_cooling::refrigerant || compressor.family_code.blank() ||
      !compressor.is_screw())
    return true;
  heat += std::max(stage.oil_cooler_capacity, stage.oil_cooler_capacity_min_load);
  return !records::is_part_load(stage.load);
}

bool add_stage_heat(Stage stage, double& heat) {
  const auto& unit = records::component_definitions;
  if (!unit.repeat_switch[stage]) return add_heat(unit.compressor[stage], records::stage_data.stage[stage], heat);
  // With a count of 0 the search below succeeds without adding heat.
  const int count = std::clamp(int(unit.repeat_count[stage]), 0, 9);
  const auto& stored = records::stored_compressors[stage];
  return std::all_of(stored, stored + count,
                     [&](const auto& one) { return add_heat(one.compressor, one.stage, heat); });
}

}  // namespace

void find_thermosyphon_volume(Status& status) {
  records::medium_slots.current_slot = 1;
  const Int medium = records::refrigerant_selection.code;
  auto& volume = records::exchanger_results.thermosyphon_volume;
  // Set before the first return, so that each failure leaves volume 0 and status 1.
  volume = 0;
  status = 1;
  double heat = 0;  // kW
  if (!add_stage_heat(Stage::low, heat) || !add_stage_heat(Stage::high, heat)) return;

  // Stays 10 K below the critical point, where the latent heat goes to zero and the volume would
  // grow without bound.
  const Real condensing =
      std::min(refrig::critical_temperature(medium) - 10, records::stage_data.stage.high.condensing_temperature);
  Real limit = 0;
  Status failed = 0;
  // The evaporating mode is given the condensing temperature, so the evaporating values read below
  // belong to that temperature.
  refrig::compute_cycle_properties(medium, refrig::CycleInput::saturated(refrig::CycleMode::evaporating, condensing),
                                   limit, failed);
  const auto& liquid = records::cycle_state.value;
  if (failed != 0 || !(liquid.latent_heat > 1e-10f)) return;
  constexpr double seconds = 300, litres = 1000;
  // 100 kW at 1000 kJ/kg evaporate 0.1 kg/s, 30 kg in 300 s; at 0.0017 m³/kg that is 51 litres.
  volume = Real(heat * litres * seconds * liquid.evaporating_liquid_volume / liquid.latent_heat);
  status = 0;
}

}  // namespace screw
