/*
 * Repeats questions to the plate library until they meet conditions that one question cannot
 * state. A design is run again with tighter pressure limits, a given pack with two liquids again
 * with another capacity, while a given pack with a refrigerant is asked once and the temperature
 * found is checked. `solve_two_sections` builds on `solve_plate_pack` and moves the temperature at
 * which the duty is divided until both sections evaporate alike. A successful rating also writes
 * what it found into the caller's question.
 */
#include "exchanger/outside/plate_rating.h"

#include <algorithm>
#include <cmath>

#include "base/root_finder.h"
#include "exchanger/outside/plate_library.h"
#include "exchanger/two_phase/mean_temperature_difference.h"

namespace exchanger {
namespace {

constexpr int most_designs = 3, most_ratings = 20;

/// The library holds a limit against the channels' drop alone: what the ports take is learnt from a first design.
PlateAnswer design_within_limits(const PlateQuestion& question) {
  PlateQuestion tighter = question;
  for (int run = 0; run < most_designs; ++run) {
    const PlateAnswer answer = ask_plate_library(tighter);
    if (!answer.rated()) return answer;
    bool kept = true, possible = true;
    for (const int index : {hot_side, cold_side}) {
      const Real limit = question.side[index].allowed_drop;
      const PlateReportSide& side = answer.report.side[index];
      if (limit <= 0 || side.total_drop <= limit) continue;
      kept = false;
      // The ports' share and 1 % are taken off the limit: with 50 kPa allowed, 58 in total and 52
      // in the channels, 52 - 8 - 0.5 leaves 43.5 kPa.
      tighter.side[index].allowed_drop = side.channel_drop - (side.total_drop - limit) - 0.01f * limit;
      possible = possible && tighter.side[index].allowed_drop > 0;
    }
    if (kept) return answer;
    // A limit of 0 or less would reach the library as no limit at all, so the search stops.
    if (!possible) break;
  }
  return {PlateFault::refused, std::string(no_plate_solution) + " No pack keeps the pressure limit."};
}

PlateAnswer find_saturation_temperature(PlateQuestion& question) {
  const PlateAnswer answer = ask_plate_library(question);
  if (!answer.rated()) return answer;
  const Real found = answer.report.side[question.refrigerant_side()].dew_point;
  // The library's search ends at its bound without a word.
  const bool far_away = std::abs(found - question.duty.side[plate_side::secondary].outlet) > 10;
  // Both signs are needed: for water leaving at 7 °C, a dew point of -4 °C with the margin 5
  // points short means too small, but with the margin reached it is accepted.
  if (far_away && answer.report.margin < question.margin - 3) return {PlateFault::too_small};
  question.duty.saturation_temperature = found;
  return answer;
}

/// kW/K that two liquids need of an exchanger; infinite when they come closer at an end than the library allows.
double needed_conductance(const PlateDuty& duty) {
  constexpr double closest = 0.12;  // K
  const double warm_end = duty.side[plate_side::cooled].inlet - duty.side[plate_side::heated].outlet,
               cold_end = duty.side[plate_side::cooled].outlet - duty.side[plate_side::heated].inlet;
  // Ends of 5 K and 10 K have a mean of 7.2 K, so 100 kW needs 13.9 kW/K.
  return std::min(warm_end, cold_end) < closest ? INFINITY : duty.capacity / logarithmic_mean(warm_end, cold_end);
}

/// The largest duty, from a hundredth to a hundred times the present one, that needs no more than `conductance`.
PlateDuty duty_for(double conductance, const PlateDuty& present) {
  PlateDuty best = present;
  double low = present.capacity / 100, high = present.capacity * 100;
  while (high / low > 1.00002) {
    // The geometric middle halves the range by ratio: from 10,000 down to 1.00002 takes 19 steps.
    // This relies on the needed conductance growing with the capacity. A trial that cannot be
    // balanced counts as too large, and `present` is returned when none fits.
    const double middle = std::sqrt(low * high);
    PlateDuty trial = present;
    const bool fits = balance_plate_duty(trial, Real(middle)) == 0 && needed_conductance(trial) <= conductance;
    (fits ? low : high) = middle;
    if (fits) best = trial;
  }
  return best;
}

/// Each rating tells the pack's conductance, which changes far less with the duty than the margin does.
PlateAnswer find_capacity(PlateQuestion& question) {
  PlateDuty& duty = question.duty;
  if (std::isinf(needed_conductance(duty))) {
    // The start is impossible, its temperatures crossing or nearly so. A limit of 1e30 finds the
    // largest duty with a finite need; a quarter of that need then gives a start away from this
    // edge.
    duty = duty_for(1e30, duty);
    duty = duty_for(needed_conductance(duty) / 4, duty);
  }
  for (int run = 0; run < most_ratings; ++run) {
    const PlateAnswer answer = ask_plate_library(question);
    if (!answer.rated() || std::abs(answer.report.margin - question.margin) < 0.5f) return answer;
    // The pack's conductance is the needed one plus its margin: 32 % found and 10 % wanted gives
    // 132 / 110, so the next duty may need 1.2 times as much.
    const PlateDuty next =
        duty_for(needed_conductance(duty) * (100 + answer.report.margin) / (100 + question.margin), duty);
    const bool as_close_as_they_come = std::abs(next.capacity / duty.capacity - 1) < 1e-4f;
    // Returned before `duty` changes, so that the answer still belongs to it.
    if (as_close_as_they_come) return answer;
    duty = next;
  }
  return {PlateFault::refused, "The capacity of the plate pack does not settle!"};
}

/// The part of the duty in which the secondary medium cools from `inlet` to `outlet`.
PlateQuestion section_of(const PlateQuestion& whole, Real inlet, Real outlet) {
  PlateQuestion section = whole;
  PlateSide& medium = section.duty.side[plate_side::secondary];
  // Shared by temperature, before the medium's ends are overwritten: water from 12 to 7 °C divided
  // at 9 °C gives the warm section 60 % of the capacity.
  section.duty.capacity *= (inlet - outlet) / (medium.inlet - medium.outlet);
  medium.inlet = inlet;
  medium.outlet = outlet;
  // The medium passes the sections in turn, the refrigerant flows through both at once. Each
  // section has half the channels, 20 of 41, and half of the medium's pressure limit, while the
  // refrigerant keeps its whole limit.
  for (PlatePackSide& side : section.side) side.channels /= 2;
  section.side[hot_side].allowed_drop /= 2;
  return section;
}

PlateReport both_sections(PlateReport sum, const PlateReport& second) {
  sum.plates += second.plates;
  sum.effective_plates += second.effective_plates;
  for (const auto added : {&PlateReport::area, &PlateReport::effective_area, &PlateReport::heat_load})
    sum.*added += second.*added;
  for (const auto mean : {&PlateReport::service_k, &PlateReport::clean_k, &PlateReport::margin})
    sum.*mean = (sum.*mean + second.*mean) / 2;
  using Side = PlateReportSide;
  // For the same reason the drops add up on the hot side and are averaged on the cold side.
  for (const int index : {hot_side, cold_side}) {
    Side& side = sum.side[index];
    const Side& other = second.side[index];
    for (const auto drop : {&Side::total_drop, &Side::channel_drop, &Side::port_drop})
      side.*drop = (side.*drop + other.*drop) / (index == hot_side ? 1 : 2);
    for (const auto mean : {&Side::connection_velocity, &Side::dew_point, &Side::outlet_quality})
      side.*mean = (side.*mean + other.*mean) / 2;
    side.lowest_wall_temperature = std::min(side.lowest_wall_temperature, other.lowest_wall_temperature);
    side.channels += other.channels;
  }
  for (const std::string& note : second.notes)
    if (std::ranges::find(sum.notes, note) == sum.notes.end()) sum.notes.push_back(note);
  return sum;
}

}  // namespace

PlateAnswer solve_plate_pack(PlateQuestion& question) {
  if (question.design) return design_within_limits(question);
  return question.duty.service == PlateService::two_liquids ? find_capacity(question)
                                                            : find_saturation_temperature(question);
}

PlateAnswer solve_two_sections(PlateQuestion& question, bool& settled) {
  const Real inlet = question.duty.side[plate_side::secondary].inlet,
             outlet = question.duty.side[plate_side::secondary].outlet, range = inlet - outlet;
  // For 12 to 7 °C the first two tries are 9.5 and 9 °C, within bounds of 7.25 and 11.75 °C. The
  // inlet must lie above the outlet.
  base::SecantSearch between{.x_prev = outlet + 0.5f * range,
                             .x_curr = outlet + 0.4f * range,
                             .x_high = inlet - 0.05f * range,
                             .x_low = outlet + 0.05f * range,
                             .x_tol = 0.01f,
                             .f_tol = 0.02f};  // the library finds each of the two to about 0.01 K
  settled = true;
  for (int run = 0; run < most_ratings; ++run) {
    const Real middle = run == 0 ? between.x_prev : between.x_curr;
    PlateQuestion warm = section_of(question, inlet, middle), cool = section_of(question, middle, outlet);
    PlateAnswer first = solve_plate_pack(warm);
    if (!first.rated()) return first;
    // The second section is held to the plate of the first.
    cool.models = {first.report.model};
    const PlateAnswer second = solve_plate_pack(cool);
    if (!second.rated()) return second;

    // A given pack writes the temperature found into each section. A design leaves both as they
    // were, so the difference is 0 and the first round ends it.
    const Real difference = warm.duty.saturation_temperature - cool.duty.saturation_temperature;
    (run == 0 ? between.f_prev : between.f_curr) = difference;
    // The secant needs two points, so the first round only fills `f_prev`.
    if (run > 0) base::take_secant_step(between);
    if (std::abs(difference) > between.f_tol) continue;
    question.duty.saturation_temperature = cool.duty.saturation_temperature + difference / 2;
    first.report = both_sections(first.report, second.report);
    return first;
  }
  // Tells this outcome from a failed section, which returns with `settled` still true.
  settled = false;
  return {PlateFault::refused, "The two sections do not come to one evaporating temperature!"};
}

}  // namespace exchanger
