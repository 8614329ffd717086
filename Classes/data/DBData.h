// Records of the design database: read-only, owned by DataManager, found by number.
//
// A record class names its columns once:
//
//   #define TIP_COLUMNS(COLUMN, GROUP) COLUMN(Int, "iconNo", getIconNo) COLUMN(Text, "text_%s", getText)
//   class TipData : public DBData { DATA_RECORD(TIP_COLUMNS) };
//
// DATA_RECORD makes the members, their getters and the code that reads them. "%s" stands for the code of the
// current language, such as "us". GROUP(Int, 4, "cost1", cost) reads the columns cost1 to cost4 into cost[0]
// to cost[3].
#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "core/Sqlite.h"

class DBData {
 public:
  static constexpr const char* kKey = "no";  // the column with the record's number
  virtual ~DBData() = default;
  int getNo() const { return no_; }

 protected:
  int no_ = 0;
};

// The current row of a query, and the next column to read.
struct DataRow {
  const SqlQuery& query;
  int column = 0;
};

namespace DataColumn {
struct Int {
  using Type = int;
  static void read(DataRow& row, Type& value) { value = row.query.integer(row.column++); }
};
struct Big {
  using Type = int64_t;
  static void read(DataRow& row, Type& value) { value = row.query.number(row.column++); }
};
struct Flag {
  using Type = bool;
  static void read(DataRow& row, Type& value) { value = row.query.integer(row.column++) > 0; }
};
struct Text {
  using Type = std::string;
  static void read(DataRow& row, Type& value) { value = row.query.text(row.column++); }
};
}  // namespace DataColumn

#define DATA_VALUE(Kind, column, getter) DataColumn::Kind::Type getter##_{};
#define DATA_GETTER(Kind, column, getter) \
  const DataColumn::Kind::Type& getter() const { return getter##_; }
#define DATA_READ(Kind, column, getter) DataColumn::Kind::read(row, getter##_);
#define DATA_NAME(Kind, column, getter) names += ", " column;

#define GROUP_NONE(Kind, count, first, field)
#define GROUP_FIELD(Kind, count, first, field) std::array<DataColumn::Kind::Type, count> field{};
#define GROUP_READ(Kind, count, first, field) \
  for (auto& value : field) DataColumn::Kind::read(row, value);
#define GROUP_NAMES(Kind, count, first, field) \
  for (int i = 0; i < count; ++i) names += ", " + columnOfGroup(first, i);

#define DATA_RECORD(COLUMNS)         \
 public:                             \
  COLUMNS(DATA_GETTER, GROUP_FIELD)  \
  static std::string columnNames() { \
    std::string names;               \
    COLUMNS(DATA_NAME, GROUP_NAMES)  \
    return names;                    \
  }                                  \
  void read(DataRow row) {           \
    DataColumn::Int::read(row, no_); \
    COLUMNS(DATA_READ, GROUP_READ)   \
  }                                  \
                                     \
 private:                            \
  COLUMNS(DATA_VALUE, GROUP_NONE)    \
                                     \
 public:

// "cost1" and 2 give "cost3".
inline std::string columnOfGroup(std::string first, int index) {
  for (char& sign : first) {
    if (sign >= '0' && sign <= '9') sign = static_cast<char>(sign + index);
  }
  return first;
}

template <size_t N>
int wordIndex(const std::string& word, const char* const (&names)[N], int missing = -1) {
  for (size_t i = 0; i < N; ++i) {
    if (word == names[i]) return static_cast<int>(i);
  }
  return missing;
}
