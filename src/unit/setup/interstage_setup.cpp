/*
 * Settles how a unit with two compression stages is cooled between them. The kind of cooling is
 * made valid first, because the steps after it branch on it. With a stage missing, a cascade falls
 * back to open cooling and the cooler is emptied. A cascade goes on to complete its heat
 * exchanger, using the check function that the caller passes in; the other kinds drop the external
 * interstage load of the low stage. Results go straight into the shared unit and stage records.
 */
#include <algorithm>
#include <cmath>

#include "records/medium_codes.h"
#include "records/medium_names.h"
#include "records/messages.h"
#include "records/refrigerant_selection.h"
#include "records/stage_data.h"
#include "records/unit_definition.h"
#include "unit/compressors/definition_check.h"
#include "unit/setup/exchanger_check.h"
#include "unit/setup/setup_parts.h"

namespace unit {

namespace {

using records::Interstage;
using records::Stage;
namespace message = records::message;

constexpr records::Messages cooler_messages{records::message_slot::interstage_cooler};

/// Several machines with both stages in one, or more than two compressors, need more than one interstage vessel.
bool needs_several_vessels() {
  const auto& stages = records::stage_data.stage;
  if (records::component_definitions.compressor.high.is_compound() && stages.high.number_of_compressors > 1) {
    return true;
  }
  // Counts are held as real numbers and rounded to whole machines. A stage without a compressor
  // counts as 0, whatever its record says.
  const auto number = [&stages](Stage stage) {
    return has_compressor(stage) ? std::lround(stages[stage].number_of_compressors) : 0L;
  };
  // One high-stage and one low-stage machine make 2 and get by with one vessel; one high and two
  // low make 3 and do not.
  return number(Stage::high) > 0 && number(Stage::low) > 0 && number(Stage::high) + number(Stage::low) > 2;
}

void set_up_cascade(records::UnitDefinitionHead& head, records::ExchangerEntry& cooler, ExchangerCheck check) {
  head.cascade_mode = std::max(head.cascade_mode, 1);
  auto& exchanger = records::unit_definition.cascade.interstage;
  exchanger.cold_medium = records::refrigerant_selection.code;
  exchanger.hot_medium = head.low_stage_refrigerant_code;
  exchanger.oil_content_after_separator = std::max(exchanger.oil_content_after_separator, 5.0f);
  exchanger.oil_content_in_evaporator = std::max(exchanger.oil_content_in_evaporator, 0.005f);
  // The mode is at least 1 here. Mode 1 needs a cooler that is defined and passes the check; a
  // blank type code skips the check and raises the same message. Higher modes need a difference of
  // at least 1 instead.
  if (head.cascade_mode == 1) {
    if (cooler.type_code.blank() || check(exchanger::Position::interstage_cooler, cooler) != 0) {
      cooler_messages.raise(message::interstage_cooler::not_defined);
    }
  } else if (head.cascade_difference < 1) {
    cooler_messages.raise(message::interstage_cooler::difference_invalid);
  }
  // Compressors that differ have been checked one by one.
  if (!records::component_definitions.repeat_switch.low) check_unit_definitions(DefinitionCheck::cascade_low_stage);
}

}  // namespace

void set_up_interstage_cooling(ExchangerCheck check) {
  auto& head = records::unit_definition.head;
  auto& cooler = records::component_definitions.interstage_cooler;
  auto& [high, low] = records::stage_data.stage;
  const auto kind = head.interstage_kind;
  if (kind != Interstage::booster && kind != Interstage::closed && kind != Interstage::cascade)
    head.interstage_kind = Interstage::open;
  const bool two_stages = has_compressor(Stage::high) && has_compressor(Stage::low);
  if (!two_stages) {
    // This has to come before the cascade tests below, or a single stage would be set up as a
    // cascade with an emptied cooler.
    if (head.is_cascade()) head.interstage_kind = Interstage::open;
    cooler = {};
  }
  if (!head.is_cascade()) {
    cooler.medium_name_1 = cooler.medium_name_2 = records::medium_name(records::refrigerant_selection.code);
  }
  head.multiple_vessel = head.interstage_kind == Interstage::closed &&
                         records::refrigerant_selection.code == records::medium::r717 && needs_several_vessels();
  auto& number = head.interstage_cooler_count;
  // With three high-stage compressors, counts from 1 to 3 stand, while 0 or 4 becomes 1.
  if (number < 1 || number > high.number_of_compressors) number = 1;
  if (head.is_cascade()) {
    set_up_cascade(head, cooler, check);
  } else {
    low.external_interstage_load = 0;
  }
  // Which side the fixed intermediate temperature belongs to is a question of cascades only.
  if (!two_stages) high.balance_by_load = false;
  high.fixed_temperature_side = head.is_cascade() && two_stages && high.balance_by_load && head.cascade_fixed_side == 2;
}

}  // namespace unit
