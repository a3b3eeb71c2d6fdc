#pragma once
#include <string>
#include <vector>

#include "base/types.h"

namespace unit {

/// List files of the data folder, in which a plant can keep its own candidates for economizers and oil coolers.
enum class SizeFile : Int { economizers = 1, refrigerant_oil_coolers = 2, oil_coolers = 3 };

/// Candidates of one compressor, by the file's columns: for oil coolers R717 and other refrigerants.
struct SizeRow {
  struct Column {
    Text<4> type_code;
    Text<6> sizes[8];
  };
  std::string_view compressor;  // model number
  Column column[3];
};

/// Reads a list file. Status 1: no such file kind, 2: it can't be opened or read, 3: a compressor that is not known;
/// `message` says so.
void read_oil_cooler_sizes(SizeFile file, std::vector<SizeRow>& rows, std::string& message, Status& status);
constexpr auto QH1112 = read_oil_cooler_sizes;

}  // namespace unit
