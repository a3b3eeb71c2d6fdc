/*
 * Reads a list file into one row per compressor, with the type code and sizes of each column. A
 * COMPRESSOR line opens a row, and the lines behind it fill that row's columns until the next one.
 * Rows read before an error stay in `rows`, so the status has to be looked at before they are
 * used.
 */
#include "unit/equipment/oil_cooler_sizes.h"

#include <algorithm>

#include "base/text.h"
#include "base/word_scanner.h"
#include "platform/channels.h"
#include "records/poller_state.h"

namespace unit {

namespace {

constexpr Int list_channel = 52, line_width = 110;
// read_lines() takes the first of these that occurs anywhere in the word, so the three-digit
// numbers stand before the two-digit ones.
constexpr std::string_view compressors[] = {"110", "128", "163", "202", "120", "151", "81", "83", "85", "87", "89"};

struct FileKind {
  std::string_view name;
  std::string_view columns[3];
};
constexpr FileKind kinds[] = {
    {"econames.vs2", {"OPEN", "CLOSED-R717", "CLOSED-REST"}},
    {"roilcool.vs2", {"NAME"}},
    {"boilcool.vs2", {"R717", "REST"}},
};

enum ReadStatus : Status { wrong_kind = 1, not_readable = 2, unknown_compressor = 3 };
constexpr std::string_view explanations[] = {"QH1112 input error !       ",
                                             "open or I/O error in file: ", "decode error in data file: "};

std::vector<Text<11>> words_of(const std::string& line) {
  std::vector<Text<11>> words;
  const Text<line_width> text = base::upper_case(line);
  // Ten words are the column's name, its type code and eight sizes, which is just what
  // SizeRow::Column can hold; the tenth goes to sizes[7].
  for (Int position = 0; words.size() < 10;) {
    Text<11> word;
    base::find_word(1, text, position, word);
    if (word.blank()) break;
    words.push_back(word);
  }
  return words;
}

Status read_lines(const FileKind& kind, std::vector<SizeRow>& rows) {
  std::string line;
  for (;;) {
    const Status status = platform::read_line(list_channel, line, line_width);
    if (status == platform::end_of_file) return 0;
    if (status != 0) return not_readable;
    if (line.starts_with('*')) continue;
    const auto words = words_of(line);
    if (words.size() < 2) continue;
    if (words[0] == "COMPRESSOR") {
      const auto named = std::ranges::find_if(
          compressors, [&words](std::string_view key) { return words[1].view().find(key) != std::string_view::npos; });
      if (named == std::end(compressors)) return unknown_compressor;
      rows.push_back({*named, {}});
      continue;
    }
    const auto column = std::ranges::find(kind.columns, words[0].view());
    // Lines with an unknown first word, or before the first COMPRESSOR line, are passed over,
    // while an unknown compressor ends the reading.
    if (column == std::end(kind.columns) || rows.empty()) continue;
    auto& cells = rows.back().column[column - kind.columns];
    cells = {.type_code = words[1].characters(1, 4), .sizes = {}};
    for (std::size_t i = 2; i < words.size(); ++i) cells.sizes[i - 2] = words[i].characters(1, 6);
  }
}

}  // namespace

void read_oil_cooler_sizes(SizeFile file, std::vector<SizeRow>& rows, std::string& message, Status& status) {
  rows.clear();
  message.clear();
  const Int number = Int(file);
  std::string name = records::poller_state.data_path.str();
  if (number < 1 || number > 3) {
    status = wrong_kind;
  } else {
    const FileKind& kind = kinds[number - 1];
    name += kind.name;
    // Holds if the file can't be opened; otherwise read_lines() replaces it.
    status = not_readable;
    if (platform::open_channel(list_channel, name, platform::Opening::read_only) == 0) status = read_lines(kind, rows);
    platform::close_channel(list_channel);
  }
  if (status != 0) message = std::string(explanations[status - 1]) + name;
}

}  // namespace unit
