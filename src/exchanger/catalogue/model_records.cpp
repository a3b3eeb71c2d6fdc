/*
 * Translates the file records of a model and its tube into the records of the rating engines and
 * calculates what the files do not hold: nozzle areas, heat transfer surface, flow sections and
 * the baffle geometry. `definition_of` and `tube_of` copy, and the `derive_` functions then work
 * in place on a `LoadedModel`. `derive_bundle` needs definition, tube and layout filled beforehand
 * and calls `derive_surface` itself. `store_model` finally copies the four parts to the same index
 * of four parallel arrays.
 */
#include "exchanger/catalogue/model_records.h"

#include <numbers>

#include "exchanger/catalogue/baffle_geometry.h"
#include "exchanger/common/apparatus.h"

namespace exchanger {
namespace {

constexpr double quarter_pi = std::numbers::pi / 4;

}  // namespace

// The designation is not set here, since the file record does not supply it; the loader adds it.
// Both spacings and the bundle clearance are provisional for shell-and-tube models, because
// `derive_bundle` replaces them by calculated values.
records::ExchangerDefinitionRecord definition_of(const ModelFileRecord& file) {
  records::ExchangerDefinitionRecord d;
  d.kind = file.shell_model;
  d.baffle_spaces = file.baffle_spaces;
  d.shell_diameter = file.shell_diameter;
  // The file keeps four diameters in one array: 0 tube inlet, 1 liquid nozzle, 2 shell inlet, 3
  // shell outlet. `derive_nozzle_areas` lists them in this order again.
  d.inlet_nozzle_diameter = file.opening[2];
  d.inlet_nozzle_count = Int(file.shell_inlet_nozzles);
  d.outlet_nozzle_diameter = file.opening[3];
  d.outlet_nozzle_count = file.shell_outlet_nozzles;
  d.inclination = file.inclination;
  d.baffle_edge_distance = file.baffle_edge_distance;
  d.central_spacing = file.central_spacing;
  d.end_spacing = file.end_spacing;
  d.baffle_thickness = file.baffle_thickness;
  d.mark = file.mark.view();
  d.nozzle_side = file.nozzle_side;
  d.separator_count = file.separator_count;
  d.separator_inlet_area = file.separator_inlet_area;
  d.separator_dimension[0] = file.separator_dimension_1;
  d.separator_dimension[1] = file.separator_dimension_2;
  d.liquid_level = file.separator_level;
  d.minimum_level = file.separator_minimum_level;
  d.liquid_height = file.liquid_height;
  d.baffle_clearance = file.baffle_clearance;
  d.bundle_clearance = file.bundle_clearance;
  d.sealing_strips = file.sealing_strips;
  d.reserved_100[0] = file.group_value[0];
  d.reserved_100[1] = file.group_value[1];
  d.end_zone_allowance = file.group_value[2];
  d.reserved_112 = file.group_value[3];
  d.construction_code = file.tube_model;
  d.passes = file.passes;
  d.tube_length = file.tube_length;
  d.tube_inlet_diameter = file.opening[0];
  d.liquid_nozzle_diameter = file.opening[1];
  d.liquid_nozzle_count = file.liquid_nozzles;
  d.tube_sheet_thickness = file.tube_sheet_thickness;
  // The file splits the six passes into three and three, the definition into five and a separate
  // sixth.
  for (int pass = 0; pass < 3; ++pass) d.pass_tubes[pass] = file.pass_tubes_1_to_3[pass];
  d.pass_tubes[3] = file.pass_tubes_4_to_6[0];
  d.pass_tubes[4] = file.pass_tubes_4_to_6[1];
  d.sixth_pass_tubes = file.pass_tubes_4_to_6[2];
  d.free_entrance_area = file.free_entrance_area;
  for (int row = 0; row < 3; ++row) {
    d.row_count[row] = Real(file.tube_row[row].tubes);
    d.row_distance[row] = file.tube_row[row].distance;
  }
  d.span_count = file.span_count;
  d.code_4 = file.stamp_mark;
  d.code_10[0] = file.stamp_date.view();
  d.code_10[1] = file.stamp_time.view();
  d.type_text = file.type_code.view();
  d.model_text = file.model.view();
  d.text_40[0] = file.plate_type.view();
  d.text_40[1] = file.plate_designation.view();
  d.tube_key = file.pipe_key.view();
  return d;
}

records::TubeRecord tube_of(const PipeFileRecord& file) {
  records::TubeRecord t;
  t.layout_code = file.outer_kind;
  t.outer_diameter = file.outer_diameter;
  t.root_diameter = file.root_diameter;
  t.outer_surface = file.outer_surface;
  t.fin_thickness = file.fin_thickness;
  t.fin_conductivity = file.fin_conductivity;
  t.fin_pitch = file.fin_pitch;
  // Share of the fins in the outer surface, taken over one fin pitch. A fin counts with its two
  // ring faces, its edge is left out. With diameters 0.019 and 0.016 m, 0.2 m2 of surface per
  // metre and a pitch of 0.001 m, the faces have 2 * 0.7854 * 0.000105 = 0.000165 m2 of 0.0002 m2,
  // a share of 0.82. Without a pitch or surface the share is 0, which also avoids the division by
  // zero.
  const double fin_surface = double(t.outer_surface) * t.fin_pitch;
  const double fin_section = double(t.outer_diameter) * t.outer_diameter - double(t.root_diameter) * t.root_diameter;
  t.fin_share = fin_surface > 0 ? Real(2 * quarter_pi * fin_section / fin_surface) : 0;
  t.hole_clearance = file.hole_clearance;
  t.tube_type = file.inner_kind;
  t.inner_diameter = file.inner_diameter;
  t.flow_section = file.flow_section;
  t.inner_fin_height = file.inner_fin_height;
  t.inner_fin_conductivity = file.inner_fin_conductivity;
  t.inner_fin_thickness = file.inner_fin_thickness;
  t.inner_fin_share = file.inner_fin_share;
  t.rib_height = file.rib_height;
  t.roughness = file.roughness;
  t.wall_thickness = file.wall_thickness;
  t.wall_conductivity = file.wall_conductivity;
  t.area_ratio = file.area_ratio;
  t.mass_per_metre = file.mass_per_metre;
  t.moment_of_inertia = file.moment_of_inertia;
  t.elastic_modulus = file.elastic_modulus;
  for (int limit = 0; limit < 2; ++limit) {
    t.tube_velocity[limit] = file.tube_velocity[limit];
    t.shell_velocity[limit] = file.shell_velocity[limit];
  }
  t.roughness_class = file.material;
  t.code_4 = file.stamp_mark;
  t.code_10[0] = file.key;
  t.code_10[1] = file.stamp_date.view();
  t.code_10[2] = file.stamp_time.view();
  t.name = file.description;
  return t;
}

double effective_length(const LoadedModel& model) {
  // Tubes finned inside are plain at their ends.
  const double length = model.definition.tube_length;
  // Inside fins decide alone: the tube sheets are subtracted only for the other tubes. A tube of 4
  // m counts with 3.9 m when finned, 3.85 m with special fins, and 3.94 m otherwise between sheets
  // of 0.03 m.
  if (model.tube.tube_type == inner_kind::finned) return length - 0.1;
  if (model.tube.tube_type == inner_kind::special_fins) return length - 0.15;
  return length - 2.0 * model.definition.tube_sheet_thickness;
}

void derive_nozzle_areas(LoadedModel& model) {
  const auto& d = model.definition;
  const double openings[] = {d.tube_inlet_diameter, d.liquid_nozzle_diameter, d.inlet_nozzle_diameter,
                             d.outlet_nozzle_diameter};
  // Circle area from the diameter: an opening of 0.1 m gives 0.00785 m2, a missing one with
  // diameter 0 gives 0.
  for (int i = 0; i < 4; ++i) model.geometry.nozzle_area[i] = Real(quarter_pi * openings[i] * openings[i]);
}

// The surface counts all tubes, the flow section only those of one pass: 100 tubes in 2 passes
// give the section of 50. The number of passes is a divisor and is not checked here, so callers
// must make sure that it is at least 1.
void derive_surface(Int tubes, LoadedModel& model) {
  auto& g = model.geometry;
  const double length = effective_length(model);
  g.tube_count = tubes;
  g.transfer_area = Real(tubes * length * model.tube.outer_surface);
  g.tube_section = Real(tubes * double(model.tube.flow_section) / model.definition.passes);
  g.pass_length = Real(length);
}

bool derive_bundle(const PlateFileRecord& plate, LoadedModel& model) {
  auto& d = model.definition;
  auto& g = model.geometry;
  // `derive_surface` divides by the passes further down.
  if (d.passes < 1) return false;
  const double length = effective_length(model);
  // This structure carries both input and result: the spacings go in as the file gives them and
  // may come back changed.
  BaffleGeometry baffles;
  baffles.shell_diameter = d.shell_diameter;
  baffles.baffle_spaces = d.baffle_spaces;
  baffles.length = Real(length);
  baffles.baffle_thickness = d.baffle_thickness;
  baffles.tube_diameter = model.tube.outer_diameter;
  baffles.baffle_edge_distance = d.baffle_edge_distance;
  // Only "S" means staggered; other letters are treated as in line.
  baffles.staggered = plate.arrangement == "S";
  baffles.shell_model = d.kind;
  baffles.central_spacing = d.central_spacing;
  baffles.end_spacing = d.end_spacing;
  Status status = 0;
  derive_baffle_geometry(baffles, model.layout, status);
  // Nothing has been written to the model's definition or geometry up to here, so a refusal leaves
  // both as they were.
  if (status != 0) return false;

  d.central_spacing = baffles.central_spacing;
  d.end_spacing = baffles.end_spacing;
  d.bundle_clearance = baffles.bundle_clearance;
  g.window_area = baffles.window_area;
  // Index 0 is the cross flow between the central baffles, index 1 that in the end spaces.
  g.cross_flow_area[0] = baffles.cross_flow_area;
  g.cross_flow_area[1] = baffles.end_cross_flow_area;
  g.width_term = baffles.width_term;
  g.tip_rows = baffles.tip_rows;
  g.window_count = baffles.window_count;
  g.window_tubes = baffles.window_tubes;
  g.compartment_rows = baffles.compartment_rows;
  g.row_count = baffles.row_count;
  g.centre_row_tubes = Int(baffles.centre_row_tubes);
  // The tubes are counted from the layout and not from the pass counts of the definition.
  derive_surface(model.layout.tube_count, model);
  g.pitch[pitch::across] = plate.tube_pitch;
  g.pitch[pitch::along] = plate.row_pitch;
  g.layout = baffles.staggered ? tube_pattern::staggered : tube_pattern::in_line;
  return true;
}

// Only the names and the wall kind are set; the rest of the model keeps its initial values and is
// stored like that, which also clears what an earlier model left at the position.
void name_plates(const Text<4>& type_code, const Text<6>& name, LoadedModel& model) {
  model.definition.type_text = type_code.view();
  model.definition.model_text = name.view();
  // GX plates are brazed with copper.
  model.tube.roughness_class = name.characters(1, 2) == "GX" ? 1 : 3;
}

void store_model(Position position, const LoadedModel& model) {
  const int place = result_index(position);
  // A negative index means that the position has no place in the results, and it must not reach
  // the arrays.
  if (place < 0) return;
  auto& results = records::exchanger_results;
  results.definition[place] = model.definition;
  results.tube[place] = model.tube;
  results.geometry[place] = model.geometry;
  results.layout[place] = model.layout;
}

}  // namespace exchanger
