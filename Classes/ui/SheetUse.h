// Keeps a sprite sheet loaded as long as this object exists.
//   class Logo : public BaseLayer {
//     SheetUse sheet_{"client_images/logo.plist"};
//   };
#pragma once

#include <string>

#include "core/DownFileUtils.h"
#include "engine/graphics/SpriteFrame.h"

class SheetUse {
 public:
  explicit SheetUse(std::string plist) : plist_(std::move(plist)) {
    SpriteFrameCache::instance().prepare(plist_);
    SpriteFrameCache::instance().add(plist_);
  }
  ~SheetUse() { SpriteFrameCache::instance().remove(plist_); }
  SheetUse(const SheetUse&) = delete;
  SheetUse& operator=(const SheetUse&) = delete;

 private:
  std::string plist_;
};

// A SheetUse for a sheet in the folder "fixedImage/": FixedSheet sheet_{"images/giftmenu.plist"};
class FixedSheet : public SheetUse {
 public:
  explicit FixedSheet(const std::string& plist)
      : SheetUse(DownFileUtils::Instance().getFixedFullPath(plist)) {}
};
