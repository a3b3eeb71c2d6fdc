/*
 * Computes a grid of cases: `read_map` turns start, end and step of four variables into counts,
 * and `run_mapping` moves the cards to each point, runs the calculation and adds a line to the
 * result file. The cards are changed in place, so a case starts from the cards of the one before,
 * and `MapPreStep` works with differences that survive this. A line is written in two halves, its
 * number before the run and its values after it.
 */
#include "hxcore/runs/series.h"

namespace hxcore {
namespace {

constexpr const char* result_file = "MAP.RES";
constexpr int variables = 4, most_cases = 100000;

struct MapPoint {
  double channels, flow, temperature, saturation_temperature;
};

struct Map {
  CardRecord start, step;
  std::array<int, variables> counts;
  int cases;

  /// The first variable runs fastest.
  MapPoint point(int index) const {
    double v[variables];
    // The index is read as a number with mixed bases. With counts 3 and 2 first, index 4 gives 4 %
    // 3 = 1 for the first variable, then 4 / 3 = 1 and 1 % 2 = 1 for the second: both stand one
    // step above their start.
    for (int j = 0; j < variables; index /= counts[j++]) v[j] = start[j + 1] + index % counts[j] * step[j + 1];
    return {v[0], v[1], v[2], v[3]};
  }
};

std::optional<Map> read_map() {
  CardFile file("MAP.DAT");
  const auto start = file.next(variables), end = file.next(variables), step = file.next(variables);
  if (!start || !end || !step) return std::nullopt;
  Map map{*start, *step, {}, 1};
  for (int j = 1; j <= variables; ++j) {
    // A step of zero or less holds the variable at its start, and an end below the start still
    // gives one case.
    const int count = map.step[j] > 0 ? std::max(1, whole(((*end)[j] - map.start[j]) / map.step[j] + 1.5)) : 1;
    // Dividing the limit, not multiplying the counts, keeps the product from overflowing. After
    // 1000 cases a count of 101 is refused, since 100000 / 1000 is 100.
    if (count > most_cases / map.cases) return std::nullopt;
    map.cases *= map.counts[j - 1] = count;
  }
  return map;
}

/// Moves both sides to the point; their ranges, the superheat and the difference of the channels stay.
void MapPreStep(const MapPoint& point, SideCard& secondary, SideCard& refrigerant) {
  // This needs the old `secondary.Nch`, so it comes before the assignment below. With 10 and 11
  // channels and a point of 20, the refrigerant gets 11 + 20 - 10 = 21.
  refrigerant.Nch += whole(point.channels) - secondary.Nch;
  secondary.Nch = whole(point.channels);
  secondary.M = point.flow;
  // Taken before the temperatures are overwritten. A side that neither evaporates nor condenses
  // keeps its temperatures, and so does the other side.
  const double range = std::abs(secondary.Tin - secondary.Tut), glide = std::abs(refrigerant.Pin - refrigerant.Put);
  if (refrigerant.evaporates()) {
    secondary.Tut = point.temperature;
    secondary.Tin = point.temperature + range;
    // The outlet moves by the change of `Put`, which must still hold the old value here. From
    // `Put` 2 and `Tut` 7 a point of 5 gives `Tut` 10, so the superheat stays 5.
    refrigerant.Tut += point.saturation_temperature - refrigerant.Put;
    refrigerant.Put = point.saturation_temperature;
    refrigerant.Tin = refrigerant.Pin = point.saturation_temperature + glide;
  } else if (refrigerant.condenses()) {
    secondary.Tin = point.temperature;
    secondary.Tut = point.temperature + range;
    // The same for a condenser, whose superheat lies at the inlet: `Pin` is overwritten only
    // afterwards.
    refrigerant.Tin += point.saturation_temperature - refrigerant.Pin;
    refrigerant.Pin = point.saturation_temperature;
    refrigerant.Tut = refrigerant.Put = point.saturation_temperature - glide;
  }
}

void begin_line(int index, const Workspace& work) {
  if (index % 20 == 0) {
    work.show(" MAPPING   Nchb       Mb       Tb       Ts     Xref        X        Q      dPb      dPr\n");
    work.show("  case#       #     kg/s        C        C              W      kPa      kPa\n");
  }
  // The file gets its heading once, while the screen repeats it after 20 cases.
  if (index == 0)
    write_file(result_file,
               " MAPPING   Nchb      Mb      Tb      Ts    Xref       X       Q     dPb     dPr\n"
               "  case#       #    kg/s       C       C                       W     kPa     kPa\n");
  const std::string number = formatted("%7i", index + 1);
  work.show(number);
  append_to_file(result_file, number);
}

void MapResultLine(const GlobalCard& global, int secondary, const Workspace& work) {
  using std::ranges::max, std::ranges::min;
  const int other = other_side(secondary);
  const SideCard& refrigerant = global.side[other];
  const ExternalData::Ends &b = work.result.ends(secondary), &r = work.result.ends(other);
  // These outlet values stand when the refrigerant keeps its phase. An evaporator shows the lowest
  // temperatures of the ends instead, a condenser the highest.
  std::array<double, 4> shown = {b.temperature[global.outlet_place(secondary)],
                                 r.saturation_temperature[global.outlet_place(other)],
                                 r.saturation_temperature[global.inlet_place(other)], refrigerant.Xut};
  if (refrigerant.evaporates())
    shown = {min(b.temperature), min(r.saturation_temperature), refrigerant.Xin, min(r.quality)};
  if (refrigerant.condenses())
    shown = {max(b.temperature), max(r.saturation_temperature), refrigerant.Xut, min(r.quality)};
  const std::string line =
      formatted(" %7i %7.2f %7.2f %7.2f %7.2f %7.2f %7.0f %7.1f %7.1f\n", global.side[secondary].Nch,
                global.side[secondary].M, shown[0], shown[1], shown[2], shown[3], work.result.heat_load * kilo,
                work.result.channel_drop[secondary].total, work.result.channel_drop[other].total);
  append_to_file(result_file, line);
  work.show(line);
}

}  // namespace

bool run_mapping(Cards& cards, ChannelCalculation& calculation, Workspace& work) {
  const auto map = read_map();
  if (!map) return work.fail(failure::reading_map);
  BySide<SideCard>& sides = cards.global.side;
  // Chosen once, since every run writes a flow into side 1.
  const int secondary = sides[side1].M != 0 ? side1 : side2;
  if (sides[secondary].M == 0) return work.fail(failure::no_flow);
  SideCard& refrigerant = sides[other_side(secondary)];
  const double refrigerant_flow = refrigerant.M;
  for (int index = 0; index < map->cases; ++index) {
    // The given flow goes back before each case, so that none inherits a flow from the run before.
    refrigerant.M = refrigerant_flow;
    MapPreStep(map->point(index), sides[secondary], refrigerant);
    // The kept difference can use up the refrigerant's channels: 12 and 11 at a point of 1 would
    // leave 1 + 11 - 12 = 0.
    if (std::min(sides[side1].Nch, sides[side2].Nch) < 1) return work.fail(failure::reading_map);
    begin_line(index, work);
    const bool succeeded = calculation.RunCalculation();
    // Written before the answer is tested, so that a failed case also completes its line.
    MapResultLine(cards.global, secondary, work);
    if (!succeeded) return false;
  }
  return true;
}

}  // namespace hxcore
