#include "minigame/MiniGame.h"

#include <utility>

#include "app/GameCenterAdaptor.h"
#include "core/DownFileUtils.h"
#include "core/ResourcePack.h"
#include "data/DataManager.h"
#include "engine/services/SettingsStore.h"
#include "protocol/GameRequests.h"
#include "scene/Game.h"
#include "ui/MyView.h"
#include "ui/NodeHelpers.h"

bool MiniGame::init(const Ended& ended, SoundIndex music, const std::string& pack, const NoteLook& look) {
  if (!BaseLayer::init()) return false;
  ended_ = ended;
  music_ = music;
  look_ = look;
  if (!pack.empty())
    RpkCache::sharedRpkCache().addMemFilesWithFile(
        DownFileUtils::Instance().getFluidFullPath("rpk/" + pack + ".rpk"));
  return true;
}

Node* MiniGame::addBackground(Sprite* picture, bool keepsSides) {
  if (picture && !keepsSides) readPictureFromRight(picture);
  ColorLayer* black = ColorLayer::create({0, 0, 0, 255});
  const auto [w, h] = getContentSize();
  if (picture) MyView::addChildNode(black, picture, {w / 2, h / 2});
  addChild(black, -1);
  return black;
}

MenuItem* MiniGame::createExitButton(const char* frame, int textNo) {
  return MyView::createMenuItem({.frame = frame, .text = miniGameText(textNo), .box = {130, 28}},
                                {this, [this](Node*) {
                                   sound(SoundManager::kButton);
                                   exit();
                                 }});
}

Menu* MiniGame::menuOf(Node* parent) {
  Menu* menu = Menu::create();
  parent->addChild(menu);
  addControl(menu);
  return menu;
}

void MiniGame::onEnter() {
  BaseLayer::onEnter();
  SoundManager::Instance().playMusic(music_, true);
  ctrBtn(true);
}

void MiniGame::onExit() {
  SoundManager::Instance().stopMusic();
  BaseLayer::onExit();
}

bool MiniGame::onKeyReleased(Key key) {
  if (key != Key::Back) return false;
  sound(SoundManager::kButton);
  exit();
  return true;
}

void MiniGame::exit() {
  const Ptr<MiniGame> alive = this;
  const Ended ended = std::exchange(ended_, nullptr);
  ended(this);
  removeFromParent();
}

void MiniGame::fetch(const char* endpoint, const Answered& answered,
                     const std::map<std::string, Json::Value>& fields, Busy busy) {
  const Callback<void()> lost{this, &MiniGame::fail};
  GameRequest::send({.endpoint = endpoint,
                     .fields = fields,
                     .busy = busy,
                     .hasKey = hasKeys_,
                     .isChange = false,
                     .lost = [lost] { lost(); }},
                    answered);
}

void MiniGame::send(const char* endpoint, const Answered& answered,
                    const std::map<std::string, Json::Value>& fields) {
  const GameRequest request{
      .endpoint = endpoint, .fields = fields, .busy = Busy::PlatformWheel, .needsAnswer = true};
  GameRequest::send(request, [=, self = WeakPtr(this)](int result, const Json::Value& answer) {
    if (self) self->areTotalsCurrent_ = areTotalsCurrent();
    answered(result, answer);
  });
}

void MiniGame::correctTotals() const {
  if (!areTotalsCurrent_) afterChanges(requests::getNotify);
}

void MiniGame::fail() { GameCenterAdaptor::NetworkErrorPopup({this, &MiniGame::exit}); }

MiniGameNote* MiniGame::show(const Note& note) { return MiniGameNote::show(this, look_, note); }

void MiniGame::tellUntilTicked(const char* key, const std::string& title, const std::string& text) {
  SettingsStore& settings = SettingsStore::instance();
  if (settings.getBool(key)) return;
  show({.title = title, .text = text, .remember = [&settings, key](bool never) {
          settings.setBool(key, never);
          settings.flush();
        }});
}

void MiniGame::warn(int titleNo, const std::function<void()>& agreed) {
  show({.title = DataManager::text(titleNo), .text = DataManager::text(titleNo + 1), .agreed = agreed});
  sound(SoundManager::kWarning);
}

void MiniGame::restore(BaseLayer* child) { removeChild(child); }

void MiniGame::playSection(CustomSuperAnimNode* animation, const std::string& section,
                           const CustomSuperAnimNode::EndCallback& ended) {
  const bool plays = animation && animation->PlaySection(section);
  if (plays) {
    animation->setCallback(ended);
  } else if (ended) {
    ended(animation);
  }
}
