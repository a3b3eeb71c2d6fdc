#pragma once
#include <initializer_list>
#include <string>
#include <vector>

#include "base/types.h"

namespace order {

/// Why an order is refused: the numbers of `message_texts` that the code raises.
enum class Reason : Int {
  none = 0,
  not_supported = 1,
  import_error = 2,
  lines_error = 8,
  unit_not_supported = 11,
  refrigerant_not_supported = 13,
  glc_not_supported = 14,
  converter_not_supported = 15,
  high_stage_part_load = 16,
  low_stage_part_load = 17,
  low_stage_not_supported = 20,
  no_motor = 21,
  parts_not_supported = 24,
  no_oil_cooler = 25,
  oil_cooler_missing = 26,
  data_error = 28,
  undefined_error = 34,
  selection_error = 37,
  version_not_included = 38,
  oil_cooler_not_present = 39,
  motor_not_found = 41,
  no_motor_file = 42,
  motor_cannot_run = 43,
  only_r717 = 45,
  cooling_selection = 46,
  too_many_lines = 47,
  unknown_choice = 49,
  return_to_selection = 50,
  electric_panel = 58,
  no_economizer = 65,
  no_approval = 66,
  computation_error = 67,
  computation_warning = 68,
  motor_not_available = 69,
  interstage_cooler_count = 71,
  economizer_count = 72,
  oil_cooler_count = 74,
};

/// Reports the reasons under the number of the routine that found them. An order with a reason is never priced.
void refuse(Int routine, std::initializer_list<Reason> reasons);

bool is_refused();

/// The texts of the first reasons; none for an order that is priced.
std::vector<std::string> list_reasons();

}  // namespace order
