// Pieces that several popups put on their panels. Texts are black and shrink to their room.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/graphics/Label.h"

class FixedObject;

struct PopupLine {
  std::string text;
  float size = 18;
  Point anchor{0.5f, 0.5f};
  Point position;
  Size room{1000, 1000};  // wraps at the width when `wraps` is set
  bool wraps = false;
  HAlign alignment = HAlign::Center;
  Color color{0, 0, 0};
};
Label* addLine(Node* panel, const PopupLine& line);

// Side by side around a point, `step` from one to the next.
void addRow(Node* panel, const std::vector<Node*>& nodes, const Point& middle, float step);

// Gold and coupons as icons with their amounts below; an amount of 0 has none.
void addBonusIcons(Node* panel, int64_t gold, int64_t coupons, const Point& middle);

// What a job in a buddy's kitchen earns, at the head of a panel.
void addCrewReward(Node* panel, int64_t gold, int64_t xp);
// The job itself, `top` below the panel's upper edge: the cook table, how much time it has left and how long
// a crew works there. The numbers are those of the two captions.
void addCrewWork(Node* panel, const FixedObject& table, float top, int timeLeftTextNo, int workTimeTextNo);

// A player's photo in its frame. If it may be outdated, the newest one is fetched.
Node* createAvatar(const std::string& userId, const std::string& nickname);
void fetchPhoto(const std::string& userId);

// A table on which lights play behind what has been won; the animation is the bare name "levelup_ani". Null
// without the picture.
Node* createShiningTable(const std::string& table, const std::string& inner, const std::string& animation);
