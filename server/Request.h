// What a request family is written with. See README.md for an example.
#pragma once

#include <json/value.h>

#include <cstdint>
#include <initializer_list>
#include <string>
#include <utility>
#include <vector>

#include "Classes/core/Contract.h"
#include "Content.h"
#include "Database.h"

// Who may ask. The fields that this needs are checked without being listed.
enum class Caller {
  Anyone,
  Account,  // "account_id" of an open account. Only its owner's devices know that id.
  User,     // "user_id" of a player. Everybody may know that number.
  Player,   // the same, with the "user_key" of the player's latest game login; else the answer is 99
};

struct Field {
  const char* name;
  // A number may also come as decimal text, and a text as a number.
  enum Kind { Text, Number, List, Texts } kind;
  int64_t least, most;  // value of a number, length of a text in bytes, entries of a list
  bool needed = true;
};
constexpr Field text(const char* name, int64_t most = 256, int64_t least = 0) {
  return {name, Field::Text, least, most};
}
constexpr Field number(const char* name, int64_t least = INT64_MIN, int64_t most = INT64_MAX) {
  return {name, Field::Number, least, most};
}
constexpr int64_t kLongestText = 4096;  // bytes that a player may write; what is too much of it is cut off
// A list of objects. What they hold is unchecked: read it with numberOf and textOf.
constexpr Field list(const char* name, int64_t most) { return {name, Field::List, 0, most}; }
constexpr Field texts(const char* name, int64_t most) { return {name, Field::Texts, 0, most}; }
// May be left out.
constexpr Field maybe(Field field) {
  field.needed = false;
  return field;
}

// The result codes that most requests have. Others stand with their request.
enum { Refused = 0, Ok = Result::Ok, LoginNoLongerValid = Result::LoggedOut };

// The result code of an answer, and whether what the request wrote is kept.
struct Outcome {
  Outcome(int code) : result(code) {}
  int result;
  bool keep = true;
};
inline Outcome refuse(int result = Refused) {
  Outcome outcome(result);
  outcome.keep = false;
  return outcome;
}

// {{"price", 5}, {"item_no", item}}
using Values = std::initializer_list<std::pair<const char*, Json::Value>>;

// One request on its way to its answer.
struct Call {
  Database& db;  // players, and beside them what things cost and give
  const Content& content;
  const std::string& storeKey;
  const bool trustsAnyId = false;  // of a platform, also without the platform's proof

  // What statements find by name: the declared fields, each of its kind (left out ones are "" and 0), "now"
  // in seconds since 1970 and "home" (this server's address). Add what they need.
  Json::Value in{Json::objectValue};
  // "result" and "key" are added to it; numbers go out as text.
  Json::Value answer{Json::objectValue};

  std::string text(const char* name) const;
  int64_t number(const char* name) const;

  // Database.h tells what these do. A statement finds the values that are given here, too.
  Json::Value rows(const char* sql, Values values = {}) { return db.rows(sql, with(values)); }
  Json::Value row(const char* sql, Values values = {}) { return db.row(sql, with(values)); }
  bool has(const char* sql, Values values = {}) { return db.has(sql, with(values)); }
  int change(const char* sql, Values values = {}) { return db.change(sql, with(values)); }
  // The number in the first row's only column; 0 when there is none.
  int64_t count(const char* sql, Values values = {});

  // Adds all members of a row to the answer.
  void give(const Json::Value& row);
  // An operator's setting, "" when unset.
  std::string setting(const char* name);

 private:
  Json::Value with(Values values) const;
};

struct Request {
  const char* endpoint;
  Caller caller;
  std::vector<Field> fields;
  Outcome (*answer)(Call&);
  // Whether a player's request that comes again under the same "key" gets its first answer again, and is not
  // done a second time. Requests with long answers that change little say false: then no answer is kept.
  bool isOnce = true;
};

// Looks at caller and fields, then lets the request answer, all in one transaction. The answer is complete.
Json::Value answerRequest(const Request& request, const Json::Value& sent, Call& call);

// Reads any kind of JSON value as text or number.
std::string textOf(const Json::Value& value);
int64_t numberOf(const Json::Value& value);

std::string randomText();
