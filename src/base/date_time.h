#pragma once
#include <string>
#include <string_view>

#include "base/text.h"
#include "base/types.h"

// Date, time and duration texts, all in local time.

namespace base {

/// Today's date, the year with four digits.
void find_date(Int& year, Int& month, Int& day);
constexpr auto DATE77 = find_date;

/// The time of day; the seconds with their milliseconds.
void find_time_of_day(Int& hours, Int& minutes, Real& seconds);
constexpr auto TIME77 = find_time_of_day;

/// Seconds since midnight, with their milliseconds.
Real seconds_of_day();

/// Date "yyyy/mm/dd" ("yy/mm/dd" in less than 10 characters) and time "hh.mm.ss" of now. Seconds are not rounded up.
void write_date_and_time(TextSpan date, TextSpan time);
constexpr auto ADATE = write_date_and_time;

/// "yyyy/mm/dd-hh.mm.ss" of now, as it stands in front of every log line.
std::string time_stamp();

/// A duration in seconds as "ddd.hh.mm.ss" with blanks for leading zero parts; a text of less than 12 characters gets
/// the rightmost ones.
void write_duration(Int seconds, TextSpan text);
constexpr auto TIME2TEXT = write_duration;

/// The seconds of "dd.hh.mm.ss" or "hh.mm.ss". A part that is no number counts as 0.
Int seconds_of_duration(std::string_view text);
constexpr auto TEXT2TIME = seconds_of_duration;

}  // namespace base
