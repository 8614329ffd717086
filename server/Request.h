// What a request family is written with. See README.md for an example.
#pragma once

#include <json/value.h>

#include <cstdint>
#include <initializer_list>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "Content.h"
#include "Database.h"

// Who may ask. The fields that this needs are checked without being listed.
enum class Caller {
  Anyone,
  Account,          // "account_id" of an open account
  LoggedInAccount,  // the same, and `IN_USE_HERE`: for what cannot be undone
  User,             // "user_id" of a player
  Player,           // the same, with the "user_key" of the player's latest game login; else the answer is 99
};

// In a statement that reads from `accounts`: it was opened on the caller's device, or the caller comes from
// its latest address.
#define OPENED_HERE                                                                   \
  " (EXISTS (SELECT 1 FROM openings WHERE openings.account_id = accounts.account_id " \
  "AND device = :device_id AND device <> '' AND time > :now - 24 * 60 * 60) "         \
  "OR login_time > :now - 24 * 60 * 60 AND login_from = :address) "
// The same, or the caller plays on it: the network may change in between. An older game tells neither key nor
// device.
#define IN_USE_HERE                                                                 \
  " (EXISTS (SELECT 1 FROM players WHERE players.account_id = accounts.account_id " \
  "AND user_key = :user_key AND user_key <> '') OR" OPENED_HERE ") "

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

// The result code of an answer, and whether what the request wrote is kept.
struct Outcome {
  Outcome(int code) : result(code) {}
  int result;
  bool keep = true;
};
inline Outcome refuse(int result) {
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
  const bool trustsAnyId = false;  // also without the platform's proof

  // What statements find by name: the declared fields, each of its kind (left out ones are "" and 0), "now"
  // in seconds since 1970, "address" (the caller's in the network) and "home" (this server's own). Add what
  // they need.
  Json::Value in{Json::objectValue};
  // The player "user_id" asks, as "user_key" has proved.
  bool isPlayers = false;
  // "result" and "key" are added to it; numbers go out as text.
  Json::Value answer{Json::objectValue};

  std::string text(const char* name) const;
  int64_t number(const char* name) const;

  Json::Value rows(const char* sql) { return db.rows(sql, in); }
  Json::Value row(const char* sql) { return db.row(sql, in); }
  bool has(const char* sql) { return db.has(sql, in); }
  int change(const char* sql) { return db.change(sql, in); }
  // The same with values of the caller's own; besides them the statement knows "user_id", "now" and "home".
  Json::Value rows(const char* sql, Values values) { return db.rows(sql, with(values)); }
  Json::Value row(const char* sql, Values values) { return db.row(sql, with(values)); }
  bool has(const char* sql, Values values) { return db.has(sql, with(values)); }
  int change(const char* sql, Values values) { return db.change(sql, with(values)); }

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
  // Whether the same request with the same "key" gets its first answer again, and is not done a second time.
  // It needs the player's "user_key". Unless set, only requests of Caller::Player are so. Those that change
  // nothing and have long answers say false: then their answers are not kept.
  std::optional<bool> isOnce = {};
};

// Looks at caller and fields, then lets the request answer, all in one transaction. The answer is complete.
Json::Value answerRequest(const Request& request, const Json::Value& sent, Call& call);

// Notes that the player uses the session's key: the account stays logged in at the caller's present address,
// and can no longer be entered without the key. Requests of Caller::Player do this by themselves.
void noteSession(Call& call);

// Reads any kind of JSON value as text or number.
std::string textOf(const Json::Value& value);
int64_t numberOf(const Json::Value& value);

std::string randomText();

// How many characters a text has, or -1 when it is not well-formed UTF-8.
int countCharacters(std::string_view text);
