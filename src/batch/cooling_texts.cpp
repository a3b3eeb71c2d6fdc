/*
 * Turns the cooling codes of a compressor into the words of the result file.
 */
#include "batch/cooling_texts.h"

#include "records/stage_data.h"

namespace batch {

namespace {

constexpr std::string_view not_defined = "not defined";

// By their codes, from 0.
constexpr std::string_view cover_texts[] = {not_defined, "air", "water", "thermo pump or water"};
// A row with fewer than three texts leaves the rest empty. Code 5 is the one row that fills all
// three lines.
constexpr std::array<std::string_view, 3> crankcase_texts[] = {
    {not_defined}, {"no"},
    {"included"},  {"refrigerant or water"},
    {"water"},     {"no at 50% or higher capacity", "refrigerant or water", "at less than 50% capacity"},
};

template <class Row, Int count>
const Row& row_of(const Row (&rows)[count], Int code) {
  // Negative and too large codes fall back to row 0, which keeps the index inside the table: cover
  // code 4, with four rows, gives "not defined".
  return rows[code > 0 && code < count ? code : 0];
}

}  // namespace

HeadCoolingTexts find_head_cooling_texts(Int cover_code, Int crankcase_code) {
  return {row_of(cover_texts, cover_code), "", row_of(crankcase_texts, crankcase_code)};
}

std::string_view find_oil_cooling_text(Int mode, records::Stage stage) {
  switch (mode) {
    case records::oil_cooling::injection:
      return stage == records::Stage::low ? "liquid injection into discharge pipe" : "liquid injection into compressor";
    case records::oil_cooling::water:
      return "external water cooling";
    case records::oil_cooling::refrigerant:
      return "external refrigerant cooling";
    default:
      return not_defined;
  }
}

}  // namespace batch
