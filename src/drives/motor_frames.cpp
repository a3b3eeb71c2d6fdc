/*
 * Finds a motor's frame size by table lookup. The power is first turned into a step from 1 to 25,
 * and that step then picks a word from a list of frames chosen by poles and enclosure. Converter
 * drives have their own table and do not fall back on the others; for mains motors a maker's
 * exceptions are searched before the common table. An empty result at any stage means that no
 * motor is offered.
 */
#include "drives/motor_frames.h"

#include <string>

#include "base/text.h"
#include "records/component_definitions.h"

namespace drives {
namespace {

// Both power lists must have this many entries in rising order. The same step means 250 kW at 50
// Hz and 288 kW at 60 Hz (step 12), which lets one list of frames serve both frequencies.
constexpr int steps = 25;
constexpr Real powers_50_hz[steps] = {22,  30,  37,  45,  55,  75,  90,  110, 132, 160, 200, 250, 280,
                                      315, 355, 400, 450, 500, 560, 630, 710, 750, 800, 900, 1000};
constexpr Real powers_60_hz[steps] = {25,  34,  42,  52,  63,  86,  103, 126, 152, 184, 230,  288, 322,
                                      360, 410, 460, 515, 575, 640, 725, 820, 866, 920, 1035, 1150};

// The first entry is the maker of converter motors, so the order matters. The names are upper case
// and must be spelled as in the exceptions, because they are compared as they stand.
constexpr const char* makers[] = {"SCHORCH", "LEROY", "ABB", "SIEMENS"};

// clang-format off
/// Frames by power step, "-" = no motor. All makers follow this table but for the exceptions below.
struct MainsRow {
  // A frame's step is its position in the list, so a "-" must stay to hold its place, and exactly
  // one blank may separate words. A missing word would shift all frames after it.
  Int poles, enclosure;
  const char* frames;
};
constexpr MainsRow mains_frames[] = {
    {2, 23, "- 180M 180L 200M 200L 225M 250S 250M 280M 315S 315M 315L - 315L 315L 315L 315X 355M 355M 355L 355L - - - -"},
    {2, 55, "180M 200L 200L 225M 250M 280S 280M 315S 315M 315M 315L 355S - 355M 355X 355X 355X 355X 400X 400X 400X - 450X 450X 500X"},
    {4, 23, "180M 180L 200M 200L 225M 250S 250M 280S 280M 315S 315M 315L - 315L 315L 315X 315X 355M 355M 355L 355L - - - -"},
    {4, 55, "180L 200L 225S 225M 250M 280S 280M 315S 315M 315M 315L 355S - 355M 355X 355X 355X 355X 400X 400X 400X - - - 450X"},
    {6, 23, "200M 200L 225M 250S 250M 280S 280M 315S 315M 315M 315L 315L 315X 355S 315M 355M 355M 355L - - - - - - -"},
    {6, 55, "200L 225M 250M 280S 280M 315S 315M 315M 315L 315L 355S 355M - 355X 315X 400X 400X 400X 450X 450X 450X - 450X 500X 500X"},
    {8, 23, "200L 225M 250S 250M 280S 280M 315S 315M 315M 315L 315L 355M 355M 355L - - - - - - - - - - -"},
    {8, 55, "225M 250M 280S 280M 315S 315M 315L 315L - 355S 355X 355X 400X 400X 400X 450X 450X 450X 450X 500X 500X 500X - - -"},
};

/// What a maker builds differently, as "step:frame"; frequency 0 = both.
struct Exception {
  std::string_view maker;
  Int frequency, poles, enclosure;
  const char* frames;
};
// Entries name their own step, so steps may be left out; those fall through to the common table.
// An entry can also add a motor where that table has "-": with 2 poles and enclosure 23, step 1 is
// "-" there but 160L for the second maker.
constexpr Exception exceptions[] = {
    {"SCHORCH", 0, 2, 55, "12:355L 14:355L"},
    {"SCHORCH", 0, 4, 55, "12:355L 14:355L"},
    {"SCHORCH", 0, 6, 55, "11:355L 12:355L"},
    {"LEROY", 50, 2, 23, "1:160L 5:200LP 6:225MR 7:250SP 8:250MP 9:280MP 13:315MG 16:315LG 17:315VL"},
    {"LEROY", 60, 2, 23, "1:160L 7:250SP 13:315MG 15:315LG 16:315LG 17:315VL"},
    {"LEROY", 0, 2, 55, "1:180MT 2:200LT 4:225MR 5:250MP 6:280SP 7:280MP 8:315ST 9:315MT 10:315LA 11:315LB"},
    {"LEROY", 50, 4, 23, "4:200LP 5:225MP 6:250SP 7:250MP 8:280SP 9:280MP"},
    {"LEROY", 60, 4, 23, "4:200LP 5:225MR 6:250SP 7:250MP 8:280SP"},
    {"LEROY", 0, 4, 55, "2:200LT 3:225ST 4:225MR 5:250MP 6:280SP 7:280MP 8:315ST 9:315MR 10:315MR 11:315LB 12:355LA 14:355LC 15:355LC"},
    {"LEROY", 0, 6, 23, "3:225MU 4:250SP 5:250MP 6:280SP 7:280MP 8:315SU 9:315MU 10:315L"},
    {"LEROY", 0, 6, 55, "3:250MT 4:280SP 5:280MP 6:315ST 7:315MT 8:315LA 9:315LB"},
    {"ABB", 0, 2, 55, "2:200ML 3:200ML 4:225SM 5:250SM 6:280SM 7:280SM 8:315SM 9:315SM 10:315SM 11:315ML 14:355SM 16:355ML 17:355ML"},
    {"ABB", 0, 4, 55, "2:200ML 3:225SM 4:225SM 5:250SM 6:280SM 7:280SM 8:315SM 9:315SM 10:315SM 11:315ML 14:355SM 15:355SM 16:355ML 17:355ML"},
    {"ABB", 0, 6, 55, "1:200ML 2:225SM 3:250SM 4:280SM 5:280SM 6:315SM 7:315SM 8:315SM 9:315ML 10:355S 11:355SM 12:355SM 14:355ML 15:355ML 16:400LA 17:400LB"},
};

/// Motors for frequency converters. Only the first maker offers them.
struct ConverterRow {
  Int frequency, poles, enclosure;
  const char* frames;
};
// These rows may end before step 25, because a step behind the last word counts as no motor. The
// first row begins at step 7, which is 90 kW.
constexpr ConverterRow converter_frames[] = {
    {50, 2, 23, "- - - - - - 200L 225M 225M 250S 250M 280M - 315S 315M 315M"},
    {50, 4, 23, "- 200M 200L 225M 250S 250M 280S 280M 315S 315M 315L"},
    {60, 4, 23, "- 180L 200M 200L 225M 250S 250M 280S 280M 315S 315M"},
    {50, 4, 55, "- - 225S 225M 250M 280S 280M 315S 315M 315L 315L 315L - 355X"},
    {60, 4, 55, "- - 225S 225M 250M 280S 280M 315S 315M 315L 315L 315L - 355X"},
};
// clang-format on

/// Word `number` (from 1) of `list`; empty for "-" or behind the end.
std::string_view word(std::string_view list, int number) {
  // Drops one word per turn from its own copy of the view, so number 1 skips the loop. Two blanks
  // in a row would count as an empty word.
  while (--number > 0) {
    const auto blank = list.find(' ');
    if (blank == list.npos) return {};
    list.remove_prefix(blank + 1);
  }
  const auto found = list.substr(0, list.find(' '));
  return found == "-" ? std::string_view() : found;
}

/// The frame that stands behind "step:" in `list`, empty when there is none.
std::string_view exception_for(std::string_view list, int step) {
  // The colon belongs to the mark so that step 1 does not match "11:" or "10:".
  const std::string mark = std::to_string(step) + ':';
  for (int number = 1;; ++number) {
    const auto entry = word(list, number);
    // An empty word marks the end of the list, and this is what stops the loop when the step has
    // no entry.
    if (entry.empty()) return {};
    if (entry.starts_with(mark)) return entry.substr(mark.size());
  }
}

// Seven characters are enough for the longest name, and the cut at the first blank removes further
// words. The result points into the constant table, not into the local copy, so it stays valid
// after the return.
std::string_view find_maker(std::string_view designation) {
  const std::string name = base::upper_case(designation.substr(0, 7));
  for (const std::string_view maker : makers)
    if (name.substr(0, name.find(' ')).starts_with(maker)) return maker;
  return {};
}

int power_step(Int frequency, Real power) {
  const Real* powers = frequency == 50 ? powers_50_hz : powers_60_hz;
  // Takes the first step that covers the power, with a tolerance of just under 1 kW: at 50 Hz,
  // 110.5 kW is still step 8 but 111 kW is step 9. Powers below the smallest motor get step 1, and
  // those beyond the largest get 0.
  for (int step = 1; step <= steps; ++step)
    if (powers[step - 1] + 1.0f > power) return step;
  return 0;
}

}  // namespace

Text<8> motor_frame_size(char drive_letter, std::string_view designation, Int frequency, Int poles, Int enclosure,
                         Real power) {
  const auto maker = find_maker(designation);
  // power_step treats every frequency other than 50 as 60, so others must be turned away before it
  // is called.
  if (maker.empty() || (frequency != 50 && frequency != 60)) return {};
  const int step = power_step(frequency, power);
  if (step == 0) return {};
  if (drive_letter == records::drive::converter[0]) {
    if (maker != makers[0]) return {};
    for (const auto& row : converter_frames)
      if (row.frequency == frequency && row.poles == poles && row.enclosure == enclosure) return word(row.frames, step);
    // Ends here even without a matching row, so that a converter drive is not given a mains
    // motor's frame.
    return {};
  }
  // Must come before the common table, which would otherwise hide the exceptions. For 100 kW at 50
  // Hz, 2 poles and enclosure 55, the step is 8: the third maker's exception gives 315SM, while
  // the fourth, which has no exceptions, gets 315S from the common table.
  for (const auto& row : exceptions) {
    const bool matches = row.maker == maker && (row.frequency == 0 || row.frequency == frequency) &&
                         row.poles == poles && row.enclosure == enclosure;
    if (!matches) continue;
    const auto frame = exception_for(row.frames, step);
    if (!frame.empty()) return frame;
  }
  for (const auto& row : mains_frames)
    if (row.poles == poles && row.enclosure == enclosure) return word(row.frames, step);
  return {};
}

}  // namespace drives
