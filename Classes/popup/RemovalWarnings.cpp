#include "popup/RemovalWarnings.h"

#include "core/ConfigManager.h"
#include "data/DataManager.h"
#include "popup/PopupPieces.h"
#include "ui/MyView.h"
#include "ui/NodeHelpers.h"

bool ObjectRemoveWarningPopup::init(BaseDelegate* screen, PopupDelegate* listener, int no) {
  constexpr int kDontAskAgain = 101;
  if (!Popup::init(screen, listener, no)) return false;
  const Size& size = panel()->getContentSize();
  const float middle = size.width / 2;
  if (textLabel()) textLabel()->setPosition(middle, size.height / 2 + 56);
  ToggleItem* checkBox = MyView::createCheckBox({this, &ObjectRemoveWarningPopup::menuCheckBoxCallback});
  checkBox->setPosition(middle - 124, 131);
  buttons()->addChild(checkBox);
  addLine(panel(), {.text = DataManager::text(kDontAskAgain),
                    .size = 24,
                    .anchor = {0, 0.5f},
                    .position = {middle - 97, 128},
                    .room = {middle + 60, 40}});
  readFromRight(panel());
  return true;
}

void ObjectRemoveWarningPopup::menuCheckBoxCallback(Node* checkBox) {
  constexpr int kFirst = 405, kKinds = 3;
  const bool ticked = dynamic_cast<ToggleItem*>(checkBox)->getSelectedIndex() != 0;
  ConfigManager::Instance().setWarning((getNo() - kFirst) % kKinds, ticked);
}

bool ObjectRemoveWarningPopup::IsNotSeeAgain(int kind) { return ConfigManager::Instance().isWarning(kind); }
