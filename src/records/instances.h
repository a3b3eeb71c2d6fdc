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

/// Puts every shared record back to its start state, as in a program that has just been started.
void reset_records();

}  // namespace records
