/*
 * Finds the converter package and the control line of a screw compressor. The motor's rated power
 * must be in the list for the compressor size, otherwise the order is refused. The control line
 * depends on the capacity control text of the unit's stage.
 */
#include "order/screw/screw_drives.h"

#include <algorithm>

#include "order/input/header_items.h"
#include "order/input/reasons.h"
#include "order/items/order_lines.h"

namespace order {

std::span<const Int> drive_powers(std::string_view size) {
  static constexpr Int powers[] = {45,  55,  75,  90,  110, 132, 160, 200, 250, 315,
                                   355, 400, 450, 500, 560, 630, 640, 710, 800};
  static constexpr Int of_163[] = {132, 160, 200, 250, 315, 400};
  // Both ends are included, and both must occur in `powers`. The array is static, so the returned
  // span stays valid after the call.
  const auto between = [](Int least, Int most) {
    return std::span(std::ranges::find(powers, least), std::ranges::find(powers, most) + 1);
  };
  if (size == "110") return between(45, 132);
  if (size == "128") return between(90, 200);
  // Size 163 has its own list because it skips 355, which a range up to 400 would include.
  if (size == "163") return of_163;
  if (is_one_of(size, {"120", "151"})) return between(55, 132);
  if (size == "193") return between(90, 500);
  if (is_one_of(size, {"233", "283"})) return between(90, 800);
  // An unlisted size has no powers, so `find_drive_code` refuses any motor for it.
  return {};
}

std::string find_drive_code(const OrderedUnit& unit) {
  const Int power = unit.rated_power();
  if (std::ranges::count(drive_powers(unit.size), power) != 0) return unit.model() + "XR-" + option_code('R', power);
  refuse(711, {Reason::electric_panel});
  return "";
}

void add_control_line(const OrderedUnit& unit) {
  const auto choice = chosen_text(header_item::capacity_control, unit.stage);
  if (is_one_of(choice, {control::third_generation, control::second_generation})) {
    add_order_line(unit.code("C101"), unit.stage);
  } else if (choice == control::sensors) {
    add_order_line(unit.code("C102"), unit.stage);
  } else if (choice != control::none) {
    refuse(1894, {Reason::unknown_choice});
  }
}

}  // namespace order
