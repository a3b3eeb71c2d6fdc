/*
 * Answers questions about the known compressors from two constant tables, one of models with their
 * refrigerants and one of volume-ratio ports. A family and model lead to a row, and the type code
 * in that row is the key to the machine kind and the port ratios. Refrigerant names are reduced to
 * their base form by fixed rules, without the tables. Nothing here changes at run time, so the
 * functions can be called in any order.
 */
#include "models/type_codes.h"

#include <algorithm>
#include <string>

#include "base/text.h"

namespace models {
namespace {

using records::CompressorKind;
using records::Stage;

// The refrigerant lists are split at single spaces, so a new name needs exactly one space before
// it. This one holds all of `with_407c` and adds 410A, 290, 1270, 170, 1150 and 718.
constexpr std::string_view many = "22 114 744 717 134A 404A 407C 507 410A 290 1270 23 170 1150 718";
constexpr std::string_view with_407c = "22 114 744 717 134A 404A 407C 507 23";
// Differs from the list above only by the absence of 407C; a change to one usually concerns the
// other.
constexpr std::string_view without_407c = "22 114 744 717 134A 404A 507 23";

// clang-format off
// type family   models                          refrigerants: high or only stage, low stage
constexpr ModelRow rows[] = {
    { 0, "DWU",  "3 4 5",                               "22 717 134A 404A 407C 507",   "22 717 134A 404A 407C 507"},
    { 1, "VLN",  "4 14 16 18 24 26 28",                 "502 12 22 717",               "502 22 717"},
    { 2, "TVLN", "18 28",                               "502 22 717",                  "502"},
    { 3, "KRD",  "104S 106S 108S",                      "502 12 22 114 717",           "502 22 717"},
    { 3, "KRD",  "104L 106L 108L",                      "502 12 22 717",               "502 22 717"},
    { 3, "KRD",  "112S 116S",                           "502 12 22 114 717",           "502 22 717"},
    { 3, "KRD",  "112L 116L",                           "502 12 22 717",               "502 22 717"},
    { 3, "KRD",  "186 188",                             "22 717",                      "22 717"},
    { 4, "TKRD", "108S 108L 116S 116L",                 "502 22 717",                  ""},
    { 4, "TKRD", "188",                                 "22 717",                      ""},
    { 5, "NR1",  "128H",                                "22 717",                      "22 717"},
    { 6, "KRA",  "236H 236M 236B 336H 336M 336B",       "12 22 717",                   "22 717"},
    { 6, "KRA",  "436H 436M 436B 536H 536M 536B",       "12 22 717",                   "22 717"},
    { 7, "NR1",  "110S 110L 163H 163B",                 "22 717",                      "22 717"},
    { 8, "KRB",  "090L 113S 113L",                      "22",                          "22"},
    { 9, "KRA",  "347H 347M 447H 447M",                 "22 717",                      "22 717"},
    {10, "NR2",  "128H",                                "22 717",                      "22 717"},
    {11, "NR2",  "163H 163B",                           "22 717",                      "22 717"},
    {12, "NRV",  "110S 110L",                           "22 717",                      "22 717"},
    {13, "GZA",  "24 26 28",                            "744 717",                     "744 717"},
    {14, "GZE",  "104S 106S 108S",                      "717",                         "717"},
    {15, "NRV",  "202S 202L",                           "22 717",                      "22 717"},
    {16, "NR3",  "128H",                                "22 717",                      "22 717"},
    {17, "NR3",  "163H",                                "22 717",                      "22 717"},
    {18, "KRD",  "104E 106E 108E 112E 116E",            "717",                         "717"},
    {19, "TKRD", "108E 116E",                           "717",                         "717"},
    {20, "NRV",  "330S 330L 330E",                      "717",                         "717"},
    {21, "LK",   "13 15 17 19 24 26",                   "22 717 134A",                 "22 717 134A"},
    {22, "NRV",  "81 83 85 87 89",                      "22 717 134A",                 "22 717 134A"},
    {23, "LK",   "93",                                  "22 717",                      "22 717"},
    {24, "LM",   "19 24 26",                            "22 717 134A",                 "22 717 134A"},
    {25, "VLN",  "34 36 38",                            "22 717",                      "22 717"},
    {26, "TVLN", "38",                                  "22 717",                      ""},
    {27, "NRV",  "250S 250L 250E",                      "717",                         "717"},
    {28, "KLR",  "24 30 39 50 58 68 85 101",            without_407c,                  with_407c},
    {29, "NR1",  "283S 283L 283E",                      "22 114 717 134A 404A 507 23", "22 114 717 134A 404A 507 23"},
    {30, "NRV",  "355S 355L 355E 355X",                 many,                          many},
    {31, "BITZ", "4Z 4V 4T 4P 4N 4J 4H 4G 6J 6H 6G 6F", "22 404A 290 1270",            "22 404A 290 1270"},
    {32, "KLM",  "100 134 177 222 270 316",             with_407c,                     without_407c},
    {32, "KLM",  "399 480 496 546 676 856",             with_407c,                     without_407c},
    {33, "NRV",  "109S 109M 109L 109E",                 "717",                         "717"},
    {34, "NRV",  "128H",                                "717",                         "717"},
    {35, "NRV",  "163H",                                "717",                         "717"},
    {36, "NRV",  "120S 120M 120L 120E",                 many,                          many},
    {37, "NRV",  "151S 151M 151L 151E",                 many,                          many},
    {38, "NRV",  "193S 193L",                           many,                          many},
    {39, "NRV",  "233S 233L 233E",                      many,                          many},
    {40, "NRV",  "283S 283L 283E 283X",                 many,                          many},
    {41, "NR1",  "355S 355L 355E 355X",                 many,                          many},
    {42, "NR4",  "128H",                                "22 717",                      "22 717"},
    {43, "NR4",  "163H",                                "22 717",                      "22 717"},
    {44, "NRV",  "133S 133T 133M 133N 133L 133E",       "717",                         "717"},
    {45, "NRV",  "159S 159M 159L 159E",                 "717",                         "717"},
};

// The two counts say how many leading entries of `ratios` are valid for each stage. They must not
// exceed three, the size of the array.
struct PortRow {
  Int type_code;
  int ports, low_stage_ports;
  // Entries stand in ascending order, and unused ones at the end are zero. As a stage gets a
  // leading part of the array, one with fewer ports gets the smallest ratios.
  Real ratios[3];
};

// type ports: high or only stage, low stage; volume ratios. One port: the ratio that stands for a free one.
constexpr PortRow port_rows[] = {
    { 5, 2, 2, {2.6f, 4.0f}},
    { 6, 3, 1, {2.3f, 3.0f, 4.8f}},
    { 7, 1, 1, {2.6f}},
    { 8, 2, 2, {2.3f, 4.5f}},
    { 9, 1, 1, {2.6f}},
    {10, 2, 2, {2.6f, 4.0f}},
    {11, 1, 1, {2.6f}},
    {12, 1, 1, {2.6f}},
    {15, 1, 1, {2.6f}},
    {16, 2, 2, {2.6f, 4.0f}},
    {17, 1, 1, {2.6f}},
    {20, 1, 1, {2.6f}},
    {21, 2, 2, {2.5f, 4.0f}},
    {22, 2, 2, {2.6f, 4.8f}},
    {23, 3, 3, {2.6f, 3.4f, 4.2f}},
    {24, 2, 2, {2.5f, 4.0f}},
    {27, 1, 1, {2.6f}},
    {28, 3, 3, {2.2f, 3.5f, 5.0f}},
    {29, 1, 1, {2.2f}},
    {30, 1, 1, {2.2f}},
    {32, 1, 1, {2.2f}},
    {33, 2, 2, {3.2f, 4.8f}},
    {34, 1, 1, {2.6f}},
    {35, 1, 1, {2.6f}},
    {36, 3, 3, {2.2f, 3.5f, 5.0f}},
    {37, 3, 3, {2.2f, 3.5f, 5.0f}},
    {38, 1, 1, {2.2f}},
    {39, 1, 1, {2.2f}},
    {40, 1, 1, {2.2f}},
    {41, 1, 1, {2.2f}},
    {42, 1, 1, {2.6f}},
    {43, 1, 1, {2.6f}},
    {44, 2, 2, {3.2f, 4.8f}},
    {45, 2, 2, {3.2f, 4.8f}},
};
// clang-format on

}  // namespace

// The span refers to the constant table itself and stays valid for the whole run.
std::span<const ModelRow> model_rows() {
  return rows;
}

// The family has to match as well as the model, since "128H" stands in rows of five families: with
// "NR1" it is type 5, with "NRV" type 34. No family and model pair occurs in two rows, so the
// order of the rows does not affect the result.
const ModelRow* find_model(std::string_view family_code, std::string_view model_number, std::string_view size_letter) {
  const std::string model = std::string(without_padding(model_number)) + std::string(without_padding(size_letter));
  // The model has to equal a whole word: "10" does not find "100". An empty model finds nothing,
  // because the lists contain no empty words. Types with several rows work too: "KRD" with "104L"
  // passes over the first row of type 3 and stops at its second.
  const auto row = std::find_if(std::begin(rows), std::end(rows), [&](const ModelRow& candidate) {
    return candidate.family_code == without_padding(family_code) && holds_word(candidate.models, model);
  });
  // The end of the table is no row and must not be read, so it becomes null here; otherwise the
  // pointer leads into the constant table and the caller must not free it.
  return row == std::end(rows) ? nullptr : row;
}

CompressorKind compressor_kind(Int type_code) {
  using namespace type;
  // A new reciprocating type has to be entered in one of these two lists, otherwise it is taken
  // for a screw.
  constexpr Int single_stage[] = {dwu_3, vln_4, krd_104, gza_24, gze_104, krd_104e, vln_34, bitz_4};
  constexpr Int two_stage[] = {tvln_18, tkrd_108, tkrd_108e, tvln_38};
  // Negative codes count as pistons. Every other code outside both lists is a screw, even one
  // without a model row: 31 is a piston, 26 a compound piston, and 901, the code for several
  // stored compressors, comes out as a screw.
  if (type_code < 0 || std::ranges::count(single_stage, type_code)) return CompressorKind::piston;
  return std::ranges::count(two_stage, type_code) ? CompressorKind::compound_piston : CompressorKind::screw;
}

std::string base_refrigerant(std::string_view name) {
  // Upper case comes first, so that "404n" is recognised like "404N".
  std::string refrigerant = base::upper_case(without_padding(name));
  // These three carry their mark in the third place and end in "A". The test for a last letter
  // below would return them unchanged.
  if (refrigerant == "60LA" || refrigerant == "60NA" || refrigerant == "60DA") return "600A";
  // Only names of four characters that end in L, N or D can be variants; "22" and "404A" are
  // returned as they are. The length is tested first, so that the fourth character is there to be
  // read.
  if (refrigerant.size() != 4 || std::string_view("LND").find(refrigerant[3]) == std::string_view::npos)
    return refrigerant;
  const std::string number = refrigerant.substr(0, 3);
  // The mark has taken the place of the last character, which has to be put back where the base
  // name has one: "407D" becomes "407C" and "127L" becomes "1270".
  if (number == "404") return "404A";
  if (number == "407") return "407C";
  if (number == "410") return "410A";
  if (number == "127") return "1270";
  // For these four the number alone is the base name, so "507L" becomes "507". An unlisted number
  // keeps its letter: "134N" stays "134N".
  return number == "507" || number == "290" || number == "744" || number == "600" ? number : refrigerant;
}

// For type 6 the high stage gets 2.3, 3.0 and 4.8, the low stage only 2.3. A stage other than the
// low one gets the count for the high or only stage.
std::span<const Real> port_ratios(Int type_code, Stage stage) {
  // The row has to be taken by reference: the returned span points into its array, and with a copy
  // it would dangle after the return.
  for (const PortRow& row : port_rows) {
    if (row.type_code == type_code)
      return {row.ratios, std::size_t(stage == Stage::low ? row.low_stage_ports : row.ports)};
  }
  // A type without a row, such as 0, gives an empty span, so a caller has to check the size before
  // it takes the first ratio.
  return {};
}

}  // namespace models
