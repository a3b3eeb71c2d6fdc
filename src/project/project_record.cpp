#include "project/project_record.h"

#include <algorithm>
#include <cstring>

#include "platform/channels.h"
#include "records/component_definitions.h"
#include "records/exchanger_data.h"
#include "records/line_definitions.h"
#include "records/medium_slots.h"
#include "records/oil_equipment_results.h"
#include "records/order_input.h"
#include "records/project_data.h"
#include "records/refrigerant_selection.h"
#include "records/stage_aux_records.h"
#include "records/stage_data.h"
#include "records/tabulation_settings.h"
#include "records/unit_definition.h"
#include "records/unit_equipment.h"
#include "records/unit_order_link.h"
#include "records/unit_results.h"

namespace project {

namespace {

using records::Stage;

constexpr Int older_form_end = 29958;

/// Hands every record of a project to `copy`, with the byte of the image where it begins. What lies between two of them
/// is zero. Files of customers depend on these places.
template <class Copy>
void for_each_record(Copy copy) {
  using namespace records;
  copy(0, refrigerant_selection);
  copy(8, unit_definition.head);
  copy(108, component_definitions.compressor.high);
  copy(253, component_definitions.compressor.low);
  copy(398, component_definitions.exchanger.evaporator);
  copy(592, component_definitions.exchanger.ice_machine);
  copy(786, component_definitions.exchanger.condenser);
  copy(980, component_definitions.exchanger.subcooler);
  copy(1174, component_definitions.exchanger.desuperheater);
  copy(1368, component_definitions.exchanger.superheater.high);
  copy(1562, component_definitions.exchanger.superheater.low);
  copy(1756, component_definitions.unit_designation);
  copy(1864, stage_data.stage.high);
  copy(2228, stage_data.stage.low);
  copy(2592, unit_equipment.evaporator);
  copy(2856, unit_equipment.condenser);
  copy(3120, unit_equipment.oil_cooler.high);
  copy(3384, unit_equipment.oil_cooler.low);
  copy(3648, stage_data.duty.subcooler);
  copy(3996, stage_data.duty.desuperheater);
  copy(4344, stage_data.duty.superheater.high);
  copy(4692, stage_data.duty.superheater.low);
  copy(5040, stage_data.duty.oil_cooler.high);
  copy(5388, stage_data.duty.oil_cooler.low);
  copy(5736, exchanger_data.rectifier);
  copy(5888, tabulation_settings.axis);
  copy(6060, unit_order_link.ice_machine);
  copy(6216, exchanger_data.position);
  copy(12544, unit_results.switches);
  copy(12656, medium_slots.slot);
  copy(26220, exchanger_data.sound);
  copy(27096, exchanger_data.motor);
  copy(27296, unit_results.electrical);
  copy(27348, stage_aux_records.high);
  copy(27516, stage_aux_records.low);
  copy(27684, unit_definition.selection_title);
  copy(27808, line_definitions.definition);
  copy(28100, unit_results.error_block);
  copy(28208, component_definitions.oil_cooler.high.type_code);
  copy(28218, component_definitions.oil_cooler.low.type_code);
  copy(28212, component_definitions.oil_cooler.high.model);
  copy(28222, component_definitions.oil_cooler.low.model);
  copy(28228, component_definitions.economizer.high.type_code);
  copy(28238, component_definitions.economizer.low.type_code);
  copy(28232, component_definitions.economizer.high.model);
  copy(28242, component_definitions.economizer.low.model);
  copy(28248, oil_equipment_results.separator.high.designation);
  copy(28264, oil_equipment_results.separator.low.designation);
  copy(28348, unit_definition.cascade.evaporator);
  copy(28632, unit_definition.cascade.condenser);
  copy(28916, unit_definition.cascade.interstage);
  copy(29100, component_definitions.interstage_cooler);
  copy(29294, project_data.reserved_words);
  copy(29366, unit_results.part_load);

  // Older records end here.
  copy(29992, order_input.options);
  copy(31116, unit_order_link.compressors_per_unit);
  copy(31124, unit_order_link.stage_selection_word);
  copy(31132, unit_order_link.reserved_links);
  copy(31272, unit_order_link.selections.high.accessories);
  copy(31472, unit_order_link.selections.high.parts);
  copy(31672, unit_order_link.selections.low.accessories);
  copy(31872, unit_order_link.selections.low.parts);
  copy(32072, unit_order_link.document_row_count);
  copy(32180, unit_order_link.item_word);
  copy(32288, order_input.addresses);
  copy(33278, unit_order_link.marketing);
  copy(33402, order_input.order_texts);
  copy(33562, order_input.text_lines);
  copy(36462, order_input.saved_prices);
  copy(36862, order_input.header_selections);
  copy(37062, unit_order_link.document_selection.high);
  copy(37562, unit_order_link.document_selection.low);
}

/// A definition code, and the number that is 0 where nothing is defined.
struct CodeAndNumber {
  Text<4>& code;
  Real& number;

  bool is_damaged() const {
    const bool plausible = number >= 0.01f && number <= 999.9f;
    return !plausible &&
           std::any_of(code.bytes, code.bytes + 4, [](char c) { return c != ' ' && (c < '0' || c > 'Z'); });
  }
};

/// `value` when it lies from 0 up to `limit`, else `otherwise`.
Real within(Real value, Real limit, Real otherwise) {
  return value >= 0 && value < limit ? value : otherwise;
}

}  // namespace

ProjectImage pack_project() {
  ProjectImage image = {};
  for_each_record([&](Int at, const auto& record) { std::memcpy(image.data() + at, &record, sizeof record); });
  return image;
}

void unpack_project(const ProjectImage& image, RecordForm form) {
  const Int end = form == RecordForm::older ? older_form_end : record_length;
  for_each_record([&](Int at, auto& record) {
    if (at < end) std::memcpy(static_cast<void*>(&record), image.data() + at, sizeof record);
  });
}

Status read_project_record(RecordForm form, Int channel, Int number) {
  ProjectImage image = {};
  // The records of the oldest files are shorter.
  const auto size = form == RecordForm::older ? std::size_t(older_form_end) : image.size();
  if (platform::read_record(channel, number, image.data(), size) != 0) return 1;
  unpack_project(image, form);
  return 0;
}

Status write_project_record(Int channel, Int number) {
  return platform::write_record(channel, number, pack_project()) == 0 ? 0 : 1;
}

bool repair_project_codes() {
  using namespace records;
  const CodeAndNumber pairs[] = {
      {component_definitions.compressor.high.family_code, stage_data.stage.high.number_of_compressors},
      {component_definitions.compressor.low.family_code, stage_data.stage.low.number_of_compressors},
      {component_definitions.exchanger.evaporator.type_code, unit_equipment.evaporator.number},
      {component_definitions.exchanger.condenser.type_code, unit_equipment.condenser.number},
      {component_definitions.exchanger.subcooler.type_code, stage_data.duty.subcooler.number},
      {component_definitions.exchanger.desuperheater.type_code, stage_data.duty.desuperheater.number},
  };
  bool valid = true;
  for (const auto& pair : pairs) {
    if (!pair.is_damaged()) continue;
    pair.code = "";
    pair.number = 0;
    valid = false;
  }
  return valid;
}

void correct_project_values() {
  auto& stage = records::stage_data.stage;
  auto& evaporator = records::unit_equipment.evaporator;
  const auto& condenser = records::unit_equipment.condenser;
  if (!(stage.high.side_load_capacity >= 1)) stage.high.side_load_capacity = 0;
  evaporator.superheat = within(evaporator.superheat, 200, 0);
  for (auto* s : {&stage.high, &stage.low}) s->economizer_port_loss = within(s->economizer_port_loss, 100, 1);
  stage.high.liquid_subcooling = condenser.subcooling;
  for (const Stage stage : records::both_stages)
    records::exchanger_data.motor[stage].start_mode =
        std::clamp<Int>(records::exchanger_data.motor[stage].start_mode, 1, 3);
}

void set_order_defaults() {
  auto& order = records::order_input;
  order.options = {};
  order.saved_prices = {};
  for (auto& text : order.order_texts) text = "";
  for (auto& line : order.text_lines) line = "";
  auto& link = records::unit_order_link;
  const auto clear = [](auto& numbers) { std::memset(&numbers, 0, sizeof numbers); };
  link.compressors_per_unit = {};
  link.stage_selection_word = {};
  clear(link.reserved_links);
  link.selections = {};
  clear(link.document_row_count);
  clear(link.item_word);
  clear(link.marketing);
}

}  // namespace project
