// Keeps a sprite sheet loaded while it lives. Several windows may use one sheet: the last one takes it away.
//   class CookMenu : public BaseLayer {
//     SheetUse sheet_{"images/cookmenu.plist"};
#pragma once

#include <string>

#include "core/DownFileUtils.h"
#include "engine/graphics/SpriteFrame.h"

class SheetUse {
 public:
  explicit SheetUse(const std::string& name) : path_(DownFileUtils::Instance().getFixedFullPath(name)) {
    SpriteFrameCache::instance().add(path_);
  }
  ~SheetUse() { SpriteFrameCache::instance().remove(path_); }
  SheetUse(const SheetUse&) = delete;
  SheetUse& operator=(const SheetUse&) = delete;

 private:
  std::string path_;
};
