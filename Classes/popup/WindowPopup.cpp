#include "popup/WindowPopup.h"

#include "core/SoundManager.h"
#include "data/DataManager.h"
#include "ui/MyView.h"
#include "ui/Popup.h"

bool WindowPopup::initWithRow(int popupNo) {
  const PopupData* row = DataManager::Instance().getPopupData(popupNo);
  return row && initWithTitle(row->getTitle(), popupPanel(""));
}

bool WindowPopup::initWithTitle(const std::string& title, Node* panel) {
  if (!ButtonWindow::init(panel, kHalfDim)) return false;
  addCloseButton();
  addTitle("popup_labeltable.png", title);
  return true;
}

bool WindowPopup::initWithText(const std::string& title, const std::string& text, float above) {
  if (!initWithTitle(title, popupPanel(text, above))) return false;
  addPopupText(body(), text, above);
  return true;
}

bool WindowPopup::initWithText(int popupNo, std::initializer_list<TextArg> values, float above) {
  const PopupData* row = DataManager::Instance().getPopupData(popupNo);
  return row && initWithText(row->getTitle(), fillText(row->getText(), values), above);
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

void WindowPopup::addFootButton(MenuItem* item, int tag, float aside) {
  constexpr float kFoot = 64;
  addButton(item, {body()->getContentSize().width / 2 + aside, kFoot}, tag);
}

void WindowPopup::addOk() {
  addFootButton(
      MyView::createMenuItem({.normal = "popup_btn_ok.png", .selected = "popup_btn_ok_pressed.png"}), kOk);
}
