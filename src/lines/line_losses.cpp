/*
 * Adds up the pressure drop of a refrigerant line and the fall of saturation temperature that goes
 * with it, part by part. `find_line_losses` hands over to `LineWalk`, whose `prepare` fixes the
 * inlet state and the mass flow before `run` lets `pass` step along the pipe pieces and the
 * fittings that `arrange` has put in order. The state that one segment ends with is where the next
 * one starts, so the order of the parts affects the result. A failure raises a stage message and
 * ends the walk. The loss coefficient functions at the end keep no state and can be called alone.
 */
#include "lines/line_losses.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "exchanger/convection/tube_flow.h"
#include "records/cycle_state.h"
#include "records/messages.h"
#include "records/progress.h"
#include "refrig/properties/cycle_properties.h"
#include "refrig/properties/liquid.h"
#include "refrig/properties/saturation.h"
#include "refrig/properties/temperature_of_state.h"
#include "refrig/properties/vapour.h"

namespace lines {
namespace {

namespace message = records::message;
using records::stage_messages;

/// Parts of a line, as `LineResult` counts them from 0.
enum class Part { height, stop_valve, control_valve, bend, tee_straight, tee_branch, pipe };

/// Positions of the fittings along the line: one behind each piece of pipe.
std::vector<Part> arrange(const records::LineDefinition& line, bool discharge) {
  // Height and control valve count as one fitting or none, so `count` equals the number of
  // placements below and the searches for a free place cannot run past the end.
  const int stop_valves = line.stop_valves, height = line.height != 0, control = line.valve_kv != 0;
  const int count = line.bends + line.tees_straight + line.tees_branch + stop_valves + height + control;
  std::vector<Part> order(std::size_t(count), Part::pipe);  // `pipe` marks a free place
  const auto free_place = [&] { return std::find(order.begin(), order.end(), Part::pipe); };
  const auto last_free_place = [&] { return std::find(order.rbegin(), order.rend(), Part::pipe); };
  // Set first, while the middle is sure to be free. Of 4 places it takes index 1.
  if (height) order[std::size_t(count - 1) / 2] = Part::height;  // in the middle
  if (discharge) {
    if (stop_valves > 0) *last_free_place() = Part::stop_valve;
    if (control) *free_place() = Part::control_valve;
  } else if (control) {
    *last_free_place() = Part::control_valve;
  }
  const int placed = discharge && stop_valves > 0;
  const std::pair<Part, int> others[] = {{Part::stop_valve, stop_valves - placed},
                                         {Part::tee_straight, line.tees_straight},
                                         {Part::tee_branch, line.tees_branch},
                                         {Part::bend, line.bends}};
  // What is left fills the gaps from the inlet on. A discharge line with height, a control valve,
  // two stop valves and a bend has 5 places: height takes 2, one stop valve 4, the control valve
  // 0, the other stop valve 1 and the bend 3.
  for (const auto& [part, number] : others)
    for (int i = 0; i < number; ++i) *free_place() = part;
  return order;
}

// Negative counts would spoil the vector size in `arrange`, and the upper bound keeps their sum
// small. Written as `> 0`, the diameter test rejects NaN as well.
bool is_plausible(const records::LineDefinition& line) {
  constexpr Int most_fittings = 1000;
  const Int counts[] = {line.bends, line.tees_straight, line.tees_branch, line.stop_valves};
  return std::all_of(std::begin(counts), std::end(counts), [](Int n) { return n >= 0 && n <= most_fittings; }) &&
         line.diameter > 0 && std::isfinite(line.height);
}

/// Follows the refrigerant from the inlet of a line to its end.
class LineWalk {
 public:
  LineWalk(const records::LineDefinition& definition, const LineFlow& flow, records::LineResult& result)
      : line_(definition), flow_(flow), medium_(flow.medium), result_(result) {}

  // n fittings split the pipe into n + 1 equal pieces, so the walk begins and ends with pipe. 13 m
  // with 2 fittings give 3 pieces of 4.33 m.
  bool run() {
    if (!prepare()) return false;
    const bool simple = line_.by_equivalent_length();
    const auto fittings = simple ? std::vector<Part>() : arrange(line_, flow_.discharge_line);
    // An equivalent length replaces the fittings and leaves out the static height too. Otherwise
    // the height adds its absolute value as pipe length, while its sign counts in `find_drop`.
    const double length = simple ? line_.equivalent_length : std::abs(line_.height) + line_.straight_length;
    const double piece = length / double(fittings.size() + 1);
    const bool show = fittings.size() >= 6;
    if (show) records::show_progress(" ");
    for (std::size_t i = 0; i <= fittings.size(); ++i) {
      if (piece != 0 && !pass(Part::pipe, piece, show)) return false;
      if (i < fittings.size() && !pass(fittings[i], 0, show)) return false;
    }
    return true;
  }

 private:
  bool fail(records::Message error) {
    stage_messages.raise(error);
    return false;
  }
  bool fail_property(double celsius) {
    stage_messages.raise(message::stage::refrigerant_failed, Real(celsius));
    return false;
  }

  /// A property call at `celsius`. False: it failed, and the message says so.
  template <class Call>
  bool ask(double celsius, double& value, Call call) {
    // `status` alone decides; `member_status` is there because the property functions take it.
    Status status = 0, member_status = 0;
    value = call(status, member_status);
    return status == 0 || fail_property(celsius);
  }
  // The gas keeps its inlet enthalpy along the line, as in throttling without heat exchange, so
  // the pressure alone fixes its temperature.
  bool find_temperature(double pressure, double& celsius) {
    Status status = 0, member_status = 0;
    celsius = refrig::temperature_from_enthalpy(medium_, Real(pressure), Real(enthalpy_), status, member_status);
    return status == 0 || fail(message::stage::outside_validity);
  }
  // `temperature_` merely goes into the message of a failure; the result depends on `pressure_`.
  bool find_saturation(double& celsius) {
    return ask(temperature_, celsius,
               [&](Status& s, Status& m) { return refrig::saturation_temperature(medium_, Real(pressure_), s, m); });
  }
  // Combines the pressure at the start of the segment with the temperature at the inlet of the
  // line, so the volume stays the same through the passes of one segment.
  bool find_vapour_volume(double& volume) {
    return ask(inlet_, volume, [&](Status& s, Status& m) {
      return refrig::vapour_volume(medium_, Real(pressure_), Real(inlet_), s, m);
    });
  }

  bool prepare() {
    if (!(flow_.cooling_capacity > 0) || !is_plausible(line_)) return fail(message::stage::input_invalid);
    if (!line_.is_steel() && !line_.is_copper()) return fail(message::stage::input_invalid);
    saturation_ = flow_.saturation_temperature;
    inlet_ = temperature_ = flow_.inlet_temperature;
    const auto pressure_at = [&](double celsius, double& value) {
      return ask(celsius, value,
                 [&](Status& s, Status& m) { return refrig::saturation_pressure(medium_, Real(celsius), s, m); });
    };
    if (!pressure_at(saturation_, pressure_)) return false;
    const double te = flow_.evaporating_temperature, tc = flow_.condensing_temperature;
    const double liquid = tc - flow_.liquid_subcooling;
    // Decides between gas and liquid for the whole walk, from the saturation temperature as given,
    // before the fit below replaces it.
    gas_ = inlet_ >= saturation_;
    // A gas exactly at saturation gets 0.1 K of superheat, so that the vapour calls start off the
    // saturation line.
    if (inlet_ == saturation_) inlet_ = temperature_ = saturation_ + 0.1;
    // Liquid counts as boiling once the pressure falls to the saturation pressure of the
    // condensing temperature less the subcooling.
    if (!gas_ && !pressure_at(liquid, lowest_liquid_pressure_)) return false;
    // The fits of a blend lead from a temperature to its pressure and back to a slightly different one. Drops of a few
    // hundredths of a kelvin need the same fit at both ends.
    if (!find_saturation(saturation_)) return false;

    // The call below must precede the mass flow, which reads the refrigerating effect from
    // `records::cycle_state`. `limit` brings back the temperature for the message of a failure.
    Real limit = 0;
    Status status = 0;
    refrig::compute_cycle_properties(medium_,
                                     {.mode = refrig::CycleMode::common,
                                      .te = Real(te),
                                      .tc = Real(tc),
                                      .liquid = Real(liquid),
                                      .suction = Real(te + flow_.suction_superheat),
                                      .suction_line_superheat = flow_.suction_line_superheat},
                                     limit, status);
    if (status != 0) return fail_property(limit);
    // Capacity over refrigerating effect is the flow that evaporates; the circulation ratio
    // multiplies it where surplus liquid goes along. A capacity of 100, an effect of 150 and a
    // ratio of 3 give 2.
    mass_flow_ = flow_.cooling_capacity * line_.circulation_ratio / records::cycle_state.value.refrigerating_effect;
    if (!(mass_flow_ > 0)) return fail(message::stage::input_invalid);
    // Liquid keeps its inlet temperature in `pass`, so it needs no enthalpy.
    if (!gas_) return true;
    double volume;
    return find_vapour_volume(volume) && ask(inlet_, enthalpy_, [&](Status& s, Status& m) {
             Real own_volume = Real(volume);
             return refrig::vapour_enthalpy_at_volume(medium_, Real(pressure_), own_volume, Real(inlet_), s, m);
           });
  }

  /// Loss coefficient of a part at the mean temperature `celsius` of its segment.
  bool find_coefficient(Part part, double length, double celsius, double& coefficient) {
    const Real diameter = line_.diameter;
    Status status = 0;
    Real loss = 0, kv = 0;
    if (part == Part::stop_valve) find_stop_valve_loss(diameter, loss, kv, status);
    if (part == Part::control_valve) loss = valve_loss_coefficient(diameter, line_.valve_kv, status);
    // The share of 0 has no influence, since the tee coefficients are constants of the passage.
    if (part == Part::tee_straight) loss = tee_loss_coefficient(TeePassage::straight, 0, status);
    if (part == Part::tee_branch) loss = tee_loss_coefficient(TeePassage::branch, 0, status);
    if (part == Part::bend || part == Part::pipe) {
      double viscosity;
      const bool found = ask(celsius, viscosity, [&](Status& s, Status& m) {
        // The saturation temperature handed over stays at least 0.05 K below the gas: with gas at
        // -9.97 °C and saturation at -10 °C it becomes -10.02 °C.
        return gas_
                   ? refrig::vapour_viscosity(medium_, Real(std::min(celsius - 0.05, saturation_)), Real(celsius), s, m)
                   : refrig::liquid_viscosity(medium_, Real(celsius), s, m);
      });
      if (!found) return false;
      // With the velocity 4·m·v/(π·d²) the volume cancels out of the Reynolds number, which leaves
      // the viscosity as the one property needed.
      const double reynolds = 4 * mass_flow_ / (3.141593 * diameter * viscosity);
      if (!(reynolds > 0)) return fail(message::stage::input_invalid);
      if (part == Part::bend) {
        find_bend_loss(Real(reynolds), diameter, loss, status);
      } else {
        constexpr Int copper = 1, steel = 3, smooth_tube = 2;
        // `prepare` has let through nothing but steel and copper, so a wall that is not copper is
        // steel.
        const Int wall = line_.is_copper() ? copper : steel;
        loss = exchanger::tube_friction_factor(Real(reynolds), diameter, wall, 0, smooth_tube, status) *
               Real(length / diameter);
      }
    }
    coefficient = loss;
    // A stop valve in a line below 6 mm, for example, or a bend at a Reynolds number below 50 ends
    // the walk here.
    return status == 0 || fail(message::stage::input_invalid);
  }

  /// Pressure drop of a part at the mean temperature `celsius`.
  bool find_drop(Part part, double length, double celsius, double& drop) {
    double volume = 0;
    const auto liquid_volume = [&](Status& s, Status& m) {
      return refrig::liquid_volume(medium_, Real(celsius), s, m);
    };
    if (!(gas_ ? find_vapour_volume(volume) : ask(celsius, volume, liquid_volume))) return false;
    if (part == Part::height) {
      double density = 1 / volume;
      const double vapour_share = 1 / double(line_.circulation_ratio);
      if (gas_ && vapour_share < 1) {  // a riser that carries liquid along
        double liquid;
        if (!ask(celsius, liquid, liquid_volume)) return false;
        density = vapour_share / volume + (1 - vapour_share) / liquid;
      }
      // A line that leads down has a negative height and gains pressure. 5 m up at 1200 kg/m³ cost
      // 9.8 · 5 · 1200 = 58800 Pa.
      drop = 9.8 * line_.height * density;
      return true;
    }
    double coefficient;
    if (!find_coefficient(part, length, celsius, coefficient)) return false;
    // This is ζ·w²/(2·v) with w = 4·m·v/(π·d²); 9.869606 is π².
    drop = 8 * coefficient * mass_flow_ * mass_flow_ * volume / (9.869606 * std::pow(double(line_.diameter), 4));
    return true;
  }

  /// One segment: its drop depends on the mean temperature, which depends on the drop.
  bool pass(Part part, double length, bool show) {
    // When the passes run out, the latest drop is taken without an error.
    constexpr int most_passes = 20;
    // Indexed by the value of `Part`, as are the arrays of `LineResult`; a new or moved part must
    // be matched in both.
    constexpr const char* marks[] = {"D", "S", "M", "B", "T", "T", "L"};
    double mean = temperature_, drop = 0, last_drop = 0;
    for (int i = 0; i < most_passes; ++i) {
      if (!find_drop(part, length, mean, drop)) return false;
      if (show) records::show_progress(marks[int(part)]);
      // Liquid keeps this value, so its outlet and mean agree and the size of the drop alone
      // decides the first test.
      double outlet = mean;
      if (gas_ && !find_temperature(pressure_ - drop, outlet)) return false;
      // The mean used is good enough if the outlet lies within 1 K of it and the drop is at most
      // 2.5 % of the pressure.
      if (std::abs(mean - outlet) <= 1 && std::abs(drop) * 100 / pressure_ <= 2.5) break;
      const double next = (temperature_ + outlet) / 2;
      // From the second pass on, a mean that moves by 1 K or less and a drop that changes by 5 %
      // or less also end the search. A valve in a gas line has the same drop at any mean, so it
      // needs two passes at most.
      if (i > 0 && std::abs(next - mean) <= 1 && std::abs(drop - last_drop) * 100 <= 5 * std::abs(drop)) break;
      mean = next;
      last_drop = drop;
    }

    // Moved on after the loop, because the passes above start from the pressure at the beginning
    // of the segment.
    pressure_ -= drop;
    if (gas_ && !find_temperature(pressure_, temperature_)) return false;
    double saturation;
    if (!find_saturation(saturation)) return false;
    // Fall of the saturation temperature, not of the gas temperature. A gain of pressure makes it
    // negative.
    const double colder = saturation_ - saturation;
    saturation_ = saturation;
    // Added before the phase check, so a line that fails this check still shows the sums up to and
    // including the present segment.
    result_.pressure_drop[int(part)] += Real(drop);
    result_.temperature_drop[int(part)] += Real(colder);
    result_.total_pressure_drop += Real(drop);
    result_.total_temperature_drop += Real(colder);
    // Gas has to stay warmer than its saturation temperature and liquid above its boiling
    // pressure; equality already fails.
    const bool still_one_phase = gas_ ? temperature_ > saturation_ : pressure_ > lowest_liquid_pressure_;
    return still_one_phase || fail(message::stage::outside_validity);
  }

  const records::LineDefinition& line_;
  const LineFlow& flow_;
  const Int medium_;
  records::LineResult& result_;
  bool gas_ = true;
  double mass_flow_ = 0, enthalpy_ = 0, inlet_ = 0;
  double lowest_liquid_pressure_ = 0;
  double pressure_ = 0, temperature_ = 0, saturation_ = 0;  // where the refrigerant has come to
};

}  // namespace

void find_line_losses(const records::LineDefinition& line, const LineFlow& flow, records::LineResult& result,
                      Status& status) {
  // `pass` adds to the sums, so the result of an earlier line must be cleared first.
  result = {};
  status = LineWalk(line, flow, result).run() ? 0 : 1;
  result.status = status;
}

void find_bend_loss(Real reynolds, Real diameter, Real& coefficient, Status& status) {
  // From Reynolds number, factor, its exponent, exponent of the curvature
  constexpr double ranges[][4] = {{10200, 0.313, 0.2, 0.1}, {2300, 6.05, 0.5, 0.25}, {50, 24.4, 0.725, 0.137}};
  status = 1;
  coefficient = 0;
  // The ranges run downwards and the first that fits is taken: a Reynolds number of 5000 skips
  // 10200 and uses 6.05, 0.5 and 0.25. Below 50, and for NaN, none fits and status 1 stays.
  for (const auto& [from, factor, flow, curvature] : ranges) {
    if (!(reynolds >= from)) continue;
    coefficient = Real(1.2 * factor / (std::pow(double(reynolds), flow) * std::pow(127.5 / diameter, curvature)));
    status = 0;
    return;
  }
}

void find_stop_valve_loss(Real diameter, Real& coefficient, Real& kv, Status& status) {
  // Kv in m³/h of small valves: up to a diameter (m) factor · mm + offset
  constexpr double small_valves[][3] = {{0.01, 0.15, -0.1},   {0.015, 0.82, -6.8},  {0.02, 1.48, -16.7},
                                        {0.025, 1.64, -19.9}, {0.032, 1.70, -21.4}, {0.04, 1.4125, -12.2}};
  coefficient = kv = 0;
  status = diameter >= 0.006f ? diameter > 0.5f ? 2 : 0 : 1;
  if (status != 0) return;
  const double mm = 1000.0 * diameter, square = mm * mm;
  double per_hour =
      4.817934 + square * (0.01969549 + mm * (0.0001377695 - square * (2.465882e-9 - mm * square * 4.291299e-17)));
  // The first row whose limit lies above the diameter replaces the polynomial. 12 mm takes the
  // second row: 0.82 · 12 − 6.8 = 3.04 m³/h, which is 0.000844 m³/s and gives a coefficient of
  // about 3.5. From 40 mm on the polynomial holds.
  for (const auto& [up_to, factor, offset] : small_valves)
    if (diameter < Real(up_to)) {
      per_hour = factor * mm + offset;
      break;
    }
  kv = Real(per_hour / 3600);
  coefficient = valve_loss_coefficient(diameter, kv, status);
  // Both failures of the valve formula become 1, because 2 means a line above 500 mm here.
  if (status != 0) status = 1;
}

// The coefficient grows with the fourth power of the diameter and falls with the square of Kv, so
// twice the Kv leaves a quarter. The negated comparisons turn NaN into a status too.
Real valve_loss_coefficient(Real diameter, Real kv, Status& status) {
  status = !(diameter > 0.001f) ? 1 : !(kv > 0) ? 2 : 0;
  return status != 0 ? 0 : Real(121.02623 * std::pow(double(diameter), 4) / (double(kv) * kv));
}

Real tee_loss_coefficient(TeePassage passage, Real branch_share, Status& status) {
  // An enum can carry a number that has no name, so the passage is tested before it selects a
  // constant.
  const bool known = passage == TeePassage::straight || passage == TeePassage::branch;
  status = !known ? 1 : !(branch_share >= 0 && branch_share <= 1) ? 2 : 0;
  return status != 0 ? 0 : passage == TeePassage::straight ? 0.3f : 1.15f;
}

}  // namespace lines
