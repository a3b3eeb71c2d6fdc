/*
 * Turns values and plate materials into text that the sink itself holds.
 */
#include "hxplate/types/quiet_sink.h"

#include "hxplate/types/number_text.h"
#include "records/plate_materials.h"

namespace hxplate {

const char* QuietSink::FormatValue(std::int16_t quantity, float value) {
  // The returned pointer is good until the next FormatValue on this sink.
  value_text_ = general_text(ToDisplayUnit(value, Quantity(quantity), system_), 6);
  return value_text_.c_str();
}

const char* QuietSink::PlateMaterialName(std::int16_t material) {
  material_name_ = records::find_plate_material(material).name;
  return material_name_.c_str();
}

}  // namespace hxplate
