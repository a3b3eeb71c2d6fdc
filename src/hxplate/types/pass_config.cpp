/*
 * Counts, describes and classifies the pass arrangement of one side, and fits it to a chosen form.
 * A count of zero or below, no_count included, means unused; grouping reads the form from that,
 * and reset_to works the other way round, from the form to the counts.
 */
#include "hxplate/types/pass_config.h"

#include <algorithm>

namespace hxplate {

int PassConfig::ChannelTotal() const {
  int total = 0;
  // The clamps keep the negative no_count out of the products: 2 passes with groups of 10 and 5
  // channels, and an unused second section, give 30.
  for (const PassSection& section : sections)
    for (const ChannelGroup& group : section.groups) total += std::max(section.passes, 0) * std::max(group.channels, 0);
  return total;
}

int PassConfig::PassTotal() const {
  return std::max(sections[0].passes, 0) + std::max(sections[1].passes, 0);
}

std::string PassConfig::GroupingText() const {
  using std::to_string;
  const auto& [first, second] = sections;
  const auto& [main, mixed_in] = first.groups;
  const std::string start = to_string(first.passes) + "*", channels = to_string(main.channels);
  if (second.passes > 0) {
    return start + channels + "+" + to_string(second.passes) + "*" + to_string(second.groups[0].channels) + " " +
           main.channelType;
  }
  if (mixed_in.channels > 0) {
    return start + "(" + channels + main.channelType + "+" + to_string(mixed_in.channels) + mixed_in.channelType + ")";
  }
  return start + channels + " " + main.channelType;
}

Grouping PassConfig::grouping() const {
  const auto& [first, second] = sections;
  const bool mixed = first.groups[1].channels > 0;
  // A mixture in the second section fits no form; one in the first section is accepted only while
  // the second is unused.
  if (second.groups[1].channels > 0) return Grouping::not_valid;
  if (second.passes > 0 || second.groups[0].channels > 0) return mixed ? Grouping::not_valid : Grouping::two_sections;
  if (mixed) return Grouping::mixed;
  return first.passes > 0 || first.groups[0].channels > 0 ? Grouping::single : Grouping::not_valid;
}

void PassConfig::reset_to(Grouping form) {
  if (form == Grouping::not_valid) {
    *this = {};
    return;
  }
  const ChannelGroup unused{0, ""};
  // Zero cannot stand for a count that is needed, so it becomes no_count. Parts that the form
  // leaves unused are set to 0 afterwards.
  const auto ask_for = [](ShortValue& count) {
    if (count == 0) count = no_count;
  };
  for (PassSection& section : sections) {
    ask_for(section.passes);
    ask_for(section.groups[0].channels);
    ask_for(section.groups[1].channels);
    if (form != Grouping::mixed) section.groups[1] = unused;
  }
  if (form != Grouping::two_sections) sections[1] = {0, {unused, unused}};
}

}  // namespace hxplate
