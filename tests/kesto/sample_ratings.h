/*
 * Builds the inputs that the tests start from. chiller() fills the basic fields; cold_store() and
 * injected() start from it and replace what differs, so a change there reaches both. The with_
 * functions and changed() take a copy and return it, which lets calls be nested.
 */
#pragma once
#include "kesto/package_link.h"
#include "kestofluids/refrigerant_index.h"
#include "tests/kestofluids/boxes.h"

namespace kesto::test {

using ::test::Boxes;

/// NRV 193L on ammonia at -10/35 °C.
inline PackageRatingInput chiller() {
  PackageRatingInput input;
  input.refrigerant = kestofluids::refrigerant::r717;
  input.oil = 3;
  input.model = 3;
  input.load = 100;
  input.drive_speed = 2950;
  input.pump_option = PumpOption::cycling;
  input.bearing_oil_temperature = input.main_oil_temperature = 122;
  input.evaporating_temperature = 14;
  input.superheat = 9;
  input.condensing_temperature = 95;
  // 3.6 °F are 2 K, as the superheat of 9 °F is 5 K.
  input.subcooling = 3.6f;
  input.injection_target = 180;
  return input;
}

/// NRV 233S on ammonia at -30/35 °C, with line losses and a water-cooled oil cooler.
inline PackageRatingInput cold_store() {
  PackageRatingInput input = chiller();
  input.model = 4;
  input.oil_cooling = OilCooling::water;
  input.evaporating_temperature = -22;
  input.suction_line_drop = 0.5f;
  // Heat picked up here is neither capacity nor power, so a heat balance has to count it
  // separately.
  input.suction_line_superheat = 3.6f;
  input.discharge_line_drop = 2;
  return input;
}

/// NRV 151L on R22 at -20/45 °C, cooled by liquid injection.
inline PackageRatingInput injected() {
  PackageRatingInput input = chiller();
  input.refrigerant = kestofluids::refrigerant::r22;
  input.oil = 2;
  input.family = 4;
  input.model = 8;
  input.oil_cooling = OilCooling::liquid_injection;
  input.evaporating_temperature = -4;
  input.condensing_temperature = 113;
  input.injection_target = 160;
  return input;
}

inline PackageRatingInput with_economizer(PackageRatingInput input) {
  input.economizer = true;
  input.economizer_kind = EconomizerKind::closed;
  input.economizer_leaving_difference = 9;
  input.economizer_superheat = 0.1f;
  input.economizer_line_superheat = 1.8f;
  input.economizer_line_drop = 1.5f;
  return input;
}

// By default 10 tons at 23 °F, which lies between the evaporating and condensing temperatures of
// cold_store(), -22 and 95 °F.
inline PackageRatingInput with_side_load(PackageRatingInput input, Real capacity = 10, Real temperature = 23) {
  input.side_load = true;
  input.side_capacity = capacity;
  input.side_temperature = temperature;
  input.side_superheat = 2;
  input.side_line_superheat = 3.6f;
  input.side_line_drop = 1;
  return input;
}

/// `input` after `change`.
inline PackageRatingInput changed(PackageRatingInput input, void (*change)(PackageRatingInput&)) {
  // Works on the copy. A plain function pointer takes only lambdas without a capture.
  change(input);
  return input;
}

}  // namespace kesto::test
