/*
 * Converts values from base units into the units of the chosen display system and supplies the
 * matching unit texts. Both public functions go through find_unit, which takes the row of the
 * units table by quantity and the column by system, so a number and its text come from the same
 * cell. The table is constant and nothing is stored between calls.
 */
#include "hxplate/types/display_units.h"

#include <iterator>

namespace hxplate {

namespace {

struct Unit {
  const char* name;
  // A base value is divided by this: a pressure drop of 5000 Pa is 5 kPa in SI. The temperature
  // row holds an offset instead, and its scale stands in the temperature difference row.
  float factor;  // base units in one of these; for a temperature, what 0 °C shows
};

// clang-format off
//   SI                         technical                     US customary
constexpr Unit units[][3] = {
    {{"\370C", 1},              {"\370C", 1},                 {"\370F", 0.55555f}},      // 0 temperature difference
    {{"\370C", 0},              {"\370C", 0},                 {"\370F", 32}},            // 1 temperature
    {{"kg/m3", 1},              {"kg/m3", 1},                 {"lb/ft3", 16.0185f}},     // 2 density
    {{"kJ/(kg*\370K)", 1000},   {"kcal/kg,\370C", 4186.8f},   {"Btu/lb,\370F", 4186.8f}}, // 3 specific heat
    {{"W/(m*\370K)", 1},        {"kcal/m,h,\370C", 1.163f},   {"Btu/ft,h,\370F", 1.73f}}, // 4 thermal conductivity
    {{"cP", 1},                 {"cP", 1},                    {"cP", 1}},                // 5 viscosity
    {{"kg/s", 1},               {"kg/h", 0.0002778f},         {"lb/h", 0.000126f}},      // 6 mass flow
    {{"kPa", 1000},             {"mwg", 9810},                {"psi", 6894.76f}},        // 7 pressure drop
    {{"kW", 1000},              {"Mcal/h", 1163},             {"kBtu/h", 293.071f}},     // 8 heat load
    {{"m2", 1},                 {"m2", 1},                    {"ft2", 0.0929f}},         // 9 area
    {{"W/(m2*\370K)", 1},       {"kcal/m2,h,C", 1.163f},      {"Btu/ft2,h,F", 5.67826f}}, // 10 heat transfer coefficient
    {{"mm", 0.001f},            {"mm", 0.001f},               {"in", 0.0254f}},          // 11 small length
    {{"m3", 1},                 {"dm3", 0.001f},              {"ft3", 0.028317f}},       // 12 volume
    {{"kg", 1},                 {"kg", 1},                    {"lb", 0.45359f}},         // 13 mass
    {{"m", 1},                  {"m", 1},                     {"in", 0.0254f}},          // 14 length
    {{"m", 1},                  {"m", 1},                     {"ft", 0.3048f}},          // 15 length
    {{"m/s", 1},                {"m/s", 1},                   {"ft/s", 0.3048f}},        // 16 velocity
    {{"barg", 100000},          {"atg", 98067},               {"psig", 6894.76f}},       // 17 gauge pressure
    {{" ", 1},                  {" ", 1},                     {" ", 1}},                 // 18 dimensionless
    {{"kJ/kg", 1000},           {"kcal/kg", 4186.8f},         {"Btu/lb", 2326}},         // 19 latent heat
    {{"Pa*s**n", 1},            {"kg/m,s^2-n", 1},            {"Ns**n/m2", 1}},          // 20 consistency index
    {{"MPa", 1000000},          {"kp/mm2", 9806700},          {"kips/in2", 6894760}},    // 21 stress
    {{"m2*\370K/W", 0.0001f},   {"m2,h,C/kcal", 8.598e-5f},   {"FT2,H,F/BTU", 1.761e-5f}}, // 22 fouling resistance
    {{"s", 1},                  {"s", 1},                     {"s", 1}},                 // 23 time
    {{"dm3/s", 1},              {"dm3/s", 1},                 {"s", 1}},                 // 24 volume flow
    {{"%", 0.01f},              {"%", 0.01f},                 {"%", 0.01f}},             // 25 percent
    {{"?", 1},                  {"?", 1},                     {"?", 1}},                 // 26 no quantity
    {{"?", 1},                  {"?", 1},                     {"?", 1}},                 // 27 no quantity
    {{"?", 1},                  {"?", 1},                     {"?", 1}},                 // 28 no quantity
    {{"mm", 0.001f},            {"mm", 0.001f},               {"mm", 0.001f}},           // 29 thickness
    {{"bar", 100000},           {"at", 98067},                {"psi", 6894.76f}},        // 30 pressure
    {{"?", 1},                  {"?", 1},                     {"?", 1}},                 // 31 no quantity
    {{"", 1},                   {"", 1},                      {"", 1}},                  // 32 no quantity
    {{"W/m2", 1},               {"?", 1},                     {"?", 1}},                 // 33 heat flux
    {{"", 1},                   {"", 1},                      {"", 1}},                  // 34 no quantity
};
// clang-format on

Unit find_unit(Quantity quantity, UnitSystem system) {
  // The cast turns a negative quantity into a huge number, so one comparison covers both ends of
  // the table. An unknown quantity gets an empty text and the factor 1, which leaves its value
  // unchanged.
  if (std::size_t(quantity) >= std::size(units)) return {"", 1};
  // This system has no column of its own, and its number, 3, would index past the row, so it must
  // be replaced before the lookup. Mass flow is then shown in kg/h and other quantities in SI
  // units.
  if (system == UnitSystem::si_hourly_flow)
    system = quantity == Quantity::mass_flow ? UnitSystem::technical : UnitSystem::si;
  // Rows are found by position alone, so their order must match the numbers in Quantity. The rows
  // with "?" keep later ones, such as thickness at 29, in place.
  return units[int(quantity)][int(system)];
}

}  // namespace

FloatValue ToDisplayUnit(FloatValue value, Quantity quantity, UnitSystem system) {
  if (!given(value)) return value;
  const float factor = find_unit(quantity, system).factor;
  // Gauge pressure is only scaled here too; no atmospheric pressure is subtracted.
  if (quantity != Quantity::temperature) return value / factor;
  // The scale comes first, then the offset: 100 °C in US units is 100 / 0.55555 + 32, about 212
  // °F.
  return value / find_unit(Quantity::temperature_difference, system).factor + factor;
}

// The pointer leads to a string literal, so it stays valid and the caller must not free it.
const char* UnitName(Quantity quantity, UnitSystem system) {
  return find_unit(quantity, system).name;
}

}  // namespace hxplate
