/*
 * Finds the channel type that faces a given one and decides which of the two goes to the hot side.
 * A table of names comes first, limited to types that the plate really has, and the build of the
 * plate helps out where the table has no answer. The pair is then turned according to the wishes,
 * where a property that both types share or that can't be compared has no say.
 */
#include "hxplate/plates/channel_pairs.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "base/types.h"
#include "hxplate/types/pass_config.h"

namespace hxplate {
namespace {

constexpr std::string_view known_types[] = {"HW", "HG", "MW", "MG", "LW", "LG", "H", "L", "MH", "ML", "HH",
                                            "LL", "SH", "NH", "AH", "AE", "AL", "E", "N", "SS", "M",  "WS"};

// A type and its partner. Of the two partners of AH the first that the plate has counts.
constexpr std::pair<std::string_view, std::string_view> partners[] = {
    {"HW", "HG"}, {"MW", "MG"}, {"LW", "LG"}, {"HG", "HW"}, {"MG", "MW"}, {"LG", "LW"}, {"H", "H"},   {"L", "L"},
    {"MH", "ML"}, {"ML", "MH"}, {"HH", "HH"}, {"LL", "LL"}, {"SH", "NH"}, {"NH", "SH"}, {"AH", "AE"}, {"AE", "AH"},
    {"P", "S"},   {"S", "P"},   {"E", "E"},   {"AH", "AL"}, {"AL", "AH"}, {"N", "N"},   {"SS", "SS"}, {"NN", "NN"},
    {"SN", "NS"}, {"NS", "SN"}, {"M", "M"},   {"WS", "WS"}, {"N4", "N4"}};

// The order of the fallbacks matters: a plate with inlet distributors pairs with its first channel
// type before the rule for two types, 0 with 1 and 1 with 0, is tried.
std::optional<int> partner_index(const Plate& plate, int index) {
  const std::string_view partner = ChannelTypePartner(plate, plate.channelTypes[index].name);
  if (!partner.empty()) return plate.ResolveSet(partner);
  if (plate.IsSpecialKind()) return 0;
  if (plate.channelTypes.size() == 2) return 1 - index;
  return std::nullopt;
}

/// Whether the first of two sizes in m is the larger one; nothing when they are as good as equal.
std::optional<bool> first_is_larger(float first, float second) {
  // Sizes up to 0.1 mm apart count as equal, so rounding in the data can't turn the pair.
  if (std::abs(first - second) <= 0.0001f) return std::nullopt;
  return first > second;
}

std::optional<bool> first_is_welded(PlateKind kind, std::string_view first, std::string_view second) {
  if (kind != PlateKind::semi_welded && kind != PlateKind::modular && kind != PlateKind::four_ports)
    return std::nullopt;
  if (is_welded(first)) return true;
  if (is_welded(second)) return false;
  return std::nullopt;
}

}  // namespace

// The list is separate from the partner table: "P" has a partner there and still counts as unknown
// here.
bool ChannelTypeUnknown(std::string_view type) {
  return std::ranges::find(known_types, without_padding(type)) == std::end(known_types);
}

std::string_view ChannelTypePartner(const Plate& plate, std::string_view type) {
  type = without_padding(type);
  // The search goes on when the plate lacks a partner: for AH on a plate with AL but no AE, the
  // first AH entry is passed over and the later one gives AL. The returned name points into the
  // table, so it outlives the plate.
  for (const auto& [one, partner] : partners)
    if (one == type && plate.ResolveSet(partner)) return partner;
  return {};
}

std::optional<ChannelPair> order_channel_pair(const Plate& plate, int index, HotSideWishes wishes) {
  const auto partner = partner_index(plate, index);
  if (!partner) return std::nullopt;
  const ChannelData &first = plate.channelTypes[index], &second = plate.channelTypes[*partner];
  ChannelPair pair{index, *partner};
  // Compares with the pair as it came, not as it stands after earlier turns. Two unmet wishes
  // therefore cancel out: {0, 1} becomes {1, 0} and then {0, 1} again.
  const auto grant = [&](std::optional<bool> first_has_it, bool wished) {
    if (first_has_it && *first_has_it != wished) std::swap(pair[0], pair[1]);
  };
  // With a diameter for every port, the channel's single connection size decides nothing.
  if (plate.kind != PlateKind::four_ports)
    grant(first_is_larger(first.channelPort, second.channelPort), wishes.biggestConnections);
  grant(first_is_larger(first.hydraulicDiameter, second.hydraulicDiameter), wishes.biggestGap);
  grant(first_is_welded(plate.kind, first.name, second.name), wishes.welded);
  return pair;
}

}  // namespace hxplate
