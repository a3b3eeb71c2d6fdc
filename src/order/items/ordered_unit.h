#pragma once
#include <string>
#include <string_view>

#include "base/one_of.h"
#include "records/component_definitions.h"
#include "records/exchanger_data.h"
#include "records/length_letters.h"
#include "records/medium_codes.h"
#include "records/order_input.h"
#include "records/refrigerant_selection.h"
#include "records/stage_data.h"
#include "records/stage_view.h"
#include "records/unit_definition.h"

namespace order {

namespace length = records::length;
using base::is_one_of;
using records::Stage;

/// The compressor unit of one stage, as its code numbers see it.
struct OrderedUnit {
  explicit OrderedUnit(Stage of) : stage(of) {}

  const Stage stage;
  const records::CompressorDefinition& compressor = records::component_definitions.compressor[stage];
  const records::StageRecord& record = records::stage_data.stage[stage];
  const records::StageMotorRecord& motor = records::exchanger_data.motor[stage];
  const records::ExchangerEntry& oil_cooler = records::component_definitions.oil_cooler[stage];
  const records::ExchangerEntry& economizer = records::component_definitions.economizer[stage];
  const Int type = records::order_input.options.unit_type_code[stage];
  const std::string_view family = compressor.family_code.view(), size = compressor.model_number.view(),
                         variant = compressor.length_letter.view(), drive = compressor.drive_letter.view();

  /// In a cascade each stage has its own.
  Int refrigerant() const { return records::refrigerant_of(stage); }
  bool on_ammonia() const { return refrigerant() == records::medium::r717; }
  bool is_booster() const { return stage == Stage::low && !records::has_compressor(Stage::high); }
  /// kW, without the fraction.
  Int rated_power() const { return Int(motor.rated_power); }

  /// "KRD108"
  std::string model() const { return std::string(family).append(size); }
  /// The code number of something that all variants share: "KRD108X-D101".
  std::string code(std::string_view option) const { return model().append("X-").append(option); }
};

/// "E108" for 'E' and 108.
inline std::string option_code(char letter, Int number) {
  return letter + std::to_string(1000 + number).substr(1);
}

inline bool is_converter_size(std::string_view size) {
  return is_one_of(size, {"109", "133", "159"});
}
inline bool is_second_brand_size(std::string_view size) {
  return is_one_of(size, {"120", "151", "193", "233", "283", "355"});
}

/// The order is for the bare compressor block, not for the complete unit.
inline bool is_block_order() {
  return records::order_input.options.block_only == records::order_scope::bare_block;
}

/// The controls that a job can choose, and how the volume ratio of a screw is set.
namespace control {
constexpr std::string_view third_generation = "TellixIII - STD", second_generation = "Tellix II",
                           second_generation_r = "Tellix II-R", sensors = "Sensors", gauge = "Gauge",
                           none = "No control";
constexpr std::string_view automatic_ratio = "Automatic Vi", manual_ratio = "Manuel Vi";
}  // namespace control

}  // namespace order
