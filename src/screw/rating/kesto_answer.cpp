/*
 * Turns the text file in which the second brand's program leaves its rating into the records of
 * one compressor stage. A reader first clears what an answer may leave out, then takes the lines
 * in file order: a line opens a section, closes one or carries an element, and an element is
 * matched by its tag and by the sections open around it. Values go straight into the caller's
 * records and the shared `unit_results`, so these change even when the answer turns out incomplete
 * or refused. Figures that the program does not give are derived last, once capacity and power
 * have passed their tests. The error file has its own pair of functions: one writes a start
 * failure in advance, the other tells whether the program has put its own text there.
 */
#include "screw/rating/kesto_answer.h"

#include <algorithm>
#include <bit>
#include <cstdio>
#include <fstream>
#include <set>
#include <string>
#include <vector>

#include "base/text.h"
#include "elements/element_lines.h"
#include "exchanger/outside/outside_program.h"
#include "platform/files.h"
#include "platform/paths.h"
#include "records/cycle_state.h"
#include "records/kesto_selections.h"
#include "records/messages.h"
#include "records/oil_equipment_results.h"
#include "records/unit_results.h"
#include "screw/rating/kesto_link.h"
#include "screw/rating/kesto_units.h"

namespace screw {
namespace {

namespace message = records::message;
using records::Stage;
using records::unit_results;
using Lines = std::vector<std::string>;

/// In m³/s: the smallest model sweeps little more at its lowest load and speed.
constexpr Real smallest_swept_flow = 0.001f;

/// A flag of the answer that stands for one message: true raises it, false clears it. The values are the limits that
/// all compressors of the program have.
struct Warning {
  std::string_view tag;
  records::Message message;
  // Number that goes out with the message. The row of HighDriverSpeed has none because `take_flag`
  // puts in the maximum speed of the stage.
  Real value = records::no_message_value;
};
// Searched by exact tag, case included. A flag listed here clears its message when it is false; a
// flag that is absent from the answer leaves the message as it was.
constexpr Warning warnings[] = {
    {"HighRotorDefl", message::stage::rotors_bend, 3600},
    {"HighShaftAngle", message::stage::rotors_bend, 3600},
    {"HighDriverSpeed", message::stage::speed_too_high},
    {"LowDriverSpeed", message::stage::speed_too_low, 600},
    {"HighDiscTemp", message::stage::discharge_too_hot},
    {"HighSuctTemp", message::stage::te_too_high, 65.6f},
    {"LowSuctTemp", message::stage::suction_too_cold, lowest_kesto_suction},
    {"HighDiscPres", message::stage::pc_too_high, 27.6f},
    {"HighTempDiff", message::stage::lift_too_high},
    {"HighDiscPortPresDrop", message::stage::discharge_port_too_small},
    {"HighTorque", message::stage::power_too_high},
    {"LowLiqInjTxValvePresDiff", message::stage::injection_feed_too_low},
    {"LowOilPres", message::stage::oil_pump_must_run},
    {"MinSpeedViscTooLow", message::stage::speed_too_low_for_oil},
};

// Flags that share a message: any of them raises it.
constexpr std::string_view bearing_flags[] = {"LowRadialBearingLife1", "LowRadialBearingLife2", "LowAxialBearingLife1"};
// These raise one common remark and never clear it when false, since another flag of the group may
// have raised it. The constructor of `AnswerReader` clears it before the reading.
constexpr std::string_view remark_flags[] = {
    "HighBearingOilTemp",           "LowBearingOilTemp", "HighOilFlow",  "LowOilFlow",   "ReqVitonOrings",
    "NonStdMainInjOrifice",         "NonStdEffModel",    "LowDiscTemp1", "LowDiscTemp2", "LowDiscTemp3",
    "MinSpeedViscCheckNotPerformed"};

// A file that cannot be opened gives no lines, the same as an empty one. Binary mode hands the
// bytes on unchanged, so a carriage return may stay at the end of a line; `classify` does not
// mind, as it looks at the angle brackets.
Lines lines_of(const char* name) {
  std::ifstream file(platform::host_path(name), std::ios::binary);
  Lines lines;
  for (std::string line; std::getline(file, line);) lines.push_back(line);
  return lines;
}

/// Where the first line with this opening tag stands, whatever its case.
Lines::const_iterator find_marker(const Lines& lines, std::string_view tag) {
  // The line is put in upper case but the tag is not, so callers must pass the tag in upper case.
  // It may stand anywhere in the line.
  return std::ranges::find_if(lines, [&](const auto& line) { return base::upper_case(line).find(tag) != line.npos; });
}

// Empties the texts of an earlier run and puts the heading into slot 0. Callers write their own
// text from slot 1 on, and must do so after this call.
void start_outside_texts(Stage which) {
  std::ranges::fill(unit_results.outside_texts, Text<128>());
  unit_results.outside_text_switch = true;
  unit_results.outside_texts[0] = records::letter_of(which) + std::string("-compressor:");
}

// Knows two marks. With XML_FILE_ERROR the cause is expected on the next line and is kept for
// display; if the mark is the last line, that line itself is read, so that nothing past the end is
// touched. A plain ERROR tag counts as a mark but leaves the texts alone.
bool is_marked_as_error(const Lines& lines, Stage which) {
  const auto marker = find_marker(lines, "<XML_FILE_ERROR>");
  if (marker == lines.end()) return find_marker(lines, "<ERROR>") != lines.end();
  start_outside_texts(which);
  unit_results.outside_texts[1] = elements::read_text(marker + 1 == lines.end() ? *marker : marker[1]);
  return true;
}

struct Line {
  // `other` comes first and is the default, so an empty result from `classify` means a line to
  // pass over.
  enum { other, section_start, section_end, element } kind = other;
  std::string tag;
};

// Judges by the last tag of the line. "<T>41.0</T>" ends in a closing tag that is not the first
// one, so it is the element T; "</Comp>" alone closes a section; "<Comp id="1">" opens Comp, cut
// at the blank. An element must therefore stand on one line with its closing tag.
Line classify(std::string_view line) {
  const auto first = line.find('<'), last = line.rfind('<'), end = line.rfind('>');
  if (first == line.npos || end == line.npos || end < last) return {};
  const std::string_view name = line.substr(last + 1, end - last - 1);
  if (name.starts_with('/')) return {first == last ? Line::section_end : Line::element, std::string(name.substr(1))};
  // Declarations, comments and tags such as "<Oil/>" have no closing line. Taken as sections they
  // would stay open and make the answer look cut off.
  if (name.starts_with('?') || name.starts_with('!') || name.ends_with('/')) return {};
  return {Line::section_start, std::string(name.substr(0, name.find(' ')))};
}

// Any text other than High_Vi, an empty one included, gives port 1, which is also what the
// constructor of `AnswerReader` presets.
Int port_number(const std::string& line) {
  return without_padding(elements::read_text(line)) == "High_Vi" ? 2 : 1;
}

// Serves for one answer: construct it, pass the lines to `take` in file order, then call `finish`
// once. It holds references to the caller's records, which must outlive it.
class AnswerReader {
 public:
  AnswerReader(Stage which, records::CompressorDefinition& compressor, records::StageRecord& stage,
               records::StageCycleRecord& cycle);

  void take(const std::string& line);
  KestoAnswer finish(bool marked_as_error);

 private:
  /// An element that counts within these sections; the first row that fits holds.
  struct Value {
    // An empty section sets no condition. Two sections must both be open, but which of them
    // encloses the other is not checked.
    std::string_view tag, section, inner_section;
    us::Unit unit;
    // Bound to a field of the caller's records, of the shared rating result or of the reader
    // itself, so the row that is found writes directly to its destination.
    Real& target;
  };

  // True at any depth, not just for the innermost section.
  bool inside(std::string_view section) const { return section.empty() || open_sections_.contains(section); }
  void take_number(std::string_view tag, const std::string& line);
  void take_text(std::string_view tag, const std::string& line);
  void take_flag(std::string_view tag, bool set);
  void store_selection();
  void derive_results();

  const Stage which_;
  records::CompressorDefinition& compressor_;
  records::StageRecord& stage_;
  records::StageCycleRecord& cycle_;
  // Shared state: what is written here stays in `unit_results` after the reader is gone.
  records::StageRatingResult& injection_ = unit_results.rating_result[which_];
  const records::Messages messages_{records::stage_slot(which_)};

  // A multiset, as sections of the same name may be nested. The transparent comparison allows a
  // search by string_view. Whatever is left at the end of the file shows that the answer was cut
  // off.
  std::multiset<std::string, std::less<>> open_sections_;
  // Kept apart while reading; `finish` takes it over if the oil cooler has more to do at minimum
  // load.
  records::StageRatingResult injection_at_min_load_;
  // Just their difference is used, because the zero point of the program's enthalpies is its own.
  Real inlet_enthalpy_ = 0, outlet_enthalpy_ = 0;
  Real plain_capacity_ = 0, plain_power_ = 0;  // without economizer and side load
  Real side_load_power_ = 0;                   // with the side load alone
  // Number of filled entries in `kesto_selections`, never above its size. Zero after the reading
  // means that the answer held no finished selection.
  std::size_t selections_ = 0;
  bool converged_ = false, rotors_bend_ = false;
};

// Brings the records to a state in which a missing element is recognised or harmless. This happens
// on construction, before it is known whether an answer exists.
AnswerReader::AnswerReader(Stage which, records::CompressorDefinition& compressor, records::StageRecord& stage,
                           records::StageCycleRecord& cycle)
    : which_(which), compressor_(compressor), stage_(stage), cycle_(cycle) {
  // What an answer may leave out must not stay from the last one.
  cycle.volumetric_efficiency = cycle.isentropic_efficiency = cycle.mass_flow_min_load = 0;
  // Not 0, so that an answer without a power element still passes the power test in `finish`; a
  // power that is given as 0 is refused there.
  stage.shaft_power = 1;
  // With a capacity of 0, `finish` reports an answer that never states one as incomplete.
  stage.cooling_capacity = stage.oil_cooler_capacity_min_load = 0;
  stage.shaft_power_min_load = stage.cooling_capacity_min_load = stage.cop_min_load = 0;
  stage.economizer_temperature = stage.economizer_liquid_temperature = 0;
  stage.economizer_port_flow = stage.economizer_port_flow_min_load = 0;
  stage.side_load_capacity = stage.side_load_flow = 0;
  injection_.injection_port = 1;
  injection_.injection_flow = injection_.valve_pressure_drop = 0;
  unit_results.second_brand_warnings[which] = false;
  // `take_flag` raises these two but does not clear them, so remarks of an earlier rating have to
  // go here.
  messages_.clear({message::stage::other_remark, message::stage::bearings_overloaded});
}

// Finds the first row that fits tag and open sections, converts the number to SI and stores it.
// Rows with a section must stand before a row of the same tag without one: HeatReject inside
// OilCooler is the oil cooler's duty, anywhere else the condenser's. A T of 41 °F inside Comp and
// Inlet becomes a suction temperature of 5 °C. The table binds fields of this reader and so is
// built anew on each call.
void AnswerReader::take_number(std::string_view tag, const std::string& line) {
  // clang-format off
  const Value values[] = {
      {"DiscMassFlow",     "",                 "",               us::pounds_per_minute,    cycle_.total_flow},
      {"SuctMassFlow",     "",                 "",               us::pounds_per_minute,    cycle_.mass_flow},
      {"Cop",              "",                 "",               us::plain,                stage_.cop},
      {"ActualVi",         "",                 "",               us::plain,                stage_.fixed_volume_ratio},
      {"CompRatio",        "",                 "",               us::plain,                cycle_.pressure_ratio},
      {"DriverSpeed",      "",                 "",               us::rpm,                  stage_.shaft_speed},
      {"OilSupplyTemp",    "",                 "",               us::fahrenheit,           stage_.oil_inlet_temperature},
      {"Power",            "",                 "",               us::horsepower,           stage_.shaft_power},
      {"TotalOilVolFlow",  "",                 "",               us::gallons_per_minute,   stage_.oil_flow},
      {"T",                "Comp",             "Inlet",          us::fahrenheit,           cycle_.suction_temperature},
      {"T",                "Comp",             "Outlet",         us::fahrenheit,           cycle_.discharge_temperature},
      {"T",                "Econ",             "HighSideOutlet", us::fahrenheit,           stage_.economizer_liquid_temperature},
      {"T",                "Econ",             "LowSideSatVap",  us::fahrenheit,           stage_.economizer_temperature},
      {"P",                "Comp",             "Inlet",          us::psi,                  cycle_.suction_pressure},
      {"P",                "Comp",             "Outlet",         us::psi,                  cycle_.discharge_pressure},
      {"v",                "Comp",             "Inlet",          us::cubic_feet_per_pound, cycle_.suction_volume},
      {"v",                "Comp",             "Outlet",         us::cubic_feet_per_pound, cycle_.discharge_volume},
      {"h",                "Comp",             "Inlet",          us::btu_per_pound,        inlet_enthalpy_},
      {"h",                "Comp",             "Outlet",         us::btu_per_pound,        outlet_enthalpy_},
      {"PresDrop",         "Side",             "",               us::psi,                  stage_.side_load_line_loss},
      {"HeatReject",       "OilCooler",        "",               us::kbtu_per_hour,        stage_.oil_cooler_capacity},
      {"HeatReject",       "",                 "",               us::kbtu_per_hour,        stage_.condenser_duty},
      {"HeatLoad",         "Evap",             "",               us::tons,                 stage_.cooling_capacity},
      {"HeatLoad",         "Side",             "",               us::tons,                 stage_.side_load_capacity},
      {"MassFlow",         "Econ",             "",               us::pounds_per_minute,    stage_.economizer_port_flow},
      {"MassFlow",         "Side",             "",               us::pounds_per_minute,    stage_.side_load_flow},
      {"MassFlow",         "LiqInj",           "",               us::pounds_per_minute,    injection_.injection_flow},
      {"ValvePresDrop",    "LiqInj",           "",               us::psi,                  injection_.valve_pressure_drop},
      {"Q_oil_minload",    "SUPPL_OUTPUT",     "",               us::kbtu_per_hour,        stage_.oil_cooler_capacity_min_load},
      {"min_load",         "SUPPL_OUTPUT",     "",               us::plain,                stage_.minimum_load},
      {"norm_power",       "SUPPL_OUTPUT",     "",               us::horsepower,           plain_power_},
      {"norm_load",        "SUPPL_OUTPUT",     "",               us::tons,                 plain_capacity_},
      {"side_power",       "SUPPL_OUTPUT",     "",               us::horsepower,           side_load_power_},
      {"T2_minload",       "SUPPL_OUTPUT",     "",               us::fahrenheit,           cycle_.discharge_temperature_min_load},
      {"LIOC_flow_mload",  "SUPPL_OUTPUT",     "",               us::pounds_per_minute,    injection_at_min_load_.injection_flow},
      {"LIOC_dp_minload",  "SUPPL_OUTPUT",     "",               us::psi,                  injection_at_min_load_.valve_pressure_drop},
      {"Capacity",         "Selection_Output", "",               us::tons,                 stage_.cooling_capacity},
      {"Speed",            "Selection_Output", "",               us::rpm,                  stage_.shaft_speed},
      {"Refrigerant_flow", "Selection_Output", "",               us::pounds_per_minute,    cycle_.mass_flow},
      {"COP",              "Selection_Output", "",               us::plain,                stage_.cop},
  };
  // clang-format on
  const auto found = std::ranges::find_if(values, [&](const Value& value) {
    // Tags are compared with their case: "Cop" fits anywhere, "COP" just inside Selection_Output.
    return value.tag == tag && inside(value.section) && inside(value.inner_section);
  });
  // Elements without a row are passed over. If the same element comes again in the same sections,
  // the later value replaces the earlier one.
  if (found != std::end(values)) found->target = found->unit.to_si(elements::read_real(line));
}

void AnswerReader::take_text(std::string_view tag, const std::string& line) {
  if (tag == "CheckValve" && inside("DiscValve")) {
    auto& separator = records::oil_equipment_results.separator[which_];
    separator.nozzle_text = elements::read_text(line);
    separator.vessel_count = 1;
  } else if (tag == "Compressor_type" && inside("Selection_Output")) {
    // Cut by position: characters 0 to 2 are the family, 4 to 6 the model number and 8 the length
    // letter, here "NRV", "193" and "S". The fixed length of nine keeps these positions valid for
    // a shorter name.
    const Text<9> name(elements::read_text(line));  // "NRV 193 S"
    compressor_.family_code = name.padded().substr(0, 3);
    compressor_.model_number = name.padded().substr(4, 3);
    compressor_.length_letter = name.padded().substr(8);
    compressor_.drive_letter = records::drive::male;
  } else if (tag == "Computation_OK" && inside("Selection_Output")) {
    // Goes into the entry that `store_selection` writes when the selection ends.
    converged_ = elements::read_logical(line);
  } else if (tag == "PortUsed" && inside("LiqInj")) {
    injection_.injection_port = port_number(line);
  } else if (tag == "Piping" && inside("LiqInj")) {
    injection_.piping = elements::read_text(line);
  } else if (tag == "LIOC_port_mload" && inside("SUPPL_OUTPUT")) {
    injection_at_min_load_.injection_port = port_number(line);
  } else if (tag == "VERSION" && inside("INTERFACE_DATA")) {
    Text<10> date;
    Text<8> time;
    // The version line is completed with the date of the program's file on disk, which the answer
    // itself does not supply.
    platform::find_file_time(exchanger::base_folder() + kesto_file::program, date, time);
    records::component_definitions.unit_text_lines[1] = Text<29>(elements::read_text(line)).str() + "-" + date.str();
  }
}

// Handles groups of flags first, which can raise their message but not clear it, then the flags
// with a message of their own, which do both.
void AnswerReader::take_flag(std::string_view tag, bool set) {
  // Also marks the stage as having warnings of the second brand, so a flag's message must be
  // raised through here and not directly.
  const auto raise = [&](records::Message text, Real value = records::no_message_value) {
    messages_.raise(text, value);
    unit_results.second_brand_warnings[which_] = true;
  };
  if (set && std::ranges::count(bearing_flags, tag) > 0) raise(message::stage::bearings_overloaded);
  if (set && std::ranges::count(remark_flags, tag) > 0) raise(message::stage::other_remark);
  const auto warning = std::ranges::find(warnings, tag, &Warning::tag);
  if (warning == std::end(warnings)) return;
  // Two flags share this one: the second must not clear what the first has raised.
  if (tag == "HighRotorDefl" || tag == "HighShaftAngle") set = rotors_bend_ |= set;
  // Cleared before it may be raised again, so that a false flag withdraws the message of an
  // earlier rating. For the two rotor flags `set` already holds both: true followed by false
  // clears the message and raises it anew.
  messages_.clear(warning->message);
  if (set) raise(warning->message, tag == "HighDriverSpeed" ? us::rpm.from_si(stage_.maximum_speed) : warning->value);
  // This flag and the next are also kept as plain states in `unit_results`, and are set back when
  // the flag comes as false.
  if (tag == "HighDiscPres") unit_results.high_discharge_pressure = set;
  if (tag == "LowOilPres") unit_results.continuous_oil_pump = set;
}

void AnswerReader::store_selection() {
  auto& entries = records::kesto_selections.entry;
  // Once the list is full the count stays at its size, so further selections overwrite the last
  // entry instead of running past the end.
  selections_ = std::min(selections_ + 1, std::size(entries));
  // Stores the values as read so far, before `derive_results` has run. The bit_cast compiles just
  // as long as the compressor definition has the size of that text and is trivially copyable; a
  // field added to it must be matched here.
  entries[selections_ - 1] = {std::bit_cast<Text<45>>(compressor_), stage_, cycle_, converged_};
}

void AnswerReader::take(const std::string& line) {
  const auto [kind, tag] = classify(line);
  // An error tag is not counted as a section. Left unclosed, it would otherwise turn a refused
  // answer into an incomplete one.
  if (kind == Line::section_start && base::upper_case(tag) != "ERROR") open_sections_.insert(tag);
  if (kind == Line::section_end) {
    // Erases one occurrence by iterator; erasing by name would close nested sections of the same
    // name together. A closing tag without an opening one is ignored.
    if (const auto open = open_sections_.find(tag); open != open_sections_.end()) open_sections_.erase(open);
    if (tag == "Selected_compressor") store_selection();
  }
  if (kind != Line::element) return;
  // The element is offered to all three, and the tag decides which of them use it. Reading it as a
  // logical does no harm for numbers and texts, since the result counts for known flags alone.
  take_number(tag, line);
  take_text(tag, line);
  take_flag(tag, elements::read_logical(line));
}

// Needs the complete answer, the swept volume flow in the cycle record and the states in
// `cycle_state`. Called after `finish` has made sure that the shaft power is above 0.1.
void AnswerReader::derive_results() {
  // The program counts enthalpies from a zero of its own.
  const auto& state = records::cycle_state.value;
  cycle_.suction_enthalpy = state.suction_enthalpy;
  // Adds the program's enthalpy rise to our own suction state: with 1400 here and 600 and 850 in
  // the answer, the discharge gets 1650.
  cycle_.adiabatic_enthalpy = cycle_.discharge_enthalpy = state.suction_enthalpy + (outlet_enthalpy_ - inlet_enthalpy_);
  // Replaces the value that the answer gave; entries in `kesto_selections` keep theirs.
  stage_.cop = stage_.cooling_capacity / stage_.shaft_power;
  // The swept flow is that of all compressors, the answer that of one.
  cycle_.volumetric_efficiency = cycle_.suction_volume * cycle_.mass_flow * stage_.number_of_compressors /
                                 std::max(cycle_.swept_volume_flow, smallest_swept_flow);
  // Isentropic power over shaft power: an enthalpy rise of 200000 with a flow of 0.5 and a shaft
  // power of 125000 gives 0.8.
  cycle_.isentropic_efficiency =
      (state.isentropic_enthalpy - state.suction_enthalpy) * cycle_.mass_flow / std::max(stage_.shaft_power, 1.0f);

  // The gain over plain operation. Without a norm_load in the answer the plain capacity is 0 and
  // the whole capacity appears here.
  stage_.economizer_capacity = stage_.cooling_capacity - plain_capacity_;
  const bool economizes =
      stage_.economizer_mode > records::economizer::none && plain_power_ > 0.1f && stage_.cop > 0.1f;
  // Ratio of the two COPs: 3.3 with economizer against 300 / 100 without gives 1.1. It is 1, no
  // effect, where a comparison is impossible.
  stage_.economizer_cop_factor = economizes ? stage_.cop / std::max(plain_capacity_ / plain_power_, 0.1f) : 1;
  // Power that the side load adds: 120 with it and 100 without leave 20, and a side load of 80
  // then has a COP of 4.
  const Real side_power = side_load_power_ - plain_power_;
  stage_.side_load_cop =
      stage_.side_load_capacity > 0.1f && side_power > 0.1f ? stage_.side_load_capacity / side_power : 1;
}

KestoAnswer AnswerReader::finish(bool marked_as_error) {
  // The injection valve is chosen for the load that needs more liquid.
  if (stage_.oil_cooler_capacity_min_load > stage_.oil_cooler_capacity) {
    // Port, flow and pressure drop move together, as they describe one load. The piping text stays
    // that of the full load.
    injection_.injection_port = injection_at_min_load_.injection_port;
    injection_.injection_flow = injection_at_min_load_.injection_flow;
    injection_.valve_pressure_drop = injection_at_min_load_.valve_pressure_drop;
  }
  // Written as a negated comparison so that a capacity that is not a number fails too. This test
  // comes first: a file that is cut off may lack its power merely because the end is missing.
  if (!open_sections_.empty() || !(stage_.cooling_capacity >= 0.01f)) return KestoAnswer::incomplete;
  if (!(stage_.shaft_power > 0.1f)) return KestoAnswer::refused;
  derive_results();
  // Must precede the next line, which removes the difference it tests. A load of 10 with a minimum
  // of 15 gives the message with 15, and the load becomes 15.
  messages_.raise_if(stage_.load < stage_.minimum_load, message::stage::load_raised, stage_.minimum_load);
  stage_.load = std::max(stage_.load, stage_.minimum_load);
  // In a list of models an error mark may concern one model, so a single stored selection is
  // enough for the answer to count.
  return marked_as_error && selections_ == 0 ? KestoAnswer::refused : KestoAnswer::rated;
}

}  // namespace

// The reader is built before the file is looked for, so the records are reset even when the result
// is `missing` or `alive`.
KestoAnswer read_kesto_answer(Stage which, records::CompressorDefinition& compressor, records::StageRecord& stage,
                              records::StageCycleRecord& cycle) {
  AnswerReader reader(which, compressor, stage, cycle);
  if (!platform::file_exists(kesto_file::answer)) return KestoAnswer::missing;
  const Lines lines = lines_of(kesto_file::answer);
  const auto alive = find_marker(lines, "<POLLER_ALIVE>");
  // Checked before anything else is read, because a reply to the alive query holds no rating and
  // would come out as incomplete.
  if (alive != lines.end() && base::upper_case(*alive).find("ALIVE-OK") != alive->npos) return KestoAnswer::alive;
  const bool marked_as_error = is_marked_as_error(lines, which);
  for (const std::string& line : lines) reader.take(line);
  return reader.finish(marked_as_error);
}

// To be called before the program is started, so that the failure text stands if the program never
// gets to run.
void reset_kesto_error_file() {
  platform::delete_file(kesto_file::error);
  std::ofstream file(platform::host_path(kesto_file::error), std::ios::binary);
  // A failure is just reported: output to a stream that did not open has no effect, and there is
  // then no error file.
  if (!file) std::fputs("XML file open error !!!\n", stderr);
  // The third line of this text is a closing tag, by which `read_kesto_error` tells it from the
  // program's own file.
  file << "<XML_FILE_ERROR>\n  <XML_ERROR_CAUSE>Kesto interface program start failed !</XML_ERROR_CAUSE>\n"
          "</XML_FILE_ERROR>\n";
}

// Looks for an Error element on the third line, and breaks its text at blanks into the slots
// behind the heading. A missing or shorter file gives false and leaves the texts untouched.
bool read_kesto_error(Stage which) {
  constexpr std::size_t error_line = 2, width = 64, text_count = 4;
  const Lines lines = lines_of(kesto_file::error);
  if (lines.size() <= error_line || lines[error_line].find("<Error>") == std::string::npos) return false;
  const std::string text = elements::read_text(lines[error_line]);
  start_outside_texts(which);
  std::string_view rest = without_padding(text);
  // Slot 0 holds the heading. Text beyond the fourth piece is dropped; slots that are not needed
  // become empty.
  for (std::size_t i = 1; i <= text_count; ++i) {
    // The search starts at position 64 itself, so a piece of exactly 64 characters followed by a
    // blank stays whole.
    const auto blank = rest.size() > width ? rest.rfind(' ', width) : rest.npos;
    const auto end = std::min({blank, width, rest.size()});
    unit_results.outside_texts[i] = rest.substr(0, end);
    // A blank at the break is swallowed, a forced cut loses nothing. With 100 characters and the
    // last usable blank at 60, the first piece has 60 characters and the next starts at 61;
    // without a blank the cut is at 64.
    rest.remove_prefix(end == blank ? end + 1 : end);
  }
  return true;
}

}  // namespace screw
