#include "menu/InfoMenu.h"

#include "core/Contract.h"
#include "core/GCTextUtil.h"
#include "core/MyUtil.h"
#include "core/SoundManager.h"
#include "core/TextFormat.h"
#include "data/DataManager.h"
#include "data/User.h"
#include "engine/base/Log.h"
#include "engine/base/Value.h"
#include "gamecenter/pages/GCMiniProfile.h"
#include "popup/TextPopups.h"
#include "protocol/GameRequest.h"
#include "scene/Game.h"
#include "ui/IconFactory.h"
#include "ui/MyView.h"
#include "ui/NodeHelpers.h"
#include "ui/UserPhoto.h"

namespace {

constexpr Color kGreen{70, 120, 30}, kRed{200, 30, 30};
constexpr Size kRow{561, 106}, kPhoto{54, 54};
constexpr float kPerson = 56, kCaptionSize = 20;
constexpr int kTitleText = 115, kTabTexts[] = {116, 243, 118};
constexpr int kCrewText = 800, kGiftText = 801, kFirstStateText = 802, kAskedText = 807, kNoCrewText = 808,
              kNoGiftText = 809;
constexpr int kWaitingText = 403, kOverText = 404, kCancelText = 109;

void warn(const char* request, int result) { messageBox(fillText("%s : %d", {request, result}), "Warning"); }

}  // namespace

InfoMenu* InfoMenu::create() { return make<InfoMenu>(); }

bool InfoMenu::init() {
  if (!PanelWindow::init("infomenu_topbg.png")) return false;
  addTitle("infomenu_title.png", kTitleText);
  showTab(kState);
  return true;
}

void InfoMenu::onEnter() {
  PanelWindow::onEnter();
  const GameRequest request{.endpoint = "get_info.php",
                            .busy = Busy::PlatformWheel,
                            .isChange = false,
                            .afterLoss = {this, &InfoMenu::close}};
  GameRequest::send(request, [self = WeakPtr(this)](int result, const Json::Value& answer) {
    if (!self) return;
    if (result != Result::Ok) return warn("get_info", result);
    self->show(answer);
    Game::getInstance()->updatePhoto();
  });
}

void InfoMenu::onExit() {
  logLine("infomenuexit");
  PanelWindow::onExit();
}

void InfoMenu::show(const Json::Value& info) {
  info_ = info;
  arrived_ = MyUtil::gettimeofdaysec();
  for (const char* list : {"crew_list", "gift_list"}) {
    for (const Json::Value& record : Value::member(info, list))
      PhotoDB::Instance().addUse(Value::text(record, "other_id"));
  }
  showTab(tab_);
}

// --- Tabs

void InfoMenu::showTab(Tab tab) {
  if (list_) scrolled_[tab_] = list_->getContentOffset().y - list_->getMinOffset().y;
  tab_ = tab;
  if (content_) panel()->removeChild(content_);
  content_ = Node::create();
  content_->setContentSize(panel()->getContentSize());
  panel()->addChild(content_);
  addTabs();
  if (list_) panel()->removeChild(list_);
  list_ = nullptr;
  if (info_.isNull()) return;
  if (tab == kState) return addStates();
  const float w = content_->getContentSize().width;
  list_ = addList(this, {kRow.width, 292}, 10);
  const float top = list_->getMinOffset().y;
  list_->setContentOffset({0, std::min(top + scrolled_[tab], list_->getMaxOffset().y)});
  if (getList().empty()) {
    const std::string& hint = DataManager::text(tab == kCrew ? kNoCrewText : kNoGiftText);
    MyView::createMLabel(content_, hint, {460, 0}, HAlign::Center, kTextFont, 20, kCentre, {w / 2, 180},
                         {460, 120})
        ->setTextColor(kRust);
  }
  if (tab == kGifts) return addCaption(kGiftText, fillText("%d", {Value::integer(info_, "gift_count")}));
  addCaption(kCrewText, fillText("%d/%d +%d", {Value::integer(info_, "cur_alba_count"),
                                               Value::integer(info_, "max_alba_count"),
                                               Value::integer(info_, "alba_limit_add")}));
  int asked = 0;
  for (const Json::Value& record : getList()) asked += Value::integer(record, "type") == 2;
  MyView::createSLabel(content_, fillText("%s %d", {DataManager::text(kAskedText), asked}), kTextFont,
                       kCaptionSize, {1, 1}, {w / 2 + 280, kPanelHeight - 20}, {200, 34})
      ->setTextColor(kRust);
}

void InfoMenu::addCaption(int text, const std::string& value) {
  const Point place{std::max(113.0f, content_->getContentSize().width / 2 - 280), kPanelHeight - 20};
  const Label* title = MyView::createSLabel(content_, DataManager::text(text), kTextFont, kCaptionSize,
                                            {0, 1}, place, {240, 34});
  MyView::createSLabel(content_, value, kTextFont, kCaptionSize, {0, 1},
                       {place.x + title->getContentSize().width + 8, place.y});
}

void InfoMenu::addTabs() {
  Menu* menu = Menu::create();
  content_->addChild(menu);
  addControl(menu);
  std::vector<MenuItem*> row;
  for (int i = 0; i < kTabs; ++i) {
    const std::string pressed = fillText("infomenu_toggle_%d_p.png", {i});
    const std::string normal = i == tab_ ? pressed : fillText("infomenu_toggle_%d.png", {i});
    const ButtonLook look{.normal = normal.c_str(),
                          .selected = pressed.c_str(),
                          .text = DataManager::uiText(kTabTexts[i]),
                          .box = {80, 23}};
    MenuItem* item = MyView::createMenuItem(look, [=, this](Node*) {
      SoundManager::Instance().playSound(SoundManager::kButton, false);
      showTab(static_cast<Tab>(i));
    });
    item->setAnchorPoint(1, 0);
    item->setPosition(content_->getContentSize().width - 24 - 95.0f * static_cast<float>(i),
                      kPanelHeight - 7);
    menu->addChild(item);
    row.push_back(item);
  }
  MyView::levelCaptions(row);
}

void InfoMenu::addStates() {
  const auto value = [this](const char* name) { return Value::integer(info_, name); };
  const auto count = [&](const char* now, const char* limit, const char* added) {
    return fillText("%d/%d +%d", {value(now), value(limit), value(added)});
  };
  const std::string values[] = {count("cur_cooktable_count", "cooktable_limit", "cooktable_limit_add"),
                                count("cur_keeptable_count", "keeptable_limit", "keeptable_limit_add"),
                                fillText("+%d%%", {value("calc_speed_add")}),
                                fillText("+%d%%", {value("eat_speed_add")}),
                                fillText("+%d%%", {value("table_tip_add")})};
  Node* table = Node::create();
  table->setContentSize(content_->getContentSize());
  content_->addChild(table);
  constexpr float kMiddle = 180, kStep = 52, kAside = 256;
  const float middle = table->getContentSize().width / 2;
  MyView::createSharedSprite(table, "infomenu_statetable.png", {middle, kMiddle});
  float y = kMiddle + 2 * kStep;
  int text = kFirstStateText;
  for (const std::string& line : values) {
    if (text > kFirstStateText)
      MyView::createSharedSprite(table, "infomenu_line.png", {middle, y + kStep / 2});
    MyView::createSLabel(table, DataManager::text(text++), kTextFont, kCaptionSize, {0, 0.5f},
                         {middle - kAside, y}, {360, 36});
    MyView::createSLabel(table, line, kTextFont, kCaptionSize, {1, 0.5f}, {middle + kAside, y})
        ->setTextColor(kGreen);
    y -= kStep;
  }
}

// --- The lists of cooks and of presents

const Json::Value& InfoMenu::getList() const {
  return Value::member(info_, tab_ == kCrew ? "crew_list" : "gift_list");
}

int InfoMenu::numberOfCells(TableView*) {
  return getList().isArray() ? static_cast<int>(getList().size()) : 0;
}
Size InfoMenu::cellSize(TableView*, int) { return kRow; }

TableViewCell* InfoMenu::cellAtIndex(TableView* table, int index) {
  TableViewCell* cell = table->dequeueCell();
  if (!cell) cell = TableViewCell::create();
  cell->removeAllChildren();
  MyView::addChildNode(cell, createRow(getList()[index]), {0, 0}, {0, 0});
  return cell;
}

Node* InfoMenu::createRow(const Json::Value& record) {
  Sprite* row = Sprite::createWithFrame("infomenu_itemtable.png");
  readPictureFromRight(row);
  addPerson(row, record);
  if (tab_ == kCrew) addCrew(row, record);
  if (tab_ == kGifts) addGift(row, record);
  return row;
}

void InfoMenu::addButton(Node* row, MenuItem* item, const Point& anchor, const Point& position) {
  item->setAnchorPoint(anchor);
  item->setPosition(position);
  Menu* menu = Menu::create({item});
  row->addChild(menu);
  addControl(menu);
}

void InfoMenu::addPerson(Node* row, const Json::Value& record) {
  const std::string id = Value::text(record, "other_id"), nickname = Value::text(record, "nickname");
  if (id.empty() || nickname.empty()) return;
  const float h = row->getContentSize().height;
  MenuItem* photo = MyView::createEmptyItem(kPhoto, [id](Node*) { showMiniProfile(id); });
  MyView::addChildNode(photo, UserPhoto::create(id, kPhoto), {kPhoto.width / 2, kPhoto.height / 2});
  addButton(row, photo, {0.5f, 0.5f}, {kPerson, h - 39});
  cutLabel(MyView::createSLabel(row, nickname, kTextFont, 14, {0.5f, 0.5f}, {kPerson, 20}), {98, 20});
}

void InfoMenu::addCrew(Node* row, const Json::Value& record) {
  enum { kOffered = 1, kReceived };
  enum { kWaiting = 1, kWorking, kOver };
  const float y = row->getContentSize().height / 2;
  const int type = Value::integer(record, "type"), no = Value::integer(record, "object_no");
  const int64_t remaining = Value::number(record, "complete_time") - arrived_;
  const int state = remaining < 1 ? static_cast<int>(kOver) : Value::integer(record, "state");
  cFontDefinition* style = LabelTypeManager::Instance()->labelType11;
  if (type == kOffered)
    MyView::createSharedSprite(row, "infomenu_crewmark_request.png", DataManager::uiText(114), style,
                               {0, 0.5f}, {114, y});
  if (type == kReceived)
    MyView::createSharedSprite(row, "infomenu_crewmark_recive.png", DataManager::uiText(113), style,
                               {0, 0.5f}, {114, y});
  if (Sprite* icon = IconFactory::createFixedObjectIcon(no, 0.6f)) MyView::addChildNode(row, icon, {228, y});
  const FixedObjData* object = DataManager::Instance().getFixedObjData(no);
  MyView::createSLabel(row, object ? object->getName() : "", kTextFont, 18, {0, 0.5f}, {270, y + 13},
                       {180, 26});

  const auto line = [&](const std::string& text, const Color& color) {
    MyView::createSLabel(row, text, kTextFont, 18, {0, 0.5f}, {270, y - 13}, {180, 26})->setTextColor(color);
  };
  if (state == kWaiting) line(DataManager::text(kWaitingText), kGreen);
  if (state == kWorking) line(MyUtil::secToTimeTTF(remaining), kInk);
  if (state != kOver) return;
  line(DataManager::text(kOverText), kRed);
  if (type != kOffered) return;
  const int key = Value::integer(record, "object_key");
  const auto answered = [=, this](int button) {
    if (button == Popup::kYes) cancelCrew(key, no);
  };
  const auto ask = [=, this](Node*) { Popup::ask(this, CrewCancelPopup::create(this, nullptr), answered); };
  const ButtonLook look{.normal = "infomenu_btn_crewcancel.png",
                        .selected = "infomenu_btn_crewcancel_p.png",
                        .text = DataManager::uiText(kCancelText),
                        .style = LabelTypeManager::Instance()->labelType4};
  addButton(row, MyView::createMenuItem(look, ask), {0, 0.5f}, {459, y});
}

void InfoMenu::addGift(Node* row, const Json::Value& record) {
  const float y = row->getContentSize().height / 2;
  constexpr float kIcon = 148;
  const int type = Value::integer(record, "type"), no = Value::integer(record, "object_no");
  const int64_t count = Value::number(record, "count");
  const FixedObjData* object =
      type == GiftType::Object ? DataManager::Instance().getFixedObjData(no) : nullptr;
  if (type == GiftType::Gold) MyView::createSharedSprite(row, "infomenu_gifticon_gold.png", {kIcon, y});
  if (type == GiftType::Coupons) MyView::createSharedSprite(row, "infomenu_gifticon_coupon.png", {kIcon, y});
  if (object) MyView::addChildNode(row, IconFactory::createFixedObjectIcon(no, 0.6f), {kIcon, y});
  const std::string amount =
      object ? fillText("%s × %d", {object->getName(), count}) : fillText("%d", {count});
  if (type >= GiftType::Gold && type <= GiftType::Object)
    MyView::createSLabel(row, amount, kTextFont, 20, {0, 0.5f}, {kIcon + 44, y}, {220, 28});
  // The text "date_time" has the time of the server's place. Older servers send nothing else.
  const int64_t time = Value::number(record, "time");
  const std::string date = time > 0 ? BeforeTimeString(time) : Value::text(record, "date_time");
  MyView::createSLabel(row, date, kTextFont, 15, {1, 0.5f}, {kRow.width - 20, y}, {150, 24})
      ->setTextColor(kRust);
}

// --- Calling back a cook whom the player has offered to a friend

void InfoMenu::cancelCrew(int key, int objectNo) {
  const GameRequest request{.endpoint = "cancel_crew.php",
                            .fields = {{"object_key", key}, {"object_no", objectNo}},
                            .busy = Busy::PlatformWheel};
  GameRequest::send(request, [=, self = WeakPtr(this)](int result, const Json::Value&) {
    if (!self) return;
    if (result != Result::Ok) return warn("cancel_crew", result);
    Json::Value& list = self->info_["crew_list"];
    const auto isCancelled = [=](const Json::Value& record) {
      return Value::integer(record, "object_key") == key;
    };
    const auto crew = std::find_if(list.begin(), list.end(), isCancelled);
    if (crew != list.end()) list.removeIndex(crew.index(), nullptr);
    User& player = LoginUser::Instance();
    player.setCrew(std::max(0, player.getCrewCount() - 1), player.getMaxCrewCount());
    Json::Value& atWork = self->info_["cur_alba_count"];
    atWork = std::max(0, Value::integer(self->info_, "cur_alba_count") - 1);
    if (self->tab_ == kCrew) self->showTab(kCrew);
  });
}
