#include "Trouble.h"

#include <algorithm>
#include <cstdint>
#include <random>

#include "Request.h"

namespace {

// Everything but the result becomes something that nobody expects there.
void mixUpKinds(Json::Value& answer) {
  for (const std::string& name : answer.getMemberNames()) {
    Json::Value& value = answer[name];
    if (name == "result") continue;
    if (value.isString()) {
      value = Json::Value(Json::arrayValue);
      value.append(Json::Value(Json::objectValue));
    } else {
      value = "?";
    }
  }
}

bool isNumber(const Json::Value& value) {
  return value.isNumeric() || (value.isString() && std::to_string(numberOf(value)) == value.asString());
}

// One in so many numbers becomes a wild one, and now and then a list goes on and on. The game still knows its
// answer: the result stays, and the key.
void goWild(Json::Value& value, int oneIn, std::mt19937& draws) {
  static const Json::Value wild[] = {INT32_MAX,
                                     INT32_MIN,
                                     Json::Int64(9e18),
                                     "-9000000000000000000",
                                     1e308,
                                     "-1e308",
                                     "",
                                     "abc",
                                     Json::Value(),
                                     -1,
                                     0,
                                     65536};
  constexpr Json::ArrayIndex kLong = 300;
  const auto happens = [&](int rarely) { return draws() % static_cast<unsigned>(oneIn * rarely) == 0; };
  if (value.isArray()) {
    if (!value.empty() && happens(10)) {
      while (value.size() < kLong) value.append(Json::Value(value[value.size() / 2]));
    }
    for (Json::Value& entry : value) goWild(entry, oneIn, draws);
  } else if (value.isObject()) {
    for (const std::string& name : value.getMemberNames()) {
      if (name != "result" && name != "key") goWild(value[name], oneIn, draws);
    }
  } else if (isNumber(value) && happens(1)) {
    value = wild[draws() % std::size(wild)];
  }
}

}  // namespace

void Trouble::setFault(const std::string& endpoint, Fault fault, std::chrono::milliseconds late) {
  std::lock_guard lock(mutex_);
  if (fault == Fault::None) {
    troubles_.erase(endpoint);
  } else {
    troubles_[endpoint] = {fault, late};
  }
}

void Trouble::setLine(int oneIn, unsigned seed) {
  std::lock_guard lock(mutex_);
  lost_ = oneIn;
  lineSeed_ = seed;
  asked_.clear();
}

void Trouble::setWildNumbers(int oneIn, unsigned seed) {
  wildSeed_ = seed << 16;
  wild_ = oneIn;
}

int Trouble::getHeld() const {
  std::lock_guard lock(mutex_);
  return static_cast<int>(std::ranges::count_if(held_, [](const auto& isOver) { return !isOver(); }));
}

Trouble::One Trouble::troubleOf(const std::string& endpoint) const {
  std::lock_guard lock(mutex_);
  auto found = troubles_.find(endpoint);
  if (found == troubles_.end()) found = troubles_.find("");
  return found == troubles_.end() ? One() : found->second;
}

Trouble::Fault Trouble::faultOf(const std::string& endpoint) const { return troubleOf(endpoint).fault; }

Trouble::Luck Trouble::drawLuck(const std::string& endpoint) {
  std::lock_guard lock(mutex_);
  if (lost_ <= 0) return Luck::Good;
  std::seed_seq seed{lineSeed_, static_cast<unsigned>(std::hash<std::string>()(endpoint)),
                     ++asked_[endpoint]};
  std::mt19937 draws(seed);
  return draws() % static_cast<unsigned>(lost_) == 0 ? static_cast<Luck>(1 + draws() % 4) : Luck::Good;
}

void Trouble::spoil(const std::string& endpoint, Json::Value& answer) {
  if (faultOf(endpoint) == Fault::WrongKinds) mixUpKinds(answer);
  if (wild_ <= 0) return;
  std::mt19937 draws(++wildSeed_);
  goWild(answer, wild_, draws);
}

void Trouble::holdUntil(std::unique_lock<std::mutex>& lock, const Clock& clock, int64_t time) {
  const auto isOver = [&clock, time] { return clock() >= time; };
  const auto place = held_.insert(held_.end(), isOver);
  while (!hasEnded_ && !isOver()) ended_.wait_for(lock, std::chrono::milliseconds(1));
  held_.erase(place);
}

bool Trouble::hold(const Clock& seconds) {
  constexpr int64_t kPatience = 30;
  std::unique_lock lock(mutex_);
  const int64_t late = 2 + std::mt19937(++lineSeed_)() % 40;
  holdUntil(lock, seconds, seconds() + std::min(late, kPatience));
  return late <= kPatience;
}

void Trouble::delay(const std::string& endpoint, const Clock& millis) {
  const std::chrono::milliseconds late = troubleOf(endpoint).late;
  std::unique_lock lock(mutex_);
  if (millis) {
    holdUntil(lock, millis, millis() + late.count());
  } else {
    ended_.wait_for(lock, late, [this] { return hasEnded_; });
  }
}

void Trouble::end() {
  std::lock_guard lock(mutex_);
  hasEnded_ = true;
  ended_.notify_all();
}
