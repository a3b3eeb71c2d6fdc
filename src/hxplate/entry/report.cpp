/*
 * Turns the current candidate's result into the text of the two result files. The report takes the
 * pack first, then for each side its totals followed by its inlet and outlet states, and at last
 * the notes, split where each one begins; the profile text lists the points of both sides.
 * Everything is collected in a ReportLines, so the order of the calls is the order of the lines.
 * Results are only read: what is changed for display is changed in a copy.
 */
#include "hxplate/entry/report.h"

#include <algorithm>

#include "hxplate/entry/input_file.h"
#include "hxplate/entry/report_lines.h"
#include "hxplate/fluids/side_fluid.h"
#include "hxplate/types/number_text.h"

namespace hxplate {

namespace {

using enum Quantity;

// Side labels are fixed here: heat load and condensate go to the hot side, the superheated outlet
// to the cold one. A value that is not given still gets its line, so the number of lines does not
// depend on the duty.
void add_pack(ReportLines& lines, const PlateEntry& plate, const ItemResult& result) {
  lines.words("Program information", "2.01 " + std::to_string(input_version) + " 2");
  lines.words("PHE Type", plate.full_name());
  lines.count("Number Of Units", result.units);
  lines.count("Number Of Plates", result.plates);
  lines.count("Number Of Effective Plates", result.effectivePlates);
  lines.number("Plate Area", result.plateArea, area);
  lines.number("Effective Plate Area", result.effectivePlateArea, area);
  lines.number("Service k value", result.serviceK, heat_transfer_coefficient);
  lines.number("Clean k value", result.cleanK, heat_transfer_coefficient);
  lines.number("Margin", result.margin, Quantity::percent);
  lines.number("Effective Margin", result.effectiveMargin, Quantity::percent);
  // The display unit counts in ten-thousandths, but its text does not say so.
  lines.number("Effective fouling", scaled(result.effectiveFouling, 0.0001f), fouling);
  lines.number("Heat Load", result.heatLoad, heat_load, hot);
  lines.number("Condensate Temperature", result.condensateTemperature, temperature, hot);
  lines.number("Superheated Outlet Temperature", result.superheatedOutletTemperature, temperature, cold);
}

void add_side(ReportLines& lines, const ItemResultSide& values, int side) {
  lines.number("Total Pressure Drop", values.totalPressureDrop, pressure_drop, side);
  lines.number("Channel Pressure Drop", values.channelPressureDrop, pressure_drop, side);
  for (const int end : both_ends) {
    lines.number("Port Pressure Drop", values.portPressureDrop[end], pressure_drop, side, end);
    lines.number("Connection Pressure Drop", values.connectionPressureDrop[end], pressure_drop, side, end);
  }
  lines.number("Connection Velocity", values.connectionVelocity, velocity, side);
  lines.words("Grouping", values.passes.GroupingText(), side);
  // Only the first component is named, also for a mixture.
  lines.words("Fluid Name", values.component[0].name, side);
  lines.number("Min Wall Temperature", values.minWallTemperature, temperature, side);
  lines.number("Max Wall Temperature", values.maxWallTemperature, temperature, side);
  lines.number("Dew Point", values.dewPoint, temperature, side);
  // The fluid's constants are read from the inlet record alone, so they appear once for the side
  // and not for each end.
  lines.number("MolecularWeight", values.endFluid[inlet].molecularWeight, dimensionless, side);
  lines.number("Critical Pressure", values.endFluid[inlet].criticalPressure, pressure, side);
  lines.number("Critical Temperature", values.endFluid[inlet].criticalTemperature, temperature, side);
  lines.number("Mass flow", values.massFlow, mass_flow, side);
}

// Liquid and vapour both get their four lines at each end, whatever the quality there, so the same
// keys appear in each report.
void add_end(ReportLines& lines, const ItemResultSide& values, int side, int end) {
  const auto add_phase = [&](const std::string& phase, const PhaseProperties& properties) {
    lines.number(phase + " Density", properties.density, density, side, end);
    lines.number(phase + " Specific Heat", properties.specificHeat, specific_heat, side, end);
    lines.number(phase + " Thermal Conductivity", properties.conductivity, conductivity, side, end);
    lines.number(phase + " Viscosity", properties.viscosity, viscosity, side, end);
  };
  lines.number("Temperature", values.end[end].temperature, temperature, side, end);
  lines.number("Pressure", values.end[end].pressure, pressure, side, end);
  lines.number("Quality", values.end[end].quality, dimensionless, side, end);
  lines.number("LatentHeat", values.endFluid[end].latentHeat, latent_heat, side, end);
  add_phase("Liquid", values.liquid[end]);
  add_phase("Vapour", values.vapour[end]);
}

// Spelling counts, blanks included: "Warning :" would not begin a note and would stay with the
// text before it.
bool begins_note(std::string_view text) {
  return text.starts_with("Note:") || text.starts_with("Note :") || text.starts_with("Warning:");
}

/// kg/m³ of the first side that is all liquid, else of water.
float liquid_density(const Duty& duty) {
  // The density is that at the side's inlet temperature.
  for (const DutySide& side : duty.sides)
    if (side.phaseCode == phase_code::all_liquid) return side.fluid->density(side.inletTemperature.value);
  return 1000;
}

/// Two notes state a limit in kPa without a unit. That of the liquid's side becomes a head, the other gets its unit.
void NoteUnits(std::string& note, const Duty& duty) {
  // Both texts must match the notes letter for letter and end right before the number, since their
  // length is used as its position. A note worded otherwise passes unchanged.
  constexpr std::string_view liquid_note = "Note : Small channel pressure drop on one phase side (<";
  constexpr std::string_view ammonia_note = "Note : Small channel pressure drop for Ammonia (<";
  const auto number_end = [&](std::size_t start) {
    // When the number is the last thing in the note the search finds nothing, and the note's size
    // serves as the end.
    return std::min(note.find_first_not_of("0123456789.", start), note.size());
  };
  if (note.starts_with(ammonia_note)) note.insert(number_end(ammonia_note.size()), " kPa");
  if (!note.starts_with(liquid_note)) return;
  const std::size_t start = liquid_note.size(), length = number_end(start) - start;
  // 101.9368 is 1000 / 9.81, which with the density in kg/m³ turns kPa into metres: 5 kPa of water
  // at 1000 kg/m³ gives about 0.51.
  const double metres = leading_number(note.substr(start, length)) * 101.9368 / liquid_density(duty);
  note.replace(start, length, general_text(metres, 3) + " mbg");
}

/// A text that does not begin like a note stays with the note before it.
void add_notes(ReportLines& lines, std::string_view notes, const Duty& duty, bool in_head) {
  std::vector<std::size_t> starts;
  for (std::size_t place = 0; place < notes.size(); ++place)
    if (begins_note(notes.substr(place))) starts.push_back(place);
  // Counted before a leading text gets its own start, so that text adds a line but not to the
  // number. "Text Note: a Warning: b" has starts 5 and 13: the count says 2, and three lines
  // follow. Without a marker anywhere the count of 0 is all that is written, and the text is left
  // out.
  lines.count("Number Of Lines with Notes", int(starts.size()));
  if (starts.empty()) return;
  if (starts.front() != 0) starts.insert(starts.begin(), 0);
  // The closing entry gives the last note its end, so the loop can take each piece as the stretch
  // between two neighbours.
  starts.push_back(notes.size());

  for (std::size_t i = 0; i + 1 < starts.size(); ++i) {
    std::string note(notes.substr(starts[i], starts[i + 1] - starts[i]));
    // Cuts trailing blanks and line breaks, as the line break is added below. For a piece of
    // nothing but blanks the search yields npos, and npos + 1 wraps to 0, which empties it.
    note.erase(note.find_last_not_of(" \t\r\n") + 1);
    if (in_head) NoteUnits(note, duty);
    lines.text += note + '\n';
  }
}

}  // namespace

std::string report_text(const CalculationObject& calculation, bool notes_in_head) {
  const ItemResult& result = calculation.CurrentResults();
  ReportLines lines(calculation);
  // The plate comes from `selected` and the numbers from the current results, so
  // `currentCandidate` must be a valid index into that list.
  add_pack(lines, calculation.item.selected[calculation.currentCandidate], result);
  for (const int side : both_sides) {
    add_side(lines, result.sides[side], side);
    for (const int end : both_ends) add_end(lines, result.sides[side], side, end);
  }
  add_notes(lines, result.notes, calculation.duty, notes_in_head);
  return lines.text;
}

std::string profile_text(const CalculationObject& calculation, const AlphaCorrections& corrections) {
  ReportLines lines(calculation);
  for (const int side : both_sides) {
    ResultProfile profile = calculation.CurrentResults().sides[side].profile;
    // Of the cold side only the heat load is turned round; temperature, quality and alpha keep
    // their order.
    if (side == cold) std::ranges::reverse(profile.heatLoad);
    if (calculation.duty.Side(side).fluid->flowType == FlowType::condensable) {
      for (int point = 0; point < point_count; ++point) {
        // Takes the correction out of the film coefficient again, point by point: above
        // `dry_quality` the superheat factor applies, else the two-phase one. An alpha of 3000
        // with a factor of 1.5 is shown as 2000, and a value that is not given stays so.
        const float factor = profile.quality[point] > dry_quality ? corrections.superheat : corrections.two_phase;
        profile.alpha[point] = scaled(profile.alpha[point], 1 / factor);
      }
    }
    // The points of a column share one key, so only their order tells them apart.
    const auto add = [&](const char* key, const Points& points, Quantity quantity) {
      for (const FloatValue value : points) lines.number(key, value, quantity, side);
    };
    add("Profile, Heat Load", profile.heatLoad, Quantity::percent);
    add("Profile, Temp.", profile.temperature, temperature);
    add("Profile, Quality", profile.quality, dimensionless);
    add("Profile, Alpha Value", profile.alpha, heat_transfer_coefficient);
  }
  return lines.text;
}

}  // namespace hxplate
