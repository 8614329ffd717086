// Opens and closes the windows over the running game. Each window has a Tag, and a row in Windows.cpp.
#pragma once

#include <functional>
#include <map>

#include "ui/BaseLayer.h"

class FixedObject;
class Game;
class MarketMenu;

class Windows {
 public:
  enum Tag {
    kConstruction = 1,
    kCook = 2,
    kObjectState = 3,
    kGiftShop = 4,
    kMarket = 5,
    kBuddyObject = 6,
    kStorage = 7,
    kCollections = 8,
    kAwards = 9,
    kMaterialSale = 10,
    kInfo = 11,
    kOptions = 12,
    kMission = 13,
    kMissionClear = 14,
    kUnlocked = 15,
    kStartStory = 16,
    kTutorialStory = 17,
    kClearStory = 18,
    kAwardClear = 19,
    kLevelup = 20,
    kBingo = 21,
    kEggMachine = 22,
    kTreasure = 23,
    kRoulette = 24,
    kNotice = 26,  // a short message from popupT.tsv
    kRating = 28,
    kComebackBonus = 30,
    kDailyBonus = 31,
    kBatchHarvest = 32,
    kGift = 33,
    kCareRequest = 34,
    kCareAccept = 35,
    kCrewRequest = 36,
    kCrewReject = 37,
    kCrewAccept = 38,
    kCrewComplete = 39,
    kDailyMission = 42,
    kEventMission = 43,
    kSaleShop = 3125,
  };

  explicit Windows(Game& game) : game_(game) {}

  void open(Tag tag, BaseLayer* window);  // if `window` is null, shows the next notice instead
  // Does what the player has chosen in the window, and closes the window unless the choice leaves it open.
  void end(BaseLayer* window);
  BaseLayer* get(Tag tag) const;  // null if the window is closed
  void remove(Tag tag);           // closes the window and does nothing else

  // Makes the window at the first call for `tag`. Later calls return the same window.
  template <class Make>
  auto keep(Tag tag, Make make) {
    Ptr<BaseLayer>& kept = kept_[tag];
    if (!kept) kept = make();
    return static_cast<decltype(make())>(kept.get());
  }
  template <class Make>
  void openKept(Tag tag, Make make) {
    open(tag, keep(tag, make));
  }

  int getMusic() const;  // the number of the open mini-game's music; -1 if no mini-game is open

  void openObjectState(FixedObject* object);
  void openMarket(int areaType, const std::function<void(MarketMenu*)>& choose = nullptr);
  void openMiniGame(Tag tag);
  void openNotice(int popupNo);

 private:
  void endMiniGame(Node* game);
  void remove(BaseLayer* window);
  Game& game_;
  std::map<int, Ptr<BaseLayer>> kept_;
};
