#pragma once
#include <string_view>

#include "base/types.h"

// Order data out of a job: `records::order_input` and the selections in `records::unit_order_link`.

namespace order {

/// Forgets what the job before sent as header items, documents and rows. Called once, before a job is read.
void start_order_intake();

/// Stores the value of an order element (501 to 550 of the job's element numbers) in every place that the open sections
/// of `records::job_request` name; elsewhere it is ignored. An unreadable number leaves its place unchanged,
/// and refuses the order (message 2) when that depends on it.
/// Status 1, with the same message: an unreadable discount or exchange rate, or both units open at once.
Status take_order_element(Int element, std::string_view value);
constexpr auto QH1789 = take_order_element;

/// Takes what was read of a grid's row or of a numbered choice. Called whenever a section opens or closes, before it
/// does, and when the job is read.
void finish_order_row();

}  // namespace order
