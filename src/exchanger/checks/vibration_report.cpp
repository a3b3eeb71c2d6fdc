/*
 * Prints a finished vibration analysis as two text files, one with the results by zone and span,
 * the other with the input values behind them. Lines go through a single output channel that the
 * small helpers share, so they may be called only between a successful open and the close. Nothing
 * is computed here; the values appear as the analysis left them.
 */
#include "exchanger/checks/vibration_report.h"

#include <string>

#include "base/formatter.h"
#include "platform/channels.h"

namespace exchanger {
namespace {

// Both files use this channel in turn, so the first must be closed before the second is opened.
constexpr Int report_channel = 68;

std::string name_of(const Apparatus& apparatus) {
  const auto& d = apparatus.definition;
  return std::string(d.type_text.characters(1, 4)) + std::string(d.model_text.characters(1, 6));
}

bool open_report(std::string_view file) {
  return platform::open_channel(report_channel, file, platform::Opening::any) == 0;
}

void write(std::string_view line) {
  platform::write_line(report_channel, line);
}

void write_value(std::string_view label, Real value) {
  write(std::string(label) + base::format_value(value, "G14.6"));
}

// Expects the definition after the tube rows were derived; `check_tube_vibration` therefore passes
// its working copy, not the records it was given.
void write_data(const Apparatus& apparatus, Real mass) {
  const auto& d = apparatus.definition;
  const auto& tube = apparatus.tube;
  const std::string stars(48, '*');
  write(stars);
  write("heat exchanger:" + name_of(apparatus));
  write("QH0213 details print out - debug mode only");
  write(stars);
  write("");
  // The labels are padded to six characters so that the values stand in one column.
  const struct {
    std::string_view label;
    Real value;
  } rows[] = {
      {"plnoz ", Real(d.nozzle_side)},
      {"dhet  ", d.fourth_row_distance},
      {"nret  ", d.fourth_row_count},
      {"hr1   ", d.row_distance[tube_row::under_nozzle]},
      {"numr1 ", d.row_count[tube_row::under_nozzle]},
      {"hr2   ", d.row_distance[tube_row::inner]},
      {"numr2 ", d.row_count[tube_row::inner]},
      {"hr3   ", d.row_distance[tube_row::window]},
      {"numr3 ", d.row_count[tube_row::window]},
      {"dnoz  ", d.inlet_nozzle_diameter},
      {"abaf  ", d.central_spacing},
      {"abafe ", d.end_spacing},
      {"mass  ", mass},
      {"tumas ", tube.mass_per_metre},
      {"dur   ", tube.outer_diameter},
      {"tumom ", tube.moment_of_inertia},
      {"tumod ", tube.elastic_modulus},
  };
  for (const auto& row : rows) write_value(row.label, row.value);
}

void write_analysis(const Apparatus& apparatus, const SpanAnalysis& analysis) {
  const std::string stars(49, '*');
  write(stars);
  write("heat exchanger:  " + name_of(apparatus));
  write("QH0156 details print out - debug mode only");
  write(stars);
  write(apparatus.definition.row_count[tube_row::window] >= 1 ? "tubes in window" : "NO tubes in window");
  write(apparatus.definition.mark == u_tube_mark ? "utube = YES" : "utube = NO");
  // This line and the next are fixed text and do not depend on the bundle.
  write("intermediate support normal: n/a");
  write("u-bend extra support: n/a");
  write_value("rov2:  ", analysis.entrance_momentum);
  for (int zone = 0; zone < vibration_zones; ++zone) {
    write("");
    write("zone " + std::to_string(zone + 1));
    write("span    length      fn        v         vc        fvs       fb     fvs/fn   fb/fn     v/vc   fvs/fb");
    // Zones and spans are numbered from 1 in the file, so span 2 in print is index 1 in the code.
    // Without tubes in the window, the printed spans 2 and 4 are rows of zeros.
    for (int span = 0; span < vibration_spans; ++span) {
      const SpanResult& s = analysis.span[zone][span];
      std::string line = "  " + std::to_string(span + 1) + " ";
      // The order must match the column titles above, because nothing else ties a number to its
      // heading.
      for (const Real value :
           {s.length, s.natural_frequency, s.velocity, s.critical_velocity, s.vortex_frequency, s.buffeting_frequency,
            s.vortex_ratio, s.buffeting_ratio, s.velocity_ratio, s.lock_in_ratio})
        line += base::format_value(value, "F9.3");
      write(line);
    }
  }
}

}  // namespace

void write_vibration_report(const Apparatus& apparatus, Real mass, const SpanAnalysis& analysis) {
  // Each file is tried on its own, so a failure of the first doesn't keep the second from being
  // written.
  if (open_report("vibra1.tmp")) {
    write_analysis(apparatus, analysis);
    platform::close_channel(report_channel);
  }
  if (open_report("vibra2.tmp")) {
    write_data(apparatus, mass);
    platform::close_channel(report_channel);
  }
}

}  // namespace exchanger
