// The balloons over people's heads: words, bought food, tips.
#pragma once

#include <string>

class Node;

namespace CharBalloon {
Node* createText(const std::string& text);  // the node's position is the lower tip of the speech bubble
Node* createFood(int foodNo, int price);
Node* createTip(int gold);
}  // namespace CharBalloon
