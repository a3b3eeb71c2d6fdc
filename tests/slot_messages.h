/*
 * Gives tests short names for the message slots of a unit and brings `message` and `unit_messages`
 * into reach without their namespace.
 */
#pragma once
#include "records/messages.h"

// The slots that tests look into: `low_stage_messages.has(message::stage::load_corrected)`.

namespace message = records::message;
using records::unit_messages;

// A constexpr object at namespace scope has internal linkage, so several test files can include
// this header without clashing definitions.
constexpr records::Messages high_stage_messages{records::message_slot::high_stage};
constexpr records::Messages low_stage_messages{records::message_slot::low_stage};
constexpr records::Messages evaporator_messages{records::message_slot::evaporator};
constexpr records::Messages condenser_messages{records::message_slot::condenser};
constexpr records::Messages subcooler_messages{records::message_slot::subcooler};
constexpr records::Messages high_oil_cooler_messages{records::message_slot::high_stage_oil_cooler};
constexpr records::Messages low_oil_cooler_messages{records::message_slot::low_stage_oil_cooler};
constexpr records::Messages high_economizer_messages{records::message_slot::high_stage_economizer};
constexpr records::Messages interstage_messages{records::message_slot::interstage_cooler};
constexpr records::Messages gas_zone_messages{records::message_slot::desuperheater_gas_zone};
