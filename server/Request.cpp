#include "Request.h"

#include <algorithm>
#include <charconv>
#include <random>

namespace {

constexpr int kRefused = 0;
constexpr int kLoginNoLongerValid = 99;
constexpr int64_t kDay = 24 * 60 * 60;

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

bool isDecimal(const std::string& text) {
  int64_t number;
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  return error == std::errc() && end == text.data() + text.size();
}

bool fits(const Field& field, const Json::Value& value) {
  if (value.isNull()) return !field.needed;
  if (!value.isString() && !value.isIntegral()) return false;
  if (value.isBool()) return false;
  std::string text = textOf(value);
  if (text.size() > field.limit) return false;
  return field.kind == Field::Number ? isDecimal(text) : countCharacters(text) >= 0;
}

bool mayAsk(Caller caller, Call& call) {
  switch (caller) {
    case Caller::Anyone:
      return true;
    case Caller::Account:
      return !call.db
                  .row("SELECT 1 FROM accounts WHERE account_id = ? AND state = 0 AND with_reason = 0",
                       call.text("account_id"))
                  .isNull();
    case Caller::LoggedInAccount:
      return !call.db
                  .row(
                      "SELECT 1 FROM accounts WHERE account_id = ? AND state = 0 AND with_reason = 0 "
                      "AND login_time > ? AND login_from = ?",
                      call.text("account_id"), call.now - kDay, call.from)
                  .isNull();
    case Caller::User:
      return !call.db
                  .row(
                      "SELECT 1 FROM players JOIN accounts USING (account_id) "
                      "WHERE user_id = ? AND state = 0 AND with_reason = 0",
                      call.number("user_id"))
                  .isNull();
    case Caller::Player:
      return !call.db
                  .row(
                      "SELECT 1 FROM players JOIN accounts USING (account_id) "
                      "WHERE user_id = ? AND user_key = ? AND user_key <> '' AND state = 0 AND with_reason = "
                      "0",
                      call.number("user_id"), call.text("user_key"))
                  .isNull();
  }
  return false;
}

Outcome answerOrRefuse(const Request& request, Call& call) {
  static const std::vector<Field> ofCaller[] = {{},
                                                {text("account_id")},
                                                {text("account_id")},
                                                {number("user_id")},
                                                {number("user_id"), text("user_key")}};
  auto fine = [&](const Field& field) { return fits(field, call.request[field.name]); };
  const std::vector<Field>& implied = ofCaller[static_cast<int>(request.caller)];
  if (!std::all_of(implied.begin(), implied.end(), fine)) return refuse(kRefused);
  if (!std::all_of(request.fields.begin(), request.fields.end(), fine)) return refuse(kRefused);
  if (!mayAsk(request.caller, call)) {
    return refuse(request.caller == Caller::Player ? kLoginNoLongerValid : kRefused);
  }
  return request.answer(call);
}

}  // namespace

Json::Value answerRequest(const Request& request, Call& call) {
  call.db.begin();
  Outcome outcome = answerOrRefuse(request, call);
  if (!call.db.end(outcome.keep)) {
    outcome = refuse(kRefused);
    call.answer = Json::Value(Json::objectValue);
  }
  call.answer["result"] = outcome.result;
  const Json::Value& key = call.request["key"];
  if (key.isIntegral() || key.isString()) call.answer["key"] = key;
  numbersToText(call.answer);
  return std::move(call.answer);
}

std::string Call::text(const char* field) const { return textOf(request[field]); }
int64_t Call::number(const char* field) const { return numberOf(request[field]); }

std::string Call::setting(const char* name) {
  return textOf(db.row("SELECT value FROM settings WHERE name = ?", name)["value"]);
}

void Call::give(const Json::Value& row) {
  if (!row.isObject()) return;
  for (const std::string& name : row.getMemberNames()) answer[name] = row[name];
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
