#pragma once
#include <span>
#include <string>
#include <string_view>

#include "base/types.h"
#include "records/component_definitions.h"
#include "records/stage.h"

// The compressors that the system knows: type codes, families, models, refrigerants, volume-ratio ports.

namespace models {

/// A type code is named after its family and the first model number of its rows.
namespace type {
// Reciprocating, one stage
constexpr Int dwu_3 = 0, vln_4 = 1, krd_104 = 3, gza_24 = 13, gze_104 = 14, krd_104e = 18, vln_34 = 25, bitz_4 = 31;
// Reciprocating, two stages in one machine
constexpr Int tvln_18 = 2, tkrd_108 = 4, tkrd_108e = 19, tvln_38 = 26;
// Screws
constexpr Int nr1_128 = 5, kra_236 = 6, nr1_110 = 7, krb_090 = 8, kra_347 = 9, nr2_128 = 10, nr2_163 = 11, nrv_110 = 12,
              nrv_202 = 15, nr3_128 = 16, nr3_163 = 17, nrv_330 = 20, lk_13 = 21, nrv_81 = 22, lk_93 = 23, lm_19 = 24,
              nrv_250 = 27, nrv_109 = 33, nrv_128 = 34, nrv_163 = 35, nr4_128 = 42, nr4_163 = 43, nrv_133 = 44,
              nrv_159 = 45;
// Screws of the second brand
constexpr Int klr_24 = 28, nr1_283 = 29, nrv_355 = 30, klm_100 = 32, nrv_120 = 36, nrv_151 = 37, nrv_193 = 38,
              nrv_233 = 39, nrv_283 = 40, nr1_355 = 41;

constexpr bool is_brenna(Int code) {
  return code >= lk_13 && code <= lm_19;
}
/// Screws that are built with a frequency converter only.
constexpr bool is_converter_screw(Int code) {
  return code == nrv_109 || code == nrv_133 || code == nrv_159;
}
}  // namespace type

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
std::span<const Real> port_ratios(Int type_code, records::Stage stage);
inline bool has_ports(Int type_code) {
  return port_ratios(type_code, records::Stage::high).size() > 1;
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
