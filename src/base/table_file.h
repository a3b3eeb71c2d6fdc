#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "base/types.h"

// The readable tables of product data: one row a line, first the kind of row, then its columns, separated by blanks.
// A text with blanks stands in double quotes. A line that holds "|" is separated by these instead, and its texts need
// no quotes. "#" begins a comment.

namespace base {

class TableRow {
 public:
  TableRow(int line, std::vector<std::string> cells, std::shared_ptr<std::string> error)
      : line_(line), cells_(std::move(cells)), error_(std::move(error)) {}

  int line() const { return line_; }
  /// The first cell: which table the row belongs to.
  const std::string& kind() const { return cells_.front(); }
  /// Number of columns behind the kind.
  int columns() const { return int(cells_.size()) - 1; }

  /// Column `column`, counted from 1 behind the kind. A missing column is empty.
  std::string_view text(int column) const;
  /// The column as a number. When it holds none the answer is 0, and the table's error says so.
  double real(int column) const;
  int integer(int column) const;
  /// What stands behind "name=" in a cell of that form; `otherwise` when the row has none.
  std::string_view field(std::string_view name, std::string_view otherwise = {}) const;

 private:
  int line_;
  std::vector<std::string> cells_;
  std::shared_ptr<std::string> error_;
};

struct Table {
  std::vector<TableRow> rows;
  /// The first thing that is wrong, with its line; empty when all is well. Look at it after the columns have been read.
  const std::string& error() const { return *first_error; }

  std::shared_ptr<std::string> first_error = std::make_shared<std::string>();
};

/// The table in the file at `path`. A file that can't be read has no rows and an error.
Table read_table(const std::string& path);

/// The table that `text` holds.
Table parse_table(std::string_view text);

}  // namespace base
