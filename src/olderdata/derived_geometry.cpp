/*
 * Turns the records that a lookup read into a loaded model: definition, tube, tube places, nozzle
 * areas, bundle and surface, with the length class and the volume under the liquid level beside
 * it. The steps run in that order on a model emptied first, because the bundle is worked out from
 * the definition and the tube. Measures that don't fit stop the work and leave the model half
 * made, so it may be stored only after a result of true.
 */
#include "olderdata/derived_geometry.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <numeric>
#include <optional>

#include "exchanger/catalogue/baffle_geometry.h"
#include "exchanger/catalogue/tube_layout.h"
#include "exchanger/common/formulas.h"
#include "olderdata/tube_placing.h"

namespace olderdata {
namespace {

using exchanger::circle_area;
using exchanger::LoadedModel;
using records::Construction;

constexpr Int most_separators = 2, most_passes = 6;

/// What a chord at `distance` from the centre cuts off a circle; nothing when it does not lie between centre and rim.
std::optional<double> segment_area(double diameter, double distance) {
  // The distance as a share of the radius. At diameter 2 and distance 0 the result is pi / 2, half
  // the circle; at distance 1 it is 0.
  const double x = 2 * distance / diameter;
  // Written as a negation so that NaN, which 0 / 0 gives for a blank diameter, is refused too.
  if (!(x >= 0 && x <= 1)) return {};
  return (std::numbers::pi / 2 - x * std::sqrt(1 - x * x) - std::asin(x)) * diameter * diameter / 4;
}

/// One row on the axis, even pitches, no gaps.
bool is_regular(const TubePlate& source) {
  const auto& plate = source.plate;
  const auto has_gaps = [](const exchanger::PlateRow& row) { return std::ranges::max(row.gaps) != 0; };
  return plate.centre_row == "Y" && plate.tube_pitch_exceptions != "Y" && plate.row_pitch_exceptions != "Y" &&
         source.count.top_row_override > 0 && source.count.first_row_position < 0 &&
         std::ranges::none_of(plate.row, has_gaps);
}

// Tubes beyond the size of the coordinate arrays get no place. The surface does not suffer, as
// `count_tubes` goes by the plate or the passes.
void lay_out_tubes(const TubePlate& plate, records::TubeLayout& layout) {
  if (is_regular(plate)) return exchanger::tube_coordinates(plate.plate, layout);
  for (const PlacedTube& tube : find_tube_places(plate).tubes) {
    if (layout.tube_count == Int(std::size(layout.x))) break;
    layout.x[layout.tube_count] = tube.x;
    layout.y[layout.tube_count++] = tube.y;
  }
}

/// A dry-expansion evaporator for R717 need not use all holes of its plate: its passes say how many.
Int count_tubes(const GeometrySlot& slot) {
  const auto& d = slot.model.definition;
  const bool by_passes = !slot.stated_bundle && slot.tube_plate.plate.rows > 0 &&
                         d.construction_code == tube_duty::dry_r717 && d.passes <= most_passes;
  if (!by_passes) return slot.tube_plate.count.tubes;
  // The definition keeps the sixth pass in a field of its own; one row of six lets the sum run
  // over the first `passes` of them.
  Real passes[most_passes];
  *std::ranges::copy(d.pass_tubes, passes).out = d.sixth_pass_tubes;
  return Int(std::accumulate(passes, passes + d.passes, 0.0));
}

/// The sections of a bundle of which only the numbers of tubes are known.
bool derive_stated_bundle(const StatedBundle& bundle, const exchanger::PlateFileRecord& plate, LoadedModel& model) {
  const auto& d = model.definition;
  const auto& tube = model.tube;
  if (!(d.shell_diameter > 0) || d.passes < 1) return false;
  // Without a baffle the whole shell is the window.
  const auto window = d.baffle_edge_distance == 0 ? circle_area(d.shell_diameter)
                                                  : segment_area(d.shell_diameter, d.baffle_edge_distance);
  if (!window) return false;
  auto& g = model.geometry;
  // Free area of the window: its whole section less the sections of the tubes that run through it.
  g.window_area = Real(*window - bundle.window_tubes * circle_area(tube.outer_diameter));
  // A finned tube blocks the cross flow as if it had the mean of outer and root diameter. With
  // 0.020 and 0.016 that is 0.018; 20 tubes in a shell of 0.5 leave 0.14, times the spacing.
  const double mean_diameter = (double(tube.outer_diameter) + tube.root_diameter) / 2;
  std::ranges::fill(g.cross_flow_area,
                    Real((d.shell_diameter - mean_diameter * bundle.centre_row_tubes) * d.central_spacing));
  g.row_count = bundle.row_count;
  g.centre_row_tubes = bundle.centre_row_tubes;
  g.layout = bundle.layout;
  g.pitch[0] = plate.tube_pitch;
  g.pitch[1] = plate.row_pitch;
  return true;
}

// The segment lies on the nearer side of the centre. With a diameter of 1, the heights 0.25 and
// 0.75 give the same segment: it is the liquid in the first case and the empty cap in the second,
// which is taken off the circle. A height below 0 or above the diameter fails.
bool derive_level_volume(GeometrySlot& slot) {
  const double diameter = slot.record.shell_diameter, height = slot.record.liquid_height;
  const auto segment = segment_area(diameter, std::abs(diameter / 2 - height));
  if (!segment) return false;
  const double section = height > diameter / 2 ? circle_area(diameter) - *segment : *segment;
  slot.volume_below_level = Real(section * exchanger::effective_length(slot.model));
  return true;
}

bool derive_tube_bundle(GeometrySlot& slot, bool with_level) {
  LoadedModel& model = slot.model;
  const auto& plate = slot.tube_plate.plate;
  const bool fits = slot.stated_bundle ? derive_stated_bundle(*slot.stated_bundle, plate, model)
                                       : exchanger::derive_bundle(plate, model);
  if (!fits) return false;
  const Int removed = plate.removed_tubes, dry = with_level ? slot.record.tubes_above_level : 0;
  // Half of the removed tubes count as window tubes: 5 removed take off 2.5, but never below zero.
  model.geometry.window_tubes = std::max(0.0f, model.geometry.window_tubes - Real(removed) / 2);
  exchanger::derive_surface(count_tubes(slot) - removed - dry, model);
  // Plain tubes keep the class 0 that `derive_slot_geometry` set.
  if (model.tube.fin_thickness > 0) slot.length_class = exchanger::find_length_class(model.geometry.pass_length);
  return true;
}

}  // namespace

// The slot's class code must be set before the call, as it decides which steps apply.
bool derive_slot_geometry(GeometrySlot& slot, bool with_level) {
  LoadedModel& model = slot.model = {};
  slot.length_class = 0;
  slot.volume_below_level = 0;
  const Construction built = records::class_marks(slot.class_code).construction;
  // Such a model gets only its names and counts as a success; its volume stays 0 even with
  // `with_level`.
  if (exchanger::has_no_geometry(built) && !slot.stated_bundle) {
    exchanger::name_plates(slot.record.type_code, slot.record.model, model);
    return true;
  }

  model.definition = exchanger::definition_of(slot.record);
  model.tube = exchanger::tube_of(slot.pipe);
  Int& separators = model.definition.separator_count;
  if (separators < 0 || separators > most_separators) separators = 0;
  lay_out_tubes(slot.tube_plate, model.layout);
  exchanger::derive_nozzle_areas(model);
  const bool has_bundle = built == Construction::shell_and_tube || slot.stated_bundle;
  if (has_bundle && !derive_tube_bundle(slot, with_level)) return false;
  return !with_level || derive_level_volume(slot);
}

// The class code goes in only now, because it may have been derived anew after the geometry was
// made.
void fill_definition_records(exchanger::Position position, GeometrySlot& slot) {
  slot.model.definition.designation = slot.class_code;
  exchanger::store_model(position, slot.model);
}

}  // namespace olderdata
