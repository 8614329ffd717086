#include "gamecenter/pages/GCCustomerCenter.h"

#include "app/GameAdaptor.h"
#include "core/GCTextUtil.h"
#include "data/DataManager.h"
#include "gamecenter/core/GCMake.h"
#include "gamecenter/core/HttpClientHelper.h"
#include "platform/DeviceInfo.h"
#include "platform/PlatformCalls.h"
#include "platform/SocialService.h"
#include "ui/NodeHelpers.h"

namespace {
constexpr int kTitle = 1, kHelp = 390;
constexpr float kMargin = 30;

// Where an edition's players find help.
struct Contacts {
  const char *phone, *facebook, *ask;
};
constexpr Contacts kPublishers{"+1-202-555-0142", "https://facebook.example/valley.tw",
                               "https://support.example/valley"};
constexpr Contacts kOthers{"+1-202-555-0143", "https://facebook.example/valley",
                           "https://help.valley.example/ask?szKind=valley&szUserID="};
const Contacts& contacts() { return isPublisherEdition() ? kPublishers : kOthers; }

bool addHelp(Node* page, float fontSize) {
  const Sprite* panel = AddSprite(page, "gc_customer_table.png", FromCentre(0, -35));
  if (!panel) return false;
  const float width = panel->getContentSize().width - 2 * kMargin;
  Label* help =
      Label::create(DataManager::gameCenterText(kHelp), kTextFont, fontSize, {width, 0}, HAlign::Center);
  help->setTextColor(kGCBrown);
  help->setPosition(panel->getPosition());
  page->addChild(help);
  return true;
}
}  // namespace

GCCustomerCenter* GCCustomerCenter::Layer() { return gcMake<GCCustomerCenter>(); }

bool GCCustomerCenter::Init() {
  LoadPVRCCZ("gc_customer");
  return buildScreen(DataManager::gameCenterText(kTitle)) && addHelp(this, 22);
}

void GCCustomerCenter::Close(Node* sender) {
  removeFromParent();
  GameAdaptor::ReturnGame(false);
}

// --- The tab

GCGameInquiryLayer* GCGameInquiryLayer::Layer() { return gcMake<GCGameInquiryLayer>(); }

bool GCGameInquiryLayer::Init() {
  LoadPVRCCZ("gc_customer");
  return Layer::init() && addHelp(this, 18);
}

void GCGameInquiryLayer::Call(Node* sender) {
  addChild(GCPopup::Popup(Dict::Instance().Get("call_confirm"), {this, &GCGameInquiryLayer::ConfirmCall},
                          nullptr));
}
void GCGameInquiryLayer::ConfirmCall(Node* sender) { DeviceInfo::Instance().Call(contacts().phone); }
void GCGameInquiryLayer::OpenTwitter(Node* sender) {
  DeviceInfo::Instance().OpenUrl("https://twitter.example/valley");
}
void GCGameInquiryLayer::OpenFacebook(Node* sender) { DeviceInfo::Instance().OpenUrl(contacts().facebook); }
void GCGameInquiryLayer::OpenBlog(Node* sender) {
  DeviceInfo::Instance().OpenUrl("https://fans.valley.example/");
}
void GCGameInquiryLayer::OpenAsk(Node* sender) {
  std::string address = contacts().ask;
  if (!isPublisherEdition()) address += HttpClientHelper::UrlEncode(SocialService::Instance().SocialID());
  DeviceInfo::Instance().OpenUrl(address);
}
