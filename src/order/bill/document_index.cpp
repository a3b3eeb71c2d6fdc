#include "order/bill/document_index.h"

#include <algorithm>

#include "platform/channels.h"
#include "platform/files.h"

namespace order {

namespace {

constexpr std::string_view document_file = "indoc.dat";
constexpr Int channel = 37, record_length = 100;

struct DocumentRecord {
  Int item = 0;
  Int sort_key = 0;
  Int kind = 0;
  Int last_record = 0;   // header only
  Text<20> code_number;  // header: version of the price list
};

const auto& version = records::order_input.options.price_list_version;

/// Empty when the file is missing, cut off, or made from another catalogue, or when a document found no room in it.
std::vector<DocumentRecord> read_documents() {
  std::vector<DocumentRecord> documents;
  if (platform::open_record_channel(channel, document_file, platform::Opening::read_only, record_length) != 0)
    return {};
  DocumentRecord header, document;
  bool whole = platform::read_record(channel, 1, header) == 0 && header.code_number.view() == version.view();
  for (Int number = 2; whole && number <= header.last_record; ++number) {
    whole = platform::read_record(channel, number, document) == 0 && document.item != 0;
    documents.push_back(document);
  }
  platform::close_channel(channel);
  return whole ? documents : std::vector<DocumentRecord>();
}

std::vector<DocumentRecord> collect_documents(ItemDatabase& items) {
  std::vector<DocumentRecord> documents;
  for (const IndexRecord& entry : items.index()) {
    const auto holds = [key = entry.key.view()](std::string_view text) { return key.find(text) != key.npos; };
    if (!holds("-G2") && !holds("-GX")) continue;
    if (const auto item = items.read(entry.number)) {
      const Int kind = holds("-GX84") ? item_kind::unlisted_document : item->kind;
      documents.push_back({entry.number, item->sort_key, kind, 0, item->code_number});
    }
  }
  return documents;
}

/// The header comes last: without it the file counts as missing. On a full disk it may find room where a document found
/// none. An order needs no file that can't be written.
void write_documents(std::span<const DocumentRecord> documents) {
  if (platform::open_record_channel(channel, document_file, platform::Opening::any, record_length) != 0) return;
  Int number = 1;
  platform::write_record(channel, number, DocumentRecord());
  for (const DocumentRecord& document : documents) platform::write_record(channel, ++number, document);
  platform::write_record(channel, 1, DocumentRecord{.last_record = number, .code_number = version});
  if (platform::close_channel(channel) != 0) platform::delete_file(document_file);
}

/// Documents of one key keep the order of the file.
void sort_documents(std::span<DocumentRecord> documents) {
  std::ranges::stable_sort(documents, {}, &DocumentRecord::sort_key);
}
constexpr auto QH1731 = sort_documents;

}  // namespace

std::vector<std::string> select_documents(std::string_view family, ItemDatabase& items) {
  auto documents = read_documents();
  if (documents.empty()) {
    documents = collect_documents(items);
    write_documents(documents);
  }
  sort_documents(documents);
  std::vector<std::string> codes;
  for (const DocumentRecord& document : documents) {
    if (document.kind != item_kind::document || !document.code_number.view().starts_with(family.substr(0, 3))) continue;
    codes.push_back(document.code_number.str());
  }
  return codes;
}

}  // namespace order
