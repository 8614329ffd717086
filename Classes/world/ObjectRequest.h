// A request to the server about a placed object. The bar over the object fills, stays full until the answer
// comes, and empties again if none comes. protocol/ObjectActions.h has the requests themselves.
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

  // Shows the bar. The object ignores touches until the request has ended. `undo` reverses the changes that
  // the screen already shows; it may be empty.
  void start(int key, Step undo);
  // Passes the answer to `apply` when the bar is full, or earlier if the server sends new totals of gold
  // and coupons. After a refusal ("result" is not 1) `undo` runs first.
  void answer(const Json::Value& answer, const Apply& apply);
  void fail();               // no answer will come
  void step(float elapsed);  // called in every frame while a request is under way

  int getKey() const { return key_; }  // 0: no request is under way
  bool isPending() const { return key_ != 0; }

 private:
  enum class Phase { None, Filling, Waiting, Draining };
  void enter(Phase phase);
  Step finish();  // ends the request and returns its `undo`

  FixedObject& object_;
  int key_ = 0;
  Phase phase_ = Phase::None;
  float elapsed_ = 0;
  bool failed_ = false;
  Step undo_;
  HeldPrize answer_;
};
