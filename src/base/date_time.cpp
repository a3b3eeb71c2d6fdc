/*
 * Reads the local clock and converts dates, times and durations to and from numbers and fixed
 * columns. Whatever depends on the clock goes through `now`, which takes date, time and
 * milliseconds from a single reading. The two duration functions work without the clock and rely
 * on fixed character positions.
 */
#include "base/date_time.h"

#include <sys/time.h>
#include <time.h>

#include <array>

#include "base/field_reader.h"
#include "base/formatter.h"

namespace base {
namespace {

struct Clock {
  tm local;
  int milliseconds;
};

Clock now() {
  timeval time;
  gettimeofday(&time, nullptr);
  Clock clock;
  localtime_r(&time.tv_sec, &clock.local);
  clock.milliseconds = int(time.tv_usec / 1000);
  return clock;
}

}  // namespace

void find_date(Int& year, Int& month, Int& day) {
  const Clock clock = now();
  year = clock.local.tm_year + 1900;
  month = clock.local.tm_mon + 1;
  day = clock.local.tm_mday;
}

void find_time_of_day(Int& hours, Int& minutes, Real& seconds) {
  const Clock clock = now();
  hours = clock.local.tm_hour;
  minutes = clock.local.tm_min;
  seconds = Real(clock.local.tm_sec + clock.milliseconds / 1000.0);
}

Real seconds_of_day() {
  Int hours, minutes;
  Real seconds;
  find_time_of_day(hours, minutes, seconds);
  return Real(hours * 3600.0 + minutes * 60.0 + seconds);
}

void write_date_and_time(TextSpan date, TextSpan time) {
  // One look at the clock, so that date and time belong together at midnight.
  const tm local = now().local;
  const std::string day =
      format_line("(I4,'/',I2.2,'/',I2.2)", {local.tm_year + 1900, local.tm_mon + 1, local.tm_mday});
  date.assign(date.width() >= 10 ? std::string_view(day) : std::string_view(day).substr(2));
  time.assign(format_line("(I2.2,'.',I2.2,'.',I2.2)", {local.tm_hour, local.tm_min, local.tm_sec}));
}

// The ten characters of `date` are what makes `write_date_and_time` keep the century.
std::string time_stamp() {
  Text<10> date;
  Text<8> time;
  write_date_and_time(date, time);
  return date.str() + "-" + time.str();
}

void write_duration(Int seconds, TextSpan text) {
  const Int days = seconds / 86400;
  const Int hours = seconds % 86400 / 3600;
  const Int minutes = seconds % 3600 / 60;
  // This line has to be 12 characters long, because the steps below address it by position. 3725 s
  // gives "   .01.02.05" here and "     1.02.05" after the blanking; 65 s ends as "       01.05".
  std::string line = format_line("(I3.0,'.',I2.2,'.',I2.2,'.',I2.2)", {days, hours, minutes, seconds % 60});
  if (days == 0) {
    line.replace(3, 3, " " + format_value(hours, "I2.0"));
    if (hours == 0) line[6] = ' ';
  }
  text.assign(std::string_view(line).substr(std::size_t(text.width() < 12 ? 12 - text.width() : 0)));
}

Int seconds_of_duration(std::string_view text) {
  Text<11> parts = text;
  if (parts.view().size() == 8) parts = "00." + parts.str();
  Int seconds = 0;
  for (const auto [first, unit] : {std::array{1, 86400}, {4, 3600}, {7, 60}, {10, 1}}) {
    seconds += unit * read_fixed_field<Int>(parts.characters(first, first + 1)).value_or(0);
  }
  return seconds;
}

}  // namespace base
