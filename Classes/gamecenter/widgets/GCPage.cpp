#include "gamecenter/widgets/GCPage.h"

#include <algorithm>

#include "gamecenter/core/DimHelper.h"
#include "gamecenter/core/GCGameCenterInfo.h"
#include "gamecenter/widgets/GCFrame.h"
#include "gamecenter/widgets/GCPopup.h"
#include "ui/MyView.h"
#include "ui/NodeHelpers.h"

namespace {
constexpr float kTitleSize = 32;
constexpr float kEdge = 4;
}  // namespace

Point FromCentre(float x, float y) { return DimHelper::Instance().Center() + Point{x, y}; }

Sprite* AddSprite(Node* page, const std::string& frame, const Point& place) {
  Sprite* sprite = Sprite::createWithFrame(frame);
  if (!sprite) return nullptr;
  sprite->setPosition(place);
  page->addChild(sprite);
  return sprite;
}

Label* AddText(Node* page, const std::string& text, float fontSize, const Color& color, const Point& place,
               float anchor, float width, const char* font) {
  Label* label = Label::create(text, font, fontSize);
  label->setTextColor(color);
  cutLabel(label, {width, fontSize * 2});
  label->setAnchorPoint(anchor, 0.5f);
  label->setPosition(place);
  page->addChild(label);
  return label;
}

Label* PlayersText(const std::string& text, float width) {
  Label* label = Label::create(text, kTextFont, 15, {width, 0});
  label->setTextColor(kInk);
  return label;
}

void GCPage::onEnter() {
  EndQuestion();
  ColorLayer::onEnter();
}

void GCPage::onExit() {
  EndQuestion();
  ColorLayer::onExit();
}

bool GCPage::onKeyReleased(Key key) { return CloseOnBack(this, key, {this, &GCPage::Close}); }

bool GCPage::addGround(Node* page, const Color& tint) {
  LoadPVRCCZ("gc_common_1");
  const DimHelper& screen = DimHelper::Instance();
  Sprite* ground = Sprite::createWithFrame("gc_infomenu_bg.png");
  Sprite* foot = Sprite::createWithFrame("gc_table_info.png");
  if (!ground || !foot) return false;
  const float width = DimHelper::ViewSize().width;
  FitSprite(ground, std::max(width, ground->getContentSize().width), ground->getContentSize().height);
  AlignTop(ground, screen.CenterTop());
  FitSprite(foot, width, foot->getContentSize().height);
  AlignBot(foot, screen.CenterBottom());
  for (Sprite* part : {ground, foot}) {
    part->setColor(tint);
    page->addChild(part);
  }
  return true;
}

void GCPage::shadeBehind(ColorLayer* window) {
  constexpr uint8_t kLight = 255 - kGCDim;
  window->setOpacity(kGCDim);
  const auto* page = dynamic_cast<GCPage*>(GCGameCenterInfo::Instance().GetMasterLayer());
  if (page && page->title_) addGround(window, {kLight, kLight, kLight});
}

bool GCPage::buildScreen(const std::string& title) {
  if (!ColorLayer::init() || !addGround(this, {255, 255, 255})) return false;
  const DimHelper& screen = DimHelper::Instance();
  MenuItem* close = SpriteMenuItem("gc_btn_closed", {this, &GCPage::Close});
  if (!close) return false;
  title_ =
      AddText(this, "", kTitleSize, kTitleColor, screen.LeftTop() + Point{28, -30}, 0, 200, kCaptionFont);
  title_->enableOutline(kInk, 2);
  setTitle(title);
  const Size& button = close->getContentSize();
  AddMenu(this, {close}, screen.RightTop() - Point{button.width / 2 + kEdge, button.height / 2 + kEdge});
  setTouchEnabled(true);
  setKeypadEnabled(true);
  return true;
}

void GCPage::setTitle(const std::string& title) {
  title_->setFontSize(kTitleSize);
  title_->setString(title);
  cutLabel(title_, {titleRoom_, 60});
}

void GCPage::addTabs(const std::vector<MenuItem*>& tabs, float fromRight, float gap) {
  constexpr float kBetween = 8;
  const Point place{DimHelper::Instance().RightTop().x - fromRight, FromCentre(0, 206).y};
  MyView::levelCaptions(tabs);
  AddMenu(this, tabs, place, gap);
  const MenuItem* first = tabs.front();
  const float left = place.x + first->getPositionX() - first->getContentSize().width / 2;
  titleRoom_ = std::min(titleRoom_, left - kBetween - title_->getPositionX());
  setTitle(title_->getString());
}

bool GCPage::buildWindow(const std::string& title) {
  LoadPVRCCZ("gc_common_1");
  LoadPVRCCZ("gc_trans_language");
  MenuItem* close = SpriteMenuItem("gc_share_btn_close", {this, &GCPage::Close});
  if (!ColorLayer::init() || !close) return false;
  shadeBehind(this);
  if (!AddSprite(this, "gc_popup_table.png", FromCentre(0, -12))) return false;
  AddTitle(this, "gc_title_popup.png", title, FromCentre(0, 188));
  AddMenu(this, {close}, FromCentre(290, 182));
  setTouchEnabled(true);
  setKeypadEnabled(true);
  return true;
}

bool GCPlainPage::Init() {
  if (!ColorLayer::init()) return false;
  setTouchEnabled(true);
  setKeypadEnabled(true);
  return true;
}
