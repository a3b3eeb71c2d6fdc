#pragma once
#include "base/types.h"
#include "records/stage.h"

namespace unit {

enum class DefinitionCheck : Int { both_stages = 1, cascade_low_stage = 2 };

/// Checks the compressors of the unit against its refrigerants. Status true (-1): refused; the panels of an interactive
/// program, where there is one, let the user correct it first.
Status check_unit_definitions(DefinitionCheck check);
constexpr auto QH0046 = check_unit_definitions;

/// Input panels that an interactive program hands in. Without them a refused definition stays refused.
struct UnitPanels {
  /// Lets the user name a reference compressor for the stage. 0: done, 1: cancelled.
  Status (*efficiency)(records::Stage stage) = nullptr;
  /// Shows which compressors run on which refrigerants.
  void (*combinations)(records::Stage stage) = nullptr;
  /// Tells why the stages were refused; a stage without a reason has a blank text.
  void (*refusals)(const records::PerStage<Text<60>>& reasons) = nullptr;
  /// Shows the messages of the unit.
  void (*messages)() = nullptr;
};
extern UnitPanels unit_panels;

}  // namespace unit
