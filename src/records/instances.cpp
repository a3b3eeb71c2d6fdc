#include "records/instances.h"

#include <memory>

namespace records {

PollerState poller_state;
ProgramPaths program_paths;
SelectionFiles selection_files;
JobRequest job_request;
XmlQueueState xml_queue_state;
ProjectData project_data;
RefrigerantSelection refrigerant_selection;
StageData stage_data;
StageAuxRecord stage_aux_records[2];
TwoPhaseDuty unit_equipment[6];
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
StoredCompressor stored_compressors[2][9];
OrderInput order_input;
OrderMessages order_messages;

namespace {

// Built in place: some records are too large for the stack.
template <class T>
void restart(T& record) {
  if constexpr (std::is_array_v<T>) {
    for (auto& element : record) restart(element);
  } else {
    std::construct_at(&record);
  }
}

}  // namespace

void reset_records() {
  restart(poller_state);
  restart(program_paths);
  restart(selection_files);
  restart(job_request);
  restart(xml_queue_state);
  restart(project_data);
  restart(refrigerant_selection);
  restart(stage_data);
  restart(stage_aux_records);
  restart(unit_equipment);
  restart(exchanger_data);
  restart(exchanger_results);
  restart(exchanger_type_lists);
  restart(exchanger_engine_settings);
  restart(component_definitions);
  restart(unit_definition);
  restart(line_definitions);
  restart(tabulation_settings);
  restart(unit_order_link);
  restart(unit_results);
  restart(oil_equipment_results);
  restart(unit_run_flags);
  restart(unit_loop_state);
  restart(operating_limits);
  restart(cycle_state);
  restart(medium_slots);
  restart(message_register);
  restart(screw_package_options);
  restart(kesto_selections);
  restart(stored_compressors);
  restart(order_input);
  restart(order_messages);
}

}  // namespace records
