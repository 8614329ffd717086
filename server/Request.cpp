#include "Request.h"

#include <glib.h>

#include <algorithm>
#include <charconv>
#include <random>

#include "Classes/core/Languages.h"
#include "Frame.h"
#include "requests/Shared.h"

namespace {

bool travelsAsNumber(const std::string& name) {
  static const char* const names[] = {"after_day",       "day_limit",    "fb_day_limit",
                                      "friend_limit",    "invite_limit", "myrank_flag",
                                      "remaining_count", "server_count", "use_language"};
  return std::find(std::begin(names), std::end(names), name) != std::end(names);
}

void numbersToText(Json::Value& value) {
  if (value.isObject()) {
    for (const std::string& name : value.getMemberNames()) {
      if (!travelsAsNumber(name)) numbersToText(value[name]);
    }
  } else if (value.isArray()) {
    for (Json::Value& element : value) numbersToText(element);
  } else if (value.isNumeric()) {
    value = textOf(value);
  }
}

bool takeList(const Field& field, const Json::Value& value, Json::Value& in) {
  if (!value.isArray() || value.size() > field.most) return false;
  in[field.name] = value;
  return std::all_of(value.begin(), value.end(), [&field](const Json::Value& entry) {
    return field.kind == Field::Texts ? entry.isString() : entry.isObject();
  });
}

// Copies a field into `in`. Returns false when its value does not fit the declaration.
bool take(const Field& field, const Json::Value& value, Json::Value& in) {
  if (field.kind == Field::List || field.kind == Field::Texts) return takeList(field, value, in);
  if (value.isNull() && !field.needed) {
    in[field.name] = field.kind == Field::Number ? Json::Value(0) : Json::Value("");
    return true;
  }
  if (!value.isString() && !value.isIntegral()) return false;
  const std::string text = textOf(value);
  int64_t measure = static_cast<int64_t>(text.size());
  if (field.kind == Field::Text) {
    if (!g_utf8_validate(text.data(), static_cast<gssize>(text.size()), nullptr)) return false;
    in[field.name] = text;
  } else {
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), measure);
    if (error != std::errc() || end != text.data() + text.size()) return false;
    in[field.name] = Json::Int64(measure);
  }
  return measure >= field.least && measure <= field.most;
}

struct CallerRule {
  std::vector<Field> fields;
  std::string known;  // a statement that finds a row when the caller may send the request
  int refusal;
};

const CallerRule& ruleOf(Caller caller) {
  static const std::string player = R"(
      SELECT 1 FROM players JOIN accounts USING (account_id)
      WHERE user_id = :user_id AND state = 0 AND with_reason = 0)";
  static const CallerRule rules[] = {
      {{}, "SELECT 1", Refused},
      {{text("account_id")},
       "SELECT 1 FROM accounts WHERE account_id = :account_id AND state = 0 AND with_reason = 0",
       Refused},
      {{number("user_id")}, player, Refused},
      {{number("user_id"), text("user_key")},
       player + " AND user_key = :user_key AND user_key <> ''",
       LoginNoLongerValid},
  };
  return rules[static_cast<int>(caller)];
}

bool takeAll(const std::vector<Field>& fields, const Json::Value& sent, Json::Value& in) {
  return std::all_of(fields.begin(), fields.end(),
                     [&](const Field& field) { return take(field, sent[field.name], in); });
}

Outcome answerOnce(const Request& request, const std::string& key, const Json::Value& sent, Call& call) {
  const Json::Value player = call.in["user_id"];
  const Values asked = {{"player", player}, {"endpoint", request.endpoint}, {"key", key}};
  const Json::Value given = call.row(
      "SELECT answer FROM answers WHERE user_id = :player AND endpoint = :endpoint AND key = :key", asked);
  if (!given.isNull()) {
    call.answer = readJson(textOf(given["answer"]));
    return static_cast<int>(numberOf(call.answer["result"]));
  }
  if (!takeAll(request.fields, sent, call.in)) return refuse();
  const int before = call.db.changes();
  call.db.rows("SAVEPOINT asked");
  const Outcome outcome = request.answer(call);
  if (!outcome.keep) call.db.rows("ROLLBACK TO asked");
  if (outcome.keep && call.db.changes() == before) return outcome;
  call.answer["result"] = outcome.result;
  call.change("DELETE FROM answers WHERE time < :now - 6 * 60 * 60");
  call.change(
      "INSERT OR REPLACE INTO answers VALUES (:player, :endpoint, :key, :answer, :now)",
      {{"player", player}, {"endpoint", request.endpoint}, {"key", key}, {"answer", writeJson(call.answer)}});
  return outcome.result;
}

Outcome answerOrRefuse(const Request& request, const Json::Value& sent, Call& call) {
  const CallerRule& rule = ruleOf(request.caller);
  if (!takeAll(rule.fields, sent, call.in)) return refuse();
  if (request.caller == Caller::Player && !maintenanceText(call.db, call.content, kEnglishLanguage).empty())
    return refuse(Result::SystemCheck);
  if (!call.has(rule.known.c_str()))
    return rule.refusal == LoginNoLongerValid ? refuseSession(call) : refuse(rule.refusal);
  const std::string key = textOf(sent["key"]);
  const bool isPlayers = request.caller == Caller::User || request.caller == Caller::Player;
  if (isPlayers && request.isOnce && !key.empty()) return answerOnce(request, key, sent, call);
  return takeAll(request.fields, sent, call.in) ? request.answer(call) : refuse();
}

}  // namespace

Json::Value answerRequest(const Request& request, const Json::Value& sent, Call& call) {
  call.db.begin();
  Outcome outcome = answerOrRefuse(request, sent, call);
  if (!call.db.end(outcome.keep)) {
    outcome = refuse();
    call.answer = Json::Value(Json::objectValue);
  }
  call.answer["result"] = outcome.result;
  const Json::Value& key = sent["key"];
  if (key.isIntegral() || key.isString()) call.answer["key"] = key;
  numbersToText(call.answer);
  return std::move(call.answer);
}

Outcome refuseSession(Call& call) {
  const bool isUpdated = call.has("SELECT 1 FROM players WHERE user_id = :user_id AND user_key = ''");
  return refuse(isUpdated ? int{Result::DataUpdate} : int{LoginNoLongerValid});
}

std::string Call::text(const char* name) const { return textOf(in[name]); }
int64_t Call::number(const char* name) const { return numberOf(in[name]); }

void Call::give(const Json::Value& row) {
  if (!row.isObject()) return;
  for (const std::string& name : row.getMemberNames()) answer[name] = row[name];
}

std::string Call::setting(const char* name) {
  return textOf(row("SELECT value FROM settings WHERE name = :name", {{"name", name}})["value"]);
}

int64_t Call::count(const char* sql, Values values) {
  const Json::Value found = row(sql, values);
  return found.isNull() ? 0 : numberOf(*found.begin());
}

Json::Value Call::with(Values values) const {
  Json::Value all = in;
  for (const auto& [name, value] : values) all[name] = value;
  return all;
}

std::string textOf(const Json::Value& value) {
  return value.isString() || value.isNumeric() || value.isBool() ? value.asString() : std::string();
}

int64_t numberOf(const Json::Value& value) {
  if (value.isInt64()) return value.asInt64();
  std::string text = textOf(value);
  int64_t number = 0;
  std::from_chars(text.data(), text.data() + text.size(), number);
  return number;
}

std::string randomText() {
  std::random_device source;
  std::string text;
  while (text.size() < 32) text += "0123456789abcdef"[source() & 15];
  return text;
}
