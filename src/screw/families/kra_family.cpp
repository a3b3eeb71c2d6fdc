/*
 * Turns curve readings into a rating for the model that size and length letter name. rate_kra
 * refuses what the table of models lacks, fills in the oil data and has the full-load efficiencies
 * found. The factor of the model, the correction for the reference and the injection loss then act
 * on them in turn, and store_slide_valve_loads takes the result last. A refusal returns before
 * that step, so no loads are stored for it here.
 */
#include "screw/families/kra_family.h"

#include <algorithm>
#include <string>

#include "records/length_letters.h"
#include "records/medium_codes.h"
#include "screw/common/family_steps.h"
#include "screw/common/model_volumes.h"
#include "screw/common/standard_corrections.h"
#include "screw/curves/kra_efficiencies.h"
#include "screw_curves.h"

namespace screw {
namespace {

using records::medium::r12, records::medium::r717, records::medium::r290l;
constexpr Real lowest_load = 10;  // %

struct Model {
  std::string_view name;
  Real tightness;    // factor of the volumetric efficiency
  Real oil_flow[3];  // l/min at 2950 rpm on R717, R12 and other refrigerants; 0: not for this one
};
constexpr Model models[] = {
    {"236H", 0.96759f, {125, 110, 125}}, {"236M", 0.975f, {125, 110, 125}},   {"236B", 0.97217f, {125, 0, 125}},
    {"336H", 1.0f, {215, 180, 215}},     {"336M", 0.9998f, {125, 0, 125}},    {"336B", 1.0022f, {125, 0, 125}},
    {"436H", 1.01961f, {345, 300, 345}}, {"436M", 1.0206f, {215, 0, 215}},    {"436B", 1.02094f, {215, 0, 215}},
    {"536H", 1.03193f, {460, 400, 460}}, {"536M", 1.03099f, {460, 400, 460}}, {"536B", 1.03092f, {345, 0, 345}},
};

/// Place of a refrigerant in the tables.
int column(Int medium) {
  return medium == r717 || medium == r290l ? 0 : medium == r12 ? 1 : 2;
}

/// What liquid refrigerant in the compressor leaves of both efficiencies, by port.
struct InjectionLoss {
  // The isentropic factors stand in the order of column(): R717, R12, the rest.
  double volumetric, isentropic[3];
};
constexpr InjectionLoss injection_losses[] = {
    {0.99, {0.97059, 0.97059, 0.96117}}, {0.99, {0.96117, 0.96117, 0.94286}}, {0.98, {0.92453, 0.93333, 0.91589}}};

/// The oil takes more of R12 than of other refrigerants.
void set_oil_data(FamilyRating& rating) {
  if (rating.medium == r12) {
    const bool injection = rating.oil_cooling == OilCooling::injection;
    if (rating.oil_inlet_temperature == 0 || rating.oil_number == 0) {
      // With injection, 15 °C condensing would give 45, so the floor of 50 holds; 40 °C gives 70.
      // Without injection the same two give 25 and 50.
      rating.oil_inlet_temperature = injection ? std::max(rating.tc + 30, 50.0f) : rating.tc + 10;
    }
    if (rating.oil_heat_capacity == 0) rating.oil_heat_capacity = 2.13f;
    if (rating.oil_density == 0) rating.oil_density = 815;
    return;
  }
  // R12 has returned above, so the flag only tells the first column from the third.
  set_oil_defaults(rating, column(rating.medium) == 0);
}

}  // namespace

Status rate_kra(FamilyRating& rating) {
  const std::string name = records::size_and_length(rating);
  const auto model = std::ranges::find(models, name, &Model::name);
  if (rating.family_code != "KRA" || model == std::end(models)) return rated::unknown_compressor;
  if (!(rating.speed > slowest_speed)) return rated::wrong_speed;
  set_oil_data(rating);

  CurveStates at;
  Efficiencies full_load;
  Status status = find_curve_states(rating, at);
  if (status == rated::good) status = find_kra_efficiencies(rating.port_number, at, full_load);
  if (status != rated::good) return status;
  // A model factor above 1 can lift the reading past what the rotors sweep: 0.98 on a 536H becomes
  // 1.011 and is cut to 1.
  full_load.volumetric = std::min(full_load.volumetric * model->tightness, 1.0);
  correct_for_reference(rating, at, full_load);

  const int refrigerant = column(rating.medium);
  if (wants_oil_flow(rating)) {
    if (model->oil_flow[refrigerant] == 0) return rated::wrong_refrigerant;
    constexpr Real reference_speed = 2950;  // rpm
    // The speed is in 1/s and the reference in rpm, so the 60 of the minute cancels and m³/s come
    // out: 215 l/min at 49.17 1/s give 0.00358.
    rating.oil_flow = model->oil_flow[refrigerant] / 1000 * rating.speed / reference_speed;
  }
  if (rating.oil_cooling == OilCooling::injection) {
    // The row is taken without a check here, so the port must be 1 to 3.
    const InjectionLoss& loss = injection_losses[rating.port_number - 1];
    full_load.volumetric *= loss.volumetric;
    full_load.isentropic *= loss.isentropic[refrigerant];
  }
  store_slide_valve_loads(rating, 1e-3 * swept_volume(name) * rating.speed, full_load, lowest_load,
                          kra_part_load_power);
  return rated::good;
}

Real kra_part_load_power(Real load, Real pressure_ratio, Real tc, Status& status) {
  constexpr Real booster_below = 15;  // °C condensing
  // Exactly 15 °C takes the second set of curves.
  return part_load_power(curves::kra_part_load[tc < booster_below ? 0 : 1], load, pressure_ratio, status);
}

}  // namespace screw
