/*
 * Rates one compressor in a chain of steps that read and write the same record, so their order
 * matters. Table data and speeds come first, then suction gas and volume ratio, oil, efficiencies,
 * flows and power, and last the discharge state. The suction flow is the swept flow times the
 * volumetric efficiency, less the room of the suction oil, and the power follows from it. Injected
 * liquid is corrected for by a factor that depends on the very flow it changes, so the two are
 * iterated.
 */
#include "kesto/compressor_rating.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "kesto/compressor_power.h"
#include "kesto/diagnostics.h"
#include "kesto/discharge_state.h"
#include "kesto/efficiency_corrections.h"
#include "kesto/efficiency_model.h"
#include "kesto/oil_streams.h"
#include "kesto/rating_progress.h"
#include "kesto/rating_states.h"
#include "kesto/side_port.h"
#include "kesto/thread_states.h"
#include "kesto/us_units.h"

namespace kesto {
namespace {

constexpr std::string_view title = "Error in ScrewCompRate_Ref";

void look_up_bearings(const PackageTables& tables, CompressorRatingRecord& c) {
  using namespace bearing;
  const auto look_up = [&](std::initializer_list<std::size_t> places, double speed, bool fitted) {
    for (const std::size_t place : places) {
      // Drive bearings that are not fitted are not looked up, yet they still get their speed.
      if (fitted) GetBearingInfo(tables, c.bearings[place]);
      c.bearings[place].speed = speed;
    }
  };
  look_up({male_inlet, male_outlet, male_thrust, male_counter_thrust}, c.male_speed, true);
  look_up({female_inlet, female_outlet, female_thrust, female_counter_thrust}, c.female_speed, true);
  look_up({drive_inlet, drive_outlet, drive_thrust, drive_counter_thrust}, c.drive_speed,
          c.geometry.has_drive_bearings);
}

void look_up_machine(const PackageTables& tables, CompressorRatingRecord& c) {
  GetCompGeom(tables, c);
  GetGearInfo(tables, c.gear);
  GetOrificeSize(tables, c);
  c.male_speed = c.drive_speed * c.gear.ratio;
  // Needs the gear ratio and the lobes from the calls above. The speed comes first, so the
  // division is not one of integers: 3550 rpm with 4 and 6 lobes gives 2367 rpm.
  c.female_speed = c.male_speed * c.geometry.male_lobes / c.geometry.female_lobes;
  GetShaftInfo(tables, c.geometry.name, c.shaft);
  look_up_bearings(tables, c);
}

Status choose_volume_ratio(CompressorRatingRecord& c) {
  kestofluids::VapourProperties gas;
  if (const Status status = find_gas_properties(c.refrigerant, c.suction, gas)) return status;
  const double k = c.isentropic_exponent = gas.cp_cv;
  c.pressure_ratio = c.discharge.p / c.suction.p;
  // The ideal value, which serves to select the volume ratio: 200 psia over 40 psia is 5, and with
  // k = 1.25 that gives 5^0.8 = 3.62. The end of the rating replaces it by one made from the real
  // flows.
  c.required_volume_ratio = std::pow(c.pressure_ratio, 1 / k);
  c.volume_ratio = c.volume_ratio_given ? c.given_volume_ratio : SelectVolumeRatio(c.geometry, c.required_volume_ratio);
  c.data_volume_ratio = DataVolumeRatio(c.geometry.kind, c.pressure_ratio, k);
  return 0;
}

void put(CompressorRatingRecord& c, double Efficiency::*field, EfficiencyPair pair) {
  c.volumetric.*field = pair.volumetric;
  c.adiabatic.*field = pair.adiabatic;
}

void apply_part_load(CompressorRatingRecord& c) {
  EfficiencyPair factors;
  if (c.load < 100) {
    // A continuous control can't go below its minimum: with a minimum of 0.1, a wanted 5 % becomes
    // 10 %.
    if (c.geometry.kind == CompressorKind::continuous) c.load = std::max(c.load, 100 * c.geometry.minimum_load);
    part_load_factors(c.geometry.kind, c.pressure_ratio, c.load, factors);
    // The load comes back as what the factors stand for, so a volumetric factor of 0.52 leaves 52
    // %.
    c.load = 100 * factors.volumetric;
  }
  put(c, &Efficiency::part_load, factors);
}

Status find_efficiencies(CompressorRatingRecord& c) {
  const EfficiencyQuestion question{.refrigerant = c.refrigerant,
                                    .model_number = c.geometry.model_number,
                                    .rotor_diameter = c.geometry.rotor_diameter,
                                    .kind = c.geometry.kind,
                                    .male_speed = c.male_speed,
                                    .discharge_pressure = c.discharge.p,
                                    .pressure_ratio = c.pressure_ratio,
                                    .announce_substitute = !c.substitute_data_announced};
  ScrewEfficiencies full_load;
  if (screw_efficiencies(question, full_load) != 0) {
    show_message(title, "Error occurred in the efficiency DLL! Values are not valid! ");
    return rating_status::efficiency_failed;
  }
  c.substitute_data_announced = true;
  put(c, &Efficiency::data, full_load.data);
  put(c, &Efficiency::tip_speed, full_load.tip_speed);
  put(c, &Efficiency::at_speed, full_load.at_speed);
  apply_part_load(c);
  EfficiencyPair factors;
  volume_ratio_factors(c.discharge.p, c.suction.p, c.data_volume_ratio, c.volume_ratio, c.isentropic_exponent, factors);
  put(c, &Efficiency::volume_ratio, factors);
  // Put back to its default because the first suction flow is found before any correction, and a
  // record that is rated again still holds the last one.
  put(c, &Efficiency::liquid_injection, {});
  return 0;
}

void find_suction_flow(CompressorRatingRecord& c) {
  for (Efficiency* e : {&c.volumetric, &c.adiabatic}) e->value = e->at_speed * e->part_load * e->volume_ratio;
  c.volumetric.value *= c.volumetric.liquid_injection;  // the adiabatic factor of the liquid enters the power instead
  // Falls to zero or below when the suction oil needs more room than the gas has;
  // `find_flows_and_power` then refuses the result.
  c.suction_volume_flow = c.volumetric.value * c.swept_flow() - c.suction_oil.volume_flow / gallons_per_ft3;
  c.suction_flow = c.suction_volume_flow / c.suction.v;
}

/// Injected liquid takes the place of suction gas, and costs the power of that gas.
void find_power(CompressorRatingRecord& c) {
  // With factors of 0.95 and 0.931 the efficiency is 0.98. A suction flow of 95 lbm/min counts as
  // 100, and its power is divided by 0.98, which together equals dividing by 0.931. The side gas
  // gets the 0.98 alone.
  const double displaced = c.volumetric.liquid_injection, efficiency = c.adiabatic.liquid_injection / displaced;
  const GasPowers powers =
      CalcCompPower(c, c.suction_flow / displaced, SuctionGasModel::raised_entropy, SideGasModel::throttled);
  c.suction_gas_power = powers.suction / efficiency;
  c.side_gas_power = powers.side / efficiency;
  c.power = c.suction_gas_power + c.side_gas_power;
}

Status meter_main_oil(CompressorRatingRecord& c) {
  if (c.oil_flow_type == OilFlowType::given) return 0;
  if (c.oil_flow_type != OilFlowType::by_orifice) {
    show_message(title, "Unknown oil flow calculation type!");
    return rating_status::unknown_oil_flow_type;
  }
  // A thread without room for its gas takes no more oil.
  const State full{.p = c.main_oil.supply_pressure};
  c.oil_port_no_flow = NoFlowPortState(c, c.geometry.ports.oil, /*with_main_oil=*/false).value_or(full);
  OilOrificeFlow(c);
  // The earlier sum held the estimate of the main oil, and `RequiredVolumeRatio` reads the sum
  // later.
  sum_oil_flows(c);
  return 0;
}

void correct_for_injection(CompressorRatingRecord& c) {
  // A port that is none gives 0; the pressure that the record already holds then stays in use.
  if (const double pressure = port_pressure(c, c.injection_port, c.isentropic_exponent); pressure > 0)
    c.injection_port_pressure = pressure;
  else
    show_message("Warning in ScrewCompRate_Ref", "Unknown liquid injection port!");
  c.injection_pressure_difference = c.liquid.p - c.injection_port_pressure;
  // At low load there is more liquid than gas, which the correction's straight line would turn into no flow at all.
  put(c, &Efficiency::liquid_injection,
      liquid_injection_factors({.kind = c.geometry.kind,
                                .arrangement = c.arrangement,
                                .suction_flow = c.suction_flow,
                                .injection_flow = std::min(c.injection_flow, c.suction_flow),
                                .discharge_pressure = c.discharge.p,
                                .port_pressure = c.injection_port_pressure,
                                .port = c.injection_port}));
}

/// Injected liquid displaces gas by its share of the flow, which that changes. Side gas and power have no part in it.
Status settle_suction_flow(CompressorRatingRecord& c) {
  find_suction_flow(c);
  // A flow that is not positive can't be corrected; it is no success, as the caller tests it
  // again.
  if (c.oil_cooling != OilCooling::liquid_injection || c.suction_flow <= 0) return 0;
  for (int pass = 1; pass <= 50; ++pass) {
    const double last = c.suction_flow;
    correct_for_injection(c);
    // Builds the flow anew from the efficiencies, so the corrections of the passes replace each
    // other and don't pile up. A step from 100 to 99.95 lbm/min is within the 0.1 % that ends the
    // loop.
    find_suction_flow(c);
    if (std::abs(c.suction_flow - last) <= 0.001 * last) return 0;
  }
  show_message(title, "Iterations exceed 50!  Values are not valid!");
  return rating_status::compressor_not_settled;
}

Status find_flows_and_power(CompressorRatingRecord& c) {
  if (const Status status = settle_suction_flow(c)) return status;
  if (CalcSideFlow(c) != 0) return rating_status::compressor_not_settled;
  c.total_flow = c.suction_flow + c.side_flow + c.injection_flow;
  find_power(c);
  // Written as a negated "greater than" so that a power that is no number, left by an enthalpy
  // that was not found, fails too.
  if (!(c.suction_flow > 0 && c.power > 0)) {
    show_message("ScrewCompRate_Ref", "mass flow or power is still zero at end of calculations");
    return rating_status::compressor_not_settled;
  }
  return c.oil_cooling == OilCooling::liquid_injection ? 0 : meter_main_oil(c);
}

// Volume drawn in over volume sent out, oil included: 500 ft³/min at 0.9 is 450, and 110 of gas
// with about 75 gpm of oil, which is 10 ft³/min, makes 120, so the ratio is 3.75.
double RequiredVolumeRatio(const CompressorRatingRecord& c) {
  return c.swept_flow() * c.volumetric.value / (c.discharge_volume_flow + c.oil_volume_flow / gallons_per_ft3);
}

}  // namespace

double port_pressure(const CompressorRatingRecord& c, InjectionPort port, double k) {
  const PortRatios& ratios = c.geometry.ports;
  const double ratio = port == InjectionPort::port_1   ? ratios.port_1
                       : port == InjectionPort::port_2 ? ratios.port_2
                       : port == InjectionPort::port_4 ? ratios.port_4
                       : port == InjectionPort::port_8 ? ratios.port_8
                                                       : 0;
  // At 40 psia suction, a ratio of 1.5 and k = 1.3 the thread holds 40 * 1.694 = 67.8 psia. The
  // ratio 0 of an unknown port makes the pressure 0.
  return c.suction.p * std::pow(ratio, k);
}

Status ScrewCompRate_Ref(const PackageTables& tables, CompressorRatingRecord& c) {
  // Cleared first, so that a rating that stops early or is cancelled doesn't show the flow and
  // power of the one before. The load is not restored: a second rating starts from the one that
  // came back.
  c.suction_flow = c.total_flow = c.power = c.suction_gas_power = c.side_gas_power = 0;
  look_up_machine(tables, c);
  if (const Status status =
          find_state(c.refrigerant, Given::gas_tp, c.suction, {title, "FluidDynProp (SHgivenTP) returned error #"}))
    return status;
  if (const Status status = choose_volume_ratio(c)) return status;

  find_oil_properties(c);
  if (c.oil_flow_type == OilFlowType::by_orifice) estimate_oil_flows(c);
  sum_oil_flows(c);

  if (const Status status = find_efficiencies(c)) return status;
  c.isentropic_discharge = {.p = c.discharge.p, .s = c.suction.s};
  if (const Status status = find_isentropic_state(c.refrigerant, c.isentropic_discharge,
                                                  {title, "FluidDynProp (SHgivenPS) returned error #"}))
    return status;
  if (const Status status = check_for_cancel()) return status;
  if (const Status status = find_flows_and_power(c)) return status;

  CalcInternalDiscState(c);  // no result rests on it
  if (const Status status = CalcDischargeState(c)) return status;
  c.discharge_volume_flow = c.total_flow * c.discharge.v;
  c.required_volume_ratio = RequiredVolumeRatio(c);
  // One hp is 550 ft lbf/s, and 30/π turns rpm into radians per second: 100 hp at 3550 rpm gives
  // 148 ft lbf.
  c.torque = c.power * 550 * 30 / (c.drive_speed * std::numbers::pi);
  // From mm and rpm to ft/s: a rotor of 204 mm at 3550 rpm runs at 124 ft/s.
  c.tip_speed = c.geometry.rotor_diameter * c.male_speed * 0.0001717823;
  return 0;
}

}  // namespace kesto
