#pragma once
#include "order/input/reasons.h"
#include "records/stage.h"

namespace order {

/// What is ordered: `order_input.options.unit_type_code`.
namespace unit_type {
constexpr Int none = 0, nrv = 1, vln = 2, krd = 3, tvln = 4, tkrd = 5, gza = 6, gze = 7, ice_machine = 8;
constexpr Int converter_nrv = 10, converter_vln = 11, converter_krd = 12;
constexpr Int glc = 20, large_glc = 22, glc_with_vln = 24, glacorin = 30, screw_glacorin = 31, meqt = 33, yrn = 40,
              lp_glacorin = 55, screw_lp_glacorin = 56;

constexpr bool is_screw(Int type) {
  return type == nrv || type == converter_nrv;
}
constexpr bool is_piston(Int type) {
  return (type >= vln && type <= gze) || type == converter_vln || type == converter_krd;
}
/// Only compressor units have code numbers and prices.
constexpr bool has_bill(Int type) {
  return is_screw(type) || is_piston(type);
}
}  // namespace unit_type

/// Writes the unit type codes of both stages.
void classify_unit();
constexpr auto QH0625 = classify_unit;

/// Why the classified unit of this stage can't be ordered; `none` when it can.
Reason check_orderable(records::Stage stage);
constexpr auto QH1752 = check_orderable;

/// Whether the job chooses something for this stage that would be missing if only the other one's unit were ordered.
bool has_choices(records::Stage stage);

}  // namespace order
