#include "minigame/BingoBoard.h"

#include <algorithm>

#include "core/MyUtil.h"
#include "core/TextFormat.h"
#include "data/DataManager.h"
#include "ui/IconFactory.h"
#include "ui/MyView.h"

namespace {

constexpr int kTitleText = 16;
constexpr Size kSize{431, 470};
const Color kOpenLine{240, 235, 200}, kCompleteLine{79, 200, 244};

Point cellPosition(int cell) {
  return {98 + 69 * static_cast<float>(cell % BingoBoard::kSide),
          379 - 69 * static_cast<float>(cell / BingoBoard::kSide)};
}

struct BingoLine {
  int first, step;
  Point prize;  // where the line's prize is shown: at one end of the line
  int cell(int index) const { return first + step * index; }
  int farEnd() const { return cell(step < BingoBoard::kSide - 1 || step > BingoBoard::kSide ? 4 : 0); }
};

BingoLine lineAt(int line) {
  constexpr int n = BingoBoard::kSide;
  constexpr float left = 35, bottom = 40, top = 437;
  if (line < n) return {line, n, {cellPosition(line).x, bottom}};
  if (line < 2 * n) return {(line - n) * n, 1, {left, cellPosition((line - n) * n).y}};
  if (line == 2 * n) return {0, n + 1, {left, top}};
  return {n - 1, n - 1, {left, bottom}};
}

}  // namespace

BingoBall* BingoBall::create(int number, int colour, const Prize& prize) {
  return make<BingoBall>(number, colour, prize);
}

bool BingoBall::init(int number, int colour, const Prize& prize) {
  if (!Node::init()) return false;
  number_ = number;
  colour_ = colour;
  picture_ = Sprite::create();
  addChild(picture_, -1);
  constexpr const char* kIcons[] = {"", "B", "F", "C"};
  constexpr float kRoom = 48;
  Point middle{0, 2};
  if (prize.kind == Prize::kGold || prize.kind == Prize::kXp || prize.kind == Prize::kCoupons) {
    Node* amount =
        MyView::createNumberWithIcon(kIcons[prize.kind], prize.amount, "fonts/numw_14x18.fnt", true);
    amount->setScale(std::min(0.7f, kRoom / amount->getContentSize().width));
    MyView::addChildNode(this, amount, {0, -9});
    middle.y = 11;
  }
  MyView::addChildNode(this, MyView::createNumber(number, "fonts/numw_16x20.fnt", false), middle);
  setCaught(true);
  return true;
}

void BingoBall::setCaught(bool caught) {
  caught_ = caught;
  picture_->setFrame(fillText(caught ? "bingo_ball%d.png" : "bingo_ballblind%d.png", {colour_}));
}

// --- Board

BingoBoard* BingoBoard::create() { return make<BingoBoard>(); }

bool BingoBoard::init() {
  if (!Layer::init()) return false;
  setContentSize(kSize);
  LabelSprite* table = LabelSprite::createWithSpriteFrameName(
      "bingo_board.png", miniGameText(kTitleText), LabelTypeManager::Instance()->labelType1, false, {96, 26});
  if (!table) return false;
  table->setLabelPosition({215, 445});
  MyView::addChildNode(this, table, {0, 0}, {0, 0});
  lines_ = DrawLayer::create(kSize);
  addChild(lines_);
  time_ = MyView::createSLabel(this, "", kTextFont, 14, {0.5f, 0.5f}, {kSize.width / 2, kSize.height - 47});
  setRemainTime(0);
  return true;
}

void BingoBoard::set(int no, const std::vector<int>& caught) {
  const DataManager& data = DataManager::Instance();
  no_ = no;
  balls_.clear();
  marks_.clear();
  lines_->clear();
  if (content_) content_->removeFromParent();
  content_ = Node::create();
  addChild(content_);
  for (int cell = 0; cell < kCells; ++cell) {
    const MiniBingoBoardData* fish = data.getMiniBingoBoardData(no, cell + 1);
    BingoBall* ball = fish ? BingoBall::create(fish->getFishiNo(), fish->getFishColor(),
                                               {fish->getRewardType(), fish->getRewardValue()})
                           : BingoBall::create(0, 0);
    ball->setCaught(std::find(caught.begin(), caught.end(), cell + 1) != caught.end());
    ball->setPosition(cellPosition(cell));
    content_->addChild(ball);
    balls_.emplace_back(ball);
  }
  for (int line = 0; line < kLines; ++line) {
    const BingoLine way = lineAt(line);
    lines_->appendLine(way.prize, cellPosition(way.farEnd()), 6, kOpenLine);
    addPrize(line);
  }
  markComplete();
}

void BingoBoard::addPrize(int line) {
  const MiniBingoBingoRewardData* reward = DataManager::Instance().getMiniBingoBingoRewardData(no_, line + 1);
  const Prize prize = reward ? Prize{reward->getRewardType(), reward->getRewardValue()} : Prize{};
  Node* place = Node::create();
  place->setPosition(lineAt(line).prize);
  content_->addChild(place);
  if (Node* picture = createPrizePicture(prize, "bingo_reward_", "")) {
    place->addChild(picture);
    BitmapLabel* amount = MyView::createNumber(prize.amount, "fonts/numb_10x14.fnt", true);
    amount->setScale(0.75f);
    MyView::addChildNode(place, amount, {0, -18});
  }
  Node* mark = Sprite::createWithFrame("bingo_rewardmark_bingo.png");
  MyView::addChildNode(place, mark, {0, 5});  // over the picture
  marks_.emplace_back(mark);
}

void BingoBoard::open(int cell) {
  if (cell < 0 || cell >= static_cast<int>(balls_.size())) return;
  balls_[cell]->setCaught(true);
  if (Node* sparkle = ParticleFactory::create(ParticleFactory::kXp))
    MyView::addChildNode(balls_[cell], sparkle, {0, 0});
  markComplete();
}

void BingoBoard::markComplete() {
  for (int line = 0; line < kLines; ++line) {
    const bool complete = isComplete(line);
    if (marks_[line]) marks_[line]->setVisible(complete);
    if (complete) lines_->setLineColor(line, kCompleteLine);
  }
}

bool BingoBoard::isComplete(int line) const {
  if (balls_.empty()) return false;
  const BingoLine cells = lineAt(line);
  for (int i = 0; i < kSide; ++i) {
    if (!balls_[cells.cell(i)]->isCaught()) return false;
  }
  return true;
}

int BingoBoard::getOpenCount() const {
  return static_cast<int>(
      std::count_if(balls_.begin(), balls_.end(), [](const auto& ball) { return ball->isCaught(); }));
}

std::vector<int> BingoBoard::getCaughtNumbers() const {
  std::vector<int> numbers;
  for (const auto& ball : balls_) {
    if (ball->isCaught()) numbers.push_back(ball->getNumber());
  }
  return numbers;
}

std::vector<int> BingoBoard::getCaughtColours() const {
  std::vector<int> colours;
  for (int colour = 1; colour <= BingoBall::kColours; ++colour) {
    const bool left = std::ranges::any_of(
        balls_, [=](const auto& ball) { return !ball->isCaught() && ball->getColour() == colour; });
    if (!left) colours.push_back(colour);
  }
  return colours;
}

Point BingoBoard::getCellPosition(int cell) const { return cellPosition(cell); }

void BingoBoard::setRemainTime(int64_t seconds) {
  time_->setString(fillText(DataManager::text(kTimeText), {MyUtil::secToTimeTTF(seconds)}));
}
