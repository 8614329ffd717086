// Popups where the player buys more harvests for the harvest house.
#pragma once

#include "ui/Popup.h"

// The player pays with coupons or charms.
class BatchHarvestLackPopup : public PopupKind<BatchHarvestLackPopup> {
 public:
  bool init(BaseDelegate* screen, PopupDelegate* listener);
};

// The predecessor of BatchHarvestLackPopup. Nothing opens it.
class PopupBatchHarvestLack : public PopupKind<PopupBatchHarvestLack, PopupOld> {
 public:
  bool init(int popupNo, int first, int second);
};
