// The base of many popup windows: a background picture with a title, a close button and other buttons.
#pragma once

#include <string>

#include "core/TextFormat.h"
#include "engine/graphics/Label.h"
#include "ui/ButtonWindow.h"
#include "ui/PopupKind.h"

class WindowPopup : public ButtonWindow {
 public:
  enum { kOk = 1 };
  void onEnter() override;
  void onExit() override;

 protected:
  bool initWithRow(int popupNo);  // takes the title from popupT.tsv
  bool initWithTitle(const std::string& title, Node* panel);
  // A window just high enough for the text and for a picture of the height `above` it.
  bool initWithText(const std::string& title, const std::string& text, float above);
  bool initWithText(int popupNo, std::initializer_list<TextArg> values, float above);

  // `aside` and `below` count from the middle of the window's upper edge.
  Point fromTop(float aside, float below) const;
  void addFootButton(MenuItem* item, int tag, float aside = 0);
  void addOk();
};
