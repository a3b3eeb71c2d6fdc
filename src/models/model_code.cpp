/*
 * Derives the 20 characters that describe a compressor from its type code, model number, size,
 * drive and refrigerant, and looks up whether it is an older model. Small rules each settle one
 * mark from a `Compressor` record, and `model_code` lays the results over an earlier code, so
 * marks it doesn't set survive. Text and definition fields are converted by copying bytes, which
 * ties the code to the layout of that structure. `build_model_code` takes the refrigerant from a
 * shared record, so it must be chosen first.
 */
#include "models/model_code.h"

#include <algorithm>
#include <cstddef>
#include <cstring>
#include <initializer_list>

#include "models/decoder.h"
#include "models/type_codes.h"
#include "records/medium_codes.h"
#include "records/refrigerant_selection.h"

namespace models {
namespace {

using records::CompressorKind;
using namespace type;
using records::Stage;
using records::medium::lpg_mixture, records::medium::r717;

// The inputs of the rules, with padding removed. The texts are views, so a record is valid only as
// long as the arguments it was made from.
struct Compressor {
  Int type;
  std::string_view number, size;
  Int refrigerant;
  bool variable_speed, screw;

  bool is(std::initializer_list<Int> types) const { return std::ranges::count(types, type) > 0; }
  // Both ends are included. The range follows the numeric order of the type codes, so a new or
  // changed number can move a type into a rule.
  bool is_between(Int first, Int last) const { return type >= first && type <= last; }
};

// Marks are characters, not truth values, because some rules have "2" as a third answer.
constexpr std::string_view no = "0", yes = "1";

constexpr std::string_view yes_if(bool on) {
  return on ? yes : no;
}

// One function for each character that is more than a list of types. What the characters mean stands with the fields of
// `CompressorDefinition`.

records::DriveClass drive_class(const Compressor& c) {
  using enum records::DriveClass;
  // The first match decides, so the order of these tests matters. An `lk_13` or `lm_19` whose
  // number doesn't start with 2 goes on to the later ones.
  if (c.is({lk_13, lm_19}) && c.number.starts_with('2')) return female;
  if (c.is({kra_236, krb_090, kra_347, nrv_330, nrv_250, klr_24, nr1_283, nrv_355, klm_100}) || is_brenna(c.type))
    return male;
  if (c.is({nr1_110, nr3_128, nr3_163, nr4_128, nr4_163}))
    return c.refrigerant == r717 || c.refrigerant == lpg_mixture ? any : male_or_female;
  if (is_converter_screw(c.type)) return converter_only;
  if (c.is({nrv_128, nrv_163})) return any_newer;
  // For `krd_104` the second digit counts: "104" gets `piston_converter`, while "186" goes on to
  // the tests below.
  if (c.is({vln_4, gza_24, gze_104, krd_104e, vln_34}) || (c.type == krd_104 && c.number.substr(1, 1) != "8"))
    return piston_converter;
  if (c.is_between(nrv_120, nr1_355)) return c.number == "120" && c.size == "S" ? four_pole : own_motor;
  return c.screw ? male_or_female : plain;
}

records::PortMode port_mode(const Compressor& c) {
  using enum records::PortMode;
  // These two lists are tested before `screw`, so their types get a port mode whatever their kind.
  if (c.is({nr1_128, kra_236, krb_090, nrv_109, nrv_133, nrv_159}) || is_brenna(c.type)) return fixed;
  if (c.is({klr_24, nrv_120, nrv_151})) return by_maker;
  if (!c.screw) return no_ports;
  return c.is({nrv_110, nrv_202, nrv_128, nrv_163, nr4_128, nr4_163}) ? free : single;
}

std::string_view economizer_port(const Compressor& c) {
  return yes_if(c.screw && c.type != krb_090 && c.size != "B");
}

std::string_view injection_high(const Compressor& c) {
  if (c.variable_speed || c.is({nrv_330, lm_19})) return no;
  // `nr3_163` and `nrv_163` get "1" with `r717` and "0" with any other refrigerant.
  return yes_if(c.screw && (!c.is({nr3_163, nrv_163}) || c.refrigerant == r717));
}

records::LoadForm load_form(const Compressor& c) {
  using enum records::LoadForm;
  // Tested before the converter, so an `lk_13` with variable speed is still `full_only`.
  if (c.is({krb_090, lk_13, lk_93, bitz_4}) || (c.type == vln_4 && c.number == "4")) return full_only;
  return c.is({lm_19, nrv_109, nrv_133, nrv_159}) || c.variable_speed ? converter_start : part_load;
}

std::string_view injection_low(const Compressor& c) {
  // Builds on `injection_high`: without that port there is no low one either. Whatever passes is a
  // screw, so the next line answers "2" or "1". Its last range is open, so any type code from
  // `nrv_120` upwards gets "2".
  if (injection_high(c) == no || c.is({nrv_202, nr3_163, lm_19, nrv_163})) return no;
  return c.is({klr_24, klm_100}) || c.is_between(nrv_330, lk_93) || c.type >= nrv_120 ? "2" : yes_if(c.screw);
}

std::string_view side_load(const Compressor& c) {
  // No side load without an economizer port, so a change to that rule carries over to this one.
  if (economizer_port(c) == no) return no;
  return c.is({klr_24, nr1_283, nrv_355, klm_100}) || c.is_between(nrv_120, nr1_355) ? "2" : yes;
}

std::string_view extended_unload(const Compressor& c) {
  // Comes before the variable speed test, so number "104" of these types gets "1" even with a
  // converter. Other numbers need a fixed speed.
  if (c.is({krd_104, gze_104, krd_104e}) && c.number == "104") return yes;
  return yes_if(!c.variable_speed && (c.is({vln_4, gza_24, gze_104, krd_104e, vln_34}) ||
                                      (c.type == krd_104 && !c.number.starts_with("18"))));
}

}  // namespace

// Reads the marks as one run of bytes, so their order and size in the definition give each
// character its place in the code.
Text<20> stored_model_code(const records::CompressorDefinition& definition) {
  Text<20> code;
  std::memcpy(code.bytes, reinterpret_cast<const char*>(&definition) + 9, 20);
  return code;
}

void put_model_code(records::CompressorDefinition& definition, const Text<20>& code) {
  // Pins the start of the run that both copies use; a field added before the marks stops the build
  // here.
  static_assert(offsetof(records::CompressorDefinition, old_model_mark) == 9);
  std::memcpy(reinterpret_cast<char*>(&definition) + 9, code.bytes, 20);
}

records::CompressorDefinition model_marks(const Text<20>& code) {
  records::CompressorDefinition definition;
  put_model_code(definition, code);
  return definition;
}

Text<20> model_code(const Text<20>& previous, Int type_code, std::string_view model_number,
                    std::string_view size_letter, std::string_view drive_letter, std::string_view mark,
                    Int refrigerant) {
  const CompressorKind kind = compressor_kind(type_code);
  // Padding must go first, since the rules compare whole texts: a padded "S " would not equal "S".
  const Compressor c{type_code,
                     without_padding(model_number),
                     without_padding(size_letter),
                     refrigerant,
                     without_padding(drive_letter) == records::drive::converter,
                     kind == CompressorKind::screw};
  const bool newer_screw =
      c.is({nr1_110, nrv_110, nr3_128, nr3_163, nrv_81, klr_24, nr1_283, nrv_355}) || c.is_between(klm_100, nrv_159);

  // Starts from the earlier code, so a mark that isn't assigned below keeps its character.
  auto marks = model_marks(previous);
  if (!without_padding(mark).empty()) marks.old_model_mark = mark;
  marks.compressor_kind = kind;
  marks.drive_class = drive_class(c);
  marks.port_mode = port_mode(c);
  marks.economizer_port = economizer_port(c);
  marks.injection_high = injection_high(c);
  marks.load_form = load_form(c);
  marks.injection_low = injection_low(c);
  marks.equipment_scope = yes_if(newer_screw || c.is({nrv_202, nrv_330}));
  marks.bearing_oil_check = yes_if(newer_screw);
  marks.belt_allowed = yes_if(!c.screw && !c.variable_speed && !c.is({gza_24, gze_104, bitz_4}));
  marks.side_load = side_load(c);
  marks.extended_unload_allowed = extended_unload(c);
  // Reset each time, whatever `previous` holds.
  marks.reference_panel = no;
  marks.plate_equipment = yes_if(c.type == nrv_355 || c.is_between(nrv_120, nr1_355));
  marks.no_start_check = yes_if(is_converter_screw(c.type));
  return stored_model_code(marks);
}

void build_model_code(Int type_code, std::string_view model_number, std::string_view size_letter,
                      std::string_view drive_letter, Stage stage, std::string_view mark) {
  // A reference into the store: the old code is read through it as `previous`, then replaced by
  // the result.
  Text<20>& stored = records::component_definitions.option_code_store[stage];
  stored =
      model_code(stored, type_code, model_number, size_letter, drive_letter, mark, records::refrigerant_selection.code);
  // Keeps the definition in step with the store; only its 20 model code characters change.
  put_model_code(records::component_definitions.compressor[stage], stored);
}

void find_old_model(std::string_view family_code, std::string_view model_number, std::string_view size_letter,
                    Stage stage, Int& found, Int& refused) {
  // Runs one query and tells whether a listed entry matches. Each run overwrites `refused`, so the
  // caller gets the outcome of the last query made. Blank entries are skipped, as they are no
  // models.
  const auto lists = [&](std::string_view family, std::string_view model, auto matches) {
    CompressorQuery query;
    query.family_code = family;
    query.model_number = model;
    query.refrigerant = "717";
    query.stage = stage;
    refused = decode_compressor(query) == decoded::refused;
    return std::ranges::any_of(query.list, [&](const auto& entry) { return !entry.blank() && matches(entry.view()); });
  };
  const auto is_family = [&](std::string_view entry) { return entry == without_padding(family_code); };
  // Compares start and end only: "163S" fits number 163 with size S, and an empty size leaves just
  // the start to decide.
  const auto is_model = [&](std::string_view entry) {
    return entry.starts_with(without_padding(model_number)) && entry.ends_with(without_padding(size_letter));
  };
  // A family that is still built has only some older models.
  const bool old = lists("OLD", "", is_family) && (!lists("", "", is_family) || lists(family_code, "OLD", is_model));
  // A family in the "OLD" list but not in the current one gives -1 whatever the model. A family in
  // both gives -1 only if its own older list has the model.
  found = old ? -1 : 0;
}

}  // namespace models
