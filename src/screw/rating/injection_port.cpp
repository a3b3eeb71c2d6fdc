/*
 * Locates the casing ports along the compression and works out what liquid injection needs from
 * that. A table gives the volume ratio at a port by model; the injection pressure follows from it
 * by isentropic compression from suction. A separate step adds the injected liquid to the total
 * flow by a heat balance on the oil cooler capacity. Both steps on the cycle record need its
 * suction and discharge values filled in beforehand.
 */
#include "screw/rating/injection_port.h"

#include <algorithm>
#include <cmath>
#include <string>

#include "base/text.h"
#include "records/medium_codes.h"
#include "records/refrigerant_selection.h"
#include "records/unit_results.h"
#include "refrig/properties/liquid.h"
#include "refrig/properties/vapour.h"
#include "screw/common/oil_cooler_sides.h"
#include "screw/rating/second_brand.h"

namespace screw {
namespace {

using records::Stage;
using records::medium::r717;

/// Volume ratios at the ports of some models. Family code, model number and length letter; "?" is any letter.
struct PortRow {
  // Eight characters: four of family, three of model, one of length, with blanks counting as
  // characters.
  std::string_view models;
  Real economizer[2];  // R717, other refrigerants
  Real injection[2];   // letter H, L
};
// clang-format off
constexpr PortRow port_rows[] = {
    {"NR? 110S", {1.229f, 1.229f}, {2.092f, 2.092f}},
    {"NR? 110L", {1.237f, 1.237f}, {2.098f, 2.098f}},
    {"NR? 128?", {1.223f, 1.223f}, {2.4f, 1.739f}},
    {"NR? 163?", {1.235f, 1.235f}, {2.522f, 1.811f}},
    {"NR? 202S", {1.181f, 1.272f}, {2.242f, 1.591f}},
    {"NR? 202L", {1.188f, 1.269f}, {2.223f, 1.582f}},
    {"NR? 250?", {1.0f, 1.0f}, {2.0f, 2.0f}},
    {"NR? 330?", {1.1273f, 1.1273f}, {2.0f, 2.0f}},
    {"NR? 81??", {1.304f, 1.304f}, {1.621f, 1.621f}},
    {"NR? 83??", {1.289f, 1.289f}, {1.625f, 1.625f}},
    {"NR? 85??", {1.304f, 1.304f}, {1.629f, 1.629f}},
    {"NR? 87??", {1.307f, 1.307f}, {1.637f, 1.637f}},
    {"NR? 89??", {1.305f, 1.305f}, {1.632f, 1.632f}},
    {"LK  ????", {1.2f, 1.2f}, {2.0f, 2.0f}},
    {"LM  ????", {1.2f, 1.2f}, {2.0f, 2.0f}},
    {"NR? 109?", {1.98f, 1.98f}, {1.98f, 1.98f}},
    {"NR? 133?", {1.98f, 1.98f}, {1.98f, 1.98f}},
    {"NR? 159?", {1.98f, 1.98f}, {1.98f, 1.98f}},
    {"NRV 120?", {1.6f, 1.6f}, {3.48f, 1.9f}},
    {"NRV 151?", {1.6f, 1.6f}, {3.48f, 1.9f}},
    {"NRV 193?", {1.4f, 1.4f}, {3.23f, 1.6f}},
    {"NRV 233?", {1.4f, 1.4f}, {3.23f, 1.6f}},
    {"NRV 283?", {1.4f, 1.4f}, {3.23f, 1.6f}},
    {"NRV 355?", {1.4f, 1.4f}, {3.6f, 1.6f}},
};
// clang-format on

bool matches(std::string_view pattern, std::string_view model) {
  // Lengths must agree as well, and "?" also accepts a blank, as after a model number of two
  // digits.
  return std::ranges::equal(pattern, model,
                            [](char expected, char letter) { return expected == '?' || expected == letter; });
}

/// Above a condensing temperature that grows with the evaporating temperature the port of high pressure is used.
char usual_injection_letter(Int medium, const records::StageRecord& stage) {
  // The line losses widen the span, so the choice follows the saturation temperatures at the
  // compressor itself.
  const Real te = stage.evaporating_temperature - stage.suction_line_loss;
  const Real tc = stage.condensing_temperature + stage.discharge_line_loss;
  // At te = -10 the limit is 46.25 for R717 and 54 for the others; a tc equal to the limit still
  // gives L.
  const Real highest_low = medium == r717 ? 1.25f * te + 58.75f : 1.6f * te + 70.0f;
  return tc > highest_low ? 'H' : 'L';
}

}  // namespace

Real find_port_volume_ratio(CasingPort port, const Text<4>& family_code, const Text<3>& model_number,
                            const Text<1>& length_letter, char injection_letter, Int medium, Status& status) {
  const std::string model = base::upper_case(std::string(family_code.padded()) + std::string(model_number.padded()) +
                                             std::string(length_letter.padded()));
  const auto row = std::ranges::find_if(port_rows, [&](const PortRow& r) { return matches(r.models, model); });
  // Stays 1 unless a row is found and its ratio passes the range check below.
  status = 1;
  if (row == std::end(port_rows)) return 0;
  // For injection, any letter other than L reads the H column; for the economizer the letter has
  // no effect.
  const Real ratio =
      port == CasingPort::economizer ? row->economizer[medium != r717] : row->injection[injection_letter == 'L'];
  // A ratio of exactly 1 means no compression before the port and is reported as status 1, though
  // the value is still returned.
  if (ratio > 1 && ratio <= 5) status = 0;
  return ratio;
}

// Status 1: no usable port ratio, 2: isentropic exponent failed. In both cases the port pressure
// remains at the preset 100000 Pa.
void find_injection_pressure(Int medium, const records::CompressorDefinition& compressor, Stage which,
                             const records::StageRecord& stage, records::StageCycleRecord& cycle, Status& status) {
  Real highest_drop = 100000;  // Pa, over the injection valve
  cycle.injection_port_pressure = highest_drop;
  char letter = usual_injection_letter(medium, stage);
  // For these compressors the port and the valve's pressure drop come from the stage's stored
  // rating result, which has to be there first.
  if (is_second_brand(stage.compressor_type_code)) {
    const auto& rating = records::unit_results.rating_result[which];
    constexpr Int high_port = 2;
    letter = rating.injection_port == high_port ? 'H' : 'L';
    highest_drop = rating.valve_pressure_drop;
  }
  const Real ratio = find_port_volume_ratio(CasingPort::injection, compressor.family_code, compressor.model_number,
                                            compressor.length_letter, letter, medium, status);
  if (status != 0) return;
  Real exponent = 0;
  // One exponent serves the whole path, so it is taken at the mean of suction and discharge state.
  refrig::find_isentropic_exponent(medium, (cycle.suction_pressure + cycle.discharge_pressure) / 2,
                                   (cycle.suction_temperature + cycle.discharge_temperature) / 2, exponent, status);
  if (status != 0) {
    status = 2;
    return;
  }
  // With 2e5 Pa suction, a ratio of 2 and an exponent of 1.2 the lobe reaches about 4.6e5 Pa.
  const Real port_pressure = cycle.suction_pressure * std::pow(ratio, exponent);
  // The valve gets half of the remaining pressure difference, up to the highest drop. From 4.6e5
  // Pa in the lobe, 12e5 Pa discharge gives 5.6e5 Pa by the limit, and 5e5 Pa discharge gives
  // 4.8e5 Pa by the half.
  cycle.injection_port_pressure =
      port_pressure + std::min((cycle.discharge_pressure - port_pressure) / 2, highest_drop);
}

// Adds to the flow already in the record, so a second call on the same cycle would count the
// injection twice.
void add_injected_flow(Stage which, const records::StageRecord& stage, records::StageCycleRecord& cycle,
                       Status& status) {
  status = 0;
  if (stage.oil_cooling_mode != records::oil_cooling::injection) return;
  // The low stage replaces this with liquid at the inlet temperature of its oil cooler's feed
  // side.
  Real liquid = cycle.liquid_enthalpy;
  if (which == Stage::low) {
    Status member_status = 0;
    liquid = refrig::liquid_enthalpy(records::refrigerant_selection.code,
                                     records::stage_data.duty.oil_cooler.low.inlet_temperature[feed_side], status,
                                     member_status);
    if (status != 0) {
      status = 1;
      return;
    }
  }
  // The injected liquid takes up the oil cooler capacity on its way to discharge enthalpy: 50 kW
  // over 250 kJ/kg is 0.2 kg/s. The floor of 1 prevents a division by zero or a negative flow.
  cycle.total_flow += stage.oil_cooler_capacity / std::max(cycle.discharge_enthalpy - liquid, 1.0f);
}

}  // namespace screw
