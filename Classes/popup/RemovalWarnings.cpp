#include "popup/RemovalWarnings.h"

#include "core/ConfigManager.h"
#include "data/DataManager.h"

bool ObjectRemoveWarningPopup::init(BaseDelegate* screen, PopupDelegate* listener, int no) {
  constexpr int kDontAskAgain = 101;
  if (!Popup::init(screen, listener, no)) return false;
  const Size& size = panel()->getContentSize();
  if (textLabel()) textLabel()->setPosition(size.width / 2, size.height / 2 + 56);
  addCheckBox(DataManager::text(kDontAskAgain), 24, 128, kNoTag)
      ->setCallback({this, &ObjectRemoveWarningPopup::menuCheckBoxCallback});
  return true;
}

void ObjectRemoveWarningPopup::menuCheckBoxCallback(Node* checkBox) {
  constexpr int kFirst = 405, kKinds = 3;
  const bool ticked = dynamic_cast<ToggleItem*>(checkBox)->getSelectedIndex() != 0;
  ConfigManager::Instance().setWarning((getNo() - kFirst) % kKinds, ticked);
}

bool ObjectRemoveWarningPopup::IsNotSeeAgain(int kind) { return ConfigManager::Instance().isWarning(kind); }
