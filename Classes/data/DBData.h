// Records of the design database: read-only, owned by DataManager, found by number.
//
// A record names its columns once, in the order of the database:
//
//   TIP_COLUMNS: COLUMN(Int, "iconNo", getIconNo) COLUMN(Text, "text_%s", getText)
//   class TipData : public DBData { DATA_RECORD(TIP_COLUMNS) };
//
// which gives it the getters, their values and the way they are read. "%s" stands for the current language.
#pragma once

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

// Reads the columns of a row one after the other.
struct DataRow {
  const SqlQuery& query;
  int column = 0;
};

// Kinds of columns.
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
#define DATA_NAME(Kind, column, getter) ", " column

#define DATA_RECORD(COLUMNS)                                         \
 public:                                                             \
  COLUMNS(DATA_GETTER)                                               \
  static const char* columnNames() { return "" COLUMNS(DATA_NAME); } \
  void read(DataRow row) {                                           \
    DataColumn::Int::read(row, no_);                                 \
    COLUMNS(DATA_READ)                                               \
  }                                                                  \
                                                                     \
 private:                                                            \
  COLUMNS(DATA_VALUE)                                                \
                                                                     \
 public:

// The place of a word in a list of names, compared to the letter; `missing` when it is none of them.
template <size_t N>
int wordIndex(const std::string& word, const char* const (&names)[N], int missing = -1) {
  for (size_t i = 0; i < N; ++i) {
    if (word == names[i]) return static_cast<int>(i);
  }
  return missing;
}
