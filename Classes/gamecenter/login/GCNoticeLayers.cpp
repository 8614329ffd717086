#include "gamecenter/login/GCNoticeLayers.h"

#include <algorithm>

#include "app/GameAdaptor.h"
#include "core/GCTextDb.h"
#include "core/MyUtil.h"
#include "core/TextFormat.h"
#include "data/DataManager.h"
#include "engine/base/Log.h"
#include "engine/scene/Action.h"
#include "gamecenter/core/DimHelper.h"
#include "gamecenter/core/GCMake.h"
#include "gamecenter/core/HttpClientHelper.h"
#include "gamecenter/widgets/GCFrame.h"
#include "gamecenter/widgets/GCLoadingCircle.h"
#include "gamecenter/widgets/GCPage.h"
#include "platform/DeviceInfo.h"
#include "scene/Game.h"
#include "ui/NodeHelpers.h"

namespace {

constexpr int kTextNotice = 1, kPictureNotice = 5;
constexpr int kNotToday = 79, kCloseText = 77;
constexpr int kNoNotices = 74, kPages = 78, kNotTodayAtAll = 70;
constexpr Size kPicture{564, 376}, kNotePad{400, 400};
constexpr float kLift = 21.5f;
constexpr float kFooter = 47;

const DimHelper& screen() { return DimHelper::Instance(); }

std::string pictureKey(int number) { return fmtStr("gc_notice_img_%d", number); }

void loadSheets() {
  LoadPVRCCZ("gc_notice");
  LoadPVRCCZ("gc_common_1");
}

MenuItem* closeButton(const ItemCallback& callback) {
  return SpriteMenuItem("gc_btn_close", DataManager::gameCenterText(kCloseText),
                        LabelTypeManager::Instance()->labelType1, callback, false, {77, 28});
}

Label* addText(Node* parent, const std::string& text, float fontSize, const Point& place) {
  Label* label = Label::create(text, kTextFont, fontSize);
  label->setTextColor(kInk);
  label->setPosition(place);
  parent->addChild(label);
  return label;
}

}  // namespace

// --- A picture from a server

GCNoticePicture* GCNoticePicture::create(const std::string& key, const std::string& url,
                                         const Size& largest) {
  return make<GCNoticePicture>(key, url, largest);
}

bool GCNoticePicture::init(const std::string& key, const std::string& url, const Size& largest) {
  if (!Node::init()) return false;
  key_ = key;
  largest_ = largest;
  circle_ = GCLoadingCircle::Node();
  addChild(circle_);
  HttpClientHelper::GetPhoto(url, {this, &GCNoticePicture::OnLoadImg});
  return true;
}

void GCNoticePicture::OnLoadImg(const HttpResponse& response) {
  circle_->removeFromParent();
  if (!isRunning()) return;
  std::string bytes;
  HttpClientHelper::ParsePhoto(response, bytes);
  Image* image = Image::create(bytes);
  Texture* texture = image ? TextureCache::instance().add(key_, *image) : nullptr;
  if (!texture) return removeFromParent();
  Sprite* picture = Sprite::createWithTexture(texture);
  const Size& size = picture->getContentSize();
  picture->setScale(std::min({1.f, largest_.width / size.width, largest_.height / size.height}));
  addChild(picture);
}

void GCNoticePicture::onExit() {
  TextureCache::instance().remove(key_);
  Node::onExit();
}

// --- The frame

bool GCNoticeFrame::build(const std::string& title, const std::string& pictureKey, const std::string& url) {
  loadSheets();
  if (!Layer::init()) return false;
  addChild(ColorLayer::create({0, 0, 0, kGCDim}));
  const Point centre = screen().Center(), middle = centre + Point{0, kLift};
  if (!AddSprite(this, "gc_notice_popup_bg.png", centre)) return false;
  AddText(this, title, 17, kInk, {centre.x - 240, kFooter}, 0, 200);
  GCNoticePicture* picture = GCNoticePicture::create(pictureKey, url, kPicture);
  picture->setPosition(middle);
  addChild(picture);
  AddMenu(this, {EmptyMenuItem(kPicture, {this, &GCNoticeFrame::Click})}, middle);
  AddMenu(this, {closeButton({this, &GCNoticeFrame::Close})}, {centre.x + 233, kFooter});
  return true;
}

// --- One notice

GCNoticePopup* GCNoticePopup::Popup(const GCNotificationInfoEx& notice, int place, int count) {
  return gcMake<GCNoticePopup>(notice, place, count);
}

bool GCNoticePopup::Init(const GCNotificationInfoEx& notice, int place, int count) {
  notice_ = notice;
  place_ = place;
  count_ = count;
  if (!build(DataManager::gameCenterText(kNotToday), pictureKey(place), notice.imageUrl)) return false;
  const float x = screen().Center().x;
  bool hidden = !GCGameCenterInfo::Instance().ShowNotification(notice.index);
  AddTickBox(this, hidden, {this, &GCNoticePopup::Toggle}, {x - 265, kFooter});
  addText(this, fmtStr("%d / %d", place + 1, count), 19, {x, kFooter});
  return true;
}

void GCNoticePopup::Toggle(Node* sender) {
  GCGameCenterInfo::Instance().SetNotificationState(notice_.index, !IsTicked(sender));
}

void GCNoticePopup::Click(Node* sender) {
  if (!notice_.imageLink.empty()) DeviceInfo::Instance().OpenUrl(notice_.imageLink);
}

void GCNoticePopup::Close(Node* sender) {
  setVisible(false);
  auto* layer = dynamic_cast<GCNoticePopupLayer*>(getParent());
  if (!layer) return;
  if (place_ + 1 < count_) return layer->DelayedShowNoticePopup(static_cast<size_t>(place_) + 1, 0.06f);
  layer->removeFromParent();
}

void GCNoticePopup::onExit() {
  logLine("noticepopupexit");
  GCNoticeFrame::onExit();
}

// --- Notices one after another

GCNoticePopupLayer* GCNoticePopupLayer::Layer(const std::vector<GCNotificationInfo>& notices, bool showAll) {
  return gcMake<GCNoticePopupLayer>(notices, showAll);
}

bool GCNoticePopupLayer::Init(const std::vector<GCNotificationInfo>& notices, bool showAll) {
  for (int i = 0; i < static_cast<int>(notices.size()); ++i) {
    if (!showAll && !GCGameCenterInfo::Instance().ShowNotification(i)) continue;
    notices_.push_back({notices[static_cast<size_t>(i)], i});
  }
  return Layer::init();
}

void GCNoticePopupLayer::onEnter() {
  Layer::onEnter();
  if (notices_.empty()) return removeFromParent();
  setKeypadEnabled(true);
  if (!popup_) ShowNoticePopup(0);
}

void GCNoticePopupLayer::ShowNoticePopup(size_t place) {
  if (place >= notices_.size()) return removeFromParent();
  if (popup_) popup_->removeFromParent();
  popup_ = GCNoticePopup::Popup(notices_[place], static_cast<int>(place), static_cast<int>(notices_.size()));
  if (!popup_) return removeFromParent();
  addChild(popup_);
  Input::instance().noteChange();
}

void GCNoticePopupLayer::DelayedShowNoticePopup(size_t place, float delay) {
  next_ = place;
  scheduleOnce(&GCNoticePopupLayer::ShowNoticePopupFromIndex, delay);
}

void GCNoticePopupLayer::ShowNoticePopupFromIndex(float elapsed) { ShowNoticePopup(next_); }

bool GCNoticePopupLayer::onKeyReleased(Key key) {
  if (key != Key::Back) return false;
  setKeypadEnabled(false);
  runAction(Actions::removeSelf());
  return true;
}

void GCNoticePopupLayer::onExit() {
  logLine("noticepopuplayerexit");
  Layer::onExit();
  GameAdaptor::ReturnGame(true);
}

// --- The sale of the day

GCTargetNoticeLayer* GCTargetNoticeLayer::Layer(const Callback<void()>& closed) {
  return gcMake<GCTargetNoticeLayer>(closed);
}

bool GCTargetNoticeLayer::Init(const Callback<void()>& closed) {
  closed_ = closed;
  const GCNotificationInfo& sale = GCGameCenterInfo::Instance().GetTargetNotifyData();
  return sale.salesFlag == 0 ? Layer::init() : build("", "target_images", sale.imageUrl);
}

void GCTargetNoticeLayer::onEnter() {
  GCNoticeFrame::onEnter();
  if (GCGameCenterInfo::Instance().GetTargetNotifyData().salesFlag == 0) return Close(nullptr);
  setKeypadEnabled(true);
}

void GCTargetNoticeLayer::Click(Node* sender) {
  Ptr<Node> alive = this;
  const int item = GCGameCenterInfo::Instance().GetTargetNotifyData().inappNo;
  if (auto* game = dynamic_cast<Game*>(closed_.target())) game->tryInappPurchase(item);
  Close(sender);
}

void GCTargetNoticeLayer::Close(Node* sender) {
  Ptr<Node> alive = this;
  closed_();
  removeFromParent();
}

bool GCTargetNoticeLayer::onKeyReleased(Key key) {
  return CloseOnBack(this, key, {this, &GCTargetNoticeLayer::Close});
}

void GCTargetNoticeLayer::onExit() {
  logLine("targetnoticeexit");
  GCGameCenterInfo::Instance().ClearTargetNotifyData();
  GCNoticeFrame::onExit();
}

// --- All notices side by side

GCNoticeNode* GCNoticeNode::Node(int index, const GCNotificationInfo& notice) {
  return gcMake<GCNoticeNode>(index, notice);
}

bool GCNoticeNode::Init(int index, const GCNotificationInfo& notice) {
  index_ = index;
  notice_ = notice;
  if (notice.type != kTextNotice) return true;
  Label* text = Label::create(notice.comment, kTextFont, 18, kNotePad, HAlign::Center, VAlign::Center);
  text->setTextColor(kInk);
  addChild(text);
  return true;
}

void GCNoticeNode::SetTouchRect(const Size& size) {
  AddMenu(this, {EmptyMenuItem(size, {this, &GCNoticeNode::Click})}, {});
}

void GCNoticeNode::LoadImg() {
  if (notice_.type != kPictureNotice || picture_) return;
  picture_ = GCNoticePicture::create(pictureKey(index_), notice_.imageUrl, kPicture);
  addChild(picture_.get());
}

void GCNoticeNode::Click(::Node* sender) {
  if (!notice_.imageLink.empty()) DeviceInfo::Instance().OpenUrl(notice_.imageLink);
}

void GCNoticeNode::onExit() {
  logLine("noticeexit");
  ::Node::onExit();
}

GCNoticeLayer* GCNoticeLayer::Layer(const std::vector<GCNotificationInfo>& notices) {
  return gcMake<GCNoticeLayer>(notices);
}

bool GCNoticeLayer::Init(const std::vector<GCNotificationInfo>& notices) {
  if (!Layer::init()) return false;
  loadSheets();
  addChild(ColorLayer::create({253, 243, 184}));
  if (Sprite* top = Sprite::createWithFrame("gc_bg_top.png")) {
    AlignTop(top, screen().CenterTop());
    addChild(top);
  }
  if (Sprite* bottom = Sprite::createWithFrame("gc_bg_bottom.png")) {
    AlignBot(bottom, screen().CenterBottom());
    addChild(bottom);
  }
  if (notices.empty()) {
    addText(this, gcText(kNoNotices), 30, screen().Center() + Point{0, 20});
  } else {
    addPages(notices);
  }
  addFooter();
  setKeypadEnabled(true);
  return true;
}

void GCNoticeLayer::addPages(const std::vector<GCNotificationInfo>& notices) {
  left_ = SpriteMenuItem("gc_btn_arrow", [this](Node*) { turn(-1); });
  right_ = SpriteMenuItem("gc_btn_arrow", [this](Node*) { turn(1); });
  if (!left_ || !right_) return;
  const Point centre = screen().Center();
  const float width = screen().ViewRect().size.width, arrow = left_->getContentSize().width;
  for (int i = 0; i < static_cast<int>(notices.size()); ++i) {
    GCNoticeNode* page = GCNoticeNode::Node(i, notices[static_cast<size_t>(i)]);
    page->setPosition(centre + Point{static_cast<float>(i) * width, 20});
    page->SetTouchRect({width - 4 * arrow, kPicture.height});
    pages_.push_back(page);
    addChild(page);
  }
  left_->setScaleX(-1);
  AddMenu(this, {left_}, {arrow + 1, centre.y});
  AddMenu(this, {right_}, {width - arrow - 1, centre.y});
  pageLabel_ = addText(this, "", 28, {centre.x, 25});
  update();
}

void GCNoticeLayer::addFooter() {
  const float x = screen().Center().x;
  AddMenu(this, {closeButton({this, &GCNoticeLayer::Close})}, {x + 265, 25});
  bool hidden = !GCGameCenterInfo::Instance().ShowToday();
  AddTickBox(this, hidden, {this, &GCNoticeLayer::Toggle}, {x - 295, 25});
  addText(this, gcText(kNotTodayAtAll), 18, {x - 275, 25})->setAnchorPoint(0, 0.5f);
}

void GCNoticeLayer::update() {
  const int last = static_cast<int>(pages_.size()) - 1;
  left_->setVisible(page_ > 0);
  right_->setVisible(page_ < last);
  pageLabel_->setString(last > 0 ? fillText(gcText(kPages), {page_ + 1, last + 1}) : "");
  pages_[static_cast<size_t>(page_)]->LoadImg();
}

void GCNoticeLayer::turn(int step) {
  const int next = page_ + step;
  if (next < 0 || next >= static_cast<int>(pages_.size())) return;
  page_ = next;
  const float way = -static_cast<float>(step) * screen().ViewRect().size.width;
  for (const auto& page : pages_) page->runAction(Actions::moveBy(0.5f, {way, 0}));
  update();
}

void GCNoticeLayer::Toggle(Node* sender) {
  for (int i = 0; i < static_cast<int>(pages_.size()); ++i) {
    GCGameCenterInfo::Instance().SetNotificationState(i, !IsTicked(sender));
  }
}

void GCNoticeLayer::Close(Node* sender) {
  Ptr<Node> alive = this;
  GameAdaptor::ReturnGame(false);
  removeFromParent();
}

bool GCNoticeLayer::onKeyReleased(Key key) { return CloseOnBack(this, key, {this, &GCNoticeLayer::Close}); }
