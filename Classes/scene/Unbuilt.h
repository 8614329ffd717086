// Windows and HUD panels that are still to be built, with what the scene asks of them. Asking for one gives
// none, and nothing shows. To build one: give it a header of its own, take it out of here, and include the
// new header where its name is missed. What the scene does with it stands in Windows.cpp, Notices.cpp and
// Hud.cpp.
#pragma once

#include <string>

#include "data/NotifyManager.h"
#include "scene/Game.h"
#include "ui/Popup.h"
#include "world/FixedObjectCook.h"

class DropObject;

template <class Self, class... Values>
struct Unbuilt : BaseLayer {
  static Self* create(const Values&...) { return nullptr; }
  int getSelectedMenuItemTag() const { return 0; }
};

// --- On placed objects (Classes/menu)

struct MessageBoardMenu : Unbuilt<MessageBoardMenu, Game*, FixedObject*, bool> {};  // may it be written on?

// --- Shops, lists and panels (Classes/menu)

struct GiftMenu : Unbuilt<GiftMenu> {};
struct SaleMarketMenu : Unbuilt<SaleMarketMenu, Game*> {};
struct CollectionMenu : Unbuilt<CollectionMenu, Game*> {};

// --- Missions and awards (Classes/mission)

struct DailyMissionMenu : Unbuilt<DailyMissionMenu, ItemCallback> {};
struct EventMissionMenu : Unbuilt<EventMissionMenu, ItemCallback> {
  bool isNew() const { return false; }
};
struct DailyMissionDescWindow : Unbuilt<DailyMissionDescWindow, Game*> {};
struct EventMissionDescWindow : Unbuilt<EventMissionDescWindow, Game*> {};
struct AwardMenu : Unbuilt<AwardMenu> {};
struct AwardClearWindow : Unbuilt<AwardClearWindow, AwardClearNotify> {};

// --- Popups (Classes/popup)

struct UnlockPopup : Unbuilt<UnlockPopup, int, int> {};  // 0: an object, and its number
struct ComebackBonusPopup : Unbuilt<ComebackBonusPopup, ComebackBonusNotify> {};
struct PopupDailyBonus : Unbuilt<PopupDailyBonus, DailyBonusNotify> {};
struct PopupGiftAccept : Unbuilt<PopupGiftAccept, GiftNotify> {};
struct PopupCareRequest : Unbuilt<PopupCareRequest, FixedObject*> {};  // tag 1: help
struct PopupCareAccept : Unbuilt<PopupCareAccept, FixedObject*> {};    // tag 1: accept
struct PopupCrewRequest : Unbuilt<PopupCrewRequest, FixedObject*> {};  // tag 1: send a crew
struct PopupCrewAccept : Unbuilt<PopupCrewAccept, FixedObject*> {};    // 1 reject, 2 accept, 3 profile
struct PopupCrewReject : Unbuilt<PopupCrewReject, CrewRejectNotify> {
  std::string getBuddyId() const { return {}; }  // tag 1: visit
};
struct PopupCrewComplete : Unbuilt<PopupCrewComplete, CrewCompleteNotify> {};

// 405 to 410: what is lost when a growing object, a cook table or a keep table is sold or put away. So far
// without the box that silences it.
struct RemovalWarningPopup : Popup {
  static bool isSilenced(int kind) { return false; }
  static Popup* create(BaseDelegate* screen, PopupDelegate* listener, int no) {
    return Popup::create(screen, listener, no);
  }
};

struct BatchHarvestLackPopup : Popup {  // 501, its prices from ServerDefine
  static Popup* create(Game*, Game*) { return nullptr; }
};
struct CrewTimeoutPopup : Popup {  // 813
  static Popup* create(Game*, Game*, FixedObject*) { return nullptr; }
};
struct AddBuddyCompletePopup : Popup {  // 807
  static Popup* create(Game*, Game*, const std::string& userId, const std::string& nickname) {
    return nullptr;
  }
};
struct EventMissionClearPopup : Popup {  // 1200
  static Popup* create(Game*, Game*) { return nullptr; }
};

// --- Mini-games (Classes/minigame); each calls back when it closes

struct BingoGame : Unbuilt<BingoGame, Callback<void(Node*)>> {};
struct GachaGame : Unbuilt<GachaGame, Callback<void(Node*)>> {};
struct TreaSureIlandGame : Unbuilt<TreaSureIlandGame, Callback<void(Node*)>> {};
struct RouletteGame : Unbuilt<RouletteGame, Callback<void(Node*)>> {};

// --- Game center

inline void showMiniProfile(const std::string& userId) {}  // over the game
