/*
 * Fills sets of heat capacities, transport properties and compressibility values for superheated
 * vapour, dew point and bubble point. Each US routine selects the refrigerant first, because the
 * helpers compute with the loaded one, then checks the state and assigns the set in one go after
 * the last check. The metric routines convert their input, call the US routine and convert the set
 * in place when the status is 0.
 */
#include "kestofluids/ruroduru_properties.h"

#include <cmath>

#include "base/formatter.h"
#include "kestofluids/message_box.h"
#include "kestofluids/ruroduru_files.h"
#include "kestofluids/ruroduru_inversions.h"
#include "kestofluids/ruroduru_states.h"
#include "kestofluids/ruroduru_transport.h"
#include "kestofluids/units.h"

namespace kestofluids {
namespace {

// US units in one metric unit.
constexpr double cp_factor = 0.23885, viscosity_factor = 2.41909, conductivity_factor = 0.57782;
// One N/m is 0.06852 lbf/ft, and the set counts in thousandths of a lbf/ft.
constexpr double tension_factor = 68.52;

double from_celsius(double celsius) {
  return celsius * 1.8 + 32;
}

// The square of the speed is -g v² (dp/dv) at constant entropy, with that slope taken as dt/dv
// over dt/dp. The two numbers together make 777.65 / 5.400347 = 144, the square inches of a square
// foot. A state with a negative product gives no number, which vapour_set uses as a test.
double speed_of_sound(const GasPoint& gas) {
  const double by_volume = -777.65 * gas.dt_dv_isentropic();
  const double by_pressure = gas.v * gas.v / (5.400347 * gas.dt_dp_isentropic());
  return std::sqrt(gravity * by_volume * by_pressure);
}

Status vapour_set(double p, double t, VapourProperties& vapour) {
  constexpr double molar_gas_constant = 1545.26;  // ft lbf/(lbmol °R)
  const GasPoint gas = gas_at(p, t);
  // Written as a negation so that a volume that is no number is refused too.
  if (!(gas.v > 0) || !std::isfinite(speed_of_sound(gas))) return state_status::not_a_number;
  // For an ideal gas x is 0 while y and z are 1. The viscosity is brought to US units here,
  // whereas the conductivity goes in as gas_conductivity returns it.
  vapour = {.cp = gas.cp(),
            .viscosity = gas_viscosity(p, t) * viscosity_factor,
            .conductivity = gas_conductivity(p, t),
            .speed_of_sound = speed_of_sound(gas),
            .cp_cv = gas.cp() / gas.cv,
            .x = rankine(t) * gas.dv_dt_isobaric() / gas.v - 1,
            .y = -p / (gas.v * gas.dp_dv),
            .z = p * gas.v * square_inches_per_foot / (molar_gas_constant / loaded.M * rankine(t))};
  return 0;
}

Status check_superheat(Int refrigerant, double t, double p) {
  constexpr const char* title = "Problem encountered in RefPhysProp_SuperHeat";
  // Above the critical pressure there is no dew point to compare with, so every temperature
  // passes.
  if (p > critical_constants(refrigerant).p) return 0;
  RurodUruState dew{.p = p};
  if (const Status status = complete_state(refrigerant, Given::dew_p, dew)) {
    show_switched_message(title, "RurProp error #" + base::format_value(status, "I8"));
    return status;
  }
  // The margin lets through a state on the dew line itself. With a dew temperature of 40 °F,
  // 39.995 passes and 39.98 is refused.
  if (dew.t - 0.01 <= t) return 0;
  const auto number = [](double value) { return base::format_value(value, "F10.3"); };
  show_switched_message(title,
                        "Specified condition is not in the superheated region!\rGiven Temperature = " + number(t) +
                            "\rGiven Pressure = " + number(p) + "\rTest Temperature = " + number(dew.t));
  return below_dew_point;
}

// Converts in place, so it must run just once on a freshly filled set. The ratios cp_cv, x, y and
// z have no units and stay as they are.
template <class Set>
void to_metric(Set& set) {
  set.cp /= cp_factor;
  set.viscosity /= viscosity_factor;
  set.conductivity /= conductivity_factor;
  if constexpr (std::is_same_v<Set, VapourProperties>)
    set.speed_of_sound *= 0.3048;
  else
    set.surface_tension /= tension_factor;
}

}  // namespace

Status superheated_properties(Int refrigerant, double t, double p, VapourProperties& vapour) {
  if (const Status status = select_refrigerant(refrigerant)) return status;
  // The sum is not finite as soon as either value is infinite or no number, so one test covers
  // both.
  if (!std::isfinite(t + p)) return state_status::not_a_number;
  if (const Status status = check_superheat(refrigerant, t, p)) return status;
  return vapour_set(p, t, vapour);
}

// The temperature fixes the dew pressure, and the vapour is then taken from the equation of state
// at that pair.
Status dew_point_properties(Int refrigerant, double t, VapourProperties& vapour) {
  if (const Status status = select_refrigerant(refrigerant)) return status;
  RurodUruState dew{.t = t};
  if (const Status status = complete_state(refrigerant, Given::dew_t, dew)) return status;
  return vapour_set(dew.p, t, vapour);
}

// The liquid values depend on temperature alone, so no pressure is looked up. The surface tension
// comes first because it also serves as the test of the temperature.
Status bubble_point_properties(Int refrigerant, double t, LiquidProperties& liquid) {
  if (const Status status = select_refrigerant(refrigerant)) return status;
  const double tension = surface_tension(t);  // no number above the critical temperature
  if (!std::isfinite(tension) || rankine(t) <= 0) return state_status::not_a_number;
  liquid = {liquid_cp(t), liquid_viscosity(t) * viscosity_factor, liquid_conductivity(t), tension * tension_factor};
  return 0;
}

// One psi is 0.06895 bar, so 10 bar become 145.03 psia. The status is passed on unchanged.
Status metric_superheated_properties(Int refrigerant, double celsius, double bar, VapourProperties& vapour) {
  const Status status = superheated_properties(refrigerant, from_celsius(celsius), bar / 0.06895, vapour);
  if (status == 0) to_metric(vapour);
  return status;
}

Status metric_dew_point_properties(Int refrigerant, double celsius, VapourProperties& vapour) {
  const Status status = dew_point_properties(refrigerant, from_celsius(celsius), vapour);
  if (status == 0) to_metric(vapour);
  return status;
}

Status metric_bubble_point_properties(Int refrigerant, double celsius, LiquidProperties& liquid) {
  const Status status = bubble_point_properties(refrigerant, from_celsius(celsius), liquid);
  if (status == 0) to_metric(liquid);
  return status;
}

}  // namespace kestofluids
