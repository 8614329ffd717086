// Lets SQL statements ask for kinds of objects: "WHERE is_cook_table(type)".
#pragma once

#include <sqlite3.h>

#include "ObjectKinds.h"

template <bool is(int)>
void addKindFunction(sqlite3* database, const char* name) {
  sqlite3_create_function(
      database, name, 1, SQLITE_UTF8 | SQLITE_DETERMINISTIC | SQLITE_INNOCUOUS, nullptr,
      [](sqlite3_context* context, int, sqlite3_value** type) {
        sqlite3_result_int(context, is(sqlite3_value_int(type[0])));
      },
      nullptr, nullptr);
}

inline void addKindFunctions(sqlite3* database) {
  addKindFunction<isField>(database, "is_field");
  addKindFunction<isCookTable>(database, "is_cook_table");
  addKindFunction<isKeepTable>(database, "is_keep_table");
}
