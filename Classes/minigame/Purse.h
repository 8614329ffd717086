// What a play is paid with: the charms, which are the items of the first collection, and coupons. Shows how
// many the player has at any moment.
#pragma once

#include <json/json.h>

#include <string>
#include <vector>

#include "data/Inven.h"
#include "data/User.h"
#include "engine/graphics/Label.h"
#include "engine/graphics/Sprite.h"

class Purse : public Sprite, public ICouponObserver, public IItemInvenObserver {
 public:
  // "bingo" stands for "bingo_info_table.png" and "bingo_infoicon_item111.png".
  static Purse* create(const std::string& game);
  bool init(const std::string& game);
  ~Purse() override;
  void onCouponUpdate(int64_t coupons) override;
  void onItemInvenUpdate(int no, int count) override;

  static int getPlays();       // how many the charms are enough for, at one of each
  static void pay(int plays);  // takes that many of each
  // Takes over "item_1" to "item_4" and "cur_coupon" of an answer.
  static void read(const Json::Value& answer);

 private:
  void showCharm(size_t index);
  std::string game_;
  std::vector<Ptr<Sprite>> charms_;
  Ptr<BitmapLabel> plays_, coupons_;
};
