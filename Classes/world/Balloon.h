// The marks over placed objects that tell what they offer or need. A tap on one is a tap on its object.
#pragma once

#include <string>

#include "engine/graphics/Label.h"
#include "engine/graphics/Sprite.h"

class Touch;

class Balloon : public Sprite {
 public:
  static Balloon* create(const char* picture);
  static Balloon* createCount(const char* picture);  // with a number at its foot
  static Balloon* createAvatar(const std::string& userId);
  // What an object gives, and how much; a bonus from 1 on has a badge of its own.
  static Balloon* createOutput(Sprite* icon, int count, int bonus = 0);

  bool containsTouch(Touch* touch) const;
  void setNum(int number);

 private:
  void addNumber(const std::string& font, const Point& place);
  Ptr<BitmapLabel> number_;
};
