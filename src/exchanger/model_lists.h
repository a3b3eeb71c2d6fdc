#pragma once
#include <string_view>

#include "base/types.h"

// Which exchanger types there are, and which models each type has.

namespace exchanger {

enum class ModelList : Int {
  types = 1,   // all types
  models = 2,  // the models of one type
};

/// ModelList::types fills `exchanger_type_lists.type` and `.type_count`, and the names of the plate materials.
/// ModelList::models fills `.model` with the models of `type_code` in catalogue order, a blank entry behind the last,
/// and gives the type's class code. Status 1: the data base cannot be read; 2: unknown type, the list is empty.
void QH0590(ModelList operation, std::string_view type_code, Text<20>& class_code, Status& status);
constexpr auto list_models = QH0590;

/// Reads all types into `exchanger_type_lists.type`, sorted by name. An unreadable data base leaves the compiled types.
void QH0877();
constexpr auto read_type_index = QH0877;

}  // namespace exchanger
