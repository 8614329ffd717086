// A request to the server about a placed object. A bar over the object shows that the request is under way.
// protocol/ObjectActions.h has the requests.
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

  // `undo` takes back what the screen already shows, in case the request fails. May be empty.
  void start(int key, Step undo);
  // Calls `apply` when the bar is full, or earlier in `HeldPrize::giveAll`.
  void answer(const Json::Value& answer, const Apply& apply);
  void fail();               // to be called when no answer will come
  void step(float elapsed);  // called in every frame

  int getKey() const { return key_; }  // 0: no request is under way
  bool isPending() const { return key_ != 0; }

 private:
  enum class Phase { None, Filling, Waiting, Draining };
  void enter(Phase phase);
  Step finish();

  FixedObject& object_;
  int key_ = 0;
  Phase phase_ = Phase::None;
  float elapsed_ = 0;
  bool failed_ = false;
  Step undo_;
  HeldPrize answer_;
};
