#include "minigame/MiniGameNote.h"

#include "core/TextFormat.h"
#include "data/DataManager.h"
#include "data/Inven.h"
#include "engine/base/Value.h"
#include "popup/PopupPieces.h"
#include "ui/IconFactory.h"
#include "ui/MyView.h"

namespace {
constexpr int kDoNotShowAgain = 101;
constexpr float kButtonRow = 66, kLineRow = 132, kTextSize = 18, kWarningRoom = 50, kSide = 40;
constexpr float kTitleRoom = 28, kPictureRoom = 162, kShiningRoom = 182;  // above the text

float roomBelowText(const Note& note) {
  const bool hasLine = note.coupons > 0 || note.remember;
  return (hasLine ? kLineRow + 20 : kButtonRow + 34) + (note.warning.empty() ? 0 : kWarningRoom);
}

// As high as its text.
Node* createTable(const char* picture, const Note& note) {
  constexpr float kAir = 16;
  NineSlice* table = NineSlice::createWithFrame(picture);
  if (!table) return nullptr;
  const float width = table->getContentSize().width;
  const float lines = Label::measure(note.text, kTextFont, kTextSize, width - 2 * kSide).height;
  table->setContentSize(
      {width, (note.picture ? kPictureRoom : kTitleRoom) + lines + 2 * kAir + roomBelowText(note)});
  return table;
}
}  // namespace

MiniGameNote* MiniGameNote::show(BaseLayer* over, const NoteLook& look, const Note& note) {
  constexpr int kZ = 2;
  auto* window = make<MiniGameNote>(look, note);
  over->openAbove(window, kZ, kNoTag);
  return window;
}

bool MiniGameNote::init(const NoteLook& look, const Note& note) {
  Node* table = note.shines ? createShiningTable(look.shiningTable, look.shiningPanel, "levelup_ani")
                            : createTable(look.table, note);
  if (!ButtonWindow::init(table, kHalfDim)) return false;
  remember_ = note.remember;
  agreed_ = note.agreed;
  addText(note);
  addTitle(look.plate, note.title);
  addButtons(look, note);
  if (note.coupons > 0) addPrice(body(), note.price, note.coupons, kLineRow);
  if (remember_) addCheckBox(DataManager::text(kDoNotShowAgain), 16, kLineRow, kTick);
  return true;
}

void MiniGameNote::addText(const Note& note) {
  const auto [w, h] = body()->getContentSize();
  const float foot = roomBelowText(note);
  float top = h - kTitleRoom;
  if (note.picture) {
    const Point middle{w / 2, h - 103};
    if (!note.shines) MyView::createSharedSprite(body(), "popup_rays.png", middle);
    MyView::addChildNode(body(), note.picture, middle);
    top = h - (note.shines ? kShiningRoom : kPictureRoom);
  }
  if (!note.warning.empty())
    addLine(body(), {.text = note.warning,
                     .size = kTextSize,
                     .position = {w / 2, foot - 22},
                     .room = {w - 2 * kSide, 44},
                     .wraps = true,
                     .color = kWarning});
  addLine(body(), {.text = note.text,
                   .size = kTextSize,
                   .position = {w / 2, (top + foot) / 2},
                   .room = {w - 2 * kSide, top - foot},
                   .wraps = true});
}

void MiniGameNote::addButtons(const NoteLook& look, const Note& note) {
  const float middle = body()->getContentSize().width / 2;
  const auto named = [&](const char* name) {
    return MyView::createMenuItem({.frame = (look.buttons + std::string(name)).c_str()});
  };
  hasChoice_ = note.asks || note.button;
  if (note.asks) {
    addButton(named("yes"), {middle - 92, kButtonRow}, kAgree);
    addButton(named("no"), {middle + 92, kButtonRow}, kRefuse);
  } else {
    addButton(note.button ? note.button : named("ok"), {middle, kButtonRow}, kAgree);
  }
  if (note.button) addCloseButton();
}

void MiniGameNote::menuCallback(MenuItem* item) {
  sound(item->getTag() == kClose ? SoundManager::kMenuClose : SoundManager::kButton);
  if (item->getTag() != kTick) return close(item->getTag() == kAgree);
  ticked_ = static_cast<ToggleItem*>(item)->getSelectedIndex() > 0;
}

bool MiniGameNote::onKeyReleased(Key key) {
  if (key != Key::Back) return false;
  sound(SoundManager::kMenuClose);
  close(!hasChoice_);
  return true;
}

void MiniGameNote::agreeSoon() {
  scheduleOnce(
      "agree", [this](float) { close(true); }, 0.5f);
}

void MiniGameNote::close(bool agreed) {
  const Ptr<MiniGameNote> alive = this;
  removeFromParent();
  if (!agreed) return;
  if (remember_) remember_(ticked_);
  if (agreed_) agreed_();
}

void addPrice(Node* panel, const std::string& text, int coupons, float y) {
  constexpr float kGap = 8;
  const float middle = panel->getContentSize().width / 2;
  Label* words = addLine(panel, {.text = text, .anchor = {0, 0.5f}, .room = {middle, 30}});
  BitmapLabel* number = MyView::createNumberWithIconCoupon(coupons, "fonts/numw_16x20.fnt");
  const float half = (words->getContentSize().width + kGap + number->getContentSize().width) / 2;
  words->setPosition(middle - half, y);
  MyView::addChildNode(panel, number, {1, 0.5f}, {middle + half, y});
}

std::string miniGameText(int no) {
  const MiniGameData* text = DataManager::Instance().getMiniGameData(no);
  return text ? text->getText() : "";
}

Prize readPrize(const Json::Value& answer) {
  constexpr int kKinds[] = {Prize::kNone, Prize::kGold, Prize::kCoupons, Prize::kXp, Prize::kObject};
  const int type = Value::integer(answer, "reward_type");
  return {type > 0 && type < 5 ? kKinds[type] : Prize::kNone, Value::integer(answer, "reward_qty"),
          Value::integer(answer, "reward_no")};
}

std::deque<Prize> readPrizes(const Json::Value& answer) {
  const auto number = [&](const char* name) { return Value::integer(answer, name); };
  std::deque<Prize> prizes{readPrize(answer), {number("ball_reward_type"), number("ball_reward_value")}};
  for (const char* list : {"bingo_reward", "reward_list"}) {
    for (const Json::Value& entry : Value::member(answer, list))
      prizes.push_back({Value::integer(entry, "reward_type"), Value::integer(entry, "reward_value"),
                        Value::integer(entry, "object_no")});
  }
  prizes.push_back({Prize::kObject, number("board_reward_count"), number("board_reward_object")});
  std::erase_if(prizes, [](const Prize& prize) { return prize.amount < 1; });
  return prizes;
}

void takePrize(const Prize& prize) {
  if (prize.kind == Prize::kObject) ObjectInven::Instance().add(prize.objectNo, prize.amount);
  NotifyManager::Instance().add(prize);
}

MiniGameNote* showPrize(BaseLayer* over, const NoteLook& look, const Prize& prize,
                        const std::function<void()>& agreed) {
  constexpr int kTitle = 1806;
  NotifyManager::Instance().remove(prize);
  sound(SoundManager::kAchieve);
  return MiniGameNote::show(over, look,
                            {.title = DataManager::text(kTitle),
                             .text = prizeText(prize),
                             .picture = createPrizePicture(prize, look.buttons),
                             .shines = prize.kind == Prize::kObject,
                             .agreed = agreed});
}

Node* createPrizePicture(const Prize& prize, const std::string& before, const std::string& after) {
  constexpr const char* kNames[] = {"", "gold", "xp", "coupon"};
  if (prize.kind == Prize::kObject) return IconFactory::createFixedObjectIcon(prize.objectNo, 1);
  if (prize.kind < Prize::kGold || prize.kind > Prize::kCoupons) return nullptr;
  return Sprite::createWithFrame(before + kNames[prize.kind] + after + ".png");
}

std::string prizeText(const Prize& prize, int firstTextNo) {
  const auto text = [&](int index) { return DataManager::text(firstTextNo + index); };
  switch (prize.kind) {
    case Prize::kXp:
      return fillText(text(0), {prize.amount});
    case Prize::kGold:
      return fillText(text(1), {prize.amount});
    case Prize::kCoupons:
      return fillText(text(2), {prize.amount});
    case Prize::kObject: {
      const FixedObjData* object = DataManager::Instance().getFixedObjData(prize.objectNo);
      return object ? fillText(text(3), {object->getName(), prize.amount}) : "";
    }
  }
  return "";
}
