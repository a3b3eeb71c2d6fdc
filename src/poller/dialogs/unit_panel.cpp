/*
 * Keeps the buttons of the unit panel in step with the components that are defined for the unit,
 * and works out where the panel below it belongs. Measuring loads the panel only for its height
 * and unloads it again. Showing leaves it loaded and modeless, which a later refresh relies on, as
 * that merely selects it. Showing and refreshing both derive the field states anew from the
 * component definitions and the exchanger records.
 */
#include "poller/dialogs/unit_panel.h"

#include "exchanger/catalogue/type_tables.h"
#include "platform/dialogs.h"
#include "records/component_definitions.h"
#include "records/exchanger_data.h"

namespace poller {

using records::Construction;
using records::Route;

PanelPlace unit_panel_place, lower_panel_place;

namespace {

using records::component_definitions;
using records::ExchangerEntry;

/// Whether an exchanger leaves the panel nothing to compute by itself.
bool is_closed(const ExchangerEntry& entry, const records::ExchangerRecord& record, bool evaporator) {
  // An exchanger that is not defined counts as closed too, so a unit without any leaves nothing to
  // compute.
  if (entry.type_code.blank() || entry.construction == Construction::shell_and_tube) return true;
  const bool model_given = record.selection_letter == records::PlateTask::rating;
  const bool plate_and_shell = entry.construction == Construction::plate_and_shell;
  if (entry.route == Route::plate) {
    // On the plate route a plate-and-shell exchanger stays open only while its model names a plate
    // family; whether the task is a rating plays no part.
    if (plate_and_shell) return !exchanger::is_plate_family(entry.model);
    return entry.construction == Construction::plate && model_given;
  }
  if (entry.route == Route::plate_and_shell) return plate_and_shell && model_given;
  // On the remaining routes only a vessel used as evaporator is closed; the same construction as
  // condenser stays open.
  return evaporator && entry.construction == Construction::vessel;
}

void enable_fields() {
  const auto& compressors = component_definitions.compressor;
  const auto& exchangers = component_definitions.exchanger;
  const auto &evaporator = exchangers.evaporator, &ice_machine = exchangers.ice_machine,
             &condenser = exchangers.condenser;
  const bool has_compressor = !compressors.high.family_code.blank() || !compressors.low.family_code.blank();
  const auto& records = records::exchanger_data.position;
  const bool all_closed =
      is_closed(evaporator, records.evaporator, true) && is_closed(condenser, records.condenser, false);
  // Field 1755 serves both evaporator and ice machine, and for the latter a model without a type
  // code is enough. Field 1752 is disabled only when there is no compressor and both exchangers
  // are closed, as with a shell-and-tube evaporator and no condenser.
  const struct {
    Int field;
    bool enabled;
  } states[] = {
      {1753, !compressors.high.family_code.blank()},
      {1754, !compressors.low.family_code.blank()},
      {1755, !evaporator.type_code.blank() || !ice_machine.type_code.blank() || !ice_machine.model.blank()},
      {1756, !condenser.type_code.blank() && condenser.condenses()},
      {1757, !exchangers.subcooler.type_code.blank()},
      {1758, !exchangers.desuperheater.type_code.blank()},
      {1752, has_compressor || !all_closed},
  };
  for (const auto& state : states) platform::WDialogFieldState(state.field, state.enabled ? 1 : 0);
}

}  // namespace

void update_unit_panel(UnitPanelOperation operation) {
  const auto& place = unit_panel_place;
  switch (operation) {
    case UnitPanelOperation::measure:
      platform::WDialogLoad(unit_panel);
      // The height is that of the loaded dialog, so it is read before unloading. With the panel at
      // y = 100 and a height of 60, the lower one starts at 160; unit_panel_place has to be set
      // beforehand.
      lower_panel_place = {place.x, place.y + platform::dialog_information(platform::DialogInformation::height)};
      platform::WDialogUnload();
      return;
    case UnitPanelOperation::show:
      platform::WDialogLoad(unit_panel);
      platform::WDialogShow(place.x, place.y, -1, platform::ShowKind::modeless);
      enable_fields();
      return;
    case UnitPanelOperation::refresh:
      platform::WDialogSelect(unit_panel);
      enable_fields();
      return;
  }
}

}  // namespace poller
