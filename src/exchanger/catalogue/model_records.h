#pragma once
#include "base/types.h"
#include "exchanger/catalogue/geometry_files.h"
#include "exchanger/common/positions.h"
#include "records/exchanger_results.h"

// From the records of the data base files to those that the rating engines read.

namespace exchanger {

/// Everything that one position holds of a model.
struct LoadedModel {
  records::ExchangerDefinitionRecord definition;
  records::TubeRecord tube;
  records::ExchangerGeometry geometry;
  records::TubeLayout layout;
};

/// The model's data lie with its maker's program.
constexpr bool has_no_geometry(records::Construction built) {
  using enum records::Construction;
  return built == plate || built == ice_machine || built == plate_and_shell;
}

records::ExchangerDefinitionRecord definition_of(const ModelFileRecord& file);
records::TubeRecord tube_of(const PipeFileRecord& file);

/// Tube length that takes part in the heat transfer, m.
double effective_length(const LoadedModel& model);

void derive_nozzle_areas(LoadedModel& model);

/// Surface, length and section of one pass for this number of tubes. The model must have a pass.
void derive_surface(Int tubes, LoadedModel& model);

/// Surface, sections and rows of the bundle in `model.layout`. False when the model's measures don't fit each other.
bool derive_bundle(const PlateFileRecord& plate, LoadedModel& model);

/// A model without geometry carries its names and the kind of its walls.
void name_plates(const Text<4>& type_code, const Text<6>& name, LoadedModel& model);

/// Puts the model into the place of `position` in `exchanger_results`, if it has one.
void store_model(Position position, const LoadedModel& model);

}  // namespace exchanger
