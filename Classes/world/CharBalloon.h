// What appears over people's heads: words, bought food, tips.
#pragma once

#include <string>

class Node;

namespace CharBalloon {
Node* createText(const std::string& text);  // grows upwards from its position
Node* createFood(int foodNo, int price);
Node* createTip(int gold);
}  // namespace CharBalloon
