#include "Trouble.h"

#include <algorithm>
#include <random>

#include "Request.h"

namespace {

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

int Trouble::countLateRequests() const {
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

void Trouble::spoil(const std::string& endpoint, Json::Value& answer) const {
  if (faultOf(endpoint) == Fault::WrongKinds) mixUpKinds(answer);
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
