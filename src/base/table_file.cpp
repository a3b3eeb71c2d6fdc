/*
 * Turns text into rows of cells and reads numbers from them on demand. parse_table cuts the text
 * at line feeds, split makes cells of each line, and the rows share the table's one error string.
 * report writes to that string only while it is empty, so the first complaint stays, whether it
 * comes from splitting or from a later call of real or integer.
 */
#include "base/table_file.h"

#include "base/field_reader.h"
#include "base/trim.h"
#include "base/whole_file.h"

namespace base {
namespace {

// The carriage return is among them so that a line ending in CR LF, which is cut at the LF, leaves
// none in its last cell.
constexpr std::string_view blanks = " \t\r";

/// Splits a line into cells; false when a quoted text has no end.
bool split(std::string_view line, std::vector<std::string>& cells) {
  cells.clear();
  std::vector<std::string> columns;  // between bars
  std::string column;
  std::string cell;
  bool open = false;  // a cell has begun, be it an empty text
  const auto end_cell = [&] {
    if (open) cells.push_back(std::move(cell));
    cell.clear();
    open = false;
  };
  for (std::size_t at = 0; at < line.size(); ++at) {
    const char c = line[at];
    if (c == '#') break;
    // A quoted text joins the cell without ending it: x="a b" becomes the one cell x=a b, which
    // field can look up. As `at` jumps to the closing quote, a # or | in between has no effect.
    if (c == '"') {
      const auto end = line.find('"', at + 1);
      if (end == std::string_view::npos) return false;
      cell += line.substr(at + 1, end - at - 1);
      column += line.substr(at + 1, end - at - 1);
      open = true;
      at = end;
    } else if (c == '|') {
      columns.emplace_back(trimmed(column, blanks));
      column.clear();
    } else {
      column += c;
      if (blanks.find(c) != std::string_view::npos) {
        end_cell();
      } else {
        cell += c;
        open = true;
      }
    }
  }
  end_cell();
  // One bar outside quotes is enough to replace the cells made at blanks: k | a b | gives "k", "a
  // b" and an empty last one.
  if (!columns.empty()) {
    columns.emplace_back(trimmed(column, blanks));
    cells = std::move(columns);
  }
  return true;
}

void report(std::string& error, int line, const std::string& what) {
  if (error.empty()) error = "line " + std::to_string(line) + ": " + what;
}

}  // namespace

std::string_view TableRow::text(int column) const {
  return column >= 1 && column <= columns() ? std::string_view(cells_[std::size_t(column)]) : std::string_view();
}

double TableRow::real(int column) const {
  const auto cell = text(column);
  // An empty or missing column doesn't reach read_fixed_field but is reported like an unreadable
  // one.
  const auto value = cell.empty() ? std::nullopt : read_fixed_field<Double>(cell);
  if (!value) report(*error_, line_, "column " + std::to_string(column) + " holds no number: " + std::string(cell));
  return value.value_or(0);
}

int TableRow::integer(int column) const {
  const auto cell = text(column);
  const auto value = cell.empty() ? std::nullopt : read_fixed_field<Int>(cell);
  if (!value)
    report(*error_, line_, "column " + std::to_string(column) + " holds no whole number: " + std::string(cell));
  return value.value_or(0);
}

std::string_view TableRow::field(std::string_view name, std::string_view otherwise) const {
  for (const std::string_view cell : cells_) {
    // The size is compared first so that the index of the "=" stays inside the cell.
    if (cell.size() > name.size() && cell.starts_with(name) && cell[name.size()] == '=') {
      return cell.substr(name.size() + 1);
    }
  }
  return otherwise;
}

Table parse_table(std::string_view text) {
  Table table;
  std::vector<std::string> cells;
  int line = 0;
  while (!text.empty()) {
    const auto end = std::min(text.find('\n'), text.size());
    ++line;
    if (!split(text.substr(0, end), cells)) report(*table.first_error, line, "a quoted text has no end");
    // Blank lines and mere comments give no row, as kind() needs a first cell, but they are
    // counted, so line numbers fit the file.
    if (!cells.empty()) table.rows.emplace_back(line, cells, table.first_error);
    text.remove_prefix(std::min(end + 1, text.size()));
  }
  return table;
}

Table read_table(const std::string& path) {
  // An empty file counts as unreadable, while parse_table takes an empty text without an error.
  if (const auto text = read_whole_file(path); text && !text->empty()) return parse_table(*text);
  Table table;
  *table.first_error = "can't be read";
  return table;
}

}  // namespace base
