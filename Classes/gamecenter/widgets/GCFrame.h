// What game-center popups and pages put together in the same way.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/scene/Layer.h"
#include "engine/ui/Menu.h"

// Adds a frame of three pictures, NAME_00 to NAME_02: its middle is stretched to the height, between a top
// and a bottom cap. Answers where the buttons go on the bottom cap; nothing when the pictures are missing.
std::optional<Point> AddFrame(Node* page, const std::string& name, const Point& middle, float height);

// Adds buttons in a row around the point.
Menu* AddMenu(Node* page, const std::vector<MenuItem*>& items, const Point& place, float gap = 0);

// "Not again": a box that the player ticks; for its callback, whether it is ticked now.
ToggleItem* TickBox(bool ticked, const ItemCallback& callback);
bool IsTicked(Node* box);

// Adds a small framed message with its buttons to the middle of the page; false when the pictures are
// missing.
bool AddMessage(Node* page, const std::string& text, const std::vector<MenuItem*>& buttons);

// For the key handler of a page that closes by the back key: closes it once, after the event.
bool CloseOnBack(Layer* page, Key key, const ItemCallback& close);
