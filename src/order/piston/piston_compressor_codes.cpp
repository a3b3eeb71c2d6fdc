/*
 * Finds the A number of a reciprocating compressor and joins it to the model and length variant.
 * Each family has its own search, which reads the cooling choices of the unit's stage and narrows
 * them by refrigerant, size or build. A combination without a number ends in one shared helper,
 * which refuses the order under the routine's number and returns a blank code.
 */
#include "order/piston/piston_compressor_codes.h"

#include "order/input/reasons.h"

namespace order {

namespace {

namespace medium = records::medium;

/// The choices of the order, each 1 to 3.
struct Cooling {
  explicit Cooling(const OrderedUnit& unit)
      : top(records::order_input.options.top_cooling_choice[unit.stage]),
        oil(records::order_input.options.oil_cooling_choice[unit.stage]) {}
  // Tested apart from the top cooling because some codes, such as those of R404A heat pumps,
  // depend on the oil choice alone.
  bool has_oil_choice() const { return oil >= 1 && oil <= 3; }
  bool is_valid() const { return top >= 1 && top <= 3 && has_oil_choice(); }

  Int top, oil;
};

std::string code_of(const OrderedUnit& unit, Int number) {
  return unit.model().append(unit.variant) + "-" + option_code('A', number);
}

// Callers return this result directly, so the refusal and the blank code go together.
std::string no_code(Int routine) {
  refuse(routine, {Reason::cooling_selection});
  return "";
}

}  // namespace

// R507 is not among them; `find_krd_code` adds it for itself.
bool on_usual_halocarbon(const OrderedUnit& unit) {
  return is_one_of(unit.refrigerant(), {medium::r22, medium::r134a, medium::r404a, medium::r407c});
}

std::string find_vln_code(const OrderedUnit& unit) {
  // Series 2 and 3, each with R717 and a halocarbon. Top cooling 1, 2, then 3 with oil cooling 1, 2, 3.
  constexpr Int numbers[2][2][5] = {{{101, 102, 106, 106, 106}, {103, 104, 103, 104, 105}},
                                    {{107, 108, 112, 112, 112}, {109, 110, 112, 112, 111}}};
  const Cooling cooling(unit);
  const bool third = unit.size.starts_with('3'), known = third || unit.size.starts_with('2');
  // The validity test must come before the table is read, as it keeps the last index within 0 to
  // 4.
  if (!known || !cooling.is_valid() || !(unit.on_ammonia() || on_usual_halocarbon(unit))) return no_code(632);
  // Size 38 on R22 with top cooling 3 and oil cooling 2 reads `numbers[1][1][3]`, which is 112.
  // With top cooling 1 or 2 the oil choice has no influence.
  return code_of(unit, numbers[third][!unit.on_ammonia()][cooling.top < 3 ? cooling.top - 1 : 1 + cooling.oil]);
}

std::string find_krd_code(const OrderedUnit& unit) {
  const Cooling cooling(unit);
  const bool halocarbon = on_usual_halocarbon(unit) || unit.refrigerant() == medium::r507;
  // This refusal doesn't end the method; the blank code comes from `no_code` further down.
  if (halocarbon && unit.variant == length::extra_long) refuse(633, {Reason::only_r717});
  if (!cooling.is_valid() || !(halocarbon || unit.on_ammonia())) return no_code(633);
  // The short build has 113 to 115 on halocarbons and 119 to 121 on R717. The long build has 116
  // to 118 and 122 to 124, so the ranges don't meet.
  if (unit.variant == length::short_build) return code_of(unit, (halocarbon ? 112 : 118) + cooling.top);
  if (unit.variant == length::long_build) return code_of(unit, (halocarbon ? 115 : 121) + cooling.top);
  return unit.variant == length::extra_long && !halocarbon ? code_of(unit, cooling.top == 1 ? 125 : 126) : no_code(633);
}

std::string find_tvln_code(const OrderedUnit& unit) {
  using records::Interstage;
  const Cooling cooling(unit);
  const Interstage interstage = records::unit_definition.head.interstage_kind;
  // Each size has four numbers in a row: R22 as booster, R22 with open cooling, R717 with top
  // cooling 1, R717 with another. Size 28 on R717 with top cooling 2 gets 127 + 3 = 130.
  const Int first = unit.size == "28" ? 127 : 131;
  if (unit.on_ammonia() && cooling.is_valid()) return code_of(unit, first + (cooling.top == 1 ? 2 : 3));
  if (unit.refrigerant() != medium::r22) return no_code(638);
  if (interstage == Interstage::booster) return code_of(unit, first);
  return interstage == Interstage::open ? code_of(unit, first + 1) : no_code(638);
}

std::string find_tkrd_code(const OrderedUnit& unit) {
  const Cooling cooling(unit);
  // R717 goes by top cooling, 138 to 140. The old halocarbons go by oil cooling, 135 to 137, and
  // their top choice isn't tested.
  if (unit.on_ammonia() && cooling.is_valid()) return code_of(unit, 137 + cooling.top);
  const bool old_halocarbon = is_one_of(unit.refrigerant(), {medium::r11, medium::r12, medium::r13});
  const bool built = old_halocarbon && cooling.has_oil_choice() && unit.variant != length::extra_long;
  return built ? code_of(unit, 134 + cooling.oil) : no_code(639);
}

std::string find_heat_pump_code(const OrderedUnit& unit) {
  const Cooling cooling(unit);
  if (unit.refrigerant() == medium::r404a && cooling.has_oil_choice()) return code_of(unit, 140 + cooling.oil);
  if (unit.on_ammonia() && cooling.top == 1 && cooling.oil == 1) return code_of(unit, 144);
  // A booster on R744 needs no particular cooling; other R744 units must have choice 3 for both
  // heads and oil.
  const bool cooled = unit.is_booster() || (cooling.top == 3 && cooling.oil == 3);
  return unit.refrigerant() == medium::r744 && cooled ? code_of(unit, 145) : no_code(634);
}

}  // namespace order
