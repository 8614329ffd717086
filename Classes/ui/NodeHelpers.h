// Functions that place nodes beside each other, and that make menu items from a base name: "x" stands for
// "x.png", pressed "x_pressed.png", disabled "x_inactive.png".
#pragma once

#include <string>

#include "engine/ui/Menu.h"
#include "engine/ui/ScrollView.h"
#include "ui/LabelSprite.h"

// These place nodes that are anchored at their centre. `gap` moves the node up or right.
void AlignTop(Node* node, const Point& point, float gap = 0);  // puts the top edge at the point
void AlignTop(Node* node, Node* other, float gap = 0);         // directly below the other node
void AlignBot(Node* node, const Point& point, float gap = 0);
void AlignBot(Node* node, Node* other, float gap = 0);  // directly above the other node
void AlignLeft(Node* node, const Point& point);
void AlignLeft(Node* node, Node* other, float gap = 0);  // to the right of the other node
void AlignRight(Node* node, const Point& point);

Rect GetRectFromNode(Node* node);
Rect GetViewRect(ScrollView* view);
Rect GetViewRectFromParent(ScrollView* view);
void FitSprite(Node* sprite, float length);  // makes the sprite a square of this size
void FitSprite(Node* sprite, float width, float height);

void LoadPVRCCZ(const std::string& name);  // loads "image/NAME.plist" with its compressed texture

// SpriteMenuItem has a normal and a pressed picture, SpriteMenuItem1 only a normal picture. SpriteMenuItem3
// has a normal, a pressed and a disabled picture.
MenuItem* SpriteMenuItem(const std::string& name, const ItemCallback& callback);
MenuItem* SpriteMenuItem(const std::string& name, const std::string& text, cFontDefinition* style,
                         const ItemCallback& callback, bool imageless = false, const Size& box = {},
                         const Point& label = {});
MenuItem* SpriteMenuItem1(const std::string& name, const std::string& text, cFontDefinition* style,
                          const ItemCallback& callback, bool imageless = false, const Size& box = {},
                          const Point& label = {});
MenuItem* SpriteMenuItem3(const std::string& name, const std::string& text, cFontDefinition* style,
                          const ItemCallback& callback, bool imageless = false, const Size& box = {},
                          const Point& label = {});

// Starts with the picture `second`. Each tap changes to the other picture. Both names include ".png".
ToggleItem* ToggleItemOf(const char* first, const char* second, const ItemCallback& callback);
ToggleItem* ToggleItemOf(const char* first, const char* second, const std::string& text,
                         cFontDefinition* style, const ItemCallback& callback, bool imageless = false,
                         const Size& box = {}, const Point& label = {});

MenuItem* EmptyMenuItem(const Size& size, const ItemCallback& callback);  // an invisible button
MenuItem* MenuItemLabelEx(Label* label, const ItemCallback& callback);    // an underlined text

void setLabelSpriteStroke(MenuItem* item, const Color& color, float size);
void setLabelSpriteShadow(MenuItem* item, const Size& offset, float opacity, float blur);
void setLabelSpriteFontColor(MenuItem* item, const Color& color);
void setLabelSpriteRotation(MenuItem* item, float degrees);
void setLabelSpriteName(MenuItem* item, const std::string& text);

// For pictures whose left and right sides differ, such as a balloon with a tail: mirrors them in Arabic.
void readPictureFromRight(Sprite* picture);
void readButtonFromRight(MenuItem* button);
