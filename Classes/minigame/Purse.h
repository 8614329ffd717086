// Shows the player's charms and coupons, which pay for the bingo and the egg machine.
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
  // The names of the pictures begin with `game`: "bingo" uses "bingo_info_table.png".
  static Purse* create(const std::string& game);
  bool init(const std::string& game);
  ~Purse() override;
  void onCouponUpdate(int64_t coupons) override;
  void onItemInvenUpdate(int no, int count) override;

  static int getSets();  // how many full sets of charms the player has
  static void pay(int sets);
  // Updates the player's charms and coupons from a server's answer.
  static void read(const Json::Value& answer);

 private:
  void showCharm(size_t index);
  std::string game_;
  std::vector<Ptr<Sprite>> charms_;
  Ptr<BitmapLabel> sets_, coupons_;
};
