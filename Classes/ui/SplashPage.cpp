#include "ui/SplashPage.h"

#include <cmath>
#include <iterator>

#include "core/MyUtil.h"
#include "data/DataManager.h"
#include "engine/base/Log.h"
#include "platform/PlatformCalls.h"
#include "ui/MyView.h"

namespace {

constexpr const char* kMarketSuffixes[] = {"", "_t", "_k", "_l", "_g", "_kp", "_a", "_n", "_h"};

const char* marketSuffix() {
  int market = getMarketIdPLT();
  return market >= 0 && market < static_cast<int>(std::size(kMarketSuffixes)) ? kMarketSuffixes[market] : "";
}

// Icons 2 and 6 show buttons of the game, so they need the buttons' texts.
Sprite* tipIcon(int no) {
  std::string frame = MyUtil::createName("gametip_icon_%d.png", no);
  if (no < 0 || !SpriteFrameCache::instance().has(frame)) return nullptr;
  if (no != 2 && no != 6) return Sprite::createWithFrame(frame);
  LabelSprite* icon =
      LabelSprite::createWithSpriteFrameName(frame.c_str(), DataManager::uiText(no == 2 ? 103 : 104),
                                             LabelTypeManager::Instance()->labelType1, false, {34, 19});
  if (icon) icon->setLabelPosition({40, 11});
  return icon;
}

}  // namespace

SplashPage* SplashPage::create(const std::string& picture) { return make<SplashPage>(picture); }

SplashPage::~SplashPage() { TextureCache::instance().remove(picture_); }

bool SplashPage::init(const std::string& picture) {
  if (!initWithColor({0, 0, 0, 255})) return false;
  picture_ = picture;
  Sprite* background = Sprite::create(picture_);
  if (!background) return false;
  const Size& size = getContentSize();
  MyView::addChildNode(this, background, {size.width / 2, size.height / 2});
  MyView::createSLabel(this, "v" + getAppVersionNamePLT() + marketSuffix(), kTextFont, 13, {1, 0},
                       {size.width - 6, 4});
  if (Node* tip = createTip()) MyView::addChildNode(this, tip, {0.5f, 1}, {size.width / 2, size.height - 16});
  return true;
}

Node* SplashPage::createTip() {
  const auto* tip = DataManager::Instance().getTipDataRand();
  Sprite* panel = tip ? Sprite::createWithFrame("gametip_table.png") : nullptr;
  if (!panel) return nullptr;
  const Size size = panel->getContentSize();
  LabelSprite* title = LabelSprite::createWithSpriteFrameName(
      "gametip_title.png", DataManager::uiText(4), LabelTypeManager::Instance()->labelType0, false, {73, 19});
  MyView::addChildNode(panel, title, {0.5f, 1}, {size.width / 2, size.height + 12});

  float textWidth = size.width - 24;
  if (Sprite* icon = tipIcon(tip->getIconNo())) {
    MyView::addChildNode(panel, icon, {0, 0.5f}, {12, size.height / 2});
    textWidth -= icon->getContentSize().width + 8;
  }
  textWidth = std::floor(textWidth);
  Label* text =
      MyView::createMLabel(panel, tip->getText(), {textWidth, 0}, HAlign::Center, kTextFont, 16, {0.5f, 0.5f},
                           {size.width - 12 - textWidth / 2, size.height / 2}, {textWidth, size.height - 20});
  if (!text) return panel;
  text->setTextColor({255, 255, 255});
  balanceLines(text);
  return panel;
}

void SplashPage::setProgressBarValue(int value) { setProgressBarValuePLT(value); }
void SplashPage::removeProgressBar() { endProgressBarPLT(); }

void SplashPage::onEnter() {
  ColorLayer::onEnter();
  startProgressBarPLT();
}

void SplashPage::onExit() {
  logLine("splashexit");
  removeProgressBar();
  ColorLayer::onExit();
}
