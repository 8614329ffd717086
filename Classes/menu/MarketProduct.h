// One thing that the market offers, and the card that shows it.
#pragma once

#include <string>

#include "engine/graphics/Sprite.h"

struct MarketProduct {
  enum Type { kObject, kExpand, kCharge, kStoredObject, kOfferWall };
  Type type = kObject;
  int no = 0;     // of its record
  int count = 0;  // of stored objects

  // Whether the player may buy it, apart from the price.
  struct State {
    bool buyable = true;
    bool soldOut = false, completed = false;
    int lock = -1;  // the level that opens it; 0: locked without one; -1: open
  };
  State getState() const;
  std::string getObstacle() const;  // the reason why it can't be bought; empty when it can
  Sprite* createCard() const;
  static constexpr Size kCardSize{155, 245};
};

// The pieces of a card, for other shops.
namespace card {
Sprite* create(const std::string& title, Sprite* picture);
Sprite* createCharge(int no, const char* bonusPicture);  // sold for money; null without a record
void addMark(Sprite* card, int mark);                    // 1 new, 2 hot, 3 event, 4 sale
void addPrice(Sprite* card, int kind, double price);     // 0 gold, 1 coupons, 2 local money, 3 dollars
}  // namespace card
