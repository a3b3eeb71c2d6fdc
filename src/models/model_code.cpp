#include "models/model_code.h"

#include <algorithm>
#include <cstddef>
#include <cstring>
#include <initializer_list>

#include "models/type_codes.h"
#include "records/medium_codes.h"
#include "records/refrigerant_selection.h"

namespace models {
namespace {

using records::medium::lpg_mixture, records::medium::r717;

struct Compressor {
  Int type;
  std::string_view number, size;
  Int refrigerant;
  bool variable_speed, screw;

  bool is(std::initializer_list<Int> types) const { return std::ranges::count(types, type) > 0; }
  bool is_between(Int first, Int last) const { return type >= first && type <= last; }
};

constexpr char yes(bool on) {
  return on ? '1' : '0';
}

// One function for each character that is more than a list of types. What the characters mean stands with the fields of
// `CompressorDefinition`.

char drive_class(const Compressor& c) {
  if (c.is({21, 24}) && c.number.starts_with('2')) return '3';
  if (c.is({6, 8, 9, 20, 27, 28, 29, 30, 32}) || c.is_between(21, 24)) return '1';
  if (c.is({7, 16, 17, 42, 43})) return c.refrigerant == r717 || c.refrigerant == lpg_mixture ? '4' : '2';
  if (c.is({33, 44, 45})) return '5';
  if (c.is({34, 35})) return '8';
  if (c.is({1, 13, 14, 18, 25}) || (c.type == 3 && c.number.substr(1, 1) != "8")) return '6';
  if (c.is_between(36, 41)) return c.number == "120" && c.size == "S" ? '7' : '9';
  return c.screw ? '2' : '0';
}

char port_mode(const Compressor& c) {
  if (c.is({5, 6, 8, 33, 44, 45}) || c.is_between(21, 24)) return '1';
  if (c.is({28, 36, 37})) return '4';
  if (!c.screw) return '0';
  return c.is({12, 15, 34, 35, 42, 43}) ? '3' : '2';
}

char economizer_port(const Compressor& c) {
  return yes(c.screw && c.type != 8 && c.size != "B");
}

char injection_high(const Compressor& c) {
  if (c.variable_speed || c.is({20, 24})) return '0';
  return yes(c.screw && (!c.is({17, 35}) || c.refrigerant == r717));
}

char load_form(const Compressor& c) {
  if (c.is({8, 21, 23, 31}) || (c.type == 1 && c.number == "4")) return '1';
  return c.is({24, 33, 44, 45}) || c.variable_speed ? '2' : '0';
}

char injection_low(const Compressor& c) {
  if (injection_high(c) == '0' || c.is({15, 17, 24, 35})) return '0';
  return c.is({28, 32}) || c.is_between(20, 23) || c.type >= 36 ? '2' : yes(c.screw);
}

char side_load(const Compressor& c) {
  if (economizer_port(c) == '0') return '0';
  return c.is({28, 29, 30, 32}) || c.is_between(36, 41) ? '2' : '1';
}

char extended_unload(const Compressor& c) {
  if (c.is({3, 14, 18}) && c.number == "104") return '1';
  return yes(!c.variable_speed && (c.is({1, 13, 14, 18, 25}) || (c.type == 3 && !c.number.starts_with("18"))));
}

}  // namespace

Text<20> stored_model_code(const records::CompressorDefinition& definition) {
  Text<20> code;
  std::memcpy(code.bytes, reinterpret_cast<const char*>(&definition) + 9, 20);
  return code;
}

void put_model_code(records::CompressorDefinition& definition, const Text<20>& code) {
  static_assert(offsetof(records::CompressorDefinition, old_model_mark) == 9);
  std::memcpy(reinterpret_cast<char*>(&definition) + 9, code.bytes, 20);
}

Text<20> model_code(const Text<20>& previous, Int type_code, std::string_view model_number,
                    std::string_view size_letter, std::string_view drive_letter, std::string_view mark,
                    Int refrigerant) {
  const char kind = compressor_kind(type_code);
  const Compressor c{type_code,   without_padding(model_number),        without_padding(size_letter),
                     refrigerant, without_padding(drive_letter) == "R", kind == '3'};
  const bool newer_screw = c.is({7, 12, 16, 17, 22, 28, 29, 30}) || c.is_between(32, 45);

  Text<20> code = previous;
  if (!without_padding(mark).empty()) code[0] = mark[0];
  code[1] = kind;
  code[2] = drive_class(c);
  code[3] = port_mode(c);
  code[4] = economizer_port(c);
  code[5] = injection_high(c);
  code[6] = load_form(c);
  code[7] = injection_low(c);
  code[8] = yes(newer_screw || c.is({15, 20}));                          // equipment scope
  code[9] = yes(newer_screw);                                            // bearing oil check
  code[10] = yes(!c.screw && !c.variable_speed && !c.is({13, 14, 31}));  // belt drive
  code[11] = side_load(c);
  code[12] = extended_unload(c);
  code[13] = '0';                                        // reference panel
  code[14] = yes(c.type == 30 || c.is_between(36, 41));  // plate equipment
  code[15] = yes(c.is({33, 44, 45}));                    // no start check
  return code;
}

void QH1463(Int type_code, std::string_view model_number, std::string_view size_letter, std::string_view drive_letter,
            std::string_view stage_letter, std::string_view mark) {
  const int stage = stage_letter == "H" ? 0 : 1;
  Text<20>& stored = records::component_definitions.option_code_store[stage];
  stored =
      model_code(stored, type_code, model_number, size_letter, drive_letter, mark, records::refrigerant_selection.code);
  put_model_code(records::component_definitions.compressor[stage], stored);
}

void QH0598(std::string_view, std::string_view, std::string_view, std::string_view, Int& found, Int& refused) {
  // No older models are offered, so no compressor is one of them.
  found = 0;
  refused = 0;
}

}  // namespace models
