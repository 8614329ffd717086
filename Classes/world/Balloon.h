// A mark over a placed object that shows what the object offers or needs.
#pragma once

#include <string>

#include "engine/graphics/Label.h"
#include "engine/graphics/Sprite.h"

class Touch;

class Balloon : public Sprite {
 public:
  static Balloon* create(const char* picture);
  static Balloon* createCount(const char* picture);  // with a number
  static Balloon* createAvatar(const std::string& userId);
  // Shows what an object gives and how much.
  static Balloon* createOutput(Sprite* icon, int count, int bonus = 0);

  bool containsTouch(Touch* touch) const;
  void setNum(int number);

 private:
  void addNumber(const std::string& font, const Point& place);
  Ptr<BitmapLabel> number_;
};
