#include "gamecenter/widgets/TextFieldTTFEx.h"

#include "core/GCTextDb.h"
#include "core/GCTextUtil.h"
#include "core/MyUtil.h"
#include "engine/base/Log.h"
#include "engine/base/Utf8.h"
#include "engine/graphics/Sprite.h"
#include "engine/scene/Action.h"
#include "gamecenter/core/DimHelper.h"
#include "gamecenter/core/GCMake.h"
#include "gamecenter/widgets/GCPage.h"
#include "gamecenter/widgets/GCPopup.h"
#include "gamecenter/widgets/TouchCloseLayer.h"
#include "ui/NodeHelpers.h"

namespace {

constexpr int kNoEmoji = 69, kDone = 97, kCancel = 8, kTapToWrite = 107;  // text numbers
constexpr int kPadDepth = 18, kFieldDepth = 19, kControlDepth = 21, kPopupDepth = 100;
constexpr float kFromTop = 12, kMiddleHeight = 130, kOverlap = 5, kCounterHeight = 28;
constexpr float kSmallestFont = 10;

int length(const std::string& text) { return static_cast<int>(Utf8::length(text)); }
bool isBlank(const std::string& text) { return text.find_first_not_of(' ') == std::string::npos; }

}  // namespace

TextFieldTTFEx* TextFieldTTFEx::textFieldWithPlaceHolderEx(const std::string& placeholder,
                                                           const std::string& font, float fontSize) {
  Ptr<TextFieldTTFEx> field(new TextFieldTTFEx);
  if (!field->initWithPlaceHolderEx(placeholder, font, fontSize)) return nullptr;
  keepForFrame(field);
  return field;
}

bool TextFieldTTFEx::initWithPlaceHolderEx(const std::string& placeholder, const std::string& font,
                                           float fontSize) {
  return TextField::init(placeholder, font, fontSize, {}, HAlign::Left);
}

void TextFieldTTFEx::SetMaxLen(int characters) {
  maxLen_ = characters;
  if (editBox_) editBox_->setMaxLength(characters);
}

void TextFieldTTFEx::SetOnCompleteDelegate(const ItemCallback& done, const ItemCallback& cancelled) {
  done_ = done;
  cancelledCallback_ = cancelled;
}

void TextFieldTTFEx::setString(const std::string& text) {
  TextField::setString(text);
  fitPad();
  UpdateCurrLength(length(text));
}

void TextFieldTTFEx::fitPad() {
  if (!counter_) return;
  const float room = getBox().height - kCounterHeight;
  float size = padFontSize_;
  while (size > kSmallestFont && measure(getString(), getFontName(), size, getBox().width).height > room) {
    --size;
  }
  setFontSize(size);
}

void TextFieldTTFEx::UpdateCurrLength(int length) {
  if (!counter_) return;
  counter_->setString(fmtStr("%d/%d", length, maxLen_));
  AlignRight(counter_, counterEnd_);
}

bool TextFieldTTFEx::ContainPUA(const std::string& text, int length) const {
  const std::string rest = WithoutFullWidth(text.substr(0, static_cast<size_t>(length)));
  return cc_contain_pua(rest, static_cast<int>(rest.size()));
}

// --- The pad

bool TextFieldTTFEx::attachWithIME() {
  InputPad(0);
  if (!editBox_) return false;
  editBox_->setText(getString());
  editBox_->open();
  return true;
}

void TextFieldTTFEx::InputPad(float elapsed) {
  Node* page = getParent();
  if (padOpen_ || !page) return;
  LoadPVRCCZ("gc_common_1");
  Sprite* parts[3];
  for (int i = 0; i < 3; ++i) {
    parts[i] = Sprite::createWithFrame("gc_write_table_visitors_0" + std::to_string(i) + ".png");
    if (!parts[i]) return;
  }
  auto [top, middle, bottom] = parts;
  padOpen_ = true;
  cancelled_ = closedByButton_ = false;
  look_ = {getPosition(),   getBox(),      getHorizontalAlignment(), getZOrder(),
           getTypedColor(), getFontSize(), getPlaceholder()};
  textBefore_ = text_;

  const Size topSize = top->getContentSize();
  top->setPosition(DimHelper::Instance().CenterTop() - Point{57, kFromTop + topSize.height / 2});
  FitSprite(middle, middle->getContentSize().width, kMiddleHeight);
  AlignTop(middle, top, kOverlap);
  AlignTop(bottom, middle, kOverlap);
  pad_ = Node::create();
  pad_->addChild(ColorLayer::create({0, 0, 0, kGCDim}));
  for (Sprite* part : {middle, top, bottom}) pad_->addChild(part);
  page->addChild(pad_, kPadDepth);

  const float fontSize = padFontSize_ = 780 / (210 - 2 * topSize.height) + 14;
  setPosition(middle->getPosition());
  setBox({topSize.width - 45, 2 * topSize.height + kMiddleHeight - 2 * fontSize});
  setAlignment(HAlign::Left, VAlign::Top);
  setFontSize(fontSize);
  setTypedColor(kInk);
  setPlaceholder("");
  setZOrder(kFieldDepth);
  setVisible(true);

  counterEnd_ = bottom->getPosition() + Point{bottom->getContentSize().width / 2 - 22, 16};
  Size size{topSize.width, topSize.height + kMiddleHeight + bottom->getContentSize().height};
  addControls({middle->getPosition() - Point{size.width / 2, size.height / 2}, size}, fontSize);
  setString(text_);
}

void TextFieldTTFEx::addControls(const Rect& pad, float margin) {
  controls_ = Node::create();
  getParent()->addChild(controls_, kControlDepth);
  controls_->addChild(TouchCloseLayer::Layer(DimHelper::Instance().ViewRect(), {pad.origin, {}}));

  GCTextFieldLayer* keys = GCTextFieldLayer::create(this);
  keys->setKeypadEnabled(true);
  controls_->addChild(keys);

  counter_ = Label::create("", kTextFont, 16);
  counter_->setTextColor(kInk);
  controls_->addChild(counter_);

  GCInputConfirmMenu* buttons =
      GCInputConfirmMenu::Menu({this, &TextFieldTTFEx::Confirm}, {this, &TextFieldTTFEx::Cancel});
  AlignTop(buttons, Point{pad.maxX() + 55, DimHelper::Instance().CenterTop().y - kFromTop});
  controls_->addChild(buttons);

  // The edit box is invisible: it takes taps and typing, and the field shows the text.
  editBox_ = EditBox::create({pad.size.width - 2 * margin, pad.size.height - 2 * margin},
                             NineSlice::createWithFrame("gc_write_subtable_visitors.png"));
  editBox_->setPlaceholder(gcText(kTapToWrite));
  editBox_->setPosition(getPosition());
  editBox_->setDelegate(this);
  editBox_->setMaxLength(maxLen_);
  editBox_->setOpacity(0);
  for (const auto& part : editBox_->getChildren()) part->setVisible(false);
  controls_->addChild(editBox_);
}

void TextFieldTTFEx::Confirm(Node* sender) {
  const std::string& text = getString();
  if (ContainPUA(text, static_cast<int>(text.size()))) {
    if (message_) return;
    GCPopup* popup = GCPopup::Popup(gcText(kNoEmoji));
    message_ = popup;
    const DimHelper& screen = DimHelper::Instance();
    popup->setPosition(0, screen.CenterTop().y - screen.Center().y - 100);
    getParent()->addChild(popup, kPopupDepth);
    return;
  }
  cancelled_ = false;
  closedByButton_ = true;
  DoneInput();
}

void TextFieldTTFEx::Cancel(Node* sender) {
  closedByButton_ = true;
  setString(textBefore_);
  cancelled_ = true;
  DoneInput();
}

bool TextFieldTTFEx::DoneInput() {
  if (!padOpen_) return false;
  if (isBlank(getString()) && !cancelled_) {
    if (closedByButton_) {
      closedByButton_ = false;
      return true;
    }
    cancelled_ = true;
    setString(textBefore_);
  }
  Ptr<Node> alive = this;
  text_ = getString();
  closePad();
  TextField::setString(cc_utf8_ellipsis(text_, shortLen_));
  (cancelled_ ? cancelledCallback_ : done_)(this);
  return false;
}

void TextFieldTTFEx::closePad() {
  padOpen_ = false;
  if (message_) message_->removeFromParent();
  editBox_->setDelegate(nullptr);
  for (Ptr<Node>* part : {&pad_, &controls_}) {
    (*part)->removeFromParent();
    *part = nullptr;
  }
  counter_ = nullptr;
  editBox_ = nullptr;
  setPosition(look_.position);
  setBox(look_.box);
  setAlignment(look_.alignment, VAlign::Top);
  setZOrder(look_.z);
  setTypedColor(look_.color);
  setFontSize(look_.fontSize);
  setPlaceholder(look_.placeholder);
}

// A field that is removed while its pad is open keeps the text from before the editing.
void TextFieldTTFEx::onExit() {
  if (padOpen_) {
    closePad();
    TextField::setString(cc_utf8_ellipsis(text_, shortLen_));
  }
  TextField::onExit();
}

void TextFieldTTFEx::editBoxBegan(EditBox* box) { logLine("ED : begin"); }
void TextFieldTTFEx::editBoxEnded(EditBox* box, EditEnd how) { logLine("ED : end"); }

// --- The methods of TextFieldDelegate

bool TextFieldTTFEx::onTextFieldAttach(TextField* field) {
  scheduleOnce(&TextFieldTTFEx::InputPad, 0.1f);
  return false;
}

bool TextFieldTTFEx::onTextFieldInsert(TextField* field, const std::string& text) {
  if (text.find('\n') != std::string::npos) return false;
  if (length(text) > maxLen_) return true;
  UpdateCurrLength(length(text));
  return false;
}

bool TextFieldTTFEx::onTextFieldDelete(TextField* field, const std::string& text) {
  int count = length(field->getString());
  if (count < 1) return true;
  UpdateCurrLength(count - 1);
  return false;
}

bool TextFieldTTFEx::onTextFieldDetach(TextField* field) { return DoneInput(); }

// --- The buttons beside the pad, and the back key

GCInputConfirmMenu* GCInputConfirmMenu::Menu(const ItemCallback& complete, const ItemCallback& cancel) {
  return gcMake<GCInputConfirmMenu>(complete, cancel);
}

bool GCInputConfirmMenu::Init(const ItemCallback& complete, const ItemCallback& cancel) {
  Sprite* background = Sprite::createWithFrame("gc_write_subtable_visitors.png");
  if (!ColorLayer::init() || !background) return false;
  addChild(background);
  LabelTypeManager& styles = *LabelTypeManager::Instance();
  ::Menu* menu =
      ::Menu::create({SpriteMenuItem("gc_btn_complete_visitors", gcText(kDone), styles.labelType11, complete),
                      SpriteMenuItem("gc_btn_cancel_visitors", gcText(kCancel), styles.labelType11, cancel)});
  menu->alignVertically(12);
  addChild(menu);
  setContentSize(background->getContentSize());
  return true;
}

GCTextFieldLayer* GCTextFieldLayer::create(TextFieldTTFEx* field) {
  GCTextFieldLayer* layer = make<GCTextFieldLayer>();
  layer->field_ = field;
  return layer;
}

bool GCTextFieldLayer::onKeyReleased(Key key) {
  if (key != Key::Back || !field_) return false;
  runAction(Actions::call({field_.get(), &TextFieldTTFEx::Cancel}));
  return true;
}
