#pragma once
#include <array>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "hxplate/plates/channel_data.h"
#include "hxplate/types/values.h"

namespace hxplate {

/// How a plate is built. A data file may hold any other letter.
enum class PlateKind : char {
  brazed = 'C',
  brazed_large = 'B',
  brazed_variant = 'c',
  brazed_seven = '7',
  semi_welded = 'W',
  modular = 'H',     // welded modules of four channels
  four_ports = 'E',  // every port and connection has a diameter of its own
  gasketed = 'M',
  fused = 'Z',
};

enum class Geometry : short {
  chevron = 0,
  double_wall = 1,  // adds a wall resistance
  distributor = 2,
  distributor_variant = 3,
  finned = 15,
  finned_area = 16,  // the fins count as area
  wide_gap = 18,
  block = 20,  // welded cross-flow block
};

/// A plate model as THLIMITS.BNR describes it. The defaults are those of a model without data records.
struct Plate {
  std::string name;
  PlateKind kind = PlateKind::brazed_large;
  Geometry geometry = Geometry::chevron;
  bool channelFlag = false;  // the pack has two more plates, and its outer channels are the other kind
  int maxPlates = 640;
  int defaultChannels = no_count;
  float defaultPortDiameter = -1;    // m; its magnitude counts
  float plateDimension = not_given;  // m, between the ports
  /// `four_ports`: four port and four connection diameters in mm. Else [0] and [4] are the loss coefficients of the
  /// inlet and the outlet port.
  std::array<float, 8> portValue{not_given, not_given, not_given, not_given,
                                 not_given, not_given, not_given, not_given};
  std::array<float, 6> cost{not_given, not_given, not_given, not_given, not_given, not_given};
  std::vector<ChannelData> channelTypes;

  /// The index of a channel type. Trailing blanks don't count.
  std::optional<int> ResolveSet(std::string_view channel_type) const;

  /// The data of a channel type, or null.
  const ChannelData* ReadChannelData(std::string_view channel_type) const;

  /// How many of the channel types a design chooses from.
  int SetCountForKind() const;

  /// Whether the channels have an inlet distributor.
  bool IsSpecialKind() const;

  bool finned() const { return geometry == Geometry::finned || geometry == Geometry::finned_area; }

  /// Channel counts are multiples of this.
  int channel_step() const { return kind == PlateKind::modular ? 4 : 1; }
};

}  // namespace hxplate
