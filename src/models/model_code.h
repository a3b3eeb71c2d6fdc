#pragma once
#include <string_view>

#include "base/types.h"
#include "records/component_definitions.h"
#include "records/stage.h"

// The model code: 20 characters that tell what a compressor is and can do, characters 10 to 29 of its definition.

namespace models {

Text<20> stored_model_code(const records::CompressorDefinition& definition);
void put_model_code(records::CompressorDefinition& definition, const Text<20>& code);
/// A definition that holds nothing but this model code, to read its marks from.
records::CompressorDefinition model_marks(const Text<20>& code);

/// The model code of a type code, with the characters of `previous` where it says nothing. A blank `mark` keeps
/// character 1 ("1" = older model). `refrigerant` is the medium code of the plant.
Text<20> model_code(const Text<20>& previous, Int type_code, std::string_view model_number,
                    std::string_view size_letter, std::string_view drive_letter, std::string_view mark,
                    Int refrigerant);

/// Writes the model code of the stage's compressor into its definition and into the option code store.
void build_model_code(Int type_code, std::string_view model_number, std::string_view size_letter,
                      std::string_view drive_letter, records::Stage stage, std::string_view mark);
constexpr auto QH1463 = build_model_code;

/// Tells whether a compressor is an older model of its family: `found` -1. `refused` 1: the family's older models can't
/// be listed.
void find_old_model(std::string_view family_code, std::string_view model_number, std::string_view size_letter,
                    records::Stage stage, Int& found, Int& refused);
constexpr auto QH0598 = find_old_model;

}  // namespace models
