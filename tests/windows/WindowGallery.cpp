// Opens the game's windows over a restaurant and takes a picture of each: in all languages, and in English
// also with a narrow and a wide screen. Usage:
//   window_gallery DIRECTORY [en ko ar ... narrow wide] [WINDOW...]
#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <set>

#include "../support/Shapes.h"
#include "../world/World.h"
#include "core/DownFileUtils.h"
#include "core/LanguageUtil.h"
#include "core/MyUtil.h"
#include "core/ObjectKinds.h"
#include "core/ServerDefine.h"
#include "data/AwardManager.h"
#include "data/DataManager.h"
#include "data/Inven.h"
#include "data/User.h"
#include "engine/graphics/Texture.h"
#include "engine/scene/Director.h"
#include "menu/BuildInstallMenu.h"
#include "menu/BuyMenu.h"
#include "menu/CookMenu.h"
#include "menu/FixedObjectSellMenu.h"
#include "menu/GiftMenu.h"
#include "menu/InfoMenu.h"
#include "menu/ItemAchiveWindow.h"
#include "menu/MarketInfoMenu.h"
#include "menu/MarketMenu.h"
#include "menu/MaterialInvenMenu.h"
#include "menu/MaterialSellMenu.h"
#include "menu/MessageBoardMenu.h"
#include "menu/ObjectStateWindow.h"
#include "menu/OptionMenu.h"
#include "menu/PromotionMenu.h"
#include "menu/SaleMarketMenu.h"
#include "minigame/DiceGame.h"
#include "mission/AwardClearWindow.h"
#include "mission/AwardMenu.h"
#include "mission/CollectionMenu.h"
#include "mission/LevelupMenu.h"
#include "mission/MissionClearWindow.h"
#include "mission/MissionDescWindow.h"
#include "mission/MissionMenu.h"
#include "mission/Story.h"
#include "popup/BatchHarvestPopups.h"
#include "popup/BonusPopups.h"
#include "popup/GiftPopups.h"
#include "popup/HelpPopups.h"
#include "popup/MissionClearPopups.h"
#include "popup/PicturePopups.h"
#include "popup/RemovalWarnings.h"
#include "popup/TextPopups.h"
#include "ui/IconFactory.h"
#include "ui/MyView.h"
#include "world/FixedObjectCook.h"
#include "world/FixedObjectGrow.h"
#include "world/FixedObjectKeepTable.h"

namespace {

constexpr int kStove = 90000, kKeepTable = 120000, kPlot = 20000, kBoard = 190480, kMill = 60050;

FixedObject* first(World& world, int no) { return world.area().findFixedObjectsByNo(no).front(); }

FixedObjectGrow* plant(World& world) {
  auto* plot = static_cast<FixedObjectGrow*>(world.place(kPlot, 3, 8));
  const int64_t now = MyUtil::gettimeofdaysec(), unit = plot->getData().getMaterialProduceTime();
  plot->startGrow(now - 2 * unit - 9, now + 4 * unit - 9);
  return plot;
}

Node* stateOf(FixedObject* object) {
  ObjectStateWindow* window = ObjectStateWindow::create();
  window->setSelectedObject(object);
  return window;
}

FixedObject* helped(FixedObject* object) {
  object->setCareUser("17", "Minji the Farmer");
  return object;
}

Node* marketOf(int type) {
  MarketMenu* market = MarketMenu::create();
  market->setAreaType(FixedObject::GetAreaTypeByType(type));
  market->switchToFixedObjectType(type);
  return market;
}

struct Window {
  const char* name;
  Node* (*open)(World& world);
};
const Window kWindows[] = {
    {"cook",
     [](World& w) -> Node* { return CookMenu::create(static_cast<FixedObjectCook*>(first(w, kStove))); }},
    {"construction", [](World& w) -> Node* { return BuildInstallMenu::create(w.place(kMill, 3, 3)); }},
    {"buddy_object", [](World&) -> Node* { return FixedObjectBuyMenu::create(140000); }},
    {"market_pens", [](World&) { return marketOf(1); }},
    {"market_stoves", [](World&) { return marketOf(9); }},
    {"market_keep_tables", [](World&) { return marketOf(12); }},
    {"market_land",
     [](World&) -> Node* {
       MarketMenu* market = MarketMenu::create();
       market->switchToAreaExpand(2);
       return market;
     }},
    {"market_cash",
     [](World&) -> Node* {
       MarketMenu* market = MarketMenu::create();
       market->switchToCharge();
       return market;
     }},
    {"market_info",
     [](World&) -> Node* {
       return MarketInfoMenu::create({MarketProduct::kObject, kStove});
     }},
    {"market_locked",
     [](World&) -> Node* {
       return MarketInfoMenu::create({MarketProduct::kObject, ObjectNo::DeliveryStand});
     }},
    {"inventory_sale",
     [](World&) -> Node* {
       ObjectInven::Instance().set(kKeepTable, 3);
       return FixedObjectSellMenu::create(kKeepTable);
     }},
    {"storage", [](World&) -> Node* { return MaterialInvenMenu::create(); }},
    {"material_sale", [](World&) -> Node* { return MaterialSellMenu::create(0); }},
    {"missions",
     [](World&) -> Node* {
       MissionManager::Instance().setMissionArray({Mission::create(1001, 1), Mission::create(1002)});
       return MissionMenu::create(nullptr);
     }},
    {"mission",
     [](World&) -> Node* {
       return MissionDescWindow::create({1001, 1, 2, 6, 3, 10, 100, 1});
     }},
    {"mission_clear",
     [](World&) -> Node* {
       return MissionClearWindow::create({1001, 10, 1200, 1});
     }},
    {"story", [](World&) -> Node* { return Story::create(1001, Story::kStart); }},
    {"story_short", [](World&) -> Node* { return Story::create(1070, Story::kClear); }},
    {"levelup",
     [](World&) -> Node* {
       return LevelupMenu::create({3, 200, 1});
     }},
    {"options", [](World&) -> Node* { return OptionMenu::create(); }},
    {"found_item", [](World&) -> Node* { return ItemAchiveWindow::create(11); }},
    {"found_part", [](World&) -> Node* { return ItemAchiveWindow::create(111); }},
    {"info", [](World&) -> Node* { return InfoMenu::create(); }},
    {"message_board",
     [](World& w) -> Node* {
       auto* board = static_cast<FixedObjectMsg*>(w.place(kBoard, 3, 3));
       board->setStrMsg("Fresh bread every morning! Please say hello to the chickens.");
       return MessageBoardMenu::create(nullptr, board, true);
     }},
    {"awards",
     [](World&) -> Node* {
       AwardManager::Instance().add(Award::create(1, 3, 1, 700));
       AwardManager::Instance().add(Award::create(2, 4, 2, 130));
       return AwardMenu::create();
     }},
    {"award_clear",
     [](World&) -> Node* {
       return AwardClearWindow::create({1, 2, 50, 10, 300, 0});
     }},
    {"award_trophy",
     [](World&) -> Node* {
       return AwardClearWindow::create({1, 4, 20000, 0, 0, 70800});
     }},
    {"collections",
     [](World&) -> Node* {
       LoginUser::Instance().setLevel(4);
       for (int item : {11, 12, 13, 14, 21}) ItemInven::Instance().set(item, 2);
       return CollectionMenu::create();
     }},
    {"gifts", [](World&) -> Node* { return GiftMenu::create(); }},
    {"sale", [](World&) -> Node* { return SaleMarketMenu::create(); }},
    {"promotion",
     [](World&) -> Node* {
       ServerDefine::Instance().setOld(true, false);
       return PromotionMenu::create();
     }},
    {"popup_sale", [](World&) -> Node* { return ObjectSellCheckPopup::create(nullptr, nullptr, kStove); }},
    {"popup_buffets",
     [](World&) -> Node* { return KeepTableFullPopup::create(nullptr, nullptr, 0, 0, true); }},
    {"popup_warning",
     [](World&) -> Node* { return ObjectRemoveWarningPopup::create(nullptr, nullptr, 406); }},
    {"popup_harvests", [](World&) -> Node* { return BatchHarvestLackPopup::create(nullptr, nullptr); }},
    {"popup_friend",
     [](World&) -> Node* {
       return AddBuddyCompletePopup::create(nullptr, nullptr, "17", "Minji the Farmer");
     }},
    {"popup_too_late",
     [](World& w) -> Node* { return CrewTimeoutPopup::create(nullptr, nullptr, first(w, kStove)); }},
    {"popup_code",
     [](World&) -> Node* {
       return PromotionEventRewardPopupObject::create(nullptr, nullptr, kKeepTable, 2);
     }},
    {"popup_daily_part",
     [](World&) -> Node* {
       static const DailySubMission mission{.no = 1, .reward = {20, 1500, 2}};
       return DailySubMissionClearPopup::create(nullptr, nullptr, &mission);
     }},
    {"popup_daily",
     [](World&) -> Node* {
       static const DailyMission mission{.reward = {20, 1500, 2}};
       return DailyMissionClearPopup::create(nullptr, nullptr, &mission);
     }},
    {"popup_event",
     [](World&) -> Node* {
       EventMissionClearPopup* popup = EventMissionClearPopup::create(nullptr, nullptr);
       const char* picture = "event_101_icon.png";
       if (const Image* icon =
               Image::createFromFile(CONTENT_DIR "../content.server/pictures/" + std::string(picture)))
         TextureCache::instance().add(picture, *icon);
       popup->setFestival("Harvest Fair", picture);
       popup->setReward({0, 1500, 2}, kKeepTable, 1);
       return popup;
     }},
    {"comeback",
     [](World&) -> Node* {
       return ComebackBonusPopup::create(ComebackBonusNotify{5000, 3});
     }},
    {"daily_bonus",
     [](World&) -> Node* {
       return PopupDailyBonus::create(DailyBonusNotify{.day = 12, .gold = 1200, .coupon = 1});
     }},
    {"unlocked", [](World&) -> Node* { return UnlockPopup::create(0, kKeepTable); }},
    {"gift",
     [](World&) -> Node* {
       return PopupGiftAccept::create(
           GiftNotify{.userId = "17", .nickname = "Minji the Farmer", .count = 1500});
     }},
    {"care_offer", [](World& w) -> Node* { return PopupCareAccept::create(helped(first(w, kStove))); }},
    {"crew_request", [](World& w) -> Node* { return PopupCrewRequest::create(first(w, kStove)); }},
    {"crew_offer", [](World& w) -> Node* { return PopupCrewAccept::create(helped(first(w, kStove))); }},
    {"crew_refused",
     [](World&) -> Node* {
       return PopupCrewReject::create(CrewRejectNotify{"17", "Minji the Farmer", ""});
     }},
    {"crew_back",
     [](World&) -> Node* {
       return PopupCrewComplete::create(CrewCompleteNotify{"17", "Minji the Farmer", kStove, 300, 12, ""});
     }},
    {"dice", [](World&) -> Node* { return DiceGame::create(0); }},
    {"state_stove",
     [](World& w) {
       auto* stove = static_cast<FixedObjectCook*>(first(w, kStove));
       const int64_t now = MyUtil::gettimeofdaysec();
       stove->startCook(now - 20, now + 25);
       return stateOf(stove);
     }},
    {"state_keep_table", [](World& w) { return stateOf(first(w, kKeepTable)); }},
    {"state_plot", [](World& w) { return stateOf(plant(w)); }},
    {"care_request", [](World& w) -> Node* { return PopupCareRequest::create(plant(w)); }},
    {"state_helped",
     [](World& w) {
       FixedObject* plot = helped(plant(w));
       plot->setCareState(FixedObject::kCareDone);
       return stateOf(plot);
     }},
};

void takePictures(const Shape& shape, const std::string& folder, const std::set<std::string>& wanted) {
  std::filesystem::create_directories(folder);
  World world(Area::kStore, 1, shape.width, shape.height);
  LanguageUtil::Instance().changeCurrentLanguage(shape.language);
  DataManager::reloadData();
  for (const char* sheet : {"marketmenu", "mission", "invenmenu", "story"})
    MyView::AddSpriteFramesWithFile(
        DownFileUtils::Instance().getFixedFullPath(std::string("images/") + sheet + ".plist"));
  IconFactory::preloadFixedObjectIcon();
  LoginUser& player = LoginUser::Instance();
  player.setLevel(9);
  player.setGold(41800);
  player.setCoupon(152);
  for (int material = 0; material < 3; ++material) player.setMaterialNum(material, 25 * (material + 1));
  world.place(kStove, 6, 5);
  static_cast<FixedObjectKeepTable*>(world.place(kKeepTable, 9, 5))->addFood(201, 25);
  world.settle();
  for (const auto& [name, open] : kWindows) {
    if (!wanted.empty() && !wanted.count(name)) continue;
    Ptr<Node> window = open(world);
    if (!window) {
      printf("%s opens nothing\n", name);
      continue;
    }
    const auto before = world.scene()->getChildren();
    world.scene()->addChild(window, 10);
    world.wait(0.5f);
    // Removes the error popups that some windows open when there is no server.
    const auto opened = world.scene()->getChildren();
    for (const Ptr<Node>& node : opened) {
      if (node != window && std::find(before.begin(), before.end(), node) == before.end())
        world.scene()->removeChild(node);
    }
    if (!world.shot(folder + name + ".png")) printf("no picture %s%s\n", folder.c_str(), name);
    world.scene()->removeChild(window);
  }
}

}  // namespace

int main(int count, char** words) {
  if (count < 2) {
    puts("window_gallery DIRECTORY [SHAPE...] [WINDOW...]");
    return 2;
  }
  std::set<std::string> wanted(words + 2, words + count), shapes;
  for (const Shape& shape : allShapes()) {
    if (wanted.erase(shape.name)) shapes.insert(shape.name);
  }
  for (const Shape& shape : allShapes()) {
    if (shapes.empty() || shapes.count(shape.name))
      takePictures(shape, std::string(words[1]) + "/" + shape.name + "/", wanted);
  }
}
