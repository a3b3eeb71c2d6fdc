/*
 * Computes the state points of a vapour compression refrigeration cycle for a hydrocarbon mixture
 * and writes them to the shared record `cycle_state.value`. compute_cycle loads the mixture,
 * checks the temperatures and fills the suction and liquid line values first, because later steps
 * build on them: compression starts from the suction pressure, and the flash fraction needs the
 * liquid enthalpy. A Cycle object carries the mole fractions through these steps, converts units
 * for the property routines and remembers a failure until the end. In a transfer computation `te`
 * and `tc` hold pressures, so the saturation steps are left out.
 */
#include "lpg/cycle.h"

#include <algorithm>
#include <cmath>

#include "lpg/flash.h"
#include "records/cycle_statuses.h"
#include "records/medium_codes.h"
#include "records/unit_results.h"

namespace lpg {
namespace {

constexpr Real not_computed = -999;

using records::CycleInput, records::CycleMode, records::CyclePoint;

/// The states of one cycle in °C and Pa. A failure is kept in the table of member statuses and makes the rest void.
class Cycle {
 public:
  explicit Cycle(const Fractions& x) : x_(x) {}

  // The known member of `found` is set before the search and the sought one is read after it. A
  // failed search still returns a number, so callers must ask failed() before they rely on it.
  double pressure(double vapour_fraction, double celsius, CyclePoint point, int cell) {
    TwoPhases found;
    found.kelvin = celsius + zero_celsius;
    note(find_phase_boundary(Sought::pressure, x_, vapour_fraction, found), point, cell);
    return found.atmospheres * pascals_per_atmosphere;
  }
  double temperature(double vapour_fraction, double pascals, CyclePoint point, int cell) {
    TwoPhases found;
    found.atmospheres = pascals / pascals_per_atmosphere;
    note(find_phase_boundary(Sought::temperature, x_, vapour_fraction, found), point, cell);
    return found.kelvin - zero_celsius;
  }
  LpgState state(PhaseType phase, double celsius, double pascals, CyclePoint point) {
    const auto found = lpg_state(phase, celsius + zero_celsius, pascals / pascals_per_atmosphere, x_);
    // A NaN volume also fails the comparison with 0, so it needs no isfinite of its own.
    note(found.volume > 0 && std::isfinite(found.enthalpy) && std::isfinite(found.viscosity), point, 2);
    return found;
  }
  FlashState isentropic_state(double pascals, double entropy, double& volume) {
    FlashState found;
    LpgPhases phases;
    found.pressure = pascals;
    found.entropy = entropy;
    const Feed feed{by_mole, std::span(x_)};
    note(flash_mixture(feed, FlashMode::pressure_entropy, found, phases) == 0, CyclePoint::discharge, 8);
    // Volumes per mass mix by mass share: with 0.001 for liquid, 0.051 for vapour and a vapour
    // share of 0.9 the result is 0.046. A share of exactly 0 or 1 gives the volume of the one
    // phase present.
    volume = std::lerp(phases.liquid.volume, phases.vapour.volume, found.vapour_mass_fraction);
    return found;
  }
  bool failed() const { return failed_; }

 private:
  void note(bool good, CyclePoint point, int cell) {
    if (good) return;
    failed_ = true;
    // Cells are numbered from 1, hence the shift. A later success clears neither this cell nor the
    // flag.
    statuses_of(point)[cell - 1] = 1;
  }

  // Held by reference, so the fractions must outlive the Cycle.
  const Fractions& x_;
  bool failed_ = false;
};

constexpr double bubble = 0, dew = 1;  // vapour fractions

/// The lowest and highest temperature of the cycle must lie in the range of the model.
Status check_range(const CycleInput& cycle, Real& limit) {
  constexpr Real lowest = -150, highest = 300;  // °C
  // The half degrees around `te` are included because fill_evaporating takes dew pressures there.
  // With `te` at -149.7 the lowest value is -150.2, so the check fails and reports -150.
  const auto [low, high] = std::minmax({cycle.te - 0.5f, cycle.te + 0.5f, cycle.suction_saturation(), cycle.tc,
                                        cycle.discharge_saturation(), cycle.liquid, cycle.suction});
  if (low >= lowest && high <= highest) return 0;
  // When both ends are broken the upper limit is the one reported.
  limit = high > highest ? highest : lowest;
  return 2;
}

/// Suction pressure and volume, liquid line and refrigerating effect.
Status fill_common_part(const CycleInput& in, Cycle& cycle, records::CycleValues& out) {
  const double suction_dew = out.evaporating_dew = in.suction_saturation();
  const double pressure = cycle.pressure(dew, suction_dew, CyclePoint::suction, 1);
  // Everything below depends on the suction pressure, so a failure here ends the work with a
  // status of its own.
  if (cycle.failed()) return 5;
  out.suction_pressure = Real(pressure);
  // At one pressure a mixture starts to boil at the bubble temperature and finishes at the dew
  // temperature, so the two evaporating temperatures generally differ.
  out.evaporating_bubble = out.mixture_value = Real(cycle.temperature(bubble, pressure, CyclePoint::suction, 1));
  // Despite its name this value includes the line drop: a bubble temperature of -12 and a drop of
  // 2 give -10.
  out.evaporating_bubble_copy = out.evaporating_bubble + in.suction_line_drop;
  out.suction_volume = Real(cycle.state(vapour_root, in.suction, pressure, CyclePoint::suction).volume);
  // Keeps the outlet at least 0.1 degrees above `te`: for `te` = -10 and an outlet of -10 the
  // enthalpy is taken at -9.9.
  const double outlet = std::max(in.te + 0.1f, in.evaporator_outlet());
  const double outlet_enthalpy = cycle.state(vapour_root, outlet, pressure, CyclePoint::suction).enthalpy;

  const double condensing = cycle.pressure(bubble, in.tc, CyclePoint::liquid_line, 1);
  out.condensing_pressure = out.condensing_pressure_copy = Real(condensing);
  out.condensing_liquid_enthalpy = Real(cycle.state(liquid_root, in.tc, condensing, CyclePoint::liquid_line).enthalpy);
  // Liquid warmer than `tc` would boil at the condensing pressure, so its own bubble pressure is
  // used. With `tc` = 40, liquid at 45 gets the bubble pressure of 45, while liquid at 35 keeps
  // the condensing pressure.
  const double line_pressure =
      in.liquid > in.tc ? cycle.pressure(bubble, in.liquid, CyclePoint::liquid_line, 1) : condensing;
  const LpgState line = cycle.state(liquid_root, in.liquid, line_pressure, CyclePoint::liquid_line);
  out.liquid_volume = Real(line.volume);
  out.liquid_enthalpy = Real(line.enthalpy);
  out.liquid_heat_capacity = Real(line.heat_capacity);
  out.liquid_conductivity = Real(line.conductivity);
  out.liquid_viscosity = Real(line.viscosity);
  out.refrigerating_effect = Real(outlet_enthalpy - line.enthalpy);
  // Written as a negated comparison so that a NaN effect is refused along with zero and negative
  // ones.
  return cycle.failed() || !(out.refrigerating_effect > 0) ? 10 : 0;
}

/// The same of a transfer computation: pressures are given, saturation temperatures have no meaning.
Status fill_transfer_part(const CycleInput& in, Cycle& cycle, records::CycleValues& out) {
  out.suction_pressure = in.te;
  out.evaporating_bubble = out.evaporating_dew = out.mixture_value = not_computed;
  out.evaporating_bubble_copy = 0;
  out.condensing_pressure = out.condensing_pressure_copy = in.tc;
  out.liquid_volume = out.liquid_enthalpy = 0;
  out.refrigerating_effect = not_computed;
  // Tested after the placeholders are written, so a refused input still leaves them in the record.
  // The negated form catches NaN too.
  if (!(in.te > 0) || !(in.tc > 0)) return 10;
  out.suction_volume = Real(cycle.state(vapour_root, in.suction, in.te, CyclePoint::suction).volume);
  return cycle.failed() ? 10 : 0;
}

void fill_suction(const LpgState& suction, records::CycleValues& out) {
  out.suction_enthalpy = Real(suction.enthalpy);
  out.suction_heat_capacity = Real(suction.heat_capacity);
  out.suction_conductivity = Real(suction.conductivity);
  out.suction_viscosity = Real(suction.viscosity);
  out.suction_entropy = Real(suction.entropy);
}

void fill_compression(const CycleInput& in, bool transfer, double entropy, Cycle& cycle, records::CycleValues& out) {
  double pressure = in.tc;
  if (transfer) {
    out.condensing_bubble = out.condensing_dew = not_computed;
  } else {
    out.condensing_bubble = in.discharge_saturation();
    // Outside a transfer, the discharge pressure is the bubble pressure at the discharge
    // saturation temperature, which may differ from `tc`.
    pressure = cycle.pressure(bubble, out.condensing_bubble, CyclePoint::discharge, 1);
    out.condensing_dew = Real(cycle.temperature(dew, pressure, CyclePoint::discharge, 1));
  }
  out.discharge_pressure = Real(pressure);
  // Stored here as well because fill_suction doesn't run when compression alone is wanted.
  out.suction_entropy = Real(entropy);
  // The compression of a heavy hydrocarbon may end wet: only the flash knows its volume and enthalpy.
  double volume;
  const FlashState end = cycle.isentropic_state(pressure, entropy, volume);
  const double isentropic = end.temperature - zero_celsius;
  // Supplies heat capacity and transport properties as for vapour, even if the flash ends in two
  // phases.
  const LpgState discharge = cycle.state(vapour_root, isentropic, pressure, CyclePoint::discharge);
  out.isentropic_temperature = Real(isentropic);
  out.isentropic_volume = Real(volume);
  out.isentropic_enthalpy = Real(end.enthalpy);
  out.discharge_heat_capacity = Real(discharge.heat_capacity);
  out.discharge_conductivity = Real(discharge.conductivity);
  out.discharge_viscosity = Real(discharge.viscosity);
}

/// Saturated states at the evaporating temperature. False: the saturation line has no slope.
bool fill_evaporating(const CycleInput& in, Cycle& cycle, records::CycleValues& out) {
  const double dew_pressure = cycle.pressure(dew, in.te, CyclePoint::saturated_liquid, 1);
  const double bubble_pressure = cycle.pressure(bubble, in.te, CyclePoint::saturated_liquid, 1);
  const LpgState vapour = cycle.state(vapour_root, in.te, dew_pressure, CyclePoint::saturated_liquid);
  const LpgState liquid = cycle.state(liquid_root, in.te, bubble_pressure, CyclePoint::saturated_liquid);
  out.evaporating_pressure = Real(dew_pressure);
  out.evaporating_vapour_volume = Real(vapour.volume);
  out.evaporating_vapour_enthalpy = Real(vapour.enthalpy);
  out.evaporating_liquid_volume = Real(liquid.volume);
  out.evaporating_liquid_enthalpy = Real(liquid.enthalpy);
  out.evaporating_liquid_heat_capacity = Real(liquid.heat_capacity);
  out.evaporating_liquid_conductivity = Real(liquid.conductivity);
  out.evaporating_liquid_viscosity = Real(liquid.viscosity);
  out.latent_heat = Real(vapour.enthalpy - liquid.enthalpy);
  // The two steps use different status cells, 1 and 7, so a failure shows which side of `te` it
  // came from.
  const double rise = cycle.pressure(dew, in.te + 0.5, CyclePoint::saturated_vapour, 1) -
                      cycle.pressure(dew, in.te - 0.5, CyclePoint::saturated_vapour, 7);
  if (rise == 0) return false;
  // The two pressures lie one degree apart, so the inverse is degrees per Pa: a rise of 12500 Pa
  // gives 0.00008. The zero test above must come before this division.
  out.saturation_slope = Real(1 / rise);
  return true;
}

}  // namespace

Status compute_cycle(Int medium, const CycleInput& in, Real& limit_temperature) {
  limit_temperature = 0;
  if (!records::medium::is_lpg(medium)) return 4;
  Fractions x;
  // The order matters: the fractions are asked for after the mixture has loaded.
  if (load_mixture(SetupOption::load) != 0 || !mole_fractions(slot_feed(), x)) return 1;
  const bool transfer = records::unit_results.switches.cycle_transfer;
  if (!transfer) {
    const Status status = check_range(in, limit_temperature);
    if (status != 0) return status;
  }

  auto& out = records::cycle_state.value;
  Cycle cycle(x);
  const Status status = transfer ? fill_transfer_part(in, cycle, out) : fill_common_part(in, cycle, out);
  if (status != 0) return status;

  if (in.wants(CycleMode::suction) || in.wants(CycleMode::compression)) {
    // Both kinds of computation have set the suction pressure by now, and one state serves both
    // requests below.
    const LpgState suction = cycle.state(vapour_root, in.suction, out.suction_pressure, CyclePoint::suction);
    if (in.wants(CycleMode::suction)) fill_suction(suction, out);
    if (in.wants(CycleMode::compression)) fill_compression(in, transfer, suction.entropy, cycle, out);
  }
  if (in.wants(CycleMode::condensing)) {
    out.condensing_vapour_enthalpy = not_computed;
    if (!transfer) {
      const double condensing_dew = cycle.temperature(dew, out.condensing_pressure, CyclePoint::liquid_line, 1);
      out.condensing_vapour_enthalpy =
          Real(cycle.state(vapour_root, condensing_dew, out.condensing_pressure, CyclePoint::liquid_line).enthalpy);
    }
  }
  if (in.wants(CycleMode::evaporating) && !transfer) {
    // Shares status 2 with the range check, but here `limit_temperature` is still 0, while a
    // broken range sets it to -150 or 300.
    if (!fill_evaporating(in, cycle, out)) return 2;
    // Throttling keeps the enthalpy, so the vapour share is the excess over saturated liquid
    // divided by the latent heat: (250 - 190) / 300 = 0.2. It needs fill_evaporating to have run.
    if (in.mode == CycleMode::everything)
      out.flash_fraction = (out.liquid_enthalpy - out.evaporating_liquid_enthalpy) / out.latent_heat;
  }
  return cycle.failed() ? 10 : 0;
}

}  // namespace lpg
