// A product of the market, and the card that shows it.
#pragma once

#include <string>

#include "engine/graphics/Sprite.h"

struct MarketProduct {
  enum Type { kObject, kExpand, kCharge, kStoredObject, kOfferWall };
  Type type = kObject;
  int no = 0;     // the product's number in the design data
  int count = 0;  // for kStoredObject: how many the player has stored

  // Whether the player may buy the product. Gold and coupons are not checked.
  struct State {
    bool buyable = true;
    bool soldOut = false, completed = false;
    int lock = -1;  // the level that unlocks the product; 0: locked for another reason; -1: not locked
  };
  State getState() const;
  std::string getObstacle() const;  // why the product can't be bought; empty when it can
  Sprite* createCard() const;
  static constexpr Size kCardSize{180, 245};
};

// Functions that build the cards of the market and of the sale shop.
namespace card {
Sprite* create(const std::string& title, Sprite* picture);
Sprite* createCharge(int no, const char* bonusPicture);  // a product for real money; null if `no` is unknown
void addMark(Sprite* card, int mark);                    // 1 new, 2 hot, 3 event, 4 sale
// `kind`: 0 gold, 1 coupons, 2 local money, 3 dollars
void addPrice(Sprite* card, int kind, double price, const Point& position);
}  // namespace card
