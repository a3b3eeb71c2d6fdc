/*
 * Decides whether the unit's compressors may run on its refrigerants. The model check gives a
 * verdict and a reason for a stage, and a panel from `unit_panels` can overturn a refusal. Both
 * stages are judged against the plant's refrigerant in one call, the low stage of a cascade
 * against its own in another. The reasons are shown only if a refusal remains.
 */
#include "unit/compressors/definition_check.h"

#include "models/definition_check.h"
#include "records/component_definitions.h"
#include "records/medium_codes.h"
#include "records/medium_names.h"
#include "records/medium_slots.h"
#include "records/message_register.h"
#include "records/poller_state.h"
#include "records/refrigerant_selection.h"
#include "records/stage_data.h"
#include "records/unit_definition.h"

namespace unit {

using records::Stage;

namespace medium = records::medium;

// Its entries are empty until a program sets them, so each call below tests its entry first.
UnitPanels unit_panels;

namespace {

constexpr Int user_reference = 2;  // efficiency reference level that the panel leaves

/// Free mixtures of the user's own, which need components.
bool is_own_mixture(Int medium) {
  return medium == medium::lpg_mixture || medium == medium::reference_mixture;
}

/// Checks one stage. True: accepted.
bool check_stage(Stage which, std::string_view refrigerant, Text<60>& message) {
  const Int digit = records::poller_state.options.panel_digit;
  const auto& compressor = records::component_definitions.compressor[which];
  auto& stage = records::stage_data.stage[which];
  bool refused = false;
  if (digit == 0) refused = models::check_compressor_definition(refrigerant, which, message) != 0;
  // Digit 0 goes on to the panels only if the check refused and the reference level is still 0.
  // Digit 1 skips the check and goes straight to them; other digits accept at once.
  if (digit != 1 && (!refused || stage.efficiency_reference_level != 0)) return !refused;

  if (compressor.allows_reference_panel()) {
    if (unit_panels.efficiency && unit_panels.efficiency(which) == 0) {
      refused = false;
      // With this level set, a later refusal under digit 0 returns above and does not open the
      // panel again.
      stage.efficiency_reference_level = user_reference;
    }
  } else if (unit_panels.combinations) {
    unit_panels.combinations(which);
  }
  return !refused;
}

}  // namespace

Status check_unit_definitions(DefinitionCheck check) {
  const auto& compressors = records::component_definitions.compressor;
  const auto& head = records::unit_definition.head;
  const std::string_view plant = records::refrigerant_selection.designation;
  bool accepted = true;
  records::PerStage<Text<60>> reasons;
  if (check == DefinitionCheck::both_stages) {
    if (!compressors.high.family_code.blank()) accepted = check_stage(Stage::high, plant, reasons.high);
    // The low stage of a cascade runs on a refrigerant of its own and is checked with it later.
    if (!head.cascade_switch && !compressors.low.family_code.blank())
      accepted = check_stage(Stage::low, plant, reasons.low) && accepted;
  } else if (head.cascade_switch) {
    const Int medium = head.low_stage_refrigerant_code;
    accepted = check_stage(Stage::low, records::medium_name(medium), reasons.low);
    // Counted even if the check above accepted the code; the text fills in only where that check
    // gave no reason.
    if (is_own_mixture(medium) && records::medium_slots.slot[7].component_count < 1) {
      accepted = false;
      if (reasons.low.blank()) reasons.low = "Error in mix. definition !";
    }
  }
  if (!accepted && unit_panels.refusals) unit_panels.refusals(reasons);
  return accepted ? 0 : -1;
}

}  // namespace unit
