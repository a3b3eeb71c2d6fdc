/*
 * Keeps the last plate design of the evaporator and of the condenser between calls and copies it
 * into the position's records on request. The plate route stores a design with
 * `keep_plate_design`; `choose_plate_model` later takes or forgets it. Apart from that, the code
 * forms the plate text and replaces open model names by a family that depends on type and
 * refrigerant.
 */
#include "exchanger/catalogue/plate_models.h"

#include <algorithm>
#include "exchanger/catalogue/type_tables.h"
#include "records/medium_codes.h"
#include "records/oil_equipment_results.h"
#include "records/refrigerant_selection.h"

namespace exchanger {
namespace {

/// Family of an exchanger type, for R717 and for the other refrigerants.
struct PlateFamily {
  std::string_view type, r717, others;
};
// clang-format off
constexpr PlateFamily plate_families[] = {
    {types::meqt_evaporator,        "GX####", "GX####"},
    {types::meqt_condenser,         "GX####", "GX####"},
    {types::plate_evaporator,       "SW####", "GX####"},
    {types::plate_condenser,        "SW####", "GX####"},
    {types::dry_plate_evaporator,   "SW####", "GX####"},
    {types::liquid_plate_exchanger, "PG####", "GX####"},
};
// clang-format on
constexpr std::string_view usual_family = "SW####";

// Index is the kind less 1, in the same order as `design_positions`.
PlateDesignResult designs[2];  // evaporator, condenser

constexpr Position design_positions[] = {Position::evaporator, Position::condenser};

}  // namespace

Text<12> find_plate_text(const records::ExchangerRecord& record) {
  if (record.number_of_plates <= 0) return {};
  return std::to_string(record.number_of_plates) + "-" + record.channel_type[0].str() + "/" +
         record.channel_type[1].str();
}

void choose_plate_family(std::string_view type_code, Text<6>& model) {
  if (!model.blank() && model.view().find('?') == std::string_view::npos) return;
  // Types that are not in the table keep this family. A plate evaporator gets "SW####" for R717
  // and "GX####" for other refrigerants.
  model = usual_family;
  for (const PlateFamily& family : plate_families)
    if (without_padding(type_code) == family.type)
      model = records::refrigerant_selection.code == records::medium::r717 ? family.r717 : family.others;
}

void choose_plate_model(PlateDesign operation, Int kind, Text<6>& model, Status& status) {
  // Set first, so that the early returns report that there was nothing to do; only a completed
  // operation resets it.
  status = 1;
  if (kind < 1 || kind > 2) return;
  PlateDesignResult& design = designs[kind - 1];
  if (operation == PlateDesign::forget) {
    design = {};
    status = 0;
  }
  // Taking does not clear the design: it can be taken again until it is forgotten or replaced by a
  // newer one.
  if (operation != PlateDesign::take || !design.found) return;

  const Position position = design_positions[kind - 1];
  const PositionRow& row = *find_position(position);
  model = design.model;
  row.entry->model = design.model;
  // The oil equipment holds a model text of its own, which must agree with the entry.
  records::oil_equipment_results.position[result_index(position)].model_text = design.model.view();
  for (int side = 0; side < 2; ++side) {
    row.record->pass_number[side] = design.passes[side];
    row.record->channel_number[side] = design.channels[side];
    row.record->channel_type[side] = design.channel_type[side];
  }
  // The plates are fixed from here on, so the next calculation rates them instead of selecting new
  // ones.
  row.record->selection_letter = records::PlateTask::rating;
  status = 0;
}

// A later design of the same position replaces the earlier one, even when it found nothing.
void keep_plate_design(Position position, const PlateDesignResult& result) {
  for (int i = 0; i < 2; ++i)
    if (design_positions[i] == position) designs[i] = result;
}

void check_evaporator_route(std::string_view, std::string_view, Status& status) {
  status = 0;
}

void forget_plate_designs() {
  std::ranges::fill(designs, PlateDesignResult{});
}

}  // namespace exchanger
