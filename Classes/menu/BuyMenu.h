// Sells the player an object that was tapped on a visit to a promotion account.
#pragma once

#include <json/value.h>

#include "ui/ButtonWindow.h"

class FixedObjData;

class FixedObjectBuyMenu : public ButtonWindow {
 public:
  enum Refusal { kMayBuy, kLevelTooLow, kOwnShopOnly, kMissionReward, kDiscontinued };
  static FixedObjectBuyMenu* create(int objectNo);
  static Refusal checkBuyEnable(const FixedObjData& object);
  bool init(int objectNo);

 protected:
  void menuCallback(MenuItem* item) override;

 private:
  Node* createPicture() const;
  void showRefusal(Refusal refusal, const Point& position);
  void buy();
  void bought(int result, const Json::Value& answer);
  const FixedObjData* object_ = nullptr;
};
