// What every request family needs. server/README.md has an example.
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

// Who may send a request. Request::fields need not list the fields that are named here.
enum class Caller {
  Anyone,
  Account,  // whoever sends the "account_id" of an open account; only the owner knows this id
  User,     // whoever sends the "user_id" of a player with an open account; other players know this id, too
  Player,   // a User who also sends the "user_key" of the player's latest game login
};

struct Field {
  const char* name;
  enum Kind { Text, Number, List, Texts } kind;
  int64_t least, most;  // limits of a number's value, a text's bytes or a list's entries
  bool needed = true;
};
constexpr Field text(const char* name, int64_t most = 256, int64_t least = 0) {
  return {name, Field::Text, least, most};
}
constexpr Field number(const char* name, int64_t least = INT64_MIN, int64_t most = INT64_MAX) {
  return {name, Field::Number, least, most};
}
constexpr int64_t kLongestText = 4096;  // in bytes; for messages, posts and the like
// A list of objects. Their members are unchecked: read them with numberOf and textOf.
constexpr Field list(const char* name, int64_t most) { return {name, Field::List, 0, most}; }
constexpr Field texts(const char* name, int64_t most) { return {name, Field::Texts, 0, most}; }
// Makes a text or a number optional.
constexpr Field maybe(Field field) {
  field.needed = false;
  return field;
}

// The result codes that most requests have.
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

// Values for a statement. For example, {{"price", 5}} makes ":price" 5.
using Values = std::initializer_list<std::pair<const char*, Json::Value>>;

// A request that is being answered.
struct Call {
  Database& db;  // the players and the design data
  const Content& content;
  const std::string& storeKey;
  const bool trustsAnyId = false;  // accepts platform ids without the platform's proof

  // The values that statements use by name: the declared fields ("" or 0 when left out), "now" in seconds
  // since 1970 and "home" (this server's address). Requests may add others.
  Json::Value in{Json::objectValue};
  // answerRequest adds "result" and "key".
  Json::Value answer{Json::objectValue};

  std::string text(const char* name) const;
  int64_t number(const char* name) const;

  // The functions of Database. Their statements can use `in` as well as `values`.
  Json::Value rows(const char* sql, Values values = {}) { return db.rows(sql, with(values)); }
  Json::Value row(const char* sql, Values values = {}) { return db.row(sql, with(values)); }
  bool has(const char* sql, Values values = {}) { return db.has(sql, with(values)); }
  int change(const char* sql, Values values = {}) { return db.change(sql, with(values)); }
  // The number in the first row's only column; 0 without a row.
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
  // Whether a request that a player repeats with the same "key" gets the stored answer, if there is one.
  // False for requests with long answers, if carrying them out twice does no harm.
  bool isOnce = true;
};

// Checks the caller and the fields, then answers the request, all in one transaction.
Json::Value answerRequest(const Request& request, const Json::Value& sent, Call& call);

// Refuses a request without a valid session. After an update of the content, no player has a session.
Outcome refuseSession(Call& call);

// Reads a JSON value of any kind as a text or a number. Returns "" or 0 for null, lists and objects.
std::string textOf(const Json::Value& value);
int64_t numberOf(const Json::Value& value);

std::string randomText();
