#pragma once
#include <string>
#include <string_view>

#include "base/text.h"
#include "base/types.h"

// Date, time and duration texts, all in local time.

namespace base {

/// Today's date, the year with four digits.
void DATE77(Int& year, Int& month, Int& day);

/// The time of day; the seconds with their milliseconds.
void TIME77(Int& hours, Int& minutes, Real& seconds);

/// Seconds since midnight, with their milliseconds.
Real seconds_of_day();

/// Date "yyyy/mm/dd" ("yy/mm/dd" in less than 10 characters) and time "hh.mm.ss" of now. Seconds are not rounded up.
void ADATE(TextSpan date, TextSpan time);

/// "yyyy/mm/dd-hh.mm.ss" of now, as it stands in front of every log line.
std::string time_stamp();

/// A duration in seconds as "ddd.hh.mm.ss" with blanks for leading zero parts; a text of less than 12 characters gets
/// the rightmost ones.
void TIME2TEXT(Int seconds, TextSpan text);

/// The seconds of "dd.hh.mm.ss" or "hh.mm.ss". A part that is no number counts as 0.
Int TEXT2TIME(std::string_view text);

}  // namespace base
