/*
 * Gives the shared records their storage and restarts them in place. `reset_plant_records` walks
 * the list in `for_each_plant_record`; `reset_records` runs it first and then restarts the eight
 * records that the list leaves out. A new record must join one of the two, or it keeps its old
 * values through a reset.
 */
#include "records/instances.h"

#include <memory>

#include "base/quantity_units.h"

namespace records {

PollerState poller_state;
ProgramPaths program_paths;
SelectionFiles selection_files;
JobRequest job_request;
XmlQueueState xml_queue_state;
ProjectData project_data;
RefrigerantSelection refrigerant_selection;
StageData stage_data;
PerStage<StageAuxRecord> stage_aux_records;
UnitEquipment unit_equipment;
ExchangerData exchanger_data;
ExchangerResults exchanger_results;
ExchangerTypeLists exchanger_type_lists;
ExchangerEngineSettings exchanger_engine_settings;
ComponentDefinitions component_definitions;
UnitDefinition unit_definition;
LineDefinitions line_definitions;
TabulationSettings tabulation_settings;
UnitOrderLink unit_order_link;
UnitResults unit_results;
OilEquipmentResults oil_equipment_results;
UnitRunFlags unit_run_flags;
UnitLoopState unit_loop_state;
OperatingLimitsStore operating_limits;
CycleState cycle_state;
MediumSlots medium_slots;
MessageRegister message_register;
ScrewPackageOptions screw_package_options;
KestoSelections kesto_selections;
PerStage<StoredCompressor[9]> stored_compressors;
OrderInput order_input;
OrderMessages order_messages;

namespace {

// Built in place: some records are too large for the stack.
template <class T>
void restart(T& record) {
  // Arrays are restarted element by element, nested ones by recursion, since `construct_at` builds
  // a single object here.
  if constexpr (std::is_array_v<T>) {
    for (auto& element : record) restart(element);
  } else {
    // Value-initialises over the old contents, without a destructor call: `medium_slots` comes
    // back with `current_slot` 1 and `loaded_slot` −1.
    std::construct_at(&record);
  }
}

}  // namespace

void reset_plant_records() {
  for_each_plant_record([](auto& record) { restart(record); });
}

void reset_records() {
  reset_plant_records();
  restart(poller_state);
  restart(program_paths);
  restart(selection_files);
  restart(job_request);
  restart(xml_queue_state);
  restart(project_data);
  restart(exchanger_type_lists);
  restart(unit_run_flags);
  base::active_unit_system = 0;
}

}  // namespace records
