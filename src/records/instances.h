#pragma once
#include "records/component_definitions.h"
#include "records/cycle_state.h"
#include "records/exchanger_data.h"
#include "records/exchanger_engine_settings.h"
#include "records/exchanger_results.h"
#include "records/exchanger_type_lists.h"
#include "records/job_request.h"
#include "records/kesto_selections.h"
#include "records/line_definitions.h"
#include "records/medium_slots.h"
#include "records/message_register.h"
#include "records/oil_equipment_results.h"
#include "records/operating_limits.h"
#include "records/order_input.h"
#include "records/order_messages.h"
#include "records/poller_state.h"
#include "records/program_paths.h"
#include "records/project_data.h"
#include "records/refrigerant_selection.h"
#include "records/screw_package_options.h"
#include "records/selection_files.h"
#include "records/stage_aux_records.h"
#include "records/stage_data.h"
#include "records/stored_compressors.h"
#include "records/tabulation_settings.h"
#include "records/unit_definition.h"
#include "records/unit_equipment.h"
#include "records/unit_loop_state.h"
#include "records/unit_order_link.h"
#include "records/unit_results.h"
#include "records/unit_run_flags.h"
#include "records/xml_queue_state.h"

namespace records {

/// Hands every record of a plant, its request and its computation to `visit`. The program's own state, its catalogues
/// and the open document are not among them.
template <class Visit>
void for_each_plant_record(Visit visit) {
  visit(refrigerant_selection);
  visit(component_definitions);
  visit(stage_data);
  visit(stage_aux_records);
  visit(unit_equipment);
  visit(exchanger_data);
  visit(exchanger_results);
  visit(exchanger_engine_settings);
  visit(unit_definition);
  visit(line_definitions);
  visit(tabulation_settings);
  visit(unit_order_link);
  visit(unit_results);
  visit(unit_loop_state);
  visit(operating_limits);
  visit(oil_equipment_results);
  visit(cycle_state);
  visit(medium_slots);
  visit(message_register);
  visit(screw_package_options);
  visit(kesto_selections);
  visit(stored_compressors);
  visit(order_input);
  visit(order_messages);
}

/// Puts them back to their start state.
void reset_plant_records();

/// Puts every shared record back to its start state, as in a program that has just been started.
void reset_records();

}  // namespace records
