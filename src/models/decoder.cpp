/*
 * Turns a compressor's name into type code, port and volume ratio, or answers with a list to
 * choose from. Special words are handled first: they list a type, a family or the families, or
 * stand for several compressors. A single model is looked up, its code and moment of inertia are
 * written to the stage's records, its port is settled, and last its refrigerant is tested. The
 * query carries both the question and the answer, so its fields change on the way.
 */
#include "models/decoder.h"

#include <algorithm>
#include <iterator>

#include "base/formatter.h"
#include "models/model_code.h"
#include "models/moment_of_inertia.h"
#include "models/type_codes.h"
#include "records/component_definitions.h"

namespace models {
namespace {

using records::Stage;
using ModelList = Text<6> (&)[80];

/// "104S" as lists show it: "104 S".
Text<6> list_entry(std::string_view model) {
  Text<6> entry(model.substr(0, 3));
  if (model.size() > 3) entry.put_characters(5, 5, model.substr(3));
  return entry;
}

// `count` runs on from row to row, so one list can be gathered from many rows. Models beyond the
// 80 places are dropped without notice.
void append_models(const ModelRow& row, ModelList list, int& count) {
  for_each_word(row.models, [&](std::string_view model) {
    if (count < int(std::size(list))) list[count++] = list_entry(model);
  });
}

Status list_type(Int type_code, ModelList list) {
  int count = 0;
  for (const ModelRow& row : model_rows()) {
    if (row.type_code == type_code) append_models(row, list, count);
  }
  return count == 0 ? decoded::refused : decoded::valid;
}

/// Models that no row allows on the refrigerant are listed too: a replacement may serve them.
void list_family(std::string_view family_code, ModelList list) {
  int count = 0;
  for (const ModelRow& row : model_rows()) {
    if (row.family_code == family_code) append_models(row, list, count);
  }
  std::sort(list, list + count, [](const auto& a, const auto& b) { return a.padded() < b.padded(); });
}

void list_families(ModelList list) {
  int count = 0;
  const auto append = [&](std::string_view family_code) {
    // Several rows may belong to one family, which is to appear once.
    if (std::find(list, list + count, family_code) == list + count) list[count++] = family_code;
  };
  for (const ModelRow& row : model_rows()) append(row.family_code);
  append("N/A");
  append("MULT");
}

bool is_family(std::string_view family_code) {
  return std::ranges::any_of(model_rows(), [&](const ModelRow& row) { return row.family_code == family_code; });
}

/// Settles port number and volume ratio against each other. False: no port has the given volume ratio.
bool settle_port(CompressorQuery& query, std::span<const Real> ratios) {
  const Int ports = Int(ratios.size());
  // Without selectable ports only port 1 of a model with a single ratio fills in the ratio; other
  // queries stay as they are.
  if (!has_ports(query.type_code)) {
    if (query.port_number == 1 && ports == 1) query.fixed_volume_ratio = ratios[0];
    return true;
  }
  // An impossible port is reset to "not given" and still counts as settled: port 4 of 3 gives port
  // 0 and ratio 999.0, not `no_port`.
  if (query.port_number < 0 || query.port_number > ports) {
    query.port_number = 0;
    query.fixed_volume_ratio = 999.0f;
    return true;
  }
  // A valid port number wins over the given ratio, which is overwritten.
  if (query.port_number > 0) {
    query.fixed_volume_ratio = ratios[std::size_t(query.port_number - 1)];
    return true;
  }
  // The comparison is exact, so the ratio must be the very value of the table. 999.0 for "not
  // given" finds no port unless the table holds it.
  const auto port = std::ranges::find(ratios, query.fixed_volume_ratio);
  if (port == ratios.end()) return false;
  query.port_number = Int(port - ratios.begin()) + 1;
  return true;
}

/// Writes what the name means into the records of the stage.
void store_model(const CompressorQuery& query, Int type_code) {
  // The drive letter is not part of the query. It is read from the stage's component definition,
  // which must be filled in before.
  const Text<1> drive_letter = records::component_definitions.compressor[query.stage].drive_letter;
  build_model_code(type_code, query.model_number, query.size_letter, drive_letter, query.stage, "2");
  store_moment_of_inertia(query.family_code.padded(), query.model_number.padded(), query.size_letter.padded(),
                          drive_letter.padded(), query.stage);
}

}  // namespace

Status decode_compressor(CompressorQuery& query) {
  std::ranges::fill(query.list, Text<6>());
  const Int given_type = query.type_code;
  const bool by_type = query.family_code == "CODE";
  // A name that is not found thus leaves -1 and no type code from an earlier call.
  if (!by_type) query.type_code = -1;
  // No older models are offered: their lists are empty.
  if (query.model_number == "OLD" || query.family_code == "OLD") return decoded::not_found;
  if (by_type) return list_type(given_type, query.list);
  // Answered before the family test, which knows only the families of the table. Port, ratio and
  // refrigerant are neither tested nor changed.
  if (query.family_code == "MULT") {
    store_model(query, last_type_code);
    query.type_code = multiple_compressors;
    return decoded::valid;
  }
  if (!is_family(query.family_code)) {
    list_families(query.list);
    return decoded::not_found;
  }
  if (query.model_number == "ALL") {
    list_family(query.family_code, query.list);
    return decoded::not_found;
  }

  const ModelRow* const row = find_model(query.family_code, query.model_number, query.size_letter);
  if (!row) return decoded::not_found;
  query.type_code = row->type_code;
  store_model(query, row->type_code);

  const auto ratios = port_ratios(row->type_code, query.stage);
  for (std::size_t i = 0; i < ratios.size(); ++i) query.list[i] = base::format_value(ratios[i], "F3.1");
  const bool port_found = settle_port(query, ratios);

  const auto allowed = query.stage == Stage::low ? row->low_stage_refrigerants : row->high_stage_refrigerants;
  // Tested before the port result, so `undecided` hides a volume ratio that fits no port.
  if (!holds_word(allowed, base_refrigerant(query.refrigerant))) return decoded::undecided;
  return port_found ? decoded::valid : decoded::no_port;
}

}  // namespace models
