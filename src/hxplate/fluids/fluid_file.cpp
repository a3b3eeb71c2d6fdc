/*
 * Holds the fluid database in memory as raw bytes and unpacks one record at a time on request.
 * `Open` checks the version number at the head and keeps what follows it; `FindById` then walks
 * through the records of fixed size, compares the id at the start of each and decodes only the one
 * that matches.
 */
#include "hxplate/fluids/fluid_file.h"

#include <cstdint>
#include <cstring>

#include "hxplate/types/packed_file.h"

namespace hxplate {
namespace {

constexpr std::int16_t file_version = 1;
// `ReadRecord` consumes 234 of these bytes. The last 12 are passed over, because the search
// advances by the full record size.
constexpr std::size_t record_size = 246, name_width = 20;

/// Takes the fields of a record in their order; they lie without padding.
class FieldReader {
 public:
  explicit FieldReader(const char* bytes) : next_(bytes) {}

  template <class Field>
  Field take() {
    Field field;
    // Without padding a float may lie at an odd alignment, such as the temperatures at offset 26,
    // so the bytes are copied instead of read through a cast pointer.
    std::memcpy(&field, next_, sizeof field);
    next_ += sizeof field;
    return field;
  }

  // The comma fold runs from left to right, so the arguments must stand in the order of the file.
  template <class... Fields>
  void read(Fields&... fields) {
    ((fields = take<Fields>()), ...);
  }

 private:
  const char* next_;
};

FluidData ReadRecord(FieldReader fields) {
  FluidData data;
  data.id = fields.take<std::int32_t>();
  const auto name = fields.take<std::array<char, name_width>>();
  data.name.assign(name.begin(), std::ranges::find(name, '\0'));
  data.modelCode = fields.take<std::int16_t>();
  fields.read(data.temperatures, data.limits.lower, data.limits.upper, data.density, data.specificHeat,
              data.conductivity, data.viscosity, data.consistencyIndex, data.flowIndex);
  data.newtonian = fields.take<std::int16_t>() != 0;
  data.gasFlag = fields.take<std::int16_t>() != 0;
  // 25 % becomes 0.25. A value that is not given skips the scaling and stays not given.
  if (const float percent = fields.take<float>(); given(percent)) data.defaultConcentration = percent * 0.01f;
  float spare;
  fields.read(data.concentration, spare, spare, data.criticalTemperature, data.criticalPressure, data.molecularWeight,
              data.diffusionVolume);
  VapourData& vapour = data.vapour;
  fields.read(vapour.temperatures, vapour.limits.lower, vapour.limits.upper, vapour.specificHeat, vapour.conductivity,
              vapour.viscosity, vapour.saturationPressure, vapour.latentHeat);
  return data;
}

}  // namespace

FluidDataFile::OpenStatus FluidDataFile::Open(std::string_view folder, std::string& message, std::string_view name) {
  // Old content goes first, so after a failed `Open` a search finds nothing.
  message.clear();
  records_.clear();
  folder_ = folder;
  if (!folder_.empty() && folder_.back() != '\\') folder_ += '\\';
  const std::string path = folder_ + std::string(name);

  const std::optional<std::string> bytes = read_file(path);
  if (!bytes) {
    message = "Could not open " + path + "!";
    return OpenStatus::missing;
  }
  if (bytes->size() < sizeof file_version || PackedRecord{*bytes}.integer(0) != file_version) {
    message = "Wrong version of FL_DATA.BNR";
    return OpenStatus::wrong_version;
  }
  records_ = bytes->substr(sizeof file_version);
  return OpenStatus::open;
}

std::optional<FluidData> FluidDataFile::FindById(int id) const {
  // An incomplete record at the end is ignored, and of two records with the same id the first
  // wins.
  for (std::size_t start = 0; start + record_size <= records_.size(); start += record_size) {
    if (FieldReader(&records_[start]).take<std::int32_t>() != id) continue;
    FluidData data = ReadRecord(FieldReader(&records_[start]));
    data.dataFolder = folder_;
    return data;
  }
  return {};
}

}  // namespace hxplate
