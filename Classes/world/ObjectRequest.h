// The request that a placed object may have under way. The bar over the object fills, waits for the answer,
// and drains when none comes. protocol/ObjectActions.h has the requests themselves.
#pragma once

#include <json/value.h>

#include <functional>

#include "data/Totals.h"

class FixedObject;

class ObjectRequest {
 public:
  using Step = std::function<void(FixedObject&)>;
  using Apply = std::function<void(FixedObject&, const Json::Value& answer)>;

  explicit ObjectRequest(FixedObject& object) : object_(object) {}
  ~ObjectRequest() { answer_.forget(); }

  // Shows the bar and switches the object off. `undo` takes back what the screen shows already; it may be
  // empty.
  void start(int key, Step undo);
  // Kept until the bar has filled or new totals come, then handed over. A refusal ("result" is not 1) runs
  // the undo first.
  void answer(const Json::Value& answer, const Apply& apply);
  void fail();               // no answer will come
  void step(float elapsed);  // every frame while a request is under way

  int getKey() const { return key_; }  // 0: none under way
  bool isPending() const { return key_ != 0; }

 private:
  enum class Phase { None, Filling, Waiting, Draining };
  void enter(Phase phase);
  Step finish();  // switches the object on again; returns the undo, for the caller to use or not

  FixedObject& object_;
  int key_ = 0;
  Phase phase_ = Phase::None;
  float elapsed_ = 0;
  bool failed_ = false;
  Step undo_;
  HeldPrize answer_;
};
