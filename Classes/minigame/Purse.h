// Shows the player's charms and coupons, which pay for plays. The charms are the items of `kCharmCollection`.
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
  // `game` begins the names of the pictures: "bingo" uses "bingo_info_table.png".
  static Purse* create(const std::string& game);
  bool init(const std::string& game);
  ~Purse() override;
  void onCouponUpdate(int64_t coupons) override;
  void onItemInvenUpdate(int no, int count) override;

  static int getPlays();       // how many full sets of charms the player has
  static void pay(int plays);  // takes `plays` full sets of charms
  // Sets the charms and coupons to "item_1" to "item_4" and "cur_coupon" of an answer.
  static void read(const Json::Value& answer);

 private:
  void showCharm(size_t index);
  std::string game_;
  std::vector<Ptr<Sprite>> charms_;
  Ptr<BitmapLabel> plays_, coupons_;
};
