// Tables as text: one row a line, tabs between the cells, the first row names the columns. "\n" in a cell is
// a line break, a line that begins with "#" a remark.
#pragma once

#include <filesystem>
#include <string>
#include <vector>

struct TsvTable {
  struct Row {
    int line = 0;
    std::vector<std::string> cells;  // as many as there are columns
  };

  std::string file;
  std::vector<std::string> columns;
  std::vector<Row> rows;

  int column(const std::string& name) const;  // -1 when there is none
  // The cell of that column; empty when the table has no such column.
  const std::string& cell(const Row& row, const std::string& name) const;
  std::string where(const Row& row) const { return file + ":" + std::to_string(row.line); }
};

// Says on stderr what is wrong in which line.
bool readTsv(const std::filesystem::path& path, TsvTable& table);
