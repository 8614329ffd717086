// The application, and the function that starts the game's library.
#include <jni.h>

#include <algorithm>
#include <memory>

#include "app/GameCenterManager.h"
#include "app/SceneManager.h"
#include "core/ConfigManager.h"
#include "core/SoundManager.h"
#include "data/PhotoDB.h"
#include "data/Totals.h"
#include "engine/Entry.h"
#include "engine/scene/Application.h"
#include "engine/scene/Director.h"
#include "engine/services/Audio.h"
#include "engine/ui/Menu.h"
#include "gamecenter/widgets/GCLoadingCircle.h"
#include "platform/PlatformCalls.h"
#include "platform/SocialService.h"
#include "platform/Zeph.h"
#include "scene/Game.h"

namespace {

constexpr float kHeight = 480, kLeastWidth = 640, kMostWidth = 900;

class GameApplication : public Application {
 public:
  bool onLaunched() override {
    Director& director = Director::instance();
    if (!director.getView()) director.setView(View::create("Marrowgate"));
    if (!director.getView()) return false;
    Size frame = director.getView()->getFrameSize();
    float width = frame.width * kHeight / frame.height;
    director.getView()->setDesignSize({std::clamp(width, kLeastWidth, kMostWidth), kHeight});
    director.setSides("client_images/sides.png", "client_images/shelves.png");
    MenuItem::click = [] { SoundManager::Instance().playSound(SoundManager::kButton, false); };
    GCLoadingCircle::Reset();
    SocialService::Instance().open();
    director.replaceScene(SceneManager::createScene(SceneState::Logo));
    return true;
  }

  void onBackground() override {
    HeldPrize::giveAll();  // also sets the notification of a dish whose bar still fills
    Director::instance().stopLoop();
    if (ConfigManager::Instance().isBGM()) Audio::instance().pauseMusic();
    returning_ = true;
    if (Game::getInstance()) PhotoDB::Instance().saveDBByThread();  // a phone may end the game now
  }

  void onForeground() override {
    Director::instance().startLoop();
    if (ConfigManager::Instance().isBGM()) Audio::instance().resumeMusic();
    if (isPublisherEdition()) Zeph::AttachButton();
    Game* game = Game::getInstance();
    if (!game || !returning_) return;
    const GameCenterManager& manager = GameCenterManager::Instance();
    if (!manager.getIsGameCenterRunning() && manager.getIsGameRunning()) game->willEnterForeground();
    returning_ = false;
  }

 private:
  bool returning_ = false;
};

}  // namespace

extern "C" MARROWGATE_EXPORT void marrowgateStart(JNIEnv*) {
  static std::unique_ptr<GameApplication> application;
  platformLog(LogPriority::Debug, "main", "start");
  application = std::make_unique<GameApplication>();
}
