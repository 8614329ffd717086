// Free helpers that place nodes beside each other and make menu items from a base name: "x.png", pressed
// "x_pressed.png", disabled "x_inactive.png".
#pragma once

#include <string>

#include "engine/ui/Menu.h"
#include "engine/ui/ScrollView.h"
#include "ui/LabelSprite.h"

// For nodes anchored at their centre, by their scaled sizes. The gap moves the node up, or right.
void AlignTop(Node* node, const Point& point, float gap = 0);  // the top edge at the point
void AlignTop(Node* node, Node* other, float gap = 0);         // right below the other node
void AlignBot(Node* node, const Point& point, float gap = 0);
void AlignBot(Node* node, Node* other, float gap = 0);  // right above the other node
void AlignLeft(Node* node, const Point& point);
void AlignLeft(Node* node, Node* other, float gap = 0);  // right of the other node
void AlignRight(Node* node, const Point& point);

Rect GetRectFromNode(Node* node);
Rect GetViewRect(ScrollView* view);
Rect GetViewRectFromParent(ScrollView* view);
void FitSprite(Node* sprite, float length);  // shows with both sides of that length
void FitSprite(Node* sprite, float width, float height);

void LoadPVRCCZ(const std::string& name);  // the sheet "image/NAME.plist" with its compressed texture

// SpriteMenuItem has a pressed picture, SpriteMenuItem1 shows the normal one pressed too, SpriteMenuItem3 has
// all three. Each carries the text.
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

// Whole frame names; the second picture shows first.
ToggleItem* ToggleItemOf(const char* first, const char* second, const ItemCallback& callback);
ToggleItem* ToggleItemOf(const char* first, const char* second, const std::string& text,
                         cFontDefinition* style, const ItemCallback& callback, bool imageless = false,
                         const Size& box = {}, const Point& label = {});

MenuItem* EmptyMenuItem(const Size& size, const ItemCallback& callback);  // draws nothing, takes touches

void setLabelSpriteStroke(MenuItem* item, const Color& color, float size);
void setLabelSpriteShadow(MenuItem* item, const Size& offset, float opacity, float blur);
void setLabelSpriteFontColor(MenuItem* item, const Color& color);
void setLabelSpriteRotation(MenuItem* item, float degrees);
void setLabelSpriteName(MenuItem* item, const std::string& text);

// In a mirrored scene (Node::setMirrored) a picture with a side of its own is mirrored too: a tail, a place
// for an icon. LabelSprites see to that by themselves.
void readPictureFromRight(Sprite* picture);
void readButtonFromRight(MenuItem* button);  // its pictures
