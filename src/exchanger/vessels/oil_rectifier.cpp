/*
 * Turns oil content, evaporator capacity and cycle enthalpies into a heat load, then into the
 * kelvins that the heating liquid loses, and leaves both in the shared rectifier record.
 */
#include "exchanger/vessels/oil_rectifier.h"

#include "records/exchanger_data.h"
#include "refrig/properties/liquid.h"

namespace exchanger {

Real find_oil_rectifier_load(const RectifierDuty& duty, const records::CycleValues& states, Status& status) {
  auto& record = records::exchanger_data.rectifier;
  status = 1;
  if (duty.refrigerant < 1 || !(duty.capacity > 0)) return 0;
  // Set ahead of the checks, so that each failure from here on returns with 2, also the late one
  // of the heat capacity.
  status = 2;
  const double difference = double(states.evaporating_vapour_enthalpy) - states.liquid_enthalpy;
  if (!(duty.oil_content > 0 && duty.oil_content <= 1e6f)) return 0;
  if (!(duty.oil_concentration > 0 && duty.oil_concentration <= 100)) return 0;
  if (!(states.evaporating_vapour_enthalpy > 0) || !(states.liquid_enthalpy > 0) || !(states.latent_heat > 0) ||
      !(difference > 0))
    return 0;

  const double load =
      duty.oil_content * 1e-6 * 1.66 / duty.oil_concentration * states.latent_heat / difference * duty.capacity;
  record.heat_load = Real(load);
  record.refrigerant_flow = Real(duty.capacity / difference);
  record.temperature_kind_0 = record.temperature_kind_1 = duty.liquid_temperature;
  Status finding, member;
  const Real heat_capacity = refrig::liquid_heat_capacity(duty.refrigerant, duty.liquid_temperature, finding, member);
  if (finding != 0 || !(heat_capacity > 0)) return record.heat_load;
  status = 0;
  // Flow times heat capacity is the heat per kelvin: 10 kW with 1.25 kJ/(kg K) and 2 kg/s give 4
  // K. The record's kind decides which field gets it; the other becomes 0.
  const Real cooled = Real(load / (double(heat_capacity) * record.refrigerant_flow));
  record.liquid_temperature_drop = record.kind == 0 ? cooled : 0;
  record.subcooling_gain = record.kind == 0 ? 0 : cooled;
  return record.heat_load;
}

}  // namespace exchanger
