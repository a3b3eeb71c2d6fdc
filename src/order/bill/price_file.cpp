/*
 * Lists the priced order as rows of fixed width, first in a draft and then, if that was written
 * without error, in the file for others to read.
 */
#include "order/bill/price_file.h"

#include <fstream>

#include "order/items/order_lines.h"
#include "order/items/ordered_unit.h"
#include "platform/files.h"
#include "platform/folders.h"

namespace order {

void write_price_file() {
  constexpr const char* draft = "Price.tmp";  // in the server's own folder
  std::ofstream file(draft, std::ios::binary);
  const auto write = [&](Int quantity, std::string_view code) {
    // A row is 28 bytes: a blank, 3 for the quantity, 22 for the code and 2 for the line end.
    file << ' ' << Text<3>(std::to_string(quantity)).padded() << Text<22>(code).padded() << "\r\n";
  };
  for (const auto stage : records::both_stages) {
    for (const LineKind kind : line_kinds) {
      if (is_block_order() && kind != LineKind::unit) continue;
      for (const auto& line : lines_of(stage, kind)) write(line.quantity, line.code_number);
    }
    const auto& motor = records::order_input.units[stage].motor;
    if (motor.list_price > 0) write(1, motor.code_number);
  }
  // Closing flushes the stream, so the test below also notices a failure of the last write.
  file.close();
  platform::make_folder("C:\\NRVPrices");
  if (file) platform::copy_file(draft, "C:\\NRVPrices\\Price.txt");
  platform::delete_file(draft);
}

}  // namespace order
