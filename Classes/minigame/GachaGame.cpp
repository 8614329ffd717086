#include "minigame/GachaGame.h"

#include <algorithm>

#include "app/AdBrixController.h"
#include "app/GameCenterAdaptor.h"
#include "core/ConfigManager.h"
#include "core/DownFileUtils.h"
#include "core/TextFormat.h"
#include "data/DataManager.h"
#include "engine/base/Value.h"
#include "engine/scene/Action.h"
#include "menu/MarketInfoMenu.h"
#include "protocol/Rewards.h"
#include "ui/MyView.h"
#include "ui/NodeHelpers.h"

namespace {

enum { kPlayed = 1, kFewCharms, kFewCoupons };
constexpr int kHelp = 1700, kTip = 1702, kNews = 1703, kOneEgg = 1704, kTenEggs = 1707, kCharmsLack = 1710,
              kCouponsLack = 1712, kCongratulations = 1714;
constexpr NoteLook kLook{"gacha_poptable.png", "popup_labeltable.png", "gacha_popbtn_"};
constexpr float kMachine = -43;  // between the prizes and the buttons
const Color kEggColor{124, 236, 63};

std::string fixed(const std::string& name) { return DownFileUtils::Instance().getFixedFullPath(name); }

}  // namespace

GachaGame* GachaGame::create(const Ended& ended) { return make<GachaGame>(ended); }

bool GachaGame::init(const Ended& ended) {
  if (!MiniGame::init(ended, SoundManager::kEggMusic, "minigame_gacha_sam", kLook)) return false;
  const Json::Value define =
      Value::plist(DownFileUtils::Instance().getFluidFullPath("define/miniGachaDefine.plist"));
  costs_ = {Value::integer(define, "cost_by_collection"), Value::integer(define, "cost_by_coupon"),
            Value::integer(define, "straightcost_by_coupon"),
            Value::integer(define, "straightcount_by_count")};
  const auto [w, h] = getContentSize();
  background_ = addBackground(Sprite::create(fixed("images/minigame/gacha/gacha_bg.png")));
  figure_ = CustomSuperAnimNode::create("minigame2_gold_egg_3.sam",
                                        fixed("aniImage/minigame/gacha/minigame2_gold_egg_3.plist"));
  if (figure_) MyView::addChildNode(this, figure_, {0.5f, 0}, {w / 2 + kMachine, 16});
  addBars();
  addButtons();
  rest();
  controls_->setVisible(false);  // hidden until the server has answered
  return true;
}

void GachaGame::addBars() {
  constexpr float kWidth = 626;  // from the prizes to the buttons
  constexpr float kTipHeight = 29;
  const auto [w, h] = getContentSize();
  NineSlice* tip = NineSlice::createWithFrame("gacha_table9_yellow.png");
  tip->setContentSize({kWidth, kTipHeight});
  MyView::addChildNode(this, tip, {0.5f, 1}, {w / 2, h - 5});
  Label* words =
      MyView::createSLabel(tip, DataManager::text(kTip), kTextFont, 16, {0.5f, 0.5f}, {kWidth / 2, 15});
  words->setTextColor(kInk);
  fitLabel(words, {kWidth - 20, kTipHeight});
  winners_ = WinnersBar::create("gacha_table9_black.png", kWidth);
  MyView::addChildNode(this, winners_, {0.5f, 1}, {w / 2, h - kTipHeight - 8});
  MyView::addChildNode(this, Purse::create("gacha"), {0, 1}, {w / 2 + 111, h - 71});
  Sprite* eggs =
      MyView::createSharedSprite(this, "gacha_egginfo_table.png", {0.5f, 0}, {w / 2 + kMachine, 102});
  readPictureFromRight(eggs);
  const Size size = eggs->getContentSize();
  eggCount_ = MyView::createSLabel(eggs, "0", kCaptionFont, 22, {0.5f, 0.5f},
                                   {size.width / 2 + 14, size.height / 2 + 1});
  eggCount_->setTextColor(kEggColor);
}

void GachaGame::addButtons() {
  const auto [w, h] = getContentSize();
  controls_ = Node::create();
  addChild(controls_);
  MyView::levelCaptions({addButton(1, 19, costs_.charms, &GachaGame::playWithCharms),
                         addButton(2, 21, costs_.coupons, &GachaGame::playWithCoupons),
                         addButton(3, 23, costs_.straight, &GachaGame::playStraight)});
  MyView::addChildNode(menuOf(controls_), createExitButton("gacha_btn_exit", 17), {1, 1}, {w / 2 + 313, 91});
  catalogue_ = EggCatalogue::create([this](const Prize& prize) {
    if (prize.kind != Prize::kObject) return;
    openAbove(MarketInfoMenu::createForPrize(prize.objectNo), 1, kNoTag);
    sound(SoundManager::kMenuOpen);
  });
  MyView::addChildNode(controls_, catalogue_, {0, 0}, {w / 2 - 313, 39});
  addControl(catalogue_);
}

MenuItem* GachaGame::addButton(int index, int textNo, int cost, void (GachaGame::*play)()) {
  const std::string picture = fillText("gacha_btn_play%d", {index});
  const float room = cost < 10 ? 110 : 94;
  MenuItem* button = MyView::createMenuItem({.frame = picture.c_str(),
                                             .text = miniGameText(textNo),
                                             .box = {room, 38},
                                             .label = {190 - room / 2, 31}},
                                            {this, play});
  for (Node* face : {button->getNormalImage(), button->getSelectedImage()})
    MyView::createBMSLabel(face, fillText("*%d", {cost}), "fonts/numw_14x18.fnt", {0, 0}, {40, 19});
  MyView::addChildNode(menuOf(controls_), button, {1, 1},
                       {getContentSize().width / 2 + 313, 378 - 64 * static_cast<float>(index)});
  return button;
}

// --- The machine

void GachaGame::onEnter() {
  MiniGame::onEnter();
  fetch("start_gacha.php", {this, &GachaGame::started});
}

void GachaGame::onExit() {
  won_.give();
  MiniGame::onExit();
}

void GachaGame::started(int result, const Json::Value& answer) {
  if (result != kPlayed) return fail();
  setEggs(machine_, Value::integer(answer, "egg_count"));
  pause_ = std::max(1, Value::integer(answer, "update_time", 3));
  rest();
  fetchNews();
  if (!ConfigManager::Instance().isMiniGachaHelpSkip()) showHelp();
}

void GachaGame::showHelp() {
  show({.title = DataManager::text(kHelp), .text = DataManager::text(kHelp + 1), .remember = [](bool skip) {
          ConfigManager::Instance().setMiniGachaHelpSkip(skip);
        }});
}

void GachaGame::fetchNews() {
  fetch("get_gacha_displayinfo.php", {this, &GachaGame::newsFetched}, {{"machine_no", machine_}},
        Busy::Unseen);
}

void GachaGame::newsFetched(int result, const Json::Value& answer) {
  if (result != kPlayed) return fail();
  const int machine = Value::integer(answer, "machine_no");
  if (machine > machine_) {
    std::vector<std::string> news;
    for (const Json::Value& winner : Value::member(answer, "info_list")) {
      const FixedObjData* object =
          DataManager::Instance().getFixedObjData(Value::integer(winner, "object_no"));
      if (object)
        news.push_back(fillText(DataManager::text(kNews),
                                {Value::text(winner, "nickname"),
                                 std::to_string(Value::integer(winner, "egg_index")), object->getName()}));
    }
    winners_->set(news);
  }
  setEggs(machine, Value::integer(answer, "egg_count"));
  scheduleOnce(
      "news", [this](float) { fetchNews(); }, static_cast<float>(pause_));
}

void GachaGame::setEggs(int machine, int eggs) {
  if (machine < machine_ || (machine == machine_ && eggs_ > 0 && eggs >= eggs_)) return;
  machine_ = machine;
  eggs_ = eggs;
  eggCount_->setString(std::to_string(eggs));
}

// --- A play

void GachaGame::rest() {
  unschedule(&GachaGame::sparkle);
  playSection(figure_, "01");
  controls_->setVisible(true);
  ctrBtn(true);
}

void GachaGame::playWithCharms() {
  if (Purse::getSets() >= costs_.charms) return play(kCharms);
  warn(kCharmsLack);
}

void GachaGame::playWithCoupons() { askToPay(kCoupons, kOneEgg, 25, "gacha_popbtn_play"); }
void GachaGame::playStraight() { askToPay(kStraight, kTenEggs, 27, "gacha_popbtn_straightplay"); }

void GachaGame::askToPay(Payment payment, int titleNo, int buttonTextNo, const char* button) {
  const int cost = payment == kCoupons ? costs_.coupons : costs_.straight;
  if (LoginUser::Instance().getCoupon() < cost) return warn(kCouponsLack);
  const auto text = [&](int index) {
    return fillText(DataManager::text(titleNo + index), {costs_.straightEggs});
  };
  show({.title = text(0),
        .text = text(1),
        .button = MyView::createMenuItem({.frame = button, .text = miniGameText(buttonTextNo)}),
        .price = text(2),
        .coupons = cost,
        .agreed = [this, payment] { play(payment); }});
  sound(SoundManager::kPopupOpen);
}

void GachaGame::play(Payment payment) {
  sound(SoundManager::kButton);
  send("play_gacha.php", {this, &GachaGame::played}, {{"cost_type", payment}});
}

void GachaGame::played(int result, const Json::Value& answer) {
  if (result == kFewCharms || result == kFewCoupons)
    return warn(result == kFewCharms ? kCharmsLack : kCouponsLack);
  if (result != kPlayed) return GameCenterAdaptor::NetworkErrorPopup(nullptr);
  const int payment = Value::integer(answer, "cost_type");
  if (payment == kCharms) {
    Purse::pay(costs_.charms);
  } else {
    AdBrixController::gachaRetention(payment);
    addCoupons(-(payment == kCoupons ? costs_.coupons : costs_.straight));
  }
  won_.hold([=, this] { credit(answer); });
  prizes_ = readPrizes(answer);
  for (const Prize& prize : prizes_) NotifyManager::Instance().add(prize);
  bestEgg_ = 1;
  for (const Json::Value& egg : Value::member(answer, "reward_list"))
    bestEgg_ = std::clamp(Value::integer(egg, "egg_type"), bestEgg_, 3);
  ctrBtn(false);
  catalogue_->close();
  controls_->setVisible(false);
  schedule(&GachaGame::sparkle, 0.25f);
  const bool straight = payment == kStraight;
  sound(straight ? SoundManager::kTenEggs : SoundManager::kOneEgg);
  playSection(figure_, straight ? "03" : "02", {this, &GachaGame::openEgg});
}

void GachaGame::openEgg() {
  constexpr const char* kSections[] = {"06", "05", "04"};  // for a white, silver or golden egg
  sound(SoundManager::kMissionComplete);
  playSection(figure_, kSections[bestEgg_ - 1], {this, &GachaGame::opened});
}

void GachaGame::opened() {
  won_.give();
  correctTotals();
  playSection(figure_, "07");
  showNextPrize();
}

void GachaGame::credit(const Json::Value& answer) {
  Purse::read(answer);
  for (const Json::Value& egg : Value::member(answer, "reward_list")) {
    const int count = Value::integer(egg, "reward_value");
    if (Value::integer(egg, "reward_type") == Prize::kObject && count > 0)
      ObjectInven::Instance().add(Value::integer(egg, "object_no"), count);
  }
  setEggs(Value::integer(answer, "machine_no"), Value::integer(answer, "egg_count"));
}

void GachaGame::showNextPrize() {
  if (prizes_.empty()) return rest();
  const Prize prize = prizes_.front();
  prizes_.pop_front();
  NotifyManager::Instance().remove(prize);
  const bool isObject = prize.kind == Prize::kObject;
  show({.title = DataManager::text(kCongratulations),
        .text = prizeText(prize),
        .picture = createPrizePicture(prize, "gacha_reward_"),
        .shines = isObject,
        .agreed = [this] { showNextPrize(); }});
  SoundManager::Instance().stopSound();
  sound(isObject ? SoundManager::kLevelUp : SoundManager::kAchieve);
}

void GachaGame::sparkle(float) {
  const auto [w, h] = getContentSize();
  Sprite* rays =
      MyView::createSharedSprite(background_, "gacha_playeffect.png", {w / 2 + kMachine, h / 2 - 8});
  rays->setScale(4);
  rays->runAction(Actions::sequence({Actions::scaleTo(0.5f, 0.1f), Actions::removeSelf()}));
}
