#include "minigame/BingoHelpWindow.h"

#include <algorithm>

#include "core/TextFormat.h"
#include "data/DataManager.h"
#include "data/User.h"
#include "minigame/BingoBoard.h"
#include "popup/PopupPieces.h"
#include "ui/MyView.h"
#include "ui/NodeHelpers.h"

namespace {
// For each `Kind`, the number of the title's text. The next two texts are the description and "Price".
constexpr int kTexts[] = {1600, 1603};
constexpr int kConfirmText = 13;
constexpr float kPriceRow = 104, kColourRow = 199, kNumberRows = 218;
constexpr uint8_t kCaughtOpacity = 80;
}  // namespace

BingoHelpWindow* BingoHelpWindow::create(Kind kind, int coupons, const std::vector<int>& caught) {
  return make<BingoHelpWindow>(kind, coupons, caught);
}

bool BingoHelpWindow::init(Kind kind, int coupons, const std::vector<int>& caught) {
  if (!ButtonWindow::init(kind == kColour ? "bingo_notetable.png" : "bingo_poptable.png", kHalfDim))
    return false;
  kind_ = kind;
  coupons_ = coupons;
  const auto [w, h] = body()->getContentSize();
  addTitle(kBingoLook.plate, DataManager::text(kTexts[kind]));
  addLine(body(), {.text = DataManager::text(kTexts[kind] + 1),
                   .size = 16,
                   .position = {w / 2, h - 45},
                   .room = {w - 40, 24}});
  if (kind == kColour) addColours(caught);
  if (kind == kNumber) addNumbers(caught);
  addPrice(body(), DataManager::text(kTexts[kind] + 2), coupons, kPriceRow);
  buy_ =
      addButton(MyView::createMenuItem({.frame = "bingo_popbtn_confirm", .text = miniGameText(kConfirmText)}),
                {w / 2, 56}, kBuy);
  buy_->setEnabled(false);
  addCloseButton();
  return true;
}

void BingoHelpWindow::addColours(const std::vector<int>& caught) {
  const float w = body()->getContentSize().width;
  NineSlice* panel = NineSlice::createWithFrame("bingo_table9_gray.png");
  panel->setContentSize({w - 46, 148});
  MyView::addChildNode(body(), panel, {w / 2, kColourRow});
  for (int colour = 1; colour <= BingoBall::kColours; ++colour) {
    const std::string picture = fillText("bingo_colorberhelp_ball%d", {colour});
    ToggleItem* ball = ToggleItemOf((picture + "_s.png").c_str(), (picture + ".png").c_str(), nullptr);
    addButton(ball, {w / 2 + 128 * static_cast<float>(colour - 2), kColourRow}, colour);
    if (std::ranges::count(caught, colour) == 0) continue;
    ball->setEnabled(false);
    if (Node* fish = ball->getSelectedItem()->getNormalImage()) fish->setOpacity(kCaughtOpacity);
  }
}

void BingoHelpWindow::addNumbers(const std::vector<int>& caught) {
  constexpr int kRow = 5;
  const float w = body()->getContentSize().width;
  NineSlice* panel = NineSlice::createWithFrame("bingo_table9_gray.png");
  panel->setContentSize({w - 146, 192});
  MyView::addChildNode(body(), panel, {w / 2, kNumberRows});
  for (int number = 1; number <= kRow * kRow; ++number) {
    const float column = static_cast<float>((number - 1) % kRow),
                row = static_cast<float>((number - 1) / kRow);
    MenuItem* ball =
        addButton(ToggleItemOf("bingo_numberhelp_ball_s.png", "bingo_numberhelp_ball.png", nullptr),
                  {w / 2 + 58 * (column - 2), kNumberRows + 36 * (2 - row)}, number);
    const Size size = ball->getContentSize();
    if (std::ranges::count(caught, number) > 0) {
      ball->setEnabled(false);
      MyView::createSharedSprite(ball, "bingo_numberhelp_caught.png", {size.width / 2, size.height / 2});
      continue;
    }
    MyView::addChildNode(ball, MyView::createNumber(number, "fonts/numw_14x18.fnt", false),
                         {size.width / 2, size.height / 2});
  }
}

void BingoHelpWindow::menuCallback(MenuItem* item) {
  const int tag = item->getTag();
  if (tag != kClose && tag != kBuy) return pick(static_cast<ToggleItem*>(item));
  end(tag);
}

void BingoHelpWindow::end(int tag) {
  sound(tag == kBuy ? SoundManager::kButton : SoundManager::kMenuClose);
  ButtonWindow::end(tag);
}

void BingoHelpWindow::pick(ToggleItem* choice) {
  if (LoginUser::Instance().getCoupon() < coupons_) {
    choice->setSelectedIndex(0);
    MiniGameNote::show(
        this, kBingoLook,
        {.title = DataManager::text(kCouponsLack), .text = DataManager::text(kCouponsLack + 1)});
    return sound(SoundManager::kWarning);
  }
  if (choice_) choice_->setSelectedIndex(0);
  choice->setSelectedIndex(1);
  choice_ = choice;
  buy_->setEnabled(true);
  sound(SoundManager::kButton);
}

BingoHelp BingoHelpWindow::getHelp() const {
  if (getSelectedMenuItemTag() != kBuy || !choice_) return {};
  const int chosen = choice_->getTag();
  return {kind_ == kColour ? chosen : 0, kind_ == kNumber ? chosen : 0, coupons_};
}
