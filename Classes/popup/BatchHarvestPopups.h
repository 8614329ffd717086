// Offers to fill up the harvests of the harvest house.
#pragma once

#include "ui/Popup.h"

// For coupons, or for some of each charm; beside each button a box tells what it costs and what the player
// has.
class BatchHarvestLackPopup : public PopupKind<BatchHarvestLackPopup> {
 public:
  bool init(BaseDelegate* screen, PopupDelegate* listener);
};

// The older kind, with the price on its button. The game doesn't open it; other users of the library may.
class PopupBatchHarvestLack : public PopupKind<PopupBatchHarvestLack, PopupOld> {
 public:
  bool init(int popupNo, int first, int second);
};
