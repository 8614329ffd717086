// How a script or a test makes the server misbehave. LocalServer.h tells what each of these does.
#pragma once

#include <json/value.h>

#include <chrono>
#include <condition_variable>
#include <functional>
#include <list>
#include <map>
#include <mutex>
#include <string>

#include "LocalServer.h"

class Trouble {
 public:
  using Fault = LocalServer::Fault;
  using Clock = std::function<int64_t()>;

  void setFault(const std::string& endpoint, Fault fault, std::chrono::milliseconds late);
  void setLine(int oneIn, unsigned seed);
  int getHeld() const;

  Fault faultOf(const std::string& endpoint) const;
  // What the line does with the next request of the kind.
  enum class Luck { Good, Unheard, HeardLate, Unanswered, AnsweredLate };
  Luck drawLuck(const std::string& endpoint);
  void spoil(const std::string& endpoint, Json::Value& answer) const;

  // Waits as long as the bad line delays a message. False when the other side has given up by then.
  bool hold(const Clock& seconds);
  // The same for a late answer of the endpoint; without a clock by real time.
  void delay(const std::string& endpoint, const Clock& millis);
  void end();  // ends all delays

 private:
  struct One {
    Fault fault = Fault::None;
    std::chrono::milliseconds late{};
  };
  One troubleOf(const std::string& endpoint) const;
  void holdUntil(std::unique_lock<std::mutex>& lock, const Clock& clock, int64_t time);

  mutable std::mutex mutex_;
  std::condition_variable ended_;
  bool hasEnded_ = false;
  std::map<std::string, One> troubles_;
  int lost_ = 0;  // 5: every fifth request on average; 0: none
  unsigned lineSeed_ = 0;
  std::map<std::string, unsigned> asked_;  // how often each endpoint was; decides what is lost next
  // For each delayed message, whether its delay is over. A test may steer the clock: then it can be over a
  // moment before the waiting thread notices.
  std::list<std::function<bool()>> held_;
};
