// Makes the server misbehave for scripts and tests.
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
  int countLateRequests() const;

  Fault faultOf(const std::string& endpoint) const;
  // What the bad line (setLine) does to the endpoint's next request.
  enum class Luck { Good, Unheard, HeardLate, Unanswered, AnsweredLate };
  Luck drawLuck(const std::string& endpoint);
  void spoil(const std::string& endpoint, Json::Value& answer) const;

  // Waits as long as the bad line delays a request or an answer, or until the game stops waiting for the
  // answer. Returns false in the second case.
  bool hold(const Clock& seconds);
  // Waits as long as Fault::Late delays the endpoint's answer; without a clock, in real time.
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
  int lost_ = 0;
  unsigned lineSeed_ = 0;
  std::map<std::string, unsigned> asked_;  // the number of requests to each endpoint
  std::list<std::function<bool()>> held_;  // for each delayed request or answer: whether the delay is over
};
