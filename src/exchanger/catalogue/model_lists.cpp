/*
 * Answers which exchanger types exist and which models a type has, joining the index in the data
 * folder with the types compiled into the program. Results go into shared record tables: the type
 * table is built once and then kept, while the model table is cleared and refilled on each
 * request. Both sources are brought to the same form, a code with a 20-character class code.
 */
#include "exchanger/catalogue/model_lists.h"

#include <algorithm>
#include <iterator>

#include "base/text.h"
#include "base/text_sort.h"
#include "exchanger/catalogue/geometry_files.h"
#include "exchanger/catalogue/type_tables.h"
#include "records/exchanger_type_lists.h"
#include "records/plate_materials.h"
#include "records/unit_results.h"

namespace exchanger {
namespace {

Text<20> whole_class_code(std::string_view digits) {
  // Positions that the given digits do not cover stay zero.
  Text<20> code = "00000000000000000000";
  code.put_characters(1, int(digits.size()), digits);
  return code;
}

void list_types(Status& status) {
  auto& lists = records::exchanger_type_lists;
  // A count of 0 stands for not yet read, so a failed read is tried again on the next call. The
  // material names below are filled in either case.
  if (lists.type_count == 0) read_type_index();
  status = lists.type_count == 0 ? 1 : 0;
  for (int code = 0; code <= 16; ++code)
    records::unit_results.plate_material_names[code] = records::find_plate_material(code).name;
}

void list_models_of_type(std::string_view type_code, Text<20>& class_code, Status& status) {
  auto& list = records::exchanger_type_lists.model;
  // Clearing comes before the lookup, so an unknown type leaves a blank list and not the models of
  // the previous one.
  std::ranges::fill(list, records::ExchangerModelEntry{});
  const auto type = find_type(type_code);
  if (!type) {
    // Status 1 means that the index gave no types, 2 that it did but the code is in neither
    // source. The class code is left as it was.
    status = type_index().empty() ? 1 : 2;
    return;
  }
  class_code = type->class_code;
  status = type->models.empty() ? 1 : 0;
  // One entry stays blank as the end of the list.
  const std::size_t count = std::min(type->models.size(), std::size(list) - 1);
  for (std::size_t i = 0; i < count; ++i) {
    list[i].designation = type->models[i].view();
    list[i].class_code = type->class_code;
  }
}

}  // namespace

std::optional<TypeModels> find_type(std::string_view type_code) {
  Text<4> code;
  base::copy_printable(type_code, code);
  if (code.blank()) return {};
  // The index is searched first, so its entry wins over a compiled type with the same code.
  for (const TypeIndexEntry& type : type_index())
    if (type.type_code == code) return TypeModels{type.class_code, models_of_type(code)};
  for (const CompiledType& type : compiled_types)
    if (type.code == code)
      return TypeModels{whole_class_code(type.class_code), {type.models.begin(), type.models.end()}};
  return {};
}

void list_models(ModelList operation, std::string_view type_code, Text<20>& class_code, Status& status) {
  if (operation == ModelList::types)
    list_types(status);
  else
    list_models_of_type(type_code, class_code, status);
}

void read_type_index() {
  auto& lists = records::exchanger_type_lists;
  std::ranges::fill(lists.type, records::ExchangerTypeEntry{});
  lists.type_count = 0;
  const auto types = type_index();
  // Without a readable index the compiled types are not listed either, and the count of 0 reports
  // the failure. `find_type` still finds them by code.
  if (types.empty()) return;
  const auto add = [&lists](std::string_view code, const Text<20>& class_code) {
    lists.type[lists.type_count].name = code;
    lists.type[lists.type_count].class_code = class_code;
    ++lists.type_count;
  };
  for (const TypeIndexEntry& type : types) add(type.type_code, type.class_code);
  for (const CompiledType& type : compiled_types) add(type.code, whole_class_code(type.class_code));

  // Whole entries are sorted: they begin with the name, and no name occurs twice.
  Int index[std::size(lists.type)] = {};
  // The text length passed is that of a whole entry, so each class code moves together with its
  // name.
  base::sort_texts(base::SortOperation::ascending_with_index,
                   {lists.type[0].name.bytes, sizeof(records::ExchangerTypeEntry), lists.type_count}, index,
                   lists.type_count);
}

}  // namespace exchanger
