// The running game: farm and restaurant, and all that opens over them. This is what others ask of it; its
// parts (HUD, placing, windows, notices, purchases) are classes of their own.
#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "core/InAppManager.h"
#include "ui/BaseLayer.h"
#include "ui/Popup.h"
#include "world/AreaDelegate.h"

class Area;
class AreaFarm;
class AreaStore;
class FixedObject;
class User;

class Game : public BaseLayer, public PopupDelegate, public AreaDelegate, public InAppDelegate {
 public:
  static Game* create();
  static Game* getInstance();  // the scene that runs, or null
  ~Game() override;
  bool init() override;

  // --- State ---
  enum State { kBuilt, kEntering, kRunning, kLeaving };
  int getState() const { return state_; }
  void setState(int state);    // controls are on only while it runs
  bool isVisiting() const;     // a buddy's restaurant is shown
  User& getGameUser() const;   // whose restaurant is shown
  void willEnterForeground();  // back from the background: asks the server anew

  // --- Coming in, as the answers of login and visit tell it ---
  void setLoadingProgress(int percent);
  void endSplashPage();
  void showUser(const std::string& userId, const std::string& nickname);  // whose photo the HUD shows
  void arrive();  // both areas are filled: the restaurant begins to run, or the farm while it has none

  // --- Areas ---
  AreaFarm* getFarm() const;
  AreaStore* getStore() const;
  Area* getArea(int type) const;  // 0 farm, 1 store
  Area* getCurrentArea() const;
  int getCurrentAreaType() const;
  void switchArea(int type);
  bool getIsStore() const;  // the restaurant has been opened
  void setIsStore(bool open);
  // On the area of its record; the caller places it.
  FixedObject* createFixedObjectWithObjectKey(int no, int objectKey, bool fromStorage);
  // In both areas; null while the scene is being left.
  FixedObject* findFixedObjectContainsTimeKey(int requestKey) const;
  FixedObject* findFixedObjectContainsObjectKey(int objectKey) const;
  FixedObject* findFixedObjectContainsObjectKeyWithNo(int objectKey, int no) const;
  void startInsertMode(FixedObject* object);
  bool isUniqueFixedObjectHave(int no) const;
  bool isStoreMissionOpened() const;
  void hideAreas();  // for windows that need the whole screen
  void showAreas();
  void hideAreaObjects();
  void showAreaObjects();

  // --- HUD ---
  void refreshUI() override;
  void removeUIAll() override;
  void showUI();
  void hideUI();
  void startHideUIStep();
  void stopHideUIStep(bool show);
  void resetSubMenus();      // closes what the HUD has open
  void showRefreshButton();  // something went wrong: offers to reconnect
  bool checkSaleMarket();    // closes the sale shop; false when it was not open
  void showSaleMarketButton(bool shown);
  void showNoticeButton(bool shown);
  void hideGifts();  // a promotion account takes neither messages nor gifts
  enum MiniGame { kTreasure, kEggMachine, kBingo };
  void setMiniGame(MiniGame game, bool shown, int fromLevel, bool isNew);
  void setMiniGameMenu(bool shown, bool isNew);

  // --- Notifications ---
  void checkNotify();  // shows the next one
  void setNotifyRequest(int missions, int awards, int dailySubMissions, int eventMissions);

  // --- Windows: each switches the scene off until it ends ---
  void startObjectStateWindow(FixedObject* object);
  void endObjectStateWindow() override;
  void startMarketMenuWithFixedObjectType(int type);
  void startMarketMenuWithFixedObjectNo(int no);
  void startMarketMenuWithAreaExpand(int no);
  void startMarketMenuWithCharge();
  void startMaterialInvenMenu();
  void startOptionMenu();
  void startPopupComebackBonus(int gold, int coupons);
  void startMissionClearUnlockObjectWindow(int objectNo);
  void createOptionMenu();
  void startStory(int missionNo);  // the one that begins the mission
  struct MissionProgress {
    int no = 0, state = 0, count = 0, total = 0, coupon = 0;  // coupons: the price of finishing at once
    int rewardXp = 0, rewardGold = 0, rewardCoupon = 0;
  };
  void startMissionDescWindow(const MissionProgress& mission);
  void startEventMissionWindow();
  void msgboxNetResultError(const std::string& text, const std::string& title);
  void startProgressWheelImage();  // takes all touches until it ends
  void endProgressWheelImage();
  void endFacebookShare();

  // --- Requests that windows make through the scene ---
  void sendDataBuyCharge(int itemNo, const std::string& productId, const std::string& phone,
                         const std::string& orderId, const std::string& data, const std::string& signature);
  void sendDataBuyItemFromCollectionMenu(int itemNo, int from);  // 1 the collections, 2 a construction
  void sendDataTradeCollection(int collectionNo);
  void sendDataSellMaterial();
  void sendDataGetNotify();
  void sendDataGetPhotoInfoSingle(const std::string& userId);
  void updatePhoto();
  void tryInappPurchase(int chargeNo);
  void parseLiveOpsDeepLink(const std::string& json);

  // --- Leaving. Once it is being left, further ways are ignored. ---
  void relogin();
  void returnHome();
  void reconnect();
  void visitBuddy(const std::string& userId);
  void startCreateExitPoupUp();  // asks whether to end the game

  // --- What is reported back ---
  void restore(BaseLayer* child) override;
  void touch_result(Node* object) override;
  void touch_result_empty() override;
  void popupCallback(Popup* popup, int tag) override;
  void fixedObjectMenuCallback(FixedObject* object, int tag) override;
  void dropObjectCallback(DropObject* drop) override;
  void onCompletePurchase(const std::string& itemNo, const std::string& productId, const std::string& phone,
                          const std::string& orderId, const std::string& data,
                          const std::string& signature) override;
  void retryCompletePurchaseWithDelay(float seconds) override;

 private:
  void createExitPopUp(float elapsed);
  void leave(std::function<void()> go);
  int state_ = kBuilt;
};
