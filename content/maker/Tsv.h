// Tables as text: a line for each row, tabs between the cells, column names in the first row. In a cell "\n"
// is a line break; a line that begins with "#" is a comment.
#pragma once

#include <filesystem>
#include <string>
#include <vector>

struct TsvTable {
  struct Row {
    int line = 0;
    std::vector<std::string> cells;  // as many cells as the table has columns
  };

  std::string file;
  std::vector<std::string> columns;
  std::vector<Row> rows;

  int column(const std::string& name) const;  // -1 when there is none
  // Empty when there is no such column.
  const std::string& cell(const Row& row, const std::string& name) const;
  std::string where(const Row& row) const { return file + ":" + std::to_string(row.line); }
};

// Returns false and reports on stderr when the file is missing or empty, or a row has too many cells.
bool readTsv(const std::filesystem::path& path, TsvTable& table);
