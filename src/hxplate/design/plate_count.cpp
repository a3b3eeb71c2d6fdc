/*
 * Searches for the smallest pack that does the duty. SizePlateCount lists the channel pairs worth
 * trying, and one Sizing object tries each of them with a growing number of units, by the channel
 * model or by bisection over zone model ratings. The runner is the scratch pad of the search and
 * holds whatever was tried last, while the best pack is remembered apart and bounds the later
 * attempts. So finish has to put the winner back into the runner at the end.
 */
#include "hxplate/design/plate_count.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <utility>
#include <vector>

#include "hxplate/design/candidate_design.h"
#include "hxplate/design/channel_model.h"
#include "hxplate/design/plate_rules.h"
#include "hxplate/zones/pack.h"

namespace hxplate {
namespace {

using namespace design_status;

/// The stated pair, else all that the plate offers. Nothing when a stated type is unknown.
std::optional<std::vector<ChannelPair>> pairs_to_try(const V7Runner& runner) {
  const Plate& plate = runner.plate;
  // Read from the result block, which write_arrangement later overwrites. The list must therefore
  // be made before the first pack is tried.
  const auto stated = [&](int side) { return runner.side[side].result.passes.sections[0].groups[0].channelType; };
  if (!stated(hot).empty()) {
    // A stated hot type makes the pair binding, so the cold type has to resolve too.
    const auto hot_type = plate.ResolveSet(stated(hot)), cold_type = plate.ResolveSet(stated(cold));
    if (!hot_type || !cold_type) return std::nullopt;
    return std::vector<ChannelPair>{{*hot_type, *cold_type}};
  }
  if (plate.channelTypes.empty()) return std::nullopt;

  const ItemSide& input = runner.side[hot].input;
  std::vector<ChannelPair> pairs;
  for (int type = 0; type < plate.SetCountForKind(); ++type)
    if (const auto pair = order_channel_pair(plate, type, {input.biggestConnections, input.biggestGap, input.welded}))
      pairs.push_back(*pair);
  const auto hot_type = [](ChannelPair pair) { return pair[hot]; };
  // The sort is stable and unique keeps the first of equals, so of the pairs that share a hot type
  // the one found first stays: (2,0), (0,1), (2,1) become (0,1), (2,0).
  std::ranges::stable_sort(pairs, {}, hot_type);
  pairs.erase(std::ranges::unique(pairs, {}, hot_type).begin(), pairs.end());
  // The order matters beyond speed: the first pair settles the extra channels for all of them, and
  // a later pack that merely equals the best one does not replace it.
  if (runner.side[hot].two_phase()) std::ranges::reverse(pairs);

  // This can empty the list. The caller reports that as no pack found, unlike the missing channel
  // data that a nullopt stands for.
  if (runner.applicationMode == application::refrigeration)
    std::erase_if(pairs, [&](ChannelPair pair) {
      const std::string& type = plate.channelTypes[pair[runner.corrections.SideIndex()]].name;
      return refrigerant_correction(runner, type, 50).finding == RefCorrFile::Finding::unfit_channel_type;
    });
  return pairs;
}

/// Both sides get the same number of passes.
int pass_count(const V7Runner& runner) {
  const auto of = [&](int side) {
    const auto& [first, second] = runner.side[side].result.passes.sections;
    // The first section counts as at least one pass, an unused second one as none. With 1 + 1
    // passes on the hot side and 1 on the cold, both sides get 1.
    return std::max(first.passes, 1) + std::max(second.passes, 0);
  };
  return std::min(of(hot), of(cold));
}

/// What has to stand still from one pass of the zone model to the next.
struct PassValues {
  explicit PassValues(const V7Runner& runner)
      : relative{runner.duty.heatLoad.value, runner.areaPerWatt, runner.side[hot].pressureDrop,
                 runner.side[cold].pressureDrop},
        absolute{runner.duty.sides[hot].outletTemperature.value, runner.duty.sides[hot].outletQuality.value,
                 runner.duty.sides[cold].outletTemperature.value, runner.duty.sides[cold].outletQuality.value} {}

  bool close_to(const PassValues& other) const {
    // The share is taken of the earlier value: a heat load of 100000 may move by 100. An earlier
    // value of 0 must be met exactly.
    const auto by_share = [](float a, float b) { return std::abs(a - b) <= 0.001f * std::abs(b); };
    const auto by_amount = [](float a, float b) { return std::abs(a - b) <= 0.2f; };
    return std::ranges::equal(relative, other.relative, by_share) &&
           std::ranges::equal(absolute, other.absolute, by_amount);
  }

  std::array<float, 4> relative, absolute;
};

class Sizing {
 public:
  Sizing(V7Runner& runner, ChannelPair first_pair)
      : runner_(runner),
        passes_(pass_count(runner)),
        step_(runner.plate.channel_step()),
        even_(needs_even_channels(runner.plate)),
        extra_(extra_channels(runner, passes_, runner.plate.channelTypes[first_pair[hot]].name)) {
    // Plates bound one channel fewer than their number, and the extra channels go off before the
    // rest is shared out. With 101 plates, one pass and one extra channel, 99 are left and each
    // side can have 49.
    const int plates = runner.plate.maxPlates, channels = plates - 1 - extra_[hot] - extra_[cold];
    fewest_ = EvenChannelCount(step_);
    // With modules, step_ channels take step_ + 1 plates: 120 plates of step 4 in one pass give
    // 120 * 4 / (5 * 2) = 48 channels a side.
    most_ = EvenChannelCount(
        RoundChannelCount(step_ == 1 ? channels / (2 * passes_) : plates * step_ / ((step_ + 1) * passes_ * 2)));
    for (V7SideData& side : runner.side) side.passes = passes_;
  }

  /// With as few units as give a valid pack.
  void try_pair(ChannelPair types) {
    constexpr int most_added_units = 50;
    types_ = types;
    use_channel_types(runner_, types);
    const int least_units = runner_.item.minUnits;
    // A maximum below the minimum is raised to it, so at least one number of units is tried.
    const int most_units = std::clamp(runner_.item.maxUnits, least_units, least_units + most_added_units);
    for (runner_.units = least_units; runner_.units <= most_units && !aborted_; ++runner_.units) {
      // A pack above the best one so far is of no use.
      const int upper =
          best_ ? std::min(EvenChannelCount(RoundChannelCount(best_->channels * best_->units / runner_.units)), most_)
                : most_;
      // The first number of units with a valid pack ends the search for this pair, whether or not
      // that pack beats the best one.
      if (runner_.channelModelOn ? size_by_channel_model(upper) : size_by_bisection(upper)) break;
    }
  }

  int finish() {
    if (aborted_) return aborted;
    if (!best_) return no_pack_found;
    // The channel types come first, and the arrangement last, as it copies the channel counts and
    // names that the sides hold by then.
    use_channel_types(runner_, best_->types);
    set_channels(best_->channels);
    runner_.units = best_->units;
    write_arrangement();
    return designed;
  }

 private:
  struct Pack {
    ChannelPair types;
    int channels, units;  // channels per pass, without the extra ones
    float plates;         // of all units
    float pressure_drops;
  };

  // Down to whole steps but never below one: with a step of 4, 11 becomes 8 and 3 becomes 4.
  // EvenChannelCount rounds up instead, from 7 to 8.
  int RoundChannelCount(int channels) const { return std::max(channels / step_ * step_, step_); }
  int EvenChannelCount(int channels) const { return even_ ? channels + channels % 2 : channels; }

  /// Per pass. A plate of modules has its extra channel in every module.
  float extra_share(int side, int channels) const {
    // The extra channels are counted over all passes, so the share can be a fraction: one extra
    // channel in two passes gives 0.5. With a step of 4 and one pass, 12 channels are three
    // modules and get 3.
    return float(extra_[side]) / passes_ * (step_ == 1 ? 1 : channels / step_);
  }

  void set_channels(int channels) {
    for (V7SideData& side : runner_.side) side.channels = channels + extra_share(side.index, channels);
  }

  void write_arrangement() {
    runner_.result.units = runner_.units;
    for (V7SideData& side : runner_.side) {
      side.result.passes = {};
      side.result.passes.sections[0].passes = passes_;
      // Truncation drops the fraction of an extra channel. The 0.1 keeps a count that rounding
      // left just below a whole number from losing a channel.
      side.result.passes.sections[0].groups[0] = {int(side.channels + 0.1f), side.channel.name};
    }
  }

  /// Whether the valid pack that the runner holds is the new best one.
  bool competes(int channels, float plates) {
    const Pack pack{types_, channels, runner_.units, plates * runner_.units,
                    runner_.side[hot].pressureDrop + runner_.side[cold].pressureDrop};
    // Plates decide first and the summed pressure drops only between equal plate counts. The drops
    // are read from the runner, so this has to follow the rating of that same pack.
    if (best_ && std::pair(pack.plates, pack.pressure_drops) >= std::pair(best_->plates, best_->pressure_drops))
      return false;
    best_ = pack;
    return true;
  }

  /// The channel model takes channels away from the pack that it is given.
  bool size_by_channel_model(int upper) {
    const int odd_side = extra_[hot] == extra_[cold] ? no_count : extra_[hot] > extra_[cold] ? hot : cold;
    for (V7SideData& side : runner_.side) side.channels = upper + (side.index == odd_side);
    write_arrangement();
    const int plates = TotalPlateCount(runner_) - (runner_.plate.channelFlag && step_ == 1 ? 2 : 0);
    const int status = Run(runner_, odd_side, plates);
    aborted_ = asks_to_abort(runner_);
    if (status != designed || aborted_) return false;
    const int on_hot_side = runner_.side[hot].channels;
    // The run has changed the channel counts, so the common count is worked back from the hot side
    // by taking off its extra share. The external data is copied only for a new best pack, so that
    // the stored result keeps belonging to it.
    if (competes(on_hot_side - extra_share(hot, on_hot_side), runner_.result.plates)) CopyExternalData(runner_);
    return true;
  }

  bool size_by_bisection(int upper) {
    // Half of the best pack is a first guess for the lower end. If it proves valid, the loop below
    // makes it the upper end and restarts from the fewest channels: with 20 and 40, a valid 20
    // leaves the range from fewest_ to 20.
    int lower = best_ ? std::min(EvenChannelCount(RoundChannelCount(best_->channels / 2)), upper) : fewest_;
    // The search takes it that more channels help, so when the largest pack fails, no smaller one
    // is tried.
    if (!is_valid(upper)) return false;
    while (lower < upper && is_valid(lower)) upper = std::exchange(lower, fewest_);
    // From here on the lower end has failed and the upper is valid, until they are one step apart,
    // or two channels where counts must be even. The upper end is not returned, because is_valid
    // has already offered each valid pack to competes.
    while (upper - lower > std::max(step_, even_ ? 2 : 1) && !aborted_) {
      const int middle = EvenChannelCount(RoundChannelCount(lower + (upper - lower) / 2));
      (is_valid(middle) ? upper : lower) = middle;
    }
    return true;
  }

  bool is_valid(int channels) {
    if (aborted_) return false;
    set_channels(channels);
    // The area follows from the channels just set and must be renewed before the rating.
    runner_.totalArea = heat_transfer_area(runner_);
    const int status = rate();
    aborted_ = status == aborted;
    if (aborted_) return false;
    const Verdict verdict = ClassifyDesign(runner_, status);
    ReportCandidate(runner_, verdict);
    if (verdict == Verdict::valid) competes(channels, TotalPlateCount(runner_));
    return verdict == Verdict::valid;
  }

  /// A pack that was over its limit has left pressures that are no start for the next pass.
  void drop_unusable_pressures() {
    for (V7SideData& side : runner_.side) {
      const float first = side.stream.profile.pressure[0], last = side.stream.profile.pressure[last_point];
      // Pressure that rises along the stream, falls by more than the allowed drop or ends below
      // 0.5 is replaced by a flat profile.
      if (given(first) && (last > first || first - last > side.allowedPressureDrop || last < 0.5f))
        flatten_pressure_profile(side);
    }
  }

  bool far_over_a_limit(int good_passes) const {
    // The first two good passes may overshoot more than the later ones: with 50 allowed, they stop
    // the rating above 80, the third and later above 76.5.
    const float factor = good_passes <= 1 ? 1.6f : 1.53f;
    return std::ranges::any_of(runner_.side, [&](const V7SideData& side) {
      return side.pressureDrop + side.restrictionPressureDrop > factor * side.allowedPressureDrop;
    });
  }

  int rate() {
    int status = designed;
    for (int pass = 0, good_passes = 0; pass < 10; ++pass) {
      const PassValues before(runner_);
      drop_unusable_pressures();
      status = ThermalDesign(runner_, good_passes);
      RemovePortLosses(runner_);
      // A failed pass is repeated from what it left behind until three passes have succeeded;
      // after that a failure is final.
      if (status == aborted || (status != designed && good_passes >= 3)) break;
      if (status != designed) continue;
      // The counter rises with each good pass, whichever test ends the loop. Stopping far over a
      // limit leaves the status at designed; rejecting the pack is left to ClassifyDesign. Ten
      // passes without settling also return the last status.
      if (far_over_a_limit(good_passes++) || PassValues(runner_).close_to(before)) break;
    }
    return status;
  }

  V7Runner& runner_;
  const int passes_, step_;
  const bool even_;
  const std::array<int, 2> extra_;
  int fewest_, most_;  // channels per pass
  ChannelPair types_{};
  std::optional<Pack> best_;
  bool aborted_ = false;
};

/// The zone model starts from profiles without any pressure drop.
bool start_profiles(V7Runner& runner) {
  for (V7SideData& side : runner.side) flatten_pressure_profile(side);
  Duty& duty = runner.duty;
  duty.SolveOutlets();
  // A failed solution gets a second attempt with other arguments before the start is given up.
  if (duty.calcError) duty.SolveOutlets(false, true);
  return !duty.calcError;
}

}  // namespace

int SizePlateCount(V7Runner& runner) {
  // Without a limit of its own the cold side may lose what a column of its inflow, as high as the plate, drives.
  V7SideData& coolant = runner.side[cold];
  if (!given(coolant.allowedPressureDrop))
    coolant.allowedPressureDrop = coolant.stream.profile.mixtureDensity[0] * gravity * runner.plate.plateDimension;

  const auto pairs = pairs_to_try(runner);
  if (!pairs) return no_channel_data;
  if (pairs->empty()) return no_pack_found;
  if (!runner.channelModelOn && !start_profiles(runner)) return no_start;
  // The constructor reads the pass counts from the stated arrangement, so it has to run before
  // try_pair writes a new one.
  Sizing sizing(runner, pairs->front());
  for (ChannelPair pair : *pairs) sizing.try_pair(pair);
  return sizing.finish();
}

}  // namespace hxplate
