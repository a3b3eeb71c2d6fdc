#pragma once
#include <functional>

#include "base/types.h"
#include "requests/request_messages.h"

namespace requests {

/// Computes every chiller of the unit family that `unit_order_link.chiller_request` names, with its refrigerant and
/// water, and lists those that give the wanted capacity, one unit alone or several together. The chillers are projects
/// of the family's template file; each computed one is stored in `selection_files.chiller_project` and shown to
/// `on_computed`.
/// Status 0 finished, 1 stopped by the user, 2 a project or a list could not be read or written.
Status select_chillers(const ActionField& action, const std::function<void()>& on_computed);
constexpr auto QH0536 = select_chillers;

}  // namespace requests
