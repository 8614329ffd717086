#include "minigame/BingoGame.h"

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
#include "platform/PlatformCalls.h"
#include "protocol/Rewards.h"
#include "ui/IconFactory.h"
#include "ui/MyView.h"

namespace {

enum { kThrown = 1, kTimeOver, kFewCharms = 4, kFewCoupons };
constexpr int kCharmsLack = 1606, kTimeUp = 1620, kBallPrize = 1610, kLinePrize = 1614,
              kBoardPrize = 1618;  // numbers of titles; the messages for a title have the next numbers
constexpr int kHelpText = 1623;
constexpr int kBoardText = kBoardPrize + 1 - 3;  // `prizeText` adds 3 because the prize is an object
constexpr int kCouponQuestion = 1000;
constexpr int kNoteZ = 1;

std::string fixed(const std::string& name) { return DownFileUtils::Instance().getFixedFullPath(name); }
}  // namespace

BingoGame* BingoGame::create(const Ended& ended) { return make<BingoGame>(ended); }

// --- Screen

bool BingoGame::init(const Ended& ended) {
  if (!MiniGame::init(ended, SoundManager::kBingoMusic, "minigame_bingo_sam", kBingoLook)) return false;
  const auto [w, h] = getContentSize();
  addBackground(Sprite::create(fixed("images/minigame/bingo/bingo_bg.png")));
  board_ = BingoBoard::create();
  if (!board_) return false;
  MyView::addChildNode(this, board_, {0, 0}, {w / 2 - 318, h - 5 - board_->getContentSize().height});
  fisherman_ = CustomSuperAnimNode::create("minigame_fishing_01.sam",
                                           fixed("aniImage/minigame/bingo/minigame_fishing_01.plist"));
  if (fisherman_) MyView::addChildNode(this, fisherman_, {w / 2 + 258, h / 2 - 88});
  purse_ = Purse::create("bingo");
  MyView::addChildNode(this, purse_, {0, 1}, {w / 2 + 116, h - 5});
  balloon_ = Node::create();
  balloon_->setPosition(w / 2 + 217, h - 204);  // in place of the lures
  addChild(balloon_);
  addMenus();
  boardPrize_ = Node::create();
  purse_->addChild(boardPrize_);
  rest();
  controls_->setVisible(false);  // hidden until the board has been fetched
  return true;
}

void BingoGame::addMenus() {
  const auto [w, h] = getContentSize();
  const Point right{w / 2 + 318, h - 171};
  controls_ = Node::create();
  addChild(controls_);
  const auto lure = [&](BingoHelpWindow::Kind kind, const char* frame, int textNo) {
    const auto open = [this, kind](Node*) {
      const MiniBingoCostData& costs = getCosts();
      openAbove(kind == BingoHelpWindow::kColour
                    ? BingoHelpWindow::create(kind, costs.getColorHelp(), board_->getCaughtColours())
                    : BingoHelpWindow::create(kind, costs.getNumberHelp(), board_->getCaughtNumbers()),
                kNoteZ, kNoTag);
      sound(SoundManager::kMenuOpen);
    };
    return MyView::createMenuItem({.frame = frame, .text = miniGameText(textNo), .box = {72, 56}},
                                  {this, open});
  };
  MenuItem* colour = lure(BingoHelpWindow::kColour, "bingo_btn_help1", 3);
  MenuItem* number = lure(BingoHelpWindow::kNumber, "bingo_btn_help2", 5);
  MyView::levelCaptions({colour, number});
  helps_ = menuOf(controls_);
  MyView::addChildNode(helps_, colour, {0, 1}, {w / 2 + 116, right.y});
  MyView::addChildNode(helps_, number, {1, 1}, right);
  plays_ = menuOf(controls_);
  MyView::levelCaptions({addPlay(0, 31, &BingoGame::askAutomatic), addPlay(1, 7, &BingoGame::playWithCharms),
                         addPlay(2, 9, &BingoGame::playWithCoupons)});
  MyView::addChildNode(menuOf(controls_), createExitButton("bingo_btn_exit"), {1, 1}, {right.x, 55});

  // Without `addControl` this menu also works during a play, so that the player can stop automatic play.
  stop_ = Menu::create();
  addChild(stop_);
  MenuItem* stop = createExitButton("bingo_btn_exit", 32);
  stop->setCallback({this, &BingoGame::askToStop});
  MyView::addChildNode(stop_, stop, {1, 1}, {right.x, 55});

  const Size purse = purse_->getContentSize();
  MyView::addChildNode(menuOf(purse_),
                       MyView::createMenuItem({.normal = "bingo_info_table_sub.png",
                                               .text = miniGameText(11),
                                               .box = {84, 22},
                                               .label = {52, 46}},
                                              {this, &BingoGame::showPrizeDetails}),
                       {0.5f, 1}, {purse.width / 2, purse.height - 5});
}

MenuItem* BingoGame::addPlay(int index, int textNo, void (BingoGame::*play)()) {
  const std::string picture = fillText("bingo_btn_play%d", {index});
  MenuItem* button = MyView::createMenuItem(
      {.frame = picture.c_str(), .text = miniGameText(textNo), .box = {114, 28}, .label = {133, 27}},
      {this, play});
  MyView::addChildNode(plays_, button, {1, 1},
                       {getContentSize().width / 2 + 318, 235 - 60 * static_cast<float>(index)});
  for (Node* face : {button->getNormalImage(), button->getSelectedImage()})
    costs_[index].emplace_back(MyView::createBMSLabel(face, "", "fonts/numw_14x18.fnt", {0, 0}, {43, 16}));
  return button;
}

void BingoGame::showCosts() {
  for (int i = 0; i < 3; ++i) {
    const int cost = i < 2 ? getCosts().getCollectionPlay() : getCosts().getCouponPlay();
    for (BitmapLabel* label : costs_[i]) label->setString(fillText("*%d", {cost}));
  }
}

const MiniBingoCostData& BingoGame::getCosts() const {
  static const MiniBingoCostData kUnknown;
  const MiniBingoCostData* costs = DataManager::Instance().getMiniBingoCostData(board_->getOpenCount());
  return costs ? *costs : kUnknown;
}

const MiniBingoBoardRewardData* BingoGame::getBoardPrize() const {
  const int board = board_->getNo();
  return board > 0 ? DataManager::Instance().getMiniBingoBoardRewardData(board) : nullptr;
}

void BingoGame::showBoardPrize() {
  boardPrize_->removeAllChildren();
  const MiniBingoBoardRewardData* reward = getBoardPrize();
  if (!reward) return;
  const float top = purse_->getContentSize().height;
  const char* font = "fonts/numw_22x30.fnt";
  const int type = reward->getRewardType(), value = reward->getRewardValue();
  Node* prize = nullptr;
  if (type == Prize::kGold) prize = MyView::createNumberWithIconGold(value, font);
  if (type == Prize::kXp) prize = MyView::createNumberWithIconXp(value, font);
  if (type == Prize::kCoupons) prize = MyView::createNumberWithIconCoupon(value, font);
  if (type == Prize::kObject) prize = IconFactory::createFixedObjectIcon(reward->getRewardNo(), 0.6f);
  if (prize) MyView::addChildNode(boardPrize_, prize, {147, top - 51});
  if (board_->isFull())
    MyView::createSharedSprite(boardPrize_, "bingo_infomark_achieve.png", miniGameText(12),
                               LabelTypeManager::Instance()->labelType4, {147, top - 70})
        ->setLabelRotation(-15);
}

void BingoGame::showPrizeDetails() {
  const MiniBingoBoardRewardData* reward = getBoardPrize();
  if (!reward || reward->getRewardType() != Prize::kObject) return;
  openAbove(MarketInfoMenu::createForPrize(reward->getRewardNo()), kNoteZ, kNoTag);
  sound(SoundManager::kMenuOpen);
}

void BingoGame::showHelp() {
  const bool bought = help_.coupons > 0;
  helps_->setVisible(!bought && !board_->isFull());
  balloon_->removeAllChildren();
  if (!bought || playing_) return;
  MyView::createSharedSprite(balloon_, "bingo_helpballoon.png", {0, 0});
  MyView::createSharedSprite(balloon_, fillText("bingo_ball%d.png", {help_.colour}).c_str(), {0, 0})
      ->setScale(0.85f);
  if (help_.number > 0)
    MyView::addChildNode(balloon_, MyView::createNumber(help_.number, "fonts/numw_16x20.fnt", false), {0, 2});
}

void BingoGame::countDown(float) {
  const int64_t left = time_.remaining();
  board_->setRemainTime(left);
  // Nobody can throw on a full board, so the player learns here that the time is up. On any other board the
  // answer to the next throw says so.
  if (left == 0 && board_->isFull() && isControlEnabled()) warn(kTimeUp, [this] { fetchBoard(); });
}

// --- Board

void BingoGame::onEnter() {
  MiniGame::onEnter();
  setSleepMode(0);
  fetchBoard();
}

void BingoGame::onExit() {
  won_.give();
  helpPrice_.giveBack();
  help_ = {};
  time_.stop();
  setSleepMode(1);
  MiniGame::onExit();
}

void BingoGame::fetchBoard() {
  unschedule(&BingoGame::countDown);
  fetch("start_bingo.php", {this, &BingoGame::boardFetched});
}

void BingoGame::boardFetched(int result, const Json::Value& answer) {
  const int board = Value::integer(answer, "board_no");
  if (result != kThrown || !DataManager::Instance().getMiniBingoBoardData(board, 1)) return fail();
  std::vector<int> open;
  for (const Json::Value& cell : Value::member(answer, "have_list")) open.push_back(Value::integer(cell));
  time_.start(Value::number(answer, "end_time"));
  board_->set(board, open);
  schedule(&BingoGame::countDown, 0.25f);
  rest();
  if (open.empty())
    tellUntilTicked("BINGO_HELP", DataManager::text(kHelpTitle), DataManager::text(kHelpText));
}

void BingoGame::rest() {
  playing_ = automatic_ = false;
  stop_->setVisible(false);
  if (stopQuestion_) stopQuestion_->removeFromParent();
  controls_->setVisible(true);
  plays_->setVisible(!board_->isFull());
  if (fisherman_) fisherman_->setVisible(board_->isFull());  // else the buttons stand there
  playSection(fisherman_, board_->isFull() ? "07" : "01");
  showHelp();
  showCosts();
  showBoardPrize();
  ctrBtn(true);
}

void BingoGame::restore(BaseLayer* child) {
  const auto* window = dynamic_cast<BingoHelpWindow*>(child);
  const BingoHelp help = window ? window->getHelp() : BingoHelp{};
  MiniGame::restore(child);
  if (help.coupons == 0) return;
  help_ = help;
  helpPrice_.lay(help.coupons);
  showHelp();
}

// --- Throwing

void BingoGame::askAutomatic() {
  show({.title = miniGameText(33),
        .text = miniGameText(34),
        .asks = true,
        .warning = miniGameText(35),
        .agreed = [this] {
          automatic_ = true;
          playWithCharms();
        }});
}

void BingoGame::askToStop() {
  if (stopQuestion_ && stopQuestion_->getParent()) return;
  stopQuestion_ = show({.title = miniGameText(33), .text = miniGameText(36), .asks = true, .agreed = [this] {
                          automatic_ = false;
                          stop_->setVisible(false);
                        }});
}

void BingoGame::playWithCharms() {
  if (Purse::getSets() >= getCosts().getCollectionPlay()) return throwLine(kCharms);
  rest();
  warn(kCharmsLack);
}

void BingoGame::playWithCoupons() {
  const int cost = getCosts().getCouponPlay();
  if (LoginUser::Instance().getCoupon() < cost) return warn(kCouponsLack);
  if (ConfigManager::Instance().isMiniEggCheckSkip()) return throwLine(kCoupons);
  const PopupData* question = DataManager::Instance().getPopupData(kCouponQuestion);
  show({.title = question ? question->getTitle() : "",
        .text = question ? fillText(question->getText(), {cost}) : "",
        .asks = true,
        .remember = [](bool skip) { ConfigManager::Instance().setMiniEggCheckSkip(skip); },
        .agreed = [this] { throwLine(kCoupons); }});
  sound(SoundManager::kPopupOpen);
}

void BingoGame::throwLine(Payment payment) {
  sound(SoundManager::kFishDrop);
  send("play_bingo.php", {this, &BingoGame::thrown},
       {{"board_no", board_->getNo()},
        {"ball_color", help_.colour},
        {"ball_number", help_.number},
        {"cost_type", payment}});
}

void BingoGame::thrown(int result, const Json::Value& answer) {
  if (result != kThrown) {
    rest();
    if (result == kTimeOver) return warn(kTimeUp, [this] { fetchBoard(); });
    if (result == kFewCharms || result == kFewCoupons)
      return warn(result == kFewCharms ? kCharmsLack : kCouponsLack);
    return GameCenterAdaptor::NetworkErrorPopup(nullptr);
  }
  if (Value::integer(answer, "cost_type") == kCharms) {
    Purse::pay(getCosts().getCollectionPlay());
  } else {
    AdBrixController::bingoRetention();
    addCoupons(-getCosts().getCouponPlay());
  }
  help_ = {};
  helpPrice_.spend();
  const int ball = Value::integer(answer, "ball_index");
  catch_ = {ball / 100, ball % 100, Value::integer(answer, "board_index")};
  won_.hold([=, this] { credit(answer); });
  const auto won = [this](int titleNo, int textNo, int type, int amount, int objectNo = 0) {
    if (amount < 1) return;
    prizes_.push_back({titleNo, textNo, {type, amount, objectNo}});
    NotifyManager::Instance().add(prizes_.back().prize);
  };
  prizes_.clear();
  won(kBallPrize, kBallPrize + 1, Value::integer(answer, "ball_reward_type"),
      Value::integer(answer, "ball_reward_value"));
  for (const Json::Value& line : Value::member(answer, "bingo_reward"))
    won(kLinePrize, kLinePrize + 1, Value::integer(line, "reward_type"),
        Value::integer(line, "reward_value"));
  if (Value::integer(answer, "board_reward_count") > 0)
    won(kBoardPrize, kBoardText, Prize::kObject, 1, Value::integer(answer, "board_reward_object"));

  playing_ = true;
  ctrBtn(false);
  controls_->setVisible(false);
  stop_->setVisible(automatic_);
  showHelp();
  if (fisherman_) fisherman_->setVisible(true);
  playSection(fisherman_, automatic_ ? "08" : "02", {this, &BingoGame::bite});
}

// --- The catch

void BingoGame::bite() {
  const auto [w, h] = getContentSize();
  playSection(fisherman_, "03", {this, [this](Node*) { playSection(fisherman_, "01"); }});
  BingoBall* ball = BingoBall::create(catch_.number, catch_.colour);
  ball->setScale(0.01f);
  ball->setRotation(45);
  ball->setPosition(w / 2 + 320, h / 2 - 100);
  addChild(ball);
  ball->runAction(
      Actions::sequence({Actions::delay(0.2f),
                         Actions::together({Actions::scaleTo(0.1f, 1.5f), Actions::rotateTo(0.1f, 0),
                                            Actions::moveTo(0.1f, {w / 2 + 260, h / 2 + 12})}),
                         Actions::call({this, &BingoGame::showCatch}), Actions::delay(1),
                         Actions::call({this, &BingoGame::keep})}));
}

void BingoGame::showCatch(Node*) {
  const bool isGreat = std::any_of(prizes_.begin(), prizes_.end(),
                                   [](const Winning& prize) { return prize.titleNo != kBallPrize; });
  playSection(fisherman_, prizes_.empty() ? "04" : isGreat ? "06" : "05");
  sound(SoundManager::kFishCatch);
}

void BingoGame::keep(Node* ball) {
  const bool fits = catch_.cell > 0;
  const Point place =
      fits ? convertToNodeSpace(board_->convertToWorldSpace(board_->getCellPosition(catch_.cell - 1)))
           : ball->getPosition() - Point{0, 140};
  sound(fits ? SoundManager::kMaterialHarvest : SoundManager::kBuildComplete);
  ball->runAction(
      Actions::sequence({Actions::together({Actions::scaleTo(0.2f, 1), Actions::moveTo(0.2f, place)}),
                         Actions::call({this, &BingoGame::kept}), Actions::removeSelf()}));
}

void BingoGame::kept() {
  won_.give();
  correctTotals();
  if (catch_.cell > 0) board_->open(catch_.cell - 1);
  showCosts();
  scheduleOnce(&BingoGame::showNextPrize, prizes_.empty() ? 0.5f : 1);
}

void BingoGame::credit(const Json::Value& answer) {
  Purse::read(answer);
  const int count = Value::integer(answer, "board_reward_count");
  if (count > 0) ObjectInven::Instance().add(Value::integer(answer, "board_reward_object"), count);
}

void BingoGame::showNextPrize(float) {
  if (stopQuestion_ && stopQuestion_->getParent()) return scheduleOnce(&BingoGame::showNextPrize, 0.2f);
  if (prizes_.empty()) {
    if (automatic_ && !board_->isFull()) return playWithCharms();
    return rest();
  }
  const Winning won = prizes_.front();
  prizes_.pop_front();
  NotifyManager::Instance().remove(won.prize);
  Node* picture = createPrizePicture(won.prize, "bingo_reward_");
  if (picture && won.titleNo == kLinePrize)
    MyView::createSharedSprite(picture, "bingo_mark_bingo.png", {picture->getContentSize().width / 2, 16});
  MiniGameNote* note = show({.title = DataManager::text(won.titleNo),
                             .text = prizeText(won.prize, won.textNo),
                             .picture = picture,
                             .shines = won.titleNo != kBallPrize,
                             .agreed = [this] { showNextPrize(0); }});
  sound(won.titleNo == kLinePrize    ? SoundManager::kMissionComplete
        : won.titleNo == kBoardPrize ? SoundManager::kLevelUp
                                     : SoundManager::kAchieve);
  // The full board ends automatic play, and its prize stays until the player has seen it.
  automatic_ = automatic_ && won.titleNo != kBoardPrize;
  stop_->setVisible(automatic_);
  if (automatic_) note->agreeSoon();
}
