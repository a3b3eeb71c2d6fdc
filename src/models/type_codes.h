#pragma once
#include <span>
#include <string>
#include <string_view>

#include "base/types.h"
#include "records/component_definitions.h"

// The compressors that the system knows: type codes, families, models, refrigerants, volume-ratio ports.

namespace models {

constexpr Int last_type_code = 50;
constexpr Int multiple_compressors = 901;  // type code of a stage that holds several stored compressors

/// Some models of one type code that may run on the same refrigerants. A type code can have several such rows, one
/// behind the other. Models are "104S", "24", …: model number and size letter; refrigerants lack their "R".
struct ModelRow {
  Int type_code;
  std::string_view family_code, models, high_stage_refrigerants, low_stage_refrigerants;
};

/// All rows, by type code.
std::span<const ModelRow> model_rows();

/// The row that holds the model; null when there is none. Letters are compared as they stand.
const ModelRow* find_model(std::string_view family_code, std::string_view model_number, std::string_view size_letter);

/// The refrigerant that a variant of it is: "404N" and "404L" are "404A" with other sources of their properties.
std::string base_refrigerant(std::string_view name);

records::CompressorKind compressor_kind(Int type_code);

/// The built-in volume ratios of a screw's ports; one for a screw without ports to choose from, none for other
/// machines.
std::span<const Real> port_ratios(Int type_code, bool low_stage);
inline bool has_ports(Int type_code) {
  return port_ratios(type_code, false).size() > 1;
}

/// Calls `use` with each word of a text such as "104S 106S".
template <class Use>
constexpr void for_each_word(std::string_view text, Use use) {
  while (!text.empty()) {
    const auto end = text.find(' ');
    use(text.substr(0, end));
    text.remove_prefix(end == text.npos ? text.size() : end + 1);
  }
}

constexpr bool holds_word(std::string_view text, std::string_view word) {
  bool found = false;
  for_each_word(text, [&](std::string_view candidate) { found = found || candidate == word; });
  return found;
}

}  // namespace models
