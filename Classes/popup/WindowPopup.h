// The base of many popup windows: a background picture with a title, a close button and other buttons.
#pragma once

#include <string>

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
  bool initWithTitle(const std::string& title, const char* table = "popup_table_with_btn.png",
                     const Color& color = {255, 255, 255});

  // `aside` and `below` count from the middle of the window's upper edge.
  Point fromTop(float aside, float below) const;
  // Adds a wrapped text. `below` is its distance from the window's upper edge.
  Label* addText(const std::string& text, float below, HAlign alignment = HAlign::Center,
                 float fontSize = 24);
  void addFootButton(MenuItem* item, int tag, float aside = 0);
  void addOk();
};
