/*
 * Rates a screw stage at one volume-ratio port and turns the bare compressor result into one with
 * economizer, side load, oil and discharge temperature. `rate_port` hands a request to the
 * compressor family and passes the answer to `complete_port`, which a caller with a rating from
 * elsewhere can also enter directly. From there port gas comes first, then the power check and the
 * COPs, and last the oil balance, because each step reads what the one before has settled in
 * `PortRating`. The states in `records::cycle_state` have to belong to the same point before any
 * of this runs. Failures leave as a status, with the error raised beforehand.
 */
#include "screw/rating/port_rating.h"

#include <algorithm>
#include <cmath>

#include "models/type_codes.h"
#include "records/cycle_state.h"
#include "records/medium_codes.h"
#include "records/messages.h"
#include "refrig/properties/temperature_of_state.h"
#include "screw/families/family_dispatch.h"
#include "screw/rating/economizer_correlations.h"
#include "screw/rating/economizer_port.h"

namespace screw {
namespace {

namespace type = models::type;
namespace economizer = records::economizer;
namespace oil_cooling = records::oil_cooling;
namespace message = records::message;
using models::StageError;
using records::Stage;
using records::stage_messages;
using records::medium::r12;

// Injection is told apart by stage: a low stage gets its own kind unless its compressor injects
// like a high stage. A mode that is neither injection nor water counts as cooling by refrigerant.
OilCooling oil_cooling_of(const StagePoint& point) {
  switch (point.stage.oil_cooling_mode) {
    case oil_cooling::injection:
      return point.which == Stage::low && !point.compressor.injects_like_high_stage() ? OilCooling::low_stage_injection
                                                                                      : OilCooling::injection;
    case oil_cooling::water:
      return OilCooling::water;
  }
  return OilCooling::refrigerant;
}

/// Whether a slide valve takes the machine down to its minimum load. It leaves a part of the lobes without gas; a
/// machine that turns slower still fills them.
bool has_slide_valve(Int type_code) {
  using namespace models::type;
  // The result decides whether the economizer is also asked for a filling at minimum load. A new
  // type without a slide valve has to be added here, or it is rated there at a filling of 10.
  return type_code != lk_13 && type_code != lk_93 && type_code != lm_19 && !is_converter_screw(type_code);
}

// Has to be called after the family has rated the compressor, since flows, powers and saturation
// temperatures come from `rated`. Pressures and enthalpies come from the shared cycle state, and
// the wishes of the job from the stage record.
EconomizerRating economizer_request(const StagePoint& point, const FamilyRating& rated) {
  const auto& stage = point.stage;
  const auto& state = records::cycle_state.value;
  EconomizerRating request;
  request.type_code = rated.type_code;
  request.family_code = rated.family_code;
  request.model_number = rated.model_number;
  request.length_letter = rated.length_letter;
  request.volume_ratio = rated.volume_ratio;
  request.medium = point.medium;
  constexpr Real filling_at_minimum_load = 10;
  // Without part load curves the filling keeps the default of the request, as does the one at
  // minimum load for machines without a slide valve.
  if (rated.has_part_load) request.filling = rated.load;
  if (has_slide_valve(rated.type_code)) request.filling_min_load = filling_at_minimum_load;
  request.te = rated.suction_saturation();
  request.tc = rated.discharge_saturation();
  request.suction_temperature = point.suction_temperature;
  request.suction_pressure = state.suction_pressure;
  request.discharge_pressure = state.discharge_pressure;
  // The effect is the enthalpy gained from the liquid to the evaporator outlet, so adding the
  // liquid's enthalpy gives that of the gas leaving it: 150 + 240 = 390.
  request.evaporator_enthalpy = state.refrigerating_effect + state.liquid_enthalpy;
  request.liquid_temperature = point.liquid_temperature;
  request.liquid_enthalpy = state.liquid_enthalpy;
  request.mass_flow = rated.mass_flow;
  request.mass_flow_min_load = rated.minimum_load.mass_flow;
  request.shaft_power = rated.shaft_power;
  request.shaft_power_min_load = rated.minimum_load.shaft_power;
  request.lowest_temperature = rated.suction_saturation();
  request.mode = stage.economizer_mode;
  request.approach = stage.economizer_approach;
  request.port_loss = stage.economizer_port_loss;
  request.side_load = stage.side_load_capacity;
  request.side_load_superheat = stage.side_load_superheat;
  // The side load is fed with liquid from the plant's condenser.
  request.below_high_stage =
      point.which == Stage::low && !records::component_definitions.compressor.high.family_code.blank();
  // In a two-stage plant the condenser belongs to the high stage, so the low stage must not use
  // its own condensing temperature, which is that of the intermediate level. With 40 at the high
  // stage and a subcooling of 5, the side load gets liquid of 35.
  const Real condensing =
      request.below_high_stage ? records::stage_data.stage.high.condensing_dew : state.condensing_dew;
  request.side_load_liquid_temperature = condensing - stage.side_load_subcooling;
  request.side_load_line_loss = stage.side_load_line_loss;
  return request;
}

/// By the flow through the port where its size is known, else by the fits of older compressors.
Status rate_economizer_of(EconomizerRating& economizer) {
  using namespace models::type;
  // Types listed here go to `rate_economizer`, unless the medium is R12. A type that is in neither
  // this list nor the family group below falls through to the fit by pressure ratio and raises a
  // message.
  constexpr Int by_port[] = {nrv_110, nrv_202, nr3_128, nr3_163, nrv_330, lk_13,   nrv_81,  lk_93,  lm_19,
                             nrv_250, nrv_109, nrv_128, nrv_163, nr4_128, nr4_163, nrv_133, nrv_159};
  const Int type = economizer.type_code;
  // One type code covers two cases here: model "110" goes by its port, the other models of nr1_110
  // by the family fit.
  const bool small = type == type::nr1_110 && economizer.model_number == "110";
  const bool by_family = type == type::nr1_128 || type == type::nr2_128 || type == type::nr2_163 ||
                         (type == type::nr1_110 && !small) || economizer.medium == r12;
  // R12 sets `by_family` whatever the type, so it overrides both the small model and the list.
  if (!by_family && (small || std::ranges::count(by_port, type))) return rate_economizer(economizer);
  // The fits are used for an economizer alone. A request that has just a side load ends here
  // before any of them is called.
  if (economizer.mode == economizer::none) return 0;
  if (by_family) return rate_economizer_by_family(economizer);
  stage_messages.raise(message::stage::outdated_economizer_model);
  return rate_economizer_by_pressure_ratio(economizer);
}

/// Adds economizer and side load to a compressor that has been rated without them.
Status add_port_gas(const StagePoint& point, PortRating& result) {
  const FamilyRating& rated = result.compressor;
  // A negative effect would give a negative capacity at minimum load, so it counts as zero.
  const Real effect = std::max(records::cycle_state.value.refrigerating_effect, 0.0f);
  // The values without port gas go in first, so that both early returns below leave a complete
  // result. They are replaced further down when the port really takes gas.
  result.cooling_capacity = rated.cooling_capacity;
  result.shaft_power = rated.shaft_power;
  result.minimum_load = rated.minimum_load;
  result.minimum_load.capacity = rated.minimum_load.mass_flow * effect;
  // A reference into the result, so what the economizer rating writes is already in place for the
  // oil balance, which reads its flows and vapour enthalpy.
  EconomizerRating& economizer = result.economizer = economizer_request(point, rated);
  if (economizer.mode == economizer::none && !economizer.has_side_load()) return 0;
  if (rate_economizer_of(economizer) != 0) return fail(StageError::economizer_failed);
  result.has_economizer = economizer.mode != economizer::none;
  // A positive power with port gas is the sign that the economizer rating has produced something.
  // At zero the compressor's own capacity and power stand, even though an economizer was asked
  // for.
  result.has_port_gas = economizer.shaft_power_with_port > 0;
  if (!result.has_port_gas) return 0;
  result.cooling_capacity = economizer.cooling_capacity;
  result.shaft_power = economizer.shaft_power_with_port;
  result.minimum_load.capacity = economizer.cooling_capacity_min_load;
  result.minimum_load.shaft_power = economizer.shaft_power_with_port_min_load;
  return 0;
}

/// The gas leaves without having given heat to the oil.
Real adiabatic_discharge(const StagePoint& point, const PortRating& result) {
  const auto& state = records::cycle_state.value;
  // With no heat going to the oil, the whole shaft power ends up in the gas: a suction enthalpy of
  // 400, a power of 50 and a flow of 1 give 450. The temperature at that enthalpy and the
  // discharge pressure is the answer.
  const Real enthalpy = state.suction_enthalpy + result.shaft_power / result.compressor.mass_flow;
  Status status = 0, member_status = 0;
  const Real found =
      refrig::temperature_from_enthalpy(point.medium, state.discharge_pressure, enthalpy, status, member_status);
  // If the enthalpy cannot be turned into a temperature, the isentropic one serves as a
  // substitute, so the caller gets no sign of it.
  return status == 0 ? found : state.isentropic_temperature;
}

}  // namespace

// Returns `failed` whatever the error is, so callers can raise and leave in one statement. A
// caller that needs another status has to return it itself.
Status fail(StageError error, std::initializer_list<Real> values) {
  models::raise_error(error, values);
  return failed;
}

// Reads the stage through `point.stage`, which is the state of the record before the rating.
// Changes made to the caller's record since then do not get in here.
FamilyRating family_request(const StagePoint& point, const VolumeRatioPort& port) {
  const auto& stage = point.stage;
  const auto& compressor = point.compressor;
  FamilyRating request;
  request.type_code = stage.compressor_type_code;
  request.family_code = compressor.family_code;
  request.model_number = compressor.model_number;
  request.length_letter = compressor.length_letter;
  request.drive_letter = compressor.drive_letter;
  request.has_part_load = compressor.load_form == records::LoadForm::part_load;
  request.stage = point.which;
  request.port_number = port.number;
  request.volume_ratio = port.volume_ratio;
  request.medium = point.medium;
  request.te = point.te;
  request.tc = stage.condensing_temperature;
  // A transfer has no cycle whose saturation temperatures could be shifted by a line loss, so the
  // family gets zero for both.
  request.suction_line_loss = point.transfer ? 0 : point.suction_loss;
  request.discharge_line_loss = point.transfer ? 0 : point.discharge_loss;
  request.suction_temperature = point.suction_temperature;
  request.liquid_subcooling = stage.liquid_subcooling;
  request.speed = stage.shaft_speed;
  request.maximum_speed = stage.maximum_speed;
  request.load = stage.load;
  request.economizer_mode = stage.economizer_mode;
  request.oil_cooling = oil_cooling_of(point);
  request.oil_number = stage.oil_number;
  request.oil_flow = stage.oil_flow;
  request.oil_inlet_temperature = stage.oil_inlet_temperature;
  request.oil_heat_capacity = stage.oil_heat_capacity;
  request.oil_density = stage.oil_density;
  request.reference_level = stage.efficiency_reference_level;
  request.reference_refrigerant = point.reference.refrigerant_code;
  request.volumetric_correction = stage.volumetric_correction;
  request.power_correction = stage.isentropic_correction;
  return request;
}

// Fills `oil` in place and expects type, speed, oil number, saturation temperature and the given
// data to be set already. With a discharge of 80 and an inlet of 50, the refrigerant content is
// taken at 80 and the properties at 65.
Status find_oil_data(const StagePoint& point, Real discharge, Real oil_inlet, OilState& oil) {
  oil.solution_temperature = discharge;
  oil.oil_temperature = (discharge + oil_inlet) / 2;
  stage_messages.raise_if(point.transfer, message::stage::pure_oil_in_transfer);
  Status status = 0;
  check_oil_viscosity(OilCheck::full, oil, status);
  // The heat balance needs density times heat capacity. The comparison also turns away a product
  // that is zero or not a number.
  return status == 0 && oil.density * oil.heat_capacity > 0 ? 0 : fail(StageError::oil_data_failed);
}

/// Discharge temperature and oil cooler duty depend on the oil's properties, and these on the discharge temperature.
Status balance_oil(const StagePoint& point, PortRating& result) {
  // Bounds the iteration, so values that keep swinging end in `oil_not_converged` instead of an
  // endless loop.
  constexpr int most_rounds = 100;
  FamilyRating& rated = result.compressor;
  const EconomizerRating& economizer = result.economizer;
  if (rated.oil_inlet_temperature > 1000) rated.oil_inlet_temperature = 50;  // made of a pressure
  const Real inlet = rated.oil_inlet_temperature;
  // Starting values for the iteration. A bubble point of 40 and a loss of 1 give a saturation of
  // 41 and a first discharge of 81. A transfer has no condenser, so it starts from the oil
  // instead: an inlet of 50 gives 49 and 60.
  const Real tc = point.transfer ? inlet - 1 : records::cycle_state.value.condensing_bubble + point.discharge_loss;
  result.discharge_saturation = tc;
  result.discharge.temperature = point.transfer ? inlet + 10 : tc + 40;

  const bool computed_oil = has_computed_data(rated.oil_number);
  result.oil = {.type_code = rated.type_code,
                .speed = rated.speed,
                .oil_number = rated.oil_number,
                .saturation_temperature = point.transfer ? inlet - 10 : records::cycle_state.value.condensing_bubble,
                .concentration = point.stage.oil_concentration,
                .density = rated.oil_density,
                .heat_capacity = rated.oil_heat_capacity,
                .viscosity = point.stage.oil_viscosity,
                .conductivity = point.stage.oil_conductivity};
  if (rated.oil_number == user_defined_oil) {
    // Written as a negation so that a density that is not a number fails too. It also keeps the
    // division below from a zero.
    if (!(rated.oil_density >= 1)) return fail(StageError::oil_data_failed);
    result.oil.viscosity = point.stage.oil_viscosity / rated.oil_density;  // given as the dynamic one
  }
  // The power must already include the port gas, because the balance sets it against the suction
  // and port flows together. At minimum load the side load flow is taken undiminished.
  const CompressorFlows now = {rated.mass_flow, economizer.port_flow + economizer.side_load_flow, result.shaft_power};
  const CompressorFlows least = {rated.minimum_load.mass_flow,
                                 economizer.port_flow_min_load + economizer.side_load_flow,
                                 result.minimum_load.shaft_power};
  // The balance is given nothing beyond `water` in the order of `OilCooling`: a kind that comes
  // after it is treated as water.
  OilStream stream = {
      .cooling = std::min(rated.oil_cooling, OilCooling::water), .flow = rated.oil_flow, .inlet_temperature = inlet};
  for (int round = 0; round < most_rounds; ++round) {
    const Real last_discharge = result.discharge.temperature;
    const Real last_mean = (last_discharge + stream.inlet_temperature) / 2;
    if (computed_oil) {
      // Uses the discharge temperature of the round before, so the oil data always lag one round
      // behind. The limits at the end of the loop keep this lag to 1 K.
      const Status status = find_oil_data(point, last_discharge, stream.inlet_temperature, result.oil);
      if (status != 0) return status;
    }
    stream.density = result.oil.density;
    stream.heat_capacity = result.oil.heat_capacity;
    Status status = 0;
    find_discharge_temperature(tc, economizer.vapour_enthalpy, now, least, stream, result.discharge,
                               result.discharge_min_load, status);
    if (status != 0 && !point.transfer) return fail(StageError::oil_cooler_failed);
    // A transfer without a possible oil balance is still a usable rating: it gets a message, the
    // adiabatic discharge temperature for both loads and no oil cooler duty, and it succeeds.
    if (status != 0) {
      stage_messages.raise(message::stage::no_oil_cooler_in_transfer);
      result.discharge = result.discharge_min_load = {adiabatic_discharge(point, result), 0};
      return 0;
    }
    rated.oil_inlet_temperature = stream.inlet_temperature;
    const Real mean = (result.discharge.temperature + stream.inlet_temperature) / 2;
    // Given oil data do not depend on the temperature, so one round is enough. Computed data need
    // both the discharge and the mean to move by no more than 1 K. From 81 to 76 another round
    // follows, from 76 to 75.6 with an unchanged inlet it ends.
    if (!computed_oil ||
        (std::fabs(result.discharge.temperature - last_discharge) <= 1 && std::fabs(mean - last_mean) <= 1)) {
      return 0;
    }
  }
  return fail(StageError::oil_not_converged);
}

// A capacity of 200 with a side load of 40 and a power of 60 gives a COP of 4. The division has no
// guard of its own: the power must have passed the check in `complete_port`. At minimum load a
// power of zero leaves the COP as it was, and the side load is not counted.
void settle_cop(PortRating& result) {
  const Real side_load = result.economizer.side_load_flow > 0 ? result.economizer.side_load : 0;
  result.cop = (result.cooling_capacity + side_load) / result.shaft_power;
  auto& least = result.minimum_load;
  if (least.shaft_power > 0) least.cop = least.capacity / least.shaft_power;
}

Status rate_port(const StagePoint& point, const VolumeRatioPort& port, PortRating& result) {
  result = {};
  result.port = port;
  // The same object is request and answer: `rate_by_family` fills its results in beside the
  // inputs.
  FamilyRating& rated = result.compressor = family_request(point, port);
  const Status status = rate_by_family(rated);
  if (status != rated::good) return status == rated::unknown_compressor ? unknown_compressor : failed;
  // The family may have settled on another ratio than the one asked for, and the result has to
  // name the one that was rated.
  result.port.volume_ratio = rated.volume_ratio;
  return complete_port(point, result);
}

Status complete_port(const StagePoint& point, PortRating& result) {
  if (add_port_gas(point, result) != 0) return failed;
  // Less than the gas alone takes: the curves don't hold here.
  const bool too_little = !(result.shaft_power > 0.1f) || result.compressor.isentropic_efficiency > 1;
  // The negated comparison in `too_little` lets a power that is not a number fail here as well,
  // before `settle_cop` divides by it.
  if (too_little) return fail(StageError::no_power, {result.shaft_power});
  settle_cop(result);
  return balance_oil(point, result);
}

}  // namespace screw
