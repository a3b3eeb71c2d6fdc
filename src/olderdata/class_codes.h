#pragma once
#include <cstddef>
#include <string_view>
#include <vector>

#include "base/types.h"

namespace olderdata {

/// The class code of an exchanger for which no index holds one, from its type and the duty codes of its two sides.
/// Blank for a blank type.
Text<20> derive_class_code(std::string_view type, Int tube_side, Int shell_side);
constexpr auto QH1900 = derive_class_code;

/// The first `most` models of a type, from the file of model lists. Status 1: the file cannot be read, 2: it has no
/// list for the type.
Status list_type_models(std::string_view type, std::size_t most, std::vector<Text<6>>& models);
constexpr auto QH0878 = list_type_models;

}  // namespace olderdata
