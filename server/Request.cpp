#include "Request.h"

#include <algorithm>
#include <charconv>
#include <random>

#include "Frame.h"

namespace {

constexpr int kRefused = 0;
constexpr int kLoginNoLongerValid = 99;

// Everything else that is a number goes out as text.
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

// Takes a field over when it is what was declared.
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
    // Comparisons end at a zero byte: what stands behind it would pass unseen.
    if (countCharacters(text) < 0 || text.find('\0') != text.npos) return false;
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
  const char* known;  // finds a row when the caller may ask
  int refusal;
};

const CallerRule& ruleOf(Caller caller) {
  static const CallerRule rules[] = {
      {{}, "SELECT 1", kRefused},
      {{text("account_id")},
       "SELECT 1 FROM accounts WHERE account_id = :account_id AND state = 0 AND with_reason = 0",
       kRefused},
      {{text("account_id"), maybe(text("user_key")), maybe(text("device_id"))},
       "SELECT 1 FROM accounts WHERE account_id = :account_id AND state = 0 AND with_reason = 0 "
       "AND" IN_USE_HERE,
       kRefused},
      {{number("user_id")},
       R"(SELECT 1 FROM players JOIN accounts USING (account_id)
          WHERE user_id = :user_id AND state = 0 AND with_reason = 0)",
       kRefused},
      {{number("user_id"), text("user_key")},
       R"(SELECT 1 FROM players JOIN accounts USING (account_id)
          WHERE user_id = :user_id AND user_key = :user_key AND user_key <> '' AND state = 0 AND with_reason = 0)",
       kLoginNoLongerValid},
  };
  return rules[static_cast<int>(caller)];
}

constexpr int64_t kRemembered = 6 * 60 * 60;  // nobody waits longer for the network with a window open
constexpr int kMostRemembered = 100;          // answers of one player
constexpr int kLong = 16'000;                 // as a visit to a large farm; nobody waits for two of them
constexpr int kMostBytes = 64'000;            // of one player's others

// Deletes a player's oldest answers while there are too many, or too many bytes without the long ones.
void forgetOldest(const std::string& key, Call& call) {
  const auto areTooMany = [&call] {
    return call.has(R"(
        SELECT 1 FROM (
          SELECT count(*) AS n, sum(iif(size > :long, 0, size)) AS bytes
          FROM (SELECT length(CAST(answer AS BLOB)) AS size FROM answers WHERE user_id = :user_id))
        WHERE n > :most OR bytes > :most_bytes)",
                    {{"long", kLong}, {"most", kMostRemembered}, {"most_bytes", kMostBytes}});
  };
  const char* const oldest = R"(
      DELETE FROM answers WHERE user_id = :user_id AND (endpoint, key) = (
        SELECT endpoint, key FROM answers WHERE user_id = :user_id AND key <> :key ORDER BY time LIMIT 1))";
  while (areTooMany() && call.change(oldest, {{"key", key}}) > 0) {
  }
}

// When an answer got lost, the request may come again under its key. It gets the same answer, and nothing
// happens a second time; nor does what has been refused happen after all, when the same request arrives late.
Outcome answerOnce(const Request& request, const std::string& key, Call& call) {
  const Json::Value given =
      call.row(R"(
      SELECT answer FROM answers
      WHERE user_id = :user_id AND endpoint = :endpoint AND key = :key AND time > :now - :remembered)",
               {{"endpoint", request.endpoint}, {"key", key}, {"remembered", kRemembered}});
  if (!given.isNull()) {
    call.answer = readJson(textOf(given["answer"]));
    return static_cast<int>(numberOf(call.answer["result"]));
  }
  const int before = call.db.changes();
  call.db.rows("SAVEPOINT asked");
  const Outcome outcome = request.answer(call);
  if (!outcome.keep) call.db.rows("ROLLBACK TO asked");
  if (outcome.keep && call.db.changes() == before) return outcome;
  call.answer["result"] = outcome.result;
  // A few at a time: everybody waits meanwhile.
  call.change(R"(
      DELETE FROM answers WHERE time <= :now - :remembered
        AND time <= ifnull((SELECT time FROM answers ORDER BY time LIMIT 1 OFFSET 100), :now))",
              {{"remembered", kRemembered}});
  const std::string answer = writeJson(call.answer);
  if (answer.size() > static_cast<size_t>(kLong))
    call.change("DELETE FROM answers WHERE user_id = :user_id AND endpoint = :endpoint",
                {{"endpoint", request.endpoint}});
  call.change("INSERT OR REPLACE INTO answers VALUES (:user_id, :endpoint, :key, :answer, :now)",
              {{"endpoint", request.endpoint}, {"key", key}, {"answer", answer}});
  forgetOldest(key, call);
  return outcome.result;
}

constexpr size_t kLongestKey = 64;

Outcome answerOrRefuse(const Request& request, const Json::Value& sent, Call& call) {
  const CallerRule& rule = ruleOf(request.caller);
  for (const std::vector<Field>* fields : {&rule.fields, &request.fields}) {
    for (const Field& field : *fields) {
      if (!take(field, sent[field.name], call.in)) return refuse(kRefused);
    }
  }
  if (!call.has(rule.known)) return refuse(rule.refusal);
  if (request.caller == Caller::Player) noteSession(call);
  const Json::Value& key = sent["key"];
  call.isPlayers = request.caller == Caller::Player ||
                   (request.isOnce.value_or(false) && call.has(ruleOf(Caller::Player).known));
  const bool isKeyed = call.isPlayers && request.isOnce.value_or(true) &&
                       (key.isIntegral() || key.isString()) && textOf(key).size() <= kLongestKey;
  return isKeyed ? answerOnce(request, textOf(key), call) : request.answer(call);
}

}  // namespace

void noteSession(Call& call) {
  // A login that was asked for twice may arrive late: it opens nothing any more.
  call.change("UPDATE players SET key_before = '' WHERE user_id = :user_id AND key_before <> ''");
  call.change(R"(
      UPDATE accounts SET login_time = :now, login_from = :address
      WHERE account_id = (SELECT account_id FROM players WHERE user_id = :user_id)
        AND (login_time < :now - 600 OR login_from <> :address))");
  call.change(R"(
      DELETE FROM openings
      WHERE entered AND account_id = (SELECT account_id FROM players WHERE user_id = :user_id))");
}

Json::Value answerRequest(const Request& request, const Json::Value& sent, Call& call) {
  call.db.begin();
  Outcome outcome = answerOrRefuse(request, sent, call);
  if (!call.db.end(outcome.keep)) {
    outcome = refuse(kRefused);
    call.answer = Json::Value(Json::objectValue);
  }
  call.answer["result"] = outcome.result;
  const Json::Value& key = sent["key"];
  if (key.isIntegral() || key.isString()) call.answer["key"] = key;
  numbersToText(call.answer);
  return std::move(call.answer);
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

Json::Value Call::with(Values values) const {
  Json::Value all;
  for (const char* name : {"user_id", "now", "home"}) all[name] = in[name];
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

int countCharacters(std::string_view text) {
  int count = 0;
  for (size_t i = 0; i < text.size(); ++count) {
    auto at = [&](size_t place) { return place < text.size() ? static_cast<unsigned char>(text[place]) : 0; };
    unsigned first = at(i);
    size_t length = first < 0x80   ? 1
                    : first < 0xC2 ? 0
                    : first < 0xE0 ? 2
                    : first < 0xF0 ? 3
                    : first < 0xF5 ? 4
                                   : 0;
    if (length == 0) return -1;
    for (size_t k = 1; k < length; ++k) {
      if ((at(i + k) & 0xC0) != 0x80) return -1;
    }
    i += length;
  }
  return count;
}
