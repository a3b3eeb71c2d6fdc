/*
 * Turns the text of the plate library's report into a PlateAnswer. A text with an error mark
 * becomes a refusal with its cause. Otherwise ReportLines indexes the lines once, and the readers
 * ask it for values by key. A missing line or number does not stop the reading but clears one
 * shared flag, which is judged after the last request, so a damaged report is given up as a whole.
 */
#include "exchanger/outside/plate_report.h"

#include <charconv>
#include <cmath>
#include <map>
#include <optional>
#include <ranges>

#include "base/trim.h"

namespace exchanger {
namespace {

constexpr int cooled_side = 0, heated_side = 1;

constexpr std::string_view error_mark = "ERROR : ", search_failed = "Calculation failed!";
constexpr std::string_view first_key = "Program information", last_key = "Number Of Lines with Notes";
constexpr std::size_t value_columns = 35;

std::string_view trimmed(std::string_view text) {
  return base::trimmed(text, " \r\n");
}

/// The errors of a report follow each other on one line, and the first result line, if there is one, follows them.
/// The first error is the cause, unless it only says that a search has failed.
std::string cause_of_refusal(std::string_view text) {
  // The text must hold an error mark, as read_plate_report has checked: without one the sum would
  // wrap round from npos.
  text.remove_prefix(text.find(error_mark) + error_mark.size());
  // A result line has its value in the first 35 columns and its key behind them, so the cut lies
  // 35 characters before the key and drops the value too.
  if (const auto key = text.find(first_key); key != text.npos && key >= value_columns)
    text = text.substr(0, key - value_columns);
  const std::string_view first = trimmed(text.substr(0, text.find(error_mark)));
  if (first == search_failed && text.find(error_mark) != text.npos) return cause_of_refusal(text);
  return std::string(trimmed(first.substr(0, first.find('\n'))));
}

// The map holds views into the text given to the constructor, which must therefore outlive the
// object. The notes are copies.
class ReportLines {
 public:
  explicit ReportLines(std::string_view text) {
    for (const auto part : std::views::split(text, '\n')) {
      const std::string_view line(part.begin(), part.end());
      // The count of notes is the last line with a key; each non-blank line after it is a note,
      // whatever its length.
      if (values_.contains(last_key)) {
        if (!trimmed(line).empty()) notes_.emplace_back(trimmed(line));
      } else if (line.size() > value_columns) {
        // If a key comes twice, the later line wins.
        values_[trimmed(line.substr(value_columns))] = trimmed(line.substr(0, value_columns));
      }
    }
    // The flag is read last because real() may clear it. A count of 3 followed by only two notes
    // means that the report was cut short.
    complete_ = text.ends_with('\n') && real(last_key) <= Real(notes_.size()) && complete_;
  }

  std::string_view text(std::string_view key) {
    const auto found = values_.find(key);
    complete_ = complete_ && found != values_.end();
    return found == values_.end() ? "" : found->second;
  }
  /// A value that some exchangers do not have.
  std::optional<Real> if_any(std::string_view key) {
    // The line itself must be there, or text() clears the flag; only its number may be lacking.
    const std::string_view field = text(key);
    Real value = 0;
    const bool read = std::from_chars(field.begin(), field.end(), value).ec == std::errc();
    return read && std::abs(value) < 1e30f ? std::optional(value) : std::nullopt;
  }
  Real real(std::string_view key) {
    const auto value = if_any(key);
    complete_ = complete_ && value;
    return value.value_or(0);
  }
  void expect(bool holds) { complete_ = complete_ && holds; }

  /// All that has been asked for was there.
  bool complete() const { return complete_; }
  const std::vector<std::string>& notes() const { return notes_; }

 private:
  std::map<std::string_view, std::string_view> values_;
  std::vector<std::string> notes_;
  bool complete_ = true;
};

// From "1*40 HW" it takes 1 pass, 40 channels and the type "HW". A number that cannot be read
// stays 0 and fails the last test.
bool read_grouping(std::string_view text, PlateReportSide& side) {
  const auto star = text.find('*'), blank = text.rfind(' ');
  if (star == text.npos || blank == text.npos) return false;
  std::from_chars(text.begin(), text.end(), side.passes);
  std::from_chars(text.begin() + star + 1, text.end(), side.channels);
  side.channel_type = text.substr(blank + 1);
  return side.passes > 0 && side.channels > 0;
}

PlateReportSide read_side(ReportLines& lines, const std::string& of_side) {
  PlateReportSide side;
  side.total_drop = lines.real("Total Pressure Drop" + of_side);
  side.channel_drop = lines.real("Channel Pressure Drop" + of_side);
  // Adds up to four losses, the inlet's and outlet's of port and connection; one without a number
  // counts as 0.
  for (const char* place : {"Port", "Connection"})
    for (const char* end : {" Pressure Drop, Inlet", " Pressure Drop, Outlet"})
      side.port_drop += lines.if_any(place + (end + of_side)).value_or(0);
  side.connection_velocity = lines.if_any("Connection Velocity" + of_side).value_or(0);
  side.lowest_wall_temperature = lines.real("Min Wall Temperature" + of_side);
  side.dew_point = lines.if_any("Dew Point" + of_side).value_or(NAN);
  side.outlet_quality = lines.if_any("Quality, Outlet" + of_side).value_or(0);
  side.liquid_density = lines.real("Liquid Density, Inlet" + of_side);
  lines.expect(read_grouping(lines.text("Grouping" + of_side), side));
  return side;
}

}  // namespace

PlateAnswer read_plate_report(std::string_view text) {
  if (text.find(error_mark) != text.npos) return {PlateFault::refused, cause_of_refusal(text)};
  ReportLines lines(text);
  PlateReport report;
  report.model = lines.text("PHE Type");
  report.plates = Int(lines.real("Number Of Plates"));
  report.effective_plates = Int(lines.real("Number Of Effective Plates"));
  report.area = lines.real("Plate Area");
  report.effective_area = lines.real("Effective Plate Area");
  report.service_k = lines.real("Service k value");
  report.clean_k = lines.real("Clean k value");
  report.margin = lines.real("Margin");
  report.heat_load = lines.real("Heat Load, Hot side");
  report.side[cooled_side] = read_side(lines, ", Hot side");
  report.side[heated_side] = read_side(lines, ", Cold side");
  report.notes = lines.notes();
  // Must follow all requests, since each may clear the flag. A product of k value and area that is
  // not positive also makes the report broken.
  if (!lines.complete() || !(report.service_k * report.effective_area > 0)) return {PlateFault::broken_report};
  return {PlateFault::none, {}, report};
}

}  // namespace exchanger
