#pragma once
#include <optional>
#include <string_view>
#include <vector>

#include "base/types.h"

// Which exchanger types there are, and which models each type has.

namespace exchanger {

enum class ModelList : Int {
  types = 1,   // all types
  models = 2,  // the models of one type
};

/// A type as the data base or the compiled table describes it.
struct TypeModels {
  Text<20> class_code;
  std::vector<Text<6>> models;  // in catalogue order
};

/// The type `type_code`, or nothing when it is unknown.
std::optional<TypeModels> find_type(std::string_view type_code);

/// ModelList::types fills `exchanger_type_lists.type` and `.type_count`, unless they are filled already (entries that
/// others have added stay), and the names of the plate materials.
/// ModelList::models fills `.model` with the models of `type_code` in catalogue order, a blank entry behind the last,
/// and gives the type's class code. Status 1: the data base cannot be read; 2: unknown type, the list is empty.
void list_models(ModelList operation, std::string_view type_code, Text<20>& class_code, Status& status);
constexpr auto QH0590 = list_models;

/// Reads all types into `exchanger_type_lists.type`, sorted by name. An unreadable data base leaves the list empty.
void read_type_index();
constexpr auto QH0877 = read_type_index;

}  // namespace exchanger
