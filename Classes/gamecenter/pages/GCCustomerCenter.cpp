#include "gamecenter/pages/GCCustomerCenter.h"

#include "app/GameAdaptor.h"
#include "core/GCTextUtil.h"
#include "data/DataManager.h"
#include "gamecenter/core/GCMake.h"
#include "gamecenter/core/HttpClientHelper.h"
#include "gamecenter/widgets/GCFrame.h"
#include "platform/DeviceInfo.h"
#include "platform/PlatformCalls.h"
#include "platform/SocialService.h"
#include "ui/NodeHelpers.h"

namespace {
constexpr int kTitle = 1, kHelp = 390;
constexpr float kMargin = 30;

// Where an edition's players find help. Addresses stand without "https://".
constexpr const char *kTwitter = "twitter.example/valley", *kFans = "fans.valley.example";
struct Contacts {
  const char *phone, *facebook, *ask;
};
constexpr Contacts kPublishers{"+1-202-555-0142", "facebook.example/valley.tw", "support.example/valley"};
constexpr Contacts kOthers{"+1-202-555-0143", "facebook.example/valley", "help.valley.example/ask"};
const Contacts& contacts() { return isPublisherEdition() ? kPublishers : kOthers; }
void openPage(const std::string& address) { DeviceInfo::Instance().OpenUrl("https://" + address); }

bool addHelp(Node* page, float fontSize, float y) {
  const Sprite* panel = AddSprite(page, "gc_customer_table.png", FromCentre(0, -35));
  if (!panel) return false;
  const float width = panel->getContentSize().width - 2 * kMargin;
  Label* help =
      Label::create(DataManager::gameCenterText(kHelp), kTextFont, fontSize, {width, 0}, HAlign::Center);
  help->setTextColor(kInk);
  help->setPosition(FromCentre(0, y));
  page->addChild(help);
  return true;
}
}  // namespace

GCCustomerCenter* GCCustomerCenter::Layer() { return gcMake<GCCustomerCenter>(); }

bool GCCustomerCenter::Init() {
  LoadPVRCCZ("gc_customer");
  return buildScreen(DataManager::gameCenterText(kTitle)) && addHelp(this, 22, 32);
}

void GCCustomerCenter::Close(Node* sender) {
  removeFromParent();
  GameAdaptor::ReturnGame(false);
}

void OpenFanPage() { openPage(kFans); }

// --- The tab

GCGameInquiryLayer* GCGameInquiryLayer::Layer() { return gcMake<GCGameInquiryLayer>(); }

bool GCGameInquiryLayer::Init() {
  LoadPVRCCZ("gc_customer");
  if (!Layer::init() || !addHelp(this, 18, 65)) return false;
  std::vector<MenuItem*> links;
  const auto addLink = [&](const char* text, void (GCGameInquiryLayer::*open)(Node*)) {
    Label* words = Label::create(text, kTextFont, 18);
    words->setTextColor(kInk);
    links.push_back(MenuItemLabelEx(words, {this, open}));
  };
  addLink(contacts().phone, &GCGameInquiryLayer::Call);
  addLink(kTwitter, &GCGameInquiryLayer::OpenTwitter);
  addLink(contacts().facebook, &GCGameInquiryLayer::OpenFacebook);
  addLink(kFans, &GCGameInquiryLayer::OpenBlog);
  addLink(contacts().ask, &GCGameInquiryLayer::OpenAsk);
  AddMenu(this, links, FromCentre(0, -90))->alignVertically(8);
  return true;
}

void GCGameInquiryLayer::Call(Node* sender) {
  addChild(GCPopup::Popup(Dict::Instance().Get("call_confirm"), {this, &GCGameInquiryLayer::ConfirmCall},
                          nullptr));
}
void GCGameInquiryLayer::ConfirmCall(Node* sender) { DeviceInfo::Instance().Call(contacts().phone); }
void GCGameInquiryLayer::OpenTwitter(Node* sender) { openPage(kTwitter); }
void GCGameInquiryLayer::OpenFacebook(Node* sender) { openPage(contacts().facebook); }
void GCGameInquiryLayer::OpenBlog(Node* sender) { OpenFanPage(); }
void GCGameInquiryLayer::OpenAsk(Node* sender) {
  std::string address = contacts().ask;
  if (!isPublisherEdition())
    address += "?szKind=valley&szUserID=" + HttpClientHelper::UrlEncode(SocialService::Instance().SocialID());
  openPage(address);
}
