/*
 * Builds a catalogue model in a local `LoadedModel` and copies it into the shared records only as
 * the last step, so that a failure on the way leaves them as they were. `load_model` turns the
 * caller's texts into codes, and `load` finds the type and from its class code the construction.
 * That decides the path: either the name is only checked against the catalogue, or the model, tube
 * plate and tube are read from files and the geometry is derived from them. The first step that
 * fails gives the reason.
 */
#include "exchanger/catalogue/model_loading.h"

#include <algorithm>

#include "base/text.h"
#include "exchanger/catalogue/geometry_files.h"
#include "exchanger/catalogue/model_lists.h"
#include "exchanger/catalogue/model_records.h"
#include "exchanger/catalogue/tube_layout.h"
#include "exchanger/catalogue/type_tables.h"
#include "records/component_definitions.h"
#include "records/exchanger_results.h"

namespace exchanger {
namespace {

using records::Construction;
using records::exchanger_results;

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
  // The model record holds the keys of the other two, so it has to be read first.
  if (read_tube_plate(file.plate_type, file.plate_designation, plate, plate_count) != FileAnswer::found)
    return LoadFailure::tube_plate;
  if (read_pipe(file.pipe_key, pipe) != FileAnswer::found) return LoadFailure::pipe;

  // Definition, tube and layout must be filled before `derive_bundle`, which calculates from all
  // three.
  model.definition = definition_of(file);
  model.tube = tube_of(pipe);
  tube_coordinates(plate, model.layout);
  derive_nozzle_areas(model);
  // Other constructions skip the bundle and count as complete; their surface and flow sections
  // keep the initial values.
  const bool complete = built != Construction::shell_and_tube || derive_bundle(plate, model);
  return complete ? LoadFailure::none : LoadFailure::geometry;
}

LoadFailure name_model(const Text<4>& type_code, const Text<6>& name, const TypeModels& type, LoadedModel& model) {
  // A plate family stands for plates that are still to be chosen, so it is accepted without being
  // in the type's list.
  if (!is_plate_family(name) && std::ranges::find(type.models, name) == type.models.end()) return LoadFailure::model;
  name_plates(type_code, name, model);
  return LoadFailure::none;
}

LoadFailure load(Position position, const Text<4>& type_code, const Text<6>& name, Text<20>& class_code) {
  // `store_model` silently drops a model without a place, so this must be caught here or the
  // caller would be told of a success.
  if (result_index(position) < 0) return LoadFailure::position;
  const auto type = find_type(type_code);
  // An empty index means that no types could be read at all, so the files are blamed and not the
  // type code.
  if (!type) return type_index().empty() ? LoadFailure::files : LoadFailure::type;
  const Construction built = records::class_marks(type->class_code).construction;
  LoadedModel model;
  const LoadFailure failure =
      has_no_geometry(built) ? name_model(type_code, name, *type, model) : read_model(type_code, name, built, model);
  if (failure != LoadFailure::none) return failure;

  // Neither path above sets the designation, so it is added here for both.
  model.definition.designation = type->class_code;
  class_code = type->class_code;
  store_model(position, model);
  return LoadFailure::none;
}

}  // namespace

void load_model(Position position, std::string_view type_text, std::string_view model_text, Text<20>& class_code,
                LoadFailure& detail, Status& status) {
  Text<4> type_code;
  Text<6> model;
  base::copy_printable(type_text, type_code);
  base::copy_printable(model_text, model);
  detail = type_code.blank() ? LoadFailure::type : load(position, type_code, model, class_code);
  status = detail == LoadFailure::none ? 0 : 1;
  if (status != 0 || position != Position::condenser) return;

  // Packages without a superheater: the order looks for the condenser's name at the superheater's place.
  if (has_exchanger(Position::high_superheater)) return;
  // Only the two names are written; the other fields of the superheater's definition stay as they
  // are.
  auto& names = exchanger_results.definition[result_index(Position::high_superheater)];
  names.type_text = type_code.view();
  names.model_text = model.view();
}

}  // namespace exchanger
