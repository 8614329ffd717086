#include "Tsv.h"

#include <algorithm>
#include <cstdio>
#include <fstream>

namespace {

std::vector<std::string> splitCells(const std::string& line) {
  std::vector<std::string> cells(1);
  for (size_t i = 0; i < line.size(); i++) {
    if (line[i] == '\t') {
      cells.emplace_back();
    } else if (line[i] == '\\' && i + 1 < line.size() && line[i + 1] == 'n') {
      cells.back() += '\n';
      i++;
    } else {
      cells.back() += line[i];
    }
  }
  return cells;
}

}  // namespace

int TsvTable::column(const std::string& name) const {
  auto found = std::find(columns.begin(), columns.end(), name);
  return found == columns.end() ? -1 : static_cast<int>(found - columns.begin());
}

const std::string& TsvTable::cell(const Row& row, const std::string& name) const {
  static const std::string empty;
  int index = column(name);
  return index < 0 ? empty : row.cells[index];
}

bool readTsv(const std::filesystem::path& path, TsvTable& table) {
  std::ifstream stream(path, std::ios::binary);
  table = {};
  table.file = path.filename().string();
  std::string line;
  for (int number = 1; std::getline(stream, line); number++) {
    if (!line.empty() && line.back() == '\r') line.pop_back();
    if (line.empty() || line[0] == '#') continue;
    std::vector<std::string> cells = splitCells(line);
    if (table.columns.empty()) {
      table.columns = std::move(cells);
      continue;
    }
    if (cells.size() > table.columns.size()) {
      std::fprintf(stderr, "%s:%d: %zu cells for %zu columns\n", table.file.c_str(), number, cells.size(),
                   table.columns.size());
      return false;
    }
    cells.resize(table.columns.size());
    table.rows.push_back({number, std::move(cells)});
  }
  if (!table.columns.empty()) return true;
  std::fprintf(stderr, "%s: missing or empty\n", path.c_str());
  return false;
}
