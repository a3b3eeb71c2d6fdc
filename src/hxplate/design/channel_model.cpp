/*
 * Puts a runner's pack through the channel model as text cards and carries the answer back into
 * the runner. `Run` builds the pack cards, `calculate` adds the fluid tables and starts the model,
 * and the results are then read from an area that the next run reuses. Channel counts are taken
 * over first, because the flow per channel divides by them. `CopyExternalData` keeps results and
 * nodes in the runner, so that `ReplayStoredResults` can repeat the same takeover later without a
 * new run.
 */
#include "hxplate/design/channel_model.h"

#include <algorithm>
#include <fstream>
#include <utility>

#include "base/formatter.h"
#include "base/text.h"
#include "hxcore/runs/driver.h"
#include "hxplate/design/card_files.h"
#include "hxplate/design/property_cards.h"
#include "hxplate/types/number_text.h"
#include "hxplate/zones/pack.h"
#include "hxplate/zones/thermal_design.h"
#include "platform/files.h"
#include "platform/paths.h"

namespace hxplate {
namespace {

// The model's pressure drops are multiplied by this on takeover: 25 kPa is held as 25000 Pa.
constexpr float kPa = 1000;

// ---- The files

/// "VerboseV7=1" in the section "[Calculation]" of this file keeps the cards of every run.
bool cards_are_kept() {
  // Without the file the loop reads no line, and no cards are kept.
  std::ifstream settings(platform::host_path("C:\\WINDOWS\\V7.INI"));
  bool in_section = false;
  for (std::string line; std::getline(settings, line);) {
    // Blanks, tabs and the carriage return go, also inside the line: " Verbose V7 = 1" becomes
    // "VERBOSEV7=1". The letter is unsigned, so that codes above 127 do not count as negative and
    // vanish too.
    std::erase_if(line, [](unsigned char letter) { return letter <= ' '; });
    line = base::upper_case(line);
    constexpr std::string_view key = "VERBOSEV7=";
    if (line.starts_with('[')) in_section = line == "[CALCULATION]";
    // The first such key in the section decides; later ones are not read.
    if (in_section && line.starts_with(key)) return leading_number(line.substr(key.size())) != 0;
  }
  return false;
}

/// Before its second run replaces GLOBAL.DAT, a verbose runner keeps it as GLOBAL.001, and so on.
void KeepNumberedCopy(const V7Runner& runner, std::string_view name) {
  // `Run` has already counted the run at hand, so at 1 there is no earlier card of this runner to
  // keep.
  if (!runner.verbose || runner.runCounter < 2) return;
  // The three letters of the extension give way to the number of the previous run: run 2 makes
  // 001, run 1001 makes 000, and run 1002 comes back to 001.
  const std::string copy =
      std::string(name.substr(0, name.size() - 3)) + base::format_value((runner.runCounter - 1) % 1000, "I3.3");
  // An old copy of that number, from an earlier session or before the count wrapped, would stand
  // in the way of the rename.
  platform::delete_file(copy);
  platform::rename_file(name, copy);
}

// Indexed by side, like the fluid cards themselves.
constexpr const char* fluid_card_names[] = {"FYS1.DAT", "FYS2.DAT"};

// The file is closed before the test, since buffered text may meet a full disk only then. Binary
// mode keeps the line ends as the card has them.
bool write_card(const std::string& name, const std::string& text) {
  std::ofstream card(name, std::ios::binary);
  card << text;
  card.close();
  return bool(card);
}

// A false answer travels up through `calculate` as "no status", which ends the run before the
// model is started with these cards.
bool keep_card(const V7Runner& runner, const std::string& name, const std::string& text) {
  if (write_card(name, text)) return true;
  runner.context.Error("Could not open " + name, "Channel model");
  return false;
}

// The old files are moved away before the first new one is written; in the other order the new
// cards would get the old number.
bool keep_pack_cards(const V7Runner& runner, const hxcore::CardTexts& cards) {
  for (const char* name : {"BLACKBOX.DAT", "GLOBAL.DAT", "LOCAL.DAT", "GEO.DAT"}) KeepNumberedCopy(runner, name);
  return keep_card(runner, "GLOBAL.DAT", cards.global) && keep_card(runner, "LOCAL.DAT", cards.local) &&
         keep_card(runner, "GEO.DAT", cards.geo);
}

// ---- The cards

bool fill_fluid_cards(const V7Runner& runner, const ExternalData* left_tables, hxcore::CardTexts& cards) {
  // The ranges follow from the two streams alone at first. After a run that left its tables, that
  // run's results are passed in as well to widen them.
  const FysRanges ranges = PropertyRanges(runner.side[hot].stream, runner.side[cold].stream, left_tables);
  for (const V7SideData& side : runner.side) {
    const std::optional<PhysTable> table = FillPhysTable(side.fluid, ranges[side.index]);
    if (!table) runner.context.Error("No property table for " + side.fluid.name, "Channel model");
    if (!table) return false;
    std::string& card = cards.fluid[side.index] = FysCard(*table);
    if (runner.verbose && !keep_card(runner, fluid_card_names[side.index], card)) return false;
  }
  // Reached only with both tables made, so a failure leaves the context with the pair of an
  // earlier run, not a mixture. `LeaveFluidCards` writes from here.
  runner.context.fluidCards = cards.fluid;
  return true;
}

// ---- The results

/// The nodes of the last run at the eleven plate positions.
ChannelNodes read_nodes(const ExternalData& data) {
  // Nodes count from 1. Were there 100 zones and a `last_point` of 10, the positions would take
  // nodes 1, 11, 21 up to 101, or the same nodes from 101 down.
  constexpr int last_node = hxcore::most_zones + 1, nodes_per_zone = hxcore::most_zones / last_point;
  // The arrow is a field of fixed width, so its size bounds the search instead of a terminating
  // zero.
  const bool from_hot_outlet = std::string_view(data.arrow[hot], sizeof data.arrow[hot]).find('<') != std::string::npos;
  const auto at_positions = [&](int block, int row) {
    const float* values = ProfileW4K(block, row);
    Points points;
    for (int position = 0; position < point_count; ++position)
      points[position] =
          values[from_hot_outlet ? last_node - nodes_per_zone * position : 1 + nodes_per_zone * position];
    return points;
  };

  // The profiles come from the shared area and not from `data`, so this must be called while
  // `data` still belongs to the last run.
  ChannelNodes nodes;
  nodes.heatFlux = at_positions(hxcore::block::side2, hxcore::row::heat_flux);
  for (const int side : both_sides) {
    nodes.coefficient[side] = at_positions(side, hxcore::row::film_coefficient);
    nodes.wallTemperature[side] = at_positions(side, hxcore::row::wall_temperature);
    const float* walls = ProfileW4K(side, hxcore::row::wall_temperature);
    // The extremes cover every node from 1 to the last, so they can lie outside the values at the
    // eleven positions.
    const auto [coldest, warmest] = std::minmax_element(walls + 1, walls + last_node + 1);
    nodes.coldestWall[side] = *coldest;
    nodes.warmestWall[side] = *warmest;
  }
  return nodes;
}

// A pack has one plate more than channels: 20 and 21 channels make 42 plates.
void TakeChannelResults(V7Runner& runner, const ExternalData& data) {
  int plates = 1;
  for (V7SideData& side : runner.side) {
    const int s = side.index, channels = int(data.channels[s]);
    side.pressureDrop = side.result.totalPressureDrop = data.total_drop[s] * kPa;
    side.result.passes.sections[0].groups[0].channels = channels;
    side.channels = float(channels);
    plates += channels;
  }
  runner.result.plates = plates;
}

void take_side_results(V7Runner& runner, V7SideData& side, const ExternalData& data) {
  const int s = side.index;
  // Needs the channel count from `TakeChannelResults`. A flow of 12 over 20 channels in each of 2
  // units gives 0.3.
  side.flowPerChannel = side.stream.massFlow.value / side.channels / float(runner.units);
  side.portPressureDrop = {data.inlet_port_drop[s] * kPa, data.outlet_port_drop[s] * kPa};
  side.portLossDrop = side.connectionPressureDrop = {0, 0};

  ItemResultSide& result = side.result;
  result.frictionDrop = data.channel_drop[s].friction * kPa;
  result.gravityDrop = data.channel_drop[s].gravity * kPa;
  result.accelerationDrop = data.channel_drop[s].acceleration * kPa;
  side.channelPressureDrop = result.frictionDrop + result.gravityDrop + result.accelerationDrop;
  // Only a side whose quality is the same at both ends gets its wall shear from `figure`;
  // otherwise it is 0.
  const bool one_phase = data.ends(s).quality[inlet] == data.ends(s).quality[outlet];
  result.wallShear = one_phase ? data.figure[s] : 0;
}

void take_nodes(V7Runner& runner, const ChannelNodes& nodes) {
  // A value of zero or below answers 0 instead of an infinite or negative inverse.
  const auto inverse = [](float value, float numerator) { return value > 0 ? numerator / value : 0; };
  for (int position = 0; position < point_count; ++position) {
    // The area per watt, from a flux in kW: 20 gives 0.00005. The sign is dropped, as only the
    // size counts for the area.
    runner.zoneValue[position] = inverse(std::abs(nodes.heatFlux[position]), 0.001f);
    for (V7SideData& side : runner.side) {
      side.resistance[position] = inverse(nodes.coefficient[side.index][position], 1);
      // Resistances are stored by plate position, wall temperatures by the index that `position`
      // gives for the side; the two must not be read with the same index.
      side.wallTemperature[runner.position(side.index, position)] = nodes.wallTemperature[side.index][position];
    }
  }
  for (V7SideData& side : runner.side) {
    side.result.minWallTemperature = nodes.coldestWall[side.index];
    side.result.maxWallTemperature = nodes.warmestWall[side.index];
  }
}

void TakeResults(V7Runner& runner, const ExternalData& data, const ChannelNodes& nodes) {
  for (V7SideData& side : runner.side) take_side_results(runner, side, data);
  take_nodes(runner, nodes);
  runner.meanTemperatureDifference = data.mean_temperature_difference;
  // Percent become a fraction: 12 is held as 0.12.
  runner.areaMargin = data.heat_margin * 0.01f;
  if (runner.side[hot].two_phase()) runner.side[hot].condensateTemperature = data.side1.temperature[outlet];

  DutySide& cold_stream = runner.side[cold].stream;
  // The inlet is the first of the cold pair in co-current flow and the second otherwise. It fills
  // in only a temperature that is not known yet.
  const int place_of_inlet = runner.duty.coCurrent ? 0 : 1;
  if (!cold_stream.inletTemperature.known()) cold_stream.SetInletTemperatureDefault(data.pair[cold][place_of_inlet]);
}

/// None without a card. A run that left the property tables gets one more with wider ones.
std::optional<int> calculate(V7Runner& runner, hxcore::CardTexts cards) {
  if (runner.verbose && !keep_pack_cards(runner, cards)) return {};
  if (!fill_fluid_cards(runner, nullptr, cards)) return {};
  // The cards are copied here, because a second run needs the pack cards again with other fluid
  // tables.
  const int status = hxcore::calculate(cards, runner.context.sink);
  if (status != hxcore::status::off_limits) return status;
  // The results of the first run must be used before the second one replaces them. The second
  // status is final, even if it is off limits again.
  if (!fill_fluid_cards(runner, ResultsW4K(), cards)) return {};
  return hxcore::calculate(std::move(cards), runner.context.sink);
}

}  // namespace

int Run(V7Runner& runner, ShortValue oddChannelSide, ShortValue plateCount) {
  // Looked up once for each context, so a change of the settings file does not reach a context
  // that has already run.
  if (!runner.context.keepsCards) runner.context.keepsCards = cards_are_kept();
  runner.verbose = *runner.context.keepsCards;
  // Counted before the cards are made, as the numbered copies depend on it.
  ++runner.runCounter;
  const auto status =
      calculate(runner, {GlobalCard(runner, oddChannelSide, plateCount), LocalCard(runner), GeoCard(runner), {}});
  if (!status) return hxcore::status::unreadable_card;

  const ExternalData& data = *ResultsW4K();
  TakeChannelResults(runner, data);
  if (*status == hxcore::status::ok) TakeResults(runner, data, read_nodes(data));
  return *status;
}

// Must follow the run it is to keep, before another one overwrites the shared area. Without
// results the earlier copy stays.
void CopyExternalData(V7Runner& runner) {
  if (const ExternalData* data = ResultsW4K()) {
    runner.storedResult = *data;
    runner.storedNodes = read_nodes(*data);
  }
  for (const char* name : {"BLACKBOX.DAT", "FEL.DAT"}) KeepNumberedCopy(runner, name);
}

// The nodes come from the runner too, since the shared profiles may belong to a later run by now.
// A pack without area tells that nothing usable was kept.
int ReplayStoredResults(V7Runner& runner) {
  TakeChannelResults(runner, runner.storedResult);
  TakeResults(runner, runner.storedResult, runner.storedNodes);
  runner.totalArea = heat_transfer_area(runner);
  return runner.totalArea > 0 ? design_status::designed : design_status::no_stored_result;
}

// A side without a card keeps whatever file is on disk. A failed write is not reported, but leaves
// no complete old card behind, as that was deleted first.
void LeaveFluidCards(const CalcContext& context) {
  for (const int side : both_sides) {
    const std::string& card = context.fluidCards[side];
    if (card.empty()) continue;
    // The old one goes first: it must never pass for this duty's, and to overwrite it can take longer than the rating.
    platform::delete_file(fluid_card_names[side]);
    write_card(fluid_card_names[side], card);
  }
}

}  // namespace hxplate
