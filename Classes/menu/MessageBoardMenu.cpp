#include "menu/MessageBoardMenu.h"

#include "core/Contract.h"
#include "core/DownFileUtils.h"
#include "core/GCTextDb.h"
#include "core/TextFormat.h"
#include "data/DataManager.h"
#include "engine/base/Log.h"
#include "gamecenter/pages/GCTransLanguage.h"
#include "gamecenter/widgets/GCAskText.h"
#include "protocol/GameRequest.h"
#include "protocol/ObjectAction.h"
#include "protocol/Rewards.h"
#include "scene/Game.h"
#include "ui/MyView.h"
#include "ui/NodeHelpers.h"

namespace {
constexpr int kTitle = 700, kHint = 701;
constexpr float kFontSize = 18, kMargin = 12, kPaperHeight = 204, kButtons = 64, kAside = 109;
}  // namespace

MessageBoardMenu* MessageBoardMenu::create(BaseDelegate* screen, FixedObject* board, bool mayWrite) {
  return make<MessageBoardMenu>(screen, board, mayWrite);
}

bool MessageBoardMenu::init(BaseDelegate* screen, FixedObject* board, bool mayWrite) {
  screen_ = screen;
  board_ = dynamic_cast<FixedObjectMsg*>(board);
  if (!board_ || !ButtonWindow::init("popup_table_with_btn.png", kHalfDim)) return false;
  const auto [w, h] = body()->getContentSize();
  addTitle("popup_labeltable.png", DataManager::text(kTitle));
  Label* hint = MyView::createSLabel(body(), DataManager::text(kHint), kTextFont, 16, {0.5f, 0.5f},
                                     {w / 2, h - 48}, {w - 60, 28});
  hint->setTextColor({110, 92, 70});

  const Size paper{w - 60, kPaperHeight};
  const Point middle{w / 2, h / 2 + 20};
  NineSlice* edge = NineSlice::create(DownFileUtils::Instance().getFixedFullPath("images/brown_edit.png"));
  if (edge) {
    edge->setContentSize(paper);
    MyView::addChildNode(body(), edge, middle);
  }
  label_ = Label::create("", kTextFont, kFontSize, {paper.width - 2 * kMargin, 0});
  label_->setTextColor({68, 44, 23});
  label_->setAnchorPoint(0, 1);
  label_->setPosition(middle + Point{kMargin - paper.width / 2, paper.height / 2 - kMargin});
  body()->addChild(label_);
  show(board_->getStrMsg());

  if (mayWrite) addButton(EmptyMenuItem(paper, nullptr), middle, kWrite);
  addButton(MyView::createMenuItem({.normal = "popup_btn_ok.png", .selected = "popup_btn_ok_pressed.png"}),
            {w / 2 - kAside, kButtons}, kOk);
  addButton(MyView::createMenuItem({.normal = "popup_btn_translate.png",
                                    .selected = "popup_btn_translate_pressed.png",
                                    .text = gcText(kTranslateText),
                                    .style = LabelTypeManager::Instance()->labelType11}),
            {w / 2 + kAside, kButtons}, kTranslate);
  addCloseButton();
  return true;
}

void MessageBoardMenu::show(const std::string& text) {
  constexpr float kHeight = kPaperHeight - 2 * kMargin;
  const float width = label_->getBox().width;
  label_->setBox({width, 0});
  label_->setFontSize(kFontSize);
  label_->setString(text);
  while (label_->getContentSize().height > kHeight && label_->getFontSize() > 9) {
    label_->setFontSize(label_->getFontSize() - 1);
  }
  if (label_->getContentSize().height > kHeight) label_->setBox({width, kHeight});
}

void MessageBoardMenu::onEnter() {
  if (screen_) screen_->cover(this);
  ButtonWindow::onEnter();
}

void MessageBoardMenu::onExit() {
  logLine("messageboardexit");
  ButtonWindow::onExit();
  if (screen_) screen_->uncover(this);
  Game* game = Game::getInstance();
  if (!game) return;
  // Shows the notices that came while the board was open.
  game->scheduleOnce(
      "news", [game](float) { game->checkNotify(); }, 0);
}

bool MessageBoardMenu::onKeyReleased(Key key) {
  if (key != Key::Back) return false;
  removeFromParent();
  return true;
}

void MessageBoardMenu::menuCallback(MenuItem* item) {
  switch (item->getTag()) {
    case kWrite: {
      const std::string& written = label_->getString();
      const bool isUnsent = written != board_->getStrMsg();
      return AskText(this, kLongestPost, {this, &MessageBoardMenu::show}, nullptr, isUnsent ? written : "");
    }
    case kTranslate:
      return Trans(item);
    case kOk:
      if (label_->getString() != board_->getStrMsg()) return sendDataWriteMsgObject();
      break;
    default:
      break;
  }
  removeFromParent();
}

void MessageBoardMenu::Trans(Node* sender) { GCTransLanguage::Show(board_->getStrMsg()); }

void MessageBoardMenu::sendDataWriteMsgObject() {
  const std::string text = label_->getString();
  auto fields = objectFields(*board_);
  fields["message"] = text;
  const GameRequest request{.endpoint = "write_msg_object.php",
                            .fields = fields,
                            .busy = Busy::PlatformWheel,
                            .hasKey = false,
                            .isChange = false,
                            .commonFrom = 100};
  const Ptr<FixedObjectMsg> board = board_;
  GameRequest::send(request, [=, window = WeakPtr(this)](int result, const Json::Value& answer) {
    if (result != Result::Ok) return messageBox(fillText("write_msg_object : %d", {result}), "Warning");
    board->setStrMsg(text);
    storeCounts(answer, false);
    if (window) window->removeFromParent();
  });
}
