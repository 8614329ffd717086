#include "popup/WindowPopup.h"

#include "core/SoundManager.h"
#include "data/DataManager.h"
#include "popup/PopupPieces.h"
#include "ui/Popup.h"

bool WindowPopup::initWithRow(int popupNo) {
  const PopupData* row = DataManager::Instance().getPopupData(popupNo);
  return initWithTitle(row ? row->getTitle() : "");
}

bool WindowPopup::initWithTitle(const std::string& title, const char* table, const Color& color) {
  if (!ButtonWindow::init(table, kHalfDim)) return false;
  addHead(title, color);
  return true;
}

bool WindowPopup::initWithText(const std::string& title, const std::string& text, float above) {
  if (!ButtonWindow::init(popupPanel(text, above), kHalfDim)) return false;
  addHead(title);
  addPopupText(body(), text, above);
  return true;
}

bool WindowPopup::initWithText(int popupNo, std::initializer_list<TextArg> values, float above) {
  const PopupData* row = DataManager::Instance().getPopupData(popupNo);
  return row && initWithText(row->getTitle(), fillText(row->getText(), values), above);
}

void WindowPopup::addHead(const std::string& title, const Color& color) {
  addCloseButton();
  addTitle("popup_labeltable.png", title)->setTextColor(color);
}

void WindowPopup::onEnter() {
  ButtonWindow::onEnter();
  SoundManager::Instance().playSound(SoundManager::kPopupOpen, false);
}

void WindowPopup::onExit() {
  SoundManager::Instance().playSound(SoundManager::kMenuClose, false);
  ButtonWindow::onExit();
}

Point WindowPopup::fromTop(float aside, float below) const {
  const Size& size = body()->getContentSize();
  return {size.width / 2 + aside, size.height - below};
}

Label* WindowPopup::addText(const std::string& text, float below, HAlign alignment, float fontSize) {
  constexpr float kButtons = 100;
  const Size& size = body()->getContentSize();
  return addLine(body(), {.text = text,
                          .size = fontSize,
                          .anchor = {0.5f, 1},
                          .position = fromTop(0, below),
                          .room = {size.width - 100, size.height - below - kButtons},
                          .wraps = true,
                          .alignment = alignment});
}

void WindowPopup::addFootButton(MenuItem* item, int tag, float aside) {
  constexpr float kFoot = 64;
  addButton(item, {body()->getContentSize().width / 2 + aside, kFoot}, tag);
}

void WindowPopup::addOk() {
  addFootButton(
      MyView::createMenuItem({.normal = "popup_btn_ok.png", .selected = "popup_btn_ok_pressed.png"}), kOk);
}
