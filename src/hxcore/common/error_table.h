#pragma once
#include <array>
#include <string_view>

#include "hxcore/common/text_output.h"

namespace hxcore {

/// A failure: its slot in the error table, which is also its status, and its text of 25 characters.
struct Failure {
  int slot;
  std::string_view text;
};

// clang-format off
namespace failure {
inline constexpr Failure
    flow_too_low             {status::flow_rate,            "ERROR: Flow Rate too low "},
    flow_too_high            {status::flow_rate,            "ERROR: Flow Rate too high"},
    unit_too_small           {status::unit_too_small,       "ERROR: Unit too small    "},
    user_abort               {status::aborted,              "ERROR:   USER ABORT!!    "},
    crossing_temperatures    {status::off_limits,           "ERROR: SP Crossing Temps "},
    off_limits               {status::off_limits,           "ERROR:   T / P off-limits"},
    pressure_mismatch        {status::off_limits,           "ERROR: dP-mismatch       "},
    reading_fys1             {status::unreadable_card,      "ERROR: reading FYS1.DAT  "},
    reading_fys2             {status::unreadable_card,      "ERROR: reading FYS2.DAT  "},
    reading_geo              {status::unreadable_card,      "ERROR: reading GEO.DAT   "},
    reading_local            {status::unreadable_card,      "ERROR: reading LOCAL.DAT "},
    reading_global           {status::unreadable_card,      "ERROR: reading GLOBAL.DAT"},
    reading_map              {status::unreadable_card,      "ERROR: reading MAP.DAT   "},
    reading_test             {status::unreadable_card,      "ERROR: reading TEST.DAT  "},
    reading_simulation       {status::unreadable_card,      "ERROR: reading SIMUL.DAT "},
    no_flow                  {status::no_flow,              "ERROR: Flow Rate = 0     "},
    sizing_not_converged     {status::sizing_not_converged, "ERROR:   no sizing conv. "},
    march_not_converged      {status::not_converged,        "ERROR:   performance conv"},
    saturation_not_converged {status::not_converged,        "ERROR: perf. Tsat no conv"},
    first_last_not_converged {status::not_converged,        "ERROR: no conv. FirstLast"},
    first_last_without_drop  {status::not_converged,        "ERROR: dPtot<0  FirstLast"},
    area_margin_too_small    {status::no_area_margin,       "ERROR: given Amarg small "},
    area_margin_with_modules {status::no_area_margin,       "ERROR: N/A for modules >1"},
    area_margin_not_converged{status::no_area_margin,       "ERROR:   no Amarg  conv. "};
}  // namespace failure
// clang-format on

/// The failures of one call; each slot holds the last one of its kind.
class ErrorTable {
 public:
  static constexpr int slots = 11;

  void set(const Failure& failure) { texts_[failure.slot] = failure.text; }
  void clear(int slot) { texts_[slot] = {}; }
  bool active(int slot) const { return !texts_[slot].empty(); }
  bool holds(const Failure& failure) const { return texts_[failure.slot] == failure.text; }
  std::string_view text(int slot) const { return texts_[slot]; }

 private:
  std::array<std::string_view, slots> texts_;
};

/// Shows the active slots and answers the last of them, 0 when there is none.
int ReportErrors(const ErrorTable& errors, const DutyRelay& relay);

/// Writes the active slots into FEL.DAT.
void WriteErrorFile(const ErrorTable& errors);

/// Shows the lines of FEL.DAT below its title, if there is such a file. True when one of them names an error.
bool RelayErrorFile(const DutyRelay& relay);

}  // namespace hxcore
