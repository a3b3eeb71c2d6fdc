#pragma once
#include <array>
#include <string>
#include <string_view>

#include "hxplate/types/values.h"

// How the channels of one side are put together.

namespace hxplate {

/// The second letter of a channel type tells a welded channel from a gasketed one.
constexpr bool is_welded(std::string_view type) {
  return type.size() > 1 && type[1] == 'W';
}
constexpr bool is_gasketed(std::string_view type) {
  return type.size() > 1 && type[1] == 'G';
}

/// Channels of one type within a pass.
struct ChannelGroup {
  ShortValue channels = no_count;  ///< per pass
  std::string channelType;         ///< "H", "MW", ...: at most four letters

  bool operator==(const ChannelGroup&) const = default;
  bool welded() const { return is_welded(channelType); }
  bool gasketed() const { return is_gasketed(channelType); }
};

/// Passes that are alike. The second group is used where two channel types are mixed.
struct PassSection {
  ShortValue passes = no_count;
  std::array<ChannelGroup, 2> groups;

  bool operator==(const PassSection&) const = default;
};

enum class Grouping { single = 0, two_sections = 1, mixed = 2, not_valid = 3 };

/// The pass arrangement of one side. The second section is used where the passes differ in size.
struct PassConfig {
  std::array<PassSection, 2> sections;

  bool operator==(const PassConfig&) const = default;
  int ChannelTotal() const;
  int PassTotal() const;
  /// "1*20 HH", "2*(10HH+5LL)" for mixed groups, "2*8+1*4 LL" for two sections.
  std::string GroupingText() const;
  /// The form that the counts have.
  Grouping grouping() const;
  /// Empties what the form does not use, and marks as not given what it needs and lacks.
  void reset_to(Grouping form);
};

}  // namespace hxplate
