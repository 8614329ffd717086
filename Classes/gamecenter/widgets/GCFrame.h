// Parts that game-center popups and pages have in common.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/scene/Layer.h"
#include "engine/ui/Menu.h"

// Adds a frame of three pictures, NAME_00 to NAME_02, the second of them `height` high. Returns the place
// for buttons, or nothing if a picture is missing.
std::optional<Point> AddFrame(Node* page, const std::string& name, const Point& middle, float height);

// Adds a window's title: golden letters, at most `width` wide, on the ribbon `frame`. Returns false if no
// picture is called `frame`.
bool AddTitle(Node* page, const char* frame, const std::string& title, const Point& place, float width = 186);

// Adds buttons in a row whose middle is `place`.
Menu* AddMenu(Node* page, const std::vector<MenuItem*>& items, const Point& place, float gap = 0);

// Adds a box that the player ticks, as for "don't show again". A tap on the words to its right ticks it, too.
// The argument of `callback` is the box.
void AddTickBox(Node* page, bool ticked, const ItemCallback& callback, const Point& place);
bool IsTicked(Node* box);

// Adds a small framed message with its buttons to the page.
bool AddMessage(Node* page, const std::string& text, const std::vector<MenuItem*>& buttons);

// Adds a large framed question with a title, "OK" and "Cancel" to the page.
bool AddQuestion(Node* page, const char* titleFrame, const std::string& title, const std::string& text,
                 const ItemCallback& ok, const ItemCallback& cancel);

// Call this in a page's key handler, so that the back key calls `close`.
bool CloseOnBack(Layer* page, Key key, const ItemCallback& close);
