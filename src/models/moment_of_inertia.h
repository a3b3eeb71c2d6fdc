#pragma once
#include <string_view>

namespace models {

/// Stores the moment of inertia (kg m²) of a screw compressor in its stage record: "L" low stage, any other letter the
/// high stage. 0 when it is not known.
void QH0137(std::string_view family_code, std::string_view model_number, std::string_view size_letter,
            std::string_view drive_letter, std::string_view stage_letter);
constexpr auto store_moment_of_inertia = QH0137;

}  // namespace models
