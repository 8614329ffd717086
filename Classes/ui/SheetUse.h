// Keeps a sprite sheet loaded while it lives. Several windows may use one sheet: the last one takes it away.
//   class Logo : public BaseLayer {
//     SheetUse sheet_{"client_images/logo.plist"};
#pragma once

#include <string>

#include "engine/graphics/SpriteFrame.h"

class SheetUse {
 public:
  explicit SheetUse(std::string plist) : plist_(std::move(plist)) {
    SpriteFrameCache::instance().add(plist_);
  }
  ~SheetUse() { SpriteFrameCache::instance().remove(plist_); }
  SheetUse(const SheetUse&) = delete;
  SheetUse& operator=(const SheetUse&) = delete;

 private:
  std::string plist_;
};
