#include "world/DropObject.h"

#include "core/DownFileUtils.h"
#include "core/MyUtil.h"
#include "engine/base/Value.h"
#include "ui/MyView.h"
#include "world/Area.h"

DropObject* DropObject::create(DropObjectDelegate* delegate, Area* area, Type type, int value,
                               const Json::Value& answer) {
  return make<DropObject>(delegate, area, type, value, answer);
}

bool DropObject::init(DropObjectDelegate* delegate, Area* area, Type type, int value,
                      const Json::Value& answer) {
  if (!Sprite::init()) return false;
  const std::string item = fmtStr("item_%03d.png", value);
  if (type == kItem && !SpriteFrameCache::instance().has(item))
    MyView::AddSpriteFramesWithFile(DownFileUtils::Instance().getFluidFullPath("images/icon/item.plist"));
  setFrame(type == kItem ? item : type == kGold ? "dropobj_gold.png" : "dropobj_xp.png");
  delegate_ = delegate;
  area_ = area;
  type_ = type;
  value_ = value;
  answer_ = answer;
  prize_.hold([this] {
    if (delegate_) delegate_->dropObjectCallback(this);
  });
  return true;
}

void DropObject::callback() { prize_.give(); }

bool DropObject::isDummy() const { return Value::integer(answer_, "result") == 0; }
