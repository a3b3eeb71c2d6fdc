#pragma once
#include <array>
#include <cstddef>
#include <type_traits>

#include "base/types.h"
#include "records/stage.h"

// What the unit is built of: names, types and sizes of compressors and exchangers.

namespace records {

/// component_definitions.compressor
struct CompressorDefinition {
  Text<4> family_code;  // "MULT" = several stored compressors
  Text<3> model_number;
  Text<1> length_letter;
  Text<1> drive_letter;             // R variable speed, M, F
  Text<1> old_model_mark;           // "1" = older model
  Text<1> compressor_kind;          // "1" single-stage, "2" two-stage reciprocating, "3" screw
  Text<1> drive_class;              // "1" only M, "3" only F, "4" "5" "6" "8" "9" allow R, "7" 1480 rpm
  Text<1> port_mode;                // "1" fixed ports, "3" free volume ratio, "4"
  Text<1> economizer_port;          // "0" none, "2" no open economizer
  Text<1> injection_high;           // "0" oil cooling mode 1 not allowed, "3" permits injection (note 59)
  Text<1> load_form;                // "0" minimum-load note, "1" 100 % only, "2" converter start
  Text<1> injection_low;            // "0" mode 1 not allowed, "2" oil cooling kind 1
  Text<1> equipment_scope;          // "0" no economizer and no oil cooling, "2" no oil cooling
  Text<1> bearing_oil_check;        // "1" check
  Text<1> belt_allowed;             // "0" direct drive only
  Text<1> side_load;                // "0" none
  Text<1> extended_unload_allowed;  // "1" allowed
  Text<1> reference_panel;          // "0" the efficiency reference panel may open
  Text<1> plate_equipment;          // "1" per-model separator table and plate oil-cooler routes
  Text<1> no_start_check;           // "1" no starting torque check
  Text<4> reserved_26;
  Text<16> oil_name;
};
static_assert(std::is_trivially_copyable_v<CompressorDefinition>);
static_assert(sizeof(CompressorDefinition) == 45);
static_assert(offsetof(CompressorDefinition, injection_low) == 16);
static_assert(offsetof(CompressorDefinition, oil_name) == 29);

/// component_definitions.exchanger and the six entries below it
struct ExchangerEntry {
  Text<4> type_code;
  Text<6> model;            // 3rd to 6th "####" = plate model still to be chosen
  Text<1> list_mark;        // "2" not offered
  Text<1> construction;     // "1" shell-and-tube, "2" plate, "3" ice machine, "4" plate-and-shell, "6" evaporative
                            // condenser, "8" separator vessel
  Text<1> condensing_form;  // "2" condensing, "4" receiver in the condenser's place, never rated
  Text<1> evaporator_form;  // "1" flooded, "2" dry expansion, "4" single-phase both sides, "5" cascade
  Text<1> material;         // "2" not for R717
  Text<1> reserved_16;
  Text<1> phase_side;  // "1" evaporating in tubes, "2" in shell, "3" condensing in tubes, "4" in shell
  Text<1> route;       // "1" "2" design variants, "3" special evaporator, "4" cascade, "5" plate, "6" plate-and-shell
  Text<1> reserved_19;
  Text<1> separator_mesh;  // "0" none
  Text<1> reserved_21;
  Text<1> list_group;
  Text<8> reserved_23;
  Text<16> medium_name_1;  // refrigerant
  Text<16> medium_name_2;  // secondary medium
  Text<32> reserved_63;    // blank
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
  Logical low_stage_only;        // low-stage compressor without a high-stage one
  Text<1> stage_letter = "H";    // stage whose records are being handled
  Text<64> unit_text_lines[10];  // 1–4 are the version texts (program, second brand, plate library, plate-and-shell
                                 // program), 5–10 free
  Text<24> unit_designation;
  PerStage<Text<20>> option_code_store = {"0000000000", "0000000000"};  // working copy of the two `model_code` texts
};
static_assert(std::is_trivially_copyable_v<ComponentDefinitions>);

extern ComponentDefinitions component_definitions;

/// Whether the stage (0 high, 1 low) has a compressor.
inline bool has_compressor(int stage) {
  return !component_definitions.compressor[stage].family_code.blank();
}

}  // namespace records
