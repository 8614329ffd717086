// Helpers of the game-center pages: times, counts and profiles as texts, UTF-8, a stopwatch.
#pragma once

#include <json/json.h>

#include <cstdint>
#include <ctime>
#include <string>
#include <vector>

// Reads values of the file "text.plist".
class Dict {
 public:
  static Dict& Instance();
  std::string Get(const char* key) const;              // empty for an unknown key
  const Json::Value& GetArray(const char* key) const;  // null for an unknown key

 private:
  Dict();
  Json::Value values_;
};

std::tm LocalTime(int64_t epochSeconds);
// True once a day, for the first call after four in the morning. `setting` stores the day.
bool TakeNewDay(const std::string& setting);

std::string BeforeTimeString(int64_t serverTime);  // "5 minutes ago", or the date
std::string CountString(int count);                // "1,234,567"
std::string SexString(int code);
std::string PlaceString(int region);
std::vector<int> PlacesInOrder();  // values for `PlaceString`, sorted by name
std::string BirthString(int year);

std::string cc_utf8_substr(const std::string& text, int count);  // the first `count` characters
// Cuts a text of more than `count` characters and adds an ellipsis.
std::string cc_utf8_ellipsis(const std::string& text, int count);
// Whether the first `length` bytes contain a character that nicknames must not have, such as most emoji.
bool cc_contain_pua(const std::string& text, int length);
std::string WithoutFullWidth(const std::string& text);
std::string htmlEntitiesDecode(std::string text);

class GCTimer {
 public:
  GCTimer() { Reset(); }
  void Reset();
  void Update();
  float TotalTime() const { return total_; }
  static int64_t GetNowMilliseconds();

 private:
  int64_t base_ = 0;
  float total_ = 0;
};
