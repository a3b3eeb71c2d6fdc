/*
 * Works out from the shaft power of a piston stage how much water its cylinder heads need, and
 * from a curve for the machine what pressure that water loses. The inputs come from the shared
 * stage and component records, and both results go into the cycle record of the same stage.
 */
#include "piston/equipment/head_cooling.h"

#include <algorithm>
#include <string>

#include "base/arithmetic.h"
#include "base/text.h"
#include "models/type_codes.h"
#include "records/component_definitions.h"
#include "records/stage_data.h"

namespace piston {
namespace {

using records::Stage;

/// Pressure loss of the water in one compressor: a polynomial of the flow in l/h.
struct HeadCurve {
  std::string_view machines;  // family and model number
  double c[5];
};

// clang-format off
constexpr HeadCurve head_curves[] = {
    {"VLN24 VLN26 VLN28 GZA24 GZA26 GZA28", {-0.00026551, 0.000143026, 2.8102e-06,   0,            1.40872e-13}},
    {"KRD104 GZE104",                       { 0.054082,   0,           3.54475e-06,  0,            0}},
    {"KRD106 GZE106",                       {-0.00354413, 0.00255109,  -5.57516e-06, 1.60681e-08,  -8.00373e-12}},
    {"KRD108 GZE108 TKRD108",               {-0.00300651, 0.000651672, 3.08367e-06,  0,            2.21892e-13}},
    {"KRD112 KRD116 TKRD116",               {-0.00442223, 0,           1.51882e-06,  -3.18795e-10, 1.51807e-13}},
};
// clang-format on

}  // namespace

void find_cooling_water(Stage which) {
  const auto& stage = records::stage_data.stage[which];
  auto& cycle = records::stage_data.cycle[which];
  // Set before the tests, so that each early return leaves both marked as unknown and no value of
  // an earlier run remains.
  cycle.cover_cooling_flow = cycle.cover_cooling_loss = -999;
  constexpr Int water = 2, thermo_pump_or_water = 3;
  if (stage.cover_cooling_mode != water && stage.cover_cooling_mode != thermo_pump_or_water) return;

  const auto& compressor = records::component_definitions.compressor[which];
  const std::string machine = base::upper_case(compressor.family_code.str() + compressor.model_number.str());
  const auto curve = std::ranges::find_if(
      head_curves, [&](const HeadCurve& row) { return models::holds_word(row.machines, machine); });
  if (curve == std::end(head_curves)) return;
  const double count = stage.number_of_compressors;
  const double flow = 5.5 * stage.shaft_power / count;  // l/h for each compressor
  // The negated comparisons also stop NaN. Without compressors the division gives NaN or infinity,
  // and infinity is caught by the second test.
  if (!(flow >= 0.001) || !(count > 0)) return;
  // A shaft power of 200 on two compressors gives 550 l/h each, so 0.000306 m³/s for the stage,
  // but the loss is read at 550 l/h.
  cycle.cover_cooling_flow = Real(flow / 3600000 * count);
  cycle.cover_cooling_loss = Real(base::polynomial(curve->c, flow));
}

}  // namespace piston
