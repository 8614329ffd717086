#include "menu/OptionMenu.h"

#include <iterator>
#include <map>

#include "app/GameCenterAdaptor.h"
#include "app/GameCenterManager.h"
#include "core/ConfigManager.h"
#include "core/Contract.h"
#include "core/SoundManager.h"
#include "core/TextFormat.h"
#include "data/DataManager.h"
#include "engine/base/Log.h"
#include "gamecenter/core/GCGameCenterInfo.h"
#include "platform/PlatformCalls.h"
#include "platform/SocialService.h"
#include "protocol/GameRequest.h"
#include "ui/MyView.h"
#include "ui/NodeHelpers.h"

namespace {

constexpr Size kRow{346, 55}, kHeaderRow{346, 37}, kList{346, 357};
constexpr int kTitleText = 702;
constexpr int kServerText = 257, kInstalledText = 258, kLatestText = 259;

// --- The kinds of rows. The number of a kind is also in the name of its picture: "option_btn_03.png".

enum Kind {
  kAccountHint = 0,
  kGoogleGames = 3,
  kOtherGames = 4,
  kServers = 6,
  kNightHeader = 13,
  kNight = 14,
  kCarePush = 19,
  kAllPushes = 25,
  kServerVersion = 27,
  kAppVersion = 28,
  kLogout = 29,
  kQuietLogout = 31,
  kBuild = 32,
};

enum Look { kPicture, kHeader, kSwitch, kButton };

struct Option {
  int kind;
  Look look = kPicture;
  int text = 0;
  bool (*isOn)() = nullptr;  // if it returns true, the row shows its "_pressed" picture
  void (*touch)(OptionMenu& menu) = nullptr;
  int push = -1;  // the kind of notification that the row turns on and off; -1: none
};

GCGameCenterInfo& center() { return GCGameCenterInfo::Instance(); }
ConfigManager& config() { return ConfigManager::Instance(); }

void linkGameCenter(OptionMenu& menu) {
  if (!center().GetGameCenterStatus())
    GameCenterManager::Instance().goConnectGameCenter(&menu, /*unlink=*/false);
}

void switchMusic(OptionMenu&) {
  config().setBGM(!config().isBGM());
  if (config().isBGM()) return SoundManager::Instance().playMusicGame();
  SoundManager::Instance().stopMusic();
}

void switchSound(OptionMenu&) {
  config().setSound(!config().isSound());
  SoundManager::Instance().playSound(SoundManager::kButton, false);
}

void switchNightMode(OptionMenu&) {
  config().setNightMode(!config().isNightMode());
  SoundManager::Instance().playSound(SoundManager::kButton, false);
}

bool areAllPushesOn() {
  for (int kind = 0; kind < ConfigManager::kPushKinds; ++kind) {
    if (!config().isPush(kind)) return false;
  }
  return true;
}

void switchAllPushes(OptionMenu&) {
  const bool on = !areAllPushesOn();
  for (int kind = 0; kind < ConfigManager::kPushKinds; ++kind) config().setPush(kind, on);
  SoundManager::Instance().playSound(SoundManager::kButton, false);
}

Option push(int row, int text, int kind) { return {row, kSwitch, text, nullptr, nullptr, kind}; }

// In the order of the list.
const Option kOptions[] = {
    {10, kHeader, 42},
    {11, kSwitch, 206, [] { return config().isBGM(); }, switchMusic},
    {12, kSwitch, 208, [] { return config().isSound(); }, switchSound},
    {kNightHeader, kHeader, 44},
    {kNight, kSwitch, 210, [] { return config().isNightMode(); }, switchNightMode},
    {1, kHeader, 238},
    {2, kPicture, 0, [] { return !center().GetFaceBookStatus(); },
     [](OptionMenu& menu) {
       if (!center().GetFaceBookStatus())
         GameCenterManager::Instance().goConnectFaceBook(&menu, /*unlink=*/false);
     }},
    {kGoogleGames, kPicture, 0, [] { return !center().GetGameCenterStatus(); }, linkGameCenter},
    {kOtherGames, kPicture, 0, [] { return !center().GetGameCenterStatus(); }, linkGameCenter},
    {kAccountHint},
    {5, kHeader, 240},
    {kServers, kButton, 241, nullptr,
     [](OptionMenu& menu) { GameCenterManager::Instance().goServerList(&menu); }},
    {7, kButton, 242, nullptr, [](OptionMenu& menu) { GameCenterManager::Instance().changeLanguage(&menu); }},
    {8, kHeader, 204},
    {9, kButton, 204, nullptr,
     [](OptionMenu& menu) { GameCenterManager::Instance().goGCServiceCenterPage(&menu); }},
    {15, kHeader, 46},
    push(16, 252, 8),
    push(17, 212, 0),
    push(18, 214, 1),
    push(kCarePush, 216, 2),
    push(20, 244, 3),
    push(21, 218, 4),
    push(22, 220, 5),
    push(23, 222, 6),
    push(24, 224, 7),
    {kAllPushes, kSwitch, 245, areAllPushesOn, switchAllPushes},
    {26, kHeader, 48},
    {kServerVersion},
    {kAppVersion},
    {kLogout, kButton, 226, nullptr,
     [](OptionMenu& menu) { GameCenterManager::Instance().goGCLogoutPage(&menu, /*invisible=*/false); }},
    {30, kButton, 228, nullptr,
     [](OptionMenu& menu) { GameCenterManager::Instance().goGCWithdrawPage(&menu); }},
    {kQuietLogout, kButton, 230, nullptr,
     [](OptionMenu& menu) { GameCenterManager::Instance().goGCLogoutPage(&menu, /*invisible=*/true); }},
    {kBuild, kHeader},
};

bool isListed(int kind) {
  const bool google = SocialService::Instance().isGoogleGameCenter();
  if (kind == kGoogleGames) return google;
  if (kind == kOtherGames) return !google;
  if (kind == kServers) return center().GetServerCount() > 0;
  if (kind == kAccountHint) return center().GetGuestStatus();
  if (kind == kLogout) return !center().GetGuestStatus();
  // These rows are ready, but not offered.
  return kind != kNightHeader && kind != kNight && kind != kCarePush && kind != kQuietLogout;
}

bool isOn(const Option& option) {
  if (option.push >= 0) return config().isPush(option.push);
  return option.isOn && option.isOn();
}

std::map<std::string, Json::Value> optionsToSave() {
  Json::Value list(Json::arrayValue);
  for (int kind = 0; kind < ConfigManager::kPushKinds; ++kind) {
    Json::Value& push = list[kind];
    push["push_no"] = kind + 1;
    push["push_state"] = config().isPush(kind) ? 1 : 0;
  }
  return {{"options_list", list}, {"night_mode", config().isNightMode() ? 1 : 0}};
}

void saveOptions() {
  const auto options = optionsToSave();
  GameRequest::send({.endpoint = "set_options.php", .fields = options}, [=](int result, const Json::Value&) {
    if (result != Result::Ok) return logLine("Option save fail!");
    GameCenterAdaptor::UpdateLocalPushOption();
    // A lost request is sent again later, and then undoes newer changes.
    if (options != optionsToSave()) saveOptions();
  });
}

void addLine(Sprite* row, const std::string& text, float size, float above) {
  const Size box = row->getContentSize();
  MyView::createSLabel(row, text, kTextFont, size, kCentre, {box.width / 2, box.height / 2 + above},
                       {box.width - 24, box.height});
}

Sprite* createRow(const Option& option) {
  const int kind = option.kind;
  const char* picture = isOn(option) ? "option_btn_%02d_pressed.png" : "option_btn_%02d.png";
  Sprite* row =
      option.look == kHeader ? Sprite::create() : Sprite::createWithFrame(fillText(picture, {kind}));
  if (!row) return nullptr;
  if (option.look == kHeader) row->setContentSize(kHeaderRow);
  LabelTypeManager& styles = *LabelTypeManager::Instance();
  if (option.text) {
    const bool header = option.look == kHeader, button = option.look == kButton;
    cFontDefinition* style = header ? styles.labelType1 : button ? styles.labelType5 : styles.labelType6;
    const Size box{button ? 250.0f : 230.0f, header ? 25.0f : 29.0f};
    LabelSprite* label =
        LabelSprite::createWithSpriteFrameName(nullptr, DataManager::uiText(option.text), style, true, box);
    if (button) {
      label->enableStroke(kInk, 2);
      MyView::addChildNode(row, label, {kRow.width / 2, kRow.height / 2});
    } else {
      label->setLabelAnchorPoint({0, 0.5f});
      label->setLabelPosition({header ? 4.0f : 14.0f, box.height / 2});
      MyView::addChildNode(row, label, {0, 0.5f}, {0, header ? 16.0f : 28.0f});
    }
    readPictureFromRight(row);
  }
  const std::string version = getAppVersionNamePLT();
  if (kind == kAccountHint) addLine(row, DataManager::uiText(239), 16, 0);
  if (kind == kServerVersion)
    addLine(row, fillText(DataManager::uiText(kServerText), {center().GetServerNum()}), 16, 0);
  if (kind == kBuild) addLine(row, "build 192", 13, 0);
  if (kind == kAppVersion) {
    addLine(row, fillText(DataManager::uiText(kInstalledText), {version}), 16, 10);
    addLine(row, fillText(DataManager::uiText(kLatestText), {version}), 16, -10);
  }
  return row;
}

}  // namespace

OptionMenu* OptionMenu::create() { return make<OptionMenu>(); }

bool OptionMenu::init() {
  if (!ButtonWindow::init(NineSlice::createWithFrame("option_table.png"), kHalfDim, {0, -12})) return false;
  body()->setContentSize({420, 400});
  list_ = TableView::create(this, kList);
  list_->setDirection(ScrollDirection::Vertical);
  list_->setVerticalFillOrder(TableOrder::TopDown);
  list_->setDelegate(this);
  list_->setPosition((body()->getContentSize().width - kList.width) / 2, 16);
  body()->addChild(list_);
  addTitle("menu_titletable_l.png", DataManager::text(kTitleText));  // rows that are scrolled pass below it
  addCloseButton();
  addControl(list_);
  addControl(this);
  return true;
}

void OptionMenu::refresh() {
  std::vector<int> rows;
  for (int i = 0; i < static_cast<int>(std::size(kOptions)); ++i) {
    if (isListed(kOptions[i].kind)) rows.push_back(i);
  }
  if (rows == rows_) return list_->refreshVisibleCells();
  rows_ = rows;
  list_->reloadData();
}

Size OptionMenu::cellSize(TableView*, int index) {
  return kOptions[rows_[index]].look == kHeader ? kHeaderRow : kRow;
}

TableViewCell* OptionMenu::cellAtIndex(TableView* table, int index) {
  TableViewCell* cell = table->dequeueCell();
  if (!cell) cell = TableViewCell::create();
  cell->removeAllChildren();
  if (Sprite* row = createRow(kOptions[rows_[index]])) MyView::addChildNode(cell, row, {0, 0}, {0, 0});
  return cell;
}

void OptionMenu::tableCellTouched(TableView*, TableViewCell* cell) {
  const int index = cell->getIndex();
  if (index < 0 || index >= numberOfCells(list_)) return;
  const Option& option = kOptions[rows_[index]];
  const auto saved = optionsToSave();
  if (option.push >= 0) {
    config().setPush(option.push, !config().isPush(option.push));
    SoundManager::Instance().playSound(SoundManager::kButton, false);
  }
  if (option.touch) option.touch(*this);
  refresh();
  // Saved at once, since the player may leave the game with the options still open.
  if (saved != optionsToSave()) saveOptions();
}

void OptionMenu::end(int tag) {
  SoundManager::Instance().playSound(SoundManager::kMenuClose, false);
  ButtonWindow::end(tag);
}

bool OptionMenu::onTouchBegan(Touch* touch) { return !body()->containsWorldPoint(touch->getLocation()); }

void OptionMenu::onEnter() {
  ButtonWindow::onEnter();
  refresh();
  list_->reloadData();
}

void OptionMenu::onExit() {
  logLine("optionmenuexit");
  ButtonWindow::onExit();
}
