#include "app/GameAdaptor.h"

#include <cstdlib>

#include "app/GameCenterManager.h"
#include "app/InAppManager.h"
#include "core/DownFileUtils.h"
#include "core/LanguageUtil.h"
#include "core/MyUtil.h"
#include "core/ResourcePack.h"
#include "core/SoundManager.h"
#include "data/DataManager.h"
#include "data/PhotoDB.h"
#include "engine/graphics/Sprite.h"
#include "platform/PlatformCalls.h"
#include "protocol/GameRequest.h"
#include "protocol/GameRequests.h"
#include "scene/Game.h"

void GameAdaptor::StartGame() { GameCenterManager::Instance().startGame(); }
void GameAdaptor::ReturnGame(bool checkNotifications) {
  GameCenterManager::Instance().returnGame(checkNotifications);
}
void GameAdaptor::ReLogin() { GameCenterManager::Instance().reLogin(); }
void GameAdaptor::VisitBuddy(const std::string& userId) { GameCenterManager::Instance().visitBuddy(userId); }
void GameAdaptor::ReturnHome() { GameCenterManager::Instance().returnHome(); }
void GameAdaptor::UpdatePhoto(const std::string& userId) {
  GameCenterManager::Instance().updatePhoto(userId);
}
void GameAdaptor::refreshOptionMenu() { GameCenterManager::Instance().refreshOptionMenuData(); }
void GameAdaptor::CatchUp() {
  if (Game::getInstance()) requests::catchUp();
}

bool GameAdaptor::CheckResult(int result) { return !Game::getInstance() || checkResult(result); }

void GameAdaptor::ClearForDataUpdate() {
  SpriteFrameCache::instance().removeUnused();
  TextureCache::instance().removeUnused();
  DataManager::destroyInstance();
  RpkCache::purgeSharedRpkCache();
  PhotoDB::Instance().clear();
  LanguageUtil::destroyInstance();
}

void GameAdaptor::CompleteInAppPurchaseFromMarket(const std::string& itemNo, const std::string& productId,
                                                  const std::string& phone, const std::string& orderId,
                                                  const std::string& data, const std::string& signature) {
  InAppManager::Instance().completePurchaseFromMarket({.itemNo = static_cast<int>(MyUtil::Atoll(itemNo)),
                                                       .phone = phone,
                                                       .orderId = orderId,
                                                       .productId = productId,
                                                       .data = data,
                                                       .signature = signature});
}
void GameAdaptor::FailInAppPurchaseFromMarket() { InAppManager::Instance().failPurchaseFromMarket(); }

void GameAdaptor::Exit() {
  SoundManager::Instance().stopMusic();
  std::exit(0);
}

int GameAdaptor::GetMarketId() { return getMarketIdPLT(); }
int GameAdaptor::GetSocialType() { return getSocialTypePLT(); }
int GameAdaptor::GetPushType() { return getPushTypePLT(); }

Sprite* GameAdaptor::CreateTitleImage() {
  return Sprite::create(DownFileUtils::Instance().getFluidFullPath("images/title_bg.png"));
}
