#include "gamecenter/widgets/GCPopup.h"

#include <algorithm>

#include "core/GCTextDb.h"
#include "core/SoundManager.h"
#include "engine/scene/Action.h"
#include "engine/scene/Director.h"
#include "engine/services/Audio.h"
#include "gamecenter/core/DimHelper.h"
#include "gamecenter/core/GCGameCenterInfo.h"
#include "gamecenter/core/GCMake.h"
#include "gamecenter/widgets/GCFrame.h"
#include "ui/NodeHelpers.h"

namespace {

constexpr int kPopupDepth = 3000;

MenuItem* button(const char* frame, int text, const ItemCallback& callback) {
  return SpriteMenuItem(frame, gcText(text), LabelTypeManager::Instance()->labelType11, callback);
}

WeakPtr<GCPopup>& lastQuestion() {
  static WeakPtr<GCPopup> question;
  return question;
}

void endSameMessage(GCPopup* popup, const std::string& message) {
  static WeakPtr<GCPopup> last;
  static std::string said;
  if (last && said == message) last->removeFromParent();
  last = popup;
  said = message;
}

}  // namespace

GCPopup* GCPopup::Popup(const std::string& message, const ItemCallback& ok) {
  return gcMake<GCPopup>(message, ok);
}

GCPopup* GCPopup::Popup(const std::string& message, const ItemCallback& yes, const ItemCallback& no) {
  return gcMake<GCPopup>(message, yes, no);
}

GCPopup* GCPopup::Message(const std::string& message, const ItemCallback& closed) {
  GCPopup* popup = Popup(message, closed);
  if (popup) popup->SetBackCallback(closed);
  return popup;
}

bool GCPopup::Init(const std::string& message, const ItemCallback& ok) {
  EndQuestion();
  if (!ok) endSameMessage(this, message);
  LoadPVRCCZ("gc_popup");
  ok_ = ok;
  close_ = nullptr;
  return build(message, {button("gc_popup_btn_confirm", kGCOk, {this, &GCPopup::Ok})});
}

bool GCPopup::Init(const std::string& message, const ItemCallback& yes, const ItemCallback& no) {
  EndQuestion();
  LoadPVRCCZ("gc_popup");
  ok_ = yes;
  close_ = no;
  if (!no) lastQuestion() = this;
  return build(message, {button("gc_popup_btn_yes", kGCYes, {this, &GCPopup::Ok}),
                         button("gc_popup_btn_no", kGCNo, {this, &GCPopup::OkClose})});
}

bool GCPopup::build(const std::string& message, const std::vector<MenuItem*>& buttons) {
  if (!Layer::init() || !AddMessage(this, message, buttons)) return false;
  GCKeyBackManager::Instance().addKeyBackLayer(this);
  return true;
}

void GCPopup::onEnter() {
  Layer::onEnter();
  SoundManager::Instance().playSound(SoundManager::kPopupOpen, false);
  setScale(0.8f);
  runAction(Actions::scaleTo(0.08f, 1));
}

void GCPopup::Ok(Node* sender) { close(ok_, sender); }
void GCPopup::OkClose(Node* sender) { close(close_, sender); }

void GCPopup::close(const ItemCallback& callback, Node* sender) {
  if (closed_) return;
  closed_ = true;
  SoundManager::Instance().playSound(SoundManager::kButton, false);
  Ptr<GCPopup> alive = this;
  GCKeyBackManager::Instance().removeKeyBackLayer(this);
  callback(sender);
  removeFromParent();
}

bool GCPopup::onKeyReleased(Key key) {
  return key == Key::Back && GCKeyBackManager::Instance().keyBackAction(this);
}

// Closes the popup after the key event, since the callback may close or open whole pages.
void GCPopup::closeByKeyBackManager() { runAction(Actions::call({this, &GCPopup::OkClose})); }

// Popups and pages call this when they open, since the "Yes" of a question behind them could still
// be tapped.
void EndQuestion() {
  const Ptr<GCPopup> question = lastQuestion().get();
  if (question && question->isRunning()) question->OkClose(nullptr);
}

void ShowPopup(Node* popup) {
  Scene* scene = Director::instance().getRunningScene();
  if (!scene || !popup) return;
  int front = 0;
  for (const auto& other : scene->getChildren()) front = std::max(front, other->getZOrder());
  scene->addChild(popup, front);
}

void AddGlobalPopup(GCPopup* popup) {
  Node* place = GCGameCenterInfo::Instance().GetMasterLayer();
  if (!place) place = Director::instance().getRunningScene();
  if (place && popup) place->addChild(popup, kPopupDepth);
}

GCPopup* QuitPopup(const std::string& message) {
  return GCPopup::Message(message, [](Node*) { QuitGame(); });
}

GCPopup* TryAgainPopup(const std::string& question, const ItemCallback& again) {
  return GCPopup::Popup(question, again, [](Node*) { QuitGame(); });
}

void AskToQuit(Node* page) {
  constexpr int kText = 22, kTag = 20010;
  if (Node* question = page->getChildByTag(kTag)) return question->removeFromParent();
  GCPopup* question = GCPopup::Popup(
      gcText(kText), [](Node*) { QuitGame(); }, nullptr);
  if (question) page->addChild(question, kTag, kTag);
}

void QuitGame() {
  Audio::instance().end();
  Director::instance().end();
}
