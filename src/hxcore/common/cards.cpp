/*
 * Turns the texts of the five card files into checked structures. The fluid cards come first, then
 * the plate, whose geometries fix how many channels the local card has to hold, and last the
 * global card. Within a card the records are read strictly in file order, and the counts in its
 * first record are checked before they steer any reading. The first card that fails sets its error
 * and ends the work, so a result exists only when all of them are sound.
 */
#include "hxcore/common/cards.h"

namespace hxcore {
namespace {

constexpr int most_fluid_rows = 42, most_geometries = 10;
// 30000 times 30000 is 900 million, which an int of 32 bits still holds.
constexpr int most_channels = 30000;  // also of modules: their product stays a whole number
constexpr int most_iteration_steps = 1000;
constexpr int mixture_points = 11;

// Both limits are included. When `most` lies below `least`, no count passes.
bool is_between(int count, int least, int most) {
  return count >= least && count <= most;
}

// `count` must be checked by the caller, as a negative one would become a huge size in reserve().
// After a failure `rows` keeps what was read so far.
bool ReadCardFile(CardFile& file, int count, int values, std::vector<CardRecord>& rows) {
  rows.reserve(count);
  for (int i = 0; i < count; ++i) {
    const auto row = file.next(values);
    if (!row) return false;
    rows.push_back(*row);
  }
  return true;
}

bool has_rows_of_its_kind(TableKind kind, int saturation, int liquid, int gas) {
  switch (kind) {
    case TableKind::liquid:
      return liquid >= 3;
    case TableKind::two_phase:
      return saturation >= 3 && liquid >= 3 && gas >= 3;
    case TableKind::gas:
      return gas >= 3;
    case TableKind::mixture:
      return saturation == mixture_points && liquid >= mixture_points && gas >= 3;
  }
  // Reached by a number from the file that is no kind of table; the card is then refused.
  return false;
}

std::optional<FluidCard> read_fluid(const std::string& text) {
  constexpr int other_two_phase_kind = 5;
  CardFile file(text);
  const auto head = file.next(7);
  if (!head) return std::nullopt;
  // whole() holds absurd numbers within a billion, so they fail the range checks below instead of
  // overflowing.
  const int type = whole((*head)[1]), saturation = whole((*head)[5]), liquid = whole((*head)[6]);
  const int gas = whole((*head)[7]);
  FluidCard card{type == other_two_phase_kind ? TableKind::two_phase : TableKind(type), *head, {}, {}, {}};
  const bool is_mixture = card.kind == TableKind::mixture;
  // The order matters: counts first, then the rows in the order of the file. All three tables
  // share 42 rows, so 11 of saturation and 20 of liquid leave at most 11 for gas. Rows of a
  // mixture carry two more values in the first two tables.
  const bool sound = is_between(saturation, 0, most_fluid_rows) && is_between(liquid, 0, most_fluid_rows) &&
                     is_between(gas, 0, most_fluid_rows - saturation - liquid) &&
                     has_rows_of_its_kind(card.kind, saturation, liquid, gas) &&
                     ReadCardFile(file, saturation, is_mixture ? 11 : 9, card.saturation) &&
                     ReadCardFile(file, liquid, is_mixture ? 10 : 8, card.liquid) &&
                     ReadCardFile(file, gas, 5, card.gas) && file.ends_well();
  if (!sound) return std::nullopt;
  return card;
}

std::optional<Plate> read_plate(const std::string& text) {
  CardFile file(text);
  const auto head = file.next(2);
  if (!head) return std::nullopt;
  const int geometries = whole((*head)[1]), zones = whole((*head)[2]);
  // No number of zones, or 0, means the most there can be. The third value is optional, since
  // next() asks for two only, and is 0 when it is missing.
  Plate plate{zones == 0 ? most_zones : zones, (*head)[3], {}};
  std::vector<CardRecord> rows;
  if (!is_between(geometries, 1, most_geometries) || !is_between(plate.zones, 1, most_zones) || plate.scale < 0 ||
      !ReadCardFile(file, geometries, 7, rows) || !file.ends_well())
    return std::nullopt;
  // The geometries must use up the plate's zones exactly. With 6 zones, 4 and 2 are accepted; 4
  // and 3 fail at the second geometry and 4 and 1 after the loop.
  int zones_left = plate.zones;
  for (const CardRecord& r : rows) {
    const Geometry g{r[1], r[2], r[3], r[4], r[5], r[6], whole(r[7]), {}};
    if (g.A <= 0 || g.L <= 0 || g.Fa <= 0 || g.Cw1 <= 0 || g.th < 0 || !is_between(g.zones, 1, zones_left))
      return std::nullopt;
    zones_left -= g.zones;
    plate.geometries.push_back(g);
  }
  if (zones_left != 0) return std::nullopt;
  return plate;
}

// Takes one record for the channel itself and then one for each of its regions.
bool read_channel(CardFile& file, LocalChannel& channel) {
  const auto head = file.next(9);
  if (!head) return false;
  const CardRecord& h = *head;
  channel = {h[1], h[2], h[3], h[4], {h[5], h[6], h[7], h[8], h[9]}, {}};
  for (SinglePhaseRegion& region : channel.regions) {
    const auto r = file.next(6);
    if (!r) return false;
    region = {(*r)[1], (*r)[2], (*r)[3], (*r)[4], (*r)[5], (*r)[6]};
  }
  // The first range has none before it from which it could take its laws.
  return channel.Dh > 0 && channel.Afi > 0 && channel.regions[0].CFp != 0 && channel.regions[0].CNu > 0;
}

bool read_channels(const std::string& text, Plate& plate) {
  CardFile file(text);
  for (Geometry& geometry : plate.geometries)
    for (LocalChannel& channel : geometry.channel)
      if (!read_channel(file, channel)) return false;
  // Asked only after the last channel, because it speaks of the record read last.
  return file.ends_well();
}

// Codes are compared exactly, so 2.5 is no mapping but `other`. 1 and -1 both mean sizing.
Mode mode_of(double code) {
  constexpr std::pair<double, Mode> modes[] = {
      {0, Mode::performance},      {1, Mode::sizing},     {-1, Mode::sizing}, {2, Mode::mapping},
      {3, Mode::correlation_test}, {4, Mode::simulation}, {5, Mode::rating}};
  for (const auto& [number, mode] : modes)
    if (code == number) return mode;
  return Mode::other;
}

SideCard side_card(const std::vector<CardRecord>& records, int side) {
  // Pack and duty records alternate between the sides, at 2 and 3 for side 1 and at 4 and 5 for
  // side 2. The later records stand in pairs, so the side is simply added.
  const CardRecord &pack = records[2 + 2 * side], &p = records[7 + side], &w = records[9 + side];
  const CardRecord& f = records[11 + side];
  SideCard card{};
  card.Nch = whole(pack[1]);
  card.dPMax = pack[2];
  // Limited first, so that any number in the file becomes one of the values from -1 to 1.
  card.FreeT = Free(std::clamp(whole(pack[3]), -1, 1));
  card.Sat = whole(pack[5]) != 0;
  card.set_duty(records[3 + 2 * side]);
  // The file's order differs from that of the fields: value 7 is U, and the outlet's values follow
  // it.
  card.ports = {.Din = p[1],
                .Dut = p[2],
                .Cin = p[3],
                .Cut = p[4],
                .fin = p[5],
                .fut = p[8],
                .Nin = p[6],
                .Nut = p[9],
                .U = p[7],
                .Astryp = p[10],
                .ksi = p[11]};
  card.wall = {{w[1], w[2], w[3], whole(w[4])}, {w[5], w[6], w[7], whole(w[8])}};
  card.prandtl = {f[1], f[2], f[3], f[4]};
  return card;
}

std::optional<GlobalCard> read_global(const std::string& text) {
  // Values that each record must have at least. The place in this list is the index that
  // side_card() and the lines below use, so a change here has to be made there too.
  constexpr int values_of_record[] = {1, 1, 5, 8, 5, 8, 7, 11, 11, 8, 8, 4, 4, 11, 11};
  CardFile file(text);
  std::vector<CardRecord> records;
  records.reserve(std::size(values_of_record));
  for (const int values : values_of_record)
    if (!ReadCardFile(file, 1, values, records)) return std::nullopt;
  // These references are taken after the last record was added; growth of the vector would make
  // them invalid.
  const CardRecord &duty = records[6], &e = records[13], &c = records[14];
  const GlobalCard card{.dlport = records[0][1],
                        .side = {side_card(records, side1), side_card(records, side2)},
                        .ZO = duty[1],
                        .Rf = duty[2],
                        .Z1 = duty[3],
                        .Margin = duty[4],
                        .mode = mode_of(duty[5]),
                        .Modules = whole(duty[6]),
                        .fkorr = duty[7],
                        .params = {e[1], e[2], e[3], e[4], e[5], e[6], e[7], e[8], e[9], e[10], e[11],
                                   c[1], c[2], c[3], c[4], c[5], c[6], c[7], c[8], c[9], c[10], c[11]}};
  const bool sound = file.ends_well() && is_between(card.side[side1].Nch, 1, most_channels) &&
                     is_between(card.side[side2].Nch, 1, most_channels) && is_between(card.Modules, 1, most_channels) &&
                     card.params.most_steps <= most_iteration_steps;
  if (!sound) return std::nullopt;
  return card;
}

}  // namespace

// Expects a record read with at least 8 values; any that are missing would be taken as 0.
void SideCard::set_duty(const CardRecord& record) {
  M = record[1];
  Tin = record[2];
  Tut = record[3];
  Pin = record[4];
  Put = record[5];
  Xin = record[6];
  Xut = record[7];
  g = record[8];
}

// A file that is missing gives an empty text here, and ReadCards() then reports it as that card's
// reading error.
CardTexts read_card_texts() {
  return {read_card_text("GLOBAL.DAT"),
          read_card_text("LOCAL.DAT"),
          read_card_text("GEO.DAT"),
          {read_card_text("FYS1.DAT"), read_card_text("FYS2.DAT")}};
}

std::optional<Cards> ReadCards(const CardTexts& texts, ErrorTable& errors) {
  const auto refuse = [&](const Failure& failure) {
    errors.set(failure);
    return std::nullopt;
  };
  auto fluid1 = read_fluid(texts.fluid[side1]);
  if (!fluid1) return refuse(failure::reading_fys1);
  auto fluid2 = read_fluid(texts.fluid[side2]);
  if (!fluid2) return refuse(failure::reading_fys2);
  auto plate = read_plate(texts.geo);
  if (!plate) return refuse(failure::reading_geo);
  // Fills the channels into the plate just read, so the geometries must be there already.
  if (!read_channels(texts.local, *plate)) return refuse(failure::reading_local);
  const auto global = read_global(texts.global);
  if (!global) return refuse(failure::reading_global);
  return Cards{*global, std::move(*plate), {std::move(*fluid1), std::move(*fluid2)}};
}

}  // namespace hxcore
