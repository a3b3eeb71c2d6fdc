#pragma once
#include <cstddef>
#include <type_traits>

#include "base/types.h"

// Exchanger types and the models of one type, as the catalogue lists them.

namespace records {

/// exchanger_type_lists.type[500]
struct ExchangerTypeEntry {
  Text<40> name;  // first 4 = type code; blank ends the list
  Text<20> class_code;
  Text<88> reserved_60;
};
static_assert(std::is_trivially_copyable_v<ExchangerTypeEntry>);
static_assert(sizeof(ExchangerTypeEntry) == 148);
static_assert(offsetof(ExchangerTypeEntry, class_code) == 40);
static_assert(offsetof(ExchangerTypeEntry, reserved_60) == 60);

/// exchanger_type_lists.model[2000]
struct ExchangerModelEntry {
  Text<40> designation;  // first 6 = model; blank ends the list
  Text<20> class_code;
};
static_assert(std::is_trivially_copyable_v<ExchangerModelEntry>);
static_assert(sizeof(ExchangerModelEntry) == 60);
static_assert(offsetof(ExchangerModelEntry, class_code) == 40);

/// exchanger_type_lists
struct ExchangerTypeLists {
  Int type_count = 0;  // at most 500
  ExchangerTypeEntry type[500];
  ExchangerModelEntry model[2000];  // models of one type (`list_models` operation 2)
  Int answer_group[2][3] = {};      // evaporator, condenser; third word = capacity
  Logical plate_route;
};
static_assert(std::is_trivially_copyable_v<ExchangerTypeLists>);

extern ExchangerTypeLists exchanger_type_lists;

}  // namespace records
