#pragma once
#include <array>
#include <cstddef>
#include <type_traits>

#include "base/types.h"
#include "records/stage.h"

// What the unit is built of: names, types and sizes of compressors and exchangers.

namespace records {

// The marks of compressors and exchangers are stored in files, which may hold any byte: what is no screw need not be a
// reciprocating compressor.

enum class CompressorKind : char { none = ' ', piston = '1', compound_piston = '2', screw = '3' };

/// The letters that end a compressor's name and tell how it is driven.
namespace drive {
constexpr std::string_view male = "M", female = "F";  // the rotor that the motor turns
constexpr std::string_view converter = "R";           // variable speed
}  // namespace drive

/// The drives with which a model is built.
enum class DriveClass : char {
  none = ' ',
  plain = '0',  // no drive letter
  male = '1',
  male_or_female = '2',
  female = '3',
  any = '4',  // male, female or converter
  converter_only = '5',
  piston_converter = '6',  // reciprocating, with or without converter
  four_pole = '7',         // 1480 rpm
  any_newer = '8',
  own_motor = '9',  // with a converter it brings its own motor
};

constexpr bool allows_converter(DriveClass drives) {
  using enum DriveClass;
  return drives == any || drives == converter_only || drives == piston_converter || drives == any_newer ||
         drives == own_motor;
}

/// How the built-in volume ratio of a screw comes about.
enum class PortMode : char {
  none = ' ',
  no_ports = '0',  // no screw
  fixed = '1',     // one of several ports
  single = '2',
  free = '3',      // set by a slide
  by_maker = '4',  // the maker's rating chooses the port
};

enum class LoadForm : char { none = ' ', part_load = '0', full_only = '1', converter_start = '2' };

/// component_definitions.compressor
struct CompressorDefinition {
  Text<4> family_code;
  Text<3> model_number;
  Text<1> length_letter;
  Text<1> drive_letter;  // see `drive`
  // The model code, from here to `reserved_26`. Its marks are asked through the functions below.
  Text<1> old_model_mark;
  CompressorKind compressor_kind = CompressorKind::none;
  DriveClass drive_class = DriveClass::none;
  PortMode port_mode = PortMode::none;
  Text<1> economizer_port;
  Text<1> injection_high;
  LoadForm load_form = LoadForm::none;
  Text<1> injection_low;
  Text<1> equipment_scope;
  Text<1> bearing_oil_check;
  Text<1> belt_allowed;
  Text<1> side_load;
  Text<1> extended_unload_allowed;
  Text<1> reference_panel;
  Text<1> plate_equipment;
  Text<1> no_start_check;
  Text<4> reserved_26;
  Text<16> oil_name;

  /// Several stored compressors stand for it.
  bool is_multiple() const { return family_code == "MULT"; }
  bool is_screw() const { return compressor_kind == CompressorKind::screw; }
  bool is_compound() const { return compressor_kind == CompressorKind::compound_piston; }
  bool is_piston() const { return compressor_kind == CompressorKind::piston || is_compound(); }
  bool has_converter() const { return drive_letter == drive::converter; }
  bool is_old_model() const { return old_model_mark == "1"; }
  bool has_economizer_port() const { return economizer_port != "0"; }
  bool allows_open_economizer() const { return economizer_port != "2"; }
  bool allows_side_load() const { return side_load != "0"; }
  /// Whether the oil may be cooled by injected liquid.
  bool allows_high_stage_injection() const { return injection_high != "0"; }
  bool allows_low_stage_injection() const { return injection_low != "0"; }
  /// Injection as high stage is allowed, and the user gets a note on it.
  bool injects_with_note() const { return injection_high == "3"; }
  /// As low stage the compressor takes its liquid the way a high stage does.
  bool injects_like_high_stage() const { return injection_low == "2"; }
  /// Whether this equipment is selected for the compressor.
  bool gets_economizer() const { return equipment_scope != "0"; }
  bool gets_oil_cooler() const { return equipment_scope != "0" && equipment_scope != "2"; }
  /// The model has a separator table of its own and may get a plate oil cooler.
  bool has_plate_equipment() const { return plate_equipment == "1"; }
  bool needs_bearing_oil_check() const { return bearing_oil_check == "1"; }
  bool needs_start_check() const { return no_start_check != "1"; }
  bool allows_belt() const { return belt_allowed != "0"; }
  bool allows_extended_unload() const { return extended_unload_allowed == "1"; }
  bool allows_reference_panel() const { return reference_panel == "0"; }
};
static_assert(std::is_trivially_copyable_v<CompressorDefinition>);
static_assert(sizeof(CompressorDefinition) == 45);
static_assert(offsetof(CompressorDefinition, injection_low) == 16);
static_assert(offsetof(CompressorDefinition, oil_name) == 29);

enum class Construction : char {
  none = ' ',
  shell_and_tube = '1',
  plate = '2',
  ice_machine = '3',
  plate_and_shell = '4',
  other_condenser = '5',   // listed, but with no method of its own
  evaporative = '6',       // condenser
  other_evaporator = '7',  // likewise
  vessel = '8',            // separator or receiver
};

/// A receiver stands in the condenser's place and is never rated.
enum class Service : char { none = ' ', evaporating = '1', condensing = '2', single_phase = '3', receiver = '4' };

enum class EvaporatorForm : char {
  none = ' ',
  flooded = '1',
  dry_expansion = '2',
  condenser = '3',     // nothing evaporates
  single_phase = '4',  // both sides keep their phase
  cascade = '5',
};

/// What the refrigerant does, and where.
enum class PhaseSide : char {
  none = ' ',
  boils_in_tubes = '1',
  boils_in_shell = '2',
  condenses_in_tubes = '3',
  condenses_in_shell = '4',
};

/// The method that rates the exchanger, where it is not the common one for shell and tubes.
enum class Route : char {
  none = ' ',
  dry_r717 = '1',
  dry_halocarbon = '2',
  special = '3',
  cascade = '4',
  plate = '5',
  plate_and_shell = '6',
};

/// component_definitions.exchanger and the six entries below it
struct ExchangerEntry {
  Text<4> type_code;
  Text<6> model;  // 3rd to 6th "####" = plate model still to be chosen
  // The class code, from here to `reserved_23`.
  Text<1> list_mark;
  Construction construction = Construction::none;
  Service condensing_form = Service::none;
  EvaporatorForm evaporator_form = EvaporatorForm::none;
  Text<1> material;
  Text<1> reserved_16;
  PhaseSide phase_side = PhaseSide::none;
  Route route = Route::none;
  Text<1> reserved_19;
  Text<1> separator_mesh;
  Text<1> reserved_21;
  Text<1> list_group;
  Text<8> reserved_23;
  Text<16> medium_name_1;  // refrigerant
  Text<16> medium_name_2;  // secondary medium
  Text<32> reserved_63;    // blank

  bool is_plate_kind() const {
    return construction == Construction::plate || construction == Construction::plate_and_shell;
  }
  bool is_flooded() const { return evaporator_form == EvaporatorForm::flooded; }
  bool is_dry_expansion() const { return evaporator_form == EvaporatorForm::dry_expansion; }
  bool is_cascade() const { return evaporator_form == EvaporatorForm::cascade; }
  bool condenses() const { return condensing_form == Service::condensing || is_cascade(); }
  bool stands_ammonia() const { return material != "2"; }
  bool is_offered() const { return list_mark != "2"; }
  bool is_listed_last() const { return list_mark == "1"; }
  /// No apparatus: the user states what the superheater does.
  bool is_stated() const { return list_mark == stated_class_code; }
  /// The type is listed among the special ones, whatever its construction.
  bool is_special_type() const { return list_group == "1"; }
  /// A blank mark says neither.
  bool has_mesh() const { return !lacks_mesh() && !separator_mesh.blank(); }
  bool lacks_mesh() const { return separator_mesh == "0"; }

  static constexpr std::string_view stated_class_code = "S";
};
static_assert(std::is_trivially_copyable_v<ExchangerEntry>);
static_assert(sizeof(ExchangerEntry) == 94);
static_assert(offsetof(ExchangerEntry, route) == 17);
static_assert(offsetof(ExchangerEntry, reserved_63) == 62);

/// The class code of an exchanger, characters 11 to 30 of its entry, tells what it is and how it is rated.
inline void put_class_code(ExchangerEntry& entry, const Text<20>& code) {
  static_assert(offsetof(ExchangerEntry, list_mark) == 10 && offsetof(ExchangerEntry, medium_name_1) == 30);
  std::memcpy(reinterpret_cast<char*>(&entry) + 10, code.bytes, 20);
}

/// An entry that holds nothing but this class code, to read its marks from.
inline ExchangerEntry class_marks(const Text<20>& code) {
  ExchangerEntry entry;
  put_class_code(entry, code);
  return entry;
}

/// Makes a class code that of an exchanger in which both sides keep their phase.
inline void mark_single_phase(Text<20>& code) {
  code[offsetof(ExchangerEntry, evaporator_form) - offsetof(ExchangerEntry, list_mark)] =
      char(EvaporatorForm::single_phase);
}

/// component_definitions.exchanger
struct ExchangerEntries {
  ExchangerEntry evaporator, ice_machine, condenser, subcooler, desuperheater;
  PerStage<ExchangerEntry> superheater;

  auto all() {
    return std::array{&evaporator,    &ice_machine,      &condenser,      &subcooler,
                      &desuperheater, &superheater.high, &superheater.low};
  }
};
static_assert(sizeof(ExchangerEntries) == 7 * sizeof(ExchangerEntry));

/// component_definitions
struct ComponentDefinitions {
  PerStage<Logical> repeat_switch;  // stage is computed compressor by compressor
  PerStage<Real> repeat_count;      // stored compressors 0–9
  PerStage<CompressorDefinition> compressor;
  ExchangerEntries exchanger;
  ExchangerEntry interstage_cooler;
  PerStage<ExchangerEntry> oil_cooler;
  PerStage<ExchangerEntry> economizer;
  Logical low_stage_only;             // low-stage compressor without a high-stage one
  Stage current_stage = Stage::high;  // the one whose records are being handled
  Text<64> unit_text_lines[10];  // 1–4 are the version texts (program, second brand, plate library, plate-and-shell
                                 // program), 5–10 free
  Text<24> unit_designation;
  PerStage<Text<20>> option_code_store = {"0000000000", "0000000000"};  // working copy of the two `model_code` texts
};
static_assert(std::is_trivially_copyable_v<ComponentDefinitions>);

extern ComponentDefinitions component_definitions;

/// Whether the stage has a compressor.
inline bool has_compressor(Stage stage) {
  return !component_definitions.compressor[stage].family_code.blank();
}

/// The stage that sucks from the evaporator: the low one where the unit has it.
inline Stage lowest_stage() {
  return has_compressor(Stage::low) ? Stage::low : Stage::high;
}

/// The stage that feeds the condenser: the high one where the unit has it.
inline Stage highest_stage() {
  return has_compressor(Stage::high) ? Stage::high : Stage::low;
}

}  // namespace records
