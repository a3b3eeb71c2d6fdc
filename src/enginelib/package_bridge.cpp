/*
 * Rates a compressor stage as a package: PackageCall turns the stage record from SI into the US
 * units of a PackageRatingInput, has it rated and writes the answer back in SI. The order of its
 * steps is fixed, because find_states fills the shared records::cycle_state that later steps
 * divide by, and the first rating yields the flows from which the valve drops are found. The last
 * rating stays in kesto::last_rating(), where store_side_port and store_inner_results read what
 * the output does not carry. A step that fails has raised its message and ends the rating.
 */
#include "enginelib/package_bridge.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "enginelib/package_names.h"
#include "kesto/package_link.h"
#include "kestofluids/message_box.h"
#include "models/stage_states.h"
#include "models/type_codes.h"
#include "records/cycle_state.h"
#include "records/medium_codes.h"
#include "records/refrigerant_selection.h"
#include "records/unit_results.h"
#include "refrig/properties/saturation.h"
#include "screw/rating/kesto_oils.h"
#include "screw/rating/kesto_rating.h"
#include "screw/rating/kesto_units.h"

namespace enginelib {
namespace {

namespace us = screw::us;
namespace oil_cooling = records::oil_cooling;
namespace type = models::type;
using kesto::PackageRatingOutput;
using models::raise_error;
using models::StageError;

constexpr Status unknown_model = 1, not_rated = 2;
// Serves as the floor for the load that is asked for, so a stage at 0 % is rated at 10 %, and as
// the minimum load that store_minimum_load reports.
constexpr Real lowest_load = 10;  // %

kesto::OilCooling oil_cooling_of(Int mode) {
  if (mode == oil_cooling::injection) return kesto::OilCooling::liquid_injection;
  if (mode == oil_cooling::water) return kesto::OilCooling::water;
  return mode == oil_cooling::refrigerant ? kesto::OilCooling::thermosyphon : kesto::OilCooling::none;
}

/// Each step answers false when it has raised an error.
class PackageCall {
 public:
  PackageCall(records::Stage which, const records::CompressorDefinition& compressor, records::StageRecord& stage,
              records::StageCycleRecord& cycle)
      : booster_(which == records::Stage::low), compressor_(compressor), stage_(stage), cycle_(cycle) {}

  Status rate();

 private:
  bool find_states();
  bool describe_oil();
  bool describe_conditions();
  bool describe_side_port();
  /// The psi between two saturation temperatures.
  bool find_drop(Real from, Real to, Real& drop) const;
  bool rate_package(const kesto::PackageRatingInput& input, PackageRatingOutput& output);
  bool rate_with_valves();
  void store_results();
  void store_side_port();
  void store_minimum_load();

  const bool booster_;
  const records::CompressorDefinition& compressor_;
  records::StageRecord& stage_;
  records::StageCycleRecord& cycle_;
  const Int medium_ = records::refrigerant_selection.code;
  const bool ammonia_ = medium_ == records::medium::r717;
  // A reference to the shared record, so it shows what find_states puts there after this object
  // was built.
  const records::CycleValues& state_ = records::cycle_state.value;
  // Members are set up in the order of declaration, so compressor_ has to stay above this line,
  // just as medium_ has to stay above ammonia_.
  const PackageModel model_ = find_package_model(compressor_);
  kesto::PackageRatingInput input_;
  PackageRatingOutput output_;
  bool low_feed_pressure_ = false;  // of the injected liquid
  // Stays empty without an economizer, and for the two types that rate() keeps out of
  // rate_with_valves; store_side_port then reports no gain.
  std::optional<PackageRatingOutput> without_economizer_;
};

bool PackageCall::find_states() {
  const Real te = stage_.evaporating_temperature, tc = stage_.condensing_temperature;
  // Liquid and suction are temperatures, made from the differences in the stage: tc 40 with 5 of
  // subcooling gives liquid at 35, te -10 with 8 of superheat gives suction at -2.
  const models::CycleTemperatures at = {.te = te,
                                        .tc = tc,
                                        .liquid = tc - stage_.liquid_subcooling,
                                        .suction = te + stage_.suction_superheat,
                                        .line_superheat = stage_.suction_line_superheat,
                                        .suction_loss = stage_.suction_line_loss,
                                        .discharge_loss = stage_.discharge_line_loss};
  if (!models::find_cycle_states(at, stage_)) return false;
  cycle_.suction_volume = state_.suction_volume;
  // Both values are divisors later on: rate_with_valves takes 1 / suction_volume as the density,
  // and describe_side_port divides by the slope. A zero is caught here, before anything is rated.
  return (state_.suction_volume > 0 && std::abs(state_.saturation_slope) >= 1e-10f) ||
         raise_error(StageError::refrigerant_failed, {te});
}

bool PackageCall::describe_oil() {
  input_.oil = screw::find_kesto_oil(stage_.oil_number);
  if (input_.oil < 1) return raise_error(StageError::no_oil);
  const Int mode = stage_.oil_cooling_mode;
  // A temperature of practically zero or below counts as not given, and so does one that comes
  // without an oil number. The replacement is written to the stage, because store_minimum_load and
  // the caller read it there.
  if (stage_.oil_inlet_temperature < 0.001f || stage_.oil_number == 0) {
    constexpr Real usual = 50;  // °C
    const bool follows_tc =
        ammonia_ ? mode != oil_cooling::water : mode == oil_cooling::injection || mode == oil_cooling::refrigerant;
    // With tc 45, ammonia without water cooling gets 55 °C, and another refrigerant with liquid
    // injection gets 75. With tc 35, ammonia would come to 45 and is lifted to the usual 50.
    const Real above_tc = !ammonia_ && mode == oil_cooling::injection ? 30 : 10;
    stage_.oil_inlet_temperature = follows_tc ? std::max(stage_.condensing_temperature + above_tc, usual) : usual;
  }
  input_.oil_cooling = oil_cooling_of(mode);
  input_.pump_option = kesto::PumpOption::cycling;
  input_.bearing_oil_temperature = input_.main_oil_temperature = us::fahrenheit.from_si(stage_.oil_inlet_temperature);
  input_.injection_target = 180;  // °F
  // A booster's liquid comes from the high pressure side, and enters at any port.
  if (booster_) input_.injection_differential = kesto::InjectionDifferential::none;
  return true;
}

bool PackageCall::find_drop(Real from, Real to, Real& drop) const {
  Status from_status = 0, to_status = 0, member_status = 0;
  // Positive when `from` is the warmer of the two, so callers pass the upstream end of the line
  // first. The statuses are looked at only afterwards, so after a false answer the drop must not
  // be used.
  drop = us::psi.from_si(refrig::saturation_pressure(medium_, from, from_status, member_status) -
                         refrig::saturation_pressure(medium_, to, to_status, member_status));
  if (from_status == 0 && to_status == 0) return true;
  // Names the temperature that failed, and `from` if both did.
  records::stage_messages.raise(records::message::stage::pressure_failed, from_status != 0 ? from : to);
  return false;
}

bool PackageCall::describe_conditions() {
  const Real te = stage_.evaporating_temperature, tc = stage_.condensing_temperature;
  input_.refrigerant = find_refrigerant_index(medium_);
  input_.family = model_.family;
  input_.model = model_.model;
  input_.load = std::max(stage_.load, lowest_load);
  input_.drive_speed = us::rpm.from_si(stage_.shaft_speed);
  input_.evaporating_temperature = us::fahrenheit.from_si(te);
  // The stage holds the whole superheat, but the package wants the line's part apart from it. Of 8
  // K with 3 K in the line, 5 K go in here as 9 °F and 3 K below as 5.4 °F; differences are scaled
  // without the offset of 32.
  input_.superheat = us::fahrenheit_difference.from_si(stage_.suction_superheat - stage_.suction_line_superheat);
  input_.suction_line_superheat = us::fahrenheit_difference.from_si(stage_.suction_line_superheat);
  input_.condensing_temperature = us::fahrenheit.from_si(tc);
  input_.subcooling = us::fahrenheit_difference.from_si(stage_.liquid_subcooling);
  return find_drop(te, te - stage_.suction_line_loss, input_.suction_line_drop) &&
         find_drop(tc + stage_.discharge_line_loss, tc, input_.discharge_line_drop);
}

bool PackageCall::describe_side_port() {
  const bool closed = stage_.economizer_mode > records::economizer::open;
  // Cleared in the stage itself, so that store_side_port later makes the liquid temperature equal
  // to that of the economizer.
  if (!closed) stage_.economizer_approach = 0;
  input_.economizer = stage_.economizer_mode > records::economizer::none;
  input_.economizer_kind = closed ? kesto::EconomizerKind::closed : kesto::EconomizerKind::flash;
  input_.economizer_leaving_difference = us::fahrenheit_difference.from_si(stage_.economizer_approach);
  input_.economizer_superheat = 0.1f;  // °F, just enough to be a gas
  input_.economizer_line_superheat = us::fahrenheit_difference.from_si(stage_.economizer_port_loss);
  // The port loss is a temperature difference; divided by the slope that find_states left in the
  // cycle state, it becomes a pressure difference.
  input_.economizer_line_drop = us::psi.from_si(stage_.economizer_port_loss / state_.saturation_slope);
  // A capacity of 0.1 or less counts as no side load, and the side fields of the input keep their
  // initial values.
  if (stage_.side_load_capacity <= 0.1f) return true;
  const Real saturation = stage_.side_load_temperature;
  input_.side_load = true;
  input_.side_capacity = us::tons.from_si(stage_.side_load_capacity);
  input_.side_temperature = us::fahrenheit.from_si(saturation);
  input_.side_superheat = 2;  // °F
  input_.side_line_superheat = us::fahrenheit_difference.from_si(stage_.side_load_superheat);
  return find_drop(saturation, saturation - stage_.side_load_line_loss, input_.side_line_drop);
}

/// Without a page: nobody could learn its name.
bool PackageCall::rate_package(const kesto::PackageRatingInput& input, PackageRatingOutput& output) {
  return kesto::rate_package_with_any_feed(input, output, low_feed_pressure_) == 0 ||
         raise_error(StageError::no_efficiencies, {stage_.evaporating_temperature, stage_.condensing_temperature});
}

/// The rating with all that the stage has comes last, so that `kesto::last_rating` is that one.
bool PackageCall::rate_with_valves() {
  // The flows and the discharge volume come from the first rating, made without valve drops, so
  // output_ must be filled before this. The drops are not found again from the flows of the final
  // rating.
  const ValveDrops drops = find_valve_pressure_drops(
      medium_, compressor_, {us::pounds_per_minute.to_si(output_.suction_flow), 1 / state_.suction_volume},
      {us::pounds_per_minute.to_si(output_.total_flow), 1 / us::cubic_feet_per_pound.to_si(output_.discharge_volume)});
  // Added to the line drops already in the input, so this method may run only once for each
  // PackageCall; a second run would count the valves twice.
  input_.suction_line_drop += us::psi.from_si(drops.suction);
  input_.discharge_line_drop += us::psi.from_si(drops.discharge);
  if (input_.economizer) {
    // A copy, so that input_ keeps its economizer for the final rating. The valve drops are
    // already in it, which makes the two ratings comparable.
    auto plain = input_;
    plain.economizer = false;
    if (!rate_package(plain, without_economizer_.emplace())) return false;
  }
  return rate_package(input_, output_);
}

void PackageCall::store_results() {
  stage_.cooling_capacity = us::tons.to_si(output_.capacity);
  const Real side_load = us::tons.to_si(output_.side_capacity);
  // The stage still holds the side load that was asked for; it is compared with the rated one
  // before the next line overwrites it.
  screw::report_kesto_side_load(records::stage_messages, stage_.side_load_capacity, side_load);
  stage_.side_load_capacity = side_load;
  stage_.condenser_duty = us::kbtu_per_hour.to_si(output_.condenser_heat);
  stage_.shaft_power = stage_.shaft_power_min_load = us::horsepower.to_si(output_.power);
  const Real useful = stage_.cooling_capacity + stage_.side_load_capacity;
  // Next to no power would make the quotient meaningless or divide by zero, so the ratio is then
  // set to 1.
  stage_.cop = stage_.cop_min_load = stage_.shaft_power > 0.01f ? useful / stage_.shaft_power : 1;
  // The rating gives its minimum load as a fraction: 0.25 against a requested 10 % makes the load
  // 25 %. The swept volume flow below uses this new load, so it has to be set first.
  stage_.load = std::max(100 * output_.minimum_load, input_.load);
  stage_.oil_density = us::pounds_per_cubic_foot.to_si(output_.oil_density);
  stage_.oil_flow = us::gallons_per_minute.to_si(output_.oil_flow);
  stage_.oil_cooler_capacity = us::kbtu_per_hour.to_si(output_.oil_cooling_load);
  cycle_.mass_flow = cycle_.mass_flow_min_load = us::pounds_per_minute.to_si(output_.suction_flow);
  cycle_.suction_temperature = us::fahrenheit.to_si(output_.suction_temperature);
  cycle_.suction_pressure = us::psi.to_si(output_.suction_pressure);
  cycle_.discharge_temperature = us::fahrenheit.to_si(output_.discharge_temperature);
  cycle_.discharge_pressure = us::psi.to_si(output_.discharge_pressure);
  cycle_.discharge_volume = us::cubic_feet_per_pound.to_si(output_.discharge_volume);
  cycle_.swept_volume_flow =
      model_.swept_volume * stage_.shaft_speed * stage_.number_of_compressors * stage_.load / 100;
  cycle_.refrigerating_effect = state_.refrigerating_effect;
}

void PackageCall::store_side_port() {
  const bool economizes = kesto::last_rating().economizer.fitted;
  stage_.economizer_temperature = economizes ? us::fahrenheit.to_si(output_.economizer_temperature) : 0;
  stage_.economizer_liquid_temperature = economizes ? stage_.economizer_temperature + stage_.economizer_approach : 0;
  stage_.economizer_port_flow = stage_.economizer_port_flow_min_load = us::pounds_per_minute.to_si(output_.flash_gas);
  // The side load's flow is what remains of the total: 120 less 5 injected, 15 of flash gas and 80
  // of suction leaves 20. Without side capacity the next line puts 0, so that no rounding
  // remainder shows up as a flow.
  const Real side_flow = output_.total_flow - output_.injection_flow - output_.flash_gas - output_.suction_flow;
  stage_.side_load_flow = output_.side_capacity > 0 ? us::pounds_per_minute.to_si(side_flow) : 0;
  stage_.economizer_capacity = 0;
  stage_.economizer_cop_factor = 1;
  if (!without_economizer_) return;
  const Real capacity = us::tons.to_si(without_economizer_->capacity);
  const Real power = us::horsepower.to_si(without_economizer_->power);
  const Real cop = power > 0.1f ? capacity / power : 1;
  // The gain is the final capacity less that of the rating without economizer. It needs
  // cooling_capacity and cop from store_results, which therefore runs first.
  stage_.economizer_capacity = stage_.cooling_capacity - capacity;
  if (cop > 0.01f) stage_.economizer_cop_factor = stage_.cop / cop;
}

/// The minimum load is not rated: the oil cooler is chosen for that of the load in hand, with a margin for the
/// refrigerants other than ammonia.
void PackageCall::store_minimum_load() {
  stage_.minimum_load = lowest_load;
  stage_.oil_cooler_capacity_min_load = stage_.oil_cooler_capacity * (ammonia_ ? 1 : 1.03f);
  // For another refrigerant than ammonia, a cooler capacity of 20 becomes 20.6 and the share 1.03;
  // with oil at 50 °C and discharge at 80 °C this gives 80.9 °C. The floor of 1 avoids a division
  // by zero.
  const Real share = stage_.oil_cooler_capacity_min_load / std::max(stage_.oil_cooler_capacity, 1.0f);
  cycle_.discharge_temperature_min_load =
      stage_.oil_inlet_temperature + (cycle_.discharge_temperature - stage_.oil_inlet_temperature) * share;
}

Status PackageCall::rate() {
  if (!find_states()) return not_rated;
  if (model_.family < 0) {
    raise_error(StageError::compressor_unknown);
    return unknown_model;
  }
  if (!describe_oil() || !describe_conditions() || !describe_side_port()) return not_rated;
  if (!rate_package(input_, output_)) return not_rated;
  const Int code = stage_.compressor_type_code;
  // The two types named here keep the result of the first rating, without valve drops and without
  // a comparison rating.
  if (code != type::klr_24 && code != type::klm_100 && !rate_with_valves()) return not_rated;
  store_results();
  store_side_port();
  records::stage_messages.raise_if(low_feed_pressure_, records::message::stage::injection_feed_too_low);
  if (compressor_.gets_oil_cooler()) store_minimum_load();
  return 0;
}

/// What the program's answer would have told besides.
void store_inner_results(records::Stage which, records::StageRecord& stage, records::StageCycleRecord& cycle) {
  const kesto::PackageRecord& package = kesto::last_rating().package;
  const kesto::CompressorRatingRecord& rated = package.compressor;
  const auto& state = records::cycle_state.value;
  stage.maximum_speed = screw::kesto_maximum_speed;
  // Replaces the fixed 10 % that store_minimum_load may have put here with the rating's own
  // fraction in percent.
  stage.minimum_load = Real(100 * rated.geometry.minimum_load);
  stage.fixed_volume_ratio = Real(rated.volume_ratio);
  cycle.total_flow = cycle.mass_flow + stage.economizer_port_flow + stage.side_load_flow;
  cycle.suction_enthalpy = state.suction_enthalpy;
  // Only the rise from suction to discharge is taken from the rating and added to the suction
  // enthalpy of the cycle state, so a different zero point of the two enthalpy scales cancels out.
  cycle.discharge_enthalpy = state.suction_enthalpy + us::btu_per_pound.to_si(rated.discharge.h - rated.suction.h);
  cycle.pressure_ratio = Real(rated.pressure_ratio);
  // The swept volume flow already contains the number of compressors, so the mass flow is
  // multiplied by it as well. The floor prevents a division by zero.
  cycle.volumetric_efficiency =
      cycle.suction_volume * cycle.mass_flow * stage.number_of_compressors / std::max(cycle.swept_volume_flow, 1e-6f);
  cycle.isentropic_efficiency =
      (state.isentropic_enthalpy - state.suction_enthalpy) * cycle.mass_flow / std::max(stage.shaft_power, 1.0f);
  auto& injection = records::unit_results.rating_result[which];
  injection.injection_port = rated.injection_port == kesto::InjectionPort::port_8 ? 2 : 1;
  injection.injection_flow = us::pounds_per_minute.to_si(package.injection_flow);
  injection.valve_pressure_drop = us::psi.to_si(package.liquid.p - rated.injection_port_pressure);
}

}  // namespace

void rate_stage_as_package(records::Stage which, const records::CompressorDefinition& compressor,
                           records::StageRecord& stage, records::StageCycleRecord& cycle, Status& status) {
  // Set for the whole program and not set back here.
  kestofluids::messages_on = false;
  status = PackageCall(which, compressor, stage, cycle).rate();
}

Status rate_second_brand_as_package(records::Stage which, const records::CompressorDefinition& compressor,
                                    records::StageRecord& stage, records::StageCycleRecord& cycle,
                                    const records::StageAuxRecord&) {
  const Int code = stage.compressor_type_code;
  if (code != type::klr_24 && code != type::klm_100 && code != type::nr1_283 && code != type::nrv_355)
    return screw::second_brand::program_missing;
  // With a reference refrigerant the driver adds the side port itself.
  const records::StageRecord given = stage;
  const bool bare = stage.efficiency_reference_level > 0;
  if (bare) {
    stage.economizer_mode = records::economizer::none;
    stage.side_load_capacity = 0;
  }
  // The rating fills this only for a compressor that gets an oil cooler; the zero keeps a value
  // from an earlier rating from staying behind.
  stage.oil_cooler_capacity_min_load = 0;
  Status status = 0;
  rate_stage_as_package(which, compressor, stage, cycle, status);
  // Done before the status is checked, so the caller gets its side port data back after a failure
  // too. The approach is included because describe_side_port clears it when the economizer is not
  // a closed one.
  if (bare) {
    stage.economizer_mode = given.economizer_mode;
    stage.economizer_approach = given.economizer_approach;
    stage.side_load_capacity = given.side_load_capacity;
  }
  // Both failure codes of the rating become one here, since the message has already been raised.
  // The inner results are skipped, as they would be read from a rating that does not belong to
  // this stage.
  if (status != 0) return screw::second_brand::error_raised;
  store_inner_results(which, stage, cycle);
  return 0;
}

}  // namespace enginelib
