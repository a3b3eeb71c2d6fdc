/*
 * Answers a question file with a file of ratings for a screw compressor package. answer_input_file
 * looks values up by tag through Question, write_ratings gathers them in a PackageRatingInput, and
 * the write functions put the results into an Answer, section within section. A question with a
 * single model gets the full rating with warnings and comparisons, while a list gets a short
 * result for each entry. During this work message boxes are diverted to keep_box, so that last_box
 * can tell the caller why a rating failed. That text is shared by the whole file, and rate clears
 * it before it starts.
 */
#include "kesto/file_rating.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <optional>
#include <utility>
#include <vector>

#include "base/formatter.h"
#include "base/text.h"
#include "kesto/package_link.h"
#include "kesto/package_tables.h"
#include "kesto/rating_checks.h"
#include "kestofluids/message_box.h"
#include "kestofluids/refrigerant_index.h"

namespace kesto {
namespace {

constexpr std::string_view version = "1.0";
constexpr std::string_view declaration = "<?xml version=\"1.0\" encoding=\"utf-8\" ?>\n";
constexpr Real lowest_load = 10;  // %
// The COP has no unit, so the tons of cooling are brought to horsepower first: 100 tons for 150 hp
// give 4.7143 * 100 / 150 = 3.14.
constexpr double hp_per_ton = 4.7143;

/// Of the rating in hand: it tells why that failed. Earlier ones may be mere remarks.
std::string last_box;

/// A routine may give the cause in one box and its figures in the next.
void keep_box(std::string_view title, std::string_view text) {
  // The title outlives the clearing of last_box in rate. The next line therefore also asks whether
  // last_box is empty, or the first box of a new rating would continue an earlier one under the
  // same title.
  static std::string last_title;
  const bool continues = !last_box.empty() && title == last_title && text != last_box;
  // Texts A and B under one title become A, a carriage return and B. Under another title, the new
  // text replaces the old.
  last_box = (continues ? last_box + "\r" : "").append(text);
  last_title = title;
}

// A lookup by tag, not a parser: nesting is ignored, so an element is found wherever it stands.
// The object holds a view, so the text of the file must outlive it.
class Question {
 public:
  explicit Question(std::string_view file) : file_(file) {}

  std::vector<std::string> all(std::string_view tag) const {
    // The closing bracket is part of the search, so a tag is not mistaken for the beginning of a
    // longer one.
    const std::string opening = "<" + std::string(tag) + ">";
    std::vector<std::string> values;
    for (auto at = file_.find(opening); at != file_.npos; at = file_.find(opening, at + 1)) {
      const std::string_view rest = file_.substr(at + opening.size());
      // The value ends at the next opening bracket, or at the end of the text if there is none. An
      // element that holds others yields what stands before the first of them and still counts,
      // which is how answer_input_file can ask whether Input is there.
      values.emplace_back(without_padding(rest.substr(0, rest.find('<'))));
    }
    return values;
  }
  // The first element of that name wins. A missing one looks the same as an empty one.
  std::string text(std::string_view tag) const {
    const auto values = all(tag);
    return values.empty() ? "" : values.front();
  }
  bool flag(std::string_view tag) const { return base::upper_case(text(tag)) == "TRUE"; }
  /// A unit may follow the number. What is no number is not 0 either: the rating refuses it.
  Real number(std::string_view tag) const {
    const std::string value = text(tag);
    char* end = nullptr;
    const Real result = std::strtof(value.c_str(), &end);
    // strtof leaves end at the start of the text when it has read nothing. A written 0 moves end,
    // so it stays distinct from a missing element.
    return end == value.c_str() ? NAN : result;
  }

 private:
  std::string_view file_;
};

// Builds the text in the order of the calls. depth_ is the indentation in spaces, two for each
// section that is open.
class Answer {
 public:
  // write_content runs between the opening and the closing line, so what it writes through the
  // same Answer comes out nested.
  void section(std::string_view tag, auto write_content) {
    line("<" + std::string(tag) + ">");
    depth_ += 2;
    write_content();
    depth_ -= 2;
    line("</" + std::string(tag) + ">");
  }
  // The value goes in as it stands, so it must not hold angle brackets; on_one_line replaces them
  // in the text of a box.
  void text(std::string_view tag, std::string_view value) {
    line("<" + std::string(tag) + ">" + std::string(value) + "</" + std::string(tag) + ">");
  }
  void flag(std::string_view tag, bool value) { text(tag, value ? "TRUE" : "FALSE"); }
  void number(std::string_view tag, double value) {
    std::string digits = base::format_value(value, "F20.5");
    std::erase(digits, ' ');
    // Counts infinity and NaN as well as a field filled with asterisks. The element is still
    // written, but the mark stays set, and answer_input_file then gives an error file instead.
    has_overflow_ |= !std::isfinite(value) || digits.starts_with('*');
    text(tag, digits);
  }
  const std::string& file() const { return file_; }
  /// A number was too large for its field.
  bool has_overflow() const { return has_overflow_; }

 private:
  void line(const std::string& content) { file_ += std::string(depth_, ' ') + content + "\n"; }

  std::string file_{declaration};
  std::size_t depth_ = 0;
  bool has_overflow_ = false;
};

// The names must match exactly. Any other text, an empty one too, means thermosyphon, so the
// result is never OilCooling::none.
OilCooling oil_cooling_of(const std::string& name) {
  if (name == "Liquid Injection") return OilCooling::liquid_injection;
  return name == "Water" ? OilCooling::water : OilCooling::thermosyphon;
}

void read_side_port(const Question& question, PackageRatingInput& input) {
  input.economizer = question.flag("EconFlag");
  // Any other text, or none, means a closed economizer.
  input.economizer_kind = question.text("EconType") == "Flash Tank" ? EconomizerKind::flash : EconomizerKind::closed;
  input.economizer_leaving_difference = question.number("EconApproach");
  input.economizer_superheat = 0.1f;  // just enough to be a gas
  input.economizer_line_superheat = question.number("EconNoncontribSuperheat");
  input.economizer_line_drop = question.number("EconPresDrop");
  input.side_capacity = question.number("SideCapacity");
  // A missing SideCapacity is NaN, and NaN > 0 is false, so there is no side load then, whatever
  // SideFlag says.
  input.side_load = question.flag("SideFlag") && input.side_capacity > 0;
  input.side_temperature = question.number("SideTemp");
  input.side_superheat = question.number("SideContribSuperheat");
  input.side_line_superheat = question.number("SideNoncontribSuperheat");
  input.side_line_drop = question.number("SidePresDrop");
}

/// All but the compressor.
PackageRatingInput read_input(const Question& question) {
  PackageRatingInput input;
  // An index of 0 means that the refrigerant is not known; write_ratings stops on it before
  // anything is rated.
  input.refrigerant = kestofluids::refrigerant_index(base::upper_case(question.text("Refrig")));
  const std::string oil = question.text("Oil");
  // Reads the number behind the '#', so "Type #9" gives 9. Without a '#', find returns npos, which
  // wraps to 0 when 1 is added, and the reading starts at the first character.
  input.oil = std::atoi(oil.c_str() + (oil.find('#') + 1));
  // The order of the arguments matters. std::max returns the first when the comparison is false,
  // so a missing load stays NaN instead of quietly becoming 10. A load of 5 is raised to 10.
  input.load = std::max(question.number("PercentEvapCapTarget"), lowest_load);
  input.drive_speed = question.number("DriverSpeed");
  input.oil_cooling = oil_cooling_of(question.text("OilCooling"));
  input.pump_option = PumpOption::cycling;
  input.bearing_oil_temperature = input.main_oil_temperature = question.number("OilSupplyTemp");
  input.injection_target = question.number("LiqInjTargetDiscTemp");
  input.evaporating_temperature = question.number("EvapTemp");
  input.superheat = question.number("EvapSuperheat");
  // A booster discharges to the intermediate level, so the temperature there takes the place of
  // the condensing temperature.
  const bool booster = question.text("Duty").starts_with("Booster");
  input.condensing_temperature = question.number(booster ? "IntermedTemp" : "CondTemp");
  // A booster's liquid comes from the high pressure side, and enters at any port.
  if (booster) input.injection_differential = InjectionDifferential::none;
  input.subcooling = question.number("CondSubcooling");
  input.suction_line_drop = question.number("SuctLinePresDrop");
  input.suction_line_superheat = question.number("SuctLineSuperheat");
  input.discharge_line_drop = question.number("DiscLinePresDrop");
  input.discharge_line_cooling = question.number("DiscLineDesuperheat");
  read_side_port(question, input);
  return input;
}

// Sets last_box itself, since no rating runs that could do so. The text survives because the
// callers do not go on to rate, which would clear it.
bool choose_model(const std::string& name, PackageRatingInput& input) {
  const CompressorIndex index = CompGeomByName(name);
  input.family = index.family;
  input.model = index.model;
  if (index.family < 0) last_box = "No data for the compressor " + name;
  return index.family >= 0;
}

struct Rating : PackageRatingOutput {
  bool low_feed_pressure = false;  // of the injected liquid

  // Any port other than port 8 is reported as Low_Vi.
  const char* port_name() const { return injection_port == InjectionPort::port_8 ? "High_Vi" : "Low_Vi"; }
  double valve_drop() const { return liquid_pressure - injection_port_pressure; }
};

// Empty when the rating fails. The box text is cleared first, so that a remark from an earlier
// rating is not taken for the cause of this failure.
std::optional<Rating> rate(const PackageRatingInput& input) {
  Rating rating;
  last_box.clear();
  return rate_package_with_any_feed(input, rating, rating.low_feed_pressure) == 0 ? std::optional(rating)
                                                                                  : std::nullopt;
}

void write_compressor(Answer& answer, const Rating& rating, const CompressorRatingRecord& compressor) {
  const auto write_state = [&](std::string_view tag, const State& state) {
    answer.section(tag, [&] {
      answer.number("T", state.t);
      answer.number("P", state.p);
      answer.number("v", state.v);
      answer.number("h", state.h);
    });
  };
  answer.number("ActualVi", compressor.volume_ratio);
  answer.number("CompRatio", rating.pressure_ratio);
  answer.number("DriverSpeed", compressor.drive_speed);
  answer.number("OilSupplyTemp", compressor.main_oil.temperature);
  answer.number("Power", rating.power);
  answer.number("TotalOilVolFlow", rating.oil_flow);
  write_state("Inlet", compressor.suction);
  write_state("Outlet", compressor.discharge);
}

void write_package(Answer& answer, const Rating& rating, const SystemRatingRecord& system) {
  answer.number("SuctMassFlow", rating.suction_flow);
  answer.number("DiscMassFlow", rating.total_flow - rating.injection_flow);  // the caller adds the liquid
  answer.number("Cop", hp_per_ton * rating.capacity / rating.power);
  answer.section("Comp", [&] { write_compressor(answer, rating, system.package.compressor); });
  answer.section("OilCooler", [&] { answer.number("HeatReject", rating.oil_cooling_load); });
  // Port and valve drop matter just to a package cooled by injected liquid, so the others get no
  // LiqInj section.
  if (system.package.oil_cooling != OilCooling::liquid_injection) return;
  answer.section("LiqInj", [&] {
    answer.number("MassFlow", rating.injection_flow);
    answer.number("ValvePresDrop", rating.valve_drop());
    answer.text("PortUsed", rating.port_name());
  });
}

void write_system(Answer& answer, const Rating& rating, const SystemRatingRecord& system) {
  answer.section("Cond", [&] { answer.number("HeatReject", rating.condenser_heat); });
  answer.section("Evap", [&] { answer.number("HeatLoad", rating.capacity); });
  if (system.economizer.fitted) {
    answer.section("Econ", [&] {
      answer.number("MassFlow", rating.flash_gas);
      answer.section("HighSideOutlet", [&] { answer.number("T", rating.liquid_temperature); });
      answer.section("LowSideSatVap", [&] { answer.number("T", rating.economizer_temperature); });
    });
  }
  // Without a side load the whole section is left out, rather than written with zeros.
  if (rating.side_capacity > 0) {
    answer.section("Side", [&] {
      answer.number("HeatLoad", rating.side_capacity);
      answer.number("MassFlow", system.side_load.flow);
      answer.number("PresDrop", system.side_load.line_drop);
    });
  }
}

// A flag without a finding is written as FALSE, so the section holds the same elements in every
// answer. The last two flags do not come from the findings: one is kept in the Rating, the other
// tells whether the oil pump runs.
void write_warnings(Answer& answer, const Rating& rating, const SystemRatingRecord& system) {
  constexpr std::pair<std::string_view, Finding> flags[] = {
      {"HighDriverSpeed", Finding::too_fast},
      {"LowDriverSpeed", Finding::too_slow},
      {"HighDiscTemp", Finding::discharge_too_hot},
      {"HighSuctTemp", Finding::suction_too_hot},
      {"LowSuctTemp", Finding::suction_too_cold},
      {"HighDiscPres", Finding::discharge_pressure_too_high},
      {"HighTempDiff", Finding::temperature_differential_too_high},
      {"HighDiscPortPresDrop", Finding::ports_too_small},
  };
  const std::vector<Finding> findings = check_rating(system);
  for (const auto& [tag, finding] : flags) answer.flag(tag, std::ranges::count(findings, finding) > 0);
  answer.flag("LowLiqInjTxValvePresDiff", rating.low_feed_pressure);
  answer.flag("LowOilPres", system.package.pump.running);
}

/// What the same compressor does without its side port, with the side load alone, and at its lowest load.
void write_comparisons(Answer& answer, PackageRatingInput input, const Rating& asked) {
  const bool economizer = input.economizer, side_load = input.side_load;
  input.economizer = false;
  input.side_capacity = asked.side_capacity;  // without the economizer the port would take more
  // A new rating is needed just when both are in use. With a side load but no economizer, the
  // rating asked for is already the one wanted; with no side load, the value is not used.
  const auto alone = economizer && side_load ? rate(input) : asked;
  input.side_load = false;
  // If the plain rating fails, the one asked for stands in, and same_flow becomes 1.
  const Rating plain = economizer || side_load ? rate(input).value_or(asked) : asked;
  // Injected liquid displaces gas, and without a side port there is more of it. At the same flow of gas the capacities
  // differ by the heat that the economizer takes from the liquid.
  const Real same_flow = asked.suction_flow / plain.suction_flow;
  // If the compressor draws 95 as asked and 100 when plain, same_flow is 0.95, and a plain power
  // of 200 hp is reported as 190.
  answer.number("norm_load", plain.capacity * same_flow);
  answer.number("norm_power", plain.power * same_flow);
  // The side load's own share of the power is added unscaled: with 210 hp alone against 200 plain,
  // the result is 190 + 10 = 200. The element is left out if that rating failed.
  if (side_load && alone) answer.number("side_power", plain.power * same_flow + (alone->power - plain.power));
  answer.number("min_load", 100 * asked.minimum_load);

  input.load = lowest_load;
  const auto lowest = rate(input);
  // A failure at lowest load does not fail the answer; just the elements below are missing.
  if (!lowest) return;
  answer.number("Q_oil_minload", lowest->oil_cooling_load);
  answer.number("T2_minload", lowest->discharge_temperature);
  if (input.oil_cooling != OilCooling::liquid_injection) return;
  answer.text("LIOC_port_mload", lowest->port_name());
  answer.number("LIOC_flow_mload", lowest->injection_flow);
  answer.number("LIOC_dp_minload", lowest->valve_drop());
}

bool write_rating(Answer& answer, const std::string& model, PackageRatingInput input) {
  // Just the first eight characters of the name count. Without a known model nothing is rated, and
  // the text from choose_model stays in last_box.
  const auto rating = choose_model(model.substr(0, 8), input) ? rate(input) : std::nullopt;
  if (!rating) return false;
  // last_rating() takes no argument, so these sections read it before write_comparisons rates the
  // compressor again. That function works from its own copy of the input and from the result
  // passed to it.
  answer.section("Pack", [&] { write_package(answer, *rating, last_rating()); });
  write_system(answer, *rating, last_rating());
  answer.section("Warning", [&] { write_warnings(answer, *rating, last_rating()); });
  answer.section("SUPPL_OUTPUT", [&] { write_comparisons(answer, input, *rating); });
  return true;
}

/// The list names a model as "NRV 193 S".
void write_selected(Answer& answer, const std::string& entry, PackageRatingInput input) {
  constexpr std::size_t gap = 7;
  // Takes characters 0 to 6 and character 8, which drops the space between them and leaves a name
  // of eight characters. A shorter entry is looked up unchanged.
  const std::string name = entry.size() > gap + 1 ? entry.substr(0, gap) + entry[gap + 1] : entry;
  std::optional<Rating> rating;
  if (choose_model(name, input)) rating = rate(input);
  answer.text("Compressor_type", entry);
  // A failure stays with its entry: the flag says FALSE, the figures are left out, and the list
  // goes on.
  answer.flag("Computation_OK", rating.has_value());
  if (!rating) return;
  answer.number("Capacity", rating->capacity);
  answer.number("Power", rating->power);
  answer.number("Speed", input.drive_speed);
  answer.number("Refrigerant_flow", rating->suction_flow);
  answer.number("COP", hp_per_ton * rating->capacity / rating->power);
}

bool write_ratings(Answer& answer, const Question& question) {
  const PackageRatingInput input = read_input(question);
  if (input.refrigerant == 0) {
    last_box = "No data for the refrigerant " + question.text("Refrig");
    return false;
  }
  answer.section("INTERFACE_DATA", [&] { answer.text("VERSION", version); });
  const auto list = question.all("Compressor_type");
  // Here a failed rating fails the whole answer. With a list the result is true even if no entry
  // could be rated.
  if (list.empty()) return write_rating(answer, question.text("Model"), input);
  answer.section("Selection_Output", [&] {
    for (const std::string& entry : list)
      answer.section("Selected_compressor", [&] { write_selected(answer, entry, input); });
  });
  return true;
}

/// A box's text as the value of one element.
std::string on_one_line(std::string_view text) {
  // Line breaks and runs of blanks shrink to one space, and leading ones vanish. Brackets become
  // letters, as they would otherwise read as tags. The cast keeps bytes above 127, which are
  // negative where char is signed, from being taken for blanks.
  std::string line;
  for (const char c : text) {
    if (c == '<' || c == '>')
      line += c == '<' ? "LT" : "GT";
    else if (static_cast<unsigned char>(c) > ' ')
      line += c;
    else if (!line.empty() && line.back() != ' ')
      line += ' ';
  }
  return line;
}

}  // namespace

FileAnswer answer_input_file(std::string_view input) {
  constexpr std::string_view root = "KESTO_OUTPUT";
  const Question question(input);
  Answer answer;
  const std::string command = question.text("POLLER_ALIVE");
  // Commands come before the look at Input, so a file that holds one of these two is not rated.
  if (command == "KILL") return {FileAnswer::stop};
  if (command == "ALIVE?") {
    answer.section(root, [&] { answer.text("POLLER_ALIVE", "ALIVE-OK"); });
    return {FileAnswer::alive, answer.file()};
  }
  if (question.all("Input").empty()) return {FileAnswer::nothing};

  // The previous handler is kept, because it has to be put back once the rating is done; boxes
  // from later work would otherwise land in last_box.
  const auto boxes = std::exchange(kestofluids::message_box, keep_box);
  bool rated = false;
  answer.section(root, [&] { rated = write_ratings(answer, question); });
  kestofluids::message_box = boxes;
  // A single number out of range discards the whole answer, for a list too, because the mark
  // belongs to the Answer and not to an entry.
  if (rated && !answer.has_overflow()) return {FileAnswer::rating, answer.file()};
  if (rated) last_box = "A result is out of range.";
  // A fresh Answer, since the first one already holds what was written before the failure.
  Answer error;
  error.section("XML_FILE_ERROR", [&] { error.text("Error", on_one_line(last_box)); });
  return {FileAnswer::error, error.file()};
}

}  // namespace kesto
