/*
 * Carries a host's flat input into a system record, rates it, and copies the result out. Ratings
 * share one file-wide record: it is reset and filled from the input, checked for unusable numbers,
 * rated as a single-stage system against the catalogue tables, and read back only on success. So
 * two ratings must not run at the same time. The variant for any feed takes the same path a second
 * time, without a required pressure difference, if the first try fails.
 */
#include "kesto/package_link.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "kesto/diagnostics.h"
#include "kesto/single_stage_system.h"
#include "kesto/us_units.h"
#include "kestofluids/message_box.h"

namespace kesto {
namespace {

/// Nothing in it bears on the next rating but the pump option, for a host that names none.
SystemRatingRecord working_record;

void copy_package(const PackageRatingInput& input, PackageRecord& package) {
  package.refrigerant = input.refrigerant;
  package.oil = input.oil;
  package.family = input.family;
  package.model = input.model;
  package.load = input.load;
  package.drive_speed = input.drive_speed;
  package.oil_cooling = input.oil_cooling;
  // A number outside 0 to 4 leaves the option that CopyRatingInput has put back from the last
  // rating.
  if (input.pump_option >= PumpOption::none && input.pump_option <= PumpOption::prelube_and_cycling)
    package.pump.option = input.pump_option;
  package.bearing_oil_temperature = input.bearing_oil_temperature;
  package.main_oil_temperature = input.main_oil_temperature;
  package.port_choice = input.port_choice;
  package.injection_differential = input.injection_differential;
  package.injection_target = input.injection_target;
  if (input.port_choice == PortChoice::given) package.compressor.injection_port = input.injection_port;
  package.compressor.volume_ratio_given = input.volume_ratio_given;
  // A ratio that is not marked as given stays out of the record, so has_numbers does not refuse a
  // rating because of it.
  if (input.volume_ratio_given) package.compressor.given_volume_ratio = input.volume_ratio;
}

void copy_economizer(const PackageRatingInput& input, Economizer& economizer) {
  economizer.fitted = true;
  economizer.kind = input.economizer_kind;
  // A flash economizer keeps the leaving difference of a fresh record, whatever the host sends.
  if (input.economizer_kind != EconomizerKind::flash)
    economizer.leaving_difference = input.economizer_leaving_difference;
  economizer.superheat = input.economizer_superheat;
  economizer.line_superheat = input.economizer_line_superheat;
  economizer.line_drop = input.economizer_line_drop;
  economizer.pressure_fixed = input.economizer_pressure_fixed;
  if (input.economizer_pressure_fixed) economizer.fixed_pressure = input.economizer_pressure;
}

void copy_side_load(const PackageRatingInput& input, Evaporator& side) {
  side.capacity = input.side_capacity;
  side.temperature = input.side_temperature;
  side.superheat = input.side_superheat;
  side.line_superheat = input.side_line_superheat;
  side.line_drop = input.side_line_drop;
}

void CopyRatingInput(const PackageRatingInput& input, SystemRatingRecord& system) {
  // Taken out before the reset and put back before copy_package, which writes the option only when
  // the input names one. The reset clears the rest, so an economizer or side load that is now
  // switched off keeps nothing of the last rating.
  const PumpOption last_pump_option = system.package.pump.option;
  system = {};
  system.package.pump.option = last_pump_option;
  system.refrigerant = input.refrigerant;
  system.evaporator.temperature = input.evaporating_temperature;
  system.evaporator.superheat = input.superheat;
  system.evaporator.line_superheat = input.suction_line_superheat;
  system.evaporator.line_drop = input.suction_line_drop;
  system.condenser.temperature = input.condensing_temperature;
  system.condenser.subcooling = input.subcooling;
  system.condenser.line_cooling = input.discharge_line_cooling;
  system.condenser.line_drop = input.discharge_line_drop;
  copy_package(input, system.package);
  if (input.economizer) copy_economizer(input, system.economizer);
  if (input.side_load) copy_side_load(input, system.side_load);
}

/// What goes into a refrigerant state is refused there; these would pass unseen.
bool has_numbers(const SystemRatingRecord& system) {
  const PackageRecord& package = system.package;
  // With liquid injection the target is checked in place of the two oil temperatures, and
  // otherwise it is the target that goes unchecked.
  const bool injects = package.oil_cooling == OilCooling::liquid_injection;
  const double values[] = {package.load,
                           package.drive_speed,
                           package.compressor.given_volume_ratio,
                           injects ? package.injection_target : package.main_oil_temperature,
                           injects ? package.injection_target : package.bearing_oil_temperature,
                           system.condenser.line_drop,
                           system.side_load.capacity};
  return std::ranges::all_of(values, [](double value) { return std::isfinite(value); });
}

Status RefrigerationSystemRate(SystemRatingRecord& system) {
  // The order matters: a NaN drive speed is not `<= 0`, so only the test for numbers catches it.
  const char* refusal = !has_numbers(system)              ? "An input value is not a number."
                        : system.package.drive_speed <= 0 ? "The drive speed is not above zero."
                                                          : nullptr;
  if (!refusal) return rate_single_stage(catalogue_tables(), system);
  show_message("Error in RefrigerationSystemRate", refusal);
  return rating_status::failed;
}

/// %, against the liquid as the condenser gives it.
double capacity_gain(const SystemRatingRecord& system) {
  const double outlet = system.evaporator.outlet.h;
  // With an outlet at 620, condenser liquid at 120 and an inlet at 95, 525 / 500 - 1 gives a gain
  // of 5 %.
  return ((outlet - system.evaporator.inlet.h) / (outlet - system.condenser.liquid.h) - 1) * 100;
}

/// %: the flash gas's part of the side gas power, against the power of the suction gas.
double economizer_power_share(const SystemRatingRecord& system) {
  const CompressorRatingRecord& c = system.package.compressor;
  // A side gas power of 20 in a total of 220 is 10 % of the other 200; with flash gas of 30 in a
  // side flow of 40 the share is 7.5 %. The floor of 0.01 keeps a rating without side flow from
  // dividing by zero.
  return c.side_gas_power / (c.power - c.side_gas_power) * 100 * system.economizer.flash_gas /
         std::max(system.package.side_flow_taken, 0.01);
}

void CopyRatingOutput(PackageRatingOutput& output, const SystemRatingRecord& system) {
  const PackageRecord& package = system.package;
  const CompressorRatingRecord& c = package.compressor;
  // The discharge gas may be superheated, so its saturation temperature comes from a second state
  // that is given only the pressure.
  State dew{.p = c.discharge.p};
  kestofluids::complete_state(c.refrigerant, kestofluids::Given::dew_p, dew);
  // Assigns the whole output at once, so nothing of an earlier rating stays in it. The oil density
  // comes from the lookup that leaves out the viscosity, and goes from lb/gal to lbm/ft³.
  output = {.page_name = "",
            .capacity = Real(system.evaporator.capacity),
            .side_capacity = Real(system.side_load.capacity),
            .power = Real(c.power),
            .condenser_heat = Real(system.condenser.heat),
            .suction_flow = Real(c.suction_flow),
            .total_flow = Real(c.total_flow),
            .injection_flow = Real(package.injection_flow),
            .suction_temperature = Real(c.suction.t),
            .suction_pressure = Real(c.suction.p),
            .discharge_pressure = Real(c.discharge.p),
            .pressure_ratio = Real(c.pressure_ratio),
            .discharge_temperature = Real(c.discharge.t),
            .discharge_saturation_temperature = Real(dew.t),
            .discharge_volume = Real(c.discharge.v),
            .oil_density = Real(caloric_oil_properties(package.oil, c.discharge.t).density * gallons_per_ft3),
            .oil_flow = Real(c.oil_volume_flow),
            .liquid_pressure = Real(system.condenser.liquid.p),
            .injection_port_pressure = Real(c.injection_port_pressure),
            .injection_port = c.injection_port,
            .bearing_oil_load = Real(package.bearing_oil_load),
            .main_oil_load = Real(package.main_oil_load),
            .oil_cooling_load = Real(package.oil_cooling_load),
            .liquid_temperature = Real(system.liquid_temperature),
            .economizer_temperature = Real(system.economizer.dew.t),
            .side_line_drop = Real(c.side_line_drop),
            .flash_gas = Real(system.economizer.flash_gas),
            .economizer_capacity_gain = Real(capacity_gain(system)),
            .economizer_power_share = Real(economizer_power_share(system)),
            .minimum_load = Real(c.geometry.minimum_load)};
}

}  // namespace

Status rate_package(const PackageRatingInput& input, PackageRatingOutput& output) {
  CopyRatingInput(input, working_record);
  if (const Status status = RefrigerationSystemRate(working_record)) return status;
  CopyRatingOutput(output, working_record);
  return 0;
}

Status rate_package_with_any_feed(PackageRatingInput input, PackageRatingOutput& output, bool& low_feed_pressure) {
  low_feed_pressure = false;
  // Only liquid injection with a required difference has something to relax; anything else is
  // rated once, with its boxes.
  if (input.oil_cooling != OilCooling::liquid_injection || input.injection_differential == InjectionDifferential::none)
    return rate_package(input, output);
  // What fails here is no failure yet.
  const auto boxes = std::exchange(kestofluids::message_box, [](std::string_view, std::string_view) {});
  const Status status = rate_package(input, output);
  // Put back before the second try, so that its failures show. The first try may have failed for a
  // reason other than the port; if the second fails too, the caller gets the status of the second.
  kestofluids::message_box = boxes;
  if (status == 0) return 0;
  input.injection_differential = InjectionDifferential::none;
  if (const Status any_feed_status = rate_package(input, output)) return any_feed_status;
  // Reached only when the first try failed and the second passed, so true means that liquid flows
  // without the required difference.
  low_feed_pressure = output.injection_flow > 0;
  return 0;
}

// A reference to the shared record, not a copy: the next rating overwrites what the caller sees
// through it.
const SystemRatingRecord& last_rating() {
  return working_record;
}

}  // namespace kesto
