#pragma once
#include <string_view>
#include "records/stage.h"

namespace models {

/// Stores the moment of inertia (kg m²) of a screw compressor in its stage record; 0 when it is not known.
void QH0137(std::string_view family_code, std::string_view model_number, std::string_view size_letter,
            std::string_view drive_letter, records::Stage stage);
constexpr auto store_moment_of_inertia = QH0137;

}  // namespace models
