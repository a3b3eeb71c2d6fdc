#include "piston/rating/compound_rating.h"

#include <algorithm>
#include <cmath>

#include "base/root_finder.h"
#include "piston/rating/machines.h"
#include "piston/rating/rating_steps.h"
#include "records/length_letters.h"
#include "records/messages.h"
#include "records/progress.h"
#include "records/refrigerant_selection.h"
#include "refrig/properties/saturation_sides.h"
#include "refrig/properties/vapour.h"

namespace piston {
namespace {

namespace message = records::message;
using records::stage_messages;
using refrig::Side;

constexpr Status low_half_failed = 2, high_half_failed = 3, no_balance = 4;

/// Pressure loss between the halves, in K with R22: a at the speed b (1/s).
struct Loss {
  double a, b;
};

/// A compressor with both stages in one machine, and the single-stage models that its halves are like.
struct Model {
  std::string_view name, low_half, high_half;
  Loss loss_of_size_s, loss;
  double ammonia_loss;  // as a share of that of the large machines
};
// clang-format off
// model  low    high   loss: size S     other sizes      ammonia
constexpr Model models[] = {
    {"18",  "16",  "12",  {0.59, 24.333}, {0.59, 24.333}, 0.5},
    {"28",  "26",  "22",  {1.32, 24.333}, {1.32, 24.333}, 0.75},
    {"38",  "36",  "32",  {1.32, 24.333}, {1.32, 24.333}, 0.75},
    {"108", "106", "102", {0.75, 24.333}, {0.77, 19.5},   1},
    {"116", "112", "104", {1.0,  24.333}, {1.03, 19.5},   1},
    {"188", "186", "182", {0.91, 12.167}, {0.91, 12.167}, 1},
};
// clang-format on

struct Half {
  records::CompressorDefinition compressor;
  records::StageRecord stage;
  records::StageCycleRecord cycle;
};

struct Compound {
  const Model& model;
  Half low, high;
  const records::StageAuxRecord& reference;
  Real line_drop;
  Real load = 100;         // % wanted of both halves
  Real cooler_difference;  // K, of a closed interstage cooler: liquid above the intermediate temperature
  bool show_progress;
  bool large;  // TKRD
  Int medium = records::refrigerant_selection.code;
  double bypass = 0;  // kg/s, hot gas back to the intermediate level
};

/// Raises the errors of a failed search for the intermediate temperature.
Status fail_balance(StageError error, std::initializer_list<Real> values = {}) {
  models::raise_error(error, values);
  models::raise_error(StageError::compound_failed);
  return no_balance;
}

/// Slope of the saturation pressure times the volume of the vapour: the larger, the fewer K a pressure loss costs.
std::optional<double> loss_weight(Int medium, Real celsius) {
  const auto pressure = refrig::pressure_at(Side::dew, medium, celsius);
  const auto colder = refrig::pressure_at(Side::dew, medium, celsius - 0.5f);
  if (!pressure || !colder) return {};
  Status status = 0, member_status = 0;
  const double volume = refrig::vapour_volume(medium, *pressure, celsius, status, member_status);
  return status == 0 ? std::optional(volume * (*pressure - *colder)) : std::nullopt;
}

/// Pressure loss in K between the halves at the intermediate temperature.
Status find_internal_loss(Compound& c, Real intermediate) {
  Real& loss = c.high.stage.suction_line_loss;
  if (c.medium == medium::r717) {
    loss = Real(c.model.ammonia_loss * std::max(0.854 + 0.0143 * intermediate, 0.0));
    return 0;
  }
  const auto r22 = loss_weight(medium::r22, intermediate);
  const auto own = loss_weight(c.medium, intermediate);
  if (!r22 || !own) return fail_balance(StageError::interstage_failed, {intermediate});
  const Loss& at =
      c.high.compressor.length_letter == records::length::short_build ? c.model.loss_of_size_s : c.model.loss;
  loss = Real(at.a * (1 + 0.011 * intermediate) * std::pow(c.high.stage.shaft_speed / at.b, 1.76) * *r22 / *own);
  return 0;
}

/// Rates both halves with an intermediate temperature between them.
Status rate_halves(Compound& c, Real intermediate) {
  records::StageRecord& low = c.low.stage;
  records::StageRecord& high = c.high.stage;
  intermediate = std::min(intermediate, high.condensing_temperature - 2);
  const Real liquid =
      std::min(high.condensing_temperature - high.liquid_subcooling, intermediate + c.cooler_difference);
  low.condensing_temperature = intermediate;
  low.liquid_subcooling = intermediate - liquid;
  low.load = c.load;
  if (rate_piston_stage(StagePart::compound_low, c.line_drop, c.low.compressor, low, c.low.cycle, c.reference) != 0) {
    models::raise_error(StageError::low_half_failed);
    return low_half_failed;
  }

  const Status status = find_internal_loss(c, intermediate);
  if (status != 0) return status;
  high.evaporating_temperature = low.condensing_dew;
  high.load = c.load;
  // Four high-stage cylinders can't run on one of them, and all must run above half load of the low stage.
  if (c.high.compressor.model_number == "104") high.load = low.load > 51 ? 100 : std::max(c.load, 50.0f);
  if (rate_piston_stage(StagePart::compound_high, 0, c.high.compressor, high, c.high.cycle, c.reference) != 0) {
    models::raise_error(StageError::high_half_failed);
    return high_half_failed;
  }
  if (c.show_progress) records::show_progress(".");
  return 0;
}

/// What a kilogram of bypass gas brings to the intermediate level, in kJ.
double bypass_heat(const Compound& c) {
  return double(c.high.cycle.discharge_enthalpy) - c.high.cycle.liquid_enthalpy;
}

/// Heat in kW that the low half and the bypass bring to the intermediate level beyond what the high half takes up.
double surplus(const Compound& c) {
  return c.low.stage.condenser_duty - c.high.stage.cooling_capacity + c.bypass * bypass_heat(c);
}

/// Flow in kg/s through the bypass orifice of the small machines.
Status find_orifice_flow(Compound& c) {
  const records::StageCycleRecord& low = c.low.cycle;
  const records::StageCycleRecord& high = c.high.cycle;
  Real exponent = 0;
  Status status = 0;
  refrig::find_isentropic_exponent(c.medium, low.discharge_pressure, low.discharge_temperature, exponent, status);
  if (status != 0) return fail_balance(StageError::refrigerant_failed, {low.discharge_temperature});
  constexpr double area = 0.7 * 8.04247e-06;  // m², with the discharge coefficient
  const double k = exponent;
  const double critical = std::pow(2 / (k + 1), k / (k - 1));
  const double ratio = std::max(double(low.discharge_pressure) / high.discharge_pressure, critical);
  c.bypass = area * std::sqrt(high.discharge_pressure / high.discharge_volume) * std::sqrt(2 * k / (k - 1)) *
             std::sqrt(std::max(std::pow(ratio, 2 / k) - std::pow(ratio, (k + 1) / k), 0.0));
  return 0;
}

/// Finds the intermediate temperature at which the high half takes up what the low half gives off.
Status balance_halves(Compound& c, bool with_orifice) {
  const Real te = c.low.stage.evaporating_temperature;
  const Real tc = c.high.stage.condensing_temperature;
  const Real start = std::clamp((te + tc) / 2 - 2, te + 2, std::max(tc - 2, te + 2));
  base::SecantSearch search{.x_prev = start,
                            .x_curr = start - 3 > te + 1 ? start - 3 : start + 1,
                            .x_high = tc,
                            .x_low = te + 1,
                            .x_tol = 0.05f,
                            .f_tol = 0.001f};
  const auto residual = [&](Real intermediate, Real& share) {
    Status status = rate_halves(c, intermediate);
    if (status == 0 && with_orifice) status = find_orifice_flow(c);
    share = Real(surplus(c) / c.low.stage.condenser_duty);
    return status;
  };
  Status status = residual(search.x_prev, search.f_prev);
  for (int pass = 0; pass < 15 && status == 0; ++pass) {
    status = residual(search.x_curr, search.f_curr);
    base::take_secant_step(search);
    if (search.converged()) return status;
  }
  return status != 0 ? status : fail_balance(StageError::no_convergence);
}

/// The coldest intermediate temperature that the large machines may run at.
Status find_coldest_intermediate(const Compound& c, Real& celsius) {
  switch (c.medium) {
    case medium::r717:
      celsius = -15;
      return 0;
    case medium::r12:
    case medium::r22:
    case medium::r502:
    case medium::r134a:
      celsius = -25;
      return 0;
  }
  constexpr Real lowest_pressure = 2.01e5f;  // Pa
  const auto found = refrig::temperature_at(Side::dew, c.medium, lowest_pressure);
  celsius = found.value_or(0);
  return found ? 0 : fail_balance(StageError::intermediate_failed, {1e-5f * lowest_pressure});
}

/// Rates the machine at a load, with a hot gas bypass where the intermediate level would get too cold.
Status rate_at_load(Compound& c, Real load, bool minimum) {
  c.load = load;
  c.bypass = 0;
  Status status = balance_halves(c, !c.large && (minimum || load <= 50));
  if (status != 0) return status;
  if (c.large && (minimum || load != 100)) {
    Real coldest = 0;
    status = find_coldest_intermediate(c, coldest);
    if (status == 0 && c.low.stage.condensing_temperature < coldest) {
      status = rate_halves(c, coldest);
      if (status == 0) c.bypass = std::max(-surplus(c) / bypass_heat(c), 0.0);
    }
    if (status != 0) return status;
  }
  c.high.stage.condenser_duty *= Real(1 - c.bypass / c.high.cycle.mass_flow);
  return 0;
}

/// Gas temperature rise in front of the high half: what the kind of interstage cooler leaves.
Real interstage_superheat(const Compound& c) {
  if (c.cooler_difference == 0) return 5;
  if (c.medium != medium::r717) return 20;
  return c.large ? 5 : 15;
}

/// What the halves need of the stage's own data.
void set_up_halves(Compound& c, const records::CompressorDefinition& compressor, const records::StageRecord& stage) {
  const records::StageRecord& low_input = records::stage_data.stage.low;
  c.low.compressor = c.high.compressor = compressor;
  c.low.compressor.model_number = c.model.low_half;
  c.high.compressor.model_number = c.model.high_half;
  c.low.compressor.drive_letter = c.high.compressor.drive_letter = "";  // both halves turn with one shaft
  c.low.stage = c.high.stage = stage;
  records::StageRecord& low = c.low.stage;
  low.suction_superheat = low_input.suction_superheat;
  low.suction_line_superheat = low_input.suction_line_superheat;
  low.suction_line_loss = low_input.suction_line_loss;
  low.discharge_line_loss = 0;
  c.high.stage.suction_line_superheat = 0;
  c.high.stage.suction_superheat = interstage_superheat(c);
  if (stage.efficiency_reference_level != 0) return;
  for (Half* half : {&c.low, &c.high}) half->stage.volumetric_correction = half->stage.isentropic_correction = 1;
}

constexpr Real temperature_not_found = 999;

/// Rates the smallest load for the discharge temperatures and the power there. It is no error when that fails.
void rate_minimum_load(Compound& c, records::PerStage<Half>& minimum) {
  auto& messages = records::slot_record(records::message_register.current_message_slot);
  const records::MessageSlot before = messages;
  const Status status = rate_at_load(c, 1, true);
  messages = before;
  minimum.high = c.high;
  minimum.low = c.low;
  if (status == 0) return;
  for (Half* half : {&minimum.high, &minimum.low}) {
    half->cycle.discharge_temperature = temperature_not_found;
    half->stage.shaft_power = 0;
  }
}

void store_results(const Compound& c, const records::PerStage<Half>& minimum, records::StageRecord& stage,
                   records::StageCycleRecord& cycle) {
  records::StageRecord& low = records::stage_data.stage.low;
  records::StageCycleRecord& low_cycle = records::stage_data.cycle.low;
  low = c.low.stage;
  low.liquid_subcooling = -low.liquid_subcooling;  // here the liquid lies above the intermediate temperature
  low_cycle = c.low.cycle;
  low_cycle.discharge_temperature_min_load = minimum.low.cycle.discharge_temperature;
  low_cycle.discharge_pressure = std::max(low_cycle.discharge_pressure, c.high.cycle.suction_pressure);
  low_cycle.pressure_ratio = low_cycle.discharge_pressure / low_cycle.suction_pressure;

  const Real subcooling = stage.liquid_subcooling;
  const records::StageRecord& high = c.high.stage;
  stage = c.low.stage;
  stage.condensing_temperature = high.condensing_temperature;
  stage.condensing_bubble = high.condensing_bubble;
  stage.condensing_dew = high.condensing_dew;
  stage.liquid_subcooling = subcooling;
  stage.discharge_line_loss = high.discharge_line_loss;
  stage.condenser_duty = high.condenser_duty;
  stage.shaft_power += high.shaft_power;
  stage.shaft_power_min_load = minimum.high.stage.shaft_power + minimum.low.stage.shaft_power;
  stage.active_cylinders += high.active_cylinders;
  cycle = c.high.cycle;
  cycle.discharge_temperature_min_load = minimum.high.cycle.discharge_temperature;
  cycle.overall_ratio = cycle.discharge_pressure / low_cycle.suction_pressure;
  cycle.interstage_flow = cycle.mass_flow - low_cycle.mass_flow;
  cycle.interstage_loss = high.suction_line_loss;
  cycle.total_flow = Real(cycle.mass_flow - c.bypass);
}

}  // namespace

Status rate_compound_compressor(Real line_drop, bool show_progress, const records::CompressorDefinition& compressor,
                                records::StageRecord& stage, records::StageCycleRecord& cycle,
                                const records::StageAuxRecord& reference) {
  const auto model = std::ranges::find(models, compressor.model_number.view(), &Model::name);
  const bool small = compressor.family_code == "TVLN";
  const bool known = model != std::end(models) && (small ? model->name.size() == 2 : compressor.family_code == "TKRD");
  if (!known) return refuse_compressor();
  Compound c{.model = *model,
             .low = {},
             .high = {},
             .reference = reference,
             .line_drop = line_drop,
             .cooler_difference = records::stage_data.stage.low.liquid_subcooling,
             .show_progress = show_progress,
             .large = !small};
  set_up_halves(c, compressor, stage);
  const Real wanted = stage.load;
  records::PerStage<Half> minimum;
  rate_minimum_load(c, minimum);
  const Status status = rate_at_load(c, wanted, false);
  if (status != 0) return status;
  stage_messages.raise_if(c.bypass > 0, message::stage::interstage_bypass);
  stage_messages.raise_if(minimum.high.cycle.discharge_temperature == temperature_not_found,
                          message::stage::minimum_load_approximate);
  store_results(c, minimum, stage, cycle);
  return 0;
}

}  // namespace piston
