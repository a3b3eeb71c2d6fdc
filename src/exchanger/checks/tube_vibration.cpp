/*
 * Compares the flow velocity with the limits of the tube and, for flow in the shell, works out
 * whether the tubes could start to swing. The shell path first derives the tube rows into a
 * private copy of the records, then computes the mass that swings, then runs through the spans of
 * three zones. For each span, length and velocity lead to the natural frequency, the exciting
 * frequencies and the critical velocity, whose ratios decide the finding. A failure on the way
 * ends the analysis with a status but keeps the result of the velocity check.
 */
#include "exchanger/checks/tube_vibration.h"

#include <algorithm>
#include <cmath>
#include <span>

#include "exchanger/checks/bundle_entrance.h"
#include "exchanger/checks/tube_rows.h"
#include "exchanger/checks/vibration_formulas.h"
#include "exchanger/checks/vibration_report.h"
#include "records/poller_state.h"

namespace exchanger {

// Called without a null test, so it must point to a function at all times. A replacement has to
// fill the same row fields of the definition and set the status.
void (*vibration_tube_rows)(records::ExchangerDefinitionRecord& definition, const records::TubeRecord& tube,
                            const records::TubeLayout& layout, Status& status) = derive_tube_rows;

namespace {

using records::ExchangerDefinitionRecord;

constexpr int inlet_zone = 0, middle_zone = 1, end_zone = 2;

bool is_u_tube(const ExchangerDefinitionRecord& definition) {
  return definition.mark == u_tube_mark;
}

// The count is 0 when no row lies below the baffle edge. Spans 1 and 3 are then skipped, and the
// others reach over one space only.
bool has_window_tubes(const ExchangerDefinitionRecord& definition) {
  return definition.row_count[tube_row::window] >= 1;
}

/// The tube row that each kind of span is looked at in.
struct SpanRow {
  Real tubes, distance;
};
// Span 2 uses the inner row, spans 1 and 3 the window row, spans 0 and 4 the top row.
SpanRow row_of_span(const ExchangerDefinitionRecord& d, int span) {
  if (span == 2) return {d.row_count[tube_row::inner], d.row_distance[tube_row::inner]};
  if (span == 1 || span == 3) return {d.row_count[tube_row::window], d.row_distance[tube_row::window]};
  return {d.fourth_row_count, d.fourth_row_distance};
}

/// Width that a row leaves free; not above 0 when it does not fit into the shell.
Real free_width(const Apparatus& apparatus, int span) {
  const SpanRow row = row_of_span(apparatus.definition, span);
  const double shell = apparatus.definition.shell_diameter;
  if (row.tubes < 1) return Real(shell);
  // Chord of the shell at the height of the row: a 0.5 m shell and a row 0.15 m from the centre
  // give 0.4 m, of which 10 tubes of 0.02 m leave 0.2 m free.
  const double chord = shell * shell - 4.0 * row.distance * row.distance;
  return chord < 0 ? 0 : Real(std::sqrt(chord) - row.tubes * double(apparatus.tube.outer_diameter));
}

/// Into how many spans the baffles divide the tubes of this kind.
int span_count(const ExchangerDefinitionRecord& definition, int span) {
  const int spaces = std::max(1, definition.baffle_spaces);
  // With 6 spaces there are 5 baffles. Tubes held by baffles 1, 3 and 5 have 4 spans, those held
  // by 2 and 4 have 3. With 5 spaces both groups have 3.
  if (span == 2 || !has_window_tubes(definition)) return spaces;
  const int held = spaces / 2 + 1;  // by every second baffle
  return span >= 3 && spaces % 2 == 0 ? held - 1 : held;
}

/// The bend of a U-tube swings on its own where it is softer than the straight span.
void consider_bend(const Apparatus& apparatus, Real mass, int span, SpanResult& result) {
  const SpanRow row = row_of_span(apparatus.definition, span);
  // The row's distance from the centre serves as the bend's radius and is a divisor in
  // `u_bend_frequency`, so it must be above 0.
  if ((span != 2 && row.tubes < 1) || !(row.distance > 0)) return;
  const auto& tube = apparatus.tube;
  const Real frequency = u_bend_frequency(row.distance, tube.elastic_modulus, tube.moment_of_inertia, mass);
  if (frequency >= result.natural_frequency) return;
  // Frequency and length change together because `tube_damping` reads both afterwards.
  result.natural_frequency = frequency;
  result.length = row.distance * 3.151429f;
}

/// What all spans of an analysis share.
struct Surroundings {
  const Apparatus& apparatus;
  const CheckedFlow& flow;
  Real mass;
};

/// Frequencies and critical velocity of one span whose length and velocity are known.
Status analyse_span(const Surroundings& s, int zone, int span, int spans, SpanResult& r) {
  constexpr Int above_bundle = 1;
  constexpr Real ends_held = 9.87f, layout_constant = 3.0f;
  const auto& d = s.apparatus.definition;
  const auto& tube = s.apparatus.tube;
  const auto& pitches = s.apparatus.geometry.pitch;
  Status status;
  // The next call overwrites this status. A failure still shows: the frequency is then 0, which
  // `critical_crossflow_velocity` refuses, and the span ends with 6.
  r.natural_frequency =
      natural_frequency(tube.elastic_modulus, tube.moment_of_inertia, s.mass, r.length, ends_held, status);
  if (zone == end_zone && is_u_tube(d)) consider_bend(s.apparatus, s.mass, span, r);

  // A nozzle beside the bundle blows along its rows.
  const bool under_nozzle = zone == inlet_zone && span == 0;
  const bool along_rows = under_nozzle && d.nozzle_side != above_bundle;
  r.vortex_frequency = vortex_frequency(along_rows ? 0.83f : 0.39f, tube.outer_diameter, r.velocity, status);
  if (status != 0) return 3;
  // Along the rows, the pitch that is normally across the flow lies in its direction, so the two
  // change places.
  const Real along = along_rows ? pitches[pitch::across] : pitches[pitch::along],
             across = along_rows ? pitches[pitch::along] : pitches[pitch::across];
  r.buffeting_frequency = buffeting_frequency(tube.outer_diameter, r.velocity, along, across, status);
  if (status != 0) return 4;

  Real constant = layout_constant;
  if (under_nozzle) {
    // The nozzle is taken to sit in the middle of the end space: with a spacing of 0.6 m and a
    // nozzle of 0.2 m it covers 0.2 to 0.4 m. A tube with fewer than two spans has no factor and
    // ends the analysis with 5.
    const Real middle = d.end_spacing / 2, radius = d.inlet_nozzle_diameter / 2;
    constant *= inlet_span_factor(spans, middle - radius, middle + radius, d.end_spacing, status);
    if (status != 0) return 5;
  }
  const Real decrement =
      tube_damping({tube.outer_diameter, pitches[pitch::across], s.flow.shell_density, s.flow.shell_kinematic_viscosity,
                    r.natural_frequency, spans, s.mass, d.baffle_thickness, r.length});
  r.critical_velocity =
      critical_crossflow_velocity(r.natural_frequency, constant, s.mass, decrement, s.flow.shell_density, status);
  if (status != 0) return 6;

  // Divided only now, since a natural frequency of 0 has been turned away above.
  r.vortex_ratio = r.vortex_frequency / r.natural_frequency;
  r.buffeting_ratio = r.buffeting_frequency / r.natural_frequency;
  r.velocity_ratio = r.velocity / r.critical_velocity;
  r.lock_in_ratio = r.vortex_frequency / r.buffeting_frequency;
  return 0;
}

bool tubes_vibrate(const SpanAnalysis& analysis) {
  if (analysis.entrance_momentum >= 2250) return true;
  // Reads the two-dimensional array as one row of spans. Skipped spans hold zeros, which meet none
  // of these conditions. Vortices at 30 1/s and buffeting at 33 1/s give 0.91, inside the lock-in
  // band, and count as vibration.
  return std::ranges::any_of(std::span(&analysis.span[0][0], vibration_zones * vibration_spans), [](const auto& s) {
    return (s.lock_in_ratio > 0.8f && s.lock_in_ratio < 1.2f) || s.vortex_ratio >= 0.7f || s.buffeting_ratio >= 0.7f ||
           s.velocity_ratio >= 1;
  });
}

/// Compares a velocity with its limits; the finding stays when it keeps to them.
void check_velocity(Real velocity, const Real (&limits)[2], VibrationFinding too_slow, VibrationFinding too_fast,
                    VibrationFinding no_limits, VibrationResult& result) {
  constexpr Real margin = 0.00001f;
  // A negative lower limit or an upper limit of 999 and more marks a tube without limits. `limit`
  // stays 0 then.
  if (limits[0] < 0 || limits[1] >= 999) {
    result.finding = no_limits;
  } else if (velocity < limits[0] - margin) {
    result.finding = too_slow;
    result.limit = limits[0];
  } else if (velocity > limits[1] + margin) {
    result.finding = too_fast;
    result.limit = limits[1];
  }
}

/// Mass per metre of a tube, with the fluid in it and the fluid that it drags along.
Real swinging_mass(const Apparatus& apparatus, const CheckedFlow& flow) {
  const auto& g = apparatus.geometry;
  const double diameter = apparatus.tube.outer_diameter;
  // Section times passes over the number of tubes is the section of one tube, so `tube_section`
  // has to be that of one pass. Outside, 2.8 times the displaced fluid moves along: 0.88 kg/m for
  // a 0.02 m tube in a fluid of 1000 kg/m³.
  const double inside = apparatus.definition.passes * double(g.tube_section) / g.tube_count * flow.tube_density;
  return Real(inside + 2.8 * 0.7853975 * diameter * diameter * flow.shell_density + apparatus.tube.mass_per_metre);
}

}  // namespace

VibrationResult check_tube_vibration(const Apparatus& given, Position position, const CheckedFlow& flow) {
  using Finding = VibrationFinding;
  VibrationResult result;
  const bool known_position = result_index(position) >= 0 && position != Position::interstage_cooler;
  const bool in_tubes = flow.place == FlowPlace::tubes;
  // Must come before the layout is looked up, because `result_index` can be negative and is used
  // as an array index below.
  result.not_checked = !known_position || (!in_tubes && flow.place != FlowPlace::shell);
  if (result.not_checked) return result;
  const auto& tube = given.tube;
  if (in_tubes) {
    constexpr Int hard_tubes = 3;  // stainless steel, titanium
    const auto too_slow =
        tube.roughness_class == hard_tubes ? Finding::too_slow_in_hard_tubes : Finding::too_slow_in_tubes;
    check_velocity(flow.velocity, tube.tube_velocity, too_slow, Finding::too_fast_in_tubes, Finding::no_tube_limits,
                   result);
    return result;
  }
  if (given.definition.kind == shell_model::natural_convection) return result;
  check_velocity(flow.velocity, tube.shell_velocity, Finding::too_slow_in_shell, Finding::too_fast_in_shell,
                 Finding::no_shell_limits, result);

  // The tube rows are written into the definition, so the work is done on a copy and the caller's
  // records stay as they are.
  Apparatus apparatus = given;
  const auto& layout = records::exchanger_results.layout[result_index(position)];
  Status status = 0;
  SpanAnalysis analysis;
  vibration_tube_rows(apparatus.definition, tube, layout, status);
  if (status == 0) {
    const Real mass = swinging_mass(apparatus, flow);
    analyse_tube_spans(apparatus, flow, mass, analysis, status);
    // Also runs when the analysis has stopped early; spans it did not reach are then printed as
    // zeros.
    if (records::poller_state.options.vibration_debug == 1) write_vibration_report(apparatus, mass, analysis);
  }
  result.not_analysed = status != 0;
  // Vibration takes precedence over a broken velocity limit found before.
  if (status == 0 && tubes_vibrate(analysis)) result.finding = Finding::tubes_vibrate;
  return result;
}

void analyse_tube_spans(const Apparatus& apparatus, const CheckedFlow& flow, Real mass, SpanAnalysis& analysis,
                        Status& status) {
  analysis = {};
  const auto& d = apparatus.definition;
  const EntranceFlow entrance =
      find_entrance_velocity(d.shell_diameter, d.inlet_nozzle_diameter, d.free_entrance_area,
                             d.row_distance[tube_row::under_nozzle], flow.shell_density, flow.volume_flow, status);
  if (status != 0) return;
  analysis.entrance_momentum = entrance.momentum;

  Real widths[vibration_spans];
  for (int span = 0; span < vibration_spans; ++span) {
    widths[span] = free_width(apparatus, span);
    // Written as a negation so that a width that is not a number fails too. The loop over the
    // zones then doesn't start.
    if (!(widths[span] > 0)) status = 2;
  }
  // Supports in the end spaces of U-tube bundles that no baffle holds.
  constexpr Real longest_free_end = 0.15f;
  const bool windows = has_window_tubes(d);
  // An end spacing of 0.4 m gives int(2.67) + 1 = 3: spans a third as long and three times as
  // many.
  const int supported =
      is_u_tube(d) && !windows && d.end_spacing > longest_free_end ? int(d.end_spacing / longest_free_end) + 1 : 1;
  for (int zone = 0; zone < vibration_zones && status == 0; ++zone) {
    const SpanLengths spans = find_span_lengths(apparatus, zone, widths);
    for (int span = 0; span < vibration_spans && status == 0; ++span) {
      if (!windows && (span == 1 || span == 3)) continue;
      SpanResult& result = analysis.span[zone][span];
      result.length = spans.length[span] / Real(supported);
      result.velocity = flow.volume_flow / spans.area[span];
      status = analyse_span({apparatus, flow, mass}, zone, span, span_count(d, span) * supported, result);
    }
  }
}

SpanLengths find_span_lengths(const Apparatus& apparatus, int zone, const Real (&free_width)[vibration_spans]) {
  const auto& d = apparatus.definition;
  const bool windows = has_window_tubes(d), odd = d.baffle_spaces % 2 != 0;
  const Real central = d.central_spacing, end = d.end_spacing;
  const Real space = zone == middle_zone ? central : end;
  // Tubes in a window miss the baffle on one side and swing over two spaces.
  const Real over_two = windows ? space + central : space;
  SpanLengths spans;
  std::ranges::fill(spans.length, space);
  // Tubes of spans 3 and 4 miss the first baffle. With an even number of spaces the last baffle
  // leaves out the same tubes as the first; with an odd number it is the tubes of spans 0 and 1
  // that miss it. With 0.3 m central and 0.4 m end spacing, `over_two` is 0.7 m in the outer zones
  // and 0.6 m in the middle.
  if (zone == middle_zone || zone == inlet_zone || !odd) spans.length[3] = spans.length[4] = over_two;
  if (zone == middle_zone || (zone == end_zone && odd)) spans.length[0] = spans.length[1] = over_two;
  for (int span = 0; span < vibration_spans; ++span) spans.area[span] = free_width[span] * space;
  const Real window = apparatus.geometry.window_area;
  // Spans 0 and 4 belong to the same row and have the same free width, so one comparison serves
  // both.
  if (windows && spans.area[0] < window) spans.area[0] = spans.area[4] = window;
  return spans;
}

}  // namespace exchanger
