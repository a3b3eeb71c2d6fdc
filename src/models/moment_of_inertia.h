#pragma once
#include <string_view>
#include "records/stage.h"

namespace models {

/// Stores the moment of inertia (kg m²) of a screw compressor in its stage record; 0 when it is not known.
void store_moment_of_inertia(std::string_view family_code, std::string_view model_number, std::string_view size_letter,
                             std::string_view drive_letter, records::Stage stage);
constexpr auto QH0137 = store_moment_of_inertia;

}  // namespace models
