#include "hxcore/march/rating_iteration.h"

namespace hxcore {
namespace {

constexpr double per_kelvin = 5, per_quality = 10;
constexpr double largest_area_factor = 32;

/// While vapour is left the condensate is colder than saturation; mixed, the two are wetter than the march has them.
void CorrectOutletState(const SideNode& outlet, NodeState& state) {
  const double x = state.quality, cp_liquid = outlet.liquid.heat_capacity, latent_heat = outlet.vapour.latent_heat;
  const double superheat = std::max(state.gas_temperature - state.saturation_temperature, 0.0);
  state.working_quality = x + (x * superheat * outlet.vapour.heat_capacity -
                               (1 - x) * (state.temperature - state.liquid_temperature) * cp_liquid) /
                                  latent_heat;
  state.quality = limited_quality(state.working_quality);
  const double heat_capacity = state.working_quality < 0 ? cp_liquid : outlet.vapour.heat_capacity;
  state.temperature =
      state.saturation_temperature + (state.working_quality - state.quality) * latent_heat / heat_capacity;
}

/// What the iteration compares and corrects of an end: the working quality where the phase changes, else the
/// temperature.
double level(const SideDuty& duty, const auto& end) {
  return duty.changes_phase() ? end.working_quality : end.temperature;
}

/// From the given end to the one at which the march starts.
double span(const SideDuty& duty) {
  return level(duty, duty.start()) - level(duty, duty.far_end());
}

/// What a miss of the given end counts. It weighs the more, the less the side changes: else the search would come to
/// rest wherever the two sides hardly exchange anything.
double weight(const SideDuty& duty) {
  return (duty.changes_phase() ? per_quality : per_kelvin) / std::clamp(std::abs(span(duty)), 1e-6, 1.0);
}

void set_level(SideDuty& duty, DutyEnd& end, double value) {
  if (duty.changes_phase())
    set_working_quality(duty, end, value);
  else
    end.temperature = value;
  ComputeEnthalpyChange(duty);
}

}  // namespace

int heat_sign(const BySide<SideDuty>& duties) {
  return std::clamp(duties[side2].uptake() - duties[side1].uptake(), -1, 1);
}

NodeState inlet_state(const SideDuty& duty, const SidePass& pass) {
  return (duty.along > 0 ? pass.start : pass.far_end).state;
}

NodeState outlet_state(const SideDuty& duty, const SidePass& pass) {
  if (duty.along < 0) return pass.start.state;
  NodeState state = pass.far_end.state;
  if (pass.far_end.region == Region::condensing && state.working_quality > 0) CorrectOutletState(pass.far_end, state);
  return state;
}

RatingIteration::RatingIteration(BySide<SideDuty>& duties, double& area_factor, bool varies_area, double limit)
    : duties_(duties), area_factor_(area_factor), varies_area_(varies_area), limit_(limit) {}

void RatingIteration::open(int side) {
  open_side_ = side;
  search_ = RatioSearch();
  secant_ = {};
}

/// A free end at which the march arrives needs no search.
bool RatingIteration::has_unknown(int side) const {
  const SideDuty& duty = duties_[side];
  return duty.free == Free::flow || (duty.free == Free::inlet) == (duty.along > 0);
}

/// Where side 2's flow follows side 1's free end, a poor guess of that end soon runs the refrigerant out of its tables.
/// The far end of such a pass tells nothing, but its heat still tells on which side the answer lies.
bool RatingIteration::is_found_by_heat(int side) const {
  return duties_[side].free == Free::flow || (side == side1 && duties_[side2].free == Free::flow);
}

double RatingIteration::measure_side(int side, const Pass& pass, bool is_last) {
  if (!has_unknown(side)) return 0;
  const SideDuty& duty = duties_[side];
  if (!is_found_by_heat(side)) {
    const NodeState reached = duty.along > 0 ? outlet_state(duty, pass.side[side]) : inlet_state(duty, pass.side[side]);
    miss_[side] = level(duty, duty.far_end()) - level(duty, reached);
    return miss_[side] * weight(duty);
  }
  const double shortfall = 1 - heat_direction(side) * duty.uptake() * pass.heat / duty.heat();
  if (side != open_side_) return 100 * shortfall;
  search_.note(duty.free == Free::flow ? duty.flow : std::abs(span(duty)), shortfall);
  return is_at_jump(is_last) ? 0 : 100 * shortfall;
}

void RatingIteration::measure(const Pass& pass, double required_heat, bool is_last) {
  if (varies_area_) {
    const double surplus = heat_sign(duties_) * pass.heat / required_heat - 1;
    search_.note(area_factor_, surplus);
    mismatch_ = {is_at_jump(is_last) ? 0 : -100 * surplus, 0};
    return;
  }
  if (open_side_ == side1) {
    mismatch_[side1] = measure_side(side1, pass, is_last);
    if (std::abs(mismatch_[side1]) <= limit_) open(side2);
  }
  mismatch_[side2] = measure_side(side2, pass, is_last);
}

bool RatingIteration::UpdateIteration() {
  if (varies_area_) {
    if (search_.next() > largest_area_factor * 1.0001) return false;
    area_factor_ = search_.next();
    return true;
  }
  SideDuty& duty = duties_[open_side_];
  if (duty.free == Free::flow)
    duty.flow = search_.next();
  else if (is_found_by_heat(open_side_))
    set_level(duty, duty.start(), level(duty, duty.far_end()) + std::copysign(search_.next(), span(duty)));
  else
    SecantStep(open_side_);
  if (open_side_ == side1 && has_unknown(side2)) UpdateOutletStates();
  return true;
}

void RatingIteration::SecantStep(int side) {
  SideDuty& duty = duties_[side];
  DutyEnd& guess = duty.start();
  const double miss = miss_[side], before = level(duty, guess), temperature_before = guess.temperature;
  double step = secant_.step;
  if (step == 0)
    step = miss / 2;
  else if (miss != secant_.miss)
    step *= miss / (secant_.miss - miss);
  secant_ = {miss, step};
  set_level(duty, guess, before + step);

  // Beyond the other side's temperature the heat would flow backwards: go halfway there, and begin anew.
  const double bound = duties_[other_side(side)].start().temperature;
  if ((temperature_before - bound) * (guess.temperature - bound) >= 0) return;
  const double heat_capacity = guess.quality >= 1 ? duty.vapour_heat_capacity : duty.liquid_heat_capacity;
  const double level_per_kelvin = duty.changes_phase() ? heat_capacity / guess.latent_heat : 1;
  const double at_bound = before + step + (bound - guess.temperature) * level_per_kelvin;
  set_level(duty, guess, mean(before, at_bound));
  secant_.step = 0;
}

/// Side 2 follows side 1's new heat, so that the two do not drift apart.
void RatingIteration::UpdateOutletStates() {
  const SideDuty& first = duties_[side1];
  SideDuty& second = duties_[side2];
  if (second.free == Free::flow) {
    second.flow = first.heat() / second.enthalpy_change;
    return;
  }
  const double gain = -first.uptake() * first.heat() / second.flow;
  const double change = gain / (second.changes_phase() ? second.latent_heat : second.liquid_heat_capacity);
  if (second.free == Free::outlet)
    set_level(second, second.out, level(second, second.in) + change);
  else
    set_level(second, second.in, level(second, second.out) - change);
}

}  // namespace hxcore
