#pragma once
#include <fstream>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "order/items/item_files.h"
#include "order/items/ordered_unit.h"

namespace order {

/// The catalogue of all that can be ordered, open for one order.
class ItemDatabase {
 public:
  /// Reads the index and takes its version into the order. Missing or cut-off files refuse the order, and hold nothing.
  ItemDatabase();

  /// The index without its header.
  std::span<const IndexRecord> index() const { return index_; }
  bool holds(std::string_view code) const;
  /// Nothing when the record can't be read.
  std::optional<records::OrderItem> read(Int record);
  /// Nothing when the index lacks the code, or its record is that of another.
  std::optional<records::OrderItem> find(std::string_view code);
  std::optional<records::OrderItem> QH1861(std::string_view code) { return find(code); }

  /// The approvals that are offered for the unit; the first one is free.
  std::vector<records::OrderItem> approvals(const OrderedUnit& unit);
  /// The code numbers of the unit's accessories, by the rows of a job's grid.
  std::vector<std::string> accessories(const OrderedUnit& unit);

 private:
  std::ifstream items_;
  std::vector<IndexRecord> index_;
};

/// "G001" to "G015".
std::vector<std::string> list_approval_codes();
constexpr auto QH0138 = list_approval_codes;

}  // namespace order
