#pragma once
#include "base/types.h"
#include "records/component_definitions.h"
#include "records/message_register.h"
#include "records/stage.h"
#include "unit/setup/exchanger_check.h"

// The parts of the unit's set-up.

namespace unit {

using records::has_compressor;
bool is_screw(records::Stage stage);
/// Whether the compressors of the stage may run at different loads, because they differ or share a part load.
bool is_repeated(records::Stage stage);
/// Message slot of the stage.
using records::stage_slot;

/// Empties the message register and the list of deferred messages.
void clear_all_messages();

/// Raises what has been deferred. The list stays.
void post_deferred_messages();

/// Nothing of an earlier unit may show up in the results of this one, whatever becomes of it.
void clear_results();

/// Blanks NULs in names, and the names of equipment that is still to be chosen.
void clean_definitions();

/// Gives the compressors names that no later step takes for a machine.
void mark_compressors_unusable();

/// Settles which stages are computed compressor by compressor because they run below full load.
void split_part_load();

/// Lines that are computed from their geometry start with a usual loss; lines that the unit does not have are not.
void set_up_lines();

/// Replaces evaporating and condensing temperatures, or pressures, that can't be meant.
void check_saturations();

/// Refuses, in both stages, a refrigerant that is for transfer computations only.
void check_transfer_refrigerant();

/// Clears what an earlier computation has found for the stage.
void clear_stage_results(records::Stage stage);

/// Checks one stage against its compressor and completes motor, speed and part-load data.
void set_up_stage(records::Stage stage);

/// Checks the water side of the stage's oil cooler.
void set_up_oil_cooler_water(records::Stage stage);

/// Oil data of the user's own.
void set_up_oil_data(records::Stage stage);

/// Does the three for each compressor of a stage that is defined compressor by compressor.
void set_up_stored_compressors(records::Stage stage);
/// Gives each of them the notes that its set-up has deferred.
void finish_stored_compressors(records::Stage stage);

/// Checks evaporator, ice machine, condenser, subcooler, desuperheater and superheaters, and loads their geometry.
void set_up_exchangers(ExchangerCheck check = check_exchanger);

/// Interstage cooling: its kind, its cooler and the exchanger of a cascade.
void set_up_interstage_cooling(ExchangerCheck check = check_exchanger);

}  // namespace unit
