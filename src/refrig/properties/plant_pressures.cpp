/*
 * Sets up the media of a plant and converts between temperatures, pressures and line losses.
 * Answers for blends depend on the current medium slot and its `bubble_side`, so the line and
 * cycle calculations choose the dew side for the low pressure and the bubble side for the high
 * one. The flag is not put back afterwards. Slots have to be set up before anything is asked about
 * a code that lives in one.
 */
#include "refrig/properties/plant_pressures.h"

#include "base/quantity_units.h"
#include "base/text.h"
#include "records/component_definitions.h"
#include "records/medium_codes.h"
#include "records/refrigerant_selection.h"
#include "records/slot_scope.h"
#include "records/stage_data.h"
#include "records/unit_equipment.h"
#include "records/unit_results.h"
#include "refrig/common/family_patterns.h"
#include "refrig/common/fluid_slots.h"
#include "refrig/common/property_models.h"
#include "refrig/properties/saturation.h"

namespace refrig {
namespace {

constexpr int coolant_side = 1;

namespace medium = records::medium;

/// A secondary medium that may be a refrigerant, and the exchanger that it flows through.
struct SecondaryMedium {
  Int slot;
  const records::ExchangerEntry& exchanger;
  Int medium;
  bool may_condense;  // a refrigerant under its own code in a cascade
};

/// The code of the refrigerant to set up, or 0 for any other medium.
Int refrigerant_of(const SecondaryMedium& one) {
  if (one.exchanger.type_code.blank()) return 0;
  // These codes are refrigerant codes shifted by `secondary_offset`; subtracting it gives the code
  // that `set_up_fluid` takes. They count in every exchanger, cascade or not.
  if (medium::is_known_by_pressure(one.medium)) return one.medium - medium::secondary_offset;
  const bool in_cascade = one.may_condense && one.exchanger.route == records::Route::cascade;
  // Under its own code a refrigerant counts only in an exchanger marked `may_condense` on a
  // cascade route, and only if it needs a slot. Formula codes give 0, as they need no set-up.
  return in_cascade && medium::uses_slot(one.medium) && one.medium <= medium::last_refrigerant ? one.medium : 0;
}

/// Saturation temperature on one side of the line. The flag stays on that side.
Real temperature_on(bool bubble_side, Int medium, Real pressure, Status& status) {
  Status reason = 0;
  current_slot().bubble_side = bubble_side;
  return saturation_temperature(medium, pressure, status, reason);
}

}  // namespace

void set_up_plant_media(Status& status) {
  const auto& exchanger = records::component_definitions.exchanger;
  const auto& duty = records::stage_data.duty;
  const SecondaryMedium media[] = {
      {3, exchanger.evaporator, records::unit_equipment.evaporator.medium, true},    // evaporator
      {4, exchanger.condenser, records::unit_equipment.condenser.medium, true},      // condenser
      {5, exchanger.subcooler, duty.subcooler.medium[coolant_side], false},          // subcooler
      {6, exchanger.desuperheater, duty.desuperheater.medium[coolant_side], false},  // desuperheater
  };
  constexpr Int plant_slot = 1;
  // The slot has to be chosen first, because the set-up works on the current slot.
  const auto set_up = [&status](Int slot, Int medium) {
    records::medium_slots.current_slot = slot;
    set_up_fluid(medium, status);
  };
  set_up(plant_slot, records::refrigerant_selection.code);
  for (const SecondaryMedium& one : media) {
    const Int refrigerant = refrigerant_of(one);
    // After a failure the remaining media are skipped, but the function still runs to its end, so
    // the plant slot is current again either way.
    if (status == 0 && refrigerant) set_up(one.slot, refrigerant);
  }
  if (status) status = 1;
  // The compressors ask for the properties of their own refrigerant next.
  records::medium_slots.current_slot = plant_slot;
}

void convert_line_pressure_drops(Int medium, Real low_pressure, Real high_pressure, Real low_pressure_drop,
                                 Real high_pressure_drop, Real& low_saturation, Real& high_saturation, Real& low_drop,
                                 Real& high_drop, Status& status) {
  constexpr Real step = 1000;  // Pa, for the slope of the saturation line
  enum : Status { no_model_for_code = 1, saturation_failed = 2 };
  // Returns whether the step worked, so that the conditions below stop at the first failure. What
  // was written before it stays in the results.
  const auto find = [&](bool bubble_side, Real pressure, Real& celsius) {
    celsius = temperature_on(bubble_side, medium, pressure, status);
    if (status) status = status == no_model ? no_model_for_code : saturation_failed;
    return status == 0;
  };
  Real below, above;
  // The slope is taken downwards on the low side, as the pressure falls there. If 1000 Pa less
  // lowers saturation by 0.3 K, a drop of 5000 Pa counts as 1.5 K. A low pressure of 1000 Pa or
  // less leaves nothing above 0 to ask for and ends in status 2.
  if (!find(false, low_pressure, low_saturation) || !find(false, low_pressure - step, below)) return;
  low_drop = (low_saturation - below) / step * low_pressure_drop;
  // On the high side the slope is taken upwards, towards the higher pressure before the line.
  if (!find(true, high_pressure, high_saturation) || !find(true, high_pressure + step, above)) return;
  high_drop = (above - high_saturation) / step * high_pressure_drop;
}

void find_compressor_pressures(Int mode, Int medium, Int composite, Real te, Real tc, Real suction_line_drop,
                               Real discharge_line_rise, Int (&codes)[3], Real (&low_saturation)[3],
                               Real (&high_saturation)[3], Real& evaporating_pressure, Real& condensing_pressure,
                               Real& pressure_ratio, Status& status) {
  enum : Status { pressure_failed = 1, temperature_failed = 2, no_main_model = 3, no_listed_model = 4 };
  status = 0;
  codes[0] = codes[1] = codes[2] = composite;
  // 220740 gives 40, 7 and 22. With two codes, as in 722, the third repeats the first: 22, 7, 22.
  // Up to 100 all three are the same.
  if (composite > 100) {
    codes[0] = composite % 100;
    codes[1] = composite / 100 % 100;
    codes[2] = composite > 10000 ? composite / 10000 : codes[0];
  }
  if (mode == 1) return;

  // Outside a transfer computation these two hold temperatures at first and are overwritten by the
  // pressures below.
  evaporating_pressure = te - suction_line_drop;
  condensing_pressure = tc + discharge_line_rise;
  if (!records::unit_results.switches.cycle_transfer) {  // else these are pressures
    Status low_status = 0, high_status = 0, reason = 0;
    current_slot().bubble_side = false;
    evaporating_pressure = saturation_pressure(medium, evaporating_pressure, low_status, reason);
    current_slot().bubble_side = true;
    condensing_pressure = saturation_pressure(medium, condensing_pressure, high_status, reason);
    // Both calls ask for the same medium, so the low side alone tells whether a model is lacking.
    if (low_status || high_status) return void(status = low_status == no_model ? no_main_model : pressure_failed);
  }
  // The ratio falls back to 1 where a division by the evaporating pressure would make no sense.
  pressure_ratio = evaporating_pressure > 0 ? condensing_pressure / evaporating_pressure : 1;

  for (int k = 0; k < 3 && !status; ++k) {
    // A code equal to the first takes over its temperatures, which saves a second set-up and
    // calculation.
    if (k > 0 && codes[k] == codes[0]) {
      low_saturation[k] = low_saturation[0];
      high_saturation[k] = high_saturation[0];
      continue;
    }
    Status low_status = 0, high_status = 0, reason = 0;
    if (!medium::uses_slot(codes[k])) {
      low_saturation[k] = saturation_temperature(codes[k], evaporating_pressure, low_status, reason);
      high_saturation[k] = saturation_temperature(codes[k], condensing_pressure, high_status, reason);
    } else {
      const records::SlotScope own_slot(9, false);
      // The set-up is skipped when the slot already holds this code.
      if (!slot_holds(codes[k])) set_up_fluid(codes[k], status);
      if (status) return void(status = no_listed_model);
      low_saturation[k] = temperature_on(false, codes[k], evaporating_pressure, low_status);
      high_saturation[k] = temperature_on(true, codes[k], condensing_pressure, high_status);
    }
    if (low_status || high_status) status = temperature_failed;
  }
}

void write_pressure_change(Real celsius, Real factor, Text<20>& text) {
  const Int medium = records::refrigerant_selection.code;
  Status status[2] = {}, reason[2] = {};
  const Real below = saturation_pressure(medium, celsius - 0.5f, status[0], reason[0]);
  const Real above = saturation_pressure(medium, celsius + 0.5f, status[1], reason[1]);
  if (status[0] || status[1]) return;
  // The two pressures lie 1 K apart, centred on `celsius`, so their difference is the slope in Pa
  // per K. With 290000 and 300000 Pa and a factor of 0.5 the change is 5000 Pa.
  Real change = (above - below) * factor;
  constexpr int at_unit = 2;
  base::write_quantity(at_unit, "(f10.2 , ' Pa ')", change, text);
  base::remove_blanks(text);
}

}  // namespace refrig
