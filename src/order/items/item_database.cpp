/*
 * Finds catalogue items by code in two steps: the index, held in memory, gives a record number,
 * and the item is read from its file at that place. The constructor fills the index and refuses
 * the order when it can't, which leaves the index empty, so that later searches by code find
 * nothing. The offers for a unit come from composing candidate codes and looking each one up.
 */
#include "order/items/item_database.h"

#include <algorithm>
#include <cstring>

#include "order/input/reasons.h"
#include "order/items/option_codes.h"
#include "platform/files.h"
#include "platform/paths.h"

namespace order {

namespace {

auto find_key(std::span<const IndexRecord> index, std::string_view code) {
  const Text<20> key(code);
  return std::ranges::find_if(
      index, [&](const IndexRecord& record) { return std::memcmp(record.key.bytes, key.bytes, sizeof key) == 0; });
}

}  // namespace

ItemDatabase::ItemDatabase() : items_(platform::host_path(catalogue_path(item_file)), std::ios::binary) {
  const std::string path = catalogue_path(index_file);
  std::ifstream file(platform::host_path(path), std::ios::binary);
  IndexRecord header;
  file.read(reinterpret_cast<char*>(&header), sizeof header);
  const Int count = header.number;
  // The count includes the header itself, so 1 stands for an index without entries. A count that
  // the file has no room for is rejected before memory is taken for it.
  if (!file || !items_ || count < 1 || count > platform::file_size(path) / Int(sizeof header)) {
    refuse(1861, {Reason::data_error});
    return;
  }
  records::order_input.options.price_list_version = header.key;
  index_.resize(std::size_t(count - 1));
  file.read(reinterpret_cast<char*>(index_.data()), std::streamsize(index_.size() * sizeof header));
}

bool ItemDatabase::holds(std::string_view code) const {
  return find_key(index(), code) != index().end();
}

std::optional<records::OrderItem> ItemDatabase::read(Int record) {
  records::OrderItem item;
  // A read past the end leaves the stream in a failed state, in which the next seek would fail
  // too.
  items_.clear();
  // Record 3 starts at byte (3 - 1) * 7000 = 14000.
  items_.seekg((std::streamoff(record) - 1) * item_record_length);
  if (!items_.read(reinterpret_cast<char*>(&item), sizeof item)) return std::nullopt;
  return item;
}

std::optional<records::OrderItem> ItemDatabase::find(std::string_view code) {
  const auto entry = find_key(index(), code);
  if (entry == index().end()) return std::nullopt;
  auto item = read(entry->number);
  return item && item->code_number.view() == code ? item : std::nullopt;
}

std::vector<records::OrderItem> ItemDatabase::approvals(const OrderedUnit& unit) {
  const auto codes = list_approval_codes();
  std::vector<records::OrderItem> offered;
  for (const auto& code : codes) {
    const auto item = find(unit.code(code));
    // The first approval stays on offer at a price of 0; the others need a price.
    if (item && (item->list_price != 0 || code == codes.front())) offered.push_back(*item);
  }
  return offered;
}

std::vector<std::string> ItemDatabase::accessories(const OrderedUnit& unit) {
  std::vector<std::string> offered;
  for (const auto& option : list_option_codes(unit).b) {
    const std::string key = accessory_key(unit.family, unit.size, unit.compressor.has_converter(), option);
    if (const auto item = find(key); item && item->list_price != 0) offered.push_back(key);
  }
  return offered;
}

std::vector<std::string> list_approval_codes() {
  std::vector<std::string> codes;
  for (Int number = 1; number <= 15; ++number) codes.push_back(option_code('G', number));
  return codes;
}

}  // namespace order
