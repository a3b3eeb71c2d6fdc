/*
 * Finds a tag's number by its name without regard to case or padding; the first lookup fills the
 * table if nothing has filled it yet.
 */
#include "elements/tag_dictionary.h"

#include <string>
#include <unordered_map>

#include "base/text.h"

namespace elements {
namespace {

std::unordered_map<std::string, Int> dictionary;  // by upper-case name

}  // namespace

void build_tag_dictionary() {
  dictionary.clear();
  // Of two tags that share an upper-case name, emplace keeps the first.
  for (const Tag& tag : tags) dictionary.emplace(base::upper_case(tag.name), tag.number);
}

Int find_tag(std::string_view name) {
  if (dictionary.empty()) build_tag_dictionary();
  const auto found = dictionary.find(base::upper_case(without_padding(name)));
  return found == dictionary.end() ? 0 : found->second;
}

}  // namespace elements
