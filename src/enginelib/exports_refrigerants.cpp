/*
 * Carries calls from other programs to the refrigerant code: arguments come as addresses, are
 * dereferenced here and handed on, and no property is worked out in this layer. Answers come back
 * as the function result or through the output pointers, with a status beside them where the
 * routine can report one. Pointers are not checked, so the caller has to supply a valid address
 * for each argument, outputs included. The cycle routines gather their mode and seven floats into
 * one CycleInput; those for a single family also clear the shared member status in
 * records::cycle_state and check the mode first.
 */
#include "base/text.h"
#include "enginelib/exported_text.h"
#include "enginelib/qhcalc.h"
#include "records/cycle_state.h"
#include "records/medium_names.h"
#include "refrig/common/fluid_slots.h"
#include "refrig/families/family_cycles.h"
#include "refrig/mixtures/constants.h"
#include "refrig/properties/cycle_properties.h"
#include "refrig/properties/liquid.h"
#include "refrig/properties/liquid_temperature.h"
#include "refrig/properties/plant_pressures.h"
#include "refrig/properties/saturation.h"
#include "refrig/properties/temperature_of_state.h"
#include "refrig/properties/vapour.h"

// The refrigerant routines in the calling form of other programs: everything by address.

void QH1331(const Int* operation, const Int* flag, const Int* medium_class, char* name, Int name_length, Int* code,
            Int* first, Int* count) {
  // A span cannot have a negative length, so such a length is raised to 0 and the name counts as
  // empty: -1 gives 0, while 12 stays 12. The length has to be right, because nothing here looks
  // for a closing zero.
  records::convert_medium_name(records::MediumOperation(*operation), *flag, *medium_class,
                               base::TextSpan(name, std::max(name_length, 0)), *code, *first, *count);
}
void QH1485(const Int* medium, Int* status) {
  refrig::set_up_fluid(*medium, *status);
}

// Both status places go on as references. Nothing here presets them or looks at them afterwards,
// so it is the caller who judges by them whether the returned float can be used.
float QH0956(const Int* medium, const float* celsius, Int* status, Int* member_status) {
  return refrig::saturation_pressure(*medium, *celsius, *status, *member_status);
}
float QH1394(const Int* medium, const float* pressure, Int* status, Int* member_status) {
  return refrig::saturation_temperature(*medium, *pressure, *status, *member_status);
}

// Gives the volume that QH1400 asks for: the entropy there is found from volume and temperature,
// so a caller who has a pressure calls this one first. QH1373 takes the pressure directly.
float QH1357(const Int* medium, const float* pressure, const float* celsius, Int* status, Int* member_status) {
  return refrig::vapour_volume(*medium, *pressure, *celsius, *status, *member_status);
}
float QH1373(const Int* medium, const float* pressure, const float* celsius, Int* status) {
  return refrig::vapour_enthalpy(*medium, *pressure, *celsius, *status);
}
// The volume is passed through a pointer to non-const, unlike the other values, so the called
// routine is free to write to it. Pass a variable here, not a constant that others share.
float QH1399(const Int* medium, const float* pressure, float* volume, const float* celsius, Int* status,
             Int* member_status) {
  return refrig::vapour_enthalpy_at_volume(*medium, *pressure, *volume, *celsius, *status, *member_status);
}
float QH1400(const Int* medium, const float* volume, const float* celsius, Int* status, Int* member_status) {
  return refrig::vapour_entropy(*medium, *volume, *celsius, *status, *member_status);
}
// This routine and the two after it take a saturation value in the place where QH1357 and QH1373
// take the pressure. Both are floats by address, so the compiler does not notice when one is
// passed for the other.
float QH1403(const Int* medium, const float* saturation, const float* celsius, Int* status, Int* member_status) {
  return refrig::vapour_heat_capacity(*medium, *saturation, *celsius, *status, *member_status);
}
float QH1406(const Int* medium, const float* saturation, const float* celsius, Int* status, Int* member_status) {
  return refrig::vapour_conductivity(*medium, *saturation, *celsius, *status, *member_status);
}
float QH1407(const Int* medium, const float* saturation, const float* celsius, Int* status, Int* member_status) {
  return refrig::vapour_viscosity(*medium, *saturation, *celsius, *status, *member_status);
}
// The exponent comes back through its own pointer, as the function has no result. It is found for
// the given pressure and temperature, whereas QH0052 goes by the medium alone.
void QH1168(const Int* medium, const float* pressure, const float* celsius, float* exponent, Int* status) {
  refrig::find_isentropic_exponent(*medium, *pressure, *celsius, *exponent, *status);
}

float QH1408(const Int* medium, const float* celsius, Int* status, Int* member_status) {
  return refrig::liquid_enthalpy(*medium, *celsius, *status, *member_status);
}
float QH1404(const Int* medium, const float* celsius, Int* status, Int* member_status) {
  return refrig::liquid_volume(*medium, *celsius, *status, *member_status);
}
float QH1405(const Int* medium, const float* celsius, Int* status, Int* member_status) {
  return refrig::liquid_heat_capacity(*medium, *celsius, *status, *member_status);
}
// Needs the liquid's volume as an input; QH1404 gives it for the same temperature and is the call
// to make first.
float QH1409(const Int* medium, const float* volume, const float* celsius, Int* status, Int* member_status) {
  return refrig::liquid_conductivity(*medium, *volume, *celsius, *status, *member_status);
}
float QH1410(const Int* medium, const float* celsius, Int* status, Int* member_status) {
  return refrig::liquid_viscosity(*medium, *celsius, *status, *member_status);
}
// Temperature comes before volume here, the reverse of QH1409. There is no status place either, so
// the float is all that the caller gets.
float QH0970(const Int* medium, const float* celsius, const float* volume) {
  return refrig::surface_tension(*medium, *celsius, *volume);
}

float QH1359(const Int* medium, const float* pressure, const float* enthalpy, Int* status, Int* member_status) {
  return refrig::temperature_from_enthalpy(*medium, *pressure, *enthalpy, *status, *member_status);
}
float QH1360(const Int* medium, const float* pressure, const float* entropy, Int* status, Int* member_status) {
  return refrig::temperature_from_entropy(*medium, *pressure, *entropy, *status, *member_status);
}
// The enthalpy alone fixes the temperature of the liquid here, so no pressure is asked for, while
// QH1359 needs one. This routine and QH1078 also have a single status place, without a member
// status.
float QH1076(const Int* medium, const float* enthalpy, Int* status) {
  return refrig::liquid_temperature_from_enthalpy(*medium, *enthalpy, *status);
}
float QH1078(const Int* medium, const float* entropy, Int* status) {
  return refrig::liquid_temperature_from_entropy(*medium, *entropy, *status);
}

// This routine and the next two depend on the medium number alone and report no status.
float QH0971(const Int* medium) {
  return refrig::critical_pressure(*medium);
}
float QH1077(const Int* medium) {
  return refrig::critical_temperature(*medium);
}
float QH0052(const Int* medium) {
  return refrig::tabulated_isentropic_exponent(*medium);
}

namespace {

using refrig::CycleInput;
using refrig::CycleMode;

// The braces fill CycleInput by position, so the order of the arguments must stay that of its
// fields. Seven of the eight are floats, and a swapped pair would compile without a warning.
CycleInput cycle_of(const Int* mode, const float* te, const float* tc, const float* liquid, const float* suction,
                    const float* superheat, const float* drop, const float* rise) {
  return {CycleMode(*mode), *te, *tc, *liquid, *suction, *superheat, *drop, *rise};
}

/// A family on its own, without `compute_cycle_properties` around it: the reasons of an earlier call must not count.
template <class Family>
Int run_family(const CycleInput& cycle, float& limit, Family family) {
  // Runs before the mode is checked, so the rows hold zeros after an unknown mode too.
  for (auto& row : records::cycle_state.member_status) std::fill(std::begin(row), std::end(row), 0);
  // The test relies on the order of the enumerators: a mode added outside the range from common to
  // evaporating is refused until the bounds are moved. A refused mode gives status 3 and leaves
  // the limit as the caller had it, because the family is not called.
  const bool known = cycle.mode >= CycleMode::common && cycle.mode <= CycleMode::evaporating;
  constexpr Int unknown_mode = 3;
  return known ? family(cycle, limit) : unknown_mode;
}

}  // namespace

// Does not go through run_family: the mode is cast and handed on as it came, and
// compute_cycle_properties fills the status itself.
void QH1286(const Int* mode, const Int* medium, const float* te, const float* tc, const float* liquid_temperature,
            const float* suction_temperature, const float* suction_line_superheat, const float* suction_line_drop,
            const float* discharge_line_rise, float* limit, Int* status) {
  const CycleInput cycle = cycle_of(mode, te, tc, liquid_temperature, suction_temperature, suction_line_superheat,
                                    suction_line_drop, discharge_line_rise);
  refrig::compute_cycle_properties(*medium, cycle, *limit, *status);
}
void QH1285(const Int* mode, const Int* medium, const float* te, const float* tc, const float* liquid,
            const float* suction, const float* superheat, const float* drop, const float* rise, float* limit,
            Int* status) {
  // run_family calls a family with the cycle and the limit only, so the lambda supplies the
  // medium. It keeps the caller's pointer, which is enough because it is called before run_family
  // returns.
  const auto family = [medium](const CycleInput& cycle, float& out) {
    return refrig::compute_cfc_cycle(*medium, cycle, out);
  };
  *status = run_family(cycle_of(mode, te, tc, liquid, suction, superheat, drop, rise), *limit, family);
}
// This routine and the three after it each serve one fixed refrigerant and so have no medium
// argument: te stands in second place, not in third as in QH1285.
void QH1330(const Int* mode, const float* te, const float* tc, const float* liquid, const float* suction,
            const float* superheat, const float* drop, const float* rise, float* limit, Int* status) {
  const CycleInput cycle = cycle_of(mode, te, tc, liquid, suction, superheat, drop, rise);
  *status = run_family(cycle, *limit, refrig::compute_r23_cycle);
}
void QH1284(const Int* mode, const float* te, const float* tc, const float* liquid, const float* suction,
            const float* superheat, const float* drop, const float* rise, float* limit, Int* status) {
  const CycleInput cycle = cycle_of(mode, te, tc, liquid, suction, superheat, drop, rise);
  *status = run_family(cycle, *limit, refrig::compute_r13b1_cycle);
}
void QH1282(const Int* mode, const float* te, const float* tc, const float* liquid, const float* suction,
            const float* superheat, const float* drop, const float* rise, float* limit, Int* status) {
  const CycleInput cycle = cycle_of(mode, te, tc, liquid, suction, superheat, drop, rise);
  *status = run_family(cycle, *limit, refrig::compute_r134a_cycle);
}
void QH1283(const Int* mode, const float* te, const float* tc, const float* liquid, const float* suction,
            const float* superheat, const float* drop, const float* rise, float* limit, Int* status) {
  const CycleInput cycle = cycle_of(mode, te, tc, liquid, suction, superheat, drop, rise);
  *status = run_family(cycle, *limit, refrig::compute_r717_cycle);
}

void QH1068(Int* status) {
  refrig::set_up_plant_media(*status);
}
// The first two pairs of floats are inputs, the last two pairs are results, and within a pair the
// low pressure side comes first.
void QH1494(const Int* medium, const float* low_pressure, const float* high_pressure, const float* low_pressure_drop,
            const float* high_pressure_drop, float* low_saturation, float* high_saturation, float* low_drop,
            float* high_drop, Int* status) {
  refrig::convert_line_pressure_drops(*medium, *low_pressure, *high_pressure, *low_pressure_drop, *high_pressure_drop,
                                      *low_saturation, *high_saturation, *low_drop, *high_drop, *status);
}
// codes, low_saturation and high_saturation each point to the first of three elements. The casts
// below give them back the array type that carries this length, so a shorter array at the caller's
// side could be overrun. The pressures and the ratio are single values.
void QH1379(const Int* mode, const Int* medium, const Int* composite, const float* te, const float* tc,
            const float* suction_line_drop, const float* discharge_line_rise, Int* codes, float* low_saturation,
            float* high_saturation, float* evaporating_pressure, float* condensing_pressure, float* pressure_ratio,
            Int* status) {
  refrig::find_compressor_pressures(*mode, *medium, *composite, *te, *tc, *suction_line_drop, *discharge_line_rise,
                                    *reinterpret_cast<Int(*)[3]>(codes), *reinterpret_cast<float(*)[3]>(low_saturation),
                                    *reinterpret_cast<float(*)[3]>(high_saturation), *evaporating_pressure,
                                    *condensing_pressure, *pressure_ratio, *status);
}
