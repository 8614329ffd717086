// Gives a popup class a function `create` with the parameters of its `init`:
//   class GiftPopup : public PopupKind<GiftPopup> {
//    public:
//     bool init(BaseDelegate* screen, PopupDelegate* listener, int coupons);
//   };
#pragma once

#include <utility>

#include "engine/base/Ref.h"

class Popup;

template <class Self, class Base = Popup>
class PopupKind : public Base {
 public:
  template <class... Values>
  static Self* create(Values&&... values) {
    return make<Self>(std::forward<Values>(values)...);
  }
};
