#include "gamecenter/core/DimHelper.h"

#include "engine/scene/Director.h"

DimHelper& DimHelper::Instance() {
  static DimHelper helper;
  return helper;
}

void DimHelper::Init() {
  DimHelper& my = Instance();
  Size size = ViewSize();
  my.view_ = {{}, size};
  my.center_ = {size.width / 2, size.height / 2};
  my.centerTop_ = {size.width / 2, size.height};
  my.centerBottom_ = {size.width / 2, 0};
  my.leftTop_ = {0, size.height};
  my.rightTop_ = {size.width, size.height};
}

Size DimHelper::ViewSize() { return Director::instance().getWinSize(); }
