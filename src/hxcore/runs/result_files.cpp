/*
 * Turns the result and the profile of a run into text files, each built in one string and then
 * written. `write_result_files` first puts the pressure drop limits and channel numbers into the
 * result, because `WriteBlackBox` prints them at the end. The profile is read by row and node,
 * both counted from 1; node 1 is one end of the plate and node zones + 1 the other. Sides count
 * from 0 in the code and from 1 in the files.
 */
#include "hxcore/runs/result_files.h"

#include <cstring>

#include "hxcore/runs/diagrams.h"

namespace hxcore {
namespace {

// Reads the bytes from `side1` to the end of the struct as one run of floats. Members placed there
// must therefore be floats, and others belong before `side1`.
bool is_corrupt(const ExternalData& result) {
  constexpr std::size_t first = offsetof(ExternalData, side1);
  float values[(sizeof result - first) / sizeof(float)];
  std::memcpy(values, reinterpret_cast<const char*>(&result) + first, sizeof values);
  // Written as a negation so that a NaN, which fails each comparison, is found along with values
  // that are too large.
  return std::ranges::any_of(values, [](float value) { return !(value <= 1e10); });
}

std::string quality_line(const ExternalData& r, int s) {
  const float* x = r.ends(s).quality;
  // The format is chosen at run time, so the four must take the same six arguments in the same
  // order. The last figure depends on the case: for a quality that goes from 0.2 to 0.9, a figure
  // of 35 is shown as Tcond and one of 0.95 as xAM, while an unchanged quality shows tau.
  const char* format = "   x%i:     %8.3f %s %8.3f       tau%i = %8.0f  Pa \n";
  if (x[0] != x[1])
    format = r.figure[s] > 1 ? "   x%i:     %8.3f %s %8.3f     Tcond%i = %8.2f  C  \n"
                             : "   x%i:     %8.3f %s %8.3f       xAM%i = %8.3f     \n";
  else if (x[0] == 0 || x[0] == 1)
    format = "   x%i:     %8.0f %s %8.0f       tau%i = %8.0f  Pa \n";
  return formatted(format, s + 1, x[0], r.arrow[s], x[1], s + 1, r.figure[s]);
}

std::string FormatBlackBox(const ExternalData& r) {
  // The file is still written, with this message in place of the numbers.
  if (is_corrupt(r)) return "\n   ERROR: BLACKBOX.DAT cannot be written due to CORRUPT DATA\n";
  std::string text = formatted("\n   Results        (calc direction: %s )\n\n", r.calculation_direction);
  for (const int s : both_sides)
    text += formatted("   T%i:     %8.2f %s %8.2f         M%i = %8.4f  kg/s \n", s + 1, r.ends(s).temperature[0],
                      r.arrow[s], r.ends(s).temperature[1], s + 1, r.mass_flow[s]);
  text += "\n";
  for (const int s : both_sides)
    text += formatted("  %s    %8.2f %s %8.2f        dP%i = %8.1f  kPa   (<%7.1f)\n", r.pair_label[s], r.pair[s][0],
                      r.arrow[s], r.pair[s][1], s + 1, r.channel_drop[s].total, r.drop_limit[s]);
  text += "\n" + quality_line(r, side1) + quality_line(r, side2);
  // The fouling is scaled to the unit in its heading, so 0.00005 is printed as 0.50.
  text += formatted(
      "\n  chan1 chan2 Qmarg Amarg     Rf        Q/A      Q    dTm       K      A  fkorr\n"
      "    #     #   perc   perc  10^-4      kW/m2     kW      C  W/m2,C     m2      -\n"
      "%5.0f %5.0f %6.1f %6.1f %6.2f     %6.2f %6.1f %6.2f  %6.0f %6.2f %6.3f\n",
      r.channels[side1], r.channels[side2], r.heat_margin, r.area_margin, r.fouling * 10000, r.heat_flux, r.heat_load,
      r.mean_temperature_difference, r.overall_coefficient, r.area, r.fkorr);
  text += "\nside      tot     in   fric   grav    acc    out   Mal1   Mal2 PRESS.DROPS(kPa)\n";
  for (const int s : both_sides) {
    const ExternalData::ChannelDrop& drop = r.channel_drop[s];
    text += formatted("  %i    %6.2f %6.2f %6.2f %6.2f %6.2f %6.2f %6.2f %6.2f", s + 1, r.total_drop[s],
                      r.inlet_port_drop[s], drop.friction, drop.gravity, drop.acceleration, r.outlet_port_drop[s],
                      r.maldistribution_drop1[s], r.maldistribution_drop2[s]);
    // Side 1's line ends with a heading, and side 2's line puts the value below it.
    text += s == side1 ? "    MaldAmarg %\n" : formatted(" %10.1f\n", r.maldistribution_margin);
  }
  text += "\nside in  port   neck   surf   surf   neck   port  out          VELOCITIES (m/s)\n";
  for (const int s : both_sides) {
    const ExternalData::Velocities& v = r.velocities[s];
    text += formatted("  %i    %6.2f %6.2f %6.2f %6.2f %6.2f %6.2f\n", s + 1, v.inlet_port, v.inlet_neck,
                      v.inlet_surface, v.outlet_surface, v.outlet_neck, v.outlet_port);
  }
  return text;
}

void WriteBlackBox(const ExternalData& result) {
  write_file("BLACKBOX.DAT", FormatBlackBox(result));
}

void WritePlotFile(const Profile& profile) {
  std::string text =
      "\nPlot data information for User Interface\n   No   Diagram       Min       Max     |-------- Header -------|\n";
  // Rows without a positive diagram number are left out, so the row numbers in the file can have
  // gaps.
  for (int row = 1; row < profile_rows; ++row)
    if (const float* d = profile.diagrams[row]; d[descriptor::diagram] > 0)
      text += formatted("%5i%10g%10g%10g     %s\n", row, d[descriptor::diagram], d[descriptor::minimum],
                        d[descriptor::maximum], std::string(diagram_title(row)).c_str());
  write_file("PLOT.DAT", text);
}

void WriteOutputFile(const Profile& profile) {
  std::string text = "0\n";
  for (int row = 1; row < profile_rows; ++row) {
    text += formatted("%i\n", row);
    // Five values go on a line. A node above `most_zones` also ends its line, even if it is not
    // the fifth.
    for (const int s : both_sides)
      for (int node = 1; node < profile_row_length; ++node)
        text += formatted(node % 5 == 0 || node > most_zones ? "%15g\n" : "%15g", profile.side[s][row][node]);
  }
  write_file("OUTPUT.HX2", text);
}

/// The pressures at the qualities of a mixture's table, from which the host can work the table out anew.
void WritePressureGradient(int s, const Cards& cards, const Workspace& work) {
  const Profile::Block& rows = work.profile.side[s];
  // The table must have at least one point, since its first and last qualities are read below.
  std::vector<double> qualities;
  for (const CardRecord& point : cards.fluid[s].saturation) qualities.push_back(point[2]);
  const double first = rows[row::quality][1];
  // The table is turned round when its last quality lies nearer to node 1, so that qualities and
  // nodes run the same way.
  if (std::abs(first - qualities.back()) <= std::abs(first - qualities.front())) std::ranges::reverse(qualities);
  // This sign lets one comparison serve for falling and for rising qualities.
  const double falling = qualities.front() > qualities.back() ? 1 : -1;
  // The arrow's text must match to the blank. It tells whether the side flows with the nodes: then
  // node 1 is the inlet and the pressure before the port is higher by the inlet drop; otherwise
  // node 1 is the outlet and the pressure behind the port is lower by the outlet drop.
  const bool along = std::string_view(work.result.arrow[s]) == "  => ";
  const double port_drop = along ? work.result.inlet_port_drop[s] : -work.result.outlet_port_drop[s];
  const int last = cards.plate.zones + 1;
  std::string text = " Mixture pressure gradient for V7\n\n  no       x        p(bar)\n";
  int number = 0, node = 0;
  for (const double quality : qualities) {
    // Each quality takes the first node that has reached it, at least one further than the last
    // quality's. With nodes at 1, 0.8, 0.6, 0.4 and 0, the qualities 1, 0.5 and 0 take nodes 1, 4
    // and 5. Once the last node is reached, further qualities repeat its pressure.
    do node = std::min(node + 1, last);
    while (node < last && falling * quality < falling * rows[row::quality][node]);
    text += formatted(" %3i %10.5f %10.5f\n", ++number, quality,
                      rows[row::pressure][node] + port_drop * bar_per_kilopascal);
  }
  write_file(s == side1 ? "PRESSUR1.DAT" : "PRESSUR2.DAT", text);
}

/// PROFIL.DAT: rows at six places along the plate.
class ProfileTable {
 public:
  ProfileTable(const Profile& profile, int zones) : profile_(profile), zones_(zones) {}

  // Callable only on a table that is given up, since the text is moved out. The general part has
  // five significant digits, the physical data four.
  std::string text() && {
    add_general();
    digits_ = 4;
    if (has_liquid(side1) || has_liquid(side2)) add_liquid();
    if (has_vapour(side1) || has_vapour(side2)) add_vapour();
    return std::move(text_);
  }

 private:
  static constexpr const char* heading =
      "Length        0.0         0.2         0.4         0.6         0.8         1.0\n";

  float quality(int s, int node) const { return profile_.side[s][row::quality][node]; }
  // Only the two ends are compared. A side at quality 0 throughout gets the liquid table alone,
  // one from 0.2 to 0.9 gets both.
  bool changes_phase(int s) const { return quality(s, 1) != quality(s, zones_ + 1); }
  bool has_liquid(int s) const { return changes_phase(s) || quality(s, 1) <= 0; }
  bool has_vapour(int s) const { return changes_phase(s) || quality(s, 1) >= 1; }

  /// A `%i` in the label is the side's number.
  void add(const char* label, int s, int row, double factor = 1) {
    // The label is itself a format; one without `%i` ignores the number. It is formatted first and
    // then padded to the width of the column.
    text_ += formatted("%-7s", formatted(label, s + 1).c_str());
    // Six places from node 1 at length 0.0 to the far end at 1.0. `digits_` fills the `*` of the
    // format.
    for (int fifth = 0; fifth <= 5; ++fifth)
      text_ += formatted("%12.*g", digits_, profile_.side[s][row][whole(0.2 * fifth * zones_ + 1.5)] * factor);
    text_ += "\n";
  }
  void add_both(const char* label, int row) {
    for (const int s : both_sides) add(label, s, row);
  }

  void add_general() {
    text_ += formatted(
        "\n General profile (inside heat exchanger channel)\n ----------------------------------------------- \n%s\n",
        heading);
    // The temperatures are listed in the order in which heat crosses the plate: fluid, saturation
    // and wall of side 1, then wall, saturation and fluid of side 2.
    add("T%i", side1, row::gas_temperature);
    if (changes_phase(side1)) add("Ts%i", side1, row::saturation_temperature);
    add_both("Tw%i", row::wall_temperature);
    if (changes_phase(side2)) add("Ts%i", side2, row::saturation_temperature);
    add("T%i", side2, row::gas_temperature);
    add("dT", side1, row::temperature_difference);
    add_both("P%i", row::pressure);
    for (const int s : both_sides)
      if (changes_phase(s)) add("x%i", s, row::working_quality);
    add_both("dPdL%i", row::pressure_gradient);
    add_both("Re%i", row::reynolds);
    add_both("alfa%i", row::film_coefficient);
    add("K", side1, row::overall_coefficient);
  }

  void add_liquid() {
    text_ += formatted("\n Physical Data Profile, Liquid \n ----------------------------- \n%s\n", heading);
    for (const int s : both_sides) {
      if (!has_liquid(s)) continue;
      add("T%i", s, row::temperature);
      add("lambda", s, row::liquid_conductivity);
      add("cp", s, row::liquid_heat_capacity);
      add("my", s, row::liquid_viscosity);
      add("ro", s, row::liquid_density);
    }
  }

  void add_vapour() {
    text_ += formatted("\n Physical Data Profile, Vapor \n ---------------------------- \n%s", heading);
    for (const int s : both_sides) {
      if (!has_vapour(s)) continue;
      // The heading above ends without an empty line of its own, since each side begins with one
      // here.
      text_ += "\n";
      add("T%i", s, row::temperature);
      add("lambda", s, row::vapour_conductivity);
      add("cp", s, row::vapour_heat_capacity);
      add("my", s, row::vapour_viscosity);
      add("ro", s, row::vapour_density);
      if (!changes_phase(s)) continue;
      // The row is shown only if it holds a value at node 1.
      if (profile_.side[s][row::surface_tension][1] > 0) add("sigma", s, row::surface_tension);
      add("r", s, row::latent_heat, 1 / kilo);
    }
  }

  const Profile& profile_;
  int zones_, digits_ = 5;
  std::string text_;
};

void WriteProfileFile(const Profile& profile, int zones) {
  write_file("PROFIL.DAT", ProfileTable(profile, zones).text());
}

}  // namespace

void write_result_files(const Cards& cards, Workspace& work) {
  work.show("\n Wait... saving results");
  for (const int s : both_sides) {
    if (cards.fluid[s].kind == TableKind::mixture) WritePressureGradient(s, cards, work);
    work.result.drop_limit[s] = float(cards.global.side[s].dPMax);
    // A positive scale replaces the run's channel numbers on both sides of the summary.
    if (cards.plate.scale > 0) work.result.channels[s] = float(cards.plate.scale);
  }
  WritePlotFile(work.profile);
  WriteOutputFile(work.profile);
  WriteProfileFile(work.profile, cards.plate.zones);
  WriteBlackBox(work.result);
}

}  // namespace hxcore
