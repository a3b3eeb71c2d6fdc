#pragma once
#include <string>
#include <vector>

#include "order/items/item_database.h"

namespace order {

/// The code numbers of the documents that can be ordered with a compressor family, in the order of a job's grid. They
/// come from "indoc.dat" of the current folder, which is made anew whenever it is not that of the catalogue.
std::vector<std::string> select_documents(std::string_view family, ItemDatabase& items);
constexpr auto QH0583 = select_documents;

}  // namespace order
