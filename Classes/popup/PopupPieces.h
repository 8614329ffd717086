// Functions that add the common parts of popups.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/graphics/Label.h"
#include "ui/LabelSprite.h"

class FixedObject;

constexpr Color kWarning{200, 30, 30};

struct PopupLine {
  std::string text;
  float size = 18;
  Point anchor{0.5f, 0.5f};
  Point position;
  Size room{1000, 1000};  // a larger text shrinks
  bool wraps = false;     // at the width of `room`
  HAlign alignment = HAlign::Center;
  Color color = kInk;
};
Label* addLine(Node* panel, const PopupLine& line);

// Places the nodes in a row around `middle`, with `step` from centre to centre.
void addRow(Node* panel, const std::vector<Node*>& nodes, const Point& middle, float step);
// Places amounts with their icons in a row around `middle`, with equal gaps.
void addAmounts(Node* panel, const std::vector<Node*>& nodes, const Point& middle);

// Adds icons for gold and coupons with their amounts. An amount of 0 gets no icon.
void addBonusIcons(Node* panel, int64_t gold, int64_t coupons, const Point& middle);

// Shows a player between title and text, `below` points lower than usual.
constexpr float kAvatarRoom = 96, kAvatarMiddle = 92;  // its height, and the way down from the panel's edge
void addAvatar(Node* panel, const std::string& userId, const std::string& nickname, float below = 0);

// Shows at the top of a panel what a job in a buddy's kitchen pays.
void addCrewReward(Node* panel, int64_t gold, int64_t xp);
// Shows the stove that a helper works at, and how long the work takes. `below` is the distance of its middle
// from the panel's upper edge.
void addCrewWork(Node* panel, const FixedObject& stove, float below, int timeLeftTextNo, int workTimeTextNo);

// A player's photo in a frame, with the nickname.
Node* createAvatar(const std::string& userId, const std::string& nickname);
// Updates the stored photo of the player `userId` from the server.
void fetchPhoto(const std::string& userId);

// A popup's background: the picture `table`, the picture `inner` on it, and animated lights such as
// "levelup_ani".
Node* createShiningTable(const std::string& table, const std::string& inner, const std::string& animation);
