/*
 * Reads plate models from a data file of fixed 96-byte records. Open loads the bytes and takes the
 * number of names from the header; FindName scans the name records behind it and decodes a plate's
 * data when asked. A plate is a main record, its auxiliary records, a pair of law records for each
 * set, and then the data records that the sets refer to by number. Reads go through record_at, so
 * a file that ends early gives no plate instead of a half-filled one.
 */
#include "hxplate/plates/plate_limits.h"

#include <algorithm>
#include <cmath>

#include "base/types.h"
#include "hxplate/types/packed_file.h"

namespace hxplate {
namespace {

constexpr std::size_t record_length = 96;
constexpr int header_record = 1;
constexpr char matches_any_name = '<', viscous_set_follows = '>';

// Numbers count from 0, so record 1 is bytes 96 to 191 and needs a file of at least 192 bytes. A
// cut-off record at the end counts as missing.
std::optional<PackedRecord> record_at(std::string_view file, int number) {
  if (number < 0 || (number + 1) * record_length > file.size()) return std::nullopt;
  return PackedRecord{file.substr(number * record_length, record_length)};
}

/// The file holds the factor of the last range alone: the others follow from the law being continuous.
PowerLaw read_law(PackedRecord record, std::size_t offset, float exponent_sign, float scale) {
  constexpr int last = PowerLaw::ranges - 1;
  PowerLaw law;
  // The file counts ranges from 1. Both 0 and 1 start with the first range, but 0 also replaces
  // its bound by 0.01 below.
  law.first = std::clamp(record.integer(offset) - 1, 0, last);
  for (int i = 0; i <= last; ++i) {
    law.bound[i] = record.real(offset + 2 + 8 * i);
    law.exponent[i] = exponent_sign * record.real(offset + 6 + 8 * i);
  }
  if (record.integer(offset) == 0) law.bound[0] = 0.01f;
  law.factor[last] = record.real(offset + 34) * scale;
  // Goes downwards because each factor needs the one above it, which also carries the scale along.
  // With a bound of 100, exponents 0.25 and 0.75 and an upper factor of 0.1, the lower factor is
  // 100^0.5 × 0.1 = 1, and both laws give 3.16 at 100.
  for (int i = last - 1; i >= law.first; --i)
    law.factor[i] = std::pow(law.bound[i + 1], law.exponent[i + 1] - law.exponent[i]) * law.factor[i + 1];
  return law;
}

ChannelSet read_set(PackedRecord heat, PackedRecord friction, PackedRecord data) {
  ChannelSet set{.widthValue = data.real(4),
                 .hydraulicDiameter = data.real(24) * 0.001f,
                 .plateArea = data.real(12),
                 .areaRatio = data.real(16),
                 .heat = read_law(heat, 8, 1, 1),
                 .friction = read_law(friction, 4, -1, 1e6f),
                 .prandtl = {data.real(32), data.real(36), data.real(40), data.real(68)},
                 .heatWall = data.at<WallExponent>(44),
                 .frictionWall = data.at<WallExponent>(56),
                 .channelPort = data.real(20),
                 .neckArea = {data.real(72), data.real(76)},
                 .restrictionFactor = data.real(8),
                 .restrictionArea = data.real(28),
                 .finThickness = data.real(80),
                 .finLength = data.real(84),
                 .finAreaRatio = data.real(88),
                 .lengthShare = data.real(0)};
  // Exponents like 1/3 may be stored as their reciprocal.
  if (set.prandtl.t > 2) set.prandtl.t = 1 / set.prandtl.t;
  // With a negative b, the exponent is used as stored.
  if (set.heatWall.c > 1 && set.heatWall.b >= 0) set.heatWall.c = 1 / set.heatWall.c;
  return set;
}

/// The `count` sets behind record `before`. False when the file ends too early.
bool read_channel_types(std::string_view file, int before, int count, std::vector<ChannelData>& types) {
  bool continues = false;
  for (int number = 1; number <= count; ++number) {
    // The law records of all sets come first, then the data records, counted from 1. With `before`
    // 10 and 3 sets, set 2 has its laws in records 13 and 14, and data number 1 is record 17.
    const auto heat = record_at(file, before + 2 * number - 1), friction = record_at(file, before + 2 * number);
    if (!heat || !friction) return false;
    const auto data = record_at(file, before + 2 * count + heat->integer(6));
    if (!data) return false;
    const ChannelSet set = read_set(*heat, *friction, *data);
    // This set belongs to the type before it, so `types` can end up shorter than `count`. Its own
    // name and code are not looked at, so a type gets at most one viscous set.
    if (continues) {
      types.back().viscous = set;
      continues = false;
      continue;
    }
    std::string_view name = heat->text(0, 4);
    if (name.starts_with(matches_any_name)) name.remove_prefix(1);
    const char code = heat->bytes[4];
    types.push_back({set, std::string(name), code == matches_any_name, std::nullopt});
    continues = code == viscous_set_follows;
  }
  return true;
}

bool read_plate(std::string_view file, int number, Plate& plate) {
  const auto main = record_at(file, number);
  if (!main) return false;
  const int auxiliary_count = main->integer(10);
  plate.channelFlag = main->integer(14) != 0;
  plate.defaultChannels = main->integer(16);
  plate.kind = main->at<PlateKind>(28);
  plate.maxPlates = main->integer(36);
  plate.defaultPortDiameter = main->real(38);
  plate.plateDimension = main->real(46);
  plate.geometry = main->at<Geometry>(54);
  // The last auxiliary record is the one read: eight port values, then six costs from byte 32.
  // Other plates keep both as not given. The upper-case comparison lets a lower-case letter count
  // as well.
  if (auxiliary_count == 1 || std::toupper(main->at<unsigned char>(28)) == static_cast<char>(PlateKind::four_ports)) {
    const auto auxiliary = record_at(file, number + auxiliary_count);
    if (!auxiliary) return false;
    plate.portValue = auxiliary->at<decltype(plate.portValue)>(0);
    plate.cost = auxiliary->at<decltype(plate.cost)>(32);
  }
  // The sets start right behind the auxiliary records: for main record 20 with one auxiliary, the
  // first heat law is record 22.
  return read_channel_types(file, number + auxiliary_count, main->integer(12), plate.channelTypes);
}

}  // namespace

// Everything from an earlier file is dropped first, so a failed opening can't leave old plates to
// be found.
ThLimitsFile::Opened ThLimitsFile::Open(std::string_view place) {
  *this = {};
  auto bytes = read_data_file(place, "THLIMITS.BNR");
  if (!bytes) return Opened::missing;
  bytes_ = std::move(*bytes);
  const auto header = record_at(bytes_, header_record);
  if (!header || header->integer(4) < 0) return Opened::empty;
  name_count_ = header->integer(4);
  return Opened::yes;
}

std::optional<Plate> ThLimitsFile::FindName(std::string_view name) const {
  name = without_padding(name);
  for (int index = 1; index <= name_count_; ++index) {
    const auto entry = record_at(bytes_, header_record + index);
    if (!entry) break;
    if (entry->text(0, 8) != name) continue;
    Plate plate;
    plate.name = name;
    const int data_index = entry->integer(24);  // below 0: the model has no data records
    // Data numbers count from the end of the names: with 500 names, data number 10 is record 511.
    // When the data can't be read in full, the name counts as not found.
    if (data_index >= 0 && !read_plate(bytes_, header_record + name_count_ + data_index, plate)) break;
    return plate;
  }
  return std::nullopt;
}

}  // namespace hxplate
