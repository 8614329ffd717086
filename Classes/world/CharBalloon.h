// The balloons over people's heads: words, bought food, tips.
#pragma once

#include <string>

class Node;

namespace CharBalloon {
Node* createText(const std::string& text);
Node* createFood(int foodNo, int price);
Node* createTip(int gold);
}  // namespace CharBalloon
