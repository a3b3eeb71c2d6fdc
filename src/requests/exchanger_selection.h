#pragma once
#include "base/types.h"
#include "exchanger/common/positions.h"
#include "requests/request_messages.h"

namespace requests {

/// Rates every model of the type that `unit_order_link.exchanger_request` names, one unit after the other up to the
/// largest number in parallel, and lists those whose temperature, size and pressure drop lie within the request's
/// windows. Nothing else than the one exchanger is in the unit then.
/// Status 0 finished, 1 stopped by the user, 2 the type can't be read, 3 the list can't be written.
Status select_exchangers(exchanger::Position kind, const ActionField& action);
constexpr auto QH0976 = select_exchangers;

}  // namespace requests
