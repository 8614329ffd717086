#include "gamecenter/login/GCAccessSelectLayer.h"

#include "engine/graphics/Texture.h"
#include "engine/ui/Menu.h"
#include "gamecenter/core/DimHelper.h"
#include "gamecenter/core/GCGameCenterInfo.h"
#include "gamecenter/core/GCMake.h"
#include "gamecenter/login/GCLoginCenter.h"
#include "ui/LabelSprite.h"

namespace {
constexpr int kMenu = 1000;
constexpr const char* kChoices[] = {"Service", "Test"};
}  // namespace

Layer* GCAccessSelectLayer::Layer(const std::string& version, int dataVersion) {
  return gcMake<GCAccessSelectLayer>(version, dataVersion);
}

bool GCAccessSelectLayer::Init(const std::string& version, int dataVersion) {
  if (!Layer::init()) return false;
  DimHelper::Init();
  Image::setPackedPremultiplied(true);
  version_ = version;
  dataVersion_ = dataVersion;
  return true;
}

void GCAccessSelectLayer::onEnter() {
  Layer::onEnter();
  if (getChildByTag(kMenu) || !GCGameCenterInfo::Instance().NotSelected()) return;
  Label* title = Label::create("Menu", kTextFont, 30);
  title->setPosition(DimHelper::Instance().CenterTop() - Point{0, 60});
  addChild(title);
  std::vector<MenuItem*> items;
  for (const char* choice : kChoices) {
    items.push_back(MenuItem::create(Label::create(choice, kTextFont, 30), nullptr, nullptr,
                                     {this, &GCAccessSelectLayer::Click}));
    items.back()->setTag(static_cast<int>(items.size()) - 1);
  }
  Menu* menu = Menu::create(items);
  menu->alignVertically(10);
  menu->setPosition(DimHelper::Instance().Center());
  addChild(menu, 0, kMenu);
}

void GCAccessSelectLayer::Click(Node* item) {
  GCGameCenterInfo::Instance().AccessType(item->getTag());
  Login();
}

void GCAccessSelectLayer::Login() {
  removeChildByTag(kMenu);
  GCGameCenterInfo::Instance().SetSelected();
  if (Node* page = GCLoginCenter::Layer(version_, dataVersion_)) addChild(page);
}
