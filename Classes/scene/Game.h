// The scene of the running game: farm, restaurant and everything that opens over them.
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
  static Game* getInstance();  // null while there is no game scene
  Game();
  ~Game() override;
  bool init() override;

  // --- State ---
  enum State { kLoading, kEntering, kRunning, kLeaving };  // kEntering: waits for the server
  State getState() const { return state_; }
  void setState(State state);  // the controls are on only in kRunning
  bool isVisiting() const;
  User& getGameUser() const;   // the player, or the visited buddy
  void willEnterForeground();  // updates the player's data from the server

  // --- Entering ---
  void setLoadingProgress(int percent);
  void removeLoadingBar();  // called before a popup opens over the loading page
  void endSplashPage();
  void showUser(const std::string& userId, const std::string& nickname);  // sets name and photo on the HUD
  void arrive();  // called when all objects are placed: shows an area and starts the game

  // --- Areas ---
  AreaFarm* getFarm() const;
  AreaStore* getStore() const;
  Area* getArea(int type) const;  // 0 farm, 1 store
  Area* getCurrentArea() const;
  int getCurrentAreaType() const;
  void switchArea(int type);
  void switchAreaWithAction(int type);           // lets the area slide in
  bool getIsStore() const { return hasStore_; }  // the restaurant can be entered
  void setIsStore(bool open);
  // Creates an object, but doesn't place it.
  FixedObject* createFixedObjectWithObjectKey(int no, int objectKey, bool fromStorage);
  void startInsertMode(FixedObject* object);
  bool isUniqueFixedObjectHave(int no) const;
  // The object with which the player continues a mission about `objectNo`, such as a building site or a
  // stove. Null if the player must first buy or place the object.
  FixedObject* findPlaceToGoOn(int objectNo) const;
  bool isStoredToGoOn(int objectNo) const;  // the object is stored, and the mission needs it placed
  void leadTo(FixedObject* object);         // scrolls to the object and acts like a tap on it
  bool isStoreMissionOpened() const;
  void hideAreas();
  void showAreas();
  void hideAreaObjects();
  void showAreaObjects();

  // --- HUD ---
  void refreshUI() override;
  static constexpr int kWheelTag = 41;  // tag of the wheel that turns during a request
  void wheelEnded();
  void removeUIAll() override;
  void showUI();
  void startHideUIStep();  // the HUD hides after half a minute
  void stopHideUIStep(bool show);
  void resetSubMenus();      // closes the rows of buttons and the object state window
  void showRefreshButton();  // after an error, offers to reconnect
  void showSaleMarketButton(bool shown);
  void showNoticeButton(bool shown);
  void hideGifts();  // hides the buttons for messages and gifts
  // The mini-games in the order of their buttons.
  enum MiniGame { kTreasure, kEggMachine, kBingo, kRoulette, kMiniGames };
  void setMiniGame(MiniGame game, bool shown, int fromLevel, bool isNew);
  void setMiniGameMenu(bool shown, bool isNew);

  // --- Notifications ---
  void checkNotify();  // shows the next notice and collects rewards that are ready
  void setNotifyRequest(int missions, int awards, int dailySubMissions, int eventMissions);

  // --- Windows ---
  Windows& windows() { return *windows_; }
  void startObjectStateWindow(FixedObject* object);
  void endObjectStateWindow() override;
  void startMarketMenuWithFixedObjectType(int type);
  void startMarketMenuWithFixedObjectNo(int no);
  void startMarketMenuWithAreaExpand(int no);
  void startMarketMenuWithCharge();
  void startMaterialInvenMenu();
  void startOptionMenu();
  void startStory(int missionNo);  // the story before the mission
  void startMissionDescWindow(const MissionProgress& mission);
  void startEventMissionWindow();

  // --- Services ---
  void updatePhoto();  // requests the photos that may have changed
  void tryInappPurchase(int chargeNo);
  void parseLiveOpsDeepLink(const std::string& json);

  // --- Leaving ---
  void relogin();
  void returnHome();
  void reconnect();  // loads the game again and shows the same area
  void visitBuddy(const std::string& userId);
  void startCreateExitPoupUp();  // asks whether to end the game

  // --- Callbacks ---
  void restore(BaseLayer* child) override;
  void touch_result(Node* object) override;
  void touch_result_empty() override;
  void popupCallback(Popup* popup, int tag) override;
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
  void showArea();
  std::string visitedBuddy() const;  // the buddy's id; empty without a visit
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
  int64_t lastUse_ = 0;  // when the game last ran with its buttons on the screen
  PurchaseInfo purchase_;
  Ptr<Node> rest_;  // keeps the controls off except in kRunning
  Ptr<AreaMultiplex> areas_;
  Ptr<Hud> hud_;
  Ptr<UIEffectLayer> effects_;
  std::unique_ptr<Windows> windows_;
  std::unique_ptr<BuddyOffers> offers_;
};
