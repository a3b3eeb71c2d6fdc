#include "exchanger/catalogue/model_loading.h"

#include <algorithm>
#include <numbers>

#include "base/text.h"
#include "exchanger/catalogue/baffle_geometry.h"
#include "exchanger/catalogue/geometry_files.h"
#include "exchanger/catalogue/model_lists.h"
#include "exchanger/catalogue/tube_layout.h"
#include "exchanger/catalogue/type_tables.h"
#include "exchanger/common/apparatus.h"
#include "records/component_definitions.h"
#include "records/exchanger_results.h"

namespace exchanger {
namespace {

using records::Construction;
using records::exchanger_results;

constexpr double quarter_pi = std::numbers::pi / 4;

/// Everything that one position holds of a model.
struct LoadedModel {
  records::ExchangerDefinitionRecord definition;
  records::TubeRecord tube;
  records::ExchangerGeometry geometry;
  records::TubeLayout layout;
};

/// The model's data lie with its maker's program.
bool has_no_geometry(Construction built) {
  return built == Construction::plate || built == Construction::ice_machine || built == Construction::plate_and_shell;
}

records::ExchangerDefinitionRecord definition_of(const ModelFileRecord& file) {
  records::ExchangerDefinitionRecord d;
  d.kind = file.shell_model;
  d.baffle_spaces = file.baffle_spaces;
  d.shell_diameter = file.shell_diameter;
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

/// Tube length that takes part in the heat transfer, m. Tubes finned inside are plain at their ends.
double effective_length(const LoadedModel& model) {
  const double length = model.definition.tube_length;
  if (model.tube.tube_type == inner_kind::finned) return length - 0.1;
  if (model.tube.tube_type == inner_kind::special_fins) return length - 0.15;
  return length - 2.0 * model.definition.tube_sheet_thickness;
}

void derive_nozzle_areas(LoadedModel& model) {
  const auto& d = model.definition;
  const double openings[] = {d.tube_inlet_diameter, d.liquid_nozzle_diameter, d.inlet_nozzle_diameter,
                             d.outlet_nozzle_diameter};
  for (int i = 0; i < 4; ++i) model.geometry.nozzle_area[i] = Real(quarter_pi * openings[i] * openings[i]);
}

/// Surface, sections and rows of a tube bundle. False when the model's measures don't fit each other.
bool derive_bundle(const PlateFileRecord& plate, LoadedModel& model) {
  auto& d = model.definition;
  auto& g = model.geometry;
  if (d.passes < 1) return false;
  const double length = effective_length(model);
  BaffleGeometry baffles;
  baffles.shell_diameter = d.shell_diameter;
  baffles.baffle_spaces = d.baffle_spaces;
  baffles.length = Real(length);
  baffles.baffle_thickness = d.baffle_thickness;
  baffles.tube_diameter = model.tube.outer_diameter;
  baffles.baffle_edge_distance = d.baffle_edge_distance;
  baffles.staggered = plate.arrangement == "S";
  baffles.shell_model = d.kind;
  baffles.central_spacing = d.central_spacing;
  baffles.end_spacing = d.end_spacing;
  Status status = 0;
  derive_baffle_geometry(baffles, model.layout, status);
  if (status != 0) return false;

  d.central_spacing = baffles.central_spacing;
  d.end_spacing = baffles.end_spacing;
  d.bundle_clearance = baffles.bundle_clearance;
  g.window_area = baffles.window_area;
  g.cross_flow_area[0] = baffles.cross_flow_area;
  g.cross_flow_area[1] = baffles.end_cross_flow_area;
  g.width_term = baffles.width_term;
  g.tip_rows = baffles.tip_rows;
  g.window_count = baffles.window_count;
  g.window_tubes = baffles.window_tubes;
  g.compartment_rows = baffles.compartment_rows;
  g.row_count = baffles.row_count;
  g.centre_row_tubes = Int(baffles.centre_row_tubes);
  const int tubes = model.layout.tube_count;
  g.tube_count = tubes;
  g.transfer_area = Real(tubes * length * model.tube.outer_surface);
  g.tube_section = Real(tubes * double(model.tube.flow_section) / d.passes);
  g.pitch[0] = plate.tube_pitch;
  g.pitch[1] = plate.row_pitch;
  g.pass_length = Real(length);
  g.layout = baffles.staggered ? 1 : 2;
  return true;
}

/// Reads the model, its tube plate and its tube, and derives the rest.
LoadFailure read_model(const Text<4>& type_code, const Text<6>& name, Construction built, LoadedModel& model) {
  ModelFileRecord file;
  PlateFileRecord plate;
  PlateCountRecord plate_count;
  PipeFileRecord pipe;
  switch (read_model_record(type_code, name, file)) {
    case FileAnswer::found:
      break;
    case FileAnswer::unknown:
      return LoadFailure::model;
    case FileAnswer::damaged:
      return LoadFailure::files;
  }
  if (read_tube_plate(file.plate_type, file.plate_designation, plate, plate_count) != FileAnswer::found)
    return LoadFailure::tube_plate;
  if (read_pipe(file.pipe_key, pipe) != FileAnswer::found) return LoadFailure::pipe;

  model.definition = definition_of(file);
  model.tube = tube_of(pipe);
  tube_coordinates(plate, model.layout);
  derive_nozzle_areas(model);
  const bool complete = built != Construction::shell_and_tube || derive_bundle(plate, model);
  return complete ? LoadFailure::none : LoadFailure::geometry;
}

/// Plates and ice machines carry their names and the kind of their walls: GX plates are brazed with copper.
LoadFailure name_model(const Text<4>& type_code, const Text<6>& name, const TypeModels& type, LoadedModel& model) {
  if (!is_plate_family(name) && std::ranges::find(type.models, name) == type.models.end()) return LoadFailure::model;
  model.definition.type_text = type_code.view();
  model.definition.model_text = name.view();
  model.tube.roughness_class = name.characters(1, 2) == "GX" ? 1 : 3;
  return LoadFailure::none;
}

LoadFailure load(Position position, const Text<4>& type_code, const Text<6>& name, Text<20>& class_code) {
  const int place = result_index(position);
  if (place < 0) return LoadFailure::position;
  const auto type = find_type(type_code);
  if (!type) return type_index().empty() ? LoadFailure::files : LoadFailure::type;
  const Construction built = records::class_marks(type->class_code).construction;
  LoadedModel model;
  const LoadFailure failure =
      has_no_geometry(built) ? name_model(type_code, name, *type, model) : read_model(type_code, name, built, model);
  if (failure != LoadFailure::none) return failure;

  model.definition.designation = type->class_code;
  class_code = type->class_code;
  exchanger_results.definition[place] = model.definition;
  exchanger_results.tube[place] = model.tube;
  exchanger_results.geometry[place] = model.geometry;
  exchanger_results.layout[place] = model.layout;
  return LoadFailure::none;
}

}  // namespace

void QH1345(Position position, std::string_view type_text, std::string_view model_text, Text<20>& class_code,
            LoadFailure& detail, Status& status) {
  Text<4> type_code;
  Text<6> model;
  base::CLEAR_ZERO(type_text, type_code);
  base::CLEAR_ZERO(model_text, model);
  detail = type_code.blank() ? LoadFailure::type : load(position, type_code, model, class_code);
  status = detail == LoadFailure::none ? 0 : 1;
  if (status != 0 || position != Position::condenser) return;

  // Packages without a superheater: the order looks for the condenser's name at the superheater's place.
  if (has_exchanger(Position::high_superheater)) return;
  auto& names = exchanger_results.definition[result_index(Position::high_superheater)];
  names.type_text = type_code.view();
  names.model_text = model.view();
}

}  // namespace exchanger
