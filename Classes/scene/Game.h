// The running game: farm and restaurant, and all that opens over them. The other rooms call this class, which
// hands most work on to the HUD (Hud), the windows (Windows) and the functions beside it.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "data/Purchase.h"
#include "ui/BaseLayer.h"
#include "ui/Popup.h"
#include "world/AreaDelegate.h"

class Area;
class AreaFarm;
class AreaMultiplex;
class AreaStore;
class BuddyOffers;
class FixedObject;
class Hud;
class UIEffectLayer;
class User;
class Windows;
struct MissionProgress;

class Game : public BaseLayer, public PopupDelegate, public AreaDelegate, public InAppDelegate {
 public:
  static Game* create();
  static Game* getInstance();  // the scene that runs, or null
  Game();
  ~Game() override;
  bool init() override;

  // --- State ---
  enum State { kLoading, kEntering, kRunning, kLeaving };  // entering: waiting for the server
  State getState() const { return state_; }
  void setState(State state);  // controls are on only while it runs
  bool isVisiting() const;     // a buddy's restaurant is shown
  User& getGameUser() const;   // whose restaurant is shown
  void willEnterForeground();  // back from the background: gets everything from the server again

  // --- Entering: called with what the answers to login and visit bring ---
  void setLoadingProgress(int percent);
  void removeLoadingBar();  // a notice opens over it
  void endSplashPage();
  void showUser(const std::string& userId, const std::string& nickname);  // whose photo the HUD shows
  void arrive();  // both areas are filled: shows the restaurant, or the farm while there is none

  // --- Areas ---
  AreaFarm* getFarm() const;
  AreaStore* getStore() const;
  Area* getArea(int type) const;  // 0 farm, 1 store
  Area* getCurrentArea() const;
  int getCurrentAreaType() const;
  void switchArea(int type);
  void switchAreaWithAction(int type);  // slides over
  bool isSwitchingArea() const;
  bool getIsStore() const { return hasStore_; }  // the restaurant has been opened
  void setIsStore(bool open);
  // For the area that its record names; the caller places it.
  FixedObject* createFixedObjectWithObjectKey(int no, int objectKey, bool fromStorage);
  void startInsertMode(FixedObject* object);
  bool isUniqueFixedObjectHave(int no) const;
  // Where the player can go on with a mission about such an object: a building site, a stove (a free one if
  // there is), the harvest house. Null when the object has to be bought or to be taken out of the storage.
  FixedObject* findPlaceToGoOn(int objectNo) const;
  bool isStoredToGoOn(int objectNo) const;
  void leadTo(FixedObject* object);  // shows it, and does what a tap on it does
  bool isStoreMissionOpened() const;
  void hideAreas();  // for windows that need the whole screen
  void showAreas();
  void hideAreaObjects();
  void showAreaObjects();

  // --- HUD ---
  void refreshUI() override;
  static constexpr int kWheelTag = 41;  // of the wheel that turns while the player waits for an answer
  void wheelEnded();
  void removeUIAll() override;
  void showUI();
  void startHideUIStep();  // it hides after half a minute
  void stopHideUIStep(bool show);
  void resetSubMenus();      // closes the rows of buttons and the object state window
  void showRefreshButton();  // something went wrong: offers to reconnect
  void showSaleMarketButton(bool shown);
  void showNoticeButton(bool shown);
  void hideGifts();  // a promotion account takes neither messages nor gifts
  // From left to right. A new one needs its button in Hud.cpp and its window in Windows.cpp.
  enum MiniGame { kTreasure, kEggMachine, kBingo, kRoulette, kMiniGames };
  void setMiniGame(MiniGame game, bool shown, int fromLevel, bool isNew);
  void setMiniGameMenu(bool shown, bool isNew);

  // --- Notifications ---
  void checkNotify();  // shows the next one
  void setNotifyRequest(int missions, int awards, int dailySubMissions, int eventMissions);

  // --- Windows: all but the object state window switch the scene off until they end ---
  Windows& windows() { return *windows_; }
  void startObjectStateWindow(FixedObject* object);
  void endObjectStateWindow() override;
  void startMarketMenuWithFixedObjectType(int type);
  void startMarketMenuWithFixedObjectNo(int no);
  void startMarketMenuWithAreaExpand(int no);
  void startMarketMenuWithCharge();
  void startMaterialInvenMenu();
  void startOptionMenu();
  void startStory(int missionNo);  // the story that begins the mission
  void startMissionDescWindow(const MissionProgress& mission);
  void startEventMissionWindow();

  // --- Services ---
  void updatePhoto();  // requests the photos that may have changed
  void tryInappPurchase(int chargeNo);
  void parseLiveOpsDeepLink(const std::string& json);

  // --- Leaving: only the first call counts ---
  void relogin();
  void returnHome();
  void reconnect();  // comes back to the same area
  void visitBuddy(const std::string& userId);
  void startCreateExitPoupUp();  // asks whether to end the game

  // --- Callbacks ---
  void restore(BaseLayer* child) override;
  void touch_result(Node* object) override;
  void touch_result_empty() override;
  void popupCallback(Popup* popup, int tag) override;  // of notices; questions have their own (Popup::ask)
  void fixedObjectMenuCallback(FixedObject* object, int tag) override;
  void dropObjectCallback(DropObject* drop) override;
  using InAppDelegate::onCompletePurchase;
  void onCompletePurchase(const PurchaseInfo& purchase) override;
  void retryCompletePurchaseWithDelay(float seconds) override;

  void onEnter() override;
  void onExit() override;
  void onTouchesBegan(const std::vector<Touch*>& touches) override;
  void onTouchesMoved(const std::vector<Touch*>& touches) override;
  void onTouchesEnded(const std::vector<Touch*>& touches) override;
  bool onKeyReleased(Key key) override;

 protected:
  void switchControls(bool enabled) override;

 private:
  void startSplashPage();
  void loadContent();
  void build();
  void enter();
  void showArea();                   // another area has come into view
  std::string visitedBuddy() const;  // empty at home
  void mainStep(float elapsed);
  void keepMusicPlaying(float elapsed);
  void playMusic(float elapsed);
  void saveSales(float elapsed);
  void requestPhotos(float elapsed);
  void retryPurchase(float elapsed);
  void openSaleShop(float elapsed);
  void createExitPopUp(float elapsed);
  void leave(std::function<void()> go);
  bool hearsTouches() const;
  Point showCollectedItem(DropObject* drop);

  State state_ = kLoading;
  bool hasStore_ = false, touchBegan_ = false;
  float musicWait_ = 0;
  PurchaseInfo purchase_;
  Ptr<Node> rest_;  // covers the scene while it does not run
  Ptr<AreaMultiplex> areas_;
  Ptr<Hud> hud_;
  Ptr<UIEffectLayer> effects_;
  std::unique_ptr<Windows> windows_;
  std::unique_ptr<BuddyOffers> offers_;
};
