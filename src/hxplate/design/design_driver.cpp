/*
 * Designs or rates every selected plate on the same duty and leaves the duty with the values of
 * the best one. For each candidate `Attach` restores the duty, and `DesignCurrentPlate` reads the
 * settings, finds or takes the pack, rates it and stores the outcome or an error text. Closed
 * outer channels are taken off before the rating and put back only when the overall coefficient is
 * known. The lowest rank value wins, and the other valid results are labelled relative to it.
 */
#include "hxplate/design/design_driver.h"

#include <optional>

#include "hxplate/design/arrangement_search.h"
#include "hxplate/design/candidate_design.h"
#include "hxplate/design/channel_model.h"
#include "hxplate/design/plate_count.h"
#include "hxplate/design/profile_table.h"
#include "hxplate/design/result_transfer.h"
#include "hxplate/plates/channel_pairs.h"
#include "hxplate/types/number_text.h"
#include "hxplate/zones/correlations.h"
#include "hxplate/zones/point_state.h"
#include "hxplate/zones/wall_temperatures.h"

namespace hxplate {
namespace {

using namespace design_status;

/// A channel type that is stated for one side only gets its partner; of two usual types the cold side's holds.
void complete_channel_types(V7Runner& runner) {
  // An empty cold type is filled from the hot one first. If both are stated and either is unknown
  // to `ChannelTypeUnknown`, both stay as they are; otherwise the hot type is replaced, even when
  // it was stated.
  for (int section : {0, 1})
    for (int group : {0, 1}) {
      std::string& hot_type = runner.side[hot].result.passes.sections[section].groups[group].channelType;
      std::string& cold_type = runner.side[cold].result.passes.sections[section].groups[group].channelType;
      if (cold_type.empty())
        cold_type = ChannelTypePartner(runner.plate, hot_type);
      else if (hot_type.empty() || !(ChannelTypeUnknown(hot_type) || ChannelTypeUnknown(cold_type)))
        hot_type = ChannelTypePartner(runner.plate, cold_type);
    }
}

/// Corrections exist for condensers and for dry evaporators.
void choose_corrections(const V7Runner& runner, RefCorrFile& corrections) {
  using Key = RefCorrFile::SideKey;
  // With a refrigerant on both sides neither case holds, and the key is `none`.
  const bool condenses = runner.duty.Side(hot).carries_refrigerant(),
             boils = runner.duty.Side(cold).carries_refrigerant();
  const bool condenser = condenses && !boils;
  const bool dry_evaporator = boils && !condenses && runner.duty.evaporatorMode == EvaporatorMode::expansion;
  const SideFluid& refrigerant = runner.side[condenser ? hot : cold].fluid;
  const Key key = condenser ? Key::hot : dry_evaporator ? Key::cold : Key::none;
  // Only a pure refrigerant is looked up by its component; a mixture passes `no_count`.
  corrections.Load(runner.plate.name, key, refrigerant.count() == 1 ? refrigerant.components.front().id : no_count);
}

// The passes are copied into the result before the types are completed, so the input keeps what
// was stated and the next plate starts from it again.
void ReadSettings(V7Runner& runner, RefCorrFile& corrections) {
  runner.channelModelOn = runner.context.settings.calculationFlag;
  runner.result.units = runner.item.minUnits;
  for (V7SideData& side : runner.side) side.result.passes = side.input.passes;
  complete_channel_types(runner);
  runner.outerWeldedBlinded = runner.item.blindOuterWelded && runner.plate.kind == PlateKind::semi_welded;
  runner.result.outerWeldedBlinded = runner.outerWeldedBlinded;
  if (runner.applicationMode == application::refrigeration) choose_corrections(runner, corrections);
}

/// A semi-welded pack may have its outer welded channels closed. They are left out of the rating, and put back after
/// it.
void change_outer_welded_channels(V7Runner& runner, int sign, int from_more_than) {
  // Called with -1 before the rating and +1 after it. A single-pass group gives up two channels, a
  // group in a section of more passes one: 20 channels in one pass are rated as 18 and stored as
  // 20. The limit of 2 on removal keeps a group from falling to zero.
  if (!runner.outerWeldedBlinded) return;
  for (V7SideData& side : runner.side) {
    // The first group decides for the whole side whether its channels are the welded ones.
    if (!side.result.passes.sections[0].groups[0].welded()) continue;
    for (PassSection& section : side.result.passes.sections)
      for (ChannelGroup& group : section.groups)
        if (group.channels > from_more_than) group.channels += sign * (section.passes == 1 ? 2 : 1);
  }
}

// The dew temperature starts out the same at every point. Gravity is switched off for a vapour
// with gases that enters superheated.
void prepare_hot_stream(V7SideData& side) {
  DutySide& stream = side.stream;
  stream.profile.temperature[0] = stream.StreamInletTemperature();
  stream.profile.dewTemperature.fill(side.fluid.dewTemperature);
  if (side.fluid.flowType == FlowType::condensable_with_gases && quality::is_superheated(stream.inletQuality.value))
    stream.gravityOn = false;
}

// The search runs as a rating of given arrangements. The type must be set back afterwards, since
// `design_pack` reads it again for the next plate.
int choose_stored_arrangement(V7Runner& runner) {
  runner.context.calcType = calc_type::rating;
  const int status = SearchArrangements(runner);
  runner.context.calcType = calc_type::design;
  return status;
}

// The velocities need the channel counts that the replay has just restored. Any status other than
// zero ends the sizing here.
int take_channel_model_sizing(V7Runner& runner) {
  if (const int status = ReplayStoredResults(runner)) return status;
  for (V7SideData& side : runner.side) FlowVelocities(runner, side);
  return designed;
}

/// Finds the pack where it is not given, and rates it.
int design_pack(V7Runner& runner) {
  // There are three ways through. A rating keeps its pack; a design from stock picks an
  // arrangement; any other design sizes the plate count. The first two, and a sizing without the
  // channel model, are then rated by `DesignCandidate`. A channel model sizing has its results
  // already and takes them from the kept run.
  PlateEntry& first_entry = runner.item.selected.front();
  const bool from_stock = !first_entry.channelSets.empty();
  if (runner.context.calcType != calc_type::design) {
    if (from_stock) first_entry.state = 0;
  } else if (const int status = from_stock ? choose_stored_arrangement(runner) : SizePlateCount(runner)) {
    return status;
  } else if (runner.channelModelOn && !from_stock) {
    return take_channel_model_sizing(runner);
  }
  const int status = DesignCandidate(runner);
  RemovePortLosses(runner);
  return status;
}

// Boiling liquid at 0 counts as wet, with a small tolerance for rounding; dry vapour at 1 does
// not.
bool is_wet(const QualifiedValue& quality) {
  return quality.value > -0.0001f && quality.value < 0.9999f;
}

// The inlet holds the pressure. With 1000000 Pa there and a drop of 20000, the outlet saturates at
// 980000 Pa, and its temperature is read from the vapour pressure curve at that pressure and the
// outlet quality.
void condenser_outlet_after_drop(V7SideData& side) {
  DutySide& stream = side.stream;
  if (!is_wet(stream.outletQuality)) return;
  const float pressure = stream.EffectiveInletPressure() - side.pressureDrop;
  stream.SetOutletPressureDefault(pressure);
  stream.SetOutletTemperatureDefault(side.fluid.vapourPressure.Inverse(pressure, stream.outletQuality.value));
}

// The mirror image of the condenser: the outlet holds the pressure, so 300000 Pa there and a drop
// of 20000 put the inlet at 320000.
void evaporator_inlet_before_drop(V7SideData& side) {
  DutySide& stream = side.stream;
  if (!is_wet(stream.inletQuality)) return;
  const float pressure = stream.EffectiveOutletPressure() + side.pressureDrop;
  stream.SetInletPressureDefault(pressure);
  stream.SetInletTemperatureDefault(side.fluid.vapourPressure.Inverse(pressure, stream.inletQuality.value));
}

// Here the inlet holds the pressure, as in a condenser, and the saturation pressure at the outlet
// is replaced in any case. The outlet pressure itself follows only for superheated vapour. A
// quality above 1 is cut to 1, so that the curve is read at its dry end.
void flashing_outlet_after_drop(V7SideData& side) {
  DutySide& stream = side.stream;
  const float pressure = stream.EffectiveInletPressure() - side.pressureDrop;
  stream.outletSaturationPressure = {pressure, false};
  if (quality::is_superheated(stream.outletQuality.value)) stream.outletPressure = {pressure, false};
  if (stream.outletQuality.known())
    stream.outletTemperature.Default(
        side.fluid.vapourPressure.Inverse(pressure, std::min(stream.outletQuality.value, 1.0f)));
}

/// A single refrigerant saturates at another temperature at the end that does not hold the pressure.
void saturation_after_pressure_drop(V7Runner& runner) {
  // The hot side is corrected on its own account, before the cold side's type can end the method.
  // It needs the pressure drops, so the rating must be over.
  if (runner.side[hot].fluid.flowType == FlowType::condensable) condenser_outlet_after_drop(runner.side[hot]);
  if (runner.side[cold].fluid.flowType != FlowType::condensable) return;
  if (runner.duty.evaporatorMode == EvaporatorMode::flashing)
    flashing_outlet_after_drop(runner.side[cold]);
  else
    evaporator_inlet_before_drop(runner.side[cold]);
}

/// The zone model's mean temperature difference: each point weighs as much as its share of the area.
double mean_temperature_difference(V7Runner& runner) {
  // Between the two profile splits the dew temperature drives the heat transfer, where one is
  // given; elsewhere it is the stream's own temperature.
  const DutySide& stream = runner.side[hot].stream;
  Points weighted;
  for (int position = 0; position < point_count; ++position) {
    const bool at_dew_point = position >= stream.profileSplit && position < stream.profileSplitOther &&
                              given(stream.profile.dewTemperature[position]);
    const double driving = (at_dew_point ? stream.profile.dewTemperature : stream.profile.temperature)[position];
    // A point that needs twice the average area per watt counts double: 0.0002 over 0.0001 is 2.
    weighted[position] =
        (driving - temperature_at(runner, cold, position)) * runner.zoneValue[position] / runner.areaPerWatt;
  }
  if (!leaves_superheated(runner)) return WeightedMean11(weighted);
  // Point 0 stands for the superheated end and is left out of the mean of the others. A weight of
  // 0.2 takes 0.8 of their term and 0.2 of point 0. The share is also kept on the cold side.
  const double weight = runner.side[cold].superheatShare = superheat_weight(runner);
  return std::lerp(0.9 * WeightedMean11(std::span(weighted).subspan(1)), double{weighted[0]}, weight);
}

void store_design(V7Runner& runner) {
  saturation_after_pressure_drop(runner);
  // With the channel model on, the difference was taken over with its results and must not be
  // replaced.
  if (!runner.channelModelOn) runner.meanTemperatureDifference = mean_temperature_difference(runner);
  // A load of 100000 W in one unit with 10 m2 and 5 K gives 2000 W/m2K. No area or no temperature
  // difference would give an infinite value or none at all, hence the check that follows.
  runner.overallK = runner.duty.heatLoad.value / runner.units / runner.totalArea / runner.meanTemperatureDifference;
  CheckFinite(runner.overallK);
  runner.side[hot].stream.profile.temperature[0] = runner.side[hot].stream.StreamInletTemperature();
  // Only now, when the coefficient rests on the rated pack, do the closed channels return, so that
  // the stored result counts them.
  change_outer_welded_channels(runner, +1, 0);

  NormalisePassConfigs(runner);
  StoreResults(runner);
  StoreFluidResults(runner);
  // The candidates of a search go without profile tables.
  if (!runner.context.inSearch)
    for (V7SideData& side : runner.side) BuildProfileTable(runner, side);

  // A cross-flow block needs a correction of its mean temperature difference, and no data file holds one.
  if (runner.plate.geometry == Geometry::block) {
    // The figures stay stored, but `Attach` will not rank the plate.
    runner.result.resultValid = false;
    runner.result.errorText += "\r\nLmtd correction factor not found!";
  }
}

// A numeric error comes first, because it can occur even when the status says designed.
std::string failure_text(const V7Runner& runner, int status) {
  if (runner.context.numericError) return "Numeric error has occured! Restart with <New Item>";
  switch (status) {
    case aborted:
      return "Aborted by user!";
    case no_channel_data:
      return "Could not find thermal data for selected channel type for " + runner.plate.name + "!";
    case no_start:
      return "Initialize Error: Try again!";
    case no_stored_result:
      return "Error reported from V7Calc!";
    default:
      return "No solution found!";
  }
}

// The channel types and the blinding flag come from the settings, so these are read before
// channels are taken off. After a failure `store_design` is skipped, so the rank label is set
// here.
void DesignCurrentPlate(V7Runner& runner, RefCorrFile& corrections) {
  ReadSettings(runner, corrections);
  change_outer_welded_channels(runner, -1, 2);
  prepare_hot_stream(runner.side[hot]);
  const int status = design_pack(runner);
  if (status == designed && !runner.context.numericError) return store_design(runner);
  runner.result.errorText = failure_text(runner, status);
  runner.result.rankLabel = runner.context.sink->PlateText(runner.entry.name.c_str(), runner.entry.altName.c_str());
}

/// The values of a duty that a rating changes.
class DutyValues {
 public:
  // Copies only the `StreamValues` part of each side, so later changes to the duty do not reach
  // it.
  explicit DutyValues(const Duty& duty) : sides_{duty.sides[hot], duty.sides[cold]}, heat_load_(duty.heatLoad) {}

  void put_into(Duty& duty) const {
    // The cast limits the assignment to that part; everything else in the side stays as it is.
    for (DutySide& side : duty.sides) static_cast<StreamValues&>(side) = sides_[side.index];
    duty.heatLoad = heat_load_;
  }

 private:
  // Hot first, then cold, so that `side.index` finds its own values.
  std::array<StreamValues, 2> sides_;
  QualifiedValue heat_load_;
};

// Ranks are shown relative to the best: with a best value of 200, 250 reads 1.25 and the best
// itself 1.00. A single valid result gets no number.
void label_ranks(ItemResults& results, float best_value) {
  for (ItemResult& result : results) {
    if (!result.resultValid)
      result.rankLabel += " No sol.";
    else if (results.size() > 1)
      result.rankLabel += ' ' + fixed_text(result.rankValue / best_value, 2);
  }
}

}  // namespace

// `results` must come with its entries in place, one for each plate to be tried and no more than
// are selected. For other calculation types the loop is skipped, and the item ends without a valid
// result.
void Attach(Duty& duty, Item& item, ItemResults& results, const ThLimitsFile& limits, RefCorrFile& corrections) {
  CalcContext& context = *duty.context;
  const bool rates = context.calcType == calc_type::design || context.calcType == calc_type::rating;
  std::optional<int> best;
  const DutyValues solved(duty);
  // Stands unchanged if no plate succeeds, so the duty then returns to its values from before the
  // loop.
  DutyValues shown = solved;
  for (int candidate = 0; rates && candidate < std::ssize(results); ++candidate) {
    context.currentCandidate = candidate;
    ItemResult& result = results[candidate] = {};
    const std::string name = item.selected[candidate].full_name();
    auto plate = limits.FindName(name);
    if (!plate) {
      // An unknown plate fails alone; the others are still tried.
      result.errorText = "Could not find thermal data for " + name + "!";
      continue;
    }
    solved.put_into(duty);  // every plate is offered the same duty
    V7Runner runner(duty, item, candidate, result, std::move(*plate), corrections);
    DesignCurrentPlate(runner, corrections);
    // On equal rank values the earlier plate stays the best.
    if (!result.resultValid || (best && result.rankValue >= results[*best].rankValue)) continue;
    best = candidate;
    // Taken at once, since the next candidate resets the duty.
    shown = DutyValues(duty);
  }
  shown.put_into(duty);
  if (best) label_ranks(results, results[*best].rankValue);
  // Comes after the chosen values are back, which would otherwise overwrite what it does to them.
  for (DutySide& stream : duty.sides) stream.CarrySubcooledInlet();
  item.resultValid = best.has_value();
  // Points at the best plate, or at the first when there is none.
  context.currentCandidate = best.value_or(0);
}

}  // namespace hxplate
