#include "ui/Popup.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "core/SoundManager.h"
#include "data/DataManager.h"
#include "engine/base/Log.h"
#include "ui/Gauge.h"
#include "ui/MyView.h"

namespace {

constexpr float kTextSize = 18, kTextWidth = 356;

struct RowButton {
  const char* picture;
  int tag;
  int text = 0;  // the text's number in uitextT; 0 for a button without a text
  Size box;
  Point label;
  bool samePressed = false;
};

using ButtonRows = std::vector<std::vector<RowButton>>;  // the index is the column `type` of popupT

const ButtonRows& popupRows() {
  static const ButtonRows rows = {
      {},
      {{"popup_btn_ok", Popup::kOk}},
      {{"popup_btn_yes", Popup::kYes}},
      {{"popup_btn_yes", Popup::kYes}, {"popup_btn_no", Popup::kNo}},
      {},
      {{"popup_btn_couponcharge", Popup::kForCoupons, 176, {94, 30}},
       {"popup_btn_helpcharge", Popup::kForCharms, 183, {94, 30}}},
      {{.picture = "popup_btn_harvest", .tag = Popup::kHarvest, .text = 182, .samePressed = true}},
      {{"popup_btn_buycoupon", Popup::kBuyCoupons, 168}},
      {{"popup_btn_evaluate", Popup::kRate, 180}, {"popup_btn_later", Popup::kLater, 185}},
      {{"popup_btn_reconnect", Popup::kReconnect, 187}, {"popup_btn_end", Popup::kEnd, 179}},
      {{"popup_btn_close", Popup::kClose, 172}},
  };
  return rows;
}

const ButtonRows& popupOldRows() {
  static const ButtonRows rows = {
      {},
      {{"popup_btn_ok", PopupOld::kOk}},
      {{"popup_btn_yes", PopupOld::kYes}},
      {{"popup_btn_yes", PopupOld::kYes}, {"popup_btn_no", PopupOld::kNo}},
      {},
      {{"couponbtn_charge", PopupOld::kForCoupons, 157, {132, 48}, {140, 39}}},
      {{.picture = "popup_btn_harvest", .tag = PopupOld::kHarvest, .text = 182, .samePressed = true}},
      {{"popup_btn_buycoupon", PopupOld::kBuyCoupons, 168}},
      {{"popup_btn_evaluate", PopupOld::kRate, 180}, {"popup_btn_later", PopupOld::kLater, 185}},
      {{"popup_btn_end", PopupOld::kEnd, 179}, {"popup_btn_reconnect", PopupOld::kReconnect, 187}},
  };
  return rows;
}

MenuItem* makeButton(const RowButton& button, const ItemCallback& callback) {
  std::string normal = std::string(button.picture) + ".png";
  std::string pressed = button.samePressed ? normal : std::string(button.picture) + "_pressed.png";
  if (button.text == 0)
    return MyView::createMenuItem({.normal = normal.c_str(), .selected = pressed.c_str(), .tag = button.tag},
                                  callback);
  return MyView::createMenuItem({.normal = normal.c_str(),
                                 .selected = pressed.c_str(),
                                 .text = DataManager::uiText(button.text),
                                 .style = LabelTypeManager::Instance()->labelType11,
                                 .box = button.box,
                                 .label = button.label,
                                 .tag = button.tag},
                                callback);
}

void addButtons(Menu* menu, Node* panel, const ButtonRows& rows, int type, const ItemCallback& callback) {
  const Size& size = panel->getContentSize();
  if (type < 0 || type >= static_cast<int>(rows.size())) return;

  const std::vector<RowButton>& row = rows[type];
  std::vector<MenuItem*> items;
  for (size_t i = 0; i < row.size(); ++i) {
    MenuItem* item = makeButton(row[i], callback);
    float aside = row.size() == 1 ? 0 : i == 0 ? -92 : 92;
    item->setPosition(size.width / 2 + aside, 64);
    menu->addChild(item);
    items.push_back(item);
  }
  MyView::levelCaptions(items);
}

// Joins the paragraphs of a text if one of them needs several lines, so that all lines can be equally long.
std::string flowing(std::string text) {
  const auto height = [&](float wrap) { return Label::measure(text, kTextFont, kTextSize, wrap).height; };
  if (height(kTextWidth) > height(0)) std::replace(text.begin(), text.end(), '\n', ' ');
  return text;
}

}  // namespace

Node* popupPanel(const std::string& text, float above) {
  if (text.empty()) return Sprite::createWithFrame("popup_table_with_btn.png");
  constexpr float kWidth = 420, kRest = 174;  // title, buttons and the air round the text
  NineSlice* panel = NineSlice::createWithFrame("popup_table9.png");
  const float lines = Label::measure(flowing(text), kTextFont, kTextSize, kTextWidth).height;
  if (panel) panel->setContentSize({kWidth, kRest + lines + above});
  return panel;
}

Label* addPopupText(Node* panel, const std::string& text, float above) {
  const Size& size = panel->getContentSize();
  Label* label = MyView::createMLabel(panel, flowing(text), {kTextWidth, 0}, HAlign::Center, kTextFont,
                                      kTextSize, kCentre, {size.width / 2, (size.height - above) / 2 + 32});
  if (label) balanceLines(label);
  return label;
}

// --- Popup

Popup* Popup::create(BaseDelegate* parent, PopupDelegate* listener, int no) {
  return make<Popup>(parent, listener, no);
}

bool Popup::init(BaseDelegate* parent, PopupDelegate* listener, int no) {
  return initWithRow(parent, listener, no, {});
}

bool Popup::initWithRow(BaseDelegate* parent, PopupDelegate* listener, int no,
                        std::initializer_list<TextArg> values, const std::string& title, float above) {
  const PopupData* row = DataManager::Instance().getPopupData(no);
  if (!row) return false;
  const std::string text = values.size() == 0 ? row->getText() : fillText(row->getText(), values);
  return init(parent, listener, no, popupPanel(text, above), title.empty() ? row->getTitle() : title, text,
              row->getType(), row->getIsExitBtn(), above);
}

bool Popup::init(BaseDelegate* parent, PopupDelegate* listener, int no, const std::string& title,
                 const std::string& text, int type, bool exitButton) {
  return init(parent, listener, no, popupPanel(text), title, text, type, exitButton);
}

bool Popup::init(BaseDelegate* parent, PopupDelegate* listener, int no, int type, bool exitButton) {
  return init(parent, listener, no, popupPanel(""), "", "", type, exitButton);
}

bool Popup::init(BaseDelegate* parent, PopupDelegate* listener, int no, const std::string& text, int type,
                 bool exitButton) {
  return init(parent, listener, no, popupPanel(text), "", text, type, exitButton);
}

bool Popup::init(BaseDelegate* parent, PopupDelegate* listener, int no, Sprite* picture, bool exitButton) {
  return init(parent, listener, no, picture, "", "", -1, exitButton);
}

bool Popup::init(BaseDelegate* parent, PopupDelegate* listener, int no, Node* panel, const std::string& title,
                 const std::string& text, int type, bool exitButton, float above) {
  if (!ButtonWindow::init(panel, kHalfDim)) return false;
  no_ = no;
  listener_ = listener;
  parentScreen_ = parent;
  if (!title.empty()) addTitle("popup_labeltable.png", title);
  if (!text.empty()) text_ = addPopupText(panel, text, above);
  if (exitButton) addCloseButton();
  addButtons(buttons(), panel, popupRows(), type, {this, &Popup::menuCallback});
  return true;
}

void Popup::ask(Node* screen, Popup* question, const std::function<void(int)>& answered) {
  if (!question) return;
  question->answered_ = answered;
  screen->addChild(question);
}

void Popup::releaseScreen() {
  if (!parentScreen_) return;
  parentScreen_->uncover(this);
  parentScreen_->ctrBtn(true);
}

void Popup::end(int tag) {
  releaseScreen();
  if (answered_ || !listener_) {
    const auto answered = std::exchange(answered_, nullptr);
    removeFromParent();
    if (answered) answered(tag);
    return;
  }
  listener_->popupCallback(this, tag);
  // If the listener has kept the popup, the controls of the screen below go off again.
  if (isRunning() && parentScreen_) parentScreen_->cover(this);
}

void Popup::onEnter() {
  ButtonWindow::onEnter();
  // Brings the popup in front of its siblings, except progress wheels.
  for (const auto& beside : getParent()->getChildren()) {
    const bool isWheel = dynamic_cast<MyProgressWheel*>(beside.get()) != nullptr;
    if (!isWheel && beside->getZOrder() > getZOrder()) setZOrder(beside->getZOrder());
  }
  if (parentScreen_) parentScreen_->cover(this);
  SoundManager::Instance().playSound(SoundManager::kPopupOpen, false);
}

void Popup::onExit() {
  logLine("popupexit");
  SoundManager::Instance().playSound(SoundManager::kMenuClose, false);
  ButtonWindow::onExit();
}

// --- PopupOld

PopupOld* PopupOld::create(int no) { return make<PopupOld>(no); }
PopupOld* PopupOld::create(int no, const std::string& text) { return make<PopupOld>(no, text); }
PopupOld* PopupOld::create(int no, const std::string& title, const std::string& text) {
  return make<PopupOld>(no, title, text);
}

bool PopupOld::init(int no) {
  const auto* row = DataManager::Instance().getPopupData(no);
  return row && init(no, row->getType(), row->getTitle(), row->getText(), row->getIsExitBtn());
}

bool PopupOld::init(int no, const std::string& text) {
  const auto* row = DataManager::Instance().getPopupData(no);
  return row && init(no, row->getType(), row->getTitle(), text, row->getIsExitBtn());
}

bool PopupOld::init(int no, const std::string& title, const std::string& text) {
  const auto* row = DataManager::Instance().getPopupData(no);
  return row && init(no, row->getType(), title, text, row->getIsExitBtn());
}

bool PopupOld::init(int no, int type, const std::string& title, const std::string& text, bool exitButton) {
  Node* panel = popupPanel(text);
  if (!ButtonWindow::init(panel, kHalfDim)) return false;
  no_ = no;
  addTitle("popup_labeltable.png", title);
  addPopupText(panel, text);
  if (exitButton) addCloseButton();
  addButtons(buttons(), panel, popupOldRows(), type, {this, &PopupOld::menuCallback});
  return true;
}

void PopupOld::onEnter() {
  ButtonWindow::onEnter();
  SoundManager::Instance().playSound(SoundManager::kPopupOpen, false);
}

void PopupOld::menuCallback(MenuItem* item) {
  ButtonWindow::menuCallback(item);
  SoundManager::Instance().playSound(SoundManager::kMenuClose, false);
}
