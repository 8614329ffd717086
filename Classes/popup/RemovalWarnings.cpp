#include "popup/RemovalWarnings.h"

#include "core/ConfigManager.h"
#include "data/DataManager.h"

bool ObjectRemoveWarningPopup::init(BaseDelegate* screen, PopupDelegate* listener, int no) {
  constexpr int kDontAskAgain = 101;
  constexpr float kBox = 40;
  if (!initWithRow(screen, listener, no, {}, {}, kBox)) return false;
  if (textLabel()) textLabel()->setPosition(textLabel()->getPosition() + Point{0, kBox});
  addCheckBox(DataManager::text(kDontAskAgain), 16, 128, kNoTag)
      ->setCallback({this, &ObjectRemoveWarningPopup::menuCheckBoxCallback});
  return true;
}

void ObjectRemoveWarningPopup::menuCheckBoxCallback(Node* checkBox) {
  constexpr int kFirst = 405, kKinds = 3;
  const bool ticked = dynamic_cast<ToggleItem*>(checkBox)->getSelectedIndex() != 0;
  ConfigManager::Instance().setWarning((getNo() - kFirst) % kKinds, ticked);
}

bool ObjectRemoveWarningPopup::IsNotSeeAgain(int kind) { return ConfigManager::Instance().isWarning(kind); }
