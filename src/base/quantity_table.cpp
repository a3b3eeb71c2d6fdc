/*
 * Holds the factors, offsets and descriptors that turn SI values into the units of printed lists,
 * and finds the right row from a format text. `find_quantity` turns the text into a code, and
 * `quantity` turns the code into its row, whose `shown` entries are then indexed by unit system.
 * `convert_quantity` takes this path and remembers the code for a later conversion back. The table
 * is constant, so the two functions share no changeable state, and a reference to a row stays
 * valid for the whole run.
 */
#include "base/quantity_table.h"

#include <algorithm>

namespace base {
namespace {

/// British and US customary units are the same for most quantities.
struct Row : Quantity {
  // Stores the imperial entry twice, so that unit system 2 can index `shown` like the others. For
  // "Pa", a value of 100000 is shown as about 14.5 PSIa in both systems.
  constexpr Row(std::string_view key, ShownUnit metric, ShownUnit imperial) : Row(key, metric, imperial, imperial) {}
  // The order of the three entries is fixed by `active_unit_system`, whose values 0, 1 and 2 serve
  // as indices. For ".m3/s", a value of 0.01 becomes 600 l/min, 131.982 IGPM or 158.503 GPM.
  constexpr Row(std::string_view key, ShownUnit metric, ShownUnit british, ShownUnit us_customary)
      : Quantity{key, {metric, british, us_customary}} {}
};

// Code 1 is the first row. A key stands in front of the shorter keys that it contains, so that "..kW" (shaft power) is
// not taken for "kW" (refrigerating capacity).
// clang-format off
constexpr Row quantities[] = {
//   key         metric                         British                                US, where it differs
    {"deg.C",   {"deg.C",   1,     0, "F7.1"},  {"deg.F",      1.8,        32, "F7.1"}},
    {"d.C",     {"d.C",     1,     0, "F7.1"},  {"d.F",        1.8,        32, "F7.1"}},
    {" K ",     {"K",       1,     0, "F7.1"},  {"F",          1.8,        0,  "F7.1"}},
    {"..kW",    {"kW",      1,     0, "F7.1"},  {"BHP",        1.34048,    0,  "F7.1"}},
    {".kW",     {"kW",      1,     0, "F7.1"},  {"KBH",        3.41213,    0,  "F7.1"}, {"kBTU/h", 3.41213, 0, "F7.1"}},
    {"kW",      {"kW",      1,     0, "F7.1"},  {"TR",         0.284345,   0,  "F7.1"}},
    {"Pa",      {"bar_a",   1e-5,  0, "F7.2"},  {"PSIa",       1.45038e-4, 0,  "F7.1"}},
    {"m3/kg",   {"m3/kg",   1,     0, "F7.5"},  {"Cft/lb",     16.0185,    0,  "F7.4"}},
    {".kg/s",   {"T/24h",   86.4,  0, "F7.1"},  {"T/24h",      85.0355,    0,  "F7.1"}, {"ST/24h", 95.2397, 0, "F7.1"}},
    {".m3/s",   {"l/min",   60000, 0, "F7.1"},  {"IGPM",       13198.2,    0,  "F7.1"}, {"GPM", 15850.3, 0, "F7.1"}},
    {"m.b.g.",  {"m.b.g.",  1,     0, "F7.2"},  {"ft.b.g.",    3.28084,    0,  "F7.2"}},
    {".m2.K/W", {"m2.K/W ", 1,     0, "F7.6"},  {"ft2.hF/BTU", 5.67826,    0,  "F7.6"}},
    {"m/s",     {"m/s",     1,     0, "F7.2"},  {"ft/s",       3.28084,    0,  "F7.2"}},
    {"kg/m3",   {"kg/m3",   1,     0, "F7.1"},  {"lb/Cft",     0.062428,   0,  "F7.2"}},
    {"kJ/kg.K", {"kJ/kg.K", 1,     0, "F7.3"},  {"BTU/lb.F",   0.238846,   0,  "F7.3"}},
    {"kg/m.s",  {"Cpoise",  1000,  0, "F7.3"},  {"lb/ft.s",    0.671969,   0,  "F7.3"}},
    {"W/m.K",   {"W/m.K",   1,     0, "F7.3"},  {"BTU/ft.hF",  0.577789,   0,  "F7.3"}},
    {"W/m2K",   {"W/m2K",   1,     0, "F7.1"},  {"BTU/ft2hF",  0.17611,    0,  "F7.1"}},
    {"kJ/kgK",  {"kJ/kgK",  1,     0, "F7.3"},  {"BTU/lbF",    0.238846,   0,  "F7.3"}},
    {"kJ/kg",   {"kJ/kg",   1,     0, "F7.2"},  {"BTU/lb",     0.429923,   0,  "F7.2"}},
    {" m ",     {"mm",      1000,  0, "F7.1"},  {"in",         39.3701,    0,  "F7.2"}},
    {"m3/s",    {"m3/h",    3600,  0, "F7.1"},  {"IGPM",       13198.2,    0,  "F7.1"}, {"GPM", 15850.3, 0, "F7.1"}},
    {".s-1",    {"RPM",     60,    0, "F7.1"},  {"RPM",        60,         0,  "F7.1"}},
    {"kg/s",    {"kg/s",    1,     0, "F7.3"},  {"lb/s",       2.20462,    0,  "F7.3"}},
    {"m2.K/W",  {"m2.K/W",  1,     0, "F7.5"},  {"ft2.hF/BTU", 5.67826,    0,  "F7.5"}},
    {"s-1",     {"RPM",     60,    0, "F7.0"},  {"RPM",        60,         0,  "F7.0"}},
    {"...m2",   {"m2",      1,     0, "G10.4"}, {"ft2",        10.7639,    0,  "G10.4"}},
    {"m2/s",    {"cSt",     1e6,   0, "F7.1"},  {"cs",         1e6,        0,  "F7.1"}},
    {"..kg/kg", {"kg/kg",   1,     0, "F7.3"},  {"lb/lb",      1,          0,  "F7.3"}},
    {"..m2",    {"m2",      1,     0, "F7.1"},  {"ft2",        10.7639,    0,  "F7.2"}},
    {"..m",     {"m",       1,     0, "F7.1"},  {"ft",         3.28084,    0,  "F7.1"}},
    {"N/m2",    {"N/m2",    1,     0, "F7.1"},  {"lb/ft2",     0.020871,   0,  "F7.2"}},
    {"m4",      {"m4",      1,     0, "F7.2"},  {"ft4",        115.856,    0,  "F7.1"}},
    {"kg/m.",   {"kg/m",    1,     0, "F7.2"},  {"lb/ft",      0.67197,    0,  "F7.2"}},
    {"m2/m",    {"m2/m",    1,     0, "F7.4"},  {"ft2/ft",     3.28084,    0,  "F7.4"}},
    {"#m2",     {"mm2",     1e6,   0, "F7.1"},  {"in2",        1550,       0,  "F7.4"}},
    {"%m2",     {"mm2",     1e6,   0, "F7.0"},  {"in2",        1550,       0,  "F7.3"}},
    {"&m",      {"mm",      1000,  0, "F7.2"},  {"in",         39.3701,    0,  "F7.3"}},
    {"s/kg",    {"kg/s",    1,     0, "G9.3"},  {"lb/s",       2.20462,    0,  "G9.3"}},
    {"kg/10#h", {"kg/100h", 1,     0, "F7.1"},  {"lb/100h",    2.20462,    0,  "F7.1"}},
    {"kg/100h", {"kg/100h", 1,     0, "F7.0"},  {"lb/100h",    2.20462,    0,  "F7.0"}},
    {"P&a",     {"kPa",     0.001, 0, "F7.1"},  {"PSIa",       1.45038e-4, 0,  "F7.1"}},
    {"#kg",     {"kg",      1,     0, "F7.0"},  {"lbs",        2.20462,    0,  "F7.0"}},
    {"#.m",     {"m",       1,     0, "F7.2"},  {"ft",         3.28084,    0,  "F7.2"}},
    {"m#3/kg",  {"m3/kg",   1,     0, "F7.4"},  {"Cft/lb",     16.0185,    0,  "F7.3"}},
    {"Nm",      {"Nm",      1,     0, "F7.1"},  {"lb.ft",      0.737562,   0,  "F7.1"}},
    {"#m3",     {"litre",   1000,  0, "F7.0"},  {"Gallon(I)",  219.98,     0,  "F7.1"}, {"Gallon", 264.28, 0, "F7.1"}},
    {"P#a",     {"bar",     1e-5,  0, "F7.2"},  {"PSI",        1.45038e-4, 0,  "F7.1"}},
};
// clang-format on

static_assert(std::size(quantities) == quantity_count);

}  // namespace

const Quantity& quantity(int code) {
  // A code outside the table is moved to the nearer end instead of reading past the array: 0 gives
  // the "deg.C" row and 60 the "P#a" row. The 0 with which `find_quantity` reports no match would
  // thus pass as a real quantity here, so a caller has to test for it first, as `convert_quantity`
  // does.
  return quantities[std::clamp(code, 1, quantity_count) - 1];
}

int find_quantity(std::string_view text) {
  // The order of the rows decides, not the position in the text. A format with ".m3/s" also
  // contains "m3/s", but row 10 is tried before row 22, so in metric units the value is multiplied
  // by 60000 for l/min and not by 3600 for m3/h. A new row therefore has to go in front of those
  // whose keys its own key contains.
  for (int code = 1; code <= quantity_count; ++code) {
    // The whole format text is searched, its quoted label included, and capitals differ from small
    // letters: "KW" does not match "kW".
    if (text.find(quantity(code).key) != std::string_view::npos) return code;
  }
  // Codes start at 1, which leaves 0 free for "none"; `convert_quantity` then passes the value on
  // unconverted.
  return 0;
}

}  // namespace base
