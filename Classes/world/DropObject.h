// A reward that jumps out of an object and is picked up where it lands, without a tap.
#pragma once

#include <json/value.h>

#include "data/Totals.h"
#include "engine/graphics/Sprite.h"
#include "world/AreaDelegate.h"

class Area;

class DropObject : public Sprite {
 public:
  enum Type { kXp, kGold, kItem };
  // Only kItem uses `value`, as the item's number. For kXp, the player's new experience and level come from
  // the server's `answer`. Without an answer the drop is a dummy: only a picture.
  static DropObject* create(DropObjectDelegate* delegate, Area* area, Type type, int value,
                            const Json::Value& answer = Json::Value());
  ~DropObject() override { prize_.forget(); }
  bool init(DropObjectDelegate* delegate, Area* area, Type type, int value, const Json::Value& answer);
  void callback();  // picks the drop up
  bool isDummy() const;
  Type getType() const { return type_; }
  int getValue() const { return value_; }
  const Json::Value& getRecvData() const { return answer_; }
  Area* getParentArea() const { return area_.get(); }

 private:
  DropObjectDelegate* delegate_ = nullptr;
  WeakPtr<Area> area_;
  Type type_ = kXp;
  int value_ = 0;
  Json::Value answer_;
  HeldPrize prize_;
};
