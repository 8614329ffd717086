// Redeems a code of sixteen letters and digits.
#pragma once

#include <json/value.h>

#include "engine/graphics/Label.h"
#include "ui/ButtonWindow.h"
#include "ui/SheetUse.h"

class TextFieldTTFEx;

class PromotionMenu : public ButtonWindow {
 public:
  static PromotionMenu* create();  // null while the server accepts no codes
  static bool isEnabled();
  using ButtonWindow::init;
  struct Event;
  bool init(const Event& event);

 protected:
  void menuCallback(MenuItem* item) override;

 private:
  enum { kRedeem = 1, kField };
  void redeem();
  void redeemed(int result, const Json::Value& answer);
  void showReward(const Json::Value& answer);
  FixedSheet sheet_{"images/promotion/promotion.plist"};
  const Event* event_ = nullptr;
  Ptr<TextFieldTTFEx> field_;
};
