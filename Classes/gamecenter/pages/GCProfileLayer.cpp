#include "gamecenter/pages/GCProfileLayer.h"

#include "app/GameAdaptor.h"
#include "core/GCTextDb.h"
#include "core/GCTextUtil.h"
#include "core/LanguageUtil.h"
#include "data/DataManager.h"
#include "engine/base/Log.h"
#include "engine/scene/Action.h"
#include "gamecenter/core/GCGameCenterInfo.h"
#include "gamecenter/core/GCMake.h"
#include "gamecenter/pages/GCGameCenter.h"
#include "gamecenter/pages/GCMessages.h"
#include "gamecenter/pages/GCProfileEditLayer.h"
#include "gamecenter/requests/GCSend.h"
#include "gamecenter/widgets/GCFrame.h"
#include "gamecenter/widgets/GCPage.h"
#include "gamecenter/widgets/GCPhotoManager.h"
#include "gamecenter/widgets/GCPopup.h"
#include "ui/NodeHelpers.h"

namespace {
constexpr int kEdit = 102, kRemove = 100, kMessage = 104, kSureToRemove = 223;

class UpdateRequest : public GCProfileUpdateHandler {
 public:
  void OnOk() override {
    Ptr<GCProfileLayer> tab = static_cast<GCProfileLayer*>(getParent());
    GCProfileUpdateHandler::OnOk();
    tab->CleanAndReqProfile();
  }
};
}  // namespace

GCProfileLayer* GCProfileLayer::Layer() { return gcMake<GCProfileLayer>(); }

bool GCProfileLayer::Init() {
  Sprite* table = Layer::init() ? AddSprite(this, "gc_profile_table.png", FromCentre(0, -35)) : nullptr;
  if (!table) return false;
  readPictureFromRight(table);
  content_ = Node::create();
  content_->setContentSize(getContentSize());
  addChild(content_);
  return true;
}

void GCProfileLayer::Active() {
  GCTabLayer::Active();
  if (needsLoad_) ReqProfile();
}

void GCProfileLayer::Clear() {
  content_->removeAllChildren();
  card_ = nullptr;
  removeChildByTag(GCProfileEditLayer::kTag);
  needsLoad_ = true;
}

void GCProfileLayer::ReqProfile() {
  logLine("PROFILE REQ");
  Json::Value data;
  data["user_id"] = GCGameCenterInfo::Instance().Owner();
  data["language_type"] = LanguageUtil::Instance().getCurrentLanguageType();
  GCSend<GCBaseProfileHandler, const GCProfileInfo&>(this, data, {this, &GCProfileLayer::SetInfo});
}

void GCProfileLayer::CleanAndReqProfile() {
  logLine("PROFILE CLEAN");
  Clear();
  GCPhotoManager::Instance().RemovePhoto(profile_.user_photo);
  ReqProfile();
}

void GCProfileLayer::SetInfo(const GCProfileInfo& profile) {
  needsLoad_ = false;
  profile_ = profile;
  content_->removeAllChildren();
  card_ = GCProfileCard::Card(profile);
  card_->setPosition(FromCentre(0, -18));
  content_->addChild(card_);
  GCGameCenterInfo::Instance().AccountType(profile.user_type);
  addButtons();
  if (auto* page = dynamic_cast<GCGameCenter*>(getParent())) page->ShowName(profile.nickname);
}

void GCProfileLayer::addButtons() {
  const auto button = [this](const char* frame, int text, void (GCProfileLayer::*action)(Node*)) {
    return SpriteMenuItem(frame, DataManager::gameCenterText(text), LabelTypeManager::Instance()->labelType15,
                          {this, action});
  };
  if (profile_.user_id == SocialService::Instance().GameID()) {
    AddMenu(content_, {button("gc_profile_btn_edit", kEdit, &GCProfileLayer::Edit)}, FromCentre(82, -162));
    return;
  }
  if (!GCGameCenterInfo::Instance().IsNormalAccount()) return;
  AddMenu(content_,
          {button("gc_profile_btn_delete", kRemove, &GCProfileLayer::DelFriend),
           button("gc_profile_btn_message", kMessage, &GCProfileLayer::Send)},
          FromCentre(82, -162), 12);
  if (profile_.user_lastlogin == 0) return;
  AddText(content_, gcText(kGCLastSeen) + BeforeTimeString(profile_.user_lastlogin), 13, kInk,
          FromCentre(277, -52), 1, 190);
}

// --- The player's own profile

void GCProfileLayer::Edit(Node* sender) {
  GCEditProfileInfo record(profile_);
  record.photo = card_->GetPhotoTexture();
  GCProfileEditLayer* form = GCProfileEditLayer::Layer(record);
  if (!form) return;
  Ptr<UpdateRequest> update(new UpdateRequest);
  addChild(update);
  form->SetRequestHandler(update);
  addChild(form, 1);
}

// --- Another player's profile

void GCProfileLayer::Send(Node* sender) { WriteMessage(this, profile_.user_id); }

void GCProfileLayer::DelFriend(Node* sender) {
  AddGlobalPopup(GCPopup::Popup(DataManager::gameCenterText(kSureToRemove),
                                {this, &GCProfileLayer::ConfirmDelFriend}, nullptr));
}

void GCProfileLayer::ConfirmDelFriend(Node* sender) {
  GCSend<GCBaseFriendDeleteHandler>(this, GCMine({{"buddy_id", profile_.user_id}}),
                                    {this, &GCProfileLayer::friendDeleted});
}

// Returns home, since the player may be in the restaurant of the former friend.
void GCProfileLayer::friendDeleted() {
  if (::Layer* page = GCGameCenterInfo::Instance().GetMasterLayer()) page->removeFromParent();
  GameAdaptor::ReturnHome();
}
