/*
 * Finds the factor by which a refrigerant's heat transfer is corrected for a plate model. Open
 * keeps the file's bytes, Load picks one block of entries out of them, and Factor interpolates in
 * those entries. The calls go in this order, since Open also resets the side and the entries.
 */
#include "hxplate/plates/refrigerant_corrections.h"

#include <algorithm>
#include <cmath>

#include "hxplate/types/packed_file.h"

namespace hxplate {
namespace {

constexpr std::size_t head_length = 16, entry_length = 38;
constexpr int any_fluid = -1;

}  // namespace

// Outside its range the plate count is held at the nearest limit, so the polynomial is not
// extrapolated: with limits 10 and 50, 80 plates count as 50.
double RefCorrFile::Entry::value(int plates) const {
  const int count = std::min(std::max(plates, fewest_plates), most_plates);
  double sum = 0;
  for (float coefficient : polynomial) sum = sum * count + coefficient;
  return sum;
}

bool RefCorrFile::Open(std::string_view place) {
  *this = {};
  bytes_ = read_data_file(place, "REFCORR.BNR");
  return bytes_.has_value();
}

std::optional<std::vector<RefCorrFile::Entry>> RefCorrFile::find_block(std::string_view plate_name, int fluid) const {
  for (std::string_view rest = *bytes_; rest.size() >= head_length;) {
    const PackedRecord head{rest};
    // A negative count is taken as 0, so each pass moves on by at least the head; 3 entries give
    // 16 + 3 × 38 = 130 bytes.
    const std::size_t length = head_length + std::max(head.integer(14), 0) * entry_length;
    if (length > rest.size()) break;
    if (head.text(0, 10) == plate_name && head.integer(10) == static_cast<int>(side_) && head.integer(12) == fluid) {
      std::vector<Entry> entries;
      for (std::size_t at = head_length; at < length; at += entry_length) {
        const PackedRecord entry{rest.substr(at)};
        entries.push_back(
            {entry.bytes[0], entry.real(10), entry.integer(14), entry.integer(16), entry.at<std::array<float, 5>>(18)});
      }
      return entries;
    }
    rest.remove_prefix(length);
  }
  return std::nullopt;
}

void RefCorrFile::Load(std::string_view plate_name, SideKey side, int fluid) {
  side_ = side;
  entries_.reset();
  if (!bytes_ || side == SideKey::none) return;
  entries_ = find_block(plate_name, fluid);
  // Only a missing block leads here. A block found without entries stays chosen, and Factor then
  // reports unfit_channel_type.
  if (!entries_) entries_ = find_block(plate_name, any_fluid);
}

RefCorrFile::Correction RefCorrFile::Factor(std::string_view channel_type, float temperature, int plates) const {
  if (!bytes_) return {1, Finding::no_file};
  if (!entries_) return {};
  const Entry *below = nullptr, *above = nullptr;
  for (const Entry& entry : *entries_) {
    if (!channel_type.starts_with(entry.corrugation)) continue;
    if (entry.temperature <= temperature) {
      if (!below || entry.temperature > below->temperature) below = &entry;
    } else if (!above || entry.temperature < above->temperature) {
      above = &entry;
    }
  }
  if (!below && !above) return {1, Finding::unfit_channel_type};
  // Beyond the coldest or hottest fitting entry the nearest one is used alone.
  if (!below) below = above;
  if (!above) above = below;

  double value = below->value(plates);
  if (above != below)
    value +=
        (temperature - below->temperature) / (above->temperature - below->temperature) * (above->value(plates) - value);
  const bool too_many = plates > std::min(below->most_plates, above->most_plates);
  // Halfway between entries of 1.0 and 1.4 the value is 1.2, and 1.2^(5/9) gives a factor of about
  // 1.107.
  return {static_cast<float>(std::pow(value, 5.0 / 9)), too_many ? Finding::too_many_plates : Finding::none};
}

}  // namespace hxplate
