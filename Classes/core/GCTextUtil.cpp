#include "core/GCTextUtil.h"

#include <algorithm>

#include "core/Contract.h"
#include "core/GCTextDb.h"
#include "core/LanguageUtil.h"
#include "core/MyUtil.h"
#include "core/ServerDefine.h"
#include "core/TextFormat.h"
#include "engine/base/Clock.h"
#include "engine/base/Utf8.h"
#include "engine/base/Value.h"
#include "engine/services/SettingsStore.h"

namespace {

constexpr int kNotSet = 77;
constexpr int kEllipsis = 96;
constexpr int kNewDayHour = 4;

}  // namespace

Dict& Dict::Instance() {
  static Dict dict;
  return dict;
}
Dict::Dict() : values_(Value::plist("text.plist")) {}
std::string Dict::Get(const char* key) const { return Value::text(values_, key); }
const Json::Value& Dict::GetArray(const char* key) const { return Value::member(values_, key); }

std::tm LocalTime(int64_t epochSeconds) {
  const std::time_t time = epochSeconds;
  std::tm local{};
  localtime_r(&time, &local);
  return local;
}

bool TakeNewDay(const std::string& setting) {
  const std::tm now = LocalTime(Clock::epochSeconds());
  const std::string today = fmtStr("%d%02d%02d", now.tm_year, now.tm_mon, now.tm_mday);
  SettingsStore& settings = SettingsStore::instance();
  if (now.tm_hour < kNewDayHour || settings.getText(setting) == today) return false;
  settings.setText(setting, today);
  return true;
}

std::string BeforeTimeString(int64_t serverTime) {
  int64_t elapsed = Clock::epochSeconds() - serverTime + ServerDefine::Instance().getDiffrenceServerTime();
  elapsed = std::max<int64_t>(elapsed, 0);
  if (elapsed >= 86400) {
    const std::tm day = LocalTime(serverTime);
    return fillText(gcText(118), {day.tm_year + 1900, day.tm_mon + 1, day.tm_mday, day.tm_hour, day.tm_min});
  }
  if (elapsed >= 3600) return fillText(gcText(29), {elapsed / 3600, elapsed % 3600 / 60});
  if (elapsed >= 60) return fillText(gcText(47), {elapsed / 60});
  return fillText(gcText(94), {elapsed});
}

std::string CountString(int count) { return MyUtil::commify(count); }

std::string SexString(int code) {
  switch (code) {
    case 0:
      return gcText(kNotSet);
    case 1:
      return gcText(46);
    case 2:
      return gcText(117);
    default:
      return {};
  }
}

namespace {
const Json::Value& ownArray(const std::string& key) {
  return Dict::Instance().GetArray((key + "_" + LanguageUtil::Instance().getCurrentLanguageChar()).c_str());
}
const Json::Value& placeNames() {
  const Json::Value& translated = ownArray("nationType");
  return translated.empty() ? Dict::Instance().GetArray("nationType") : translated;
}
}  // namespace

std::string PlaceString(int region) {
  return region < 0 ? std::string() : Value::text(Value::element(placeNames(), static_cast<size_t>(region)));
}

std::vector<int> PlacesInOrder() {
  const Json::Value& order = ownArray("nationOrder");
  std::vector<int> places(kPlaces);
  for (int i = 0; i < kPlaces; ++i) places[i] = Value::integer(Value::element(order, i), i);
  return places;
}

std::string BirthString(int year) { return year == 0 ? gcText(kNotSet) : std::to_string(year); }

std::string cc_utf8_substr(const std::string& text, int count) {
  return Utf8::prefix(text, static_cast<size_t>(std::max(count, 1)));
}

std::string cc_utf8_ellipsis(const std::string& text, int count) {
  if (static_cast<int>(Utf8::length(text)) <= count) return text;
  return cc_utf8_substr(text, count - 1) + gcText(kEllipsis);
}

bool cc_contain_pua(const std::string& text, int length) {
  bool isRefused = false;
  Utf8::forEach(text.substr(0, static_cast<size_t>(std::max(length, 0))),
                [&](char32_t sign) { isRefused = isRefused || sign >= 0xD800; });
  return isRefused;
}

std::string WithoutFullWidth(const std::string& text) {
  std::string rest;
  Utf8::forEach(text, [&](char32_t sign) {
    if (sign < 0xFF01 || sign > 0xFFEE) Utf8::append(rest, sign);
  });
  return rest;
}

std::string htmlEntitiesDecode(std::string text) {
  // The order matters: a replacement may form an entity that a later row replaces.
  static constexpr const char* kEntities[][2] = {
      {"& #34;", "\""}, {"&#34;", "\""}, {"&quot;", "\""}, {"& #39;", "'"}, {"&#39;", "'"},
      {"&apos;", "'"},  {"& #38;", "&"}, {"&#38;", "&"},   {"&amp;", "&"},  {"& #60;", "<"},
      {"&#60;", "<"},   {"&lt;", "<"},   {"& #62;", ">"},  {"&#62;", ">"},  {"&gt;", ">"},
      {"&34;", "\""},   {"&39;", "'"},   {"&38;", "&"},    {"&60;", "<"},   {"&62;", ">"}};
  for (const auto& [entity, character] : kEntities) {
    for (size_t place; (place = text.find(entity)) != std::string::npos;) {
      text.replace(place, std::string(entity).size(), character);
    }
  }
  return text;
}

void GCTimer::Reset() {
  total_ = 0;
  base_ = GetNowMilliseconds();
}

void GCTimer::Update() {
  int64_t now = GetNowMilliseconds();
  if (now > base_) total_ += static_cast<float>(now - base_) / 1000;
  base_ = now;
}

int64_t GCTimer::GetNowMilliseconds() { return Clock::epochMillis(); }
